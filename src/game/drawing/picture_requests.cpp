/*
 * Turns requests about drawings into packets for the world server or downloads from the image
 * store, and gives the answers back as observables. For a packet, a `build` lambda writes the
 * message and a mapper turns the reply into a plain value; errors are logged in passing and left
 * to the subscriber. Pictures and thumbnails have names made from the user and the slot, and a
 * save uses the same names to replace the cached copies.
 */
#include "game/drawing/picture_requests.h"

#include "core/debugger.h"
#include "core/runtime_setting.h"
#include "engine/log.h"
#include "engine/render/texture.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/picture_storage_model.h"
#include "game/startup/account_manager.h"
#include "net/packet_handler.h"
#include "net/packet_lists.h"
#include "net/schema/drawing.h"
#include "net/web_cache_manager.h"
#include "net/web_client.h"
#include "net/web_texture_cache_manager.h"
#include "rules/drawing/drawing_message.h"

namespace Game {

using Bytes = std::vector<std::uint8_t>;
using Engine::Observable;
using Tavi::PacketBuilder;
using Tavi::PacketHandler;

static constexpr auto World = Tavi::ConnectionType::World;
// Only a warning, since the player sees that a picture is missing.
static void LogMissing(std::exception_ptr error) { Engine::Log::Warning(Engine::TextOf(error)); }

// The thumbnail of slot 2 of user 7 is "picture_thumbnail_7_2.png". Saving and loading must build
// the same name, or a new thumbnail wouldn't replace the old one.
static std::string ThumbnailUrl(int userIndex, int index) {
  return "picture_thumbnail_" + std::to_string(userIndex) + "_" + std::to_string(index) + ".png";
}

std::string PacketHandlerWorld::PictureUrl(int userIndex, int index) {
  return "picture_" + std::to_string(userIndex) + "_" + std::to_string(index) + ".png";
}

// Replaces the cached picture, and also changes it wherever it is on the screen.
static void AddOrUpdateLocalPicture(const std::string& name, std::span<const std::uint8_t> png) {
  auto url = Tavi::RuntimeSetting::Instance().GetImageUrl() + name;
  Tavi::WebCacheManager::Instance().AddCache(url, png);
  auto& textures = Tavi::WebTextureCacheManager::Instance();
  // Loading the new bytes into the texture that is already in use changes it in place, so whoever
  // shows it needs no new one. `Release` gives back what `Load` took.
  if (auto shown = textures.Load(url)) {
    shown->Load(png);
    textures.Release(shown);
  }
}

Observable<bool> PacketHandlerWorld::PictureSaveClient(int index, Bytes thumbnail, Bytes image) {
  auto build = [&](PacketBuilder& builder) {
    return Packet::CreatePictureSaveClientDirect(builder, index, &thumbnail, &image);
  };
  int user = AccountManager::Instance().UserIdx;
  // If the game ends before the answer arrives, the album must not show the old thumbnail.
  Tavi::WebCacheManager::Instance().Remove(Tavi::RuntimeSetting::Instance().GetImageUrl() + ThumbnailUrl(user, index));
  // The mapper keeps its own copies of both images, because the reply comes after this function
  // and its parameters are gone.
  return PacketHandler::Send<Packet::PictureSaveServer>(World, build)
      .Map([=](const auto& reply) {
        auto name = Tavi::ToText(reply->Name());
        // An empty name means that the server didn't take the picture. The model and the cached
        // full picture then stay as they were.
        if (name.empty()) return false;
        ModelManager::Instance().Pictures().SetupData(index, name);
        AddOrUpdateLocalPicture(ThumbnailUrl(user, index), thumbnail);
        AddOrUpdateLocalPicture(PictureUrl(user, index), image);
        return true;
      })
      .TapError(Tavi::LogError);
}

// Makes a mapper that passes on the `Result` of a reply. A refusal is logged and arrives as false,
// not as an error. Only the pointer `name` is kept, so it must outlive the reply, as a literal
// does.
template <class T>
static auto ResultOf(const char* name) {
  return [name](const std::shared_ptr<const T>& reply) {
    if (!reply->Result()) Engine::Log::Error(std::string(name) + " response error!");
    return reply->Result();
  };
}

Observable<bool> PacketHandlerWorld::PictureDrawingStartClient(int index, int randomSeed) {
  auto build = [=](PacketBuilder& builder) {
    return Packet::CreatePictureDrawingStartClient(builder, index, randomSeed);
  };
  return PacketHandler::Send<Packet::PictureDrawingStartServer>(World, build)
      .Map(ResultOf<Packet::PictureDrawingStartServer>("PictureDrawingStartServer"))
      .TapError(Tavi::LogError);
}

// A refused change comes as false, so `DrawingSyncSender` drops it and goes on with the next one.
// Only an error takes its other branch.
Observable<bool> PacketHandlerWorld::PictureDrawingClient(const DrawingMessage& message) {
  auto build = [&](PacketBuilder& builder) {
    return Packet::CreatePictureDrawingClient(builder, message.Write(builder));
  };
  return PacketHandler::SendNoBlocking<Packet::PictureDrawingServer>(World, build)
      .Map(ResultOf<Packet::PictureDrawingServer>("PictureDrawingServer"))
      .TapError(Tavi::LogError);
}

Observable<std::optional<PacketHandlerWorld::DrawingLook>> PacketHandlerWorld::PictureDrawingLookStartClient(
    int targetUserIndex) {
  auto build = [=](PacketBuilder& builder) {
    return Packet::CreatePictureDrawingLookStartClient(builder, targetUserIndex);
  };
  return PacketHandler::Send<Packet::PictureDrawingLookStartServer>(World, build)
      .Map([](const auto& reply) {
        std::optional<DrawingLook> look;
        // A negative result leaves the look empty and, unlike in `ResultOf`, isn't logged.
        if (reply->Result()) look = {reply->RandomSeed(), reply->LoadIndex()};
        return look;
      })
      .TapError(Tavi::LogError);
}

Observable<std::vector<DrawingMessage>> PacketHandlerWorld::PictureDrawingLookClient(int targetUserIndex,
                                                                                     int lastSequenceIndex) {
  auto build = [=](PacketBuilder& builder) {
    return Packet::CreatePictureDrawingLookClient(builder, targetUserIndex, lastSequenceIndex);
  };
  return PacketHandler::SendNoBlocking<Packet::PictureDrawingLookServer>(World, build)
      .Map([](const auto& reply) {
        // Called only for its log; the list is read whatever the result. `CanvasSimulator` adds
        // the number of messages to its last index: from -1, five messages lead to 4, and the next
        // request asks for what follows 4.
        ResultOf<Packet::PictureDrawingLookServer>("PictureDrawingLookServer")(reply);
        std::vector<DrawingMessage> messages;
        Tavi::ForEach(reply->DrawingList(), [&](auto* message) { messages.push_back(DrawingMessage::Read(*message)); });
        return messages;
      })
      .TapError(Tavi::LogError);
}

Observable<Bytes> PacketHandlerWorld::PictureLoadClientURL(const std::string& url) {
  return Tavi::WebClient::RequestByteStream(url).TapError(LogMissing);
}

Observable<std::shared_ptr<Engine::Texture>> PacketHandlerWorld::ThumbnailLoadClient(int index) {
  return Tavi::WebClient::RequestImage(ThumbnailUrl(AccountManager::Instance().UserIdx, index)).TapError(LogMissing);
}

}  // namespace Game
