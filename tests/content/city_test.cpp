#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "core/constant.h"
#include "engine/bodies/character_mover.h"
#include "engine/bodies/physics.h"
#include "engine/layers.h"
#include "engine/render/mesh.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/world/lamp.h"
#include "engine/world/mesh_renderer.h"
#include "game/character/interactable_object_base.h"
#include "game/data/model/land_storage_model.h"
#include "game/housing/land_object.h"
#include "rules/design/housing_design.h"
#include "support/game.h"

using Engine::SceneObject, Engine::Vector3;

namespace {

class City : public testing::Test {
 protected:
  static SceneObject& Find(const std::string& name) {
    auto* found = Engine::Scenes::Current().FindByName(name);
    if (!found) throw std::runtime_error("the city has no " + name);
    return *found;
  }

  static std::vector<SceneObject*> StartPoints() {
    std::vector<SceneObject*> found;
    auto* parent = &Find("start points");
    for (auto* point : parent->Children())
      if (point->Tag() == "PlayerStartPoint") found.push_back(point);
    return found;
  }

  // Whether the pond or a path covers the grass here. Such surfaces lie above the grass, but below the tops of kerbs.
  static bool IsCovered(const Vector3& place) {
    constexpr float grass = -0.025f, kerb = 0.05f;
    auto isLevel = [](const Vector3& corner) { return corner.y > grass && corner.y < kerb; };
    auto isLeftOf = [&](const Vector3& from, const Vector3& to) {
      return (to.x - from.x) * (place.z - from.z) > (to.z - from.z) * (place.x - from.x);
    };
    for (auto* surface : Find("ground surfaces").GetAllInTree<Engine::MeshRenderer>()) {
      auto& mesh = *surface->GetMesh();
      auto corner = [&](std::size_t i) -> auto& { return mesh.Vertices()[mesh.Indices()[i]].position; };
      for (std::size_t i = 0; i < mesh.Indices().size(); i += 3) {
        auto &a = corner(i), &b = corner(i + 1), &c = corner(i + 2);
        if (isLevel(a) && isLevel(b) && isLevel(c) && isLeftOf(a, b) == isLeftOf(b, c) &&
            isLeftOf(b, c) == isLeftOf(c, a))
          return true;
      }
    }
    return false;
  }

  static bool Contains(SceneObject& gate, const Vector3& point) {
    auto bounds = gate.Get<Engine::BoxCollider>()->Bounds();
    auto fromMiddle = point - bounds.Center(), half = bounds.Size() * 0.5f;
    return std::abs(fromMiddle.x) < half.x && std::abs(fromMiddle.y) < half.y && std::abs(fromMiddle.z) < half.z;
  }

  static Engine::CharacterMover& Somebody(const Vector3& at) {
    auto& walker = SceneObject::Create("walker");
    walker.SetPosition(at);
    auto& mover = walker.Add<Engine::CharacterMover>();
    mover.SetRadius(0.3f);
    mover.SetHeight(1.7f);
    mover.SetCenter({0, 0.87f, 0});
    return mover;
  }

  // Runs towards a place, with gravity. Returns where the walker arrives or gets stuck.
  static Vector3 Walk(Engine::CharacterMover& mover, const Vector3& to) {
    for (int i = 0; i < 1200; ++i) {
      auto left = to - mover.Object().Position();
      left.y = 0;
      if (left.Length() < 0.1f) break;
      mover.Move(left.Normalized() * 0.1f + Vector3{0, -0.05f, 0});
    }
    return mover.Object().Position();
  }

  City() {
    game.EnterCity();
    game.See("Player").SetActive(false);  // out of the walkers' way
  }

  PlayedGame game;
};

}  // namespace

TEST_F(City, HasAllThatTheGameLooksFor) {
  EXPECT_EQ(StartPoints().size(), 5u);
  std::set<std::pair<int, int>> places;
  for (int i = 1; i <= 12; ++i) {
    auto& land = Find((i < 10 ? "Land_0" : "Land_") + std::to_string(i));
    places.insert({int(land.Position().x), int(land.Position().z)});
    auto front = land.Position() + land.Forward() * 8;
    EXPECT_LT(std::abs(front.z), std::abs(land.Position().z)) << land.Name() << " faces the street";
  }
  EXPECT_EQ(places.size(), 12u);
  EXPECT_NE(Find("Waypoint_02").Position(), Find("Waypoint_07").Position());
  for (auto name : {"Gate_ZundTower", "Gate_Basketball", "Gate_Racing"}) {
    auto& gate = Find(name);
    EXPECT_TRUE(gate.Get<Engine::BoxCollider>()->IsTrigger());
    EXPECT_FALSE(Contains(gate, gate.Find("exit")->Position() + Vector3{0, 1, 0})) << name;
  }
}

TEST_F(City, OneCanWalkFromEachStartPointThroughEachGate) {
  struct Way {
    const char* gate;
    std::vector<Vector3> turns;
  } ways[] = {{"Gate_ZundTower", {{5.4f, 0, -3}, {5.4f, 0, 3}, {0, 0, 10}}},
              {"Gate_Basketball", {{-5.4f, 0, -3}, {-9, 0, 0}}},
              {"Gate_Racing", {{5.4f, 0, -3}, {9, 0, 0}}}};
  for (auto* start : StartPoints())
    for (auto& way : ways) {
      auto& mover = Somebody(start->Position());
      for (auto& turn : way.turns) Walk(mover, turn);
      auto& gate = Find(way.gate);
      auto end = Walk(mover, gate.Position());
      EXPECT_TRUE(Contains(gate, end + Vector3{0, 1, 0}))
          << way.gate << " from " << start->Name() << ", stopped at " << end.x << ", " << end.z;
      EXPECT_NEAR(end.y, 0, 0.05f);
      mover.Object().DestroyNow();
    }
}

