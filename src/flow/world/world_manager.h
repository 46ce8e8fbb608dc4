#pragma once
#include "core/singletons.h"
#include "net/server_time.h"
namespace Game { class WorldManager : public Tavi::PersistentSingleton<WorldManager> { public: Tavi::ServerTime ServerTime; }; }
