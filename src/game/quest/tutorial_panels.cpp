/*
 * Steps through the parts of a dialogue or a picture tutorial and reports the end through
 * onCompleted. In both panels the end is reached when the design has no part for the index.
 */
#include "game/quest/tutorial_panels.h"

#include "core/asset_catalog_manager.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"

namespace Game {

void PanelDialogue::Set(DesignPtr<DialogueDesign> design) {
  index = 0;
  next = buttonNext->Clicked().Subscribe([this, design] { ShowPart(*design); });
  ShowPart(*design);
}

void PanelDialogue::ShowPart(const DialogueDesign& design) {
  auto* part = design.Get(index);
  if (!part) return onCompleted.OnNext({});
  textDialogue->SetText(part->Message);
  // The index goes up after its part was read, so keys count from 1: the first part of dialogue 7
  // shows the hint named "dialogue_7_1".
  auto key = Engine::Format("dialogue_{0}_{1}", design.Id, ++index);
  if (hints)
    for (auto* hint : hints->Children()) hint->SetActive(hint->Name() == key);
}

void PanelImageTutorial::OnCreate() {
  buttonPrev->Clicked().Subscribe([this] { ShowPart(index - 1); }).AddTo(this);
  buttonNext->Clicked().Subscribe([this] { ShowPart(index + 1); }).AddTo(this);
  buttonClose->Clicked().Subscribe([this] { onCompleted.OnNext({}); }).AddTo(this);
}

void PanelImageTutorial::Set(const DesignPtr<TutorialDesign>& newDesign) {
  design = newDesign;
  // Without this, the picture of an earlier tutorial would remain if the first part's image is not
  // in the catalog.
  imageTutorial->Clear();
  ShowPart(0);
}

void PanelImageTutorial::ShowPart(int newIndex) {
  auto* part = design->Get(newIndex);
  if (!part) return onCompleted.OnNext({});
  // The index only moves to a part that exists, so going past the last one leaves that part in
  // place.
  index = newIndex;
  textDescription->SetText(part->Description);
  auto path = part->GetImagePath();
  if (Tavi::AssetCatalogManager::Instance().IsExistsAddress(path)) imageTutorial->Set(path);
  buttonPrev->Object().SetActive(index != 0);
}

void PanelImageTutorial::OnUIHide() {
  if (imageTutorial) imageTutorial->Clear();
}

}  // namespace Game
