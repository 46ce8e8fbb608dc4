/*
 * Keeps the guest ids encrypted, one for each service url index. SetGuestId puts a mark before the
 * cipher text, by which Decipher tells encrypted entries from plain ones. Check deciphers every
 * entry, so a single damaged id makes it throw.
 */
#include "game/startup/save_data_account.h"

#include <stdexcept>

#include "core/cryptography.h"
#include "core/runtime_setting.h"
#include "engine/utf8.h"

namespace Game {

using Tavi::Cryptography;

// Ids without this mark come from older files, and aren't encrypted.
static constexpr std::string_view EncipheredMark = "aes:";

// Throws if the id is damaged.
static std::string Decipher(const std::string& stored) {
  if (!stored.starts_with(EncipheredMark)) return stored;
  auto id = Cryptography::AESDecrypt128(stored.substr(EncipheredMark.size()));
  if (!Engine::IsUtf8(id)) throw std::runtime_error("the guest's id isn't a text");
  return id;
}

std::string SaveDataAccount::GetGuestId() const {
  auto* stored = GuestIds.Find(Tavi::RuntimeSetting::Instance().GetServiceUrlIdx());
  return stored ? Decipher(*stored) : "";
}

void SaveDataAccount::Check() const {
  for (auto& entry : GuestIds.Entries()) Decipher(entry.value);
}

void SaveDataAccount::SetGuestId(const std::string& id) {
  // An empty id is stored without the mark, so GetGuestId gives back an empty text.
  auto stored = id.empty() ? "" : std::string(EncipheredMark) + Cryptography::AESEncrypt128(id);
  GuestIds.Set(Tavi::RuntimeSetting::Instance().GetServiceUrlIdx(), stored);
}

}  // namespace Game
