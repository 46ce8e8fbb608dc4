/*
 * Runs the bag screen: a list of items, details of the selected one, and a popup that enlarges a
 * storage. The screen connects them in OnStart: a view toggle changes the list, the list's
 * selection fills the details, and the expand button opens the popup for the storage in view.
 * Using an item and buying space are requests to the world server, and local models of storage
 * level and cost are changed only after the server has answered.
 */
#include "game/shop/bag/ui_character_inventory.h"

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/character/character_object_default.h"
#include "game/data/model/favorites_repository.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/presence.h"
#include "net/packet_handler.h"
#include "net/schema/shop.h"
#include "rules/design/craft_design.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Format;
using MainType = TypeDesign::ItemMainType;
using Action = Packet::CharacterActionType;

template <class... Values>
static void Log(const char* message, const Values&... values) {
  Tavi::Debugger::Log(Tavi::LogCategory::Default, Format(message, values...));
}

// `index` is the id of the design for the current level, as RequestExpend passes it. An error is
// logged here and still reaches the subscriber, which can then react to it.
Engine::Observable<Engine::Unit> PacketHandlerWorld::Inventory::SlotUpgrade(int index) {
  auto build = [=](Tavi::PacketBuilder& builder) {
    Log("SlotUpgrade index = {0}", index);
    return Packet::CreateInventorySlotUpgradeClient(builder, index);
  };
  return Tavi::PacketHandler::Send<Packet::InventorySlotUpgradeServer>(Tavi::ConnectionType::World, build)
      .AsUnit()
      .TapError(Tavi::LogError);
}

// ---------- one item ----------

void StoredItemDetail::OnCreate() {
  m_lockToggle->OnValueChangedAsObservable()
      .Subscribe([this](bool value) {
        // itemModel is null until Setup has finished, so values that the toggle emits before that
        // change nothing.
        if (itemModel) itemModel->SetLocked(value);
      })
      .AddTo(this);
  m_favoritesToggle->OnValueChangedAsObservable()
      .Subscribe([this](bool value) {
        // Only a real difference is passed on, so setting the toggle to what the item already is
        // changes no favorites.
        if (itemModel && itemModel->IsFavorite() != value)
          ModelManager::Instance().Favorites.ChangeFavorites(itemModel, value);
      })
      .AddTo(this);
  m_buttonUse->Clicked().Subscribe([this] { UseItem(); }).AddTo(this);
  m_buttonUnuse->Clicked().Subscribe([this] { UnuseItem(); }).AddTo(this);
}

void StoredItemDetail::Setup(std::shared_ptr<ItemModel> item) {
  following.Dispose();
  // Must be null while the toggles are set below, since their handlers write to itemModel. Going
  // from a locked item to an unlocked one would otherwise unlock the first.
  itemModel = nullptr;
  Object().SetActive(item != nullptr);
  if (!item) return;
  auto& design = *item->Design;
  m_item->Set(item);
  m_lockToggle->SetIsOn(item->IsLocked());
  m_favoritesToggle->SetIsOn(item->IsFavorite());
  m_mainTypeText->SetText(GetString(Format("ui_inventory_type_Icon_{0}", int(design.Type.MainType))));
  m_nameText->SetText(design.Name);
  m_descText->SetText(design.Desc);
  // From here on the toggles act on the new item.
  itemModel = item;
  following = item->changed.Observe().Subscribe([this, item] {
    // Only vehicles can be used. One of the two buttons is shown for them, depending on whether
    // the vehicle is in use, and neither for other items.
    bool isUsable = item->Design->Type.MainType == MainType::Vehicle;
    m_quantityText->SetText(std::to_string(item->Count));
    m_buttonUse->Object().SetActive(isUsable && !item->IsUsed());
    m_buttonUnuse->Object().SetActive(isUsable && item->IsUsed());
  });
}

void StoredItemDetail::UseItem() {
  auto* player = Player();
  if (!itemModel || itemModel->IsUsed() || !player) return;
  // A vehicle can be started only from rest. During any other action the player gets a toast and
  // no request is sent.
  if (player->Action().CurrentAction().Value() != Action::None)
    return UIManagerExtension::ShowToast("", GetString("ui_whileacting_toast_warning"));
  PacketHandlerWorld::CharacterActionClient(Action::Vehicle, nullptr, itemModel->Design->Id)
      .Subscribe([] { Tavi::UIManager::Instance().BackAll(); })
      .AddTo(this);
}

void StoredItemDetail::UnuseItem() {
  // Leaving the vehicle means asking for the action None, without an item.
  if (itemModel && itemModel->IsUsed())
    PacketHandlerWorld::CharacterActionClient(Action::None, nullptr, 0).Subscribe().AddTo(this);
}

// ---------- buying more space ----------

void StoredItemInventoryExpandPopup::OnCreate() {
  m_expandButton->Clicked().Subscribe([this] { RequestExpend(); }).AddTo(this);
  m_closeButton->Clicked().Subscribe([this] { Object().SetActive(false); }).AddTo(this);
}

