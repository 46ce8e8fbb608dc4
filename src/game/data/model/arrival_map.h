#pragma once
#include <map>
#include <vector>

namespace Game {

// Models by their key, listed in the order in which they were added. A model that replaces another one takes its place.
template <class Key, class Model>
class ArrivalMap {
 public:
  // An empty `Model` if there is no such key.
  Model Find(const Key& key) const {
    auto found = places.find(key);
    return found == places.end() ? Model() : models[found->second];
  }
  void Set(const Key& key, Model model) {
    auto [place, isNew] = places.try_emplace(key, models.size());
    if (isNew)
      models.push_back(std::move(model));
    else
      models[place->second] = std::move(model);
  }
  const std::vector<Model>& All() const { return models; }
  void Clear() {
    places.clear();
    models.clear();
  }

 private:
  std::map<Key, std::size_t> places;
  std::vector<Model> models;
};

}  // namespace Game
