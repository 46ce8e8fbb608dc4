#pragma once
#include <string>

#include "engine/canvas/image.h"

namespace Tavi {

// An image whose sprite comes by its asset address. Its own sprite holds the place until then.
class ImageDynamic : public Engine::Image {
 public:
  FIELDS(Engine::Image)

  // An address that the catalog doesn't know leaves what is shown, or clears it if asked to.
  void Set(const std::string& path, bool ignoreIfNotExists = false);
  void Clear();

 private:
  std::string shownPath;
  Engine::SerialSubscription disposable;
};

}  // namespace Tavi