void StoredItemInventoryExpandPopup::Show(MainType storage) {
  using DesignManager::Inventory::GetSlotUpgradeDesignByMainTypeLevel;
  auto& models = ModelManager::Instance();
  auto now = GetSlotUpgradeDesignByMainTypeLevel(storage, models.GetStorageLevel(storage));
  auto next = GetSlotUpgradeDesignByMainTypeLevel(storage, models.GetNextStorageLevel(storage));
  // Without a design for both levels there is nothing to buy, and the popup stays as it was.
  if (!now || !next)
    return Tavi::Debugger::Error(Tavi::LogCategory::Default, Format("Unhandled Type : {0}", int(storage)));
  // The price is part of the current level's design, not of the next one's. A step from capacity
  // 20 to 30 shows "20 >>> 30" and costs what the row for 20 says.
  auto& price = now->price;
  currentLevelDesign = now->Id;
  m_titleText->SetText(Format(GetString("ui_inventory_expand"), ItemTypeHelpers::GetMainTypeString(storage)));
  m_capacityText->SetText(Format("{0} >>> {1}", now->capacity, next->capacity));
  m_requireCost->Set(price);
  // A price may name a type of item or a single item. A type above 0 takes precedence, and
  // everything of that type is counted.
  m_possessed->Set(price.itemDesign(), int(price.ItemType) > 0 ? models.Items().GetCount(price.ItemType)
                                                               : models.Items().GetCount(price.ItemId));
  m_expandButton->SetInteractable(models.Items().HasEnough(price));
  Object().SetActive(true);
}

void StoredItemInventoryExpandPopup::RequestExpend() {
  // Prevents a second purchase while the first is under way. A failure enables the button again,
  // and after a success the next Show decides.
  m_expandButton->SetInteractable(false);
  Log("RequestExpend");
  PacketHandlerWorld::Inventory::SlotUpgrade(currentLevelDesign)
      .Subscribe(
          [this, id = currentLevelDesign] {
            Log("OnResponseExpend {0}", id);
            auto bought = DesignManager::Inventory::GetSlotUpgrade(id);
            // The design bought is that of the old level, so a purchase at level 2 sets the
            // storage to level 3.
            ModelManager::Instance().SetStorageLevel(bought->mainType, bought->upgradeLevel + 1);
            ModelManager::Instance().Items().ConsumeCount(bought->price);
            Object().SetActive(false);
          },
          [this](std::exception_ptr) { m_expandButton->SetInteractable(true); })
      .AddTo(this);
}

// ---------- the bag ----------

void UICharacterInventory::OnStart() {
  UIUser::OnStart();
  // Going back closes an open popup first, and leaves the bag only if there is none.
  SetCustomBackButtonHandler([this] {
    auto& popup = m_expandPopup->Object();
    popup.IsActive() ? popup.SetActive(false) : Tavi::UIManager::Instance().Back();
  });
  auto& list = *m_itemInventoryScrollView;
  list.Selected().Subscribe([this](const std::shared_ptr<ItemModel>& item) { m_detail->Setup(item); }).AddTo(this);
  // The position of a toggle is its view type, so the toggles must be in the order of
  // StoredItemViewType.
  for (std::size_t i = 0; i < m_viewTypeToggles.size(); ++i)
    m_viewTypeToggles[i]
        ->OnValueChangedAsObservable()
        .Subscribe([this, type = StoredItemViewType(i)](bool on) {
          // Switching views changes two toggles. Only the one turned on counts.
          if (on) OnToggleChanged(type);
        })
        .AddTo(this);
  m_sort->changed.Observe()
      .Subscribe([&, this] { list.SetSort(m_sort->SortType(), m_sort->SortDirection()); })
      .AddTo(this);
  ModelManager::Instance().levelChanged.Observe().Subscribe([this] { RefreshCapacity(); }).AddTo(this);
  m_expandCapacityButton->Clicked()
      .Subscribe([&, this] { m_expandPopup->Show(StorageOf(list.ViewType())); })
      .AddTo(this);
}

void UICharacterInventory::OnToggleChanged(StoredItemViewType type) {
  // Must come before RefreshCapacity, which asks the list for its view type.
  m_itemInventoryScrollView->SetViewType(type);
  bool isWhole = type == StoredItemViewType::All;
  // The number of the view is part of the text key: Tools is 3 and uses "ui_inventory_tab_3".
  m_titleText->SetText(GetString(isWhole ? "ui_inventory_title" : Format("ui_inventory_tab_{0}", int(type))));
  bool isLiked = type == StoredItemViewType::Favorites;
  m_emptyText->SetText(GetString(isLiked ? "ui_inventory_no_favourites" : "ui_inventory_empty"));
  RefreshCapacity();
}

// Shows the usage of one storage, or for favorites their number and limit. The view of all items
// has no single limit, so its text is hidden.
void UICharacterInventory::RefreshCapacity() {
  auto& models = ModelManager::Instance();
  auto type = m_itemInventoryScrollView->ViewType();
  auto storage = StorageOf(type);
  bool isStorage = storage != MainType::None;
  m_capacityUsageText->Object().SetActive(type != StoredItemViewType::All);
  m_capacityUsageText->SetText(
      isStorage ? Format("{0} / {1}", models.GetStorageUsage(storage), models.GeStorageCapacity(storage))
                : Format("{0} / {1}", models.Favorites.count(), FavoritesRepository::FavoritesRegisterMax));
  m_expandCapacityButton->Object().SetActive(isStorage);
  // The button is enabled only if the storage has a next level. Whether the player can pay is
  // checked by the popup.
  m_expandCapacityButton->SetInteractable(isStorage && DesignManager::Inventory::ExistSlotUpgradeDesignByMainTypeLevel(
                                                           storage, models.GetNextStorageLevel(storage)));
}

}  // namespace Game
