/*
 * Draws small scenes into an offscreen window of 100 x 80 pixels and compares single pixels, or
 * counts of them, with what is expected. A test fills the frame with cameras, meshes and canvas
 * graphics, calls Draw(), and then reads the picture back through the renderer. The frame stays as
 * it is between drawings, so a test can change one setting and draw again. Some tests look at the
 * number of draw calls instead. Those at the end need no frame: they check how materials are
 * shared, and measure the shape of meshes.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/render/draw_counts.h"
#include "engine/render/frame.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/simplify_mesh.h"
#include "engine/render/text_layout.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"
#include "support/test_app.h"
#include "support/test_folder.h"

using namespace Engine;

namespace {

const Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1}, White{1, 1, 1};

class Picture : public testing::Test {
 protected:
  // Row 0 is the bottom one: with the test camera, a height of y = 4 lands in row (4 + 5) * 8 =
  // 72.
  Color At(int x, int y) { return renderer.ReadBack()->GetPixel(x, y); }
  void Draw() { renderer.Draw(frame, 100, 80); }

  // Adds a camera that looks along the z axis, and sees 10 units in height.
  CameraView& AddCamera(const Color& color) {
    // The view reaches 5 units up and down, and 100 / 80 = 1.25 is its aspect. So a unit takes 8
    // pixels, and x = -4 lies in column 50 - 32 = 18. The returned reference points into
    // frame.cameras and holds until the next camera is added, which may move them.
    CameraView camera;
    camera.view = Matrix4::View({0, 0, -10}, {});
    camera.projection = Matrix4::Orthographic(5, 1.25f, 0.1f, 100);
    camera.background = Background::Plain;
    camera.skyColor = color;
    frame.cameras.push_back(camera);
    return frame.cameras.back();
  }

  static Material Plain(const Color& color) {
    Material material(color);
    material.lit = false;
    return material;
  }

  // Members are built in this order and destroyed in reverse. The renderer takes the window, so it
  // has to come after it.
  TestApp app;
  Window window{{.width = 100, .height = 80, .offscreen = true}};
  Renderer renderer{window};
  Frame frame;
};

}  // namespace

TEST_F(Picture, CamerasFillTheirViewports) {
  AddCamera(Green);
  AddCamera(Blue).viewport = {{0.5f, 0.5f}, {0.5f, 0.5f}};
  Draw();
  EXPECT_EQ(At(49, 79), Green);
  EXPECT_EQ(At(50, 40), Blue);
  EXPECT_EQ(At(99, 39), Green);
}

TEST_F(Picture, NearThingsHideFarOnes) {
  AddCamera(Color::Black());
  Material red = Plain(Red), green = Plain(Green), glass = Plain(White.WithAlpha(0.5f)), hidden = Plain(Blue);
  auto box = Mesh::Box({4, 4, 1});
  // The glass comes first in the list and yet has to blend over the red box behind it, so the
  // order of the list must not decide what is drawn last. Half white over red gives {1, 0.5, 0.5}.
  frame.meshes = {{box.get(), &glass, Matrix4::At({2, 0, -3})},
                  {box.get(), &red, Matrix4::At({0, 0, 0})},
                  {box.get(), &green, Matrix4::At({-2, 0, 2}, {}, {-1, 1, 1})},
                  {box.get(), &hidden, Matrix4::At({0, 0, -5}), 2}};
  // The blue box has the mask 2, which shares no bit with 1. It is the nearest box, so it would
  // cover column 40 if the mask were ignored.
  frame.cameras[0].cullingMask = 1;
  Draw();
  EXPECT_EQ(At(40, 40), Red);
  EXPECT_EQ(At(24, 40), Green);  // mirrored, and yet not inside out
  EXPECT_EQ(At(5, 40), Color::Black());
  Color behindGlass = At(60, 40);
  EXPECT_EQ(behindGlass.r, 1);
  EXPECT_NEAR(behindGlass.g, 0.5f, 0.01f);
}

TEST_F(Picture, LayersEndAtTheCamerasDistances) {
  auto& camera = AddCamera(Color::Black());
  // The boxes on layer 3 are 10 and 14 away, so the limit of 12 drops just the second. The box on
  // layer 2 is also 14 away and stays, as the limit is not for its layer.
  camera.layerDistances[3] = 12;
  Material red = Plain(Red);
  auto box = Mesh::Box({2, 2, 1});
  // The camera is at z = -10.
  frame.meshes = {{box.get(), &red, Matrix4::At({-4, 0, 0}), 1u << 3},
                  {box.get(), &red, Matrix4::At({0, 0, 4}), 1u << 3},
                  {box.get(), &red, Matrix4::At({4, 0, 4}), 1u << 2}};
  Draw();
  EXPECT_EQ(At(18, 40), Red);
  EXPECT_EQ(At(50, 40), Color::Black());
  EXPECT_EQ(At(82, 40), Red);
}

TEST_F(Picture, GraphicOptionsChangeTheFrame) {
  AddCamera(Color::Black());
  Material white(White), lamp(White);
  lamp.lit = false;
  auto ground = Mesh::Box({12, 12, 1}), ball = Mesh::Sphere(1), bar = Mesh::Box({1, 1, 0.1f});
  frame.meshes = {{ground.get(), &white, Matrix4::At({0, -4, 2})},
                  {ball.get(), &white, Matrix4::At({0, -2, 0})},
                  {bar.get(), &lamp, Matrix4::At({0, 4, 0}, Quaternion::FromEuler(0, 0, 30))}};
  frame.sun.direction = {0.3f, -0.3f, 1};
  frame.samples = 1;
  auto look = [&] {
    Draw();
    return renderer.ReadBack()->GetPixels();
  };
  auto plain = look();
  // How many pixels between two rows differ from those of the plain frame.
  auto changes = [&](int fromRow, int toRow) {
    auto now = look();
    int count = 0;
    for (int i = fromRow * 100; i < toRow * 100; ++i) count += !(now[std::size_t(i)] == plain[std::size_t(i)]);
    return count;
  };
  // Two drawings of the same frame must match to the pixel, or the counts below would mean
  // nothing.
  EXPECT_EQ(changes(0, 80), 0);
  frame.samples = 2;
  EXPECT_GT(changes(60, 80), 8) << "smooth edges";
  frame.samples = 1;
  frame.hasSoftShadows = true;
  EXPECT_GT(changes(0, 40), 20) << "soft shadows";
  // The ground ends at y = -4 + 6 = 2, which is row 56. From row 60 on there is just the unlit
  // bar, which takes no shadow.
  EXPECT_EQ(changes(60, 80), 0);
  frame.hasSoftShadows = false;
  frame.hasBloom = true;
  EXPECT_GT(changes(60, 80), 100) << "a glow around what is bright";
}

TEST_F(Picture, ALitGroundKeepsItsColourInTheGlowOfANight) {
  AddCamera(Color::Black());
  Material ground = Plain({0.9f, 0.8f, 0.6f});
  auto box = Mesh::Box({30, 30, 1});
  frame.meshes = {{box.get(), &ground, Matrix4::At({0, 0, 0})}};
  frame.night = 1;
  frame.hasBloom = true;
  Draw();
  Color seen = At(50, 40);
  // The picture may get brighter than the ground's own blue of 0.6, but must not wash out to
  // white.
  EXPECT_GT(seen.b, 0.62f);
  EXPECT_LT(seen.b, 0.85f);
  EXPECT_LT(seen.g, 0.95f);
}

TEST_F(Picture, CameraDrawsIntoATexture) {
  auto texture = std::make_shared<Texture>(16, 16);
  AddCamera(Green).target = texture;
  frame.canvas.Image({{10, 10}, {20, 20}}, texture);
  Draw();
  EXPECT_EQ(At(20, 20), Green);
  EXPECT_EQ(At(50, 50), Color::Black());
}

TEST_F(Picture, ATransparentBackgroundShowsWhatLiesBehindThePicture) {
  auto texture = std::make_shared<Texture>(16, 16);
  auto& camera = AddCamera(Green.WithAlpha(0));
  camera.target = texture;
  Material glass = Plain(Red.WithAlpha(0.5f));
  // The box fills the right half of a view that is 10 * 1.25 = 12.5 wide. On the canvas the
  // texture covers columns 10 to 29, which puts its empty half at column 15 and the glass at
  // column 25.
  auto box = Mesh::Box({6.25f, 10, 1});
  frame.meshes = {{box.get(), &glass, Matrix4::At({3.125f, 0, 0})}};
  frame.canvas.Panel({{0, 0}, {100, 80}}, {.color = Blue});
  frame.canvas.Image({{10, 10}, {20, 20}}, texture);
  Draw();
  EXPECT_EQ(At(15, 20), Blue);
  Color behindGlass = At(25, 20);
  EXPECT_NEAR(behindGlass.r, 0.5f, 0.01f);
  EXPECT_NEAR(behindGlass.b, 0.5f, 0.01f);
}

TEST_F(Picture, SurfacesFollowTheirSwitches) {
  AddCamera(Color::Black());
  auto box = Mesh::Box({20, 20, 1});
  const Color orange{0.8f, 0.4f, 0};
  auto seen = [&](std::initializer_list<std::pair<const char*, float>> switches, double time = 10) {
    Material material = Plain(orange);
    for (auto& [name, value] : switches) material.SetFloat(IdOf(name), value);
    frame.meshes = {{box.get(), &material, Matrix4::At({})}};
    frame.time = time;
    Draw();
    return At(50, 40);
  };
  Color plain = seen({});
  EXPECT_NEAR(plain.r, orange.r, 0.01f);
  Color grey = seen({{"_ColorOnOff", 0}});
  EXPECT_EQ(grey.r, grey.b);
  // The plain average of the three channels would be 0.4, so the expected grey weighs them
  // unequally.
  EXPECT_NEAR(grey.g, 0.476f, 0.01f);
  EXPECT_EQ(seen({{"_ColorOnOff", 1}}), plain);
  EXPECT_EQ(seen({{"_Alpha_Bright", 0}}), Color::Black());
  EXPECT_NEAR(seen({{"_Alpha_Bright", 0.5f}}).r, orange.r / 2, 0.01f);
  // The orange has no blue of its own, so blue shows how white the flash is.
  EXPECT_GT(seen({{"_OneBlinkTime", 10}}, 10.05).b, 0.4f) << "a flash is white";
  EXPECT_EQ(seen({{"_OneBlinkTime", 10}}, 9.9), plain);
  EXPECT_EQ(seen({{"_OneBlinkTime", 10}}, 10.5), plain);
  for (auto on : {"_RebountTimeOn", "_3LineTimeOn"}) {
    // Both switches count from _3LineTime: the surface is brighter 0.1 after it, and darker 0.3
    // after it.
    auto at = [&](double time) { return seen({{on, 1}, {"_3LineTime", 10}}, time).g; };
    EXPECT_GT(at(10.1), plain.g + 0.1f) << on;
    EXPECT_LT(at(10.3), plain.g - 0.1f) << on;
    EXPECT_EQ(seen({{on, 0}}, 10.1), plain) << on;
  }
  EXPECT_EQ(seen({{"_3LineTimeOn", 1}, {"_3LineTime", 10}}, 9.9), plain) << "not yet";
}

TEST_F(Picture, AMaskLimitsWhatIsColoured) {
  AddCamera(Color::Black());
  auto eye = std::make_shared<Texture>(2, 1, PixelFormat::RGBA, TextureFilter::Point);
  eye->Fill(White);
  auto iris = std::make_shared<Texture>(2, 1, PixelFormat::RGB, TextureFilter::Point);
  iris->SetPixel(0, 0, White);
  Material face = Plain(White);
  // The material takes its picture from the texture named Eye. Until one is set, nothing is drawn.
  face.SetPicture("Eye");
  face.SetColor(IdOf("BodyColorMax"), Green);
  face.SetColor(IdOf("EyeColor"), Blue);
  auto square = Mesh::Plane({10, 10});
  frame.meshes = {{square.get(), &face, Matrix4::At({}, Quaternion::FromEuler(-90, 0, 0))}};
  Draw();
  EXPECT_EQ(At(30, 40), Color::Black()) << "nothing to show yet";
  face.SetTexture(IdOf("Eye"), eye);
  face.SetTexture(IdOf("EyeMask"), iris);
  Draw();
  // The mask is white in its left pixel alone, so EyeColor tints the left half, and the right half
  // keeps the white of the picture. The green body colour must not reach the eye.
  EXPECT_EQ(At(30, 40), Blue);
  EXPECT_EQ(At(70, 40), White);
}

TEST_F(Picture, SkinIsDarkerInItsShadowColour) {
  AddCamera(Color::Black());
  auto ball = Mesh::Sphere(4);
  auto seen = [&](const Color& shadow, const Color& lit = {0.8f, 0.8f, 0.8f}) {
    Material skin(White);
    skin.SetColor(IdOf("BodyColorMax"), lit);
    skin.SetColor(IdOf("BodyColorMin"), shadow);
    frame.meshes = {{ball.get(), &skin, Matrix4::At({})}};
    // Light travels towards -x, so column 78 at x = 3.5 is on the sunny side of the ball, and
    // column 24 at x = -3.25 in the shade.
    frame.sun.direction = {-1, 0, 0};
    Draw();
    return std::pair(At(78, 40), At(24, 40));
  };
  auto [sunny, shaded] = seen({0.8f, 0.8f, 0.8f});
  auto [sunnyRed, shadedRed] = seen({0.8f, 0, 0});
  EXPECT_NEAR(sunnyRed.g, sunny.g, 0.03f);
  EXPECT_LT(shadedRed.g, shaded.g * 0.95f);
  EXPECT_GE(shadedRed.r, shaded.r);
  // This shadow colour has more blue than green, the lit colour more green than blue. The shaded
  // side has to keep the balance of the lit colour.
  auto shadedFair = seen({0.87f, 0.3f, 0.41f}, {0.96f, 0.83f, 0.72f}).second;
  EXPECT_GT(shadedFair.g - shadedFair.b, 0.08f) << "no pink faces";
}

TEST_F(Picture, MasksCutWhatLiesInThem) {
  CanvasPainter& canvas = frame.canvas;
  canvas.PushMask({{10, 10}, {40, 40}}, 12);
  // What both masks leave open is x from 30 to 50 and y from 10 to 30. After the first PopMask(),
  // the outer mask alone cuts the green panel.
  canvas.PushMask({{30, 0}, {60, 30}});
  canvas.Panel({{0, 0}, {100, 80}}, {.color = Red});
  canvas.PopMask();
  canvas.Panel({{0, 30}, {100, 50}}, {.color = Green});
  canvas.PopMask();
  canvas.Panel({{0, 79}, {1, 1}}, {.color = Blue});
  Draw();
  EXPECT_EQ(At(30, 29), Red);
  EXPECT_EQ(At(29, 29), Color::Black());
  EXPECT_EQ(At(50, 29), Color::Black());
  EXPECT_EQ(At(30, 49), Green);
  // The corner's circle has its centre at {38, 22}. The middle of this pixel is 11.5 away on both
  // axes, about 16 in all, which is more than the radius of 12.
  EXPECT_EQ(At(49, 10), Color::Black());  // outside the mask's round corner
  EXPECT_EQ(At(11, 48), Color::Black());
  EXPECT_EQ(At(0, 79), Blue);
}

// The graphics of a list are drawn like this, each with the list's mask.
TEST_F(Picture, RowsWithIconsOfOneTextureTakeOneDrawCall) {
  auto icons = std::make_shared<Texture>(2, 1, PixelFormat::RGB, TextureFilter::Point);
  icons->SetPixel(0, 0, Green);
  icons->SetPixel(1, 0, Blue);
  TextLayout text("■", {.size = 20}, {20, 20});
  CanvasPainter& canvas = frame.canvas;
  auto draw = [&](auto call) {
    // The mask is pushed and popped anew for each graphic. Equal masks must not split the drawing,
    // nor may the change between panel, icon and letters.
    canvas.PushMask({{0, 0}, {100, 79}}, 4);
    call();
    canvas.PopMask();
  };
  for (int row = 0; row < 2; ++row) {
    float y = float(row) * 40;
    draw([&] { canvas.Panel({{0, y}, {100, 40}}, {.color = Red}); });
    draw([&] { canvas.Image({{10, y + 10}, {20, 20}}, icons, {.uv = {{0.5f * float(row), 0}, {0.5f, 1}}}); });
    draw([&] { canvas.Text(text, {50, y + 10}); });
  }
  Draw();
  EXPECT_EQ(renderer.Counts().calls, 1);
  for (int y : {0, 40}) {
    EXPECT_EQ(At(5, y + 20), Red);
    EXPECT_EQ(At(20, y + 20), y ? Blue : Green);
    EXPECT_EQ(At(60, y + 20), White);
  }
}

TEST_F(Picture, ImagesAreSlicedAndFilled) {
  // A red border of one pixel around a green one.
  auto texture = std::make_shared<Texture>(3, 3, PixelFormat::RGB, TextureFilter::Point);
  texture->Fill(Red);
  texture->SetPixel(1, 1, Green);
  CanvasPainter& canvas = frame.canvas;
  // The borders stay one pixel wide, while the middle is stretched from one pixel to 18.
  canvas.Image({{0, 0}, {20, 20}}, texture, {.borders = {1, 1, 1, 1}});
  canvas.Image({{40, 0}, {20, 20}}, nullptr, {.tint = Blue, .fill = FillMethod::Vertical, .fillAmount = 0.5f});
  // The filled quarter is the one beyond the middle on both axes: x from 80 and y from 10.
  canvas.Image({{70, 0}, {20, 20}}, nullptr, {.tint = Blue, .fill = FillMethod::Radial, .fillAmount = 0.25f});
  Draw();
  EXPECT_EQ(At(0, 10), Red);
  EXPECT_EQ(At(1, 1), Green);
  EXPECT_EQ(At(18, 18), Green);
  EXPECT_EQ(At(19, 18), Red);
  EXPECT_EQ(At(50, 9), Blue);
  EXPECT_EQ(At(50, 10), Color::Black());
  EXPECT_EQ(At(85, 15), Blue);
  EXPECT_EQ(At(75, 15), Color::Black());
  EXPECT_EQ(At(85, 5), Color::Black());
}

TEST_F(Picture, ChangedTexturesShowAfterUpload) {
  auto texture = std::make_shared<Texture>(1, 1, PixelFormat::RGB, TextureFilter::Point);
  frame.canvas.Image({{0, 0}, {10, 10}}, texture);
  auto seen = [&] {
    Draw();
    return At(5, 5);
  };
  // The new texture is black. Drawing it takes over its pixels as they are, so the later Fill()
  // stays unseen until Upload().
  EXPECT_EQ(seen(), Color::Black());
  texture->Fill(Red);
  EXPECT_EQ(seen(), Color::Black());
  texture->Upload();
  EXPECT_EQ(seen(), Red);
}

TEST_F(Picture, IsSavedAsSeen) {
  AddCamera(Green);
  frame.canvas.Text(TextLayout("Hi 안녕", {.size = 20}, {100, 40}), {10, 20});
  Draw();
  TestFolder folder;
  auto path = folder / "picture.png";
  ASSERT_TRUE(renderer.SavePicture(path));
  Texture saved(1, 1);
  ASSERT_TRUE(saved.Load(path));
  auto pixels = saved.GetPixels();
  EXPECT_EQ(pixels, renderer.ReadBack()->GetPixels());
  // The letters cover a part of their box, and nothing outside of it.
  auto written = std::count(pixels.begin(), pixels.end(), White);
  EXPECT_GT(written, 50);
  EXPECT_LT(written, 800);
  EXPECT_EQ(saved.GetPixel(50, 70), Green);
  // The parent of this path is a picture and not a folder, so the file cannot be created, and the
  // call has to report it.
  EXPECT_FALSE(renderer.SavePicture(path / "nowhere.png"));
}

TEST_F(Picture, ACrowdTakesOneDrawCall) {
  AddCamera(Color::Black());
  frame.sun.shadowStrength = 0;
  Material red = Plain(Red), blue = Plain(Blue);
  std::vector<std::shared_ptr<const Mesh>> shapes;
  for (int i = 0; i < 20; ++i) shapes.push_back(Mesh::RoundedBox({0.1f, 0.1f + 0.001f * float(i), 0.1f}, 0.02f));
  for (int i = 0; i < 3000; ++i) {
    auto place = Matrix4::At({float(i % 60) * 0.16f - 4.7f, float(i / 60) * 0.16f - 4, 0});
    frame.meshes.push_back({shapes[std::size_t(i) % 20].get(), i % 2 ? &red : &blue, place});
  }
  auto draw = [&](bool areCompact) {
    for (auto& part : frame.meshes) part.isCompact = areCompact;
    Draw();
    float light = 0;
    for (auto& pixel : renderer.ReadBack()->GetPixels()) light += pixel.r + pixel.b;
    return std::pair(renderer.Counts(), light);
  };
  auto [apart, fine] = draw(false);
  auto [together, coarse] = draw(true);
  EXPECT_EQ(apart.calls, 20);
  // Compact parts have to share one call across the 20 meshes and both materials. The sum of red
  // and blue tells whether they still cover about as much of the picture.
  EXPECT_EQ(together.calls, 1);
  EXPECT_NEAR(coarse, fine, 0.2f * fine) << "it looks the same";
}

TEST_F(Picture, TheSkyIsTheSameFromEverywhere) {
  auto& camera = AddCamera(Blue);
  camera.background = Background::Sky;
  camera.projection = Matrix4::Perspective(50, 1.25f, 0.1f, 2000);
  auto seen = [&](const Vector3& from, float yaw) {
    camera.view = Matrix4::View(from, Quaternion::FromEuler(7, yaw, 0));
    Draw();
    return At(50, 70);
  };
  // With a black sun, neither the yaw of the view nor a place some 1700 units from the origin may
  // change the sky.
  frame.sun.color = Color::Black();
  auto sky = seen({}, 0);
  for (float yaw = 0; yaw < 360; yaw += 1) {
    auto far = seen({1512.3f, 3.2f, 827.7f}, yaw);
    EXPECT_NEAR(far.r, sky.r, 0.02f) << yaw;
  }
}

TEST_F(Picture, FacesAreOnlyDrawnFromTheFront) {
  AddCamera(Color::Black()).view = Matrix4::View({0, -3, -10}, {});
  auto picture = std::make_shared<Texture>(1, 1);
  picture->Fill(White);
  Material eyes(picture);
  eyes.lit = false;
  eyes.SetTransparent(true);
  auto box = Mesh::Box({2, 2, 2});
  auto look = [&](float yaw) {
    frame.meshes = {{box.get(), &eyes, Matrix4::At({}, Quaternion::FromEuler(0, yaw, 0)), 1, true, true}};
    Draw();
    // Counts calls and not pixels: a part that shows its back must not be drawn at all, rather
    // than just be hidden.
    return renderer.Counts().calls;
  };
  EXPECT_EQ(look(180), 1) << "also from below";
  EXPECT_EQ(look(0), 0) << "the head is in between";
}

TEST(Material, IsSharedUntilWrittenTo) {
  auto shared = std::make_shared<const Material>(Red);
  MaterialSlot first(shared), second(shared);
  EXPECT_EQ(&first.Read(), &second.Read());
  // The first Write() gives this slot a material of its own. The second has to change that same
  // one, or the 0.5 would be lost.
  first.Write().SetFloat(IdOf("_Env"), 0.5f);
  first.Write().SetMainColor(Blue);
  EXPECT_EQ(first.Read().GetFloat(IdOf("_Env")), 0.5f);
  EXPECT_EQ(first.Read().MainColor(), Blue);
  EXPECT_EQ(second.Read().MainColor(), Red);
  EXPECT_EQ(second.Read().GetFloat(IdOf("_Env"), 7), 7);
}

TEST(Mesh, FacesOutwards) {
  TestApp app;
  // Adds up the signed volumes of the pyramids between the origin and each triangle. Triangles
  // that face outwards make the sum positive, and a mesh turned inside out gives a negative one. A
  // box of 1 x 2 x 3 gives 6, a share of 1.
  auto volume = [](const Mesh& mesh) {
    float sum = 0;
    auto corner = [&](std::size_t i) { return mesh.Vertices()[mesh.Indices()[i]].position; };
    for (std::size_t i = 0; i < mesh.Indices().size(); i += 3)
      sum += Dot(corner(i), Cross(corner(i + 1), corner(i + 2))) / 6;
    return sum;
  };
  for (const auto& mesh : {Mesh::Box({1, 2, 3}), Mesh::RoundedBox({1, 2, 3}, 0.2f), Mesh::Sphere(1),
                           Mesh::Capsule(0.3f, 2), Mesh::Cylinder(1, 2, 0), Mesh::Ring(1, 0.5f)}) {
    Vector3 size = mesh->GetBounds().Size();
    float share = volume(*mesh) / (size.x * size.y * size.z);
    EXPECT_GT(share, 0.24f);  // a cone has the smallest share, a box the largest
    EXPECT_LE(share, 1.0001f);
    // The coarse shape stays inside the fine one, so that it casts no shadow on it.
    EXPECT_LE(volume(mesh->Coarse()), volume(*mesh));
    EXPECT_GT(volume(mesh->Coarse()), volume(*mesh) * 0.7f);
  }
}

TEST(Mesh, IsAsLargeWithFewerTriangles) {
  TestApp app;
  auto fine = Mesh::Capsule(0.3f, 2);
  auto simple = Simplify(*fine, 6);
  EXPECT_LT(simple->Indices().size(), fine->Indices().size() / 2);
  for (int axis = 0; axis < 3; ++axis)
    EXPECT_NEAR(simple->GetBounds().Size()[axis], fine->GetBounds().Size()[axis], 0.2f);
  // The capsule bulges around the origin, so a normal that points outwards has a positive product
  // with its position.
  for (auto& vertex : simple->Vertices()) EXPECT_GT(Dot(vertex.normal, vertex.position), 0);

  constexpr float endless = std::numeric_limits<float>::infinity();
  // Simplifying has to come to an end for an endless side too, with no more corners than the 6 * 4
  // = 24 of a box.
  EXPECT_LE(Simplify(*Mesh::Box({1, 1, endless}), 6)->Vertices().size(), 24u) << "from a damaged file";
}
