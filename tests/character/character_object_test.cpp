/*
 * Checks when a character can be seen, and in which state. Several causes hide it independently:
 * switched-off renderers, the option for names, parts that are loading, and a camera that is too
 * close. Each test enters the city first, then uses the player or a character made from the
 * template.
 */
#include <gtest/gtest.h>

#include "core/constant.h"
#include "core/game_setting.h"
#include "engine/animation/animator.h"
#include "engine/camera.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/skinned_mesh.h"
#include "engine/world/world_text.h"
#include "game/character/character_object_default.h"
#include "game/data/model/user_model.h"
#include "support/game.h"

using Tavi::UserNameVisibilityType;

TEST(CharacterObject, HidesWithAllThatBelongsToIt) {
  PlayedGame game;
  game.EnterCity();
  auto& me = *Game::Player();
  auto& name = *me.GroundPivot()->GetInTree<Engine::WorldText>();
  auto& body = *me.BodyRenderer();
  auto& visibility = Tavi::GameSetting::Instance().UserNameVisibility;

  me.SetupEnableRenderers(false);
  EXPECT_FALSE(name.IsEnabled() || body.IsEnabled());
  // Set while everything is hidden, so the option must be remembered and applied when the
  // renderers come back.
  visibility.Set(UserNameVisibilityType::HideMineOnly);
  me.SetupEnableRenderers(true);
  EXPECT_TRUE(body.IsEnabled());
  EXPECT_FALSE(name.IsEnabled()) << "the options say so";
  // The name follows the option at once, without a frame in between.
  visibility.Set(UserNameVisibilityType::ShowAll);
  EXPECT_TRUE(name.IsEnabled());

  // Parts that load at the same time each hide the body, and show it again when they are done. The body stays hidden
  // until the last part is done. Showing a body that isn't hidden changes nothing.
  me.SetActiveBody(true);
  // Two hides and one show leave one hide open, and the next call lifts it. The earlier `true`
  // must not have been counted in advance.
  for (bool active : {false, false, true}) me.SetActiveBody(active);
  EXPECT_FALSE(body.Object().IsActive());
  me.SetActiveBody(true);
  EXPECT_TRUE(body.Object().IsActive());

  me.Grayscale(true);
  // The fallback is the opposite of what is expected, so a property that was never set fails the
  // check. Gray is 0, full color is 1.
  EXPECT_EQ(body.GetMaterial().GetFloat(Tavi::Constant::Shader::Property::Grayscale, 1), 0);
  me.Grayscale(false);
  EXPECT_EQ(body.GetMaterial().GetFloat(Tavi::Constant::Shader::Property::Grayscale, 0), 1);
}

TEST(CharacterObject, PreviewsAMatchInItsPose) {
  PlayedGame game;
  game.EnterCity();
  using Game::CharacterObjectBase;
  auto user = std::shared_ptr(Game::UserModel::CreateForTest(
      7, {Game::TypeDesign::ContentsType::Basketball, Game::TypeDesign::ContentsPosition::BasketBall_PointGuard}));
  auto& body = Engine::Template::Read("content/remote/Player/Character.json")->Instantiate();
  auto& character = *body.Get<Game::CharacterObjectDefault>();
  character.Init(user, CharacterObjectBase::AnimatorType::PreviewContents, CharacterObjectBase::None);
  EXPECT_FALSE(character.BodyRootBone()->IsActive()) << "nobody sees it change";
  ASSERT_TRUE(game.WaitUntil([&] { return character.BodyRootBone()->IsActive(); }, 2));
  game.Frames(2);
  // The clip is recognized by its length.
  EXPECT_EQ(character.Animator()->CurrentClip()->length, 1.6f);
}

TEST(CharacterObject, HidesItsBodyWhileItsHeadIsRightInFrontOfTheCamera) {
  constexpr float eyes = 1.4f;
  PlayedGame game;
  game.EnterCity();
  auto& other = Engine::Template::Read("content/remote/Player/Character.json")->Instantiate();
  auto& body = other.Get<Game::CharacterObjectDefault>()->BodyRenderer()->Object();
  auto& camera = Engine::Camera::Main()->Object();
  for (float away : {3.f, 0.4f, 3.f}) {
    // Puts the point 1.4 above the character's origin on the camera's line of sight, `away` units
    // ahead. The last round goes back to 3 to see the body return.
    other.SetPosition(camera.Position() + camera.Forward() * away - Engine::Vector3(0, eyes, 0));
    game.Frames(2);
    EXPECT_EQ(body.IsActive(), away > 1) << away;
  }
}
