#pragma once
#include <algorithm>
#include <vector>

#include "engine/fields.h"

namespace Tavi {

// A small map as a field of a save file. Its fields have the names that maps usually have in this format.
template <class Key, class Value>
class SaveMap : public Engine::Record {
 public:
  FIELDS(Engine::Record, KeyValuePairs)

  struct Entry : Engine::Record {
    FIELDS(Engine::Record, key, value)
    Key key{};
    Value value{};
  };

  // Null if the key has no value.
  const Value* Find(const Key& key) const {
    auto found = std::ranges::find(KeyValuePairs, key, &Entry::key);
    return found == KeyValuePairs.end() ? nullptr : &found->value;
  }
  void Set(const Key& key, Value value) {
    std::erase_if(KeyValuePairs, [&](const Entry& entry) { return entry.key == key; });
    KeyValuePairs.push_back({{}, key, std::move(value)});
  }
  int Count() const { return int(KeyValuePairs.size()); }
  const std::vector<Entry>& Entries() const { return KeyValuePairs; }

 private:
  std::vector<Entry> KeyValuePairs;
};

}  // namespace Tavi
