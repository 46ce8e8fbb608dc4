#pragma once
#include <string>
#include <string_view>

namespace Tavi {

// Enciphers short texts that stay on the device. The same text always gives the same result, since some name a file or
// preference. Callable from any thread.
class Cryptography {
 public:
  // From the settings, at the start. Its first 16 bytes count; throws when there are fewer.
  static void SetPassPhrase(std::string_view passPhrase);

  // The Base64 text of the ciphertext.
  static std::string AESEncrypt128(std::string_view plain);
  // Throws on anything that wasn't enciphered with the same pass phrase.
  static std::string AESDecrypt128(std::string_view encrypt);
};

}  // namespace Tavi
