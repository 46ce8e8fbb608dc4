#include "game/drawing/drawing_sync.h"

#include "core/debugger.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "game/drawing/drawing_canvas.h"
#include "game/drawing/picture_requests.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/connection_manager.h"

namespace Game {

static constexpr auto World = Tavi::ConnectionType::World;

DrawingSyncSender::DrawingSyncSender() {
  subscriptions.Own(Tavi::ConnectionManager::Instance().Changed.Observe().Subscribe([this] { SendNext(); }));
}

void DrawingSyncSender::Send(std::vector<DrawingMessage> messages) {
  waiting.insert(waiting.end(), messages.begin(), messages.end());
  SendNext();
}

// A change that was on its way when the connection broke is sent again by the connection itself. A change that couldn't
// be sent at all stays first in the queue until there is a connection again.
void DrawingSyncSender::SendNext() {
  if (isSending || waiting.empty() || !Tavi::ConnectionManager::Instance().IsVerified(World)) return;
  isSending = true;
  auto goOn = [this] {
    waiting.pop_front();
    isSending = false;
    SendNext();
  };
  // Without an answer, the server still has the change. Others would see it twice if it were sent again.
  auto wait = [=, this](auto) {
    Tavi::ConnectionManager::Instance().IsVerified(World) ? goOn() : void(isSending = false);
  };
  subscriptions.Own(PacketHandlerWorld::PictureDrawingClient(waiting.front()).Subscribe(goOn, wait));
}

CanvasSimulator::CanvasSimulator(DrawingCanvas3D& canvas, int ownerUserIndex, std::function<void()> onLost)
    : canvas(canvas), ownerUserIndex(ownerUserIndex), onLost(std::move(onLost)) {
  constexpr double PollSeconds = 3, StepSeconds = 0.05;
  subscriptions.Own(Engine::Every(PollSeconds).Subscribe([this] { RequestLook(); }));
  subscriptions.Own(Engine::Every(StepSeconds).Subscribe([this] { SimulateNext(); }));
  subscriptions.Own(Engine::AfterFrames().Subscribe([this] { RequestLook(); }));
}

void CanvasSimulator::Lose() {
  auto last = std::move(onLost);
  last();
}

void CanvasSimulator::RequestLook() {
  auto* world = WorldManager::Instance().CurrentWorld();
  if (!world || !world->GetCharacter(ownerUserIndex)) {
    Tavi::Debugger::Warning(Tavi::LogCategory::Default,
                            Engine::Format("Target Character({0}) is losted! when ReuqestLook", ownerUserIndex));
    return Lose();
  }
  if (isRequested) return;
  isRequested = true;
  auto take = [this](const std::vector<DrawingMessage>& messages) {
    isRequested = false;
    received.insert(received.end(), messages.begin(), messages.end());
    lastSequenceIndex += int(messages.size());
  };
  subscriptions.Own(
      PacketHandlerWorld::PictureDrawingLookClient(ownerUserIndex, lastSequenceIndex).Subscribe(take, [take](auto) {
        take({});
      }));
}

void CanvasSimulator::SimulateNext() {
  if (received.empty()) return;
  if (!canvas) return Lose();
  canvas->Picture()->Simulate(received.front());
  received.pop_front();
}

}  // namespace Game
