// What characters wear and look like, tested with the game's own content.
#include <gtest/gtest.h>

#include <set>

#include "core/constant.h"
#include "engine/register.h"
#include "engine/render/frame.h"
#include "engine/template.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"
#include "game/character/character_requests.h"
#include "game/character/look/character_appearance.h"
#include "game/character/look/character_costume.h"
#include "game/character/look/character_face_animator.h"
#include "game/character/look/character_hair_object.h"
#include "game/character/look/face_from_animation.h"
#include "game/character/vehicles/vehicle_objects.h"
#include "game/data/design/design_manager.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/register.h"
#include "support/content.h"
#include "support/two_players.h"
#include "ui/register.h"

using namespace Game;
using Engine::Color, Engine::NameId, Engine::Vector3;
using AppearanceType = TypeDesign::AppearanceType;
using Property = Tavi::Constant::Shader::Property;
using Ids = std::vector<int>;

namespace {

// Ids of costume designs. `Shirt`, `Jeans` and `Shoes` are also the defaults that appear where
// nothing is equipped.
constexpr int Shirt = 303025, SuitShirt = 303028, Jeans = 304017, Shorts = 304018, Dress = 305001, Shoes = 307016,
              Heels = 307019, Cap = 300001, Socks = 306001, Backpack = 308001;
// For the tests that try things on: they change the preview models and expect the figure to
// follow.
constexpr auto FigureOnScreen = CharacterObjectBase::Preview;

// Dresses one character and looks at the result. `Make` has to come first in a test, because it
// sets the `user` and `person` that the other helpers use.
struct LookTest : testing::Test {
  LookTest() {
    Engine::RegisterEngine();
    Tavi::RegisterFramework();
    RegisterCharacter();
    // `Item` and `Costume` look up designs, so these must have been loaded before a test starts.
    content.Await(DesignManager::Init());
  }

  CharacterObjectDefault& Make(const Ids& looks, const Ids& costumes, int previewType = CharacterObjectBase::None) {
    std::vector<AppearancePtr> items;
    for (int id : looks) items.push_back(Item(id));
    user = UserModel::CreateForNewUser(items, costumes);
    // Both preview models are in place before `Init`, which gets the user with them. Afterwards,
    // the body stays hidden until its parts have loaded, and `Make` returns only then.
    user->AppearanceEquipPreviewModel = std::make_unique<CharacterAppearanceEquipPreviewModel>();
    user->CostumeEquipPreviewModel = std::make_unique<CharacterCostumeEquipPreviewModel>(user->ContentsStorageModel);
    auto& object = Engine::Template::Read("content/remote/Player/Character.json")->Instantiate();
    person = object.Get<CharacterObjectDefault>();
    person->Init(user, CharacterObjectBase::AnimatorType::Default, previewType);
    EXPECT_FALSE(person->BodyRootBone()->IsActive()) << "nobody is seen before they are dressed";
    EXPECT_TRUE(content.player.WaitUntil([&] { return person->BodyRootBone()->IsActive(); }));
    return *person;
  }
  static AppearancePtr Item(int id) {
    auto design = DesignManager::GetCharacterAppearanceDesign(id);
    // Takes the color from the design, so tests can compare a material with `Item(id)->Color`.
    return std::make_shared<CharacterAppearanceModel>(design, design->Color);
  }
  static DesignPtr<CharacterCostumeDesign> Costume(int id) { return DesignManager::GetCostumeDesign(id); }

  // Replaces the whole outfit: what isn't in the list comes off, and an empty list leaves the
  // defaults. The pause gives the new pieces time to load.
  void Wear(const Ids& costumes) {
    user->ContentsStorageModel->Get()->CostumeEquipModel.Equip(MakeCostumes(costumes));
    content.player.Pass(0.5);
  }
  // A piece that is covered by another still exists and is visited, but doesn't count. On the way,
  // this checks that each piece's own flag agrees with its object.
  std::set<int> Shown() {
    std::set<int> ids;
    person->Costume()->ForEach([&](auto& piece) {
      EXPECT_EQ(piece.IsShown(), piece.Object().IsActive());
      if (piece.IsShown()) ids.insert(piece.Design->Id);
    });
    return ids;
  }
  Engine::SkinnedMesh& Body() { return *person->BodyRenderer(); }
  float Cut(NameId region) { return Body().GetMaterial().GetFloat(region); }
  // Asks which parts would be drawn, since feet under socks are left out as a part and not cut by
  // the material.
  bool HasFeet() {
    std::vector<Engine::MeshInstance> shown;
    Body().AddTo(shown);
    return std::ranges::any_of(shown, [](auto& part) { return part.material->name == "foot"; });
  }

