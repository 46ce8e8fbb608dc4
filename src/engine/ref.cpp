/*
 * Lets references notice the end of their target through a small shared Link, which outlives the
 * target for as long as a reference counts on it.
 */
#include "engine/ref.h"

#include <stdexcept>

namespace Engine {

void Referable::EndReferences() {
  if (!link) return;
  link->alive = false;
  if (--link->count == 0) delete link;
  link = nullptr;
}

RefBase& RefBase::operator=(const RefBase& other) {
  if (other.link) ++other.link->count;
  Release();
  address = other.address;
  target = other.target;
  link = other.link;
  return *this;
}

void RefBase::Set(void* newAddress, const Referable* newTarget) {
  Release();
  if (!newTarget) return;
  // Made for the first reference only. The count starts at 1 for the target's own share, which
  // EndReferences gives back.
  if (!newTarget->link) newTarget->link = new Referable::Link{1, true};
  address = newAddress;
  target = newTarget;
  link = target->link;
  ++link->count;
}

void RefBase::Release() {
  if (link && --link->count == 0) delete link;
  link = nullptr;
}

void ThrowEmptyReference() { throw std::logic_error("used a reference to something that is gone or was never set"); }

}  // namespace Engine
