// Design tables: what the designers keep outside the code, read once at start-up and never changed by the game.
#pragma once
#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/csv_parser.h"
#include "engine/observable.h"

namespace Game {

// The text in the player's language, or the key itself if there is none.
std::string GetString(const std::string& key);

// A row of a table. Reading a column that the table lacks throws, and an empty cell reads as 0.
class TableRow {
 public:
  TableRow(const Tavi::CsvParser& table, int number) : table(table), number(number) {}

  int Int(std::string_view column) const { return table.GetInteger(number, column); }
  float Float(std::string_view column) const { return table.GetFloat(number, column); }
  bool Flag(std::string_view column) const { return table.GetBoolean(number, column); }
  std::string Text(std::string_view column) const { return table.GetString(number, column); }
  template <class E>
  E Enum(std::string_view column) const {
    return E(Int(column));
  }

 private:
  const Tavi::CsvParser& table;
  int number;
};

template <class T>
using DesignPtr = std::shared_ptr<const T>;

// The rows of a table in their order, which can also be found by a key.
template <class T, class Key = int>
class DesignTable {
 public:
  void Clear() {
    rows.clear();
    byKey.clear();
  }
  // Throws if the key is taken, since then the table is wrong.
  void Add(const Key& key, T design) {
    auto row = std::make_shared<const T>(std::move(design));
    if (!byKey.emplace(key, row).second) throw std::runtime_error("a key occurs twice in a design table");
    rows.push_back(std::move(row));
  }
  // Replaces the row with this key, or adds a new one at the end.
  void Set(const Key& key, T design) {
    auto row = std::make_shared<const T>(std::move(design));
    auto& held = byKey[key];
    auto place = std::ranges::find(rows, held);
    if (place == rows.end())
      rows.push_back(row);
    else
      *place = row;
    held = row;
  }
  // Null if there is no such key.
  DesignPtr<T> Find(const Key& key) const {
    auto found = byKey.find(key);
    return found == byKey.end() ? nullptr : found->second;
  }
  DesignPtr<T> Get(const Key& key) const {
    if (auto found = Find(key)) return found;
    throw std::out_of_range("a design table lacks the key it was asked for");
  }
  const std::vector<DesignPtr<T>>& All() const { return rows; }
  // The first row for which `fits` returns true, or null.
  template <class F>
  DesignPtr<T> First(F fits) const {
    for (auto& row : rows)
      if (fits(*row)) return row;
    return nullptr;
  }
  template <class F>
  std::vector<DesignPtr<T>> Where(F fits) const {
    std::vector<DesignPtr<T>> found;
    for (auto& row : rows)
      if (fits(*row)) found.push_back(row);
    return found;
  }

 private:
  std::vector<DesignPtr<T>> rows;
  std::map<Key, DesignPtr<T>> byKey;
};

namespace DesignManager {

// Parses a table and gives it to `read`. Local tables ship with the app, the others are downloaded.
Engine::Observable<Engine::Unit> LoadDesignCsv(const std::string& name,
                                               std::function<void(const Tavi::CsvParser&)> read, bool local = false);
// Calls `read` for each row below the header.
Engine::Observable<Engine::Unit> LoadRows(const std::string& name, std::function<void(const TableRow&)> read);

// Fills a table with a `T` for each row, which is built from the row and found by its `Id`.
template <class T>
Engine::Observable<Engine::Unit> LoadTable(const std::string& name, DesignTable<T>& table) {
  return Engine::Observable<Engine::Unit>::Defer([name, &table] {
    table.Clear();
    return LoadRows(name, [&table](const TableRow& row) {
      T design(row);
      int id = design.Id;
      table.Add(id, std::move(design));
    });
  });
}

}  // namespace DesignManager

}  // namespace Game
