#pragma once
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/class_wide.h"
#include "engine/component_class.h"
#include "engine/saved_files.h"

namespace Tavi {

// What all save files have in common.
class SaveFile : public Engine::Record {
 public:
  virtual ~SaveFile() = default;
  static std::filesystem::path Dir();

 protected:
  // The file's path inside the save folder.
  virtual std::string FileName() const = 0;
  // Called before the stored fields are read. Fields that the file lacks keep the values that they get here.
  virtual void Loading() {}
  virtual void Loaded() {}
  // Called after the stored fields are read. If this throws, the file counts as damaged.
  virtual void Check() const {}
  // Called before the fields are written.
  virtual void Saving() {}
  virtual void Saved() {}

  // False if the file is damaged.
  bool Decode(const std::string& bytes, const std::filesystem::path& path, const std::vector<Engine::Field>& fields);
  static void Write(const std::filesystem::path& path, std::string_view className, std::vector<Engine::Field> fields);
  static void LogFailure(const std::exception& error);
};

// One small file on the device. T is the save class itself; its FIELDS are stored.
template <class T>
class SaveData : public SaveFile {
 public:
  // Null before the first load.
  static T* Content() { return Held().get(); }
  static bool IsLoaded() { return Content(); }

  // If the file is damaged, this loads the version before it. Without any file, the fields have their defaults.
  static void Load() {
    if (!IsLoaded()) Held() = std::make_unique<T>();
    if (auto stored = ReadStored())
      Held() = std::move(stored);
    else
      AsSave(*Content()).Loading();
    AsSave(*Content()).Loaded();
  }
  static void LoadIfNot() {
    if (!IsLoaded()) Load();
  }
  // Throws if the file can't be written. The old one then stays until there is room.
  static void Save() {
    if (!IsLoaded()) return;
    AsSave(*Content()).Saving();
    Write(Path(), Engine::Detail::TypeName<T>(), Engine::FieldsOf(*Content()));
    AsSave(*Content()).Saved();
  }
  // Only logs a failure, for callers that can go on without the file. Returns whether it is written.
  static bool SaveIfPossible() {
    try {
      Save();
      return true;
    } catch (const std::exception& error) {
      AsSave(*Content()).Saved();  // what was prepared for the file waits there until there is room
      LogFailure(error);
      return false;
    }
  }
  static std::filesystem::path Path() { return Dir() / AsSave(*Content()).FileName(); }

 private:
  struct Holder {
    std::unique_ptr<T> content;
  };
  static std::unique_ptr<T> ReadStored() {
    for (auto& path : {Path(), Engine::FileBefore(Path())}) {
      auto bytes = Engine::SavedFiles::Current().Read(path);
      if (!bytes) continue;
      auto stored = std::make_unique<T>();
      AsSave(*stored).Loading();
      if (AsSave(*stored).Decode(*bytes, path, Engine::FieldsOf(*stored))) return stored;
    }
    return nullptr;
  }
  static std::unique_ptr<T>& Held() { return Engine::ClassWide<Holder>().content; }
  // Makes the hooks callable, which may be private in the save class.
  static SaveData& AsSave(T& content) { return content; }
};

}  // namespace Tavi
