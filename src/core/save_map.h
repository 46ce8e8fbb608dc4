#pragma once
#include <algorithm>
#include <vector>

#include "engine/fields.h"

namespace Tavi {

// A handful of values by key, as a field of a save file.
template <class Key, class Value>
class SaveMap : public Engine::Record {
 public:
  FIELDS(Engine::Record, entries)

  struct Entry : Engine::Record {
    FIELDS(Engine::Record, key, value)
    Key key{};
    Value value{};
  };

  // None when the key has no value.
  const Value* Find(const Key& key) const {
    auto found = std::ranges::find(entries, key, &Entry::key);
    return found == entries.end() ? nullptr : &found->value;
  }
  void Set(const Key& key, Value value) {
    std::erase_if(entries, [&](const Entry& entry) { return entry.key == key; });
    entries.push_back({{}, key, std::move(value)});
  }
  int Count() const { return int(entries.size()); }
  const std::vector<Entry>& Entries() const { return entries; }

 private:
  std::vector<Entry> entries;
};

}  // namespace Tavi
