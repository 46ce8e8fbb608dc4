/*
 * Loads design tables from CSV text and hands them to a reader, as a whole or row by row. LoadRows
 * goes through LoadDesignCsv, which gets its text from LoadText. A shared folder decides where
 * that text comes from: the asset catalog while it is empty, files on disk once it is set.
 * ReadTables therefore sets it before it starts to load.
 */
#include "rules/design/design_table.h"

#include "core/config.h"
#include "core/localization_manager.h"
#include "engine/assets/assets.h"
#include "engine/class_wide.h"
#include "engine/files.h"
#include "rules/design/tables.h"

std::string Game::GetString(const std::string& key) {
  // Designs that are built before the manager exists keep the bare key as their text.
  return Tavi::LocalizationManager::IsInstantiated() ? Tavi::LocalizationManager::Instance().GetString(key) : key;
}

namespace Game::DesignManager {

using Engine::Observable;
using Engine::Unit;

struct TableFiles {
  std::filesystem::path folder;  // only set in the server, since the game loads tables through the asset catalog
};

static Observable<std::shared_ptr<const std::string>> LoadText(const std::string& name, bool local) {
  auto& files = Engine::ClassWide<TableFiles>().folder;
  if (files.empty()) {
    auto& folder = local ? Tavi::Config::DesignDataLocalPath : Tavi::Config::DesignDataRemotePath;
    return Engine::Assets::Load<std::string>(folder + "/" + name + ".csv");
  }
  auto text = Engine::ReadFile(files / (name + ".csv"));
  if (!text) throw std::runtime_error("there is no table " + name);
  // A mark left at the start could become part of the first column's name, and reading that column
  // would then fail.
  return Observable<std::shared_ptr<const std::string>>::Return(
      std::make_shared<const std::string>(Engine::WithoutByteOrderMark(std::move(*text))));
}

Observable<Unit> LoadDesignCsv(const std::string& name, std::function<void(const Tavi::CsvParser&)> read, bool local) {
  return LoadText(name, local).Map([name, read](const std::shared_ptr<const std::string>& text) {
    try {
      Tavi::CsvParser table;
      table.Parse(*text);
      read(table);
    } catch (const std::exception& error) {
      throw std::runtime_error(name + ": " + error.what());
    }
    return Unit();
  });
}

Observable<Unit> LoadRows(const std::string& name, std::function<void(const TableRow&)> read) {
  return LoadDesignCsv(name, [read](const Tavi::CsvParser& table) {
    // Row 0 is the header, so a table without further rows never calls `read`.
    for (int row = 1; row < table.RowCount(); ++row) read(TableRow(table, row));
  });
}

void ReadTables(const std::filesystem::path& contentFolder) {
  Engine::ClassWide<TableFiles>().folder = contentFolder / "DesignData";
  LoadTables().Subscribe([](Unit) {}, [](std::exception_ptr error) { std::rethrow_exception(error); });
}

}  // namespace Game::DesignManager
