#pragma once
#include <vector>

#include "engine/scene_object.h"

namespace Tavi {

// Hands out copies of a template and reuses them. T is the template's own class, so each copy is a pool, too: it
// returns objects to the pool that it came from.
template <class T>
class SceneObjectPool : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  bool IsAllocated = false;

  void Reserve(int count) {
    for (int i = 0; i < count; ++i) free.push_back(MakeCopy());
  }

  T& Allocate(Engine::SceneObject* parent, bool worldPositionStay, bool lazyActive) {
    Engine::Ref<T> copy;
    while (!copy && !free.empty()) {
      copy = free.back();
      free.pop_back();
    }
    if (!copy) copy = MakeCopy();
    copy->poolParent = static_cast<T&>(*this);
    copy->IsAllocated = true;
    copy->Object().SetParent(parent, worldPositionStay);
    if (!lazyActive) copy->Object().SetActive(true);
    copy->OnAllocated();
    return *copy;
  }

  void Deallocate(Engine::SceneObject* object) {
    if (!object) return;
    if (poolParent) return poolParent->Deallocate(object);
    T* copy = object->Get<T>();
    if (!copy) return;
    copy->IsAllocated = false;
    copy->OnDeallocated();
    object->SetActive(false);
    object->SetParent(nullptr, false);
    free.push_back(copy);
  }
  void Deallocate() {
    if (poolParent) poolParent->Deallocate(&Object());
  }

 protected:
  virtual void OnAllocated() {}
  virtual void OnDeallocated() {}

 private:
  template <class>
  friend class SceneObjectPool;

  Engine::Ref<T> MakeCopy() {
    auto& copy = Object().Copy();
    copy.SetActive(false);
    return copy.template Get<T>();
  }

  std::vector<Engine::Ref<T>> free;
  Engine::Ref<T> poolParent;
};

}  // namespace Tavi
