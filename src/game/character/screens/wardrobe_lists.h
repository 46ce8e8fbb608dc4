// Lists of the looks and clothes that the player owns. They mark what the figure beside them wears.
#pragma once
#include "engine/canvas/button.h"
#include "game/character/screens/panel_icon_character_appearance.h"
#include "game/data/model/costume_models.h"
#include "ui/list/recycled_scroll_view.h"

namespace Game {

struct CharacterAppearanceElement : Tavi::RecycledScrollViewElement {
  explicit CharacterAppearanceElement(AppearancePtr model) : Model(std::move(model)) {}
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Model->Design->Id); }
  AppearancePtr Model;
};

struct CharacterCostumeElement : Tavi::RecycledScrollViewElement {
  explicit CharacterCostumeElement(CostumePtr model) : model(std::move(model)) {}
  Tavi::ElementId GetIdentifier() const override { return model->Serial; }
  CostumePtr model;
};

// A row that the player can tap. While it shows an element, it follows changes of the models.
class WardrobeElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, button, panelSelected)
  void OnCreate() override;
  void OnDeallocated() override;

 protected:
  // Marks the row as selected while `isSelected` is true. `id` becomes the name of its object.
  void Follow(int id, const Engine::Observable<Engine::Unit>& changes, std::function<bool()> isSelected);
  // Called after `Follow`, to update something else in the row, too.
  void AlsoFollow(const Engine::Observable<Engine::Unit>& changes, std::function<void()> show);
  void Reload(const Tavi::ElementPtr& newElement, const Tavi::ElementPtr&) override { Set(newElement); }
  virtual void ClearIcon() = 0;
  Engine::Child<Engine::SceneObject> panelSelected;

 private:
  Engine::Child<Engine::Button> button;
  Engine::SubscriptionSet disposables;
};

class CharacterAppearanceElementUI : public WardrobeElementUI {
 public:
  FIELDS(WardrobeElementUI, panelIcon)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void ClearIcon() override { panelIcon->Clear(); }
  Engine::Child<PanelIconCharacterAppearance> panelIcon;
};

class CharacterCostumeElementUI : public WardrobeElementUI {
 public:
  FIELDS(WardrobeElementUI, imageIcon)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void ClearIcon() override { imageIcon->Clear(); }
  Engine::Child<Tavi::ImageDynamic> imageIcon;
};

// The player's looks of one type.
class ScrollViewCharacterAppearance : public Tavi::SimpleRecycledScrollViewAdapter<CharacterAppearanceElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<CharacterAppearanceElement>, Category)
  void Set();
  void OnEnable() override { Shown.OnNext({}); }

  TypeDesign::AppearanceType Category{};
  Engine::Subject<Engine::Unit> Shown;

 private:
  void Request(bool refresh, Done onDone) override;
};

// The player's clothes of one category, the newest first.
class ScrollViewCharacterCostume : public Tavi::SimpleRecycledScrollViewAdapter<CharacterCostumeElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<CharacterCostumeElement>)
  void Init(CostumeCategory category) { Category = category; }
  // From now on, the list stays up to date while it is visible.
  void Set();
  void OnEnable() override { Follow(); }
  void OnDisable() override { disposable.Dispose(); }

 private:
  void Request(bool refresh, Done onDone) override;
  void Follow();

  CostumeCategory Category = CostumeCategory::All;
  bool isSet = false;
  Engine::SerialSubscription disposable;
};

}  // namespace Game
