/*
 * Turns an answer's body into a gzip file in memory and adds the header that announces it.
 */
#include "support/compress.h"

#include <zlib.h>

#include "core/data_compress_helper.h"
#include "server/http_server.h"

void Compress(Server::HttpAnswer& answer) {
  auto* bytes = reinterpret_cast<const std::uint8_t*>(answer.body.data());
  auto compressed = Tavi::DataCompressHelper::Compress({bytes, answer.body.size()});
  // Gzip ends with the checksum and size of the uncompressed data, so both are taken before the
  // body is replaced.
  std::uint32_t end[] = {std::uint32_t(crc32(0, bytes, uInt(answer.body.size()))), std::uint32_t(answer.body.size())};
  answer.body = std::string("\x1f\x8b\x08\0\0\0\0\0\0\xff", 10);  // a gzip header without a name or a date
  answer.body.append(compressed.begin(), compressed.end()).append(reinterpret_cast<char*>(end), sizeof end);
  answer.headers.push_back("Content-Encoding: gzip");
}
