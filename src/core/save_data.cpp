/*
 * Turns a save class's fields into bytes and back. `Decode` goes from the bytes over JSON to the
 * fields and then to `Check`, while `Write` hands the encoded fields to the engine's saved files.
 */
#include "core/save_data.h"

#include <nlohmann/json.hpp>

#include "core/nrbf_reader.h"
#include "core/nrbf_writer.h"
#include "engine/application.h"
#include "engine/json_fields.h"
#include "engine/log.h"

namespace Tavi {

std::filesystem::path SaveFile::Dir() { return Engine::Application::Current().DataFolder() / "userdata"; }

bool SaveFile::Decode(const std::string& bytes, const std::filesystem::path& path,
                      const std::vector<Engine::Field>& fields) {
  // An exception from parsing or from `Check` becomes false, so that `ReadStored` can try the
  // previous file. The fields may be half filled by then, so the caller has to discard the object.
  try {
    Engine::ReadJson(ReadNrbf(bytes), fields);
    Check();
    return true;
  } catch (const std::exception& error) {
    Engine::Log::Warning("The save file " + path.filename().string() + " is damaged: " + error.what());
    return false;
  }
}

void SaveFile::Write(const std::filesystem::path& path, std::string_view className, std::vector<Engine::Field> fields) {
  // Each save file has a field for its own name, which is always null.
  fields.push_back({"fileName", nullptr, &Engine::FieldTypeOf<std::string>()});
  Engine::SavedFiles::Current().Write(path, WriteNrbf(className, fields));
}

void SaveFile::LogFailure(const std::exception& error) {
  Engine::Log::Warning(std::string("not saved: ") + error.what());
}

}  // namespace Tavi
