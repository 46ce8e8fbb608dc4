#pragma once

namespace Tavi {

// Registers the component classes of core and UI, so that files can name them.
void RegisterFramework();

}  // namespace Tavi
