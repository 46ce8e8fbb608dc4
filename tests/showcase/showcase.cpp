/*
 * Builds a small park from simple meshes and paints a game-like canvas over it. The constructor
 * does the building once: the Build methods pass meshes, materials and placements to Add, which
 * collects them in `things`, and two textures are set pixel by pixel. Draw then makes a new frame
 * on each call, with one camera, fog, those same things and three groups of panels and text. The
 * canvas has its origin at the bottom left, so what hangs from the top or right edge is measured
 * back from height or width.
 */
#include "showcase/showcase.h"

#include "engine/render/text_layout.h"
#include "engine/render/texture.h"

using namespace Engine;

namespace {

std::shared_ptr<Material> Paint(unsigned rgb, float alpha = 1) {
  return std::make_shared<Material>(Color::FromHex(rgb, alpha));
}

constexpr Color Ink = Color::FromHex(0x2B3A55), Muted = Color::FromHex(0x7D8AA5), Blue = Color::FromHex(0x3D8BFF),
                Coral = Color::FromHex(0xFF7A6B);

void Write(CanvasPainter& canvas, const Rect& box, const char* text, TextStyle style) {
  canvas.Text(TextLayout(text, style, box.size), box.min);
}

void Button(CanvasPainter& canvas, const Rect& rect, const char* text, const Color& color) {
  canvas.Panel(rect, {.color = Lerp(color, Color::White(), 0.15f),
                      .bottomColor = color,
                      .radius = rect.size.y / 2,
                      .shadowColor = color.WithAlpha(0.35f),
                      .shadowOffset = {0, -4},
                      .shadowBlur = 10});
  Write(canvas, rect, text, {.size = 22, .bold = true, .horizontal = TextAlign::Middle, .vertical = TextAlign::Middle});
}

}  // namespace

Showcase::Showcase() {
  BuildGround();
  BuildHouse();
  for (Vector3 at :
       {Vector3(-7, 0, 9), Vector3(-10, 0, 3), Vector3(9.5f, 0, 12), Vector3(-3, 0, 16), Vector3(14, 0, 4)})
    BuildTree(at, 0.9f + 0.02f * at.z);
  BuildFigure({0.3f, 0, 0.5f}, 160, 0xFF7A6B, 28);
  BuildFigure({-2.6f, 0, 3.2f}, 130, 0x4DB6AC, -18);

  portrait = std::make_shared<Texture>(64, 64);
  // The hill is tested first, then the sun, and the sky fills the rest. The hill's edge waves
  // between rows 10 and 26, and the sun takes the pixels less than 9 away from (44, 44), so the
  // two never meet.
  for (int y = 0; y < 64; ++y)
    for (int x = 0; x < 64; ++x) {
      float sun = Distance(Vector2(float(x), float(y)), Vector2(44, 44));
      Color sky = Lerp(Color::FromHex(0xFFD9A0), Color::FromHex(0x6EC3FF), float(y) / 64);
      bool isHill = float(y) < 18 + 8 * std::sin(float(x) * 0.11f);
      portrait->SetPixel(x, y, isHill ? Color::FromHex(0x57B36A) : sun < 9 ? Color::FromHex(0xFFF3C4) : sky);
    }
}

void Showcase::Add(std::shared_ptr<const Mesh> mesh, std::shared_ptr<Material> material, const Place& place) {
  things.push_back({std::move(mesh), std::move(material), place});
}

