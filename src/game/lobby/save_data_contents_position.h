#pragma once
#include "core/save_data.h"
#include "core/save_map.h"
#include "rules/design/type_design.h"

namespace Game {

// The position that the player has last chosen in each game.
class SaveDataContentsPosition : public Tavi::SaveData<SaveDataContentsPosition> {
 public:
  FIELDS(SaveData, contentsPosition)

  const TypeDesign::ContentsPosition* TryGet(Packet::ContentsType type) const { return contentsPosition.Find(type); }
  void Set(Packet::ContentsType type, TypeDesign::ContentsPosition position) { contentsPosition.Set(type, position); }
  // Saves the position. If the device has no room for it, the game goes on without an error.
  static void Remember(Packet::ContentsType type, TypeDesign::ContentsPosition position) {
    LoadIfNot();
    Content()->Set(type, position);
    SaveIfPossible();
  }

 private:
  std::string FileName() const override { return "f14a16b81f54ad01469ed50ae41b7f3d-3"; }
  void Loading() override { contentsPosition = {}; }

  Tavi::SaveMap<Packet::ContentsType, TypeDesign::ContentsPosition> contentsPosition;
};

}  // namespace Game
