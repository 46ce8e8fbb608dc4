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

// From the moment in which the player has a board before their eyes until they look away: as the host, who draws, or
// watching somebody else. The camera stays on the page meanwhile.
class DrawingSession {
 public:
  struct Begin {
    int ownerUserIndex, imageIndex, randomSeed;
    bool isHost;
    std::vector<DrawingMessage> unsaved = {};  // what its host did the last time
  };
  // `onReady` once the picture can be shown, otherwise `onFailed`.
  DrawingSession(DrawingCanvasObject& board, Begin begin, std::function<void()> onReady,
                 std::function<void()> onFailed);
  ~DrawingSession();
  DrawingSession(const DrawingSession&) = delete;

  const Begin begin;
  // Whether it began with a picture from the gallery.
  bool IsFilled() const { return begin.imageIndex >= 0; }
  // None once the board has gone.
  Drawing* Picture() const;
  DrawingCanvasObject* Board() const { return board; }
  CharacterObjectDefault* Owner() const;

  // Tells the others what has been drawn since, and keeps it. False when there was nothing.
  bool Sync();
  // Where it hangs in the gallery now. In its old place, only what follows still changes it.
  void OnSaved(int index);
  void StartLook(std::function<void()> onLost);

 private:
  void LoadPicture();
  void Fill(const std::vector<std::uint8_t>& png);
  void DrawUnsaved();
  void Approach();
  // Their last words: either may end this session.
  void Show();
  void HideWhoIsInTheWay();
  bool IsInTheWay(const CharacterObjectDefault& person) const;
  void Fail();

  Engine::Ref<DrawingCanvasObject> board;
  std::function<void()> onReady, onFailed;
  bool isApproached = false;
  std::vector<DrawingMessage> changes;  // of the picture that it began with
  std::vector<Engine::Ref<CharacterObjectDefault>> hidden;
  std::unique_ptr<DrawingSyncSender> sender;
  std::unique_ptr<CanvasSimulator> simulator;
  Engine::SubscriptionSet subscriptions;
};

}  // namespace Game
