/*
 * Fills lists of gestures, and plays the one that the player taps. A list turns the designs of its
 * category into elements, and a row shows the icon and name of its element. The screen listens to
 * the clicks of each list below `rootScrollView` and sends the design's id to the server.
 */
#include "game/character/screens/ui_social_motion.h"

#include "engine/text_format.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/presence.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

void SocialMotionElementUI::OnCreate() { ClickBy(*button); }

void SocialMotionElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& design = *static_cast<SocialMotionElement&>(*newElement).Design;
  imageIcon->Set(design.GetIconPath());
  // The key of the text is made from the id: a design with id 12 uses "social_ani_name_12".
  m_textMotionName->SetText(GetString(Engine::Format("social_ani_name_{0}", design.Id)));
}

void ScrollViewSocialMotion::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<SocialMotionElement>> elements;
  // A refresh delivers the whole category at once, so any other request has nothing to add.
  if (refresh)
    for (auto& design : DesignManager::GetSocialMotionDesigns(category))
      elements.push_back(std::make_shared<SocialMotionElement>(design));
  onDone(std::move(elements), true);
}

void UISocialMotion::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseInputAction(*this, inputAction, false);
  if (!rootScrollView) return;
  for (auto* list : rootScrollView->GetAllInTree<ScrollViewSocialMotion>())
    list->View->OnClickAsObservable()
        .Subscribe(
            [this](const Tavi::ElementPtr& element) { SendSocialAction(static_cast<SocialMotionElement&>(*element)); })
        .AddTo(this);
}

void UISocialMotion::SendSocialAction(const SocialMotionElement& element) {
  PacketHandlerWorld::CharacterActionClient(Packet::CharacterActionType::SocialAction, nullptr, element.Design->Id)
      .Subscribe([this](bool accepted) {
        // Closes whether or not the server accepted the gesture. The toast comes after that, and
        // only for a refusal.
        Tavi::UIManager::Instance().Close(GetId());
        if (!accepted) UIManagerExtension::ShowToast("", GetString("ui_whileacting_toast_warning"));
      })
      .AddTo(this);
}

}  // namespace Game
