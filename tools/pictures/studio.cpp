/*
 * Turns the description of a picture into a texture. `Draw` is the centre: it lets the models
 * stand in the running game, collects their meshes, finds a camera, lays the flat pieces over
 * them, renders everything enlarged, removes the models and shrinks the result. What differs
 * between a whole picture, one without tinted parts and a mask is passed along as `Show`. Meshes
 * are collected from whatever is present, so the objects in `roots` must be gone before the next
 * picture is set up.
 */
#include "tools/pictures/studio.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <nlohmann/json.hpp>
#include <span>
#include <stdexcept>

#include "core/constant.h"
#include "engine/animation/animator.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/render/frame.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/text_layout.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/template_parts.h"
#include "engine/world/scene_view.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"
#include "game/data/design/design_manager.h"
#include "game/data/model/user_model.h"
#include "game/register.h"
#include "ui/register.h"

using namespace Engine;

namespace {

// Pictures are drawn this many times larger, then shrunk, which smooths their edges. Limited by the largest texture.
int FinerThan(const Picture& picture) {
  // The larger side may be at most `Texture::MaxSize`. Beyond that the factor would be 0, and
  // `Shrink` divides by it.
  return std::min(4, int(Texture::MaxSize / std::max(picture.size.x, picture.size.y)));
}
// All models are scaled to this half height, and seen from this distance, so that shadows and edges look alike.
constexpr float HalfHeight = 5, Distance = 28;
// Layers of a picture's meshes.
constexpr unsigned Plain = 1, Tinted = 2;
// The layer of models that may be cut off by the picture's edge.
constexpr int Backdrop = 20;

// Only keeps components that are visible, since a picture doesn't need the game's logic.
void KeepLooks(nlohmann::json& object) {
  // This works on the JSON before objects are made from it, so the removed components never come
  // to life.
  if (object.contains("components"))
    std::erase_if(object["components"].get_ref<nlohmann::json::array_t&>(), [](auto& component) {
      return component["is"] != "MeshRenderer" && component["is"] != "SkinnedMesh" && component["is"] != "Copies";
    });
  if (!object.contains("children")) return;
  for (auto& child : object["children"]) KeepLooks(child);
}

// Visits every vertex, not just the corners of bounding boxes, with its position as seen from
// `view`.
template <class Visit>
void EachCorner(std::span<const MeshInstance> meshes, const Matrix4& view, Visit visit) {
  for (auto& instance : meshes) {
    auto toView = view * instance.matrix;
    for (auto& vertex : instance.mesh->Vertices()) visit(toView.Point(vertex.position));
  }
}

struct Range {
  // Starts inside out, so that the first value sets both ends. `Middle` and `Half` mean nothing
  // before that.
  float min = std::numeric_limits<float>::max(), max = -min;
  void Add(float value) { min = std::min(min, value), max = std::max(max, value); }
  float Middle() const { return (min + max) / 2; }
  float Half() const { return (max - min) / 2; }
};

void Scale(std::vector<MeshInstance>& meshes, float scale) {
  // The scaling is applied after each instance's own matrix, so distances from the world's origin
  // grow along with the sizes.
  for (auto& instance : meshes) instance.matrix = Matrix4::At({}, {}, Vector3::One() * scale) * instance.matrix;
}

// The camera for a map. North is up, and the scale is the same everywhere.
CameraView FromAbove(std::vector<MeshInstance>& meshes, const Picture& picture) {
  // The wanted height becomes the 10 units that the camera sees: for 50 metres, the scale is 2 * 5
  // / 50 = 0.2.
  Scale(meshes, 2 * HalfHeight / picture.metres);
  CameraView view;
  view.view = Matrix4::View(Vector3::Up() * Distance, Quaternion::FromEuler(90, 0, 0));
  view.projection = Matrix4::Orthographic(HalfHeight, picture.size.x / picture.size.y, 1, 2 * Distance);
  view.background = Background::Plain;
  return view;
}

// Scales the models, and finds the camera with which the subject fills the picture. Meshes from the index `backdrop` on
// don't belong to the subject.
CameraView Fit(std::vector<MeshInstance>& meshes, std::size_t backdrop, const Picture& picture) {
  auto rotation = Quaternion::FromEuler(picture.pitch, 180 + picture.yaw, 0);
  float aspect = picture.size.x / picture.size.y;
  Range x, y, z;
  std::span subject(meshes.data(), backdrop);
  // The camera stays at the origin here, so the ranges are measured along its axes. `middle` is
  // therefore in camera space too, and needs `rotation` to become a place in the world.
  EachCorner(subject, Matrix4::View({}, rotation), [&](const Vector3& at) { x.Add(at.x), y.Add(at.y), z.Add(at.z); });
  // Whichever of height and width is the tighter fit decides. With half sizes of 2 across and 1 up
  // in a square picture, the scale is 5 / 2 = 2.5.
  float scale = meshes.empty() ? 1 : HalfHeight / std::max(y.Half(), x.Half() / aspect);
  Scale(meshes, scale);
  // The ranges were measured before `Scale`, so their middle has to be scaled as well.
  Vector3 middle = meshes.empty() ? Vector3() : Vector3{x.Middle(), y.Middle(), z.Middle()} * scale;
  // Only used if there are no meshes, since the loop below then doesn't run.
  float tangent = 0.1f;
  // Near things look larger, so the camera moves until the margins on both sides are the same.
  for (int step = 0; step < 4 && !meshes.empty(); ++step) {
    Range across, up;
    auto view = Matrix4::View(rotation * (middle - Vector3::Forward() * Distance), rotation);
    EachCorner(subject, view, [&](const Vector3& at) { across.Add(at.x / at.z), up.Add(at.y / at.z); });
    // `across` and `up` are slopes, which `Distance` turns into a shift at the subject's middle:
    // 0.02 becomes 0.56 units. Nearer and farther points shift by other amounts on the picture, so
    // one step isn't exact and the next one measures again.
    middle += Vector3{across.Middle(), up.Middle(), 0} * Distance;
    // The margin is taken off on both sides: at 0.05, the subject gets 90% of the picture. It must
    // stay below 0.5.
    tangent = std::max(up.Half(), across.Half() / aspect) / (1 - 2 * picture.margin);
  }
  CameraView view;
  view.view = Matrix4::View(rotation * (middle - Vector3::Forward() * Distance), rotation);
  view.projection = Matrix4::Perspective(2 * std::atan(tangent) * RadToDeg, aspect, 1, 400);
  view.skyColor = picture.sky;
  view.background = picture.sky.a > 0 ? Background::Sky : Background::Plain;
  return view;
}

// The colours of `fine` are premultiplied with alpha.
std::shared_ptr<Texture> Shrink(const Texture& fine, int times) {
  auto small = std::make_shared<Texture>(fine.Width() / times, fine.Height() / times);
  for (int y = 0; y < small->Height(); ++y)
    for (int x = 0; x < small->Width(); ++x) {
      Color sum = Color::Clear();
      for (int i = 0; i < times * times; ++i) {
        auto color = fine.GetPixel(x * times + i % times, y * times + i / times);
        sum = {sum.r + color.r, sum.g + color.g, sum.b + color.b, sum.a + color.a};
      }
      // Dividing by the summed alpha undoes the premultiplication, so clear pixels don't darken an
      // edge. One opaque red pixel among three clear ones gives pure red with an alpha of 1/4.
      if (sum.a > 0) small->SetPixel(x, y, {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / (times * times)});
    }
  return small;
}

std::shared_ptr<const Material> Flat(const Color& color) {
  auto material = std::make_shared<Material>(color);
  material->lit = false;
  return material;
}

}  // namespace