  ContentApp content;
  std::shared_ptr<UserModel> user;
  Engine::Ref<CharacterObjectDefault> person;
};

}  // namespace

TEST_F(LookTest, WearsWhatIsEquippedAndDefaultClothesWhereThatLeavesGaps) {
  // A cap covers neither chest, legs nor feet, so all three defaults appear.
  Make({}, {Cap});
  EXPECT_EQ(Shown(), (std::set{Cap, Shirt, Jeans, Shoes}));
  struct {
    Ids equipped;
    std::set<int> shown;
  } cases[] = {{{Dress}, {Dress, Shoes}},
               {{Shorts, Heels}, {Shirt, Shorts, Heels}},
               {{SuitShirt, Jeans, Socks}, {SuitShirt, Jeans, Socks, Shoes}},
               {{}, {Shirt, Jeans, Shoes}}};
  // The cases share one figure, so each is also a change from the outfit before. A dress takes the
  // place of both shirt and trousers, and only the shoes are filled in.
  for (auto& [equipped, shown] : cases) {
    Wear(equipped);
    EXPECT_EQ(Shown(), shown);
  }
}

TEST_F(LookTest, ClothesActOnTheBodyForAsLongAsTheyAreSeen) {
  Make({}, {Jeans, Socks});
  // The cut at the waist comes from the jeans, the missing feet from the socks. Both must go with
  // the clothes that caused them.
  EXPECT_FLOAT_EQ(Cut(Property::CharacterWaistCut), 0.65f);
  EXPECT_FALSE(HasFeet());
  Wear({Dress});
  EXPECT_FLOAT_EQ(Cut(Property::CharacterFootCut), 1);
  EXPECT_TRUE(HasFeet()) << "whoever has worn socks can still go barefoot";
  EXPECT_FLOAT_EQ(Cut(Property::CharacterWaistCut), 0.3f);
  EXPECT_FLOAT_EQ(Cut(Property::CharacterElbowCut), 0);
  EXPECT_EQ(Body().BlendShapeWeight(1), 0);
  Wear({SuitShirt});
  EXPECT_FLOAT_EQ(Cut(Property::CharacterWaistCut), 0.65f) << "of the default trousers";
  EXPECT_FLOAT_EQ(Cut(Property::CharacterElbowCut), 1);
  // The suit shirt also changes the shape of the body. That shape was at 0 under the dress, so the
  // 60 comes from the shirt.
  EXPECT_EQ(Body().BlendShapeWeight(1), 60);
}

TEST_F(LookTest, HeelsLiftAndTiltTheFeetOfTheirWearer) {
  auto& costume = *Make({}, {Shoes}).Costume();
  auto& foot = *person->BodyRootBone()->Find("Bip001 L Foot");
  EXPECT_EQ(costume.ShoesHeightOffset(), 0);
  // The second round finds offsets that aren't taken back exactly: a leftover from the first would
  // make 0.12 out of 0.06.
  for (int round = 0; round < 2; ++round) {
    Wear({Heels});
    EXPECT_NEAR(costume.ShoesHeightOffset(), 0.06f, 1e-6f);
    // The pivot moves by as much as the shoes are high, in the opposite direction.
    EXPECT_NEAR(person->GroundPivot()->LocalPosition().y, -0.06f, 1e-6f);
    Wear({});  // the default shoes appear before the heels go
    EXPECT_NEAR(costume.ShoesHeightOffset(), 0, 1e-6f);
    EXPECT_NEAR(person->GroundPivot()->LocalPosition().y, 0, 1e-6f);
  }
  // Taken in flat shoes, as the reference for the tilt below.
  auto flat = foot.Right();
  auto& board = Engine::SceneObject::Create("board", person->BodyAttachedRoot()).Add<VehicleObjectHoverBoard>();
  board.Ride(*person);
  Wear({Heels});
  EXPECT_NEAR(board.Object().LocalPosition().y, -0.06f, 1e-6f) << "under the soles";
  // cos 25° is about 0.906. A tilt that was added to that of the last frame would keep growing and
  // miss it. The cosine is the same for both directions, so the next check is needed to tell heel
  // from toes.
  EXPECT_NEAR(Dot(foot.Right(), flat), std::cos(25 * Engine::DegToRad), 0.01f) << "the same in each frame";
  EXPECT_GT(foot.Right().y, flat.y) << "the heel is up, not the toes";
}

