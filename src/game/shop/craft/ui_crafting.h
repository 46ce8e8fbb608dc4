#pragma once
#include "core/ui_events.h"
#include "engine/reactive_property.h"
#include "game/character/interactable_object_base.h"
#include "game/shop/craft/craft_lists.h"
#include "ui/ui.h"
#include "ui/widgets/selectors.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// Shows a material: how many the player has, and how many are needed.
class ConsumeItem : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_iconImage, m_gradeSelector, m_nameText, m_countText, m_lackingObject)
  void Set(const ItemWithCountDesign& material, int productionCount);

 private:
  Engine::Child<Tavi::ImageDynamic> m_iconImage;
  Engine::Ref<ItemGradeSelector> m_gradeSelector;
  Engine::Ref<Engine::SceneObject> m_lackingObject;
  Engine::Child<Engine::Text> m_nameText, m_countText;
};

// Shows a recipe in detail, with how often to make it and what that costs.
class CraftMenuDetail : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_product, m_productDescriptionText, m_levelText, m_rewardExpText, m_productionTimeText,
         m_lockObject, m_consumeItems, m_taxText, m_commissionGold, m_commissionGem, m_productionCountText,
         m_productionCountAddBtn, m_productionCountSubtractBtn, m_productionCountMaxBtn, m_productionExecuteBtn)

  // Null hides the panel.
  void Setup(RecipePtr selected, int station);
  // How often the materials suffice for the recipe, but at most `wish`.
  int GetPossibleProductionCount(int wish) const;
  void OnStart() override;

 private:
  void SetCount(int count);
  void Show();
  void Execute();

  Engine::Child<PanelCraftProduct> m_product;
  Engine::Child<Engine::Text> m_productDescriptionText, m_levelText, m_rewardExpText, m_productionTimeText, m_taxText;
  Engine::Child<Engine::Text> m_productionCountText;
  std::vector<Engine::Ref<ConsumeItem>> m_consumeItems;
  Engine::Child<PanelIconWithCount> m_commissionGold, m_commissionGem;
  Engine::Child<Engine::Button> m_productionCountAddBtn, m_productionCountSubtractBtn, m_productionCountMaxBtn;
  Engine::Child<Engine::Button> m_productionExecuteBtn;
  Engine::Ref<Engine::SceneObject> m_lockObject;
  RecipePtr design;
  int stationId = 0, productionCount = 1;
};

// Shows recipes, and what is being made. Away from a station, players can only look, or pay to finish something sooner.
class UICrafting : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, m_viewTypeToggles, m_titleText, m_offLine, m_countInfoText, m_changeFilterBtn, m_filterText,
         m_sortDirectionToggle, m_craftingObject, m_recipeMenuObject, m_craftingScrollView, m_craftMenuScrollView,
         m_detail, m_craftingState)

  Tavi::ScreenId GetId() const override;
  void SetStationId(int id) { stationId.Set(id); }
  void OnStart() override;
  void OnUIHide() override { SetStationId(0); }

 private:
  void OnToggleChanged(CraftViewType type);
  void Refresh();
  void UpdateCountInfo();

  std::vector<Engine::Ref<Tavi::ToggleCustom>> m_viewTypeToggles;  // in the order of the views
  Engine::Ref<Engine::Text> m_titleText, m_countInfoText, m_filterText;
  Engine::Ref<Engine::SceneObject> m_offLine, m_craftingObject, m_recipeMenuObject;
  Engine::Ref<Engine::Button> m_changeFilterBtn;
  Engine::Ref<Tavi::ToggleCustom> m_sortDirectionToggle;
  Engine::Ref<CraftingScrollView> m_craftingScrollView;
  Engine::Ref<CraftMenuScrollView> m_craftMenuScrollView;
  Engine::Ref<CraftMenuDetail> m_detail;
  Engine::Ref<Tavi::SceneObjectSelector> m_craftingState;  // nothing is being made, something is, or something is ready
  Engine::ReactiveProperty<int> stationId{0};
  CraftViewType viewType = CraftViewType::All;
  int filterType = CraftMenuScrollView::All;
};

// A workbench in the world.
class CratfStationObject : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, stationId)

  Type GetInteractionType() const override { return Type::CraftStation; }
  void DoInteraction() override;

 private:
  int stationId = 0;
};

}  // namespace Game
