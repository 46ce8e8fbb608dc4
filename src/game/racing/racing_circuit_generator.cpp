/*
 * Turns a list of straights and bends into a drivable track. The pieces are child objects, and
 * their order is the order of the road: GenerateSpline lays them out as one spline, and
 * GenerateMesh cuts that spline into chunks. Each chunk gets its own colliders, while what is
 * drawn is gathered in strips over several chunks. The signs need the positions that
 * GenerateSpline gives to the pieces, and the objects beside the road are measured along the
 * finished spline.
 */
#include "game/racing/racing_circuit_generator.h"

#include <functional>

#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/assets/assets.h"
#include "engine/bodies/collider_base.h"
#include "engine/layers.h"
#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "engine/text_format.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/world_text.h"

namespace Game {

using Engine::SceneObject;
using Engine::Vector3;
using Tavi::Constant;
using Row = RacingRoadChunk::Row;

// ---------- pieces ----------

void RacingCircuitGeneratorRoad::InitStraight(int id, float length) {
  Id = id;
  Type = RoadType::Straight;
  StraightLength = length;
  OnCreate();
}

void RacingCircuitGeneratorRoad::InitCorner(int id, float angle, float radius) {
  Id = id;
  Type = RoadType::Corner;
  CornerAngle = angle;
  CornerRadius = radius;
  OnCreate();
}

// Both Init methods fill the fields first and then call this to bring them into range. A straight
// of 4 m becomes one of 10 m, and a bend loses any straight length.
void RacingCircuitGeneratorRoad::OnCreate() {
  constexpr float shortest = 10;
  if (Type == RoadType::Corner)
    StraightLength = 0;
  else
    CornerAngle = CornerRadius = 0, StraightLength = std::max(StraightLength, shortest);
}

std::vector<RacingCircuitGeneratorRoad*> RacingCircuitGenerator::Pieces() const {
  std::vector<RacingCircuitGeneratorRoad*> pieces;
  for (auto* child : Object().Children())
    if (auto* piece = child->Get<RacingCircuitGeneratorRoad>()) pieces.push_back(piece);
  return pieces;
}

// Counts on from the highest id, so gaps stay unused: after 1, 2 and 5 comes 6. The first piece
// gets 1.
int RacingCircuitGenerator::GetNextRoadId() const {
  int last = 0;
  for (auto* piece : Pieces()) last = std::max(last, piece->Id);
  return last + 1;
}

RacingCircuitGeneratorRoad& RacingCircuitGenerator::AddRoad(int id) {
  return SceneObject::Create(Engine::Format("road {0}", id), &Object()).Add<RacingCircuitGeneratorRoad>();
}

void RacingCircuitGenerator::AddRoadStraight(float length, std::optional<int> siblingIndex) {
  int id = GetNextRoadId();
  auto& road = AddRoad(id);
  road.InitStraight(id, length);
  if (siblingIndex) road.Object().SetSiblingIndex(*siblingIndex);
  GenerateSpline();
}

void RacingCircuitGenerator::AddRoadCorner(float angle, float radius) {
  int id = GetNextRoadId();
  AddRoad(id).InitCorner(id, angle, radius);
  GenerateSpline();
}

// Lays the whole road anew, since a piece that is added or inserted shifts those after it.
// `begins` has the same order as `pieces` and is relative to the generator.
void RacingCircuitGenerator::GenerateSpline() {
  auto pieces = Pieces();
  std::vector<RacingRoadPiece> shapes;
  for (auto* piece : pieces) shapes.push_back(*piece);
  auto road = LayRoad(shapes, tangentIn, tangentOut);
  for (std::size_t i = 0; i < pieces.size(); ++i) pieces[i]->Object().SetPosition(Object().Position() + road.begins[i]);
  splineContainer->SetWay(std::move(road.way));
}

// ---------- meshes ----------

// A surface that grows by a chunk of the road at a time, with two vertices in each row. The texture covers one chunk.
struct RacingCircuitGenerator::Strip {
  using Edge = std::function<Vector3(const Row&)>;
  static Edge At(float aside, float lift = 0) {
    return [=](const Row& row) { return row.At(aside) + Vector3(0, lift, 0); };
  }