void Showcase::BuildGround() {
  Add(Mesh::Plane({400, 400}), Paint(0x8CCB6E), {});
  checks = std::make_shared<Texture>(16, 16, PixelFormat::RGB);
  // Makes four squares of 8 by 8, light where column and row lie in the same half: pixel 0 is
  // light, pixel 8 dark, and pixel 136 (column 8, row 8) light again.
  for (int i = 0; i < 256; ++i) {
    bool isLight = (i % 16 < 8) == (i / 16 < 8);
    checks->SetPixel(i % 16, i / 16, Color::FromHex(isLight ? 0xF3E3C3 : 0xE6D2AC));
  }
  auto path = std::make_shared<Material>(checks);
  // The plane is 4 by 28, so 2 by 14 repeats make each repeat 2 by 2 units. If the plane's size
  // changes, these must change with it, or the checks are stretched.
  path->mainTextureScale = {2, 14};
  // Lifted by 0.01, because two planes at the same height would flicker through each other.
  Add(Mesh::Plane({4, 28}), path, Place::At({0, 0.01f, 6}));
  Add(Mesh::Cylinder(2.4f, 0.3f), Paint(0xD8DEE9), Place::At({6, 0.15f, 3}));
  Add(Mesh::Cylinder(2.1f, 0.3f), Paint(0x59C3F0, 0.8f), Place::At({6, 0.2f, 3}));
  Add(Mesh::Sphere(0.35f), Paint(0xFF9A3D), Place::At({-1.1f, 0.35f, 0.6f}));
}

// The front wall is at z = 15 - 2.5 = 12.5. Door and windows are centred on it and 0.3 deep, so
// half of each stands out. The roof starts at 4.9 - 1.1 = 3.8, a little below the walls' top at 4,
// which leaves no gap.
void Showcase::BuildHouse() {
  Add(Mesh::RoundedBox({7, 4, 5}, 0.25f), Paint(0xFFF1DC), Place::At({3, 2, 15}));
  Add(Mesh::Cylinder(5.2f, 2.2f, 0.6f), Paint(0xF26D5B), Place::At({3, 4.9f, 15}, Quaternion::FromEuler(0, 45, 0)));
  Add(Mesh::RoundedBox({1.3f, 2.2f, 0.3f}, 0.1f), Paint(0x8A5A44), Place::At({2.2f, 1.1f, 12.5f}));
  auto window = Paint(0x9AD8FF);
  window->SetEmission(Color::FromHex(0x20303A));
  for (float x : {0.6f, 4.4f, 5.7f})
    Add(Mesh::RoundedBox({0.9f, 0.9f, 0.3f}, 0.1f), window, Place::At({x, 2.3f, 12.5f}));
}

// `at` is the foot of the trunk. The trunk is 2 high before scaling, so raising its centre by
// `size` puts its lower end on the ground. The crown's offsets are scaled too, which keeps it on
// the trunk at any size.
void Showcase::BuildTree(const Vector3& at, float size) {
  Add(Mesh::Cylinder(0.25f, 2, 0.18f), Paint(0x9B6B4A), Place::At(at + Vector3(0, size, 0), {}, Vector3::One() * size));
  auto leaves = Paint(0x5DB85C), light = Paint(0x79CC66);
  Add(Mesh::Sphere(1.3f), leaves, Place::At(at + Vector3(0, 2.9f, 0) * size, {}, Vector3(1, 0.95f, 1) * size));
  Add(Mesh::Sphere(0.9f), light, Place::At(at + Vector3(0.5f, 3.7f, -0.3f) * size, {}, Vector3::One() * size));
}

