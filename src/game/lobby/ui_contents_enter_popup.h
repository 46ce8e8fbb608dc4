#pragma once
#include <string>

#include "core/ui_events.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "net/schema/types.h"
#include "ui/ui.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

struct ContentsRankingUserInfoModel;

// Shows which game a gate of the city leads to, and the player's rank in that game. The player can walk on meanwhile.
class UIContentsEnterPopup : public Tavi::UIUser, public Tavi::IUIShowHandler, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, m_buttonEnter, m_inputAction, m_textContentsEnter, m_textRanking, m_textRankingScore, imageContents,
         panelRanking)

  void Set(Packet::ContentsType contentsType);
  void OnStart() override;
  // Shows the gate at which the player stands.
  void OnUIShow() override;
  void OnUIHide() override {
    asking.Dispose();
    imageContents->Clear();  // the next gate has another image
  }

 private:
  void ShowRanking(const ContentsRankingUserInfoModel* mine);
  void Enter();

  Engine::Child<Engine::Button> m_buttonEnter;
  std::string m_inputAction = "Assets/Local/Input/Walk.json";
  Engine::Child<Engine::Text> m_textContentsEnter, m_textRanking, m_textRankingScore;
  Engine::Child<Tavi::ImageDynamic> imageContents;
  Engine::Child<Engine::SceneObject> panelRanking;  // hidden for games without a ranking
  Engine::SerialSubscription disposable, asking;
};

}  // namespace Game
