/*
 * Runs the flatc command on files in a test folder and reads back what it writes, with the
 * schema's path taken relative to the working directory.
 */
#include "net/packet_tool.h"

#include <cstdlib>
#include <stdexcept>

#include "engine/files.h"

static constexpr auto Schema = "src/net/schema/packet.fbs";

std::string PacketTool::CompiledSchema() {
  Run(std::string("--binary --schema ") + Schema);
  return Engine::ReadFile(folder / "packet.bfbs").value();
}

nlohmann::json PacketTool::Read(const std::vector<std::uint8_t>& packet) {
  auto file = folder / "packet.bin";
  Engine::WriteFile(file, {reinterpret_cast<const char*>(packet.data()), packet.size()});
  // Without --raw-binary, flatc refuses data that carries no file identifier.
  Run(std::string("--json --strict-json --raw-binary ") + Schema + " -- '" + file.string() + "'");
  return nlohmann::json::parse(Engine::ReadFile(folder / "packet.json").value());
}

void PacketTool::Run(const std::string& arguments) {
  auto command = "flatc -o '" + folder.string() + "' " + arguments;
  // A missing flatc also gives a status other than 0.
  if (std::system(command.c_str()) != 0) throw std::runtime_error(command);
}
