// The race track of the game's scenes, with a car on it.
#include <gtest/gtest.h>

#include "engine/bodies/rigid_body.h"
#include "engine/files.h"
#include "engine/input/input_action.h"
#include "engine/input/played_events.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "game/racing/racing_circuit_generator.h"
#include "support/race.h"
#include "support/scene_files.h"

using namespace Game;
using Engine::Quaternion;
using Engine::Vector3;

namespace {

// The members depend on each other in the order of their declaration: the scenes must be loaded
// before the road is looked up in them, and the car and the input must exist before the driver is
// bound to them.
struct Track : testing::Test {
  static constexpr const char* Folder = "content/remote";

  Track() {
    input->SetEnabled(true);
    driver.StopWatch.Start();
  }
  // Drives along the road until the condition holds.
  template <class F>
  bool DriveUntil(F condition, double seconds) {
    constexpr double step = 0.04;
    // The condition is asked before each frame and once more at the end, so it also counts when
    // the last frame fulfils it.
    for (double passed = 0; passed < seconds && !condition(); passed += step) {
      auto thumbs = RaceThumbs::On(driver);
      // Each key is sent as down or up in each frame, so a change of side lets go of the old key
      // at once.
      Hold('a', thumbs.turn < 0);
      Hold('d', thumbs.turn > 0);
      Hold(' ', thumbs.isBraking);
      game.Frame(step);
    }
    return condition();
  }
  static void Hold(char key, bool isHeld) {
    using Kind = Engine::WindowEventKind;
    Engine::Played::Press(isHeld ? Kind::KeyDown : Kind::KeyUp, Engine::Key(key));
  }
  // Puts the car at rest on the road at a share of its length from 0 to 1. A positive aside is to
  // the right of the driving direction, in metres, and a positive turn points the nose to the
  // right, in degrees.
  void SetDown(float share, float aside, float turn) {
    auto place = road.At(share);
    // The tests reuse one car, so the speed from its last place has to go before it is moved.
    car.Rigidbody().SetVelocity({});
    car.MoveSimpleByPosition(place.position + Cross(place.up, place.forward) * aside + Vector3(0, 0.3f, 0));
    car.SetRotation(Quaternion::LookRotation(place.forward) * Quaternion::FromEuler(0, turn, 0));
  }
  RoadPlace Where() const { return RoadPlace::Of(car.Object()); }

  SceneFiles game{Folder, {"Scene/Racing/Racing_Design.scene.json", "Scene/Racing/Racing_Env.scene.json"}};
  // This refers to the generator's own way, so its length also changes when a test adds pieces.
  const Engine::SplineContainer& road = Engine::Scenes::Current().FindFirst<RacingCircuitGenerator>()->Way();
  std::shared_ptr<const Engine::InputActionSet> input =
      Engine::InputActionSet::Parse(Engine::ReadFile("content/local/Input/Race.json").value(), "Race");
  CharacterMovementRacingCar& car = *Engine::Template::Read(std::string(Folder) + "/Scene/Racing/Car.json")
                                         ->Instantiate()
                                         .Get<CharacterMovementRacingCar>();
  // The parameter carries pointers to actions inside the set, and the shared pointer to the set
  // along with them.
  CharacterControllerPlayerRacingCar& driver = CharacterControllerBase::Bind<CharacterControllerPlayerRacingCar>(
      car, CharacterControllerPlayerRacingCar::Parameter{input, &input->Find("Move"), &input->Find("Break"),
                                                         &input->Find("BoostOn"), &input->Find("BoostOff")});
};

}  // namespace

TEST_F(Track, IsARingThatCloses) {
  auto begin = road.At(0), end = road.At(1);
  EXPECT_LT((end.position - begin.position).Length(), 0.5f);
  EXPECT_GT(Dot(end.forward, begin.forward), 0.999f);
  // The remainder is the distance to the nearest multiple of 10 and may be negative. A length of
  // 1998 gives -2 and passes, 2003 gives 3 and fails, and so does 1995.5 with -4.5.
  float rest = std::remainder(road.Way().Length(), 10.f);
  EXPECT_TRUE(rest < 0 && rest > -3.5f) << "the last piece would lie on top of the first: " << rest;
}

