#include "tools/pictures/studio.h"

#include <limits>
#include <nlohmann/json.hpp>
#include <span>
#include <stdexcept>

#include "engine/files.h"
#include "engine/render/frame.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/text_layout.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/mesh_renderer.h"

using namespace Engine;

namespace {

// Each pixel is the mean of this many on a side.
constexpr int Finer = 4;
// Models are scaled to this half height, and seen from this far, so that shadows and edges look alike on all.
constexpr float HalfHeight = 5, Distance = 28;
// Layers of a picture's meshes.
constexpr unsigned Plain = 1, Tinted = 2;

// What a model does in the game is nothing to a picture.
void KeepLooks(nlohmann::json& object) {
  if (object.contains("components"))
    std::erase_if(object["components"].get_ref<nlohmann::json::array_t&>(),
                  [](auto& component) { return component["is"] != "MeshRenderer"; });
  if (!object.contains("children")) return;
  for (auto& child : object["children"]) KeepLooks(child);
}

template <class Visit>
void EachCorner(std::span<const MeshInstance> meshes, const Matrix4& view, Visit visit) {
  for (auto& instance : meshes) {
    auto toView = view * instance.matrix;
    for (auto& vertex : instance.mesh->Vertices()) visit(toView.Point(vertex.position));
  }
}

struct Range {
  float min = std::numeric_limits<float>::max(), max = -min;
  void Add(float value) { min = std::min(min, value), max = std::max(max, value); }
  float Middle() const { return (min + max) / 2; }
  float Half() const { return (max - min) / 2; }
};

// Scales the models, and finds the place and angle from which those before the backdrop fill the picture.
CameraView Fit(std::vector<MeshInstance>& meshes, std::size_t backdrop, const Picture& picture) {
  auto rotation = Quaternion::FromEuler(picture.pitch, 180 + picture.yaw, 0);
  float aspect = picture.size.x / picture.size.y;
  Range x, y, z;
  std::span subject(meshes.data(), backdrop);
  EachCorner(subject, Matrix4::View({}, rotation), [&](const Vector3& at) { x.Add(at.x), y.Add(at.y), z.Add(at.z); });
  float scale = meshes.empty() ? 1 : HalfHeight / std::max(y.Half(), x.Half() / aspect);
  for (auto& instance : meshes) instance.matrix = Matrix4::At({}, {}, Vector3::One() * scale) * instance.matrix;
  Vector3 middle = meshes.empty() ? Vector3() : Vector3{x.Middle(), y.Middle(), z.Middle()} * scale;
  float tangent = 0.1f;
  // What is near looks larger: move until both sides have the same margin.
  for (int step = 0; step < 4 && !meshes.empty(); ++step) {
    Range across, up;
    auto view = Matrix4::View(rotation * (middle - Vector3::Forward() * Distance), rotation);
    EachCorner(subject, view, [&](const Vector3& at) { across.Add(at.x / at.z), up.Add(at.y / at.z); });
    middle += Vector3{across.Middle(), up.Middle(), 0} * Distance;
    tangent = std::max(up.Half(), across.Half() / aspect) / (1 - 2 * picture.margin);
  }
  CameraView view;
  view.view = Matrix4::View(rotation * (middle - Vector3::Forward() * Distance), rotation);
  view.projection = Matrix4::Perspective(2 * std::atan(tangent) * RadToDeg, aspect, 1, 400);
  view.skyColor = picture.sky;
  view.background = picture.sky.a > 0 ? Background::Sky : Background::Plain;
  return view;
}

// The finer picture's colours are already multiplied with their alpha.
std::shared_ptr<Texture> Shrink(const Texture& fine) {
  auto small = std::make_shared<Texture>(fine.Width() / Finer, fine.Height() / Finer);
  for (int y = 0; y < small->Height(); ++y)
    for (int x = 0; x < small->Width(); ++x) {
      Color sum = Color::Clear();
      for (int i = 0; i < Finer * Finer; ++i) {
        auto color = fine.GetPixel(x * Finer + i % Finer, y * Finer + i / Finer);
        sum = {sum.r + color.r, sum.g + color.g, sum.b + color.b, sum.a + color.a};
      }
      if (sum.a > 0) small->SetPixel(x, y, {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / (Finer * Finer)});
    }
  return small;
}

std::shared_ptr<const Material> Flat(const Color& color) {
  auto material = std::make_shared<Material>(color);
  material->lit = false;
  return material;
}

}  // namespace

Studio::Studio(std::vector<std::filesystem::path> folders, const std::vector<Picture>& all)
    : folders(std::move(folders)), all(all) {}

std::shared_ptr<Texture> Studio::Take(const Picture& picture) {
  return Draw(picture, picture.tint.empty() ? Show::All : Show::Untinted);
}

std::shared_ptr<Texture> Studio::TakeTint(const Picture& picture) {
  auto look = Draw(picture, Show::All), mask = Draw(picture, Show::Mask);
  for (int y = 0; y < look->Height(); ++y)
    for (int x = 0; x < look->Width(); ++x) {
      auto cover = mask->GetPixel(x, y);
      float alpha = cover.r * cover.a;
      look->SetPixel(x, y, alpha > 0 ? look->GetPixel(x, y).WithAlpha(alpha) : Color::Clear());
    }
  return look;
}

std::shared_ptr<Texture> Studio::TakeMask(const Picture& picture) { return Draw(picture, Show::Mask); }

std::string Studio::ReadModel(const std::string& of) const {
  for (auto& folder : folders)
    for (auto ending : {".json", ""})
      if (auto text = ReadFile(folder / (of + ending))) return *text;
  throw std::runtime_error("there is no model " + of);
}

