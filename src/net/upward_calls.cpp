/*
 * Gives all callers access to the same shared `UpwardCalls`.
 */
#include "net/upward_calls.h"

#include "engine/class_wide.h"

namespace Tavi {

UpwardCalls& UpwardCalls::Current() { return Engine::ClassWide<UpwardCalls>(); }

}  // namespace Tavi
