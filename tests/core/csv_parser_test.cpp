/*
 * Covers the CSV parser and the number parsing for text cells. Parse takes a whole table whose
 * first row names the columns, and the getters then look up a cell by row number and column name.
 * An unknown column throws, a missing cell is logged and read as empty or as the given default,
 * and a text that is no number gives the default. Failed parsing throws, with the kind of
 * exception depending on the damage.
 */
#include "core/csv_parser.h"

#include <gtest/gtest.h>

#include <limits>
#include <stdexcept>

#include "core/parse_number.h"
#include "engine/log.h"

using namespace Tavi;

namespace {

using Table = std::vector<std::vector<std::string>>;

// Reads rows below a header with the columns a, b, c …
Table Read(const std::string& rows, int columns) {
  std::string header = "a";
  for (int i = 1; i < columns; ++i) header += std::string(",") + char('a' + i);
  CsvParser csv;
  csv.Parse(header + "\n" + rows, '\n');
  Table table;
  // Row 0 is the header, which RowCount includes.
  for (int row = 1; row < csv.RowCount(); ++row) {
    table.emplace_back();
    for (int i = 0; i < columns; ++i) table.back().push_back(csv.GetString(row, std::string(1, char('a' + i))));
  }
  return table;
}

TEST(CsvParser, Cells) {
  struct Case {
    const char* rows;
    Table cells;
  };
  // The cases hold plain pointers, so the long row needs a variable that outlives the loop.
  std::string wide(200, 'x');
  std::string wideRow = wide + ",," + wide;
  // Spaces around a cell stay, a line break at the end adds no row, and \r\n inside quotes becomes
  // \n. A doubled quote gives one even in a cell without quotes around it, where a single one
  // stays as it is.
  for (auto& [rows, cells] : std::initializer_list<Case>{
           {"1,2,3", {{"1", "2", "3"}}},
           {"1,2,3\r\n4,5,\r\n", {{"1", "2", "3"}, {"4", "5", ""}}},
           {",,", {{"", "", ""}}},
           {" 1 ,\"a,b\",\"c\"", {{" 1 ", "a,b", "c"}}},
           {"\"say \"\"hi\"\"\",5\"\" wide,\"\"", {{"say \"hi\"", "5\" wide", ""}}},
           {"\"two\r\nlines\",x,y\n1,2,3", {{"two\nlines", "x", "y"}, {"1", "2", "3"}}},
           {"\"a\",\"b\",\n1,2,3", {{"a", "b", ""}, {"1", "2", "3"}}},
           {"5\" to 7\",b,\"\"\"\"", {{"5\" to 7\"", "b", "\""}}},
           {wideRow.c_str(), {{wide, "", wide}}},
       })
    EXPECT_EQ(Read(rows, 3), cells) << rows;
}

TEST(CsvParser, RefusesDamagedTables) {
  CsvParser csv;
  // A blank line between rows is refused, though a row with too few cells isn't. The header and
  // the first row remain counted, but their columns can't be looked up after the failure.
  EXPECT_THROW(csv.Parse("a,b\n1,2\n\r\n3,4", '\n'), std::out_of_range);
  EXPECT_EQ(csv.RowCount(), 2);
  EXPECT_THROW(csv.GetString(1, "a"), std::out_of_range);
  EXPECT_THROW(csv.Parse("a,b\n1,2\n3,\"4\n", '\n'), std::runtime_error);
  EXPECT_EQ(csv.RowCount(), 2);
  EXPECT_THROW(csv.Parse("a,b,a\n1,2,3", '\n'), std::invalid_argument);

  // An empty text is a valid table without rows or columns, so the read below fails at the column.
  csv.Parse("", '\n');
  EXPECT_EQ(csv.RowCount(), 0);
  EXPECT_THROW(csv.GetString(0, "a"), std::out_of_range);
}

TEST(CsvParser, TypedReads) {
  CsvParser csv;
  // The header's last comma makes a fifth column with an empty name. The text cell holds a
  // backslash and an n, not a line break, until GetStringUnEscape turns them into one.
  csv.Parse("id,price,open,text,\n 7 , 1250.5 ,-3,one\\ntwo,last\nx,,true\n8,1e2,0", '\n');
  EXPECT_EQ(csv.GetInteger(1, "id", -1), 7);
  EXPECT_EQ(csv.GetInteger(2, "id", -1), -1);
  EXPECT_EQ(csv.GetFloat(1, "price", -1), 1250.5f);
  EXPECT_EQ(csv.GetFloat(2, "price", -1), -1);
  // Any number but 0 seems true here: -3 is, while 0 and the word "true" are not.
  EXPECT_TRUE(csv.GetBoolean(1, "open"));
  EXPECT_FALSE(csv.GetBoolean(2, "open"));
  EXPECT_FALSE(csv.GetBoolean(3, "open"));
  EXPECT_EQ(csv.GetString(1, "text"), "one\\ntwo");
  EXPECT_EQ(csv.GetStringUnEscape(1, "text"), "one\ntwo");
  EXPECT_EQ(csv.GetString(1, ""), "last");
  EXPECT_THROW(csv.GetInteger(1, "ID", 0), std::out_of_range);
}

TEST(CsvParser, LogsEachReadOfAMissingCell) {
  int logged = 0;
  auto before =
      Engine::Log::SetHandler([&](Engine::LogType type, auto&) { logged += type == Engine::LogType::Exception; });
  CsvParser csv;
  csv.Parse("a,b\n1\n2,3", '\n');
  EXPECT_EQ(csv.GetString(1, "b"), "");
  EXPECT_EQ(csv.GetInteger(1, "b", 5), 5);
  EXPECT_EQ(csv.GetString(3, "a"), "");
  EXPECT_EQ(csv.GetString(-1, "a"), "");
  EXPECT_EQ(csv.GetString(2, "b"), "3");
  Engine::Log::SetHandler(before);
  // Two reads of the cell that row 1 lacks, one past the last row and one before the first. The
  // cell that exists adds nothing.
  EXPECT_EQ(logged, 4);
}

TEST(ParseNumber, WholeNumbersAndFloats) {
  // Stand for "no number" in the table; no text in it may parse to one of them.
  constexpr int none = std::numeric_limits<int>::min() + 1;
  constexpr float noFloat = -12345;
  struct Case {
    const char* text;
    int whole;
    float real;
  };
  // 2147483648 is one too large for an int but fine as a float, and 2147483647 rounds to it there.
  // Commas may group digits for floats alone, neither in front nor after the point. Values beyond
  // the range of float, hexadecimal, nan and inf are refused.
  for (auto [text, whole, real] : std::initializer_list<Case>{
           {"12", 12, 12},
           {"\t+12 ", 12, 12},
           {"-12", -12, -12},
           {"+-12", none, noFloat},
           {"2147483647", 2147483647, 2147483648.f},
           {"2147483648", none, 2147483648.f},
           {"1,234,567.5", none, 1234567.5f},
           {",5", none, noFloat},
           {"1.2,5", none, noFloat},
           {".5", none, .5f},
           {"-1.5E-2", none, -.015f},
           {"1e99", none, noFloat},
           {"0x10", none, noFloat},
           {"nan", none, noFloat},
           {"inf", none, noFloat},
           {"1 2", none, noFloat},
           {"", none, noFloat},
           {" ", none, noFloat},
           {"+", none, noFloat},
       }) {
    EXPECT_EQ(ParseInt(text).value_or(none), whole) << text;
    EXPECT_EQ(ParseFloat(text).value_or(noFloat), real) << text;
  }
}

}  // namespace
