#pragma once
#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "support/test_folder.h"

// Reads packets with the FlatBuffers compiler, independently of the game's own code.
class PacketTool {
 public:
  // The schema in its compiled form.
  std::string CompiledSchema();
  // A packet's code and body.
  nlohmann::json Read(const std::vector<std::uint8_t>& packet);

 private:
  void Run(const std::string& arguments);
  TestFolder folder;
};
