#pragma once
#include <array>
#include <string>

#include "rules/drawing/drawing_page.h"

namespace Packet {
struct UserInfoServer;
}

namespace Game {

// The player's own pictures. A slot without a name is empty.
class PictureStorageModel {
 public:
  struct PictureModel {
    int index = -1;
    std::string name;
  };

  explicit PictureStorageModel(const Packet::UserInfoServer& packet);
  // Ignores an `index` that doesn't exist.
  void SetupData(int index, const std::string& name);
  const std::array<PictureModel, PictureStorageMax>& PictureDatas() const { return pictures; }

 private:
  std::array<PictureModel, PictureStorageMax> pictures;
};

}  // namespace Game
