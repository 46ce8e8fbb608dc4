/*
 * Connects the panels of character creation to one equip model. A choice equips a design there,
 * and the model's change event then updates the panels, so that choices made elsewhere take the
 * same path. The subscriptions hold the model by reference, so it has to outlive them.
 */
#include "game/character/screens/create_panels.h"

#include <algorithm>

#include "engine/scene_object.h"

namespace Game {

using Look = DesignPtr<CharacterAppearanceDesign>;

static void Equip(CharacterAppearanceEquipModel& equipModel, const Look& design) {
  // Skipping a design that is already worn also keeps a toggle that is switched on by the change
  // event from equipping it again.
  if (!equipModel.IsEquipped(design))
    equipModel.Equip(std::make_shared<CharacterAppearanceModel>(design, design->Color));
}

// ---------- choice by arrows ----------

void PanelCharacterAppearanceSelect::Set(CharacterAppearanceEquipModel& equipModel) {
  m_appearances = DesignManager::GetCharacterCreateAppearances(m_type);
  if (m_appearances.empty()) return Object().SetActive(false);
  // This only shows the first choice; nothing is equipped until an arrow is pressed.
  Show(m_appearances.at(std::size_t(current)));
  m_buttonPrev->Clicked().Subscribe([&, this] { Step(equipModel, -1); }).AddTo(this);
  m_buttonNext->Clicked().Subscribe([&, this] { Step(equipModel, 1); }).AddTo(this);
  equipModel.EquipChanged().Subscribe([this](const AppearancePtr& model) { Show(model->Design); }).AddTo(this);
}

void PanelCharacterAppearanceSelect::Step(CharacterAppearanceEquipModel& equipModel, int by) {
  int count = int(m_appearances.size());
  // Adding `count` keeps the index from going negative: with 5 choices, a step back from 0 gives
  // 4, and a step on from 4 gives 0. `current` itself moves later, in Show.
  Equip(equipModel, m_appearances[std::size_t((current + by + count) % count)]);
}

void PanelCharacterAppearanceSelect::Show(const Look& design) {
  auto found = std::ranges::find(m_appearances, design);
  // A design that isn't among this panel's choices leaves the icon and the position as they are.
  if (found == m_appearances.end()) return;
  current = int(found - m_appearances.begin());
  m_imageIcon->Set(*design);
}

// ---------- choice by toggles ----------

Engine::Observable<Engine::Unit> CharacterCreateElementUI::Set(Look newDesign) {
  design = std::move(newDesign);
  Show(*design);
  // Only switching on counts, so the toggle that goes off when the choice changes equips nothing.
  return m_toggle->OnValueChangedAsObservable().Filter([](bool on) { return on; }).AsUnit();
}

void PanelCharacterAppearanceToggles::Set(CharacterAppearanceEquipModel& equipModel) {
  auto designs = DesignManager::GetCharacterCreateAppearances(Type());
  if (designs.empty()) return Object().SetActive(false);
  for (auto& design : designs) {
    auto* element = elementUI.Get();
    if (!elements.empty()) element = elementUI->Object().Copy(&Object()).Get<CharacterCreateElementUI>();
    elements.emplace_back(element);
    element->Set(design).Subscribe([&equipModel, design] { Equip(equipModel, design); }).AddTo(this);
  }
  // This follows the subscriptions, so that switching the first toggle on can also equip its
  // design.
  elementUI->SetOn(true);
  equipModel.EquipChanged()
      .Subscribe([this](const AppearancePtr& model) {
        for (auto& element : elements)
          if (element->Design() == model->Design) element->SetOn(true);
      })
      .AddTo(this);
}

}  // namespace Game
