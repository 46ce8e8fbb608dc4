#pragma once
#include "game/shop/bag/stored_items.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

namespace PacketHandlerWorld::Inventory {
// Buys more room for a storage. `index` is the row of the table that has its present capacity.
Engine::Observable<Engine::Unit> SlotUpgrade(int index);
}  // namespace PacketHandlerWorld::Inventory

// Shows an item in detail, with what can be done with it.
class StoredItemDetail : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_item, m_lockToggle, m_favoritesToggle, m_mainTypeText, m_quantityText, m_nameText,
         m_descText, m_buttonUse, m_buttonUnuse)

  // Null hides the panel.
  void Setup(std::shared_ptr<ItemModel> item);
  void UseItem();
  void UnuseItem();
  void OnCreate() override;

 private:
  Engine::Child<PanelItemInventoryElement> m_item;
  Engine::Child<Tavi::ToggleCustom> m_lockToggle, m_favoritesToggle;
  Engine::Child<Engine::Text> m_mainTypeText, m_quantityText, m_nameText, m_descText;
  Engine::Child<Engine::Button> m_buttonUse, m_buttonUnuse;
  std::shared_ptr<ItemModel> itemModel;  // null while `Setup` sets the toggles, since that isn't a choice of the player
  Engine::SerialSubscription following;
};

// Offers more room for a storage.
class StoredItemInventoryExpandPopup : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_titleText, m_capacityText, m_requireCost, m_possessed, m_expandButton, m_closeButton)

  void Show(TypeDesign::ItemMainType storage);
  void OnCreate() override;

 private:
  void RequestExpend();

  Engine::Child<Engine::Text> m_titleText, m_capacityText;
  Engine::Child<PanelIconWithCount> m_requireCost, m_possessed;
  Engine::Child<Engine::Button> m_expandButton, m_closeButton;
  int currentLevelDesign = 0;
};

// The screen with everything in the player's bag.
class UICharacterInventory : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_viewTypeToggles, m_titleText, m_emptyText, m_capacityUsageText, m_expandCapacityButton,
         m_itemInventoryScrollView, m_sort, m_expandPopup, m_detail)

  void OnStart() override;

 private:
  void OnToggleChanged(StoredItemViewType type);
  void RefreshCapacity();

  std::vector<Engine::Ref<Tavi::ToggleCustom>> m_viewTypeToggles;  // in the order of the views
  Engine::Ref<Engine::Text> m_titleText, m_emptyText, m_capacityUsageText;
  Engine::Ref<Engine::Button> m_expandCapacityButton;
  Engine::Ref<StoredItemInventoryScrollView> m_itemInventoryScrollView;
  Engine::Ref<PanelSortTypeChange> m_sort;
  Engine::Ref<StoredItemInventoryExpandPopup> m_expandPopup;
  Engine::Ref<StoredItemDetail> m_detail;
};

}  // namespace Game
