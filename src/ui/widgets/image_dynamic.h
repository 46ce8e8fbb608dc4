#pragma once
#include <string>

#include "engine/canvas/image.h"

namespace Tavi {

// An image that loads its sprite by the address of an asset, and shows its own sprite until then.
class ImageDynamic : public Engine::Image {
 public:
  FIELDS(Engine::Image)

  // If the catalog doesn't know the address, the image stays as it is or, with `ignoreIfNotExists`, is cleared.
  void Set(const std::string& path, bool ignoreIfNotExists = false);
  void Clear();

 private:
  std::string shownPath;
  Engine::SerialSubscription disposable;
};

}  // namespace Tavi
