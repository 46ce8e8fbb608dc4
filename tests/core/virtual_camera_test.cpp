#include <gtest/gtest.h>

#include "core/camera_components.h"
#include "core/camera_extensions.h"
#include "core/game_setting.h"
#include "core/virtual_camera_manager.h"
#include "engine/bodies/collider_base.h"
#include "engine/camera.h"
#include "engine/register.h"
#include "engine/render_settings.h"
#include "engine/template.h"
#include "support/test_app.h"
#include "ui/register.h"

using namespace Tavi;
using Engine::Vector3;

namespace {

struct CameraTest : testing::Test {
  CameraTest() {
    Engine::RegisterEngine();
    RegisterFramework();
    Engine::Scenes::Current().Load("s", Engine::Template::Parse(R"([
      { "name": "main", "tag": "MainCamera", "components": [ { "is": "Camera" } ] },
      { "name": "player", "position": [10, 0, 0] },
      { "name": "world", "components": [ { "is": "OrbitCamera", "follow": "player", "lookAt": "player" },
        { "is": "VirtualCameraColliderThirdPerson" }, { "is": "VirtualCameraNoiseControl", "gain": 5 } ] },
      { "name": "blank", "position": [0, 99, 0], "components": [ { "is": "VirtualCamera" } ] },
      { "name": "cameras", "components": [ { "is": "VirtualCameraManager", "virtualCameraInfo": [
        { "Type": 1, "Camera": "world" }, { "Type": 2, "Camera": "blank" } ] } ] } ])"),
                                   Engine::LoadSceneMode::Single);
    game.Frame();
  }
  Vector3 Eye() { return Engine::Camera::Main()->Object().Position(); }
  VirtualCameraManager& Manager() { return VirtualCameraManager::Instance(); }
  TestApp game;
};

}  // namespace

TEST_F(CameraTest, TheStackKeepsOneCameraActive) {
  GameSetting::Instance().SetBloom(true);
  EXPECT_EQ(Eye(), Vector3(10, 2.5f, -3.5f));
  Manager().Push(VirtualCameraType::Empty);
  EXPECT_FALSE(Engine::RenderSettings::Current().bloom);
  game.Frame();
  EXPECT_EQ(Eye(), Vector3(0, 99, 0));
  EXPECT_EQ(Manager().Push(VirtualCameraType::Drawing), nullptr);
  Manager().Back();
  Manager().Back();
  Manager().Back();
  EXPECT_EQ(Manager().Current()->Type, VirtualCameraType::Default);
  EXPECT_TRUE(Engine::RenderSettings::Current().bloom);
}

TEST_F(CameraTest, AWallBringsTheCameraCloser) {
  auto& wall = Engine::SceneObject::Create("wall");
  wall.SetPosition({10, 0, -2});
  wall.Add<Engine::BoxCollider>().SetSize({4, 10, 0.2f});
  game.Frame();
  EXPECT_NEAR(Eye().z, -1.9f, 0.01f);
  wall.DestroyNow();
  game.Frame();
  EXPECT_NEAR(Eye().z, -3.5f, 0.01f);
}

TEST_F(CameraTest, AShakenCameraComesBackStraight) {
  auto& world = *Engine::Scenes::Current().FindByName("world");
  world.Get<Engine::OrbitCamera>()->lookAt = nullptr;
  game.Frame();
  auto steady = Engine::Camera::Main()->Object().Rotation();
  world.Get<VirtualCameraNoiseControl>()->Execute();
  game.Frame();
  EXPECT_NE(Engine::Camera::Main()->Object().Rotation(), steady);
  game.Pass(1.6);
  EXPECT_EQ(Engine::Camera::Main()->Object().Rotation(), steady);
}
