/*
 * Loads design tables as text, parses them and hands them to a callback, either whole or, through
 * `LoadRows`, row by row. The returned stream yields a value after the callback has finished.
 */
#include "data/design/design_table.h"

#include "core/config.h"
#include "engine/assets/assets.h"

namespace Game::DesignManager {

using Engine::Observable;
using Engine::Unit;

Observable<Unit> LoadDesignCsv(const std::string& name, std::function<void(const Tavi::CsvParser&)> read, bool local) {
  auto& folder = local ? Tavi::Config::DesignDataLocalPath : Tavi::Config::DesignDataRemotePath;
  return Engine::Assets::Load<std::string>(folder + "/" + name + ".csv")
      .Map([name, read](const std::shared_ptr<const std::string>& text) {
        try {
          Tavi::CsvParser table;
          table.Parse(*text);
          read(table);
        } catch (const std::exception& error) {
          // Adds the table's name to errors from the parser and from `read`.
          throw std::runtime_error(name + ": " + error.what());
        }
        return Unit();
      });
}

Observable<Unit> LoadRows(const std::string& name, std::function<void(const TableRow&)> read) {
  return LoadDesignCsv(name, [read](const Tavi::CsvParser& table) {
    // Row 0 isn't passed on, so a table with nothing else makes no calls.
    for (int row = 1; row < table.RowCount(); ++row) read(TableRow(table, row));
  });
}

}  // namespace Game::DesignManager
