/*
 * Keeps one entry per piece, with its object, the player's unsaved edit and the place where the
 * server has it, if any. Set brings the entries in line with the server's list and loads what is
 * lacking, while Add and SetEdit record what the player does. GetChanges compares each piece's
 * current place with the saved one to find what to send, and Commit then makes the current state
 * the saved one. The lists of pieces are built anew for each call, so entries may be erased while
 * a caller goes through one.
 */
#include "game/housing/furniture/furniture_object_storage.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/scene_object.h"
#include "game/housing/furniture/furniture_object.h"
#include "net/schema/types.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;

// ---------- furniture on the server ----------

Observable<Unit> FurnitureObjectStorage::Set(const std::vector<Packet::FurniturePosInfo>& list) {
  // Renewed before anything else, because loads that are still running check this list when they
  // finish.
  listed.clear();
  for (auto& info : list) listed.emplace(info.FurnitureSerialIndex(), info);
  // Goes only through pieces with a saved place, so those that the player has brought in without
  // saving remain.
  for (auto* piece : GetFurnitureObjects())
    if (!listed.contains(piece->model()->Serial)) Remove(*piece);

  std::vector<Observable<Unit>> creations;
  for (auto& info : list) {
    if (auto* known = EntryOf(info.FurnitureSerialIndex())) {
      // The server's place replaces both the saved and the current one, so an unsaved move of this
      // piece is lost. Its edit mark stays.
      known->saved = FurnitureLocation(info);
      known->piece->locatedModel()->Set(FurnitureLocation(info));
    } else if (auto model = LocatedFurnitureModel::Read(info)) {
      // Read gives null for furniture that the design table lacks, and such a piece is left out.
      creations.push_back(Create(model));
    }
  }
  return Engine::WhenAll(creations).AsUnit();
}

// If a piece can't be loaded, the room opens without it.
Observable<Unit> FurnitureObjectStorage::Create(const std::shared_ptr<LocatedFurnitureModel>& model) {
  return FurnitureObject::Create(model)
      .Map([this](const Engine::Ref<FurnitureObject>& piece) {
        AddListed(*piece);
        return Unit();
      })
      .Catch([](std::exception_ptr error) {
        Tavi::Debugger::LogException(error);
        return Observable<Unit>::Return({});
      });
}

// While the piece was being loaded, the server may have moved it or taken it away.
void FurnitureObjectStorage::AddListed(FurnitureObject& piece) {
  auto serial = piece.model()->Serial;
  auto place = listed.find(serial);
  // Two lists in quick succession may both start loading the same piece. The first to arrive gets
  // the entry, and the later object is destroyed.
  if (place == listed.end() || EntryOf(serial)) return piece.Object().Destroy();
  // Uses the place from the newest list, not the one with which loading began.
  piece.locatedModel()->Set(place->second);
  entries.push_back({piece, Edit::None, place->second});
}

// Also finds a piece that is still being saved, since the push about the room may arrive before the answer.
FurnitureObjectStorage::Entry* FurnitureObjectStorage::EntryOf(std::int64_t serial) {
  for (auto& entry : entries)
    if (entry.piece && entry.piece->model()->Serial == serial) return &entry;
  return nullptr;
}

FurnitureObject* FurnitureObjectStorage::TryGetFurniture(std::int64_t serial) const {
  for (auto* piece : GetFurnitureObjects())
    if (piece->model()->Serial == serial) return piece;
  return nullptr;
}

FurnitureObjectStorage::Pieces FurnitureObjectStorage::GetFurnitureObjects() const {
  Pieces found;
  for (auto& entry : entries)
    if (entry.piece && entry.saved) found.push_back(entry.piece);
  return found;
}

// ---------- what the player is about to change ----------

FurnitureObject* FurnitureObjectStorage::Find(const FurnitureModel& item) const {
  // Compares addresses, not serial numbers, so a copy of the same item isn't found, and pieces
  // from the shop can be told apart before they are owned.
  for (auto& entry : entries)
    if (entry.piece && entry.piece->model().get() == &item) return entry.piece;
  return nullptr;
}

const FurnitureObjectStorage::Entry* FurnitureObjectStorage::EntryOf(const FurnitureObject& piece) const {
  auto found = std::ranges::find_if(entries, [&](auto& entry) { return entry.piece == &piece; });
  return found == entries.end() ? nullptr : &*found;
}
FurnitureObjectStorage::Entry* FurnitureObjectStorage::EntryOf(const FurnitureObject& piece) {
  // The cast is allowed because this overload is only called on a storage that isn't const.
  return const_cast<Entry*>(std::as_const(*this).EntryOf(piece));
}

