#pragma once
#include <string>
#include <string_view>

namespace Tavi {

// Encrypts short texts that stay on the device. The same text always gives the same result, since some of the results
// are names of files or preferences. Callable from any thread.
class Cryptography {
 public:
  // Must be called first. Only the first 16 bytes count. Throws if there are fewer.
  static void SetPassPhrase(std::string_view passPhrase);

  // Returns the ciphertext as Base64.
  static std::string AESEncrypt128(std::string_view plain);
  // Throws if the text is damaged. One that was encrypted with another pass phrase nearly always throws, too.
  static std::string AESDecrypt128(std::string_view encrypt);
};

}  // namespace Tavi
