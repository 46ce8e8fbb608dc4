/*
 * Writes templates and scenes to a temporary folder, loads them and examines the objects that
 * Copies and StillScenery build from them. The fixture loads a scene with two huts, one turned and
 * enlarged, the other painted green. The tests then look at places, colliders and colours, and at
 * how many renderers are left once parts that look alike have been joined.
 */
#include "engine/world/copies.h"

#include <gtest/gtest.h>

#include "engine/bodies/collider_base.h"
#include "engine/files.h"
#include "engine/render/mesh.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/world/mesh_renderer.h"
#include "support/scene_files.h"
#include "support/test_folder.h"

using namespace Engine;

namespace {

// Each part of the hut stands for one case: wall and roof differ just in colour, the window glows,
// and the part named paint can be recoloured by a place.
struct Huts : TestFolder {
  Huts() {
    WriteFile(*this / "hut.json", R"({ "name": "hut", "components": [{ "is": "BoxCollider" }], "children": [
      { "name": "wall", "components": [{ "is": "MeshRenderer", "color": "#FF0000" }] },
      { "name": "roof", "position": [0, 2, 0], "scale": [2, 1, 1],
        "components": [{ "is": "MeshRenderer", "color": "#0000FF" }] },
      { "name": "window", "components": [{ "is": "MeshRenderer", "nightGlow": "#FFFF00" }] },
      { "name": "paint", "components": [{ "is": "MeshRenderer", "color": "#101010" }] } ]})");
    WriteFile(*this / "huts.json", R"([{ "name": "huts", "components": [{ "is": "Copies",
      "of": "Assets/Remote/hut.json",
      "places": [{ "at": [5, 0, 0], "yaw": 90, "scale": 2 }, { "at": [9, 0, 0], "paint": "#00FF00" }] }]}])");
  }
};

// The order of the members matters: the files must exist before the scene loads them, and the
// scene must be loaded before its huts can be found.
struct CopiesTest : testing::Test {
  Huts folder;
  SceneFiles scene{folder, {"huts.json"}};
  std::vector<SceneObject*> huts = Scenes::Current().FindByName("huts")->Children();
};

}  // namespace

TEST_F(CopiesTest, StandAtTheirPlacesWithCollidersAndColorsOfTheirOwn) {
  ASSERT_EQ(huts.size(), 2u);
  EXPECT_EQ(huts[0]->Forward(), Vector3::Right());
  // The box is one unit wide, and the place doubles it.
  EXPECT_EQ(huts[0]->Get<BoxCollider>()->Bounds().Size(), Vector3(2, 2, 2));
  std::vector<Color> painted;
  for (auto* hut : huts)
    for (auto* renderer : hut->GetAllInTree<MeshRenderer>())
      if (auto color = renderer->GetMaterial().MainColor(); !(color == Color::White())) painted.push_back(color);
  // The first hut keeps the colour from the template, while the second takes the green of its
  // place.
  EXPECT_EQ(painted, (std::vector<Color>{Color::FromHex(0x101010), {0, 1, 0}}));
}

TEST_F(CopiesTest, DrawWhatLooksAlikeAsOneMesh) {
  auto renderers = huts[0]->GetAllInTree<MeshRenderer>();
  EXPECT_EQ(renderers.size(), 3u) << "walls with roof, windows, paint";
  int red = 0, blue = 0;
  for (auto* renderer : renderers)
    for (auto& vertex : renderer->GetMesh()->Vertices()) {
      red += vertex.color == Color(1, 0, 0);
      blue += vertex.color == Color(0, 0, 1);
      if (vertex.color == Color(0, 0, 1)) {
        // The roof is twice as wide, so its corners are at x = 1 and -1, and it spans 1.5 to 2.5
        // in height. The turn and scale of the hut's place are not part of the mesh.
        EXPECT_NEAR(std::abs(vertex.position.x), 1, 1e-5f);
        EXPECT_GE(vertex.position.y, 1.5f);
      }
    }
  // A cube has 24 vertices, four for each of its six faces.
  EXPECT_EQ(red, 24);
  EXPECT_EQ(blue, 24);
}

TEST_F(CopiesTest, HaveNothingButMeshesWithoutColliders) {
  WriteFile(folder / "seen.json", R"([{ "name": "far away", "components": [{ "is": "Copies",
    "of": "Assets/Remote/hut.json", "isSolid": false,
    "places": [{ "at": [1, 0, 0], "yaw": 90 }, { "at": [2, 0, 0], "yaw": 90, "scale": 3, "paint": "#00FF00" }] }]}])");
  SceneFiles other{folder, {"seen.json"}};
  auto* first = Scenes::Current().FindByName("far away")->Children().at(0);
  auto* second = Scenes::Current().FindByName("far away")->Children().at(1);
  EXPECT_FALSE(first->GetInTree<ColliderBase>());
  EXPECT_EQ(second->Forward(), Vector3::Right());
  // The factor is compared with the first copy, as both have the same turn but differ in scale and
  // paint.
  EXPECT_EQ(second->LocalScale(), first->LocalScale() * 3);
  auto shown = first->GetAllInTree<MeshRenderer>(), alsoShown = second->GetAllInTree<MeshRenderer>();
  ASSERT_EQ(shown.size(), alsoShown.size());
  // Pointers are compared: the copies must share their meshes, not just have equal ones.
  for (std::size_t i = 0; i < shown.size(); ++i) EXPECT_EQ(shown[i]->GetMesh(), alsoShown[i]->GetMesh());
}

TEST_F(CopiesTest, StillSceneryLeavesOutMovingAndHiddenParts) {
  auto& stall = Template::Parse(R"({"name": "stall", "components": [{"is": "StillScenery"}], "children": [
    {"name": "counter", "components": [{"is": "MeshRenderer"}, {"is": "BoxCollider"}]},
    {"name": "shelf", "position": [0, 1, 0], "components": [{"is": "MeshRenderer"}]},
    {"name": "closed", "active": false, "components": [{"is": "MeshRenderer"}]},
    {"name": "wheel", "components": [{"is": "Animator"}], "children": [
      {"name": "rim", "components": [{"is": "MeshRenderer"}]}, {"name": "hub", "components": [{"is": "MeshRenderer"}]}]}
  ]})")
                    ->Instantiate();
  scene.Frame();
  // Counter and shelf became one renderer on the stall itself.
  EXPECT_EQ(stall.GetAll<MeshRenderer>().size(), 1u);
  // The wheel can turn by itself, so it is kept apart, but its rim and hub are joined with each
  // other.
  EXPECT_EQ(stall.Find("wheel")->GetAll<MeshRenderer>().size(), 1u);
  EXPECT_EQ(stall.Find("closed")->GetAll<MeshRenderer>().size(), 1u);
  // One each for the stall, the wheel and the closed part, so the search includes inactive
  // objects.
  EXPECT_EQ(stall.GetAllInTree<MeshRenderer>().size(), 3u);
}
