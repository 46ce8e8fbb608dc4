#pragma once
#include <vector>

#include "game/character/screens/wardrobe_lists.h"

namespace Game {

class PanelCharacterPreview;

// The tab for the face and body.
class PanelCharacterAppearance : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void Init();
  // `panelPreview` moves to the part that the player is choosing.
  void Set(PanelCharacterPreview& panelPreview);

  static bool IsChanged();
  // Saves what is being tried on.
  static Engine::Observable<Engine::Unit> CharacterAppearanceChangeClient();

 private:
  std::vector<Engine::Ref<ScrollViewCharacterAppearance>> scrollviews;
  Engine::SubscriptionSet disposables;
};

// The tab for the clothes that the player wears in the current contents.
class PanelCharacterCostume : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void Init();
  void Set();

  static bool IsChanged();
  // Saves what was put on and taken off.
  static Engine::Observable<Engine::Unit> CharacterStyleChangeClient();

  void OnEnable() override { Shown.OnNext({}); }
  Engine::Subject<Engine::Unit> Shown;

 private:
  std::vector<Engine::Ref<ScrollViewCharacterCostume>> scrollviews;
};

}  // namespace Game
