#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/drawing/drawing_message.h"
#include "server/room.h"

namespace Packet {
struct PictureDrawingClient;
struct PictureDrawingLookClient;
struct PictureDrawingStartClient;
}  // namespace Packet

namespace Server {

class LocalServer;
class Presence;

// The pictures that players are drawing now, with all strokes, so that others can watch.
class Drawings {
 public:
  explicit Drawings(LocalServer& server);
  // The saved picture that a player is drawing on, as it was when they began. Watchers repeat all strokes on it, so
  // they need this state even if the player has saved a newer one.
  std::optional<std::string> BegunFrom(const std::string& pictureName);

 private:
  struct Drawing {
    int slot = -1, seed = 0;
    std::string begunFrom;
    std::vector<Game::DrawingMessage> messages;
  };

  void Start(Session& session, const Packet::PictureDrawingStartClient& request);
  void Draw(Session& session, const Packet::PictureDrawingClient& request);
  void Look(Session& session, const Packet::PictureDrawingLookClient& request);
  // Null unless the user is drawing.
  Drawing* Find(int user);

  LocalServer& server;
  Presence& presence;
  std::map<int, Drawing> drawings;  // by user
};

}  // namespace Server
