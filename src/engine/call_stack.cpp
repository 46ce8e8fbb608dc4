/*
 * Lists the running functions with `backtrace`, at most 64 frames deep.
 */
#include "engine/call_stack.h"

#include <execinfo.h>

#include <cstdlib>
#include <memory>

namespace Engine {

std::string CallStack(int skip) {
  void* frames[64];
  int count = backtrace(frames, 64);
  std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(frames, count), &std::free);
  std::string text;
  // Frame 0 is `CallStack` itself, hence the `+ 1`. If `backtrace_symbols` fails, `names` is null
  // and the text stays empty.
  for (int i = skip + 1; names && i < count; ++i) text += std::string(names.get()[i]) + "\n";
  return text;
}

}  // namespace Engine
