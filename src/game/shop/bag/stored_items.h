// The list of items in the player's bag.
#pragma once
#include "engine/canvas/button.h"
#include "game/data/model/item_model.h"
#include "game/screens/item_panels.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// The order matters: the bag's toggles and title keys use these numbers, and StorageOf expects the
// storages to come last, from Vehicle on.
enum class StoredItemViewType { Favorites, All, Vehicle, Tools, RawMaterials };
// `None` for the two views that show items from all storages.
TypeDesign::ItemMainType StorageOf(StoredItemViewType type);

struct StoredItemInventoryElement : Tavi::RecycledScrollViewElement {
  explicit StoredItemInventoryElement(std::shared_ptr<ItemModel> item) : itemModel(std::move(item)) {}
  // The address of the model identifies the element. Request wraps the items anew each time, and
  // this lets two wrappers of the same item count as equal. The element owns a share of the model,
  // so the address can't be reused meanwhile.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(itemModel.get()); }
  std::shared_ptr<ItemModel> itemModel;
};

class StoredItemInventoryUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, m_item, m_quantityText, m_selectButton, m_selectedImage)
  void OnCreate() override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void OnSelected(bool selected) override;
  // Stops following the item once the element no longer shows it.
  void OnDeallocated() override { following.Dispose(); }

  Engine::Child<PanelItemInventoryElement> m_item;
  Engine::Child<Engine::Text> m_quantityText;
  Engine::Child<Engine::Button> m_selectButton;
  // Optional, unlike the children above.
  Engine::Ref<Engine::SceneObject> m_selectedImage;
  // Follows the changes of the item shown now, and holds that item alive.
  Engine::SerialSubscription following;
};

class StoredItemInventoryScrollView : public Tavi::SimpleRecycledScrollViewAdapter<StoredItemInventoryElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<StoredItemInventoryElement>)
  enum SortType { Name, Grade, Max };

  void SetViewType(StoredItemViewType type);
  StoredItemViewType ViewType() const { return viewType; }
  void SetSort(int newSortType, bool isDescending);
  // Emits the selected item, or null if the list is empty.
  Engine::Observable<std::shared_ptr<ItemModel>> Selected() const { return selected.AsObservable(); }
  void OnStart() override;

 private:
  // With `refresh` the items are fetched through GetInventoryItems and the first one is selected.
  // Otherwise the selection is left alone.
  void Request(bool refresh, Done onDone) override;
  bool IsVisibleItem(const ItemModel& item) const;
  void Sort(std::vector<std::shared_ptr<ItemModel>>& items) const;
  // Null is allowed and means that nothing is selected.
  void SelectItem(const Tavi::ElementPtr& element);

  StoredItemViewType viewType = StoredItemViewType::Favorites;
  // An int, since it comes from PanelSortTypeChange, which counts its name keys. Sort checks it
  // against Max.
  int sortType = Name;
  bool sortDirection = false;  // true: descending
  Engine::Subject<std::shared_ptr<ItemModel>> selected;
};

// Lets the player choose by what a list is sorted, and in which direction.
class PanelSortTypeChange : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_sortTypeChangeButton, m_sortDirectionToggle, m_sortTypeNameKeys, m_sortTypeText)

  int SortType() const { return sortType; }
  bool SortDirection() const;
  // Fires without a value. Listeners read SortType() and SortDirection() themselves.
  Tavi::ChangedSubject changed;
  void OnStart() override;

 private:
  void ChangeNextSortType();

  Engine::Child<Engine::Button> m_sortTypeChangeButton;
  Engine::Child<Tavi::ToggleCustom> m_sortDirectionToggle;
  Engine::Child<Engine::Text> m_sortTypeText;
  // Their order must be that of the list's SortType, since the index of a key is the sort type.
  std::vector<std::string> m_sortTypeNameKeys;  // text keys of the sort types
  int sortType = 0;
};

}  // namespace Game
