/*
 * Shows the player which lands they own and leads from there to a land's location. Both the count
 * in the management popup and the rows of the list come from LandStorageModel, and its `changed`
 * signal refreshes them. A tap on a row arrives as that row's element, whose model gives the land
 * index for UILandInformationPopup.
 */
#include "game/housing/screens/ui_land_owned.h"

#include "engine/text_format.h"
#include "game/city/world_object_city.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/screens/ui_land_information.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;
using Tavi::UIUserType;

static LandStorageModel& Lands() { return ModelManager::Instance().Lands; }

void UILandNftManagementPopup::OnStart() {
  UIUser::OnStart();
  m_landCertificationButton->Clicked()
      .Subscribe([] { UIManagerExtension::Instance().ShowLandCertificationPage(); })
      .AddTo(this);
  m_landOwnedCheckButton->Clicked()
      .Subscribe([] { UIManager::Instance().Push(UIUserType::UILandOwnedListPopup, true); })
      .AddTo(this);
  Lands().changed.Observe().Subscribe([this] { UpdateOwnedLandCount(); }).AddTo(this);
}

// Counts the lands by the current user's UserIdx, so the label is recomputed from the storage
// rather than adjusted by a difference.
void UILandNftManagementPopup::UpdateOwnedLandCount() {
  int count = Lands().Count(ModelManager::Instance().GetUserModel().UserIdx);
  m_landOwnedButtonText->SetText(Engine::Format(GetString("ui_land_owned_button"), count));
}

// ---------- the list of lands ----------

void OwnedLandListElementUI::OnCreate() { ClickBy(*m_button); }

void OwnedLandListElementUI::Set(const Tavi::ElementPtr& newElement) {
  // The cast holds because Request fills the list with OwnedLandListElement objects and nothing
  // else.
  auto& land = *static_cast<OwnedLandListElement&>(*newElement).model;
  m_icon->Set(land.buildingDesign.Value());
  if (m_landGradeSelector) m_landGradeSelector->Setup(land.design->Grade());
  m_textTokenID->SetText(Engine::Format("{0} : #{1}", GetString("ui_nft_token_id"), land.design->Token_id));
  m_address->SetText(land.design->Address());
}

void ScrollViewOwnedLandList::OnStart() {
  Lands().changed.Observe().Subscribe([this] { View->Refresh(); }).AddTo(this);
}

// GetOwned gives the whole list at once, so a call without `refresh` has nothing to add and passes
// on an empty batch.
void ScrollViewOwnedLandList::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<OwnedLandListElement>> elements;
  if (refresh)
    for (auto& land : Lands().GetOwned()) elements.push_back(std::make_shared<OwnedLandListElement>(land));
  onDone(elements, true);
}

void UILandOwnedListPopup::OnStart() {
  UIUser::OnStart();
  m_scrollView->OnClickAsObservable()
      .Subscribe([](const Tavi::ElementPtr& element) {
        // Directions need a city to walk in, so outside one the tap does nothing.
        if (!WorldObjectCity::Current()) return;
        auto& screen = UIManager::Instance().Push(UIUserType::UILandInformationPopup);
        screen.Get<UILandInformationPopup>()->SetFindMyLandDirection(
            static_cast<OwnedLandListElement&>(*element).model->landId());
      })
      .AddTo(this);
}

}  // namespace Game
