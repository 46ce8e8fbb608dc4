/*
 * Pins the exact output of the encryption and of the packing of points, since both have to be read
 * by other programs, and checks that damaged input throws instead of giving a wrong result. The
 * pass phrase is state shared by all calls of Cryptography, so each test that enciphers sets its
 * own first. Points pass through CompressFromList and DecompressToList, which add a layout of
 * numbers to the plain bytes of Compress and Decompress.
 */
#include "core/cryptography.h"

#include <gtest/gtest.h>

#include "core/data_compress_helper.h"

using namespace Tavi;

namespace {

TEST(Cryptography, EnciphersTheSameWayEverywhere) {
  // AES-128 needs a key of 16 bytes, and this phrase has 15.
  EXPECT_THROW(Cryptography::SetPassPhrase("fifteen letters"), std::invalid_argument);
  Cryptography::SetPassPhrase("0123456789abcdef, and more");
  // The results of `openssl enc -aes-128-cbc -a`.
  for (auto [plain, enciphered] : {std::pair{"", "7Uf+4FRcP6fdBw1EuG6Y2Q=="},
                                   {"1234567", "bViOP1wTbb1foXT7Y9t5SA=="},
                                   {"안녕하세요, 세계", "j8aNGNLw879r2+exIhs5X20rZQ6wasQibLqorAahxT8="}}) {
    EXPECT_EQ(Cryptography::AESEncrypt128(plain), enciphered);
    EXPECT_EQ(Cryptography::AESDecrypt128(enciphered), plain);
  }
}

TEST(Cryptography, RefusesDamagedAndForeignTexts) {
  Cryptography::SetPassPhrase("0123456789abcdef");
  auto enciphered = Cryptography::AESEncrypt128("a text of more than one block");
  // In turn: nothing, padding alone, three bytes where a block has 16, a text that lost three
  // bytes and so ends inside a block, one sign too many, and a letter that base64 doesn't have.
  for (auto broken : {std::string(), std::string("=="), std::string("AAAA"), enciphered.substr(4), enciphered + "=",
                      "!" + enciphered.substr(1)})
    EXPECT_THROW(Cryptography::AESDecrypt128(broken), std::runtime_error) << broken;
  // The text is intact here; only the key is another.
  Cryptography::SetPassPhrase("another pass phrase");
  EXPECT_THROW(Cryptography::AESDecrypt128(enciphered), std::runtime_error);
}

TEST(DataCompressHelper, PacksPoints) {
  std::vector<Vector2Int> points;
  // Reaches up to 65535, the largest coordinate that survives the trip.
  for (int i = 0; i < 20000; ++i) points.push_back({i * 7 % 65536, 65535 - i});
  EXPECT_EQ(DataCompressHelper::DecompressToList(DataCompressHelper::CompressFromList(points)), points);
  EXPECT_TRUE(DataCompressHelper::DecompressToList(DataCompressHelper::CompressFromList({})).empty());

  // A coordinate keeps its low 16 bits, high byte first: 300 is 1 * 256 + 44, 65836 is cut to the
  // same 300, and -1 becomes 255, 255, which reads back as 65535.
  auto packed = DataCompressHelper::CompressFromList(std::vector<Vector2Int>{{300, 5}, {65536 + 300, -1}});
  EXPECT_EQ(DataCompressHelper::Decompress(packed), (DataCompressHelper::Bytes{1, 44, 0, 5, 1, 44, 255, 255}));
}

TEST(DataCompressHelper, ReadsWhatOthersWrote) {
  // The text "abc" in a block that isn't compressed.
  const std::uint8_t stored[] = {1, 3, 0, 0xFC, 0xFF, 'a', 'b', 'c'};
  EXPECT_EQ(DataCompressHelper::Decompress(stored), (DataCompressHelper::Bytes{'a', 'b', 'c'}));
  // A point takes four bytes, so three can't be a list.
  EXPECT_THROW(DataCompressHelper::DecompressToList(stored), std::runtime_error);
}

TEST(DataCompressHelper, RefusesBrokenAndBoundlessStreams) {
  auto whole = DataCompressHelper::Compress(std::vector<std::uint8_t>(5000, 7));
  EXPECT_EQ(DataCompressHelper::Decompress(whole).size(), 5000u);
  // A stream without its end is an error, even if the data so far could be read.
  EXPECT_THROW(DataCompressHelper::Decompress(std::span(whole).first(whole.size() - 1)), std::runtime_error);
  EXPECT_THROW(DataCompressHelper::Decompress({}), std::runtime_error);
  const std::uint8_t withHeader[] = {0x78, 0x9C, 0x4B, 0x4C, 0x4A, 0x06, 0x00, 0x02, 0x4D, 0x01, 0x27};
  EXPECT_THROW(DataCompressHelper::Decompress(withHeader), std::runtime_error);

  DataCompressHelper::Bytes most(DataCompressHelper::LargestResult, 7);
  EXPECT_EQ(DataCompressHelper::Decompress(DataCompressHelper::Compress(most)), most);
  most.push_back(7);
  // Exactly LargestResult bytes are still allowed, one more is not. std::length_error isn't a
  // std::runtime_error, so a caller that catches only the latter misses it.
  EXPECT_THROW(DataCompressHelper::Decompress(DataCompressHelper::Compress(most)), std::length_error);
}

}  // namespace
