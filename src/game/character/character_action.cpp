/*
 * Runs a character's actions and keeps them in one list. `Action` first cuts short what is
 * pending, then either begins a new action above those that go on beneath, or ends them all
 * together, and finally publishes the type. Actions that the server reports as just begun take the
 * same path after a short delay. The table of registered kinds is shared by all characters.
 */
#include "game/character/character_action.h"

#include <algorithm>
#include <map>

#include "engine/class_wide.h"
#include "engine/scene_object.h"
#include "game/character/character_object_default.h"
#include "game/world/presence.h"

namespace Game {

// `LongAgo` is an elapsed time so large that an ending counts as already over.
static constexpr float ServerDelaySec = 0.1f, LongAgo = 100'000;

// ---------- types ----------

void CharacterAction::Add(Type type, Kind kind) {
  Engine::ClassWide<std::map<Type, Kind>>().insert_or_assign(type, std::move(kind));
}

CharacterAction::Durations CharacterAction::DurationsOf(Type type, std::int64_t id) {
  auto& kinds = Engine::ClassWide<std::map<Type, Kind>>();
  auto found = kinds.find(type);
  return found == kinds.end() ? Durations() : found->second.durations(id);
}

// ---------- beginning and ending ----------

void CharacterAction::OnCreate() { parent = Object().GetInParents<CharacterObjectDefault>(); }

void CharacterAction::OnDestroy() { running.clear(); }

void CharacterAction::Action(Type type, float elapsedTimeSec, Engine::SceneObject* target, std::int64_t id) {
  // An ending that is still pending would otherwise clear the new action out of the list as well.
  ending.CutShort();
  for (auto& action : running) action->disposables.CutShort();
  if (type == Type::None)
    End(elapsedTimeSec);
  else
    Begin(type, elapsedTimeSec, target, id);
  // Set last, so that subscribers already find the new action through `Running`.
  currentAction.Set(type);
}

void CharacterAction::Begin(Type type, float elapsed, Engine::SceneObject* target, std::int64_t id) {
  std::erase_if(running, [type](auto& older) {
    if (!older->GoesOnBeneath()) return true;
    // The same action begins again, so its older instance ends at once instead of running twice.
    if (older->type == type) older->Exit(0, LongAgo);
    return older->type == type;
  });
  auto& kinds = Engine::ClassWide<std::map<Type, Kind>>();
  auto found = kinds.find(type);
  if (found == kinds.end()) return;
  running.push_back(found->second.make(*parent, id));
  running.back()->Execute(found->second.durations(id).Enter, elapsed, target);
}

void CharacterAction::End(float elapsed) {
  float longest = 0;
  for (auto& action : running) {
    float duration = GetExitDurationTimeSec(action->type, action->id);
    action->Exit(duration, elapsed);
    longest = std::max(longest, duration);
  }
  // The endings play side by side and are cleared together: with 0.5 s and 1.2 s, both actions
  // stay for 1.2 s.
  ending.Must(longest, [this] {
    for (auto& action : running) action->disposables.CutShort();
    running.clear();
  });
}

void CharacterAction::AskToEnd(bool blocksInput) {
  if (currentAction.Value() != Type::None)
    asking.Start(PacketHandlerWorld::CharacterActionClient(Type::None, nullptr, 0, blocksInput));
}

void CharacterAction::ActionFromServer(Type type, float elapsedTimeSec, std::int64_t id) {
  auto act = [=, this] { Action(type, elapsedTimeSec, nullptr, id); };
  // An action that is already under way isn't delayed. Pushes that still wait are settled before
  // it, so that none follows it.
  if (elapsedTimeSec > 0) pushes.CutShort();
  pushes.Must(elapsedTimeSec > 0 ? 0 : ServerDelaySec, act);
}

void CharacterAction::ActionWhenClosedSocket() {
  if (currentAction.Value() == Type::Sit || currentAction.Value() == Type::SitBeautyShop)
    Action(Type::None, LongAgo, nullptr, 0);
}

}  // namespace Game
