#pragma once
#include <map>
#include <string>
#include <string_view>

namespace Engine {

// The player's small settings on this device, as whole numbers and texts. They are saved when they change.
class Preferences {
 public:
  static Preferences& Current();

  int GetInt(std::string_view key, int otherwise = 0);
  std::string GetText(std::string_view key, std::string otherwise = "");
  void SetInt(std::string_view key, int value);
  void SetText(std::string_view key, std::string value);
  void Remove(std::string_view key);

 private:
  void Load();
  void Save();

  std::map<std::string, std::string, std::less<>> values;
  bool loaded = false;
};

}  // namespace Engine
