/*
 * Shows the event's points and countdowns, claims collected points, and opens this screen from a
 * button. ButtonCBTEvent requests fresh points first, and only on success pushes the screen and
 * calls Set, which starts a tick every second. The point texts follow the model's observables, so
 * a request only has to update the model. The countdowns are redrawn by the ticks, which ask the
 * server again once more than one reward may be due.
 */
#include "game/festival/ui_cbt_event.h"

#include "core/localization_manager.h"
#include "core/sound_triggers.h"
#include "core/value_ex.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "game/data/model/cbt_event_model.h"
#include "game/data/model/model_manager.h"
#include "game/festival/cbt_event_requests.h"
#include "game/quest/navigation_manager.h"
#include "game/world/world_manager.h"
#include "rules/design/client_config.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;
namespace Requests = PacketHandlerWorld::CBTEvent;

static CBTEventModel& Event() { return ModelManager::Instance().CBTEvent; }

void UICBTEvent::OnStart() {
  UIUser::OnStart();
  auto& event = Event();
  // Both kinds of points count towards the same daily cap, so a change of either one redraws the
  // total.
  Engine::CombineLatest([](int contents, int playTime) { return contents + playTime; },
                        event.contentsPoint.AsObservable(), event.playTimePoint.AsObservable())
      .Subscribe([this](int points) { ShowToday(points); })
      .AddTo(this);
  event.contentsPoint.Subscribe([this](int points) { m_contentsPointText->Set(points); }).AddTo(this);
  event.playTimePoint.Subscribe([this](int points) { m_playTimePointText->Set(points); }).AddTo(this);
  ShowReward();
  m_claimButton->Clicked().Subscribe([this] { Claim(); }).AddTo(this);
  m_naviButton->Clicked()
      .Subscribe([] {
        constexpr int whereToPlay = 7;
        NavigationManager::Instance().Show(whereToPlay);
        UIManager::Instance().Back();
      })
      .AddTo(this);
}

void UICBTEvent::Claim() {
  // The new numbers arrive through the model, so a successful claim has only its sound left to
  // play.
  auto ring = [this] {
    if (auto* sound = Object().Get<Tavi::SoundTrigger>()) sound->Play();
  };
  claiming.Start(Requests::BetaEventPointGetClient(), ring);
}

void UICBTEvent::ShowToday(int points) {
  int cap = DesignManager::CBTEvent().dailyCap;
  // With 30 points and a cap of 120 the rate is 0.25, a quarter of the bar. A cap of zero gives an
  // empty bar instead of a division by zero.
  float rate = cap > 0 ? float(points) / float(cap) : 0;
  m_DailyLimitStateText->SetText(Engine::Format("{0}/{1}", points, cap));
  m_dailyLimitProgressPanel->SetRate(rate);
  m_dailyProgressRatioText->SetText(Engine::Format("{0:P0}", rate));
}

void UICBTEvent::ShowReward() {
  auto& reward = DesignManager::CBTEvent().rewardItem;
  if (reward) m_rewardHavePanel->SetByItemId(reward->Id);
  // Subscribes even without a reward item, so the claim button still follows the points.
  Event()
      .remainReceivePoint
      .Subscribe([this, reward](int points) {
        m_remainReceivePointPanel->Set(reward, points);
        m_claimButton->SetInteractable(points > 0);
      })
      .AddTo(this);
}

// ---------- times ----------

void UICBTEvent::Set() {
  // Drops a request left from an earlier opening. The flags must be cleared with it: its callbacks
  // won't run any more, and a leftover isSyncing would keep Tick from ever asking again.
  syncing.Dispose();
  isSyncing = isBehind = false;
  UpdateTimeString();
  m_disposable = Engine::Every(1).Subscribe([this] { Tick(); });
}

void UICBTEvent::Tick() {
  // The phone adds a reward by itself when it is due. If several are due, only the server knows how many.
  auto behind = -Event().connectionRewardTimer.RemainingSec();
  // If a reward takes 600 seconds, a timer 600 seconds overdue means that a second one is due as
  // well. The flag stays set until the server has answered, even if the timer is moved on
  // meanwhile.
  isBehind |= behind >= float(DesignManager::CBTEvent().accessTimeSec);
  // The display keeps running while a request is under way, and no second request is sent.
  if (isSyncing || !isBehind) return UpdateTimeString();
  isSyncing = true;
  syncing.Follow(
      Requests::BetaEventPointInfoClient(),
      [this] {
        isSyncing = isBehind = false;
        UpdateTimeString();
      },
      [this](std::exception_ptr) { isSyncing = false; });
}

void UICBTEvent::UpdateTimeString() {
  using namespace Tavi::ValueEx;
  auto& event = Event();
  // Updated before anything is read, so that the points and both countdowns below belong to the
  // same moment.
  event.UpdateTimer(WorldManager::Instance().ServerTime.CurrentTime());
  // At the cap no more points can be earned today, so the countdown to the next reward is hidden
  // while the one to the reset stays.
  bool earns = event.contentsPoint.Value() + event.playTimePoint.Value() < DesignManager::CBTEvent().dailyCap;
  auto next = earns ? ToStringFormatTimeMS(event.connectionRewardTimer.RemainingSecClamp()) : "";
  auto reset = ToStringFormatTimeHMS(event.dailyRewardLimitResetTimer.RemainingSecClamp());
  auto& texts = Tavi::LocalizationManager::Instance();
  m_leftTime->SetText(texts.GetStringFormat("ui_cbt_event2_popup_connect_reward", next));
  m_leftTime->Object().SetActive(earns);
  m_dailyLimitResetText->SetText(texts.GetStringFormat("ui_cbt_event2_popup_daily_limit_caution", reset));
}

// ---------- the button that opens it ----------

void ButtonCBTEvent::OnStart() {
  auto* button = Object().Get<Engine::Button>();
  if (!button) return;
  auto open = [] { UIManager::Instance().Push(Tavi::UIUserType::CBTEvent, true).Get<UICBTEvent>()->Set(); };
  // If the request fails, the screen stays closed. The error handler is empty because Ask has
  // already logged the error.
  button->Clicked()
      .Subscribe([this, open] { opening.Start(Requests::BetaEventPointInfoClient(), open, [](std::exception_ptr) {}); })
      .AddTo(this);
}

}  // namespace Game
