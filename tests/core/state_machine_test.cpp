#include "core/state_machine.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/scene_object.h"
#include "support/test_app.h"

namespace {

enum class Mood { Calm, Angry, Missing };

class Cat : public Tavi::StateMachine<Cat, Mood> {
 public:
  std::string seen;
};

class Noting : public Cat::StateMachineState {
 public:
  Noting(Mood type, bool physicsStep, std::string name) : StateMachineState(type, physicsStep), name(std::move(name)) {}
  void Enter(Cat& cat) override {
    cat.seen += "+" + name;
    if (onEnter) onEnter(cat);
  }
  void Execute(Cat& cat) override { cat.seen += name; }
  void Exit(Cat& cat) override { cat.seen += "-" + name; }
  std::function<void(Cat&)> onEnter;

 private:
  std::string name;
};

}  // namespace

TEST(StateMachine, OneStateExecutesInItsOwnLoop) {
  TestApp game;
  auto& cat = Engine::SceneObject::Create("cat").Add<Cat>();
  cat.Register(std::make_unique<Noting>(Mood::Calm, false, "c"));
  cat.Register(std::make_unique<Noting>(Mood::Angry, true, "a"));
  EXPECT_THROW(cat.Register(std::make_unique<Noting>(Mood::Calm, false, "x")), std::invalid_argument);
  game.Frame(0.02);
  EXPECT_FALSE(cat.Is(Mood::Calm));
  cat.ChangeState(Mood::Calm);
  game.Frame(0.05);
  cat.ChangeState(Mood::Angry);
  game.Frame(0.05);
  cat.ChangeState(Mood::Angry);
  EXPECT_EQ(cat.seen, "+cc-c+aaaa-a+a");
  EXPECT_THROW(cat.ChangeState(Mood::Missing), std::out_of_range);
  EXPECT_TRUE(cat.In({Mood::Calm, Mood::Angry}));
  EXPECT_FALSE(cat.In({}));
}

TEST(StateMachine, AStateMayChangeInsideEnter) {
  TestApp game;
  auto& cat = Engine::SceneObject::Create("cat").Add<Cat>();
  auto calm = std::make_unique<Noting>(Mood::Calm, false, "c");
  calm->onEnter = [](Cat& owner) {
    owner.ChangeState(Mood::Angry);
    owner.seen += ".";
  };
  cat.Register(std::move(calm));
  cat.Register(std::make_unique<Noting>(Mood::Angry, false, "a"));
  cat.ChangeState(Mood::Calm);
  EXPECT_EQ(cat.seen, "+c-c+a.");
}