void Showcase::BuildFigure(const Vector3& at, float yaw, unsigned shirt, float swing) {
  Place body = Place::At(at, Quaternion::FromEuler(0, yaw, 0));
  auto skin = Paint(0xFFD3B0), cloth = Paint(shirt), trousers = Paint(0x3F5B8C), hair = Paint(0x5B3A29),
       shoe = Paint(0xFFFFFF), eye = Paint(0x2B2B38);
  // Hangs a capsule from a joint and returns the joint's turned frame, so that a shoe or forearm
  // placed in it follows the swing. The capsule's centre is moved down by half its length less the
  // radius, 0.19 for a leg, so that it turns about its upper end and not its middle.
  auto limb = [&](const Vector3& joint, float angle, float length, float radius, const auto& material, float out) {
    Place turned = body * Place::At(joint, Quaternion::FromEuler(angle, 0, out));
    Add(Mesh::Capsule(radius, length), material, turned * Place::At({0, -length / 2 + radius, 0}));
    return turned;
  };
  Add(Mesh::Capsule(0.2f, 0.62f), cloth, body * Place::At({0, 0.86f, 0}, {}, {1.05f, 1, 0.85f}));
  for (float side : {-1.f, 1.f}) {
    Place leg = limb({side * 0.1f, 0.62f, 0}, side * swing, 0.58f, 0.1f, trousers, 0);
    Add(Mesh::RoundedBox({0.17f, 0.13f, 0.28f}, 0.06f), shoe, leg * Place::At({0, -0.5f, 0.05f}));
    // The arm swings against the leg on its own side, and 1.2 times as far: with a swing of 28,
    // the leg at side 1 turns by 28 and the arm by -33.6.
    Place arm = limb({side * 0.23f, 1.05f, 0}, -side * swing * 1.2f, 0.3f, 0.075f, cloth, side * 14);
    Add(Mesh::Capsule(0.06f, 0.3f), skin, arm * Place::At({0, -0.3f, 0.02f}));
  }
  Place head = body * Place::At({0, 1.42f, 0});
  Add(Mesh::RoundedBox({0.52f, 0.48f, 0.48f}, 0.22f), skin, head);
  Add(Mesh::RoundedBox({0.58f, 0.34f, 0.54f}, 0.17f), hair, head * Place::At({0, 0.15f, -0.05f}));
  for (float side : {-1.f, 1.f})
    Add(Mesh::Capsule(0.028f, 0.085f), eye, head * Place::At({side * 0.1f, -0.04f, 0.225f}));
}

void Showcase::DrawBar(CanvasPainter& canvas, float width, float height) {
  canvas.Panel({{24, height - 88}, {300, 64}},
               {.color = Color::White().WithAlpha(0.94f), .radius = 32, .shadowColor = Ink.WithAlpha(0.25f)});
  canvas.Image({{30, height - 82}, {52, 52}}, portrait, {.radius = 26});
  Write(canvas, {{94, height - 58}, {210, 28}}, "Mina <color=#3D8BFF>Lv. 12</color>",
        {.size = 20, .bold = true, .color = Ink});
  canvas.Panel({{94, height - 74}, {200, 10}}, {.color = Color::FromHex(0xDFE6F2), .radius = 5});
  canvas.Image({{94, height - 74}, {200, 10}}, nullptr,
               {.tint = Coral, .fill = FillMethod::Horizontal, .fillAmount = 0.65f, .radius = 5});

  Rect wallet{{width - 224, height - 76}, {200, 48}};
  canvas.Panel(wallet, {.color = Ink.WithAlpha(0.82f), .radius = 24});
  canvas.Panel(
      {wallet.min + Vector2(10, 10), {28, 28}},
      {.color = Color::FromHex(0xFFD65C), .radius = 14, .outline = 3, .outlineColor = Color::FromHex(0xF2A93B)});
  Write(canvas, {wallet.min, wallet.size - Vector2(20, 0)}, "12,480",
        {.size = 22, .bold = true, .horizontal = TextAlign::End, .vertical = TextAlign::Middle});
  canvas.Panel({{width - 290, height - 78}, {52, 52}}, {.color = Ink.WithAlpha(0.82f), .radius = 26});
  canvas.Image({{width - 284, height - 72}, {40, 40}}, nullptr,
               {.tint = Color::FromHex(0x7BE0A8), .fill = FillMethod::Radial, .fillAmount = 0.7f, .radius = 20});
}

