#pragma once
#include <type_traits>

namespace Engine {

// The base of everything that a Ref can point to.
class Referable {
 public:
  Referable() = default;
  Referable(const Referable&) = delete;
  virtual ~Referable() { EndReferences(); }

 protected:
  // From now on, all references to this object are null.
  void EndReferences();

 private:
  friend class RefBase;
  struct Link {
    int count;
    bool alive;
  };
  mutable Link* link = nullptr;
};

// The untyped half of Ref and Child.
class RefBase {
 public:
  RefBase() = default;
  RefBase(const RefBase& other) { *this = other; }
  RefBase& operator=(const RefBase& other);
  ~RefBase() { Release(); }

  void* Address() const { return link && link->alive ? address : nullptr; }
  const Referable* Target() const { return link && link->alive ? target : nullptr; }
  // `address` is the target, cast to the type of the reference.
  void Set(void* address, const Referable* target);

 private:
  void Release();

  void* address = nullptr;
  const Referable* target = nullptr;
  Referable::Link* link = nullptr;
};

[[noreturn]] void ThrowEmptyReference();

// A pointer that turns null when its target is destroyed. T may be an interface. Where a Ref is a member, T only has to
// be declared.
template <class T>
class Ref : public RefBase {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (!target) return;
    if constexpr (std::is_convertible_v<T*, const Referable*>)
      Set(target, target);
    else
      Set(target, dynamic_cast<const Referable*>(target));
  }
  Ref(T& target) : Ref(&target) {}

  T* Get() const { return static_cast<T*>(Address()); }
  operator T*() const { return Get(); }
  T* operator->() const {
    if (auto* target = Get()) return target;
    ThrowEmptyReference();
  }
  T& operator*() const { return *operator->(); }
};

// A component's own widget: the descendant with the name of the field. It is made if the file has none.
template <class T>
class Child : public Ref<T> {
 public:
  using Ref<T>::Ref;
};

}  // namespace Engine