TEST_F(LookTest, TheStrapsOfAJetPackLieOnNarrowAndWideChests) {
  constexpr int narrow = 1001, medium = 1002, wide = 1003;
  Make({narrow}, {});
  auto& pack = Engine::Template::Read("content/remote/Vehicle/4.json")->Instantiate(person->BodyAttachedRoot());
  pack.Get<VehicleObjectJetPack>()->Ride(*person);
  auto& strap = *pack.Find("strap");
  // The distance from the strap to its parent, along the direction the person faces. It changes
  // the build first, so the order of the calls below is also the order of the changes.
  auto inFront = [&](int build) {
    user->AppearanceEquipModel.Equip(Item(build));
    content.player.Pass(0.1);
    return Dot(strap.Position() - strap.Parent()->Position(), person->Object().Forward());
  };
  float usual = inFront(narrow);
  EXPECT_NEAR(inFront(wide), usual * 1.28f, 0.005f);
  // The medium build has half the weight of the wide one (50 and 100 in the body's shape 0), so
  // the strap moves half as far: 1 + 0.28 / 2 = 1.14.
  EXPECT_NEAR(inFront(medium), usual * 1.14f, 0.005f);
  // Back to the first build, to see that the strap's offset is not added to an earlier one.
  EXPECT_NEAR(inFront(narrow), usual, 0.005f);
}

TEST_F(LookTest, TriesClothesOnOverWhatItWears) {
  Make({}, {SuitShirt, Jeans, Shoes}, FigureOnScreen);
  auto& tried = *user->CostumeEquipPreviewModel;
  tried.Equip({Costume(Dress)});
  content.player.Pass(0.5);
  // The dress hides the suit shirt and the jeans that are still equipped. The shoes don't conflict
  // with it and stay.
  EXPECT_EQ(Shown(), (std::set{Dress, Shoes}));
  // The suit shirt's cut at the elbow is gone with it, although the shirt itself is only hidden.
  EXPECT_FLOAT_EQ(Cut(Property::CharacterElbowCut), 0);

  // Removing a piece that is hidden must not undo its effect a second time.
  Wear({Jeans, Shoes});
  EXPECT_FLOAT_EQ(Cut(Property::CharacterElbowCut), 0);
  tried.Clear();
  content.player.Pass(0.5);
  // The suit shirt was taken off while the dress hid it, so the default shirt fills the gap.
  EXPECT_EQ(Shown(), (std::set{Shirt, Jeans, Shoes}));
  EXPECT_FLOAT_EQ(Cut(Property::CharacterWaistCut), 0.65f);
  // Includes the default shirt that was loaded later: new pieces must end up on the preview layer,
  // too.
  person->Costume()->ForEach([](auto& piece) { EXPECT_EQ(piece.Object().Layer(), Tavi::Constant::Layer::Preview()); });
}

TEST_F(LookTest, ChangesThatComeWhileOthersLoadAddUp) {
  Make({4001}, {Jeans}, FigureOnScreen);
  content.player.Pass(0.5);
  auto eye = [&] { return Body().GetMaterial(PlayerFace).GetTexture(Property::CharacterEyeTexture); };
  auto own = eye();
  auto& clothes = *user->CostumeEquipPreviewModel;
  // Unlike `Wear`, this doesn't wait, so the next change arrives while the pieces of this one are
  // still loading.
  auto wear = [&](const Ids& ids) { user->ContentsStorageModel->Get()->CostumeEquipModel.Equip(MakeCostumes(ids)); };
  wear({SuitShirt, Shorts});
  clothes.Equip({Costume(Cap)});
  content.player.Pass(0.5);
  // Both changes count, the equipped clothes and the cap that is tried on. Neither may replace the
  // other.
  EXPECT_EQ(Shown(), (std::set{Cap, SuitShirt, Shorts, Shoes}));
  wear({Dress});
  clothes.Clear();
  user->AppearanceEquipModel.Equip(Item(4002));
  // Clearing the preview right after equipping new eyes must not bring back the old ones.
  user->AppearanceEquipPreviewModel->Clear();
  content.player.Pass(0.5);
  EXPECT_EQ(Shown(), (std::set{Dress, Shoes}));
  EXPECT_NE(eye(), own);
}

