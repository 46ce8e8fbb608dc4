#include "game/startup/save_data_account.h"

#include "core/cryptography.h"
#include "core/runtime_setting.h"
#include "engine/log.h"

namespace Game {

using Tavi::Cryptography;

// Ids without this mark come from older files, and aren't encrypted.
static constexpr std::string_view EncipheredMark = "aes:";

std::string SaveDataAccount::GetGuestId() const try {
  auto* stored = GuestIds.Find(Tavi::RuntimeSetting::Instance().GetServiceUrlIdx());
  if (!stored) return "";
  if (!stored->starts_with(EncipheredMark)) return *stored;
  return Cryptography::AESDecrypt128(stored->substr(EncipheredMark.size()));
} catch (const std::exception&) {
  Engine::Log::Error("The stored guest id can't be read any more");
  return "";
}

void SaveDataAccount::SetGuestId(const std::string& id) {
  auto stored = id.empty() ? "" : std::string(EncipheredMark) + Cryptography::AESEncrypt128(id);
  GuestIds.Set(Tavi::RuntimeSetting::Instance().GetServiceUrlIdx(), stored);
}

}  // namespace Game
