#include "game/housing/rooms/room_world.h"

#include <algorithm>

#include "core/sound_triggers.h"
#include "engine/assets/assets.h"
#include "engine/bodies/physics.h"
#include "engine/layers.h"
#include "engine/template.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"
#include "game/housing/rooms/housing_tile.h"
#include "game/housing/rooms/room_requests.h"
#include "game/screens/ui_manager_extension.h"
#include "rules/design/design_table.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Engine::Vector3;

static constexpr Direction directions[] = {Direction::Forward, Direction::Right, Direction::Back, Direction::Left};

static Vector3 PositionOf(Tavi::Vector2Int cell) { return {2.f * float(cell.x), 0, 2.f * float(cell.y)}; }

// ---------- the room ----------

// Loads both templates before it makes any tile or wall, so that a change never meets a room with only some of them.
Observable<Unit> RoomWorld::Build(TypeDesign::HouseGroupType group, const RoomLayout& layout) {
  model = std::make_unique<HouseModel>(DesignManager::GetHouseSizeDesign(group),
                                       DesignManager::GetHouseExpansionDesign(group), layout.hidden, layout.expanded);
  auto furniture = furnitureObjectStorage.Set(layout.furniture);
  return Engine::Assets::Load<Engine::Template>(tilePrefab)
      .Then([this](const Loaded& loaded) {
        tileTemplate = loaded;
        return Engine::Assets::Load<Engine::Template>(wallPrefab);
      })
      .Then([=, this](const Loaded& loaded) {
        wallTemplate = loaded;
        ShowCells();
        return furniture;
      });
}

void RoomWorld::Change(const RoomLayout& layout) {
  if (!model) return;
  model->SetCells(layout.hidden, layout.expanded);
  ShowCells();
  furnitureObjectStorage.Set(layout.furniture).Subscribe([this] { StepAside(); }).AddTo(this);
}

// A change may arrive while the templates are still being loaded. It is shown afterwards.
void RoomWorld::ShowCells() {
  if (!wallTemplate) return;
  CreateTiles();
  SetWall();
}

void RoomWorld::CreateTiles() {
  for (auto& cell : model->GetCells()) {
    if (!cell->isShown() || tiles.contains(cell.get())) continue;
    Engine::Pose pose{PositionOf(cell->position), {}};
    auto& tile = tileTemplate->Instantiate(&Object(), &pose).GetOrAdd<HousingTile>();
    tile.Init(*cell);
    tiles[cell.get()] = tile;
  }
}

// Hidden cells are included: they keep their walls at the edge of the grid, but lose all others.
void RoomWorld::SetWall() {
  for (auto& cell : model->GetCells()) {
    bool isMiddle = cell->position == Tavi::Vector2Int{0, 0};
    if (isMiddle || (!cell->isOwn() && !cell->isDefaultType)) continue;
    for (auto& wall : cell->walls) ShowWall(wall);
  }
}

void RoomWorld::ShowWall(const WallModel& wall) {
  if (auto known = walls.find(&wall); known != walls.end()) return known->second->SetActive(wall.isShown());
  if (!wall.isShown()) return;
  auto turn = Engine::Quaternion::FromEuler(0, 90.f * float(wall.direction), 0);
  Engine::Pose pose{PositionOf(wall.position) + turn * Vector3::Forward(), turn};
  walls[&wall] = wallTemplate->Instantiate(&Object(), &pose);
}

void RoomWorld::BackToStart() {
  UIManagerExtension::ShowToast("", GetString("ui_house_message_cell_changed"));
  Tavi::SoundTrigger::PlayOf(Object());
  TestMoveStartPosition();
  GetUp();
}

static bool IsSeated(const CharacterObjectDefault& who) {
  return who.Action().CurrentAction().Value() == Packet::CharacterActionType::InteractionFurniture;
}

// The player gets up at the start point, and not where they sat down.
void RoomWorld::GetUp() {
  FurnitureEditingManager::Instance().CachedPosition = start.position;
  auto* who = Game::Player();
  if (who && IsSeated(*who)) who->Action().AskToEnd();
}

// ---------- room for the player ----------

// Furniture only becomes solid again one frame after the player has finished editing.
void RoomWorld::InitPost() {
  WorldObject::InitPost();
  FurnitureEditingManager::Instance()
      .IsEditing()
      .Filter([](bool is) { return !is; })
      .DelayFrames()
      .Subscribe([this] { StepAside(); })
      .AddTo(this);
}