TEST_F(LookTest, WearsTheRestWithoutAPieceThatIsMissing) {
  // A copy, so that the shared design of the jeans keeps its id for the tests that follow.
  auto lost = std::make_shared<CharacterCostumeDesign>(*Costume(Jeans));
  lost->Id = 0;
  Make({}, {Shorts});
  user->ContentsStorageModel->Get()->CostumeEquipModel.Equip(
      {std::make_shared<CharacterCostumeModel>(CharacterCostumeModel{0, lost}), MakeCostumes({Cap}).front()});
  content.player.Pass(0.5);
  // The piece that can't be loaded leaves its place to the default jeans, and the cap beside it
  // still appears. The shorts are gone because the new outfit replaced them.
  EXPECT_EQ(Shown(), (std::set{Cap, Shirt, Jeans, Shoes}));
}

TEST_F(LookTest, LooksAsChosenAndFollowsEachChange) {
  auto& look = *Make({1002, 2001, 4001, 6001, 7003}, {Jeans}, FigureOnScreen).Appearance();
  content.player.Pass(0.5);
  EXPECT_EQ(Body().BlendShapeWeight(0), 50);
  EXPECT_EQ(Body().BlendShapeWeight(2), 100);
  // Clothes have to take on the build of the body, or it would stick out of them.
  person->Costume()->ForEach([](auto& piece) {
    EXPECT_EQ(piece.Object().template GetInTree<Engine::SkinnedMesh>()->BlendShapeWeight(0), 50) << piece.Design->Id;
  });
  auto hairColor = [&] { return look.Hair()->Renderer()->GetMaterial().GetColor(Property::CharacterHairColorMax); };
  auto skinColor = [&] { return Body().GetMaterial(PlayerFace).GetColor(Property::CharacterSkinColorMax); };
  EXPECT_EQ(hairColor(), Item(2001)->Color);
  EXPECT_EQ(skinColor(), Item(6001)->Color);

  user->AppearanceEquipModel.Equip(Item(2003));
  // Hair and build are changed in a row, without waiting. Each replaces only its own kind, unlike
  // an outfit.
  user->AppearanceEquipModel.Equip(Item(1003));
  // Kept for comparison: the old hair stays until the new one has loaded, and then a different
  // object must have taken its place.
  auto* old = look.Hair();
  EXPECT_TRUE(old) << "never bald";
  content.player.Pass(0.5);
  EXPECT_NE(look.Hair(), old);
  EXPECT_EQ(Body().BlendShapeWeight(0), 100);

  auto& tried = *user->AppearanceEquipPreviewModel;
  tried.Equip(Item(6005)->Design, Item(6005)->Color);
  tried.ChangeColor(Item(2003)->Design, Color(0, 1, 0));
  // Colors that are tried on show at once, without any time to load.
  EXPECT_EQ(skinColor(), Item(6005)->Color);
  EXPECT_EQ(hairColor(), Color(0, 1, 0));
  tried.Restore();
  content.player.Pass(0.5);
  EXPECT_EQ(skinColor(), Item(6001)->Color);
  // `Restore` goes back to what is equipped by now, hair 2003, and not to the hair the figure was
  // made with.
  EXPECT_EQ(hairColor(), Item(2003)->Color);
}

TEST_F(LookTest, LongHairMakesRoomForHatsAndBags) {
  Make({2003}, {}, FigureOnScreen);
  using Parts = std::set<std::string>;
  // The names of the materials in the hair that would be drawn, as hats and bags remove single
  // parts of it.
  auto hair = [&] {
    std::vector<Engine::MeshInstance> shown;
    person->Appearance()->Hair()->Renderer()->AddTo(shown);
    Parts names;
    for (auto& part : shown) names.insert(part.material->name);
    return names;
  };
  const Parts whole{"hair", "hair back", "hair top"}, withBag{"hair", "hair top"};
  struct {
    Ids worn;
    Parts hair;
  } cases[] = {{{}, whole}, {{Cap}, {"hair", "hair back"}}, {{Cap, Backpack}, {"hair"}}, {{Backpack}, withBag}};
  // A cap removes "hair top" and a bag "hair back". With both, only "hair" is left, and with the
  // bag alone the top has to come back.
  for (auto& [worn, shown] : cases) {
    Wear(worn);
    EXPECT_EQ(hair(), shown);
  }
  // The bag from the last case is still worn, so the new hair must make room for it as soon as it
  // appears.
  user->AppearanceEquipModel.Equip(Item(2009));
  content.player.Pass(0.5);
  EXPECT_EQ(hair(), withBag) << "after a new hairdo, too";
  Wear({});
  EXPECT_EQ(hair(), whole);
  user->CostumeEquipPreviewModel->Equip({Costume(Backpack)});
  content.player.Pass(0.5);
  EXPECT_EQ(hair(), withBag) << "a bag that is only tried on";
}