FurnitureObjectStorage::Pieces FurnitureObjectStorage::OnTopOf(const FurnitureObject& piece) const {
  Pieces found;
  // A removed piece keeps its last location, so without the check it would still count as standing
  // here.
  for (auto& entry : entries)
    if (entry.piece && entry.edit != Edit::Removed && piece.IsCarrying(*entry.piece)) found.push_back(entry.piece);
  return found;
}

int FurnitureObjectStorage::GetCount() const {
  return int(std::ranges::count_if(entries, [](auto& entry) { return entry.piece && entry.edit != Edit::Removed; }));
}

FurnitureObjectStorage::Pieces FurnitureObjectStorage::With(Edit edit) const {
  Pieces found;
  for (auto& entry : entries)
    if (entry.piece && entry.edit == edit) found.push_back(entry.piece);
  return found;
}

void FurnitureObjectStorage::Add(FurnitureObject& piece, Edit edit) {
  // The saved place stays empty until Commit or a list from the server fills it, and until then
  // IsPlaced is false.
  entries.push_back({piece, edit, {}});
  if (edit == Edit::ToBuy) changedFurnitureBasket.OnNext();
}

void FurnitureObjectStorage::SetEdit(const FurnitureObject& piece, Edit edit) {
  auto* entry = EntryOf(piece);
  if (!entry) return;
  auto before = std::exchange(entry->edit, edit);
  // Announces only that a piece has left the basket; pieces enter it through Add.
  if (before == Edit::ToBuy) changedFurnitureBasket.OnNext();
}

FurnitureObjectStorage::Edit FurnitureObjectStorage::EditOf(const FurnitureObject& piece) const {
  auto* entry = EntryOf(piece);
  return entry ? entry->edit : Edit::None;
}

bool FurnitureObjectStorage::IsPlaced(const FurnitureObject& piece) const {
  auto* entry = EntryOf(piece);
  return entry && entry->saved;
}

// A piece without a saved place never counts as moved, since it is new to the server.
bool FurnitureObjectStorage::Entry::IsMoved() const { return saved && *saved != piece->locatedModel()->Location(); }

bool FurnitureObjectStorage::IsMoved(const FurnitureObject& piece) const {
  auto* entry = EntryOf(piece);
  return entry && entry->IsMoved();
}

void FurnitureObjectStorage::Remove(FurnitureObject& piece) {
  // Has to be read before the entry is erased. The basket is announced last, so that listeners
  // already find it without the piece.
  bool wasToBuy = EditOf(piece) == Edit::ToBuy;
  std::erase_if(entries, [&](auto& entry) { return entry.piece == &piece; });
  piece.Object().Destroy();
  if (wasToBuy) changedFurnitureBasket.OnNext();
}

// ---------- saving and buying ----------

FurnitureObjectStorage::Changes FurnitureObjectStorage::GetChanges() const {
  Changes changes;
  for (auto* piece : With(Edit::Removed)) changes.removed.push_back(piece->model());
  // A table moved from x 4 to x 6 is listed as removed, and as placed with x 6. A new piece is
  // only placed, and one that is back at its saved place appears in neither list. Pieces still to
  // be bought are left out.
  for (auto* piece : With(Edit::Preview)) {
    if (IsMoved(*piece)) changes.removed.push_back(piece->model());
    if (IsMoved(*piece) || !IsPlaced(*piece)) changes.placed.push_back(piece->locatedModel());
  }
  return changes;
}

void FurnitureObjectStorage::Commit() {
  // Until now, removed pieces were only hidden; here their objects go for good.
  for (auto* piece : With(Edit::Removed)) Remove(*piece);
  // The current place becomes the saved one, so the piece no longer counts as moved and the next
  // GetChanges is empty.
  for (auto* piece : With(Edit::Preview)) *EntryOf(*piece) = {*piece, Edit::None, piece->locatedModel()->Location()};
}

std::vector<ItemWithCountDesign> FurnitureObjectStorage::CalcTotalFurniturePrice() const {
  std::vector<ItemWithCountDesign> prices;
  // Adds one price per piece, so two equal chairs are paid for twice. A piece without a shop entry
  // adds nothing.
  for (auto* piece : GetFurnitureBuyList())
    if (auto goods = DesignManager::GetFurnitureShopDesign(piece->model()->furnitureDesign))
      prices.push_back(goods->Price);
  return ItemWithCountDesign::CombineItemCounts(prices);
}

}  // namespace Game
