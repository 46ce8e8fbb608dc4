/*
 * Builds bodies and clothes from templates and checks the mesh instances they hand to the
 * renderer: where they lie, how wide they are, and with which material and layer. Meshes hang on
 * joints that are found by name, so a shirt can follow the skeleton of a body while its layer and
 * visibility stay its own. Blend shapes, cuts and coarser forms are checked through the same list
 * of instances.
 */
#include "engine/world/skinned_mesh.h"

#include <gtest/gtest.h>

#include "core/renderer_ex.h"
#include "engine/log.h"
#include "engine/register.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

// The body has two joints called "spine": the outer one carries the arm, the one below the skin
// carries the meshes. Two slots name the parts "skin" and "face", while belt and buckle belong to
// none.
constexpr const char* Body = R"({ "name": "body", "position": [10, 0, 0], "children": [
  { "name": "spine", "position": [0, 1, 0], "children": [{ "name": "arm", "position": [0.5, 0, 0] }] },
  { "name": "skin",
    "components": [{ "is": "SkinnedMesh", "slots": [{ "parts": ["skin"] }, { "parts": ["face"] }],
      "blendShapes": [{ "changes": [{ "part": "spine", "scale": [3, 1, 1] }] },
                      { "changes": [{ "part": "face", "scale": [2, 2, 2], "shift": [0, 0, 1] }] }],
      "cuts": [{ "part": "skin", "property": "_Cut" }] }],
    "children": [{ "name": "spine", "position": [0, 1, 0], "children": [
      { "name": "skin", "components": [{ "is": "MeshRenderer" }] },
      { "name": "face", "position": [0, 1, 0], "components": [{ "is": "MeshRenderer" }] },
      { "name": "belt", "components": [{ "is": "MeshRenderer", "color": "#FF0000" }] },
      { "name": "buckle", "components": [{ "is": "MeshRenderer", "castsShadow": false }] }] }] }] })";

// Its arm hangs directly below the root, unlike the arm of the body, which is a child of the
// spine. Only the names agree.
constexpr const char* Shirt = R"({ "name": "shirt", "components": [{ "is": "SkinnedMesh" }], "children": [
  { "name": "spine", "position": [0, 1, 0], "children": [{ "name": "top", "components": [{ "is": "MeshRenderer" }] }] },
  { "name": "arm", "position": [0.5, 1, 0], "children": [
    { "name": "sleeve", "position": [0, 0.25, 0], "components": [{ "is": "MeshRenderer" }] }] } ] })";

struct SkinnedMeshTest : testing::Test {
  SceneObject& Make(const char* text) {
    RegisterEngine();
    auto& made = Template::Parse(text)->Instantiate();
    // Compares the pointers, not the texts, so this applies to the constant itself and not to a
    // copy of it.
    if (text == Body) made.GetInTree<SkinnedMesh>()->SetBones(made);
    return made;
  }
  static std::vector<MeshInstance> Shown(SkinnedMesh& mesh) {
    std::vector<MeshInstance> shown;
    // A hidden mesh gives an empty list, the same as one that has nothing left to draw.
    if (mesh.IsPresent()) mesh.AddTo(shown);
    return shown;
  }
  static Vector3 Middle(const MeshInstance& shown) { return shown.matrix.Point(shown.mesh->GetBounds().Center()); }
  // Is 1 without any scaling, so it reads directly as the scale along x.
  static float Width(const MeshInstance& shown) { return shown.matrix.Direction(Vector3::Right()).Length(); }
  TestApp app;
};

}  // namespace

TEST_F(SkinnedMeshTest, ClothesHangOnTheJointsOfTheBodyAndStillBelongToTheirObject) {
  auto& body = Make(Body);
  auto& skin = *body.GetInTree<SkinnedMesh>();
  auto& shirt = Make(Shirt);
  auto& cloth = *shirt.Get<SkinnedMesh>();
  EXPECT_EQ(Middle(Shown(cloth).at(1)), Vector3(0.5f, 1.25f, 0)) << "as it lies in the shop";

  Tavi::RendererEx::SetBones(cloth, body, skin);
  EXPECT_EQ(Middle(Shown(cloth).at(1)), Vector3(10.5f, 1.25f, 0));
  body.Find("arm")->SetLocalRotation(Quaternion::FromEuler(0, 0, 90));
  // The arm is at (10.5, 1, 0) and the sleeve 0.25 above it. Turned by 90 degrees around z, that
  // offset points to negative x, which gives 10.25.
  EXPECT_EQ(Middle(Shown(cloth).at(1)), Vector3(10.25f, 1, 0));

  shirt.SetLayer(5);
  EXPECT_EQ(Shown(cloth).at(0).layers, 1u << 5);
  shirt.SetActive(false);
  EXPECT_TRUE(Shown(cloth).empty());
  shirt.SetActive(true);
  body.Find("arm")->DestroyNow();
  EXPECT_EQ(Shown(cloth).size(), 1u) << "the sleeve has lost its joint";
  Log::SetEnabled(false);
  cloth.SetBones(shirt);
  Log::SetEnabled(true);
  EXPECT_TRUE(Shown(cloth).empty());

  auto& second = *Make(Shirt).Get<SkinnedMesh>();
  auto& third = *Make(Shirt).Get<SkinnedMesh>();
  EXPECT_EQ(Shown(second).at(0).mesh, Shown(third).at(0).mesh) << "drawn together";
}

