/*
 * Runs a furnishing session and keeps three things in step: the room's storage of pieces with
 * their unsaved edits, the list of items left in the inventory, and the drag object with the
 * selected piece. A new piece is loaded by Bring, entered in the storage with an Edit mark and
 * then handed to the drag object. Selecting, placing and removing change these marks, and Save
 * sends the resulting differences to the server. Bought pieces become Preview pieces, which still
 * have to be saved. BeginEditing comes first, since it fills the inventory list that the other
 * steps use.
 */
#include "game/housing/furniture/furniture_editing_manager.h"

#include <algorithm>

#include "core/constant.h"
#include "core/debugger.h"
#include "engine/bodies/physics.h"
#include "game/data/model/model_manager.h"
#include "game/housing/furniture/furniture_drag_object.h"
#include "game/housing/furniture/furniture_object.h"
#include "game/housing/rooms/room_requests.h"
#include "game/housing/rooms/room_world.h"
#include "game/housing/screens/ui_house_furniture_buy_confirm.h"
#include "game/world/world_manager.h"
#include "net/connection_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Engine::Vector3;
using Edit = FurnitureObjectStorage::Edit;
using Layer = Tavi::Constant::Layer;
using Tavi::UIManager;

static RoomWorld* Room() { return WorldManager::Instance().CurrentWorld<RoomWorld>(); }

// Combines the newest value of both modes, so ending one while the other is still on gives true.
Observable<bool> FurnitureEditingManager::IsEditing() const {
  return Engine::CombineLatest([](bool furniture, bool cells) { return furniture || cells; },
                               IsFurnitureEditingMode.AsObservable(), IsCellEditingMode.AsObservable());
}

FurnitureObjectStorage* FurnitureEditingManager::furnitureObjectStorage() const {
  auto* room = Room();
  return room ? &room->furnitureObjectStorage : nullptr;
}

// Gives 0 both outside a room and in a room that has no house model.
int FurnitureEditingManager::FurnitureLimit() const {
  auto* room = Room();
  return room && room->houseModel() ? room->houseModel()->GetFurnitureLimit() : 0;
}

// Adds the drag component to the manager's own object on first use and keeps it for later calls.
FurnitureDragObject& FurnitureEditingManager::DragObject() {
  if (!drag) drag = Object().GetOrAdd<FurnitureDragObject>();
  return *drag;
}

// A saved room may have furniture behind a wall, where nobody can tap it. It goes back into the inventory.
void FurnitureEditingManager::BeginEditing() {
  // This is a working copy of the list. Unsaved changes add to it and erase from it, and the next
  // session starts again from the model.
  TemporaryFurnitureStorage = ModelManager::Instance().Furniture().Get();
  // These pieces have a saved place, so Remove only hides and marks them, and the pointers stay
  // valid during the loop. One that was already removed along with the piece beneath it is skipped
  // by Remove.
  if (auto* storage = furnitureObjectStorage())
    for (auto* piece : storage->GetFurnitureObjects())
      if (piece->IsOutside()) Remove(*piece->model());
  ChangedFurnitureStorage.OnNext();
  IsFurnitureEditingMode.Set(true);
}

// Stops a pending load first, so that no piece turns up once the mode is off.
void FurnitureEditingManager::EndEditing() {
  GiveBackLoading();
  IsFurnitureEditingMode.Set(false);
}

// ---------- where a piece appears ----------

static std::optional<Engine::PhysicsHit> WallAhead(const Vector3& from, const Vector3& direction, float length) {
  // The mask has one bit per layer, so only walls stop the ray, and furniture in between is
  // ignored.
  return Engine::Physics::World().Raycast({from, direction}, length, {.layers = 1u << Layer::BuildingWall()});
}

// In front of the player, or at their feet if there is a wall in the way.
static FurnitureLocation OnTheFloor(const FurnitureDesign& design, const Vector3& feet, const Vector3& ahead) {
  // Takes the size along the axis that the player faces more. Sizes count half metres, so 0.25
  // times the size is half the depth in metres: a size of 4 gives 1 + 0.5 = 1.5 m, which leaves
  // half a metre between the player and the piece.
  int size = std::fabs(ahead.z) < std::fabs(ahead.x) ? design.Size.x : design.Size.z;
  float distance = 0.25f * float(size) + 0.5f;
  auto point = WallAhead(feet, ahead, distance) ? feet : feet + ahead * distance;
  return {TilePosition::Nearest(point), 0, 0};
}

static FurnitureLocation OnTheWall(const Vector3& feet, const Vector3& ahead) {
  // Starts a metre above the feet and takes the first wall ahead, however far away. The wall's
  // normal becomes the index stored in the location; without a wall, the default location is used.
  auto hit = WallAhead(feet + Vector3::Up(), ahead, Engine::Unlimited);
  if (!hit) return {};
  return {TilePosition::Nearest(hit->point), 0, LocatedFurnitureModel::GetNormalToWallDirection(hit->normal)};
}

