#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/save_data.h"
#include "game/data/model/item_model.h"

namespace Game {

// The player's favourite items. They are kept on the device, for each account.
class FavoritesRepository {
 public:
  // A limit that the inventory shows beside the count, but nothing enforces.
  static constexpr int FavoritesRegisterMax = 20;

  void Initialize(const std::vector<int>& serials, const std::vector<int>& designIDs);
  // Writes the file if this changes something.
  void ChangeFavorites(const std::shared_ptr<ItemModel>& item, bool value);
  // The number of favourites that aren't used up.
  int count() const;
  const std::vector<std::shared_ptr<ItemModel>>& itemModels() const { return items; }

 private:
  void Add(const std::shared_ptr<ItemModel>& item, const char* duplicateText, int number);

  std::vector<std::shared_ptr<ItemModel>> items;
};

// Unique items are stored by their serial, all others by their design.
class FavoritesSaveData : public Tavi::SaveData<FavoritesSaveData> {
 public:
  FIELDS(SaveData<FavoritesSaveData>, m_serializableData1, m_serializableData2)

 protected:
  std::string FileName() const override;
  void Loaded() override;
  void Saving() override;
  void Saved() override;

 private:
  std::string m_serializableData1, m_serializableData2;
};

}  // namespace Game
