/*
 * Hashes bytes with SHA-256 and returns the digest as lowercase hexadecimal text.
 */
#include "engine/sha256.h"

#include <openssl/evp.h>

namespace Engine {

std::string Sha256(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_sha256(), nullptr);
  static constexpr char digits[] = "0123456789abcdef";
  std::string text;
  for (unsigned i = 0; i < size; ++i) {
    // The high half of each byte comes first: 0xAF becomes "af".
    text += digits[digest[i] >> 4];
    text += digits[digest[i] & 15];
  }
  return text;
}

}  // namespace Engine
