#pragma once
#include <deque>
#include <functional>
#include <vector>

#include "engine/ref.h"
#include "engine/subscription.h"
#include "rules/drawing/drawing_message.h"

namespace Game {

class DrawingCanvas3D;

// Sends what the drawer does, one change after the other. Without a line it waits until that is back.
class DrawingSyncSender {
 public:
  DrawingSyncSender();
  void Send(std::vector<DrawingMessage> messages);

 private:
  void SendNext();

  std::deque<DrawingMessage> waiting;
  bool isSending = false;
  Engine::SubscriptionSet subscriptions;
};

// Repeats on a page what somebody else draws.
class CanvasSimulator {
 public:
  // Says so when there is nobody to be watched any more; it may end inside the call.
  CanvasSimulator(DrawingCanvas3D& canvas, int ownerUserIndex, std::function<void()> onLost);

 private:
  void Lose();
  void RequestLook();
  void SimulateNext();

  Engine::Ref<DrawingCanvas3D> canvas;
  int ownerUserIndex, lastSequenceIndex = -1;
  std::function<void()> onLost;
  std::deque<DrawingMessage> received;
  bool isRequested = false;
  Engine::SubscriptionSet subscriptions;
};

}  // namespace Game
