#include "game/drawing/character_action_picture_drawing.h"

#include "engine/assets/assets.h"
#include "engine/template.h"
#include "engine/timers.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/data/model/user_model.h"
#include "game/drawing/drawing_canvas.h"
#include "game/drawing/screens/ui_drawing.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

static constexpr auto CanvasModelPath = "Assets/Remote/LifeStyle/Drawing/DrawingCanvasSet.json";

static UIDrawing* Screen() {
  if (!Tavi::UIManager::IsInstantiated()) return nullptr;
  return Tavi::UIManager::Instance().FindUI<UIDrawing>(Tavi::UIUserType::Drawing);
}

CharacterActionPictureDrawing::~CharacterActionPictureDrawing() { DestroyDrawing(); }

// Players have no button to put the board away once the screen is closed, and can't walk with it.
static bool IsBoardLeftOver() {
  auto* screen = Screen();
  return screen && !screen->IsInUse();
}

void CharacterActionPictureDrawing::Execute(float duration, float elapsedTimeSec, Engine::SceneObject*) {
  if (IsOwn()) {
    Movement().Controller()->UseInput(UseInputType::NoInput);
    disposables.Must(duration, [this] { Movement().Controller()->UseInput(UseInputType::Yes); });
  }
  auto* screen = IsOwn() ? Screen() : nullptr;
  if (screen) {
    screen->WaitForBoard();
    // The server may have refused the first time. If it never answers, the player can at least use the menus.
    disposables.Own(Engine::Every(3).Filter(IsBoardLeftOver).Subscribe([this] { Parent().Action().AskToEnd(false); }));
  }
  disposables.Own(
      Engine::Assets::Load<Engine::Template>(CanvasModelPath)
          .Subscribe([this](const auto& original) { TakeBoard(original->Instantiate(Parent().BodyAttachedRoot())); },
                     [screen](auto) {
                       if (screen) screen->OnFailed();
                     }));
  AnimateExecuteAction(duration, elapsedTimeSec, 0);
}

void CharacterActionPictureDrawing::TakeBoard(Engine::SceneObject& board) {
  DestroyDrawing();
  canvas = board.Get<DrawingCanvasObject>();
  int user = Parent().Model()->UserIdx;
  canvas->SetOwnerUserIndex(user);
  if (!IsOwn()) return;
  if (auto* screen = Screen()) screen->Draw(*canvas, int(id));
}

void CharacterActionPictureDrawing::Exit(float duration, float elapsedTimeSec) {
  // A screen that shows this board closes first, since the page is destroyed with the board.
  if (auto* screen = Screen(); screen && screen->ownerUserIndex() == Parent().Model()->UserIdx) screen->Leave();
  DestroyDrawing();
  AnimateExitAction(duration, elapsedTimeSec);
}

void CharacterActionPictureDrawing::DestroyDrawing() {
  if (canvas) canvas->Object().Destroy();
  canvas = nullptr;
}

}  // namespace Game
