/*
 * Keeps a list of favourite items in step with the flag on each item, and stores it as two
 * encrypted texts of numbers. `Loaded` deciphers them and has `Initialize` look the items up, so
 * the user and the inventory must be in `ModelManager` before loading. `Saving` goes the other
 * way, from the list to the texts. The texts only carry data to and from the file and are cleared
 * after each use.
 */
#include "game/data/model/favorites_repository.h"

#include <algorithm>
#include <filesystem>

#include "core/cryptography.h"
#include "core/parse_number.h"
#include "engine/log.h"
#include "engine/text_format.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"

namespace Game {

using Engine::Format;
using Engine::Log;
using Tavi::Cryptography;

// ---------- the list ----------

void FavoritesRepository::Add(const std::shared_ptr<ItemModel>& item, const char* duplicateText, int number) {
  // The same item can turn up by serial and by design, or twice in one list. It is kept once.
  if (std::ranges::count(items, item)) return Log::Warning(Format(duplicateText, number));
  items.push_back(item);
  item->SetFavorite(true);
}

void FavoritesRepository::Initialize(const std::vector<int>& serials, const std::vector<int>& designIDs) {
  items.clear();
  auto& store = ModelManager::Instance();
  for (int serial : serials) {
    if (auto item = store.GetInventoryItemBySerial(serial))
      Add(item, "Duplicated serial =  {0}", serial);
    else
      Log::Warning(Format("item Losted serial =  {0}", serial));
  }
  for (int id : designIDs) {
    Log::Info(Format("designID =  {0}", id));
    // A design can match several inventory items, and all of them become favourites.
    for (auto& item : store.GetInventoryItemByDesignID(id)) Add(item, "Duplicated designID =  {0}", id);
  }
}

void FavoritesRepository::ChangeFavorites(const std::shared_ptr<ItemModel>& item, bool value) {
  auto warn = [&](const char* text) { Log::Warning(Format(text, item->Serial, item->Design->Id)); };
  if (item->IsFavorite() == value) return warn("ChangeFavorites calling is not nessesory! same value. {0}, {1}");
  item->SetFavorite(value);
  if (value) {
    // The file is written from the list. If the list already agrees with the new flag, there is
    // nothing new to store, so both this warning and the one below return before saving.
    if (std::ranges::count(items, item)) return warn("favorites state is aleady exist. will be fixed. {0}, {1}");
    items.push_back(item);
  } else if (!std::erase(items, item)) {
    return warn("favorites state is not exist. will be fixed. {0}, {1}");
  }
  FavoritesSaveData::SaveIfPossible();
}

int FavoritesRepository::count() const {
  // Items that are used up stay in the list, and so in the file, but aren't counted.
  return int(std::ranges::count_if(items, [](auto& item) { return item->Count > 0; }));
}

// ---------- the file ----------

static std::vector<int> Decipher(const std::string& text) try {
  std::vector<int> numbers;
  if (text.empty()) return numbers;
  // The added separator closes the last number: "12/34" becomes "12/34/" and gives 12 and 34,
  // where 34 would otherwise be lost. Pieces that can't be parsed are skipped.
  auto plain = Cryptography::AESDecrypt128(text) + "/";
  for (std::size_t start = 0, end; (end = plain.find('/', start)) != plain.npos; start = end + 1)
    if (auto number = Tavi::ParseInt(std::string_view(plain).substr(start, end - start))) numbers.push_back(*number);
  return numbers;
} catch (const std::exception&) {
  // An exception while deciphering costs only this one list, and loading goes on with an empty
  // one.
  Log::Warning("The stored favourites can't be read any more");
  return {};
}

std::string FavoritesSaveData::FileName() const {
  return "23e3c93c9f1462ba26d6d3a0ed5c84e93" +
         Cryptography::AESEncrypt128(std::to_string(ModelManager::Instance().GetUserModel().UserIdx));
}

void FavoritesSaveData::Loaded() {
  ModelManager::Instance().Favorites.Initialize(Decipher(m_serializableData1), Decipher(m_serializableData2));
  Saved();
}

void FavoritesSaveData::Saving() {
  std::string serials, designs;
  for (auto& item : ModelManager::Instance().Favorites.itemModels()) {
    if (item->Serial >= 1)
      serials += std::to_string(item->Serial) + "/";
    else
      designs += std::to_string(item->Design->Id) + "/";
  }
  if (!serials.empty()) m_serializableData1 = Cryptography::AESEncrypt128(serials);
  m_serializableData2 = Cryptography::AESEncrypt128(designs);
}

void FavoritesSaveData::Saved() {
  // `Saving` leaves the first text alone when no favourite has a serial, so old serials must not
  // remain here or they would be written again.
  m_serializableData1.clear();
  m_serializableData2.clear();
}

}  // namespace Game
