#pragma once
#include "support/own_assets.h"

// The game's assets with design tables as somebody else might fill them. All features must work with them, too.
struct OtherTables : OwnAssets {
  OtherTables();
};
