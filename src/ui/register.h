#pragma once

namespace Tavi {

// Makes the component classes of core and UI known to files.
void RegisterFramework();

}  // namespace Tavi
