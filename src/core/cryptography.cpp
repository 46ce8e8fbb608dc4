/*
 * Enciphers text with AES-128 in CBC mode and wraps the result in Base64; deciphering takes the
 * same two steps in reverse. Both directions share Run and read the key that SetPassPhrase stored,
 * so they throw until it has been called.
 */
#include "core/cryptography.h"

#include <openssl/evp.h>

#include <memory>
#include <mutex>
#include <stdexcept>

namespace Tavi {

static constexpr std::size_t blockSize = 16;

// Shared by all apps in the process, and by all threads.
static std::mutex mutex;
static std::string passPhraseKey;

void Cryptography::SetPassPhrase(std::string_view passPhrase) {
  // The check comes before the assignment, so a phrase that is too short leaves an earlier key in
  // place.
  if (passPhrase.size() < blockSize) throw std::invalid_argument("the cipher's pass phrase is shorter than 16 bytes");
  std::lock_guard lock(mutex);
  passPhraseKey = passPhrase.substr(0, blockSize);
}

// Returns a copy, so the lock is held only briefly and a new pass phrase can't change the key in
// the middle of a run.
static std::string Key() {
  std::lock_guard lock(mutex);
  if (passPhraseKey.empty()) throw std::logic_error("the cipher has no pass phrase yet");
  return passPhraseKey;
}

static unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
static const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

static std::string Run(std::string_view input, bool encrypt) {
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  auto key = Key();
  // Padding adds 1 to 16 bytes: 5 bytes become 16, and 16 become 32.
  std::string output(input.size() + blockSize, '\0');
  int length = 0, rest = 0;
  // The key is the initialisation vector too: equal texts must give equal results.
  if (!cipher || !EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, Bytes(key), Bytes(key), encrypt) ||
      !EVP_CipherUpdate(cipher.get(), Bytes(output), &length, Bytes(input), int(input.size())) ||
      !EVP_CipherFinal_ex(cipher.get(), Bytes(output) + length, &rest))
    throw std::runtime_error(encrypt ? "the text can't be enciphered" : "the text can't be deciphered");
  output.resize(length + rest);
  return output;
}

static std::string ToBase64(std::string_view bytes) {
  // EVP_EncodeBlock also writes a terminating null, hence the extra byte. For 16 bytes it needs 24
  // characters plus 1, and the resize drops the null.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(EVP_EncodeBlock(Bytes(text), Bytes(bytes), int(bytes.size())));
  return text;
}

static std::string FromBase64(std::string_view text) {
  std::string bytes(text.size() / 4 * 3 + 3, '\0');
  int length = text.size() % 4 ? -1 : EVP_DecodeBlock(Bytes(bytes), Bytes(text), int(text.size()));
  // EVP_DecodeBlock counts padding as data: 24 characters ending in "==" give 18, of which 16 are
  // real.
  int padding = text.ends_with("==") ? 2 : text.ends_with('=');
  if (length < padding) throw std::runtime_error("the text isn't Base64");
  bytes.resize(length - padding);
  return bytes;
}

std::string Cryptography::AESEncrypt128(std::string_view plain) { return ToBase64(Run(plain, true)); }
std::string Cryptography::AESDecrypt128(std::string_view encrypt) { return Run(FromBase64(encrypt), false); }

}  // namespace Tavi
