#pragma once
#include <vector>

#include "game/character/screens/wardrobe_lists.h"

namespace Game {

class PanelCharacterPreview;

// The tab of faces and bodies.
class PanelCharacterAppearance : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void Init();
  // The figure shows the part that is being chosen.
  void Set(PanelCharacterPreview& panelPreview);

  static bool IsChanged();
  // Keeps what is tried on.
  static Engine::Observable<Engine::Unit> CharacterAppearanceChangeClient();

 private:
  std::vector<Engine::Ref<ScrollViewCharacterAppearance>> scrollviews;
  Engine::SubscriptionSet disposables;
};

// The tab of clothes, for the contents of the moment.
class PanelCharacterCostume : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void Init();
  void Set();

  static bool IsChanged();
  // Keeps what is tried on, and leaves off what was taken off.
  static Engine::Observable<Engine::Unit> CharacterStyleChangeClient();

  void OnEnable() override { Shown.OnNext({}); }
  Engine::Subject<Engine::Unit> Shown;

 private:
  std::vector<Engine::Ref<ScrollViewCharacterCostume>> scrollviews;
};

}  // namespace Game