static FurnitureLocation StartOf(const FurnitureDesign& design) {
  auto* player = WorldManager::Instance().CurrentWorld()->GetPlayer();
  if (!player) return {};
  auto feet = player->Object().Position(), ahead = player->Object().Forward();
  return design.InstallType == TypeDesign::FurnitureInstallType::Floor ? OnTheFloor(design, feet, ahead)
                                                                       : OnTheWall(feet, ahead);
}

// ---------- adding and removing pieces ----------

// Puts down the selected piece. False if it can't stay where it is.
bool FurnitureEditingManager::MakeRoomForNext() {
  // A piece still loading is given up for the next one, so at most one is on its way.
  if (!furnitureObjectStorage() || DragObject().IsColliding()) return false;
  GiveBackLoading();
  if (DragObject().Held()) PlaceFurniture();
  return true;
}

void FurnitureEditingManager::CreateFromInventory(Furniture item) {
  if (!MakeRoomForNext()) return;
  std::erase(TemporaryFurnitureStorage, item);
  ChangedFurnitureStorage.OnNext();
  // An item removed without saving still has its hidden object in the room. That object is shown
  // again instead of loading another, which would give one item two entries.
  auto* removed = furnitureObjectStorage()->Find(*item);
  if (!removed) return Bring(item, Edit::Preview);
  removed->Object().SetActive(true);
  removed->locatedModel()->Set(StartOf(removed->Design()));
  // The entry keeps its saved place, so this piece now counts as moved, or as unchanged if it ends
  // up where it was.
  furnitureObjectStorage()->SetEdit(*removed, Edit::Preview);
  DragObject().Set(*removed);
}

void FurnitureEditingManager::CreateFromShop(const DesignPtr<FurnitureShopDesign>& goods) {
  if (MakeRoomForNext()) Bring(FurnitureModel::CreateModelForShop(goods->furnitureDesign()), Edit::ToBuy);
}

// The place is chosen before loading, so the piece appears where the player was facing when they
// asked for it. The item is noted before Follow, so that a load that fails or is stopped can give
// it back.
void FurnitureEditingManager::Bring(const Furniture& item, Edit edit) {
  auto location = StartOf(*item->furnitureDesign);
  loadingItem = item;
  loading.Follow(
      FurnitureObject::Create(std::make_shared<LocatedFurnitureModel>(item, location)),
      [=, this](const Engine::Ref<FurnitureObject>& piece) {
        // Cleared first, or a later GiveBackLoading would list an item that already stands in the
        // room.
        loadingItem = nullptr;
        furnitureObjectStorage()->Add(*piece, edit);
        DragObject().Set(*piece);
      },
      [this](std::exception_ptr error) {
        Tavi::Debugger::LogException(error);
        // A failed load ends like a stopped one: an item that the player owns returns to the list,
        // and one from the shop is dropped.
        GiveBackLoading();
      });
}

// Stops loading a piece. If it came from the inventory, it goes back there.
void FurnitureEditingManager::GiveBackLoading() {
  loading.Dispose();
  // Emptying the field makes a repeated call do nothing, so the item can't be listed twice.
  auto item = std::exchange(loadingItem, nullptr);
  if (!item || !item->Serial) return;
  TemporaryFurnitureStorage.push_back(item);
  ChangedFurnitureStorage.OnNext();
}

void FurnitureEditingManager::Select(FurnitureObject& piece) {
  auto& storage = *furnitureObjectStorage();
  auto moving = storage.OnTopOf(piece);
  // The drag object gets only the pieces on top; the piece itself joins the list afterwards, for
  // marking.
  DragObject().Set(piece, moving);
  moving.push_back(&piece);
  // Only unmarked pieces become Preview. One from the shop keeps ToBuy and so stays in the basket.
  for (auto* each : moving)
    if (storage.EditOf(*each) == Edit::None) storage.SetEdit(*each, Edit::Preview);
}

void FurnitureEditingManager::PlaceFurniture() {
  auto* piece = DragObject().Held();
  auto& storage = *furnitureObjectStorage();
  // A piece that was picked up and put back where the server has it loses its mark. Carried pieces
  // keep Preview, but GetChanges leaves them out unless they have moved.
  if (piece && storage.EditOf(*piece) == Edit::Preview && storage.IsPlaced(*piece) && !storage.IsMoved(*piece))
    storage.SetEdit(*piece, Edit::None);
  DragObject().Unselect();
}