TEST_F(SkinnedMeshTest, ClothesAddedToAHiddenBodyAreReadyWhenItIsShown) {
  auto& body = Make(Body);
  // All that follows is set while the body is hidden, and none of it may get lost until it is
  // shown.
  body.SetActive(false);
  auto& shirt = Template::Parse(Shirt)->Instantiate(&body);
  auto& cloth = *shirt.Get<SkinnedMesh>();
  Tavi::RendererEx::SetBones(cloth, body, *body.GetInTree<SkinnedMesh>());
  // The shirt has no blend shapes of its own. Shape 0 is the one of the body's skin, which makes
  // the spine three times as wide, and the top that hangs there follows.
  cloth.SetBlendShapeWeight(0, 100);
  cloth.WritableMaterial().SetFloat(IdOf("_ColorOnOff"), 0);
  body.SetActive(true);
  auto shown = Shown(cloth);
  ASSERT_EQ(shown.size(), 2u);
  EXPECT_EQ(Width(shown[0]), 3);
  EXPECT_EQ(shown[1].material->Drawn().grey, 1);
}

TEST_F(SkinnedMeshTest, ABodyHasSurfacesAndShapesOfItsOwn) {
  auto& skin = *Make(Body).GetInTree<SkinnedMesh>();
  // Returns a copy, as the list is gone after the call. If no instance has that name, the result
  // has no mesh, which the checks of the cut rely on.
  auto named = [&](const char* name) -> MeshInstance {
    for (auto& shown : Shown(skin))
      if (shown.material->name == name) return shown;
    return {};
  };
  ASSERT_EQ(Shown(skin).size(), 3u) << "belt and buckle are one";

  skin.WritableMaterial(0).SetColor(IdOf("BodyColorMax"), {1, 0, 0});
  skin.WritableMaterial(1).SetColor(IdOf("BodyColorMax"), {0, 1, 0});
  EXPECT_EQ(named("skin").material->Drawn().color, Color(1, 0, 0));
  EXPECT_EQ(named("face").material->Drawn().color, Color(0, 1, 0));
  // What belongs to no slot has a material without a name and keeps its colour when the slots
  // change theirs.
  EXPECT_EQ(named("").material->Drawn().color, Color::White());

  // Weights are percentages: half of the way from scale 1 to scale 3 is 2. The face gets it too,
  // as both parts hang on the spine.
  skin.SetBlendShapeWeight(0, 50);
  EXPECT_EQ(Width(named("skin")), 2);
  EXPECT_EQ(Width(named("face")), 2);
  skin.SetBlendShapeWeight(0, 0);
  skin.SetBlendShapeWeight(1, 100);
  EXPECT_EQ(Width(named("skin")), 1);
  EXPECT_EQ(Width(named("face")), 2);
  // The face lies at (10, 2, 0), from the body's 10 and twice 1 upwards. The shape shifts it by 1
  // along z.
  EXPECT_EQ(Middle(named("face")), Vector3(10, 2, 1));

  // The cut depends on the value of the property: 0.4 leaves the skin in place, and 0.65 removes
  // it.
  skin.WritableMaterial().SetFloat(IdOf("_Cut"), 0.4f);
  EXPECT_TRUE(named("skin").mesh);
  skin.WritableMaterial().SetFloat(IdOf("_Cut"), 0.65f);
  EXPECT_FALSE(named("skin").mesh);
}

TEST_F(SkinnedMeshTest, OnlyThePartOfAnUnknownShapeIsMissing) {
  // The misspelt shape is intended, so its message is kept out of the log.
  Log::SetEnabled(false);
  auto& hair = Make(R"({ "components": [{ "is": "SkinnedMesh" }], "children": [
    { "components": [{ "is": "MeshRenderer", "shape": "bal" }] },
    { "components": [{ "is": "MeshRenderer", "shape": "sphere" }] }] })");
  Log::SetEnabled(true);
  auto shown = Shown(*hair.Get<SkinnedMesh>());
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0].mesh->Vertices().size(), Mesh::Sphere(0.5f)->Vertices().size());
}

TEST_F(SkinnedMeshTest, OnlyMeshesOfOneColourGetAFormWithoutDetails) {
  auto forms = [&](const char* bandColor) {
    std::string hat = R"({ "components": [{ "is": "SkinnedMesh" }], "children": [
      { "components": [{ "is": "MeshRenderer", "shape": "cone", "radius": 0.1, "color": "#FFFFFF" }] },
      { "components": [{ "is": "MeshRenderer", "shape": "cone", "radius": 0.1, "color": "BAND" }],
        "position": [0, 2, 0] }] })";
    hat.replace(hat.find("BAND"), 4, bandColor);
    int count = 1;
    auto* form = Shown(*Make(hat.c_str()).Get<SkinnedMesh>()).at(0).mesh;
    // The coarsest form returns itself, which ends the chain. Three forms mean that two steps lead
    // to it.
    for (; &form->Coarse() != form; form = &form->Coarse()) ++count;
    return count;
  };
  EXPECT_EQ(forms("#FFFFFF"), 3);
  EXPECT_EQ(forms("#FF0000"), 2) << "the band would get lost";
}
