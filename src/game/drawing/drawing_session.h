#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/ref.h"
#include "game/drawing/drawing_sync.h"

namespace Game {

class CharacterObjectDefault;
class Drawing;
class DrawingCanvasObject;

// The time in which the player has a board in view: as the host, who draws, or watching somebody else. Meanwhile, the
// camera stays on the page.
class DrawingSession {
 public:
  struct Begin {
    int ownerUserIndex, imageIndex, randomSeed;
    bool isHost;
    std::vector<DrawingMessage> unsaved = {};  // changes that the host drew last time and never saved
  };
  // Calls `onReady` once the picture can be shown, or `onFailed` if it can't.
  DrawingSession(DrawingCanvasObject& board, Begin begin, std::function<void()> onReady,
                 std::function<void()> onFailed);
  ~DrawingSession();
  DrawingSession(const DrawingSession&) = delete;

  const Begin begin;
  // Whether the drawing began with a picture from the gallery.
  bool IsFilled() const { return begin.imageIndex >= 0; }
  // Null once the board is gone.
  Drawing* Picture() const;
  DrawingCanvasObject* Board() const { return board; }
  CharacterObjectDefault* Owner() const;

  // Sends what was drawn since the last call, and keeps it on the device. False if there was nothing.
  bool Sync();
  // Called when the picture was saved in a slot of the gallery. If the drawing began with the picture of that slot, the
  // new picture there contains all changes until now, so these needn't be kept.
  void OnSaved(int index);
  void StartLook(std::function<void()> onLost);

 private:
  void LoadPicture();
  void Fill(const std::vector<std::uint8_t>& png);
  void DrawUnsaved();
  void Approach();
  // `Show` and `Fail` may destroy this session, so nothing may follow them.
  void Show();
  void HideWhoIsInTheWay();
  bool IsInTheWay(const CharacterObjectDefault& person) const;
  void Fail();

  Engine::Ref<DrawingCanvasObject> board;
  std::function<void()> onReady, onFailed;
  bool isApproached = false;
  std::vector<DrawingMessage> changes;  // since the picture that the drawing began with
  std::vector<Engine::Ref<CharacterObjectDefault>> hidden;
  std::unique_ptr<DrawingSyncSender> sender;
  std::unique_ptr<CanvasSimulator> simulator;
  Engine::SubscriptionSet subscriptions;
};

}  // namespace Game
