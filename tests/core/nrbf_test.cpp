/*
 * Checks the writer and reader of NRBF, the binary format of .NET's object serialization, against
 * messages spelled out byte by byte. Records go out through their list of fields; coming back, a
 * message first becomes JSON, from which the fields are then filled. Besides the round trip, the
 * tests feed the reader messages with records that the writer's own test does not produce, and
 * broken ones that must end in an exception instead of a crash or endless work.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "core/nrbf_reader.h"
#include "core/nrbf_writer.h"
#include "core/save_map.h"
#include "engine/json_fields.h"

using namespace Tavi;
using nlohmann::json;

namespace {

// Converts hexadecimal numbers, separated by blanks, and texts in quotes into bytes.
std::string Bytes(std::string_view text) {
  std::string bytes;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\'') {
      auto end = text.find('\'', i + 1);
      bytes += text.substr(i + 1, end - i - 1);
      // The loop's own step then passes the closing quote, which each quoted text must have.
      i = end;
    } else if (text[i] != ' ') {
      // The index moves on twice, here and in the loop, because a number takes two digits.
      bytes += char(std::stoi(std::string(text.substr(i++, 2)), nullptr, 16));
    }
  }
  return bytes;
}

struct Small : Engine::Record {
  FIELDS(Engine::Record, level, name, ids)
  int level = 258;
  std::string name = "ab";
  std::vector<std::int16_t> ids = {1, -1};
};

TEST(Nrbf, WritesThePublishedFormat) {
  Small small;
  auto fields = Engine::FieldsOf(small);
  // A field without an address is written as null, but its type is still listed among the members.
  fields.push_back({"none", nullptr, &Engine::FieldTypeOf<std::string>()});
  // A text stands right where its member is, while an array leaves only a reference there and
  // follows after the class.
  EXPECT_EQ(WriteNrbf("Small", fields), Bytes("00 01000000 FFFFFFFF 01000000 00000000"  // header: root 1, version 1.0
                                              "0C 02000000 04'Tavi'"                    // library 2
                                              "05 01000000 05'Small' 04000000"          // class, object 1, 4 members
                                              "05'level' 04'name' 03'ids' 04'none'"
                                              "00 01 07 01"  // primitive, text, array of primitives, text
                                              "08 07"        // 32 and 16 bits
                                              "02000000"     // of library 2
                                              "02010000"
                                              "06 03000000 02'ab'"                 // text, object 3
                                              "09 04000000"                        // refers to object 4
                                              "0A"                                 // null
                                              "0F 04000000 02000000 07 0100 FFFF"  // array, object 4
                                              "0B"));
}

struct Inner : Engine::Record {
  FIELDS(Engine::Record, text, list)
  std::string text;
  std::vector<std::string> list;
};

struct Everything : Engine::Record {
  FIELDS(Engine::Record, flag, tiny, big, real, single, kind, text, texts, inner, inners, none, flags)
  enum class Kind : std::int8_t { A = -3, B = 5 };
  bool flag = false;
  std::uint8_t tiny = 0;
  std::int64_t big = 0;
  double real = 0;
  float single = 0;
  Kind kind = Kind::B;
  std::string text;
  std::vector<std::string> texts;
  Inner inner;
  std::vector<Inner> inners;
  // Not empty by default, so the empty list of the message must really replace it.
  std::vector<Inner> none = {{}};
  std::vector<std::uint32_t> flags;
};

TEST(Nrbf, ReadsWhatItWrites) {
  // Lengths are stored with 7 bits per byte. Two bytes reach up to 16383, so this text needs
  // three.
  std::string longText(20000, 'x');
  // The first braces belong to the base class. The values lie at the edges of their types or
  // beyond those of smaller ones: -(1 << 40) does not fit into 32 bits, nor 0xFFFFFFFF into a
  // signed number.
  Everything all{{},
                 true,
                 255,
                 -(1ll << 40),
                 1e300,
                 0.1f,
                 Everything::Kind::A,
                 longText,
                 {"", "세계"},
                 {{}, "in", {"1"}},
                 {{{}, "a", {"b", "c"}}, {{}, "d", {}}},
                 {},
                 {0xFFFFFFFF}};
  auto written = WriteNrbf("Everything", Engine::FieldsOf(all));
  Everything read;
  Engine::ReadJson(ReadNrbf(written), Engine::FieldsOf(read));
  EXPECT_EQ(Engine::WriteJson(Engine::FieldsOf(read)), Engine::WriteJson(Engine::FieldsOf(all)));
  EXPECT_EQ(read.text, longText);
  EXPECT_EQ(read.inners[0].list[1], "c");

  // A message that ends early must throw, wherever it is cut. The first 600 lengths are tried one
  // by one, as the header and the class are there; the rest is mostly the long text, where every
  // 97th will do.
  for (std::size_t length = 0; length < written.size(); length += length < 600 ? 1 : 97)
    EXPECT_ANY_THROW(ReadNrbf(std::string_view(written).substr(0, length))) << length;
}

TEST(Nrbf, ReadsOtherWritersChoices) {
  // The root has number 7 instead of 1, and the members a and b are declared differently, one as a
  // class and one as any object. Object 10 names object 8 to take over its members, and its text
  // refers to object 9, the "hi" of the first one. The list refers to both objects again.
  auto message = Bytes(
      "00 07000000 FFFFFFFF 01000000 00000000"
      "0C 02000000 01'L'"
      "05 07000000 01'A' 06000000 04'mode' 01'a' 01'b' 04'same' 04'none' 04'list'"
      "04 04 02 01 01 05"
      "04'Mode' 02000000  01'P' 03000000  02000000"
      "05 FFFFFFFF 04'Mode' 01000000 07'value__' 00 08 02000000 03000000"  // an enumeration, in place
      "0C 03000000 01'M'"                                                  // a library just before its first class
      "05 08000000 01'P' 02000000 01'x' 01'n' 00 01 08 03000000 05000000 06 09000000 02'hi'"
      "01 0A000000 08000000 06000000 09 09000000"  // another one with the same members; its text is shared
      "09 09000000"
      "0A"
      "09 0B000000"
      "10 0B000000 02000000 09 08000000 09 0A000000"
      "0B");
  // The enumeration becomes its plain number, and the member that is null does not appear.
  EXPECT_EQ(ReadNrbf(message), json::parse(R"({"mode": 3, "a": {"x": 5, "n": "hi"}, "b": {"x": 6, "n": "hi"},
      "same": "hi", "list": [{"x": 5, "n": "hi"}, {"x": 6, "n": "hi"}]})"));
}

// A dictionary as other programs write it: its pairs are a list of classes that belong to no library.
TEST(Nrbf, ReadsDictionaries) {
  // The pairs have negative numbers, as values in place do: FAFFFFFF is -6. The second pair names
  // -6 to take over the members of the first. HashSize is 3 although there are two pairs, so the
  // count has to come from the list itself.
  auto message = Bytes(
      "00 01000000 FFFFFFFF 01000000 00000000"
      "0C 02000000 01'L'"
      "05 01000000 01'A' 01000000 03'ids' 03 0A'Dictionary' 02000000 09 03000000"
      "04 03000000 0A'Dictionary' 04000000 07'Version' 08'Comparer' 08'HashSize' 0D'KeyValuePairs'"
      "00 03 00 03 08 08'Comparer' 08 06'Pair[]'  01000000 09 04000000 03000000 09 05000000"
      "04 04000000 08'Comparer' 00000000"
      "07 05000000 00 01000000 02000000 03 04'Pair'"
      "04 FAFFFFFF 04'Pair' 02000000 03'key' 05'value' 00 01 08  00000000 06 07000000 05'guest'"
      "01 F8FFFFFF FAFFFFFF 03000000 06 09000000 02'me'"
      "0B");
  struct File : Engine::Record {
    FIELDS(Engine::Record, ids)
    SaveMap<int, std::string> ids;
  } file;
  Engine::ReadJson(ReadNrbf(message), Engine::FieldsOf(file));
  ASSERT_EQ(file.ids.Count(), 2);
  EXPECT_EQ(*file.ids.Find(0), "guest");
  EXPECT_EQ(*file.ids.Find(3), "me");
}

TEST(Nrbf, RefusesEndlessObjects) {
  std::string start = "00 01000000 FFFFFFFF 01000000 00000000 0C 02000000 01'L'";
  // The member a of object 1 refers to object 1.
  EXPECT_ANY_THROW(ReadNrbf(Bytes(start + "05 01000000 01'A' 01000000 01'a' 02 02000000 09 01000000 0B")));
  // The array announces 0x7FFFFFFF numbers but holds only one, so its length must not be believed
  // before the data is there.
  EXPECT_ANY_THROW(ReadNrbf(Bytes(start + "0F 01000000 FFFFFF7F 08 00000000 0B")));
  // An object that contains another one with the same number, but other members.
  EXPECT_ANY_THROW(ReadNrbf(Bytes(start + "05 01000000 01'A' 02000000 01'a' 01'b' 02 02 02000000"
                                          "05 01000000 01'B' 00000000 02000000 0A 0B")));

  // Each list contains the next one twice, so that 40 of them would fill any memory.
  std::string doubling = start;
  for (int id = 1; id < 40; ++id) {
    char record[80];
    // List 1 holds list 2 twice, list 2 holds list 3 twice, and so on up to list 39, which holds
    // object 40 twice.
    std::snprintf(record, sizeof record, "10 %02X000000 02000000 09 %02X000000 09 %02X000000", id, id + 1, id + 1);
    doubling += record;
  }
  // 0x28 is 40, the text at the end of the chain. Written out in full, it would appear 2^39 times.
  EXPECT_ANY_THROW(ReadNrbf(Bytes(doubling + "06 28000000 01'x' 0B")));
}

}  // namespace