  // Appends one chunk behind those already in the strip, hence the offset `first` in the indices.
  // The first two triangles are 0, 2, 1 and 1, 2, 3, the next two 2, 4, 3 and 3, 4, 5. Which edge
  // is left and which is right decides the side that the surface faces. `origin` is subtracted for
  // meshes whose object stands at the chunk's beginning.
  void Add(const RacingRoadChunk& chunk, const Edge& left, const Edge& right, const Vector3& origin = {}) {
    constexpr int last = RacingRoadChunk::Rows - 1;
    auto first = std::uint32_t(vertices.size());
    if (!first) vertices.reserve(capacity);
    for (int j = 0; j <= last; ++j) {
      auto& row = chunk.rows[std::size_t(j)];
      float v = float(j) / last;
      vertices.push_back({left(row) - origin, row.up, {0, v}});
      vertices.push_back({right(row) - origin, row.up, {1, v}});
    }
    for (std::uint32_t j = 0; j < last; ++j)
      for (std::uint32_t corner : {0, 2, 1, 1, 2, 3}) indices.push_back(first + 2 * j + corner);
  }
  std::shared_ptr<const Engine::Mesh> Build() {
    auto mesh = std::make_shared<Engine::Mesh>(std::move(vertices), std::move(indices));
    // Leaves the strip empty, so that it can collect the next chunks.
    vertices.clear(), indices.clear();
    return mesh;
  }

  std::size_t capacity = 2 * RacingRoadChunk::Rows;
  std::vector<Engine::Vertex> vertices{};
  std::vector<std::uint32_t> indices{};
};

// The meshes that are drawn. Each covers ten chunks, since a draw call costs the same, however large its mesh is.
struct RacingCircuitGenerator::Looks {
  // The field needs the most strips in a chunk: one on each side of the road, and one for each
  // slope.
  static constexpr int Chunks = 10, MostStrips = 4;
  struct Look {
    const char* name;
    std::shared_ptr<Engine::Material> material = std::make_shared<Engine::Material>();
    Strip strip{.capacity = 2 * RacingRoadChunk::Rows * Chunks * MostStrips};
  };
  Look road{"road surface"}, field{"field surface"}, fence{"fence"};