// `all` is kept as a reference, so the caller's list must outlive the studio. The types are
// registered before the design tables are loaded, and the constructor waits for these because
// `LooksOf` reads them.
Studio::Studio(std::vector<std::filesystem::path> folders, const std::vector<Picture>& all)
    : folders(std::move(folders)), all(all) {
  RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterCharacter();
  Game::RegisterHousing();
  content.Await(Game::DesignManager::Init());
}

std::shared_ptr<Texture> Studio::Take(const Picture& picture) {
  return Draw(picture, picture.tint.empty() ? Show::All : Show::Untinted);
}

// Draws the same scene twice, so that the pixels of both textures match. The mask is white where
// tinted parts are visible and black where others cover them. Its red value thus becomes the
// alpha: an opaque edge pixel that is half white keeps its colour with an alpha of 0.5.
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

// The order of the folders counts more than the ending: an exact name in an earlier folder wins
// over a ".json" file in a later one.
std::filesystem::path Studio::Find(const std::string& model) const {
  for (auto& folder : folders)
    for (auto ending : {".json", ""})
      if (std::filesystem::is_regular_file(folder / (model + ending))) return folder / (model + ending);
  throw std::runtime_error("there is no model " + model);
}

SceneObject& Studio::Make(const Model& model) const {
  auto file = Find(model.of);
  auto tree = ParseWithParts(ReadFile(file).value(), file.generic_string());
  // A file may hold a bare list of objects. It gets a root here, since the steps below expect an
  // object with "children".
  if (tree.is_array()) tree = {{"children", std::move(tree)}};
  KeepLooks(tree);
  // `only` takes precedence over `without`. Names are compared with the root's direct children
  // alone, and whatever is below these stays or goes with them.
  if (!model.only.empty() || !model.without.empty())
    std::erase_if(tree["children"].get_ref<nlohmann::json::array_t&>(), [&](auto& child) {
      auto name = child.value("name", "");
      return model.only.empty() ? std::ranges::find(model.without, name) != model.without.end() : name != model.only;
    });
  return Template::Parse(tree.dump(), model.of)->Instantiate();
}