// Removes what stands on the piece, too.
void FurnitureEditingManager::Remove(const FurnitureModel& item) {
  auto& storage = *furnitureObjectStorage();
  auto* piece = storage.Find(item);
  // The drag object lets go, whichever piece it holds, before any piece is hidden or destroyed.
  DragObject().Unselect();
  // Without the check for Removed, a second call would list the item twice.
  if (!piece || storage.EditOf(*piece) == Edit::Removed) return;
  for (auto* other : storage.OnTopOf(*piece)) Remove(*other->model());
  // A piece from the shop doesn't belong to the player yet, so it doesn't go into the inventory.
  if (storage.EditOf(*piece) != Edit::ToBuy) {
    TemporaryFurnitureStorage.push_back(piece->model());
    ChangedFurnitureStorage.OnNext();
  }
  // A piece that the server doesn't have is destroyed at once. One that it has is only hidden,
  // since the save must still report it and the player may bring it back. `item` may belong to the
  // destroyed piece, so don't read it after this.
  if (!storage.IsPlaced(*piece)) return storage.Remove(*piece);
  storage.SetEdit(*piece, Edit::Removed);
  piece->Object().SetActive(false);
}

// ---------- buying ----------

Observable<Unit> FurnitureEditingManager::SendFurnitureBuy() {
  std::vector<DesignPtr<FurnitureShopDesign>> goods;
  for (auto* piece : furnitureObjectStorage()->GetFurnitureBuyList())
    goods.push_back(DesignManager::GetFurnitureShopDesign(piece->model()->furnitureDesign));
  // The answer may arrive when the manager is gone or the player has left the room, hence both
  // checks. Tap runs before the result is passed on, so subscribers find the pieces already turned
  // into owned ones.
  return RoomRequests::Surely(Room()->SendFurnitureBuy(goods).Tap([self = Engine::Ref(*this)](const auto& bought) {
           if (self && self->furnitureObjectStorage()) self->TakeBought(bought);
         }))
      .AsUnit();
}

// Turns each piece from the shop into one of the same kind that the player owns. Those that were removed without saving
// can't be used, since they still have an object in the room.
void FurnitureEditingManager::TakeBought(const Furnitures& bought) {
  auto& own = TemporaryFurnitureStorage;
  // Older items come before the bought ones, so they are used first: with one chair in the
  // inventory and one just bought, the piece in the room takes the older chair, and the new one
  // stays in the list.
  own.insert(own.end(), bought.begin(), bought.end());
  for (auto* piece : furnitureObjectStorage()->GetFurnitureBuyList()) {
    auto item = std::ranges::find_if(own, [&](auto& each) {
      return each->furnitureDesign == piece->model()->furnitureDesign && !furnitureObjectStorage()->Find(*each);
    });
    if (item == own.end()) continue;
    piece->Set(*item);
    own.erase(item);
    // The piece has no saved place yet, so as Preview it is sent as newly placed with the next
    // save.
    furnitureObjectStorage()->SetEdit(*piece, Edit::Preview);
  }
  // Pieces for which no item was found are still marked ToBuy and leave the room here.
  RemoveBasket();
  ChangedFurnitureStorage.OnNext();
}

void FurnitureEditingManager::RemoveBasket() {
  for (auto* piece : furnitureObjectStorage()->GetFurnitureBuyList()) Remove(*piece->model());
}

// ---------- leaving ----------

void FurnitureEditingManager::EndFurnitureEditing() {
  if (!furnitureObjectStorage()) return;
  GiveBackLoading();
  furnitureObjectStorage()->IsFurnitureBuyBasketEmpty() ? AskToSave(true) : AskToBuy();
}

void FurnitureEditingManager::AskToBuy() {
  auto question = UIManager::Instance().ShowPopupYesOrNo("", GetString("ui_house_cart_not_buy_warning_message"),
                                                         GetString("ui_buy_save_button"));
  asking.Follow(question, [this](bool yes) {
    if (yes) return asking.Follow(UIHouseFurnitureBuyConfirm::Show(), [this] { AskToSave(true); });
    RemoveBasket();
    AskToSave(false);
  });
}

// With nothing to save, `leaves` decides between closing the screens and doing nothing. If the
// player answers no, the changes and the editor stay as they are.
void FurnitureEditingManager::AskToSave(bool leaves) {
  PlaceFurniture();
  auto changes = furnitureObjectStorage()->GetChanges();
  if (changes.IsEmpty()) return leaves ? UIManager::Instance().BackAll() : void();
  asking.Follow(UIManager::Instance().ShowPopupYesOrNo("", GetString("ui_furniture_save_message")),
                [=, this](bool yes) {
                  if (yes) Save(changes, leaves);
                });
}

void FurnitureEditingManager::Save(const FurnitureObjectStorage::Changes& changes, bool leaves) {
  // Commit runs only after the server has accepted, and before the screens close, so saved places
  // don't run ahead of the server.
  auto answer = [=, this](bool accepted) {
    if (accepted) furnitureObjectStorage()->Commit();
    if (leaves) UIManager::Instance().BackAll();
  };
  // Without a connection, the player can try again. No answer from a server that is there means no.
  asking.Follow(Room()->SendInteriorSetting(changes), answer, [answer](std::exception_ptr) {
    if (Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World)) answer(false);
  });
}

}  // namespace Game
