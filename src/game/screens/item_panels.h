// Panels that show items on many screens.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/data/model/item_model.h"
#include "rules/design/item_design.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

class PanelIcon : public Engine::Component {
 public:
  FIELDS(Engine::Component, image, m_index)
  void Set(const ItemDesign& design);
  void Clear() { image->Clear(); }

 private:
  Engine::Child<Tavi::ImageDynamic> image;
  int m_index = 0;
};

class PanelCount : public Engine::Component {
 public:
  FIELDS(Engine::Component, text, display)

  enum Display { None = 0, Separator = 1, Multiply = 2 };
  void Set(std::int64_t count) { Set(count, display); }
  void Set(std::int64_t count, int newDisplay);

 private:
  Engine::Child<Engine::Text> text;
  int display = Separator;
};

// An icon with a number: a given one, or how many of the item the player has.
class PanelIconWithCount : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelIcon, panelCount)

  void Set(const ItemWithCountDesign& item);
  void Set(const DesignPtr<ItemDesign>& design, std::int64_t count);
  void SetByItemId(int itemId, std::int64_t count) { Set(DesignManager::Item::GetItemDesign(itemId), count); }
  // Shows how many the player has, and follows each change.
  void SetByItemId(int itemId);

 private:
  void ShowIcon(const DesignPtr<ItemDesign>& design);

  Engine::Child<PanelIcon> panelIcon;
  Engine::Child<PanelCount> panelCount;
  Engine::SerialSubscription following;
};

class PanelUserMoney : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelGold, panelGem)
  void OnStart() override;

 private:
  Engine::Child<PanelIconWithCount> panelGold, panelGem;
};

// Shows the frame for an item's grade.
class ItemGradeSelector : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_gradeImages)
  void Setup(TypeDesign::ItemGrade grade);

 private:
  std::vector<Engine::Ref<Engine::Image>> m_gradeImages;
};

// A cell of an inventory: an item with its marks.
class PanelItemInventoryElement : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_gradeSelector, m_iconImage, m_favoritesImage, m_lockImage, m_usedImage, m_newImage)

  void Set(const ItemDesign& design);
  // Marks the item as new when it changes from now on.
  void Set(const std::shared_ptr<ItemModel>& model);

 private:
  void ShowDesign(const ItemDesign& design);
  void ShowMarks(const ItemModel& model, bool isNew);

  Engine::Ref<ItemGradeSelector> m_gradeSelector;
  Engine::Child<Tavi::ImageDynamic> m_iconImage;
  Engine::Ref<Engine::Image> m_favoritesImage, m_lockImage, m_usedImage, m_newImage;
  Engine::SerialSubscription following;
};

}  // namespace Game
