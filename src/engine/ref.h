#pragma once
#include <type_traits>

namespace Engine {

// Anything that a Ref can point to.
class Referable {
 public:
  Referable() = default;
  Referable(const Referable&) = delete;
  virtual ~Referable() { EndReferences(); }

 protected:
  // From here on every reference reads as none.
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
  // `address` is the target seen as the type that the reference wants.
  void Set(void* address, const Referable* target);

 private:
  void Release();

  void* address = nullptr;
  const Referable* target = nullptr;
  Referable::Link* link = nullptr;
};

[[noreturn]] void ThrowEmptyReference();

// Reads as none once its target is gone. T may be an interface, and needs only to be declared where a Ref is a member.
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

// A component's own widget: the descendant that has the field's name, made if the file has none.
template <class T>
class Child : public Ref<T> {
 public:
  using Ref<T>::Ref;
};

}  // namespace Engine