SceneObject& Studio::Make(const std::string& of) const {
  auto tree = nlohmann::json::parse(ReadModel(of));
  KeepLooks(tree);
  return Template::Parse(tree.dump(), of)->Instantiate();
}

void Studio::PutOn(SceneObject& figure, const std::string& clothes) const {
  auto& worn = Make(clothes);
  for (auto* part : std::vector(worn.Children()))
    if (auto* joint = figure.Find(part->Name())) {
      part->SetParent(joint, false);
      part->SetLocalPosition({});
    }
  worn.DestroyNow();
}

void Studio::Stand(const Model& model) {
  auto& root = Make(model.of);
  roots.push_back(&root);
  root.SetPose(model.at, Quaternion::FromEuler(0, model.yaw, 0));
  root.SetLocalScale(model.scale);
  for (auto& clothes : model.wears) PutOn(root, clothes);
  for (auto& turn : model.turns) {
    auto* joint = root.Find(turn.joint);
    if (!joint) throw std::runtime_error(model.of + " has no joint " + turn.joint);
    joint->SetLocalRotation(Quaternion::FromEuler(turn.by));
  }
  if (model.only.empty()) return;
  auto* only = root.Find(model.only);
  for (auto* renderer : root.GetAllInTree<MeshRenderer>())
    if (!only || !renderer->Object().IsDescendantOf(*only)) renderer->Object().SetActive(false);
}

void Studio::Clear() {
  for (auto* root : std::exchange(roots, {})) root->DestroyNow();
}

void Studio::AddModels(Frame& frame, const Picture& picture, Show show) {
  static const auto white = Flat(Color::White()), black = Flat(Color::Black());
  for (auto* renderer : MeshRenderer::AllPresent()) {
    auto& object = renderer->Object();
    bool isTinted = object.Name() == picture.tintedModelParts && (!picture.tint.empty() || picture.hasMask);
    if (isTinted && show == Show::All) renderer->WritableMaterial().SetMainColor(Color::White());
    auto* material = show == Show::Mask ? (isTinted ? white : black).get() : &renderer->GetMaterial();
    frame.meshes.push_back({renderer->GetMesh().get(), material,
                            Matrix4::At(object.Position(), object.Rotation(), object.Scale()),
                            isTinted ? Tinted : Plain, renderer->castsShadow});
  }
}

const Picture& Studio::Find(const std::string& name) const {
  for (auto& picture : all)
    if (picture.name == name) return picture;
  throw std::runtime_error("there is no picture " + name);
}

void Studio::AddPieces(Frame& frame, const Picture& picture, Show show) {
  auto& canvas = frame.canvas;
  auto before = canvas.GetTransform();
  for (auto& piece : picture.pieces) {
    if (piece.tinted && show == Show::Untinted) continue;
    bool isCut = !(piece.cutFrom == piece.cutTo);
    if (isCut) canvas.PushMask({piece.cutFrom * picture.size, (piece.cutTo - piece.cutFrom) * picture.size});
    canvas.SetTransform(before * Transform2D::At(piece.at * picture.size, piece.turn));
    AddPiece(frame, piece, piece.size * picture.size, show);
    canvas.SetTransform(before);
    if (isCut) canvas.PopMask();
  }
}

void Studio::AddPiece(Frame& frame, const Piece& piece, Vector2 size, Show show) {
  auto& canvas = frame.canvas;
  auto color = show != Show::Mask ? piece.color : piece.tinted ? Color::White() : Color::Black();
  color.a = piece.color.a;
  if (!piece.of.empty()) {
    auto& other = Find(piece.of);
    canvas.SetTransform(canvas.GetTransform() * Transform2D::At(size * -0.5f, 0, size / other.size));
    return AddPieces(frame, other, show);
  }
  if (!piece.text.empty()) {
    auto middle = TextAlign::Middle;
    TextStyle style{.size = size.y, .bold = true, .wraps = false, .horizontal = middle, .vertical = middle};
    return canvas.Text(TextLayout(piece.text, style, size), size * -0.5f, color);
  }
  PanelStyle style{.color = color, .radius = std::min(size.x, size.y) / 2 * piece.radius};
  if (piece.outline > 0) {
    style.color = color.WithAlpha(0);
    style.outline = piece.outline;
    style.outlineColor = color;
  }
  canvas.Panel({size * -0.5f, size}, style);
}

std::shared_ptr<Texture> Studio::Draw(const Picture& picture, Show show) {
  for (auto& model : picture.models) Stand(model);
  auto backdrop = MeshRenderer::AllPresent().size();
  for (auto& model : picture.backdrop) Stand(model);
  Frame frame;
  AddModels(frame, picture, show);
  frame.cameras = {Fit(frame.meshes, backdrop, picture)};
  if (show == Show::Untinted) frame.cameras[0].cullingMask = Plain;
  auto ground = Mesh::Plane({400, 400});
  Material groundLook(picture.ground);
  if (picture.ground.a > 0)
    frame.meshes.push_back({ground.get(), &groundLook, Matrix4::At({0, -0.02f, 0}), Plain, false});
  frame.sun.direction = Quaternion::FromEuler(0, 180 + picture.yaw, 0) * Vector3{-0.5f, -0.8f, 0.65f};
  frame.sun.shadowStrength = 0.7f;
  frame.ambient = {0.56f, 0.55f, 0.56f};
  frame.canvas.SetTransform(Transform2D::At({}, 0, {float(Finer), float(Finer)}));
  AddPieces(frame, picture, show);
  renderer.Draw(frame, int(picture.size.x) * Finer, int(picture.size.y) * Finer);
  Clear();
  return Shrink(*renderer.ReadBack());
}