// The looks that the model names. For all other types, the first that is in the design tables.
static std::vector<Game::AppearancePtr> LooksOf(const Model& model) {
  // If two ids have the same type, the later one wins. Ids that aren't in the tables are skipped,
  // and their types are filled like the others that are missing.
  std::map<Game::TypeDesign::AppearanceType, Game::DesignPtr<Game::CharacterAppearanceDesign>> chosen;
  for (int id : model.looks)
    if (auto design = Game::DesignManager::GetCharacterAppearanceDesign(id)) chosen[design->Type] = design;
  for (auto& design : Game::DesignManager::GetCharacterAppearanceDesigns()) chosen.try_emplace(design->Type, design);
  std::vector<Game::AppearancePtr> looks;
  for (auto& [type, design] : chosen)
    looks.push_back(std::make_shared<Game::CharacterAppearanceModel>(design, design->Color));
  return looks;
}

static bool IsPerson(const Model& model) { return model.of == "Player/Character"; }

void Studio::Dress(Game::CharacterObjectDefault& person, const Model& model) {
  person.Init(Game::UserModel::CreateForNewUser(LooksOf(model), model.wears),
              Game::CharacterObjectBase::AnimatorType::Default, Game::CharacterObjectBase::None);
  // Lets the game run until the body is there, since `Move` and `Turn` work on its animator and
  // joints.
  content.player.WaitUntil([&] { return person.BodyRootBone()->IsActive(); });
  content.player.Pass(0.5);  // the face takes longer to load
}

void Studio::Move(Game::CharacterObjectDefault& person, const Model& model) const {
  if (model.motion) person.Action().Action(Game::CharacterAction::Type::SocialAction, 0, nullptr, model.motion);
  if (model.clip.empty()) return;
  // The controller is detached first, so that it doesn't compete with the clip for the joints.
  person.Animator()->SetController(nullptr);
  person.Animator()->Play(AnimationClip::Parse(ReadFile(Find(model.clip)).value(), model.clip));
}

