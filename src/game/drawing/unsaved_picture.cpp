/*
 * Stores a drawing's unsaved changes as one FlatBuffers file per account and gallery picture,
 * written anew in full by each Keep. Load reads the same path and verifies the bytes before it
 * turns them into messages, and Forget deletes the file. The three share FileOf, so a picture must
 * be loaded and forgotten under the index with which it was kept.
 */
#include "game/drawing/unsaved_picture.h"

#include <string>

#include "core/save_data.h"
#include "engine/files.h"
#include "engine/log.h"
#include "game/startup/account_manager.h"
#include "net/packet_lists.h"
#include "net/schema/unsaved_picture.h"

namespace Game {

static std::filesystem::path FileOf(int imageIndex) {
  // Account 12 with a new picture, index -1, gives the name 12_-1.
  auto name = std::to_string(AccountManager::Instance().UserIdx) + "_" + std::to_string(imageIndex);
  return Tavi::SaveFile::Dir() / "unsaved" / name;
}

// Called after each stroke. If the device has no room left, the player simply draws on.
void UnsavedPicture::Keep(int imageIndex) const try {
  Tavi::PacketBuilder builder;
  std::vector<flatbuffers::Offset<Packet::PictureDrawingInfo>> written;
  // FlatBuffers can't nest tables under construction, so the changes are written before the table
  // that lists them.
  for (auto& change : changes) written.push_back(change.Write(builder));
  builder.Finish(Packet::CreateUnsavedPictureDirect(builder, randomSeed, &written));
  auto file = FileOf(imageIndex);
  std::filesystem::create_directories(file.parent_path());
  Engine::WriteFile(file, {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()});
} catch (const std::exception& error) {
  Engine::Log::Warning(error.what());
}

void UnsavedPicture::Forget(int imageIndex) {
  // With the error code, a failed removal doesn't throw.
  std::error_code ignored;
  std::filesystem::remove(FileOf(imageIndex), ignored);
}

UnsavedPicture UnsavedPicture::Load(int imageIndex) {
  auto content = Engine::ReadFile(FileOf(imageIndex)).value_or("");
  auto* bytes = reinterpret_cast<const std::uint8_t*>(content.data());
  // GetRoot checks nothing itself, so damaged content has to be turned away here.
  if (!flatbuffers::Verifier(bytes, content.size()).VerifyBuffer<Packet::UnsavedPicture>(nullptr)) return {};
  auto& kept = *flatbuffers::GetRoot<Packet::UnsavedPicture>(bytes);
  UnsavedPicture loaded{kept.RandomSeed(), {}};
  Tavi::ForEach(kept.DrawingList(), [&](auto* change) { loaded.changes.push_back(DrawingMessage::Read(*change)); });
  return loaded;
}

}  // namespace Game