TEST_F(LookTest, BlinksAndAppliesSettingsToNewParts) {
  auto& character = Make({2001, 4001}, {});
  content.player.Pass(0.5);
  auto eye = [&] { return Body().GetMaterial(PlayerFace).GetTexture(Property::CharacterEyeTexture); };
  auto open = eye();
  ASSERT_TRUE(open);
  // The first change within 5 s is the eyes closing, and they must be open again within 0.3 s.
  ASSERT_TRUE(content.player.WaitUntil([&] { return eye() != open; }, 5));
  EXPECT_TRUE(content.player.WaitUntil([&] { return eye() == open; }, 0.3));

  // Set before the dress and the new hair are loaded. The parts that come later must take over the
  // setting as well.
  character.Grayscale(true);
  Wear({Dress});
  user->AppearanceEquipModel.Equip(Item(2002));
  content.player.Pass(0.5);
  for (auto* part : character.Object().GetAllInTree<Engine::SkinnedMesh>())
    for (int slot = 0; slot < part->MaterialCount(); ++slot)
      EXPECT_EQ(part->GetMaterial(slot).GetFloat(Property::Grayscale, 1), 0) << part->Object().Name();

  character.SetupEnableRenderers(false);
  for (auto* part : character.Object().GetAllInTree<Engine::SkinnedMesh>())
    EXPECT_FALSE(part->IsEnabled()) << part->Object().Name();
}

TEST_F(LookTest, MakesTheFacesThatMotionsAskFor) {
  Make({2001, 4001, 5001}, {});
  content.player.Pass(0.5);
  auto& face = Body().GetMaterial(PlayerFace);
  auto mouth = [&] { return face.GetTexture(Property::CharacterMouthTexture); };
  auto eye = [&] { return face.GetTexture(Property::CharacterEyeTexture); };
  auto own = mouth(), ownEye = eye();
  ASSERT_TRUE(own);
  // Starts the motion in the middle of a blink, on purpose: when the blink ends, it must not put
  // the usual eyes over those of the laugh.
  ASSERT_TRUE(content.player.WaitUntil([&] { return eye() != ownEye; }, 5));
  constexpr int laugh = 3;
  person->FaceAnimator()->Play(*DesignManager::GetSocialMotionDesign(laugh));
  content.player.Pass(0.5);
  EXPECT_NE(mouth(), own);
  EXPECT_NE(eye(), ownEye) << "a blink has ended meanwhile";
  content.player.Pass(2.5);
  // Three seconds after its start, the motion is over and the mouth is the person's own again.
  EXPECT_EQ(mouth(), own);

  auto& events = *person->Animator()->Object().Get<FaceFromAnimation>();
  // The return value tells whether the event was one for the face. The sound event at the end gets
  // false.
  EXPECT_TRUE(events.OnClipEvent("face", "face_feel_mouth_01_02"));
  content.player.Pass(0.5);
  EXPECT_NE(mouth(), own);
  // Right after a blink, there is enough time to load the next expression before another one.
  ASSERT_TRUE(content.player.WaitUntil([&] { return eye() != ownEye; }, 5));
  ASSERT_TRUE(content.player.WaitUntil([&] { return eye() == ownEye; }, 5));
  events.OnClipEvent("face", "face_feel_eye_01_04");
  ASSERT_TRUE(content.player.WaitUntil([&] { return eye() != ownEye; }, 2));
  // The new expression becomes what a blink returns to, in place of the person's own eyes.
  auto smiling = eye();
  ASSERT_TRUE(content.player.WaitUntil([&] { return eye() != smiling; }, 5)) << "the next blink";
  EXPECT_TRUE(content.player.WaitUntil([&] { return eye() == smiling; }, 2)) << "and its end";
  EXPECT_TRUE(events.OnClipEvent("facereset", "eye,mouth"));
  // A reset needs no time to load, so it is checked at once.
  EXPECT_EQ(mouth(), own);
  EXPECT_FALSE(events.OnClipEvent("sfx", "step.wav"));
}

// ---------- two players ----------

