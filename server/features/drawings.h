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

// Pictures that are being drawn: who watches is told each stroke.
class Drawings {
 public:
  explicit Drawings(LocalServer& server);
  // The picture that somebody has begun with, as it was then: watchers repeat all strokes on it, whatever has been
  // saved in its place since.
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
  // None as soon as they do something else.
  Drawing* Find(int user);

  LocalServer& server;
  Presence& presence;
  std::map<int, Drawing> drawings;  // by user
};

}  // namespace Server