// A corner of 90 degrees with a radius of 100 is 50 pi long, about 157 m. The straight of 4 is
// raised to the shortest length of 10, and the one of 50 goes to index 0, so the road grows by
// about 217 m.
TEST_F(Track, GrowsByPieces) {
  auto& circuit = *Engine::Scenes::Current().FindFirst<RacingCircuitGenerator>();
  float before = road.Way().Length();
  int id = circuit.GetNextRoadId();
  circuit.AddRoadCorner(90, 100);
  circuit.AddRoadStraight(4);
  circuit.AddRoadStraight(50, 0);
  constexpr float shortest = 10;
  EXPECT_NEAR(road.Way().Length(), before + 50 * Engine::Pi + shortest + 50, 1);
  auto& pieces = circuit.Object().Children();
  // The ids are given in the order of the calls, but the children lie in the order of the road.
  // The third piece is at the front and moves the former first one 50 m ahead, while the second
  // stays last.
  EXPECT_EQ(pieces.front()->Name(), "road " + std::to_string(id + 2));
  EXPECT_LT((pieces[1]->Position() - circuit.Object().Position() - Vector3(0, 0, 50)).Length(), 1e-3f);
  EXPECT_EQ(pieces.back()->Get<RacingCircuitGeneratorRoad>()->Id, id + 1);
}

// The cars start at rest, facing in all directions, also with the nose to the wall.
TEST_F(Track, BringsEveryCarSoonBackToRacingSpeed) {
  constexpr int places = 24;
  constexpr float fence = 17.5f, racing = 45;
  for (int i = 0; i < places; ++i)
    for (float aside : {-fence, fence}) {
      // The angle goes on beyond 360, so the 24 places go through the eight directions three
      // times.
      float turn = float(i) * 45;
      SetDown(float(i) / places, aside, turn);
      // Speed alone isn't enough: the car must also be within 10 m of the middle, so racing along
      // the fence doesn't count.
      EXPECT_TRUE(DriveUntil([&] { return car.Velocity.Length() > racing && std::abs(Where().aside) < 10; }, 9))
          << "from " << i << " of " << places << ", " << aside << " aside, turned by " << turn << ": now at "
          << Where().along << ", " << Where().aside << " with " << car.Velocity.Length() << " m/s";
    }
}

// The cars hit the fence as fast as a boost makes them.
TEST_F(Track, KeepsCarsInsideItsFence) {
  constexpr float fence = 19.6f, field = 14;
  float fast = car.Object().Get<CharacterObjectRacingCarOption>()->GetTopSpeed(true);
  // The front corners relative to the car's centre. They reach the fence first, so the centre
  // alone could still be inside while the nose is through.
  constexpr Vector3 bumper[] = {{-0.95f, 0, 1.9f}, {0.95f, 0, 1.9f}};
  for (float share : {0.03f, 0.1f, 0.5f})
    for (float turn : {10, 30, 45, -10, -30, -45}) {
      // The car starts on the side to which it is turned, so it is 5.6 m from the limit and heads
      // towards it.
      SetDown(share, turn > 0 ? field : -field, turn);
      car.Rigidbody().SetVelocity(car.Object().Forward() * fast);
      float farthest = 0;
      // The farthest point of 0.8 seconds is kept, since a car that bounces back would look fine
      // at the end.
      for (int i = 0; i < 40; ++i) {
        game.Frame(0.02);
        // At() takes a share of the length, so the metres along the road are divided by the whole.
        // The corner's distance is then measured across the road, whatever its direction there.
        auto place = road.At(Where().along / road.Way().Length());
        for (auto& corner : bumper) {
          Vector3 way = car.Object().Position() + car.Object().Rotation() * corner - place.position;
          farthest = std::max(farthest, std::abs(Dot(way, Cross(place.up, place.forward))));
        }
      }
      EXPECT_LT(farthest, fence) << share << ", turned by " << turn;
    }
}
