#include <gtest/gtest.h>

#include "character/character_object_default.h"
#include "core/constant.h"
#include "core/game_setting.h"
#include "engine/scene_object.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/world_text.h"
#include "support/game.h"

using Tavi::UserNameVisibilityType;

TEST(CharacterObject, HidesWithAllThatBelongsToIt) {
  PlayedGame game;
  game.EnterCity();
  auto& me = *Game::Player();
  auto& name = *me.GroundPivot()->GetInTree<Engine::WorldText>();
  auto& head = *me.BodyRootBone()->GetInTree<Engine::MeshRenderer>();
  auto& visibility = Tavi::GameSetting::Instance().UserNameVisibility;

  me.SetupEnableRenderers(false);
  EXPECT_FALSE(name.IsEnabled() || head.IsEnabled());
  visibility.Set(UserNameVisibilityType::HideMineOnly);
  me.SetupEnableRenderers(true);
  EXPECT_TRUE(head.IsEnabled());
  EXPECT_FALSE(name.IsEnabled()) << "the options say so";
  visibility.Set(UserNameVisibilityType::ShowAll);
  EXPECT_TRUE(name.IsEnabled());

  // Two parts that load side by side; and somebody who shows what nobody has hidden.
  me.SetActiveBody(true);
  for (bool active : {false, false, true}) me.SetActiveBody(active);
  EXPECT_FALSE(head.Object().IsActive());
  me.SetActiveBody(true);
  EXPECT_TRUE(head.Object().IsActive());

  me.Grayscale(true);
  EXPECT_EQ(head.GetMaterial().GetFloat(Tavi::Constant::Shader::Property::Grayscale, 1), 0);
  me.Grayscale(false);
  EXPECT_EQ(head.GetMaterial().GetFloat(Tavi::Constant::Shader::Property::Grayscale, 0), 1);
}
