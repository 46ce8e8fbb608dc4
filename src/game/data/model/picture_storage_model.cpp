/*
 * Fills a fixed row of picture slots: it numbers them all first, then names those that the server
 * lists, so the others stay empty.
 */
#include "game/data/model/picture_storage_model.h"

#include "net/packet_lists.h"
#include "net/schema/connection.h"

namespace Game {

PictureStorageModel::PictureStorageModel(const Packet::UserInfoServer& packet) {
  // A slot's index equals its place in the array.
  for (int i = 0; i < PictureStorageMax; ++i) pictures[std::size_t(i)].index = i;
  Tavi::ForEach(packet.PictureList(), [this](const Packet::PictureInfo* picture) {
    SetupData(picture->Index(), Tavi::ToText(picture->Name()));
  });
}

void PictureStorageModel::SetupData(int index, const std::string& name) {
  if (index >= 0 && index < PictureStorageMax) pictures[std::size_t(index)].name = name;
}

}  // namespace Game
