/*
 * Keeps the strokes of each drawing in memory while it is being made, and hands them to watchers
 * who ask for them. Start creates a user's entry, Draw appends to it, and Look sends what a
 * watcher doesn't have yet. An entry counts only while Presence reports that its user is drawing,
 * which Find checks for the others. Over HTTP, watchers get the picture as it was at the start, so
 * that the strokes fit on it.
 */
#include "server/features/drawings.h"

#include <algorithm>

#include "engine/files.h"
#include "net/schema/drawing.h"
#include "rules/drawing/drawing_page.h"
#include "server/features/features.h"
#include "server/features/presence.h"
#include "server/http_server.h"
#include "server/local_server.h"

namespace Server {

using Packet::CharacterActionType;
using Tavi::PacketBuilder;

static std::string NameOf(int user, int slot) {
  return "picture_" + std::to_string(user) + "_" + std::to_string(slot) + ".png";
}

Drawings::Drawings(LocalServer& server) : server(server), presence(server.Get<Presence>()) {
  auto& world = server.World();
  world.On<Packet::PictureDrawingStartClient>([this](Session& session, auto& request) { Start(session, request); });
  world.On<Packet::PictureDrawingClient>([this](Session& session, auto& request) { Draw(session, request); });
  world.On<Packet::PictureDrawingLookStartClient>([this](Session& session, auto& request) {
    auto* drawing = Find(request.TargetUserIndex());
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreatePictureDrawingLookStartServer(builder, drawing != nullptr, drawing ? drawing->seed : 0,
                                                         drawing ? drawing->slot : -1);
    });
  });
  world.On<Packet::PictureDrawingLookClient>([this](Session& session, auto& request) { Look(session, request); });
  // Drawing begins before the client tells what it draws on, so the last drawing is forgotten here.
  presence.SetCondition(CharacterActionType::PictureDrawing, [this](Session& session, std::int64_t slot) {
    drawings.erase(session.UserIndex());
    // Slot -1 means that no saved picture is drawn on. The highest slot allowed is
    // PictureStorageMax - 1.
    return slot >= -1 && slot < Game::PictureStorageMax;
  });
}

// An entry can remain after its user has stopped drawing, so finding it in the map isn't enough.
Drawings::Drawing* Drawings::Find(int user) {
  auto found = drawings.find(user);
  bool isDrawing =
      found != drawings.end() && presence.ActionOf(found->second.place, user) == CharacterActionType::PictureDrawing;
  return isDrawing ? &found->second : nullptr;
}

std::optional<std::string> Drawings::BegunFrom(const std::string& pictureName) {
  // Compares the name with the one that each drawing would have, so names needn't be taken apart.
  for (auto& [user, drawing] : drawings)
    if (drawing.slot >= 0 && pictureName == NameOf(user, drawing.slot) && Find(user)) return drawing.begunFrom;
  return std::nullopt;
}

void Drawings::Start(Session& session, const Packet::PictureDrawingStartClient& request) {
  int user = session.UserIndex(), slot = request.Index();
  // Read once, at the start, so later saves don't change it. Without a slot or a file, the drawing
  // begins from empty data.
  auto saved = slot < 0 ? std::nullopt : Engine::ReadFile(server.Folder() / "pictures" / NameOf(user, slot));
  drawings[user] = {session.Where(), slot, request.RandomSeed(), saved.value_or(""), {}};
  session.Send([](PacketBuilder& builder) { return Packet::CreatePictureDrawingStartServer(builder, true); });
}

void Drawings::Draw(Session& session, const Packet::PictureDrawingClient& request) {
  auto* drawing = Find(session.UserIndex());
  // Messages are only ever appended, so the place of each in the list is the sequence index by
  // which watchers ask.
  if (drawing && request.Drawing()) drawing->messages.push_back(Game::DrawingMessage::Read(*request.Drawing()));
  session.Send([&](PacketBuilder& builder) { return Packet::CreatePictureDrawingServer(builder, drawing != nullptr); });
}

void Drawings::Look(Session& session, const Packet::PictureDrawingLookClient& request) {
  auto* drawing = Find(request.TargetUserIndex());
  session.Send([&](PacketBuilder& builder) {
    std::vector<flatbuffers::Offset<Packet::PictureDrawingInfo>> news;
    // The first message that the watcher lacks. With 7 messages and a last index of 4, those at 5
    // and 6 are sent; with -1, all of them.
    auto known = std::size_t(std::max(request.LastSeqIndex() + 1, 0));
    for (auto i = known; drawing && i < drawing->messages.size(); ++i)
      news.push_back(drawing->messages[i].Write(builder));
    return Packet::CreatePictureDrawingLookServerDirect(builder, drawing != nullptr, &news);
  });
}

void AddDrawings(LocalServer& server) {
  static constexpr std::string_view folder = "/pictures/", start = "/pictures/picture_";
  auto& drawings = server.Get<Drawings>();
  server.Http().Handle(std::string(start), [&](const HttpMessage& message) -> HttpAnswer {
    // Leaves the bare file name, in the form that NameOf makes: "/pictures/picture_7_2.png"
    // becomes "picture_7_2.png".
    auto name = message.path.substr(folder.size());
    // Must be tried before the file, which may have been saved again since the drawing began.
    if (auto picture = drawings.BegunFrom(name)) return {200, *picture, "image/png"};
    return HttpServer::AnswerFile(message, server.Folder() / "pictures", name);
  });
}

}  // namespace Server
