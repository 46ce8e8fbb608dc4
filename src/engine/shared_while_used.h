#pragma once
#include <map>
#include <memory>

namespace Engine {

// Shares one object for each key, as long as somebody uses it.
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
