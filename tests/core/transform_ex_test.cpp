#include "core/transform_ex.h"

#include <gtest/gtest.h>

#include "core/component_ex.h"
#include "core/texture2d_ex.h"
#include "engine/ref.h"
#include "support/test_app.h"

using namespace Tavi;
using Engine::SceneObject, Engine::Vector3;

namespace {

class OtherKiller : public Engine::Component {
 public:
  Engine::Ref<SceneObject> other;

 private:
  void OnDestroy() override { SceneObjectEx::DestroyImmediateSafe(other); }
};

TEST(TransformEx, DestroysAllChildren) {
  TestApp app;
  auto& parent = SceneObject::Create("parent");
  Engine::Ref<SceneObject> first = SceneObject::Create("first", &parent), last = SceneObject::Create("last", &parent);
  TransformEx::DestroyChildAll(parent);
  EXPECT_TRUE(first);
  app.Frame();
  EXPECT_FALSE(first || last);
  TransformEx::DestroyChildAll(parent);

  // Destroying the last child destroys the first one, too.
  first = SceneObject::Create("first", &parent);
  SceneObject::Create("last", &parent).Add<OtherKiller>().other = first;
  TransformEx::DestroyImmediateChildAll(parent);
  EXPECT_FALSE(first);
  EXPECT_TRUE(parent.Children().empty());
}

TEST(TransformEx, WalksTheTreeAndSetsSingleCoordinates) {
  TestApp app;
  auto& parent = SceneObject::Create("a");
  auto& child = SceneObject::Create("b", &parent);
  SceneObject::Create("c", &child);
  SceneObject::Create("d", &parent);
  std::string names;
  TransformEx::ForEachRecursively(parent, [&](SceneObject& object) { names += object.Name(); });
  EXPECT_EQ(names, "abcd");
  TransformEx::ForEachRecursively(parent, {});

  parent.SetPosition({10, 10, 10});
  TransformEx::SetLocalPositionZ(child, 3);
  TransformEx::SetWorldPositionX(child, 5);
  TransformEx::SetWorldPositionY(child, Vector3(1, 2, 3));
  EXPECT_EQ(child.LocalPosition(), Vector3(-5, -8, 3));
  TransformEx::SetIdentityLocal(child);
  EXPECT_EQ(child.Position(), Vector3(10, 10, 10));
}

TEST(Texture2DEx, SamplesAtPixelCorners) {
  Engine::Texture source(2, 1, Engine::PixelFormat::RGB);
  source.SetPixel(1, 0, {1, 1, 1});
  auto resized = Texture2DEx::ResizeTexture(source, 4, 2, Engine::PixelFormat::RGB);
  for (auto [x, red] : {std::pair{0, 0.f}, {1, 0.f}, {2, 0.5f}, {3, 1.f}})
    EXPECT_NEAR(resized->GetPixel(x, 1).r, red, 1 / 255.f) << x;
}

}  // namespace
