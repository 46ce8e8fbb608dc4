#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tavi {

// One table, whose first row names the columns. Cells are read by row number (0 is the header) and column name.
class CsvParser {
 public:
  // `delimeter` separates the rows. Throws on an empty row, an unclosed quote and a column name that occurs twice.
  void Parse(std::string_view csv, char delimeter = '\n');

  int RowCount() const { return int(rows.size()); }

  // A column that the header doesn't have throws. A missing cell is logged and reads as empty.
  std::string GetString(int row, std::string_view column) const { return std::string(Cell(row, column)); }
  // Turns each "\n" that is written out in the cell into a line feed.
  std::string GetStringUnEscape(int row, std::string_view column) const;
  int GetInteger(int row, std::string_view column, int defaultValue = 0) const;
  float GetFloat(int row, std::string_view column, float defaultValue = 0) const;
  // True only for a whole number other than 0.
  bool GetBoolean(int row, std::string_view column) const { return GetInteger(row, column) != 0; }

 private:
  void AddRow(std::string_view row);
  void AddPlainCells(std::string_view row);
  void AddQuotingCells(std::string_view row);
  void NameColumns();
  std::string_view Cell(int row, std::string_view column) const;
  std::string_view CellAt(std::size_t index) const;

  // The text of all cells, with one character between them, and where each cell ends in it.
  std::string text;
  std::vector<std::uint32_t> ends;
  std::vector<std::uint32_t> rows;  // the index of each row's first cell
  std::map<std::string, std::uint32_t, std::less<>> columnIdxs;
};

}  // namespace Tavi
