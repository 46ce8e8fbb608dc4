// The two kinds of tutorial: a dialogue, and a story in pictures.
#pragma once
#include "core/ui_events.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "rules/design/tutorial_design.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

class PanelDialogue : public Engine::Component {
 public:
  FIELDS(Engine::Component, textDialogue, buttonNext, hints)

  void Set(DesignPtr<DialogueDesign> design);
  Engine::Observable<Engine::Unit> OnComplete() const { return onCompleted.AsObservable(); }

 private:
  void ShowPart(const DialogueDesign& design);

  Engine::Child<Engine::Text> textDialogue;
  Engine::Child<Engine::Button> buttonNext;
  // Children that point out what a part of the dialogue is about. Each is named after the key of that part's text.
  Engine::Ref<Engine::SceneObject> hints;
  int index = 0;
  Engine::Subject<Engine::Unit> onCompleted;
  Engine::SerialSubscription next;
};

class PanelImageTutorial : public Engine::Component, public Tavi::IUIHideHandler {
 public:
  FIELDS(Engine::Component, imageTutorial, textDescription, buttonPrev, buttonNext, buttonClose)

  void Set(const DesignPtr<TutorialDesign>& newDesign);
  Engine::Observable<Engine::Unit> OnComplete() const { return onCompleted.AsObservable(); }

  void OnCreate() override;
  void OnUIHide() override;

 private:
  void ShowPart(int newIndex);

  Engine::Child<Tavi::ImageDynamic> imageTutorial;
  Engine::Child<Engine::Text> textDescription;
  Engine::Child<Engine::Button> buttonPrev, buttonNext, buttonClose;
  DesignPtr<TutorialDesign> design;
  int index = 0;
  Engine::Subject<Engine::Unit> onCompleted;
};

}  // namespace Game