static void Turn(SceneObject& root, const Model& model) {
  for (auto& turn : model.turns) {
    auto* joint = root.Find(turn.joint);
    if (!joint) throw std::runtime_error(model.of + " has no joint " + turn.joint);
    // This replaces the joint's rotation, and isn't added to the pose that the animation left.
    joint->SetLocalRotation(Quaternion::FromEuler(turn.by));
  }
  // For other models, `Make` has already applied `only`. The part has to leave the skeleton before
  // that is destroyed, or it would go with it.
  if (!IsPerson(model) || model.only.empty()) return;
  // Only this part of the person is kept, without the rest of the skeleton.
  root.Find(model.only)->SetParent(&root);
  root.Find("Bip001")->DestroyNow();
}

void Studio::Stand(const std::vector<Model>& models) {
  std::vector<std::pair<const Model*, SceneObject*>> standing;
  for (auto& model : models) {
    // People keep all their components, because the game's own code dresses and moves them.
    auto& root = IsPerson(model) ? Template::Read(Find(model.of))->Instantiate() : Make(model);
    roots.push_back(&root);
    standing.emplace_back(&model, &root);
    root.SetPose(model.at, Quaternion::FromEuler(0, model.yaw, 0));
    root.SetLocalScale(model.scale);
    if (IsPerson(model)) Dress(*root.Get<Game::CharacterObjectDefault>(), model);
  }
  // People begin to move in the order of their `time`, the longest first, so that all reach it together.
  std::ranges::stable_sort(standing, std::greater(), [](auto& one) { return one.first->time; });
  for (std::size_t i = 0; i < standing.size(); ++i) {
    auto& [model, root] = standing[i];
    if (IsPerson(*model)) Move(*root->Get<Game::CharacterObjectDefault>(), *model);
    // Passes the time until the next one starts. With times of 3, 1 and 0, the first moves alone
    // for 2 seconds, then together with the second for 1, and the third is seen at its beginning.
    content.player.Pass(double(model->time - (i + 1 < standing.size() ? standing[i + 1].first->time : 0)));
  }
  // Comes after time has passed, as a running animation would set the joints again.
  for (auto& [model, root] : standing) Turn(*root, *model);
}

void Studio::Clear() {
  // The list is emptied before the objects are destroyed, so it never holds pointers to dead ones.
  for (auto* root : std::exchange(roots, {})) root->DestroyNow();
}

void Studio::AddModels(Frame& frame, const Picture& picture, Show show) {
  // Meshes only hold plain pointers to their materials, so these two are static to outlive each
  // frame.
  static const auto white = Flat(Color::White()), black = Flat(Color::Black());
  bool hasTint = !picture.tint.empty() || picture.hasMask;
  if (hasTint)
    for (auto* skinned : SkinnedMesh::AllPresent())
      skinned->WritableMaterial().SetColor(Tavi::Constant::Shader::Property::CharacterHairColorMax, Color::White());
  AddMeshes(frame.meshes);
  // The subject's meshes come first, as `Fit` needs them.
  std::stable_partition(frame.meshes.begin(), frame.meshes.end(),
                        [](auto& mesh) { return mesh.layers != 1u << Backdrop; });
  // From here on, `layers` tells tinted parts from plain ones and no longer marks the backdrop, so
  // the sorting above must be done first.
  for (auto& mesh : frame.meshes) {
    bool isTinted = hasTint && mesh.material->name.starts_with(picture.tintedModelParts);
    mesh.layers = isTinted ? Tinted : Plain;
    if (show == Show::Mask) mesh.material = (isTinted ? white : black).get();
  }
}

const Picture& Studio::PictureOf(const std::string& name) const {
  for (auto& picture : all)
    if (picture.name == name) return picture;
  throw std::runtime_error("there is no picture " + name);
}

