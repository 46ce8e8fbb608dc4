#include <gtest/gtest.h>

#include <array>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/bodies/collider_base.h"
#include "engine/bodies/physics.h"
#include "engine/files.h"
#include "engine/json_fields.h"
#include "engine/layers.h"
#include "engine/register.h"
#include "engine/render/matrix.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"
#include "game/data/design/design_manager.h"
#include "game/register.h"
#include "rules/design/housing_design.h"
#include "support/content.h"
#include "ui/register.h"

using namespace Engine;

namespace {

SceneObject& Stand(const std::filesystem::path& file) { return Template::Read(file)->Instantiate(); }

Bounds Measure(SceneObject& tree) {
  Bounds all{Vector3::One() * 1e6f, Vector3::One() * -1e6f};
  for (auto* renderer : tree.GetAllInTree<MeshRenderer>()) {
    auto& object = renderer->Object();
    auto toWorld = Matrix4::At(object.Position(), object.Rotation(), object.Scale());
    for (auto& vertex : renderer->GetMesh()->Vertices()) {
      auto at = toWorld.Point(vertex.position);
      for (int axis : {0, 1, 2}) {
        all.min[axis] = std::min(all.min[axis], at[axis]);
        all.max[axis] = std::max(all.max[axis], at[axis]);
      }
    }
  }
  return all;
}

// Whether a part is the crown of a tree. Hedges also consist of leaves, but are lower.
bool IsCrown(const SceneObject& part) { return part.Name() == "leaves" && part.Position().y > 1.5f; }

// Whether a collider keeps the camera out of this place. Otherwise, a tree would hide players who stand behind it.
bool KeepsCameraOut(const Vector3& place) {
  return !Physics::World().OverlapSphere(place, 0.1f, {.layers = Layers::Current().Bit("CameraOnly")}).empty();
}

struct Models : testing::Test {
  Models() {
    RegisterEngine();
    Tavi::RegisterFramework();
    Game::RegisterCharacter();
    Game::RegisterHousing();
  }
  ContentApp content;
};

}  // namespace

TEST_F(Models, FurnitureFillsTheSpaceThatItsTableStates) {
  content.Await(Game::DesignManager::Init());
  constexpr float Overhang = 0.07f;
  for (auto& item : Game::DesignManager::Item::GetItemDesigns()) {
    auto furniture = Game::DesignManager::FindFurnitureDesign(item->Id);
    if (!furniture) continue;
    auto& tree = Stand("content/remote/" + item->ResourcePath + ".json");
    auto bounds = Measure(tree);
    auto size = furniture->RealSize;
    // The models of pieces for walls lie on their back.
    if (furniture->InstallType == Game::TypeDesign::FurnitureInstallType::Wall) std::swap(size.y, size.z);
    auto middle = tree.Find("F_Area")->Get<BoxCollider>()->Center();
    Vector3 low{-size.x / 2, 0, middle.z - size.z / 2}, high{size.x / 2, size.y, middle.z + size.z / 2};
    for (int axis : {0, 1, 2}) {
      EXPECT_GT(bounds.min[axis], low[axis] - Overhang) << tree.Name() << ", axis " << axis;
      EXPECT_LT(bounds.max[axis], high[axis] + Overhang) << tree.Name() << ", axis " << axis;
      EXPECT_GT(bounds.Size()[axis], size[axis] * 0.75f - 0.02f) << tree.Name() << ", axis " << axis;
    }
    tree.DestroyNow();
  }
}

TEST_F(Models, ThePalmsLeavesGrowOutOfItsStem) {
  auto& palm = Stand("content/remote/Furniture/733001.json");
  EXPECT_LT(Measure(*palm.Find("leaf")).min.y, Measure(*palm.Find("stem")).max.y);
}

TEST_F(Models, PicturesOnBillboardsAndSignsAreUpright) {
  for (std::string file : {"Building/Billboard", "Scene/ZundTower/Sign"}) {
    auto& picture = *Stand("content/remote/" + file + ".json").Find("picture");
    for (auto& vertex : picture.Get<MeshRenderer>()->GetMesh()->Vertices())
      EXPECT_EQ(picture.ToWorld(vertex.position).y > picture.Position().y, vertex.uv.y > 0.5f) << file;
  }
}

TEST_F(Models, BuildingsStandWithinTheirLots) {
  content.Await(Game::DesignManager::Init());
  for (int id = 1; auto building = Game::DesignManager::Building::GetBuildingDesign(id); ++id) {
    auto name = std::to_string(id);
    auto& tree = Stand("content/remote/Building/" + name + "/" + name + ".json");
    auto bounds = Measure(tree);
    float half = std::array{4.f, 6.f, 8.f, 10.f, 15.f}.at(std::size_t(building->SizeId - 1)) + 0.4f;
    EXPECT_LT(std::max({-bounds.min.x, -bounds.min.z, bounds.max.x, bounds.max.z}), half) << tree.Name();
    EXPECT_GT(bounds.min.y, -0.2f) << tree.Name();
    EXPECT_TRUE(tree.Get<BoxCollider>()) << tree.Name();
    for (auto* part : tree.GetAllInTree<MeshRenderer>())
      if (IsCrown(part->Object())) {
        EXPECT_TRUE(KeepsCameraOut(part->Object().Position())) << tree.Name();
      }
    tree.DestroyNow();
  }
}

// Each part of clothes and hair is named after the joint that moves it. Hats, glasses and bags belong to a single joint
// as a whole.
TEST_F(Models, ClothesAndHairFitTheJointsOfTheBody) {
  auto& body = Stand("content/remote/Player/Character.json");
  int count = 0;
  for (std::string folder : {"Hair", "Costume"})
    for (auto& file : std::filesystem::recursive_directory_iterator("content/remote/Player/" + folder)) {
      if (!file.is_regular_file()) continue;
      auto tree = nlohmann::json::parse(ReadFile(file.path()).value());
      for (auto& part : tree["children"]) {
        if (part.contains("components")) continue;
        auto* joint = body.Find(part["name"].get<std::string>());
        ASSERT_TRUE(joint) << file.path() << " hangs on " << part["name"];
        EXPECT_LT(Distance(joint->Position(), ToVector3(part["position"])), 0.001f) << file.path() << part["name"];
      }
      auto* skinned = Stand(file.path()).Get<SkinnedMesh>();
      ASSERT_TRUE(skinned) << file.path();
      std::vector<MeshInstance> parts;
      skinned->AddTo(parts);
      EXPECT_FALSE(parts.empty()) << file.path();
      EXPECT_LE(parts.size(), 10u) << file.path() << " costs too much to draw";
      ++count;
    }
  EXPECT_GT(count, 25);
}
