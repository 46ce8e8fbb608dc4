// Stores the pictures that players have drawn, and shows them to everybody.
#include <array>
#include <ctime>
#include <string>

#include "engine/files.h"
#include "engine/log.h"
#include "net/schema/connection.h"
#include "net/schema/drawing.h"
#include "rules/drawing/drawing_page.h"
#include "server/features/features.h"
#include "server/http_server.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

namespace {

// A picture's place in the list is its index in packets and file names, so entries are overwritten
// but never moved.
struct Pictures : Engine::Record {
  FIELDS(Engine::Record, names)
  std::vector<std::string> names =
      std::vector<std::string>(Game::PictureStorageMax);  // empty where there is no picture
};

// A field that the client left out is null and becomes an empty view. The view points into the
// packet and mustn't outlive it.
std::string_view Bytes(const flatbuffers::Vector<std::uint8_t>* bytes) {
  return bytes ? std::string_view(reinterpret_cast<const char*>(bytes->data()), bytes->size()) : std::string_view();
}

// The picture's name, which is shown below it.
std::string DayAndTime(std::int64_t milliseconds) {
  std::time_t seconds = milliseconds / 1000;
  std::tm local{};
  ::localtime_r(&seconds, &local);
  // The text has 16 characters for a four-digit year, and strftime returns that length without the
  // final zero, which is what the string needs.
  std::array<char, 32> text;
  return {text.data(), std::strftime(text.data(), text.size(), "%Y-%m-%d %H:%M", &local)};
}

// Replaces both files or, if the disk is full, neither of them. So the thumbnail waits beside the old one until the
// picture is written.
bool Store(const std::filesystem::path& folder, const std::string& file, const Packet::PictureSaveClient& request) try {
  std::filesystem::create_directories(folder);
  // All saves share this one name, so they must run one after the other.
  auto waiting = folder / "waiting";
  Engine::WriteFile(waiting, Bytes(request.Thumbnail()));
  Engine::WriteFile(folder / ("picture_" + file), Bytes(request.Image()));
  // Comes last because both contents are on the disk by now. The new name is in the same folder,
  // so this replaces the old thumbnail without copying data.
  std::filesystem::rename(waiting, folder / ("picture_thumbnail_" + file));
  return true;
} catch (const std::system_error& error) {
  // This form of remove doesn't throw, so a missing file can't interrupt the handling of the first
  // error.
  std::error_code ignored;
  std::filesystem::remove(folder / "waiting", ignored);
  Engine::Log::Warning(std::string("a picture isn't saved: ") + error.what());
  return false;
}

// An answer without a name tells the player that their picture isn't saved.
void Refuse(Session& session) {
  session.Send([](PacketBuilder& builder) { return Packet::CreatePictureSaveServer(builder); });
}

void Save(LocalServer& server, Session& session, const Packet::PictureSaveClient& request) {
  auto& names = session.Owner()->Of<Pictures>().names;
  // A negative index turns into a huge number here, so the single comparison below rejects it as
  // well.
  auto index = std::size_t(request.Index());
  if (index >= names.size()) throw std::out_of_range("there is no place for such a picture");
  // User 101 with index 3 gets 101_3.png, stored as picture_101_3.png and
  // picture_thumbnail_101_3.png. Drawing at the same index again replaces both.
  auto file = std::to_string(session.UserIndex()) + "_" + std::to_string(index) + ".png";
  if (!Store(server.Folder() / "pictures", file, request)) return Refuse(session);
  // Set only after the files are stored, because Tell lists a picture as soon as it has a name.
  names[index] = DayAndTime(server.World().Now());
  session.Send(
      [&](PacketBuilder& builder) { return Packet::CreatePictureSaveServerDirect(builder, names[index].c_str()); });
}

LocalServer::InfoFields Tell(Account& account, PacketBuilder& builder) {
  std::vector<flatbuffers::Offset<Packet::PictureInfo>> pictures;
  auto& names = account.Of<Pictures>().names;
  // Sends the index along with the name, since empty places are skipped: names at 0 and 2 make two
  // entries with the indices 0 and 2.
  for (std::size_t i = 0; i < names.size(); ++i)
    if (!names[i].empty()) pictures.push_back(Packet::CreatePictureInfoDirect(builder, int(i), names[i].c_str()));
  // FlatBuffers can't build a vector while a table is open, so the list is finished here and the
  // returned function only adds its offset.
  auto list = builder.CreateVector(pictures);
  return [=](Packet::UserInfoServerBuilder& info) { info.add_PictureList(list); };
}

}  // namespace

void AddPictures(LocalServer& server) {
  // Static, so the handler can use it without capturing it after this function has returned.
  // Cutting off its 10 characters turns /pictures/picture_101_3.png into picture_101_3.png.
  static constexpr std::string_view start = "/pictures/";
  server.OnUserInfo(Tell);
  server.World().On<Packet::PictureSaveClient>([&](Session& session, auto& request) { Save(server, session, request); },
                                               [](Session& session, auto&) { Refuse(session); });
  server.Http().Handle(std::string(start), [&](const HttpMessage& message) {
    return HttpServer::AnswerFile(message, server.Folder() / "pictures", message.path.substr(start.size()));
  });
}

}  // namespace Server
