#pragma once
#include <map>
#include <memory>

#include "core/changed_subject.h"
#include "rules/design/type_design.h"

namespace Packet {
struct UserInfoServer;
}

namespace Game {

// The space in a storage, which grows with its level.
class SlotModel {
 public:
  SlotModel(TypeDesign::ItemMainType mainType, int level) : mainType(mainType), level(level) {}

  int Level() const { return level; }
  void SetLevel(int value);
  // If the table has lost this level, the highest one below it counts.
  int capacity() const;

  const TypeDesign::ItemMainType mainType;
  Tavi::ChangedSubject levelChanged;

 private:
  int level;
};

class SlotModelStorage {
 public:
  explicit SlotModelStorage(const Packet::UserInfoServer& packet);
  // Never null for vehicles, tools and raw materials.
  std::shared_ptr<SlotModel> Get(TypeDesign::ItemMainType mainType) const;

 private:
  std::map<TypeDesign::ItemMainType, std::shared_ptr<SlotModel>> slots;
};

}  // namespace Game
