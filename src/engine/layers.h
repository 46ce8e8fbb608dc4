#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// The 32 layers by name. A name gets its number at first use; "Default" is 0.
class Layers {
 public:
  static Layers& Current();

  int Number(std::string_view name);
  std::uint32_t Bit(std::string_view name) { return 1u << Number(name); }
  const std::string& Name(int number) const { return names.at(std::size_t(number)); }

 private:
  std::vector<std::string> names{"Default"};
};

}  // namespace Engine
