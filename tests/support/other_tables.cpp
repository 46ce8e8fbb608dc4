#include "support/other_tables.h"

OtherTables::OtherTables() {}
