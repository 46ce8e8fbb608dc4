#pragma once
#include <deque>
#include <functional>
#include <vector>

#include "engine/ref.h"
#include "engine/subscription.h"
#include "rules/drawing/drawing_message.h"

namespace Game {

class DrawingCanvas3D;

// Sends the drawer's changes one after the other. Without a connection, they wait.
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

// Repeats another player's drawing on a page.
class CanvasSimulator {
 public:
  // Calls `onLost` when there is nobody left to watch. The call may destroy this object.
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
