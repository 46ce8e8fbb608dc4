#include "support/compress.h"

#include "core/data_compress_helper.h"
#include "server/http_server.h"

void Compress(Server::HttpAnswer& answer) {
  auto* bytes = reinterpret_cast<const std::uint8_t*>(answer.body.data());
  auto compressed = Tavi::DataCompressHelper::Compress({bytes, answer.body.size()});
  answer.body.assign(compressed.begin(), compressed.end());
  answer.headers.push_back("Content-Encoding: deflate");
}
