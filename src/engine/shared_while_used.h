#pragma once
#include <map>
#include <memory>

namespace Engine {

// What is made of equal things is made once, and forgotten when nobody uses it any more.
template <class Key, class T>
class SharedWhileUsed {
 public:
  template <class Make>
  std::shared_ptr<const T> FindOrMake(const Key& key, const Make& make) {
    auto known = all.find(key);
    if (known != all.end())
      if (auto shared = known->second.lock()) return shared;
    std::erase_if(all, [](auto& one) { return one.second.expired(); });
    std::shared_ptr<const T> made = make();
    all[key] = made;
    return made;
  }

 private:
  std::map<Key, std::weak_ptr<const T>> all;
};

}  // namespace Engine