bool RoomWorld::IsFree(const Vector3& place, float around) {
  constexpr float threshold = 0.05f;
  auto& layers = Engine::Layers::Current();
  Engine::QueryFilter solid{.layers = layers.Bit("Default") | layers.Bit("Furniture"), .triggers = false};
  auto body = place + Vector3(0, threshold + around, 0);
  return Engine::Physics::World().OverlapSphere(body, around, solid, 1).empty();
}

void RoomWorld::StepAside() {
  constexpr int places = 4;  // along each side of a cell
  constexpr float apart = 0.5f, elbowRoom = 0.45f;
  auto* who = Game::Player();
  if (!model || !who || IsSeated(*who) || IsFree(who->Object().Position())) return;
  auto from = who->Object().Position(), nearest = from;
  float best = Engine::Unlimited;
  for (auto& cell : model->GetCells())
    for (int i = 0; cell->isShown() && i < places * places; ++i) {
      auto place = PositionOf(cell->position) + Vector3(float(i % places) - 1.5f, 0, float(i / places) - 1.5f) * apart;
      float distance = (place - from).Length();
      if (distance >= best || !IsFree(place, elbowRoom)) continue;
      best = distance;
      nearest = place;
    }
  who->GetMovement()->MoveSimpleByPosition(nearest);
}

// ---------- what the player changes ----------

static void AddNew(const std::vector<FurnitureObject*>& pieces, RoomWorld::Furnitures& list) {
  for (auto* piece : pieces)
    if (!std::ranges::count(list, piece->model())) list.push_back(piece->model());
}

RoomWorld::Furnitures RoomWorld::FurnitureOn(const HouseModel::Cells& cells) const {
  Furnitures found;
  for (auto* cell : cells)
    if (auto tile = tiles.find(cell); tile != tiles.end())
      for (auto* piece : tile->second->GetOverlapedFurniture()) {
        AddNew({piece}, found);
        AddNew(furnitureObjectStorage.OnTopOf(*piece), found);
      }
  return found;
}

// The wall between old and new cells is taken away, and so is the furniture that hangs on it or leans against it.
RoomWorld::Furnitures RoomWorld::FurnitureBeside(const HouseModel::Cells& cells) const {
  HouseModel::Cells neighbours;
  for (auto* cell : cells)
    for (auto direction : directions) {
      auto* neighbour = model->TryGetCell(cell->GetNeighborPosition(direction));
      if (neighbour && neighbour->isShown()) neighbours.push_back(neighbour);
    }
  return FurnitureOn(neighbours);
}

// Updates what the player owns, even if the room is gone by then.
static Observable<bool> Paying(const Observable<bool>& request, const ItemWithCountDesign& price,
                               const RoomWorld::Furnitures& takenBack) {
  return request.Tap([=](bool accepted) {
    if (!accepted) return;
    ModelManager::Instance().Items().ConsumeCount(price);
    ModelManager::Instance().Furniture().UpdateModels({}, takenBack);
  });
}

// Ignores a second tap while the first request is on its way.
Observable<Unit> RoomWorld::Once(const Observable<bool>& request, std::function<void()> then) {
  return Observable<Unit>::Create([=, this](Engine::Observer<Unit> asker) {
    auto answer = [=, this](bool accepted) {
      if (!accepted) return OnRefused();
      then();
      asker.OnNext({});
    };
    asking.Start(
        RoomRequests::Surely(request), answer, [=](std::exception_ptr error) { asker.OnError(error); },
        [=] { asker.OnCompleted(); });
  });
}

// A second tap after the answer finds no picked cells, and buys nothing.
Observable<Unit> RoomWorld::SendCellBuy(TypeDesign::ItemMainType costType) {
  if (!model->HasChangesInExpand()) return Observable<Unit>::Empty();
  auto cells = model->cellsToExpand.Get();
  auto price = model->GetRequiredExpansionPrice(costType, int(cells.size()));
  auto takenBack = FurnitureBeside(cells);
  return Once(Paying(RequestCellBuy(int(costType), cells, takenBack), price, takenBack), [this] {
    model->ClearExpand();
    BackToStart();
  });
}

Observable<Unit> RoomWorld::SendCellSetting() {
  if (!model->HasChangesInManagingTiles()) return Observable<Unit>::Empty();
  auto on = model->cellsToActivate.Get(), off = model->cellsToHide.Get();
  auto takenBack = FurnitureOn(off);
  for (auto& item : FurnitureBeside(on))
    if (!std::ranges::count(takenBack, item)) takenBack.push_back(item);
  return Once(Paying(RequestCellSetting(on, off, takenBack), {}, takenBack), [this] { model->ClearManagingTiles(); });
}

}  // namespace Game
