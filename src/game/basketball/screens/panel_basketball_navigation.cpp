/*
 * Hands markers to the other players of a match and moves them along the panel's edge in each late
 * update. Init has to run first: it copies the two template markers, gives them out by team and
 * stores pairs of marker and target; until then the late update returns at once. FollowTarget
 * decides for one pair whether the marker shows and where, with GetIntersectionPoint for the
 * place. The marker elements themselves only choose their image, by asking the ball who owns it.
 */
#include "game/basketball/screens/panel_basketball_navigation.h"

#include <algorithm>
#include <cmath>

#include "engine/camera.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/qa/qa_manager.h"

namespace Game {

using Engine::SceneObject;
using Engine::Vector2;
using Engine::Vector3;

// ---------- one marker ----------

void PanelBasketBallNavigationElement::Init(WorldObjectBasketBall& newWorld,
                                            BasketBallCharacterStateMachine& newCharacter) {
  world = newWorld;
  character = newCharacter;
  SetSprite(SpriteInfoType::Normal);  // loads the image before it is first seen
}

void PanelBasketBallNavigationElement::OnLateUpdate() {
  using enum SpriteInfoType;
  if (world && character) SetSprite(world->WorldInfo()->Ball->IsOwned(*character) ? OwnedBall : Normal);
}

void PanelBasketBallNavigationElement::SetSprite(SpriteInfoType type) {
  // The first entry of the wanted type counts. A type without an entry clears the image, so that
  // the one of the previous state doesn't stay.
  auto info = std::ranges::find(spriteInfo, type, &SpriteInfo::Type);
  info == spriteInfo.end() ? image->Clear() : image->Set(info->Sprite);
}

// ---------- all markers ----------

void PanelBasketBallNavigation::Init(WorldObjectBasketBall& newWorld, BasketBallCharacterStateMachine& newPlayer) {
  constexpr std::size_t perTeam = 3;
  world = newWorld;
  player = newPlayer;
  auto pool = [this](PanelBasketBallNavigationElement& first) {
    std::vector<PanelBasketBallNavigationElement*> all{&first};
    while (all.size() < perTeam) all.push_back(first.Object().Copy(&Object()).Get<PanelBasketBallNavigationElement>());
    // Markers start hidden, and those that get no player stay so. With three players in each team,
    // one marker of the player's own team is left over.
    for (auto* each : all) each->Object().SetActive(false);
    return all;
  };
  auto mine = pool(*panelMyTeam), others = pool(*panelOtherTeam);
  for (auto* character : world->GetPlayers()) {
    auto& free = character->IsMyTeam(newPlayer) ? mine : others;
    // If a team has too many players, nothing points at the others.
    if (character == &newPlayer || free.empty()) continue;
    free.back()->Init(newWorld, *character);
    // Nothing empties this list, so a second Init would add new pairs beside the old ones.
    indicators.push_back({free.back()->Object(), character->Object()});
    free.pop_back();
  }
}

void PanelBasketBallNavigation::OnLateUpdate() {
  if (!world || !player) return;
  for (auto& [panel, target] : indicators) target ? FollowTarget(*target, *panel, true) : panel->SetActive(false);
  auto& ball = *world->WorldInfo()->Ball;
  if (!panelLooseBall) return;
  if (ball.Is(BasketBallBallStateType::Loose))
    FollowTarget(ball.Object(), *panelLooseBall, false);
  else
    panelLooseBall->SetActive(false);
}

// Points behind the camera are projected to the opposite side. This undoes that.
static Vector2 PointInFront(Vector3 point, Vector2 middle) {
  // With the middle at (960, 540), a point behind the camera at (1200, 500) becomes (720, 580).
  return point.z < 0 ? middle * 2 - point.XY() : point.XY();
}

void PanelBasketBallNavigation::FollowTarget(const SceneObject& target, SceneObject& panel, bool isRotatable) const {
  auto* camera = Engine::Camera::Main();
  if (!camera) return panel.SetActive(false);
  Vector3 inView = camera->WorldToViewport(target.Position());
  // This is also true for a player right behind the camera: an arrow to them would jump from side to side.
  bool isSeen = inView.x >= 0 && inView.x <= 1 && inView.y >= 0 && inView.y <= 1;
  if (isSeen && !QAManager::Instance().BasketBallNavigationForcely.Value()) return panel.SetActive(false);
  // A point straight ahead of the camera gives the middle of the view, around which PointInFront
  // mirrors.
  Vector2 middle = camera->WorldToScreen(camera->Object().Position() + camera->Object().Forward()).XY();
  Vector2 way = PointInFront(camera->WorldToScreen(target.Position()), middle) -
                PointInFront(camera->WorldToScreen(player->Position()), middle);
  // The direction runs from the player to the target, but the ray starts in the middle of the
  // panel. If both are on the same spot, there is no direction and the marker is hidden.
  auto edge = GetIntersectionPoint(Object().Rect()->Size(), way.Normalized());
  panel.SetActive(edge.has_value());
  if (!edge) return;
  // The lower side of the image faces the target.
  if (isRotatable) {
    // A target straight below gives 0 degrees, one to the right 90 and one above 180.
    float turn = std::atan2(way.x, -way.y) * 180 / Engine::Pi;
    panel.SetLocalRotation(Engine::Quaternion::FromEuler(0, 0, turn));
  }
  panel.SetLocalPosition({edge->x, edge->y, 0});
}

std::optional<Vector2> PanelBasketBallNavigation::GetIntersectionPoint(Vector2 size, Vector2 direction) {
  // The side that the ray reaches first has the larger quotient. For a size of 1920 x 1080 and the
  // direction (0.6, 0.8), the height decides: the factor is 540 / 0.8 = 675, and the point is
  // (405, 540).
  float x = std::abs(direction.x) / size.x, y = std::abs(direction.y) / size.y;
  if (std::max(x, y) <= 0) return {};
  return direction * (0.5f / std::max(x, y));
}

}  // namespace Game
