// What the player owns of looks and clothes, as lists that mark what the figure beside them shows.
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

// A row that a tap chooses. It follows the models for as long as it shows something.
class WardrobeElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, button, panelSelected)
  void OnCreate() override;
  void OnDeallocated() override;

 protected:
  // The row is named after the design.
  void Follow(int id, const Engine::Observable<Engine::Unit>& changes, std::function<bool()> isSelected);
  // After that, whatever else it shows.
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

// Of one type.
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

// Of one category, the newest first.
class ScrollViewCharacterCostume : public Tavi::SimpleRecycledScrollViewAdapter<CharacterCostumeElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<CharacterCostumeElement>)
  void Init(CostumeCategory category) { Category = category; }
  // From now on it is up to date whenever it can be seen.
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
