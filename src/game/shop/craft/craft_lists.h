// Lists of recipes, and of what is being made.
#pragma once
#include "engine/canvas/button.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/screens/item_panels.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/widgets/panel_progress.h"

namespace Game {

using RecipePtr = DesignPtr<Design::Craft::RecipeDesign>;

// Whether the player's level is still too low for the recipe.
bool IsLocked(const Design::Craft::RecipeDesign& recipe);

// The order matters: the tabs of the screen are indexed by it, their titles end in its numbers,
// and from `Costume` on it runs parallel to the item types. The views up to `All` aren't narrowed
// to a type.
enum class CraftViewType { Crafting, All, Costume, Vehicle, Tools, RawMaterials, Furniture, Max };

// Shows what a recipe makes, and how much of it. The colour of the name shows how well the recipe suits the player's
// level.
class PanelCraftProduct : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_iconImage, m_productGradeSelector, m_recipeGradeSelector, m_productNameText,
         m_craftConditionColors, m_productMainTypeText, m_amountText)
  void Set(const Design::Craft::RecipeDesign& recipe, int productions = 1);

 private:
  Engine::Child<Tavi::ImageDynamic> m_iconImage;
  Engine::Ref<ItemGradeSelector> m_productGradeSelector, m_recipeGradeSelector;
  Engine::Child<Engine::Text> m_productNameText, m_productMainTypeText, m_amountText;
  std::vector<Engine::Color> m_craftConditionColors;
};

// ---------- what can be made ----------

struct CraftMenuElement : Tavi::RecycledScrollViewElement {
  explicit CraftMenuElement(RecipePtr recipe) : design(std::move(recipe)) {}
  // The id of the recipe stays the same across refreshes, although the elements are built anew.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(design->Id); }
  RecipePtr design;
};

// A row of the recipe list. Its numbers are for a single production at the citizen's present level
// and are read when the row is filled, so a new level shows only after the next `Set`.
class CraftMenuRecipe : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, m_product, m_levelText, m_rewardExpText, m_productionTimeText, m_selectButton,
         m_selectedImage, m_lockObject)
  void OnCreate() override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void OnSelected(bool selected) override;

  Engine::Child<PanelCraftProduct> m_product;
  Engine::Child<Engine::Text> m_levelText, m_rewardExpText, m_productionTimeText;
  Engine::Child<Engine::Button> m_selectButton;
  Engine::Ref<Engine::SceneObject> m_selectedImage, m_lockObject;
};

// Builds its elements anew on each refresh and then selects the first one, so changing the view,
// filter, order or station also resets the selection.
class CraftMenuScrollView : public Tavi::SimpleRecycledScrollViewAdapter<CraftMenuElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<CraftMenuElement>)
  enum FilterType { All, Unlock, Able, Max };

  // `filter` is a `FilterType`, passed as a number so that the screen can cycle through the
  // values. A `station` of 0 lists the recipes of all station grades.
  void Show(CraftViewType view, int filter, bool isDescending, int station);
  // Emits the selected recipe, or null if the list is empty.
  Engine::Observable<RecipePtr> Selected() const { return selected.AsObservable(); }
  void OnStart() override;

 private:
  void Request(bool refresh, Done onDone) override;
  bool IsVisibleItem(const Design::Craft::RecipeDesign& recipe) const;
  void Select(const Tavi::ElementPtr& element);

  CraftViewType viewType = CraftViewType::All;
  int filterType = All, stationId = 0;
  bool sortDirection = false;  // true: the highest level first
  Engine::Subject<RecipePtr> selected;
};

// ---------- what is being made ----------

struct CraftingElement : Tavi::RecycledScrollViewElement {
  CraftingElement(std::shared_ptr<CraftingModel> craft, bool isOnline) : model(std::move(craft)), online(isOnline) {}
  // The address of the model serves as the id. The element shares ownership, so the address can't
  // be reused while the element lives.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(model.get()); }
  std::shared_ptr<CraftingModel> model;
  bool online;  // whether the player stands at its station
};

// A row for one craft. Each update asks the model whether it's completed: until then the row
// offers to cancel or to buy the remaining time, and afterwards to receive the product.
class CraftingRecipe : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, m_product, m_craftingProgress, m_craftingRemainText, m_cancleBtn, m_shortenPrice,
         m_immediatelyCompleteBtn, m_receiveBtn, m_receiveHintText)
  void OnCreate() override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  // Otherwise the timer would go on updating a row that has left the list.
  void OnDeallocated() override { ticking.Dispose(); }
  void UpdateProgress();
  bool HasShortenPrice() const;
  ItemWithCountDesign ShortenPrice() const;
  void Cancel();
  void Receive();

  Engine::Child<PanelCraftProduct> m_product;
  Engine::Child<Tavi::PanelProgress> m_craftingProgress;
  Engine::Child<Engine::Text> m_craftingRemainText, m_receiveHintText;
  Engine::Child<PanelIconWithCount> m_shortenPrice;
  Engine::Child<Engine::Button> m_cancleBtn, m_immediatelyCompleteBtn, m_receiveBtn;
  // Must be set by `Set` before anything else runs, since the buttons and the timer dereference it
  // without a check.
  std::shared_ptr<CraftingModel> model;
  bool online = false;
  Engine::SerialSubscription ticking;
};

// Rebuilds the list when the crafts change, and leaves the passing of time to the rows.
class CraftingScrollView : public Tavi::SimpleRecycledScrollViewAdapter<CraftingElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<CraftingElement>)
  void Show(bool isDescending, int station);
  void OnStart() override;

 private:
  void Request(bool refresh, Done onDone) override;

  int stationId = 0;
  bool sortDirection = false;
};

}  // namespace Game
