/*
 * Runs three independent widgets of the event. One button starts the navigation and hides while a
 * guide is showing, a toast displays the points that the event model hands over and hides after a
 * delay, and a popup turns its buttons into a stream of codes. The popup's confirm and skip
 * buttons do nothing until Set has connected them.
 */
#include "game/festival/cbt_event_panels.h"

#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "game/data/model/cbt_event_model.h"
#include "game/data/model/model_manager.h"
#include "game/quest/navigation_manager.h"
#include "game/world/world_manager.h"
#include "rules/design/client_config.h"

namespace Game {

void CbtBasketballNaviButton::OnStart() {
  auto* button = Object().Get<Engine::Button>();
  bool isCity = WorldManager::Instance().CurrentWorldType() == Packet::ServerTypeEnum::WorldServer;
  // Returning here also skips the subscriptions, so nothing below can show the button again
  // outside the city.
  if (!button || !isCity) return Object().SetActive(false);
  auto& guide = NavigationManager::Instance();
  guide.IsShowing().Subscribe([this](bool isShowing) { Object().SetActive(!isShowing); }).AddTo(this);
  button->Clicked()
      .Subscribe([] {
        constexpr int court = 2;
        NavigationManager::Instance().Show(court);
      })
      .AddTo(this);
}

void PanelEventNotification::OnCreate() { m_notificationObject->SetActive(false); }

void PanelEventNotification::Show() {
  auto points = ModelManager::Instance().CBTEvent.TakeContentsGetResponse();
  if (!points) return;
  auto [received, today] = *points;
  m_textMessage->SetText(Engine::Format("{0}\r\n{1}({2}/{3})", GetString("ui_cbt_event2_tost_message"), received, today,
                                        DesignManager::CBTEvent().dailyCap));
  m_notificationObject->SetActive(true);
  // The serial subscription replaces the timer of an earlier toast, which could otherwise hide
  // this one too soon.
  disposable = Engine::After(DesignManager::ClientConfig().EventToastPopupLifeTime).Subscribe([this] {
    m_notificationObject->SetActive(false);
  });
}

void UIPopupCodeEvent::OnStart() {
  UIUser::OnStart();
  // Going back gives the same answer as the skip button.
  SetCustomBackButtonHandler([this] { codes.OnNext(""); });
}

Engine::Observable<std::string> UIPopupCodeEvent::Set() {
  // Set may run again on the same popup. Without this, the earlier handlers would stay and one
  // click would emit twice.
  m_disposables.Clear();
  codes.Dispose();
  m_inputFeld->SetPlaceholder(GetString("ui_cbt_event_popup_code_text"));
  m_skipButton->Clicked().Subscribe([this] { codes.OnNext(""); }).AddTo(m_disposables);
  m_confirmButton->Clicked().Subscribe([this] { codes.OnNext(m_inputFeld->GetText()); }).AddTo(m_disposables);
  m_inputFeld->Changed()
      .Subscribe([this](const std::string& text) { m_confirmButton->SetInteractable(!text.empty()); })
      .AddTo(m_disposables);
  return codes.AsObservable();
}

}  // namespace Game
