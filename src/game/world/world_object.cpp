/*
 * Runs the common part of a world: its music, the place where the player begins, the characters in
 * it and the repeated actions. `InitPre` loads the templates, makes this the current world,
 * chooses the start and reports it to the server; the player can be created only after that. Other
 * players come from packets through `SpawnCharacter` and are kept by user index in `characters`,
 * while the player is held apart in `player`. Both kinds are built by `CreateCharacter`.
 */
#include "game/world/world_object.h"

#include <limits>

#include "core/constant.h"
#include "core/debugger.h"
#include "core/sound_manager.h"
#include "engine/assets/assets.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "game/character/character_controller_network.h"
#include "game/character/character_object_default.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/quest/navigation_manager.h"
#include "game/startup/account_manager.h"
#include "game/world/presence.h"
#include "game/world/world_manager.h"
#include "net/packet_extension.h"
#include "net/schema/character.h"

namespace Game {

using Engine::Observable;
using Engine::Quaternion;
using Engine::Unit;
using Tavi::Constant;

void WorldObject::OnCreate() {
  constexpr float blendSec = 2;
  // A world without music fades out what the last one was playing.
  if (bgm.empty()) return Tavi::SoundManager::Instance().StopBGM(blendSec);
  std::vector<Tavi::Track> tracks;
  for (auto& key : bgm) tracks.push_back(std::make_shared<Tavi::AssetReference<Engine::AudioClip>>(key));
  Tavi::SoundManager::Instance().PlayBGMs(tracks, blendSec);
}

// ---------- where the player begins ----------

Observable<Unit> WorldObject::InitPre() {
  using Loaded = std::shared_ptr<const Engine::Template>;
  return Engine::Assets::Load<Engine::Template>(characterPrefab)
      .Then([this](const Loaded& loaded) {
        characterTemplate = loaded;
        // Names are optional: without a prefab the template stays null, and `CreateCharacter`
        // leaves the name out.
        return userNameObjectPrefab.empty() ? Observable<Loaded>::Return({})
                                            : Engine::Assets::Load<Engine::Template>(userNameObjectPrefab);
      })
      .Map([this](const Loaded& loaded) {
        userNameTemplate = loaded;
        // From here on the manager gives out this world, with its templates already in place.
        WorldManager::Instance().Set(*this);
        // Must precede the message to the server, which sends the chosen `start`.
        ChooseStart();
        PacketHandlerWorld::UserInitPositionClientNotify(start.position, start.rotation);
        return Unit();
      });
}

void WorldObject::InitPost() { NavigationManager::Instance().Refresh(); }

void WorldObject::ChooseStart() {
  auto& manager = WorldManager::Instance();
  // The last place wins over the start point, but only in worlds that keep it. Only the angle
  // around the vertical axis was stored, so the character stands upright again. If there is
  // neither a place nor a start point, `start` keeps the value it had.
  if (auto last = manager.GetLastPlayerPoint(manager.CurrentWorldType()); last && KeepsPlace())
    start = {last->position, Quaternion::FromEuler({0, last->angle, 0})};
  else if (auto* point = PlayerStartPoint())
    start = {point->Position(), point->Rotation()};
}

Engine::SceneObject* WorldObject::PlayerStartPoint() const {
  auto points = Engine::Scenes::Current().FindAllByTag(Constant::Tag::PlayerStartPoint);
  if (points.empty()) return nullptr;
  // Spreads players over the points by their index: with three points, user 7 gets the one at
  // position 1. The check for an empty list above also prevents a division by zero.
  return points[std::size_t(ModelManager::Instance().GetUserModel().UserIdx) % points.size()];
}

// ---------- characters ----------

CharacterObjectBase& WorldObject::CreateCharacter(const StartPose& pose, const std::string& name, const char* tag,
                                                  std::shared_ptr<UserModel> model, int previewType) {
  Engine::Pose place{pose.position, pose.rotation};
  auto& object = characterTemplate->Instantiate(&Object(), &place);
  // If a step fails, the half-made object is destroyed before the error goes on, so that no
  // character without a model stays in the scene.
  try {
    object.SetTag(tag);
    object.SetName(name);
    auto* character = object.Get<CharacterObjectBase>();
    if (!character) throw std::runtime_error("the template of characters has no character");
    character->Init(std::move(model), CharacterObjectBase::AnimatorType::Default, previewType);
    auto* person = dynamic_cast<CharacterObjectDefault*>(character);
    // The name hangs from the ground pivot, so characters of other classes, or without a pivot,
    // get none.
    if (person && person->GroundPivot() && userNameTemplate) userNameTemplate->Instantiate(person->GroundPivot());
    return *character;
  } catch (...) {
    object.Destroy();
    throw;
  }
}

CharacterObjectBase& WorldObject::CreatePlayer(int previewType) {
  auto& store = ModelManager::Instance();
  // The model belongs to the store and is shared with the character. What was tried on or used
  // earlier is therefore cleared before `CreateCharacter` passes the model to `Init`.
  auto user = store.ShareUserModel();
  user->AppearanceEquipPreviewModel->Clear();
  user->CostumeEquipPreviewModel->Clear();
  store.Vehicles().ClearUsed();
  player = CreateCharacter(start, "Player", Constant::Tag::Player, user, previewType);
  return *player;
}

// Returns null instead of throwing, since one bad packet shouldn't stop the handling of others.
// Callers have to expect null.
CharacterObjectBase* WorldObject::SpawnCharacter(const Packet::MoveInServerNotify& packet) try {
  // Newcomers are alone while they create their characters, even if the server announces others.
  if (!characterTemplate) return nullptr;
  int user = packet.UserIndex();
  // A user who is announced twice replaces their earlier character, so there is never a second one
  // for the same index.
  DespawnCharacter(user);
  StartPose pose;
  using namespace Tavi::PacketExtension;
  // A position that is missing or not finite is ignored, and the default of `StartPose` is used.
  // The rotation is checked separately, so one can be used without the other.
  if (packet.Position() && IsFinite(*packet.Position())) pose.position = ToVector3(*packet.Position());
  if (packet.Rotation() && IsFinite(*packet.Rotation())) pose.rotation = ToQuaternion(*packet.Rotation());
  auto& character = CreateCharacter(pose, Engine::Format("Character #{0}", user), Constant::Tag::Character,
                                    std::make_shared<UserModel>(packet), CharacterObjectBase::None);
  // The character already stands at this position; the call also passes on the state and animation
  // speed from the packet.
  character.GetMovement()->MoveSimpleByPosition(0, pose.position, packet.State(), packet.AnimSpeedRate());
  BindCharacterController(character);
  characters[user] = character;
  return &character;
} catch (const std::exception& error) {
  Tavi::Debugger::LogException(error);
  return nullptr;
}

void WorldObject::BindCharacterController(CharacterObjectBase& character) {
  CharacterControllerBase::Bind<CharacterControllerNetwork>(*character.GetMovement());
}

void WorldObject::DespawnCharacter(int userIdx) {
  if (auto* character = GetCharacter(userIdx)) character->Object().Destroy();
  // Erases even if the character is already gone, so that no empty entry is left behind.
  characters.erase(userIdx);
}

CharacterObjectBase* WorldObject::GetCharacter(int userIdx) const {
  auto found = characters.find(userIdx);
  return found == characters.end() ? nullptr : found->second;
}

CharacterObjectBase* WorldObject::GetCharacterIncludePlayer(int userIdx) const {
  // The player isn't in `characters`, so their own index has to be told apart here. The result is
  // null until the player has been created.
  return userIdx == AccountManager::Instance().UserIdx ? GetPlayer() : GetCharacter(userIdx);
}

std::vector<CharacterObjectBase*> WorldObject::GetCharacters() const {
  std::vector<CharacterObjectBase*> all;
  for (auto& [user, character] : characters)
    if (character) all.push_back(character);
  return all;
}

std::vector<CharacterObjectBase*> WorldObject::GetCharactersIncludePlayer() const {
  auto all = GetCharacters();
  // The player comes first, if there is one.
  if (player) all.insert(all.begin(), player);
  return all;
}

void WorldObject::TestMoveStartPosition() {
  if (!player) return;
  player->GetMovement()->MoveSimpleByPosition(start.position);
  player->GetMovement()->SetRotation(start.rotation);
}

// ---------- schedules and waypoints ----------

void WorldObject::RegisterSchedule(float durationSec, const void* owner, std::function<void()> action) {
  // The earlier action stays in force; an owner who wants another one has to unregister first.
  if (schedule.contains(owner)) return Engine::Log::Error("Duplicate Key Error!");
  // The timer runs on while schedules are disabled, and the calls that fall due are skipped, not
  // made up for. With an interval of 10 seconds and a pause from 15 to 35, those at 20 and 30 are
  // lost and the next comes at 40.
  schedule[owner] = Engine::Every(durationSec).Subscribe([this, action = std::move(action)] {
    if (IsEnabledSchedule) action();
  });
}

// Several waypoints can share an id, so the one nearest to the player is chosen. With distances of
// 8, 3 and 3, the first at 3 wins, because an equal distance doesn't replace it. The result is
// null without a player or a match.
NavigationWaypointObject* WorldObject::GetNavigationWaypoint(int id) const {
  if (!player) return nullptr;
  NavigationWaypointObject* nearest = nullptr;
  float best = std::numeric_limits<float>::max();
  for (auto* waypoint : Engine::Scenes::Current().FindAll<NavigationWaypointObject>()) {
    float distance = (waypoint->Object().Position() - player->Object().Position()).Length();
    if (waypoint->id != id || distance >= best) continue;
    best = distance;
    nearest = waypoint;
  }
  return nearest;
}

}  // namespace Game