void Showcase::DrawChat(CanvasPainter& canvas) {
  Rect box{{24, 24}, {400, 176}};
  canvas.Panel(box, {.color = Ink.WithAlpha(0.62f), .radius = 18});
  // The mask spans y from 84 to 192. The lines start at 162 and go down by 30, so the fourth, at
  // 72, is cut off at 84 instead of running into the input field.
  canvas.PushMask({box.min + Vector2(8, 60), box.size - Vector2(16, 68)}, 12);
  const char* lines[] = {"<color=#FFD65C>Jun</color>  같이 농구 할 사람?",
                         "<color=#7BE0A8>Mina</color>  Me! Give me two minutes.",
                         "<color=#FFD65C>Jun</color>  좋아요, 광장에서 만나요!",
                         "<color=#9AD8FF>System</color>  The night market opens soon."};
  float y = box.Max().y - 38;
  for (const char* line : lines) {
    Write(canvas, {{box.min.x + 18, y}, {370, 26}}, line, {.size = 18, .wraps = false});
    y -= 30;
  }
  // The field and the button lie below y = 84, so they would be masked away if this came after
  // them.
  canvas.PopMask();
  Rect field{box.min + Vector2(10, 10), {300, 42}};
  canvas.Panel(field, {.color = Color::White(), .radius = 12, .outline = 2, .outlineColor = Blue});
  TextLayout typed("안녕하세요, hello", {.size = 19, .vertical = TextAlign::Middle, .color = Ink}, field.size);
  Vector2 start = field.min + Vector2(14, 0);
  canvas.Text(typed, start);
  // The caret's place is relative to the layout, hence the same `start` as for the text. The index
  // 99 is past the end of the text, to get the place after its last character.
  canvas.Panel({start + typed.CaretAt(99), {2, typed.CaretHeight()}}, {.color = Blue});
  Button(canvas, {box.min + Vector2(318, 10), {72, 42}}, "Send", Blue);
}

void Showcase::DrawCard(CanvasPainter& canvas, float width) {
  Rect card{{width - 384, 24}, {360, 236}};
  canvas.Panel(card, {.color = Color::White().WithAlpha(0.96f),
                      .radius = 24,
                      .shadowColor = Ink.WithAlpha(0.3f),
                      .shadowOffset = {0, -8},
                      .shadowBlur = 24});
  Write(canvas, {card.min + Vector2(24, 180), {312, 36}}, "Welcome to the park",
        {.size = 26, .bold = true, .color = Ink});
  Write(canvas, {card.min + Vector2(24, 92), {312, 84}},
        "Walk with the left thumb, look around with the right. 친구를 만나면 가볍게 눌러서 인사해 보세요.",
        {.size = 18, .lineSpacing = 1.1f, .overflow = TextOverflow::Ellipsis, .color = Muted});
  Button(canvas, {card.min + Vector2(24, 24), {150, 50}}, "시작하기", Coral);
  canvas.Panel({card.min + Vector2(186, 24), {150, 50}},
               {.color = Color::Clear(), .radius = 25, .outline = 2, .outlineColor = Color::FromHex(0xC6D0E2)});
  Write(canvas, {card.min + Vector2(186, 24), {150, 50}}, "Later",
        {.size = 22, .bold = true, .horizontal = TextAlign::Middle, .vertical = TextAlign::Middle, .color = Muted});
}

// `height` must not be zero, since the aspect is divided by it. The frame holds bare pointers to
// the meshes and materials that `things` owns, so it must not outlive this object. The chat ends
// at x = 424 and the card begins at width - 384, so they overlap on a canvas narrower than 808.
Frame Showcase::Draw(int width, int height) {
  Frame frame;
  CameraView camera;
  float aspect = float(width) / float(height);
  camera.view = Matrix4::View({-0.6f, 2.1f, -4.6f}, Quaternion::FromEuler(10, 6, 0));
  camera.projection = Matrix4::Perspective(50, aspect, 0.1f, 500);
  frame.cameras.push_back(camera);
  frame.fog.enabled = true;
  for (const Thing& thing : things) frame.meshes.push_back({thing.mesh.get(), thing.material.get(), thing.place});
  DrawBar(frame.canvas, float(width), float(height));
  DrawChat(frame.canvas);
  DrawCard(frame.canvas, float(width));
  return frame;
}
