// Reads save files that were damaged by a full disk, a crash or a curious player.
#include <exception>
#include <nlohmann/json.hpp>

#include "core/nrbf_reader.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  try {
    Tavi::ReadNrbf({reinterpret_cast<const char*>(data), size});
  } catch (const std::exception&) {
  }
  return 0;
}
