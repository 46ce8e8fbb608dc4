// Keeps the pictures that players have drawn, and shows them to everybody.
#include <map>
#include <string>

#include "net/schema/drawing.h"
#include "server/features/features.h"
#include "server/http_server.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Pictures = std::map<std::string, std::string>;

static std::string Text(const flatbuffers::Vector<std::uint8_t>* bytes) {
  return bytes ? std::string(bytes->begin(), bytes->end()) : "";
}

static void Save(Pictures& pictures, Session& session, const Packet::PictureSaveClient& request) {
  auto owner = std::to_string(session.UserIndex()) + "_" + std::to_string(request.Index()) + ".png";
  pictures["picture_" + owner] = Text(request.Image());
  pictures["picture_thumbnail_" + owner] = Text(request.Thumbnail());
  auto name = "picture_" + owner;
  session.Send(
      [&](Tavi::PacketBuilder& builder) { return Packet::CreatePictureSaveServerDirect(builder, name.c_str()); });
}

void AddPictures(LocalServer& server) {
  static constexpr std::string_view start = "/pictures/";
  auto pictures = std::make_shared<Pictures>();
  server.World().On<Packet::PictureSaveClient>(
      [pictures](Session& session, auto& request) { Save(*pictures, session, request); });
  server.Http().Handle(std::string(start), [pictures](const HttpMessage& message) -> HttpAnswer {
    auto found = pictures->find(message.path.substr(start.size()));
    if (found == pictures->end()) return {404};
    return {200, found->second, "image/png"};
  });
}

}  // namespace Server
