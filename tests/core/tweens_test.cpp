#include <gtest/gtest.h>

#include "core/plugin_manager.h"
#include "core/tween_handler.h"
#include "core/ui_tween_handler.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "support/test_app.h"

using namespace Tavi;
using Engine::Ease;
using Engine::SceneObject;
using Engine::Vector3;

TEST(Tweens, EasingsBeginAt0EndAt1AndMirror) {
  for (int i = -10; i <= 21; ++i) {
    auto type = EasingType(i);
    if (i == 0) continue;
    EXPECT_NEAR(Ease(type, 0), 0, 1e-3) << i;
    EXPECT_NEAR(Ease(type, 1), 1, 1e-3) << i;
    if (i > 0 && i <= 10) {
      EXPECT_NEAR(Ease(type, 0.3f), 1 - Ease(EasingType(-i), 0.7f), 1e-5) << i;
    }
  }
  EXPECT_FLOAT_EQ(Ease(EasingType::InCubic, 0.5f), 0.125f);
  EXPECT_NEAR(Ease(EasingType::OutBounce, 0.5f), 0.765625f, 1e-5);
  EXPECT_NEAR(Ease(EasingType::InBack, 0.5f), -0.0876975f, 1e-5);
  EXPECT_THROW(Ease(EasingType(0), 0.5f), std::invalid_argument);
}

TEST(Tweens, ATweenThatBeginsLateCatchesUp) {
  TestApp game;
  Engine::ComponentClasses::Register<TweenHandler>();
  auto& object = Engine::Template::Parse(R"({ "name": "door", "components": [ { "is": "TweenHandler", "tweenType": 1,
    "to": [10, 0, 0], "animationDurationFoward": 1, "delay": 0.5 } ] })")
                     ->Instantiate();
  auto& tween = *object.Get<TweenHandler>();
  tween.Play(1.0f);
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 5);
  game.Frame(0.25);
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 7.5f);
  game.Frame(0.5);
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 10);
  tween.PlayBack();
  game.Frame(0.5);
  object.SetActive(false);
  game.Frame(0.2);
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 5);
  tween.Play(99);
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 10) << "one that began long ago is at its end at once";
}

TEST(Tweens, AScreenElementMovesBackAndForth) {
  TestApp game;
  auto& object = SceneObject::Create("element");
  auto& rect = object.Add<Engine::RectTransform>();
  Engine::ComponentClasses::Register<UITweenHandler>();
  auto& tween = *Engine::Template::Parse(R"({ "name": "t", "components": [ { "is": "UITweenHandler",
    "pingpongActiveBool": true, "pingpongCount": 2 } ] })")
                     ->Instantiate()
                     .Get<UITweenHandler>();
  tween.SetMoveTweenValue({}, {100, 0, 0});
  int ends = 0;
  tween.Ended().Subscribe([&] { ++ends; });
  game.Frame(0.1);
  tween.StartTween(&rect, false);
  std::string way;
  for (int i = 0; i < 45; ++i) {
    float before = object.LocalPosition().x;
    game.Frame(0.1);
    float now = object.LocalPosition().x;
    if (now > before && !way.ends_with(">")) way += ">";
    if (now < before && !way.ends_with("<")) way += "<";
  }
  EXPECT_EQ(way, "><>");
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(object.LocalPosition().x, 100) << "the exact end";
}

TEST(Tweens, EachSeriesIsAsLongAsTheFirst) {
  TestApp game;
  auto& rect = SceneObject::Create("element").Add<Engine::RectTransform>();
  Engine::ComponentClasses::Register<UITweenHandler>();
  auto& tween = *Engine::Template::Parse(R"({ "name": "t", "components": [ { "is": "UITweenHandler",
    "rePlayTweenBool": true, "rePlayTweenCount": 3 } ] })")
                     ->Instantiate()
                     .Get<UITweenHandler>();
  int ends = 0;
  tween.Ended().Subscribe([&] { ++ends; });
  for (int all : {3, 6}) {
    tween.StartTween(&rect, false);
    for (int i = 0; i < 100; ++i) game.Frame(0.1);
    EXPECT_EQ(ends, all);
  }
}

TEST(Tweens, APictureInTheWorldFadesWithItsParts) {
  TestApp game;
  auto& object = SceneObject::Create("picture");
  auto& rect = object.Add<Engine::RectTransform>();
  auto& picture = object.Add<Engine::SpriteRenderer>();
  picture.color = Engine::Color(1, 0, 0);
  auto& part = SceneObject::Create("part", &object).Add<Engine::SpriteRenderer>();
  Engine::ComponentClasses::Register<UITweenHandler>();
  auto& tween = *Engine::Template::Parse(R"({ "name": "t", "components": [ { "is": "UITweenHandler",
    "fadeOverride": true, "spriteRendererBool": true, "alphaTween": { "active": true } } ] })")
                     ->Instantiate(&object)
                     .Get<UITweenHandler>();
  tween.Object().Add<Engine::SpriteRenderer>();
  tween.SetScaleTweenValue({1, 1, 1}, {3, 2, 1});
  tween.StartTween(&rect);
  game.Frame(0.5);
  EXPECT_EQ(picture.color, Engine::Color(1, 0, 0, 0));
  game.Frame(0.5);
  EXPECT_EQ(part.color, Engine::Color(1, 0, 0, 0.5f)) << "parts take the whole colour";
  game.Frames(3, 0.5);
  EXPECT_EQ(picture.color, Engine::Color(1, 0, 0));
  EXPECT_EQ(tween.Object().Get<Engine::SpriteRenderer>()->size, Engine::Vector2(3, 2));
}

TEST(PluginManager, CommandsAreAnsweredOnce) {
  TestApp game;
  struct Phone : IPluginImplement {
    bool Request(int id, const std::string&, const std::string&, const std::string&) override {
      last = id;
      return accepts;
    }
    int last = -1;
    bool accepts = false;
  };
  auto phone = std::make_shared<Phone>();
  PluginManager::SetImplement(phone);
  auto refused = std::make_shared<PluginCommandLoginOpenID>();
  int answers = 0;
  PluginManager::Instance().Request(refused).Subscribe([&] { ++answers; });
  EXPECT_TRUE(refused->Response.IsError());
  EXPECT_EQ(answers, 1);

  phone->accepts = true;
  SingletonManager::Clear();
  auto login = std::make_shared<PluginCommandLoginOpenID>();
  PluginManager::Instance().Request(login).Subscribe([&] { ++answers; });
  EXPECT_EQ(phone->last, 1) << "ids are never used again";
  for (int i = 0; i < 2; ++i) PluginManager::Instance().OnCompleted(R"({"Id":1,"StatusCode":1,"AccessToken":"t"})");
  EXPECT_EQ(login->Response.AccessToken, "t");
  EXPECT_TRUE(login->Response.IsSuccess());
  EXPECT_EQ(answers, 2);
}
