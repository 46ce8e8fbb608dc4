/*
 * Splits a table into cells that lie in one long text, with index lists that say where each cell
 * ends and where each row begins. Parse cuts off row after row, adds its cells, and names the
 * columns last. If it throws, the column names stay empty, so lookups throw too until a later
 * Parse succeeds.
 */
#include "core/csv_parser.h"

#include <algorithm>
#include <stdexcept>

#include "core/parse_number.h"
#include "engine/log.h"

namespace Tavi {

// Cuts the first row off the text. Separators between quotes belong to the row.
static std::string_view TakeRow(std::string_view& rest, char delimeter) {
  std::size_t end = 0, from = 0;
  for (bool quoted = false;; from = end + 1) {
    end = std::min(rest.find(delimeter, from), rest.size());
    auto piece = rest.substr(from, end - from);
    // An odd number of quotes opens or closes a quoted part; a doubled quote changes nothing. In
    // 1,"a⏎b",2 the first piece has one quote, so the row goes on through the second.
    if (piece.find('"') != piece.npos) quoted ^= std::ranges::count(piece, '"') % 2 != 0;
    if (!quoted || end == rest.size()) break;
  }
  auto row = rest.substr(0, end);
  // The last row may have no delimiter after it. One that does leaves the rest empty, so no empty
  // row follows.
  rest.remove_prefix(std::min(end + 1, rest.size()));
  return row;
}

void CsvParser::Parse(std::string_view csv, char delimeter) {
  text.clear();
  ends.clear();
  rows.clear();
  columnIdxs.clear();

  // Declared outside the branch because csv may refer to it until the last row is added.
  std::string cleaned;
  if (csv.find('\r') != csv.npos) {
    std::ranges::remove_copy(csv, std::back_inserter(cleaned), '\r');
    csv = cleaned;
  }
  text.reserve(csv.size() + 1);
  while (!csv.empty()) AddRow(TakeRow(csv, delimeter));
  if (!rows.empty()) NameColumns();
}

void CsvParser::AddRow(std::string_view row) {
  if (row.empty()) throw std::out_of_range("row " + std::to_string(rows.size()) + " is empty");
  auto first = std::uint32_t(ends.size());
  if (row.find('"') == row.npos)
    AddPlainCells(row);
  else
    AddQuotingCells(row);
  rows.push_back(first);
}

// Nearly all rows go this way, so it must be fast. Noting each position, but counting it only at a comma, avoids a
// branch that the processor would mispredict once per cell.
void CsvParser::AddPlainCells(std::string_view row) {
  constexpr std::size_t chunk = 64;
  std::uint32_t commas[chunk];
  auto start = std::uint32_t(text.size());
  for (std::size_t from = 0; from < row.size(); from += chunk) {
    std::size_t count = 0, end = std::min(from + chunk, row.size());
    for (std::size_t i = from; i < end; ++i) {
      // The position is always written, but kept only if count then advances. For "ab,c" at the
      // start of the text, slot 0 ends up as 2 and the 3 in slot 1 is dropped. A chunk of nothing
      // but commas just fills the array.
      commas[count] = start + std::uint32_t(i);
      count += row[i] == ',';
    }
    ends.insert(ends.end(), commas, commas + count);
  }
  text.append(row);
  ends.push_back(std::uint32_t(text.size()));
  text += ',';
}

void CsvParser::AddQuotingCells(std::string_view row) {
  auto firstCell = ends.size(), firstText = text.size();
  // Going up to and including the row's size gives a row that ends in a comma its empty last cell.
  for (std::size_t at = 0; at <= row.size(); ++at) {
    bool quoted = at < row.size() && row[at] == '"';
    if (quoted) ++at;
    for (;; ++at) {
      bool pair = row.substr(at).starts_with("\"\"");
      if (at >= row.size() || (quoted ? row[at] == '"' && !pair : row[at] == ',')) break;
      text += row[at];
      at += pair;
    }
    if (quoted && at >= row.size()) {
      // Without this, the partial cells would count as part of the row before, since the last row
      // extends to the end of the list.
      ends.resize(firstCell);
      text.resize(firstText);
      throw std::runtime_error("row " + std::to_string(rows.size()) + " has a quote that isn't closed");
    }
    // Skips whatever stands between a closing quote and the next comma.
    at = std::min(row.find(',', at), row.size());
    ends.push_back(std::uint32_t(text.size()));
    text += ',';
  }
}

void CsvParser::NameColumns() {
  // The index of row 1's first cell equals the number of header cells.
  auto count = rows.size() > 1 ? rows[1] : ends.size();
  decltype(columnIdxs) names;
  for (std::uint32_t i = 0; i < count; ++i)
    if (!names.emplace(CellAt(i), i).second)
      throw std::invalid_argument("two columns are named \"" + std::string(CellAt(i)) + "\"");
  columnIdxs = std::move(names);
}

std::string_view CsvParser::CellAt(std::size_t index) const {
  // With the text "ab,c," and the ends 2 and 4, cell 1 begins at 3 and is "c".
  std::size_t begin = index ? ends[index - 1] + 1 : 0;
  return std::string_view(text).substr(begin, ends[index] - begin);
}

std::string_view CsvParser::Cell(int row, std::string_view column) const {
  auto found = columnIdxs.find(column);
  if (found == columnIdxs.end()) throw std::out_of_range("there is no column \"" + std::string(column) + "\"");
  if (row >= 0 && row < RowCount()) {
    std::size_t next = row + 1 < RowCount() ? rows[row + 1] : ends.size();
    // Keeps a short row from reading into the next one. If rows 1 and 2 begin at cells 3 and 5,
    // the third column of row 1 would be cell 5, which is already row 2's.
    if (rows[row] + found->second < next) return CellAt(rows[row] + found->second);
  }
  Engine::Log::Exception(
      std::out_of_range("row " + std::to_string(row) + " has no cell in column \"" + std::string(column) + "\""));
  return {};
}

std::string CsvParser::GetStringUnEscape(int row, std::string_view column) const {
  auto cell = GetString(row, column);
  for (std::size_t at = 0; (at = cell.find("\\n", at)) != cell.npos; ++at) cell.replace(at, 2, "\n");
  return cell;
}

int CsvParser::GetInteger(int row, std::string_view column, int defaultValue) const {
  // The default also covers a missing cell's empty text if that doesn't parse, but an unknown
  // column still throws.
  return ParseInt(Cell(row, column)).value_or(defaultValue);
}

float CsvParser::GetFloat(int row, std::string_view column, float defaultValue) const {
  return ParseFloat(Cell(row, column)).value_or(defaultValue);
}

}  // namespace Tavi