namespace {

// Like `LookTest::Shown`, but for any person, as two phones each have their own figure of Ann.
std::set<int> ClothesOf(const CharacterObjectDefault& person) {
  std::set<int> ids;
  person.Costume()->ForEach([&](auto& piece) {
    if (piece.IsShown()) ids.insert(piece.Design->Id);
  });
  return ids;
}

// The hair must have loaded, since nothing is checked for null here. The test below waits for it
// before the first call.
Color HairOf(const CharacterObjectDefault& person) {
  return person.Appearance()->Hair()->Renderer()->GetMaterial().GetColor(Property::CharacterHairColorMax);
}

struct Dressing : TwoPlayers {};

}  // namespace

// Compares Ann as the other player sees her with Ann on her own phone. `Game::Player()` depends on
// which app is current, so `MakeCurrent` has to come before it.
TEST_F(Dressing, IsSeenByTheOther) {
  ASSERT_TRUE(Until([&] { return Ann() && Ann()->BodyRootBone()->IsActive() && Ann()->Appearance()->Hair(); }));
  auto seen = ClothesOf(*Ann());
  auto hair = HairOf(*Ann());
  ann.app.MakeCurrent();
  EXPECT_EQ(ClothesOf(*Game::Player()), seen);
  EXPECT_EQ(HairOf(*Game::Player()), hair);

  // Ann changes her hair on one tab of her wardrobe, and her clothes on the other.
  AppearancePtr other;
  // Only hair of another color will do, as the color is how the test recognizes it.
  for (auto& owned : ModelManager::Instance().Appearances().Get())
    if (owned->Design->Type == AppearanceType::Hair && owned->Color != hair) other = owned;
  ASSERT_TRUE(other);
  std::vector<std::string> taps{
      "menu",       "buttonAppearance",    "lookHair",           std::to_string(other->Design->Id),
      "tabClothes", std::to_string(Dress), std::to_string(Heels)};
  // The hair is chosen on the first tab and the clothes on the second. Changing tabs sends the
  // hair, and only leaving with "buttonBack" sends the clothes.
  for (auto& name : taps) {
    ann.Tap(name);
    Pass(0.5);
  }
  EXPECT_EQ(HairOf(*Ann()), other->Color) << "from one tab to the other";
  EXPECT_EQ(ClothesOf(*Ann()), seen) << "only tried on";
  ann.Tap("buttonBack");
  EXPECT_TRUE(Until([&] { return ClothesOf(*Ann()) == std::set{Dress, Heels}; }));
  EXPECT_TRUE(Until([&] {
    // Made current again at each try, because the wait runs both apps. The check after it relies
    // on this, too.
    ann.app.MakeCurrent();
    return ClothesOf(*Game::Player()) == std::set{Dress, Heels};
  })) << "whoever hears of it first";
  EXPECT_EQ(HairOf(*Game::Player()), other->Color) << "on her own phone, too";

  // The server leaves out a shirt that she doesn't own.
  PacketHandlerWorld::CharacterStyleChangeClient(
      {DesignManager::GetCostumeDesign(Heels), DesignManager::GetCostumeDesign(SuitShirt)})
      .Subscribe();
  // The default shirt replaces the one left out, and the heels from the same request still arrive.
  EXPECT_TRUE(Until([&] { return ClothesOf(*Ann()) == std::set{Shirt, Jeans, Heels}; }));
}

// Looks at the list that would be sent to the server, without sending it.
TEST_F(Dressing, KeepsTriedOnClothesOnlyIfTheyAreOwned) {
  ann.app.MakeCurrent();
  auto& tried = *ModelManager::Instance().GetUserModel().CostumeEquipPreviewModel;
  auto ids = [] {
    std::set<int> list;
    for (auto& design : PacketHandlerWorld::CalcEquipList()) list.insert(design->Id);
    return list;
  };
  EXPECT_EQ(ids(), (std::set{Shirt, Jeans, Shoes}));
  tried.Equip({DesignManager::GetCostumeDesign(Dress)});
  // Ann owns the dress, so it goes into the list in place of shirt and jeans.
  EXPECT_EQ(ids(), (std::set{Dress, Shoes}));
  tried.Clear();
  // The shorts are not hers, so the list falls back to the jeans she wears instead of leaving a
  // gap.
  tried.Equip({DesignManager::GetCostumeDesign(Shorts)});
  EXPECT_EQ(ids(), (std::set{Shirt, Jeans, Shoes})) << "not bought";
}