TEST_F(City, NobodyLeavesIt) {
  struct Way {
    Vector3 from, to;
  } ways[] = {{{90, 0, 30}, {200, 0, 30}},
              {{-96, 0, 30}, {-200, 0, 30}},
              {{20, 0, 58}, {20, 0, 200}},
              {{40, 0, -58}, {40, 0, -200}}};
  for (auto& way : ways) {
    auto end = Walk(Somebody(way.from), way.to);
    EXPECT_LT(std::abs(end.x), 104);
    EXPECT_LT(std::abs(end.z), 65);
    EXPECT_GT(end.y, -0.1f);
  }
}

TEST_F(City, PlayersFitBetweenTreesAndFencesButNotIntoAPine) {
  for (float side : {-1.f, 1.f})
    for (float street : {-1.f, 1.f}) {
      Vector3 to{18.6f * side, 0, 12 * street};
      auto end = Walk(Somebody({18.6f * side, 0, 4 * street}), to);
      EXPECT_LT((end - to).Length(), 0.2f) << "stopped at " << end.x << ", " << end.z;
    }
  Vector3 pine{85.4552f, 0, 45.0176f};
  auto end = Walk(Somebody(pine - Vector3{5, 0, 0}), pine);
  EXPECT_GT((end - pine).Length(), 1.5f) << "its lowest branches are wide";
}

TEST_F(City, LampsTreesStoolsAndThePondStopPlayers) {
  for (Vector3 at : {Vector3{34, 0, -5.2f}, {-24, 0, -53}, {-11, 0, -49}, {-10.45f, 0, 16.59f}, {12.5f, 0, -42}}) {
    auto& mover = Somebody(at - Vector3{2, 0, 0});
    mover.Object().SetLayer(Tavi::Constant::Layer::Character());
    EXPECT_GT((Walk(mover, at) - at).Length(), 0.4f) << at.x << ", " << at.z;
  }
}

TEST_F(City, LampsShineBesideTheCrownsOfTrees) {
  constexpr float globe = 0.25f;
  auto& lamps = Engine::Lamp::AllPresent();
  EXPECT_GT(lamps.size(), 30u);
  for (auto* lamp : lamps) {
    auto at = lamp->Object().Position();
    auto crowns =
        Engine::Physics::World().OverlapSphere(at, globe, {.layers = Engine::Layers::Current().Bit("CameraOnly")});
    EXPECT_TRUE(crowns.empty()) << at.x << ", " << at.z;
  }
}

TEST_F(City, FlowersOnlyGrowOnGrass) {
  EXPECT_TRUE(IsCovered(Find("Gate_ZundTower").Position()));
  auto& meadow = Engine::Template::Read("content/remote/Scene/City/Meadow.json")->Instantiate();
  auto* meadows = &Find("meadows");
  for (auto* place : meadows->Children()) {
    auto isWrong = [&](SceneObject* plant) {
      return IsCovered(place->Position() + place->Rotation() * plant->Position());
    };
    EXPECT_LE(std::ranges::count_if(meadow.Children(), isWrong), 1)
        << "more than a tuft at the edge of the pond, at " << place->Position().x << ", " << place->Position().z;
  }
}

TEST_F(City, NobodyGetsBetweenAHouseAndItsFence) {
  constexpr float fence = 6.7f, overIt = 1.6f, room = 1;
  auto& land = Find("Land_01");
  auto& design = land.Get<Game::LandObject>()->Model()->buildingDesign;
  for (int id : {1, 2, 3, 4, 6, 7, 8}) {
    design.Set(Game::DesignManager::Building::GetBuildingDesign(id));
    game.Pass(0.5);
    for (auto in : {land.Right(), -land.Right(), land.Forward()})
      for (float along = -5.5f; along < 6; ++along) {
        auto edge = land.Position() - in * fence + Vector3{in.z, 0, in.x} * along;
        auto& mover = Somebody(edge - in * 0.5f + Vector3{0, overIt, 0});
        float inside = Dot(Walk(mover, edge + in * room) - edge, in);
        EXPECT_TRUE(inside < 0.1f || inside > room - 0.2f) << "house " << id << ": " << inside << " at " << along;
        mover.Object().DestroyNow();
      }
  }
}

TEST_F(City, ThereIsRoomToStandInFrontOfEachSeat) {
  std::set<int> numbers;
  auto seats = Engine::Scenes::Current().FindAll<Game::CharacterActionObject>();
  for (auto* seat : seats) {
    numbers.insert(seat->TargetId());
    auto& mover = Somebody(seat->Object().Position());
    mover.Move({0, -0.05f, 0});
    EXPECT_LT((mover.Object().Position() - seat->Object().Position()).Length(), 0.05f) << seat->TargetId();
    EXPECT_TRUE(mover.IsGrounded());
    mover.Object().DestroyNow();
  }
  EXPECT_EQ(seats.size(), 38u);
  EXPECT_EQ(numbers.size(), seats.size());
}
