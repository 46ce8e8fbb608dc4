/*
 * Switches what an object shows, by an index, a flag or a stream. Sprites load by key, and each
 * subscription is kept in a serial member, so that a newer request takes the place of the older
 * one.
 */
#include "ui/widgets/selectors.h"

#include "engine/assets/assets.h"
#include "engine/log.h"
#include "engine/scene_object.h"

namespace Tavi {

void SceneObjectSelector::Set(int index) {
  if (index < 0 || index >= int(objects.size()))
    return Engine::Log::Error("SceneObjectSelector error! index is  Out of Range : " + Object().Name());
  for (auto& object : objects)
    if (object) object->SetActive(false);
  if (objects[index]) objects[index]->SetActive(true);
  selectedIndex = index;
}

static Engine::Subscription ShowSprite(Engine::SceneObject& object, const std::string& key) {
  auto* image = object.Get<Engine::Image>();
  if (!image) return {};
  return Engine::Assets::Load<Engine::Sprite>(key).Subscribe(
      [shown = Engine::Ref<Engine::Image>(image)](const std::shared_ptr<const Engine::Sprite>& sprite) {
        // The image may have been destroyed before the sprite arrives.
        if (!shown) return;
        shown->SetSprite(sprite);
        shown->SetEnabled(true);
      });
}

void ImageProvider::Set(int index) {
  // Drops a load that is still under way. It would otherwise enable the image again after an index
  // out of range has hidden it.
  loading.Dispose();
  if (index >= 0 && index < int(sprites.size()))
    loading = ShowSprite(Object(), sprites[index]);
  else if (auto* image = Object().Get<Engine::Image>())
    image->SetEnabled(false);
}

void ImageSwap::Set(bool on) { loading = ShowSprite(Object(), on ? spriteOn : spriteOff); }

void ObserverSetActive::Set(const Engine::Observable<bool>& source) {
  following = source.Subscribe([this](bool value) {
    active.Set(value);
    Object().SetActive(value);
  });
}

}  // namespace Tavi