// Calls itself through `AddPiece` for pieces that show another picture, each time relative to the
// transform it finds. Such a chain must not lead back to a picture that is already being drawn,
// since nothing else ends it.
void Studio::AddPieces(Frame& frame, const Picture& picture, Show show) {
  auto& canvas = frame.canvas;
  auto before = canvas.GetTransform();
  for (auto& piece : picture.pieces) {
    if (piece.tinted && show == Show::Untinted) continue;
    bool isCut = !(piece.cutFrom == piece.cutTo);
    // The mask is set before the piece's own transform, so the cut refers to the picture and
    // doesn't turn with the piece.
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
  // A mask keeps the piece's alpha, so that a translucent piece covers what is behind it as much
  // as in the picture itself.
  color.a = piece.color.a;
  if (!piece.of.empty()) {
    auto& other = PictureOf(piece.of);
    // Moves the origin from the piece's middle to its lower left corner, and scales the other
    // picture to fit. At a size of 64 by 64, a picture of 128 by 128 is shifted by -32 and halved.
    canvas.SetTransform(canvas.GetTransform() * Transform2D::At(size * -0.5f, 0, size / other.size));
    return AddPieces(frame, other, show);
  }
  if (!piece.text.empty()) {
    auto middle = TextAlign::Middle;
    TextStyle style{.size = size.y, .bold = true, .wraps = false, .horizontal = middle, .vertical = middle};
    return canvas.Text(TextLayout(piece.text, style, size), size * -0.5f, color);
  }
  // The largest radius is half the shorter side: a panel of 40 by 20 with `radius` 1 has corners
  // of 10, and so round ends.
  PanelStyle style{.color = color, .radius = std::min(size.x, size.y) / 2 * piece.radius};
  if (piece.outline > 0) {
    style.color = color.WithAlpha(0);
    style.outline = piece.outline;
    style.outlineColor = color;
  }
  canvas.Panel({size * -0.5f, size}, style);
}

std::shared_ptr<Texture> Studio::Draw(const Picture& picture, Show show) {
  Stand(picture.models);
  if (picture.metres > 0) content.player.Pass(1);  // `Copies` appear a little later
  // Collected before the backdrop stands, just to count the subject's meshes. `AddModels` collects
  // all of them again and puts as many in front for `Fit`.
  std::vector<MeshInstance> subject;
  AddMeshes(subject);
  auto first = roots.size();
  Stand(picture.backdrop);
  for (auto* root : std::span(roots).subspan(first)) root->SetLayerOfTree(Backdrop);
  Frame frame;
  int finer = FinerThan(picture);
  AddModels(frame, picture, show);
  frame.cameras = {picture.metres > 0 ? FromAbove(frame.meshes, picture) : Fit(frame.meshes, subject.size(), picture)};
  // Tinted parts are hidden only after `Fit` has measured them, so the picture and its tint have
  // the same camera and line up.
  if (show == Show::Untinted) frame.cameras[0].cullingMask = Plain;
  // Added after the camera is found, so that the ground is neither scaled nor counted as part of
  // the subject. The mesh and its material are referred to by pointer and must live until the
  // frame is drawn.
  auto ground = Mesh::Plane({400, 400});
  Material groundLook(picture.ground);
  if (picture.ground.a > 0)
    frame.meshes.push_back({ground.get(), &groundLook, Matrix4::At({0, -0.02f, 0}), Plain, false});
  // The sun turns with the camera's yaw, so that light falls from the same side in the picture at
  // any yaw.
  frame.sun.direction = Quaternion::FromEuler(0, 180 + picture.yaw, 0) * Vector3{-0.5f, -0.8f, 0.65f};
  frame.sun.shadowStrength = 0.7f;
  frame.ambient = {0.56f, 0.55f, 0.56f};
  // Pieces are placed in the picture's own pixels, and this enlarges them like the rest.
  frame.canvas.SetTransform(Transform2D::At({}, 0, {float(finer), float(finer)}));
  AddPieces(frame, picture, show);
  renderer.Draw(frame, int(picture.size.x) * finer, int(picture.size.y) * finer);
  // The frame points to meshes of the standing models, so they may go only after it is drawn.
  // Reading back needs just the rendered image.
  Clear();
  return Shrink(*renderer.ReadBack(), finer);
}
