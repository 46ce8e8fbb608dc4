#pragma once
#include <cstdint>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

// The packets as the published FlatBuffers compiler sees them.
class PacketTool {
 public:
  PacketTool();
  ~PacketTool();

  // The schema in its compiled form.
  std::string CompiledSchema();
  // A packet's code and body.
  nlohmann::json Read(const std::vector<std::uint8_t>& packet);

 private:
  void Run(const std::string& arguments);
  std::filesystem::path folder;
};