  void Draw(SceneObject& target) {
    for (auto* look : {&road, &field, &fence}) {
      auto& renderer = SceneObject::Create(look->name, &target).Add<Engine::MeshRenderer>();
      renderer.SetMesh(look->strip.Build());
      renderer.SetSharedMaterial(look->material);
      renderer.castsShadow = false;
    }
  }
};

// Loops over a copy of the list, since destroying a child changes the original. `target` must not
// be the generator's own object, or the pieces of the road would be destroyed, too.
void RacingCircuitGenerator::RemoveMesh() {
  for (auto* child : std::vector(target->Children())) child->DestroyNow();
}

// The picture may arrive after the meshes have been drawn. It still shows, because the renderers
// share the material that is changed here. Without a key, the material stays plain.
void RacingCircuitGenerator::LoadPicture(const std::string& key, std::shared_ptr<Engine::Material> material) {
  if (key.empty()) return;
  Engine::Assets::Load<Engine::Texture>(key)
      .Subscribe([=](const std::shared_ptr<const Engine::Texture>& loaded) {
        material->SetMainTexture(std::const_pointer_cast<Engine::Texture>(loaded));
      })
      .AddTo(this);
}

// A layer that only collides with cars. Otherwise, each physics step would compare thousands of walls with the road and
// with each other.
static int WallLayer() {
  int walls = Engine::Layers::Current().Number("RacingWall");
  auto& layers = Engine::Physics::World().layers;
  for (int other = 0; other < 32; ++other) layers.SetCollide(walls, other, other == Constant::Layer::Character());
  return walls;
}

void RacingCircuitGenerator::GenerateMesh() {
  wallLayer = WallLayer();
  RemoveMesh();
  target->SetActive(false);  // so that each collider is made once, when it is complete
  GenerateSpline();
  Looks looks;
  LoadPicture(roadMaterial, looks.road.material);
  LoadPicture(fieldMaterial, looks.field.material);
  LoadPicture(fenceMaterial, looks.fence.material);
  int count = RacingRoadChunk::Count(splineContainer->Way());
  for (int i = 0; i < count; ++i) {
    GenerateChunk(i, looks);
    // Hands over the gathered strips after ten chunks, and after the last one, so that no rest is
    // lost: 23 chunks are drawn as 10, 10 and 3.
    if ((i + 1) % Looks::Chunks == 0 || i + 1 == count) looks.Draw(*target);
  }
  if (useCornerGuide) GenerateCornerGuides();
  target->SetActive(true);
}

void RacingCircuitGenerator::GenerateChunk(int number, Looks& looks) {
  RacingRoadChunk chunk(splineContainer->Way(), number);
  // With the default widths, the road reaches 10 m to each side of the middle and the field 20 m.
  float edge = roadWidth / 2, outside = edge + fieldWidth;
  Vector3 origin = chunk.rows[0].middle;
  auto& object = SceneObject::Create(std::to_string(number), target);
  object.SetLocalPosition(origin);
  auto lay = [&](const char* name, const char* tag, Strip& drawn, float left, float right) {
    // The drawn strip spans several chunks and stays in the coordinates of `target`. The solid one
    // belongs to the chunk's object, which stands at `origin`, so `origin` is taken off its
    // vertices.
    drawn.Add(chunk, Strip::At(left), Strip::At(right));
    Strip solid;
    solid.Add(chunk, Strip::At(left), Strip::At(right), origin);
    auto& part = SceneObject::Create(name, &object);
    part.SetTag(tag);
    part.Add<Engine::MeshCollider>().SetMesh(solid.Build());
  };
  lay("Road", Constant::Tag::RacingRoad, looks.road.strip, -edge, edge);
  lay("FieldLeft", "", looks.field.strip, -outside, -edge);
  lay("FieldRight", "", looks.field.strip, edge, outside);
  // One wall on each side between two neighbouring rows, so that the walls follow a bend in short,
  // straight parts.
  for (std::size_t j = 1; j < chunk.rows.size(); ++j)
    for (float side : {-outside, outside})
      GenerateCollider(object, chunk.rows[j - 1].At(side) - origin, chunk.rows[j].At(side) - origin, side > 0);
  AddSurroundings(chunk, looks);
}

// The fence stands where cars are held back. Beyond it, a slope leads down to the land.
void RacingCircuitGenerator::AddSurroundings(const RacingRoadChunk& chunk, Looks& looks) const {
  constexpr float height = 0.9f, bank = 14, land = -0.5f;
  constexpr float give = 1.6f;  // how far a boosted car gets into a wall
  // The walls are centred on the field's outer edge, so their inner face is half a thickness
  // further in. With the default widths, that is 20 - 2 = 18 m from the middle, and the fence
  // stands at 19.6 m.
  float outside = roadWidth / 2 + fieldWidth, at = outside - WallThickness / 2 + give;
  // The left fence runs from top to bottom and the right one from bottom to top. Together with the
  // road, this goes from left to right through a trough, so both face the cars.
  looks.fence.strip.Add(chunk, Strip::At(-at, height), Strip::At(-at));
  looks.fence.strip.Add(chunk, Strip::At(at), Strip::At(at, height));
  // The foot of the slope has a fixed height, however high the road is at that place.
  auto foot = [=](float aside) { return [=](const Row& row) { return Tavi::ValueEx::SetY(row.At(aside), land); }; };
  looks.field.strip.Add(chunk, foot(-outside - bank), Strip::At(-outside));
  looks.field.strip.Add(chunk, Strip::At(outside), foot(outside + bank));
}

void RacingCircuitGenerator::GenerateCollider(SceneObject& parent, const Vector3& point1, const Vector3& point2,
                                              bool isRight) const {
  constexpr float height = 20;
  auto& wall = SceneObject::Create("collider", &parent);
  wall.SetLayer(wallLayer);
  wall.SetTag(isRight ? Constant::Tag::RacingWallRight : Constant::Tag::RacingWallLeft);
  float length = (point2 - point1).Length();
  wall.SetLocalPosition(point1);
  Vector3 way = point2 - point1;
  // Keeps the wall upright where the road climbs. `length` still includes the climb.
  way.y = 0;
  // The wall's forward direction has to run along the track: the player's controller uses it to
  // find the wall furthest ahead, and the wall's right to tell the way out. Points that lie on top
  // of each other give no direction.
  if (way.Length() > 1e-5f) wall.SetRotation(Engine::Quaternion::LookRotation(way));
  auto& box = wall.Add<Engine::BoxCollider>();
  box.SetSize({WallThickness, height, length});
  // The box begins at `point1` and stands on it, instead of having its middle there.
  box.SetCenter({0, height / 2, length / 2});
  box.SetIsTrigger(true);
}

// Hangs a numbered sign above the road at the beginning of each bend.
void RacingCircuitGenerator::GenerateCornerGuides() {
  constexpr float height = 10;
  if (!cornerGuide) return;
  int count = 0;
  const SceneObject* before = nullptr;
  for (auto* child : Object().Children()) {
    auto* piece = child->Get<RacingCircuitGeneratorRoad>();
    // Holds the child before this one, or null if that wasn't a piece. A bend at the very
    // beginning therefore gets no sign, as there is no piece to take the direction of approach
    // from.
    auto* last = std::exchange(before, piece ? child : nullptr);
    if (!last || !piece || piece->Type != RacingRoadPiece::RoadType::Corner) continue;
    Vector3 at = piece->Object().Position(), way = Tavi::ValueEx::SetZeroY(at - last->Position());
    auto& guide = cornerGuide->Copy(target);
    guide.SetPose(at + Vector3(0, height, 0),
                  Engine::Quaternion::FromEuler(0, Engine::SignedAngle(Vector3::Forward(), way, Vector3::Up()), 0));
    // The number only goes up for signs that have a label.
    if (auto* label = guide.GetInTree<Engine::WorldText>()) label->text = std::to_string(++count);
    for (auto [name, isMeant] : {std::pair("left", piece->CornerAngle < 0), {"right", piece->CornerAngle >= 0}})
      if (auto* arrow = guide.Find(name)) arrow->SetActive(isMeant);
    guide.SetActive(true);
  }
}

// ---------- beside the road ----------

void RacingRoadside::OnCreate() {
  auto& way = circuit->Way();
  float length = way.Way().Length(), end = to > 0 ? to : length;
  // The end itself is left out: from 0 to 100 with a step of 20, the places are at 0, 20, 40, 60
  // and 80.
  for (float at = from; at < end; at += every)
    for (float side : {1.f, -1.f}) {
      if (side < 0 && !isOnBothSides) continue;
      auto place = way.At(at / length);
      float heading = Engine::SignedAngle(Vector3::Forward(), Tavi::ValueEx::SetZeroY(place.forward), Vector3::Up());
      auto& stand = places.emplace_back();
      // Up crossed with forward points to the right of the track, so a `side` of -1 puts the place
      // on the left.
      stand.at = place.position + Engine::Cross(place.up, place.forward) * (aside * side);
      // Half a turn on the left side keeps the road on the template's left there, too.
      stand.yaw = side < 0 ? heading + 180 : heading;
    }
  Copies::OnCreate();
}

}  // namespace Game
