// Panels with which a new player chooses the looks of their character. They also show choices made elsewhere, such as
// by the random button.
#pragma once
#include <vector>

#include "engine/canvas/button.h"
#include "game/character/screens/panel_icon_character_appearance.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// Two arrows that go through the choices for one part.
class PanelCharacterAppearanceSelect : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_type, m_buttonPrev, m_buttonNext, m_imageIcon)
  void Set(CharacterAppearanceEquipModel& equipModel);

 private:
  void Step(CharacterAppearanceEquipModel& equipModel, int by);
  void Show(const DesignPtr<CharacterAppearanceDesign>& design);

  TypeDesign::AppearanceType m_type{};
  Engine::Child<Engine::Button> m_buttonPrev, m_buttonNext;
  Engine::Child<PanelIconCharacterAppearance> m_imageIcon;
  std::vector<DesignPtr<CharacterAppearanceDesign>> m_appearances;
  int current = 0;
};

class CharacterCreateElementUI : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_toggle)

  // Shows a design. The stream fires whenever it is chosen.
  Engine::Observable<Engine::Unit> Set(DesignPtr<CharacterAppearanceDesign> newDesign);
  void SetOn(bool on) { m_toggle->SetIsOn(on); }
  const DesignPtr<CharacterAppearanceDesign>& Design() const { return design; }

 protected:
  virtual void Show(const CharacterAppearanceDesign& shown) = 0;

 private:
  Engine::Ref<Tavi::ToggleCustom> m_toggle;
  DesignPtr<CharacterAppearanceDesign> design;
};

class CharacterCreateBodyElementUI : public CharacterCreateElementUI {
 public:
  FIELDS(CharacterCreateElementUI, m_panelIcon)

 private:
  void Show(const CharacterAppearanceDesign& shown) override { m_panelIcon->Set(shown); }
  Engine::Child<PanelIconCharacterAppearance> m_panelIcon;
};

class CharacterCreateSkinElementUI : public CharacterCreateElementUI {
 public:
  FIELDS(CharacterCreateElementUI, m_imageTint)

 private:
  void Show(const CharacterAppearanceDesign& shown) override { m_imageTint->SetColor(shown.Color); }
  Engine::Child<Engine::Image> m_imageTint;
};

// Shows all choices side by side. The layout has the first one, which is copied for the others.
class PanelCharacterAppearanceToggles : public Engine::Component {
 public:
  FIELDS(Engine::Component, elementUI)
  void Set(CharacterAppearanceEquipModel& equipModel);

 protected:
  virtual TypeDesign::AppearanceType Type() const = 0;

 private:
  Engine::Ref<CharacterCreateElementUI> elementUI;
  std::vector<Engine::Ref<CharacterCreateElementUI>> elements;
};

class PanelCharacterAppearanceSelectBody : public PanelCharacterAppearanceToggles {
 public:
  FIELDS(PanelCharacterAppearanceToggles)

 private:
  TypeDesign::AppearanceType Type() const override { return TypeDesign::AppearanceType::Body; }
};

class PanelCharacterAppearanceSelectSkin : public PanelCharacterAppearanceToggles {
 public:
  FIELDS(PanelCharacterAppearanceToggles)

 private:
  TypeDesign::AppearanceType Type() const override { return TypeDesign::AppearanceType::Skin; }
};

}  // namespace Game
