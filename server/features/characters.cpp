// Creates characters, and changes their looks and clothes.
#include "server/features/characters.h"

#include <algorithm>

#include "engine/random.h"
#include "net/packet_lists.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "rules/design/appearance_design.h"
#include "server/door.h"
#include "server/features/features.h"
#include "server/features/presence.h"
#include "server/local_server.h"
#include "server/looks.h"
#include "server/purse.h"

namespace Server {

using Game::DesignManager::GetCharacterAppearanceDesign;
using Game::DesignManager::GetCharacterAppearanceDesigns;
using Tavi::PacketBuilder;
using AppearanceType = Game::TypeDesign::AppearanceType;
using CostumeType = Game::TypeDesign::CostumeType;

// Worn parts are the only sign of a character, so this list must not become empty once there is
// one. PutOn keeps to this, as it adds a part after each removal.
bool HasCharacter(Account& account) { return !account.Of<Looks>().worn.empty(); }

// Both checks come before the removal, so an unknown or unowned part leaves the looks as they
// were. Putting on a part that is worn already removes it and adds it again, so it is never listed
// twice.
void PutOn(Looks& looks, int id) {
  auto design = GetCharacterAppearanceDesign(id);
  if (!design || !looks.Owns(id)) return;
  // A worn part without a design has no type to compare, so it is dropped as well at the first
  // change.
  std::erase_if(looks.worn, [&](int worn) {
    auto before = GetCharacterAppearanceDesign(worn);  // null if the tables don't have this part
    return !before || before->Type == design->Type;
  });
  looks.worn.push_back(id);
}

static void OwnMore(Looks& looks) {
  // How many extra parts of a type the player gets, besides the free ones. With 2 for hair, the
  // first two unowned styles pass (2 > 0, 1 > 0) and the third fails (0 > 0). A type that isn't
  // listed starts at 0 in the map, so it gets none. Parts that are owned or free are decided
  // before the count is touched and don't use it up.
  std::map<AppearanceType, int> more{
      {AppearanceType::Hair, 2}, {AppearanceType::Eyebrow, 1}, {AppearanceType::Eye, 1}, {AppearanceType::Mouth, 1}};
  for (auto& design : GetCharacterAppearanceDesigns())
    if (!looks.Owns(design->Id) && (design->IsFreeType() || more[design->Type]-- > 0))
      looks.Own(design->Id, design->HasColor() ? design->Value : 0);
}

void MakeCharacter(Account& account, const std::vector<Packet::AppearancePacketInfo>& chosen) {
  // Starts from empty looks, so nothing worn or owned from an earlier character remains.
  auto& looks = account.Of<Looks>() = {};
  for (auto& part : chosen) {
    // Keeps ids that the tables don't have out of the wardrobe. If no chosen part is known,
    // nothing is worn and HasCharacter stays false.
    if (!GetCharacterAppearanceDesign(part.AppearanceIndex())) continue;
    // Must come before PutOn, which ignores parts that aren't owned.
    looks.Own(part.AppearanceIndex(), part.Color());
    PutOn(looks, part.AppearanceIndex());
  }
  // Runs after the chosen parts are owned, so that they don't count towards the extra ones.
  OwnMore(looks);
  constexpr int shirt = 303025, jeans = 304017, shoes = 307016, dress = 305001, heels = 307019, cap = 300001;
  // Both calls dress the same default role. This one serves to put the dress, heels and cap into
  // the purse; the next one decides what is worn at the start.
  Dress(account, {dress, heels, cap});
  Dress(account, {shirt, jeans, shoes});
}

void Dress(Account& account, const std::vector<int>& costumes, Role role) {
  auto& purse = account.Of<Purse>();
  std::vector<std::int64_t> serials;
  for (int id : costumes) {
    // Gives only what is missing, so dressing twice in the same clothes adds no second piece.
    // Styles refer to clothes by serial and not by design id, hence the lookup afterwards.
    if (!purse.SerialOf(id)) purse.Give(id);
    serials.push_back(purse.SerialOf(id));
  }
  account.Of<Looks>().SetStyle(role, serials);
}

template <class T>
static auto& AnyOf(const std::vector<T>& all, Engine::Random& random) {
  // The list must not be empty, or no index is valid and at() throws; both callers check this
  // first. The result refers into the list and must not outlive it.
  return all.at(std::size_t(random.Range(0, int(all.size()))));
}

std::vector<Packet::AppearancePacketInfo> RandomLooks(Engine::Random& random) {
  std::vector<Packet::AppearancePacketInfo> looks;
  for (int type = int(AppearanceType::Body); type < int(AppearanceType::End); ++type) {
    // A copy, so that filtering by type leaves the design table whole for the next round.
    auto designs = GetCharacterAppearanceDesigns();
    std::erase_if(designs, [=](auto& design) { return design->Type != AppearanceType(type); });
    if (designs.empty()) continue;
    auto& design = AnyOf(designs, random);
    looks.emplace_back(design->Id, design->HasColor() ? design->Value : 0);
  }
  return looks;
}

std::vector<int> RandomClothes(Engine::Random& random) {
  // Shoes are always included, and then either a onepiece or a top with bottoms, never both. Each
  // extra is drawn separately. A type without designs is left out in the end.
  std::vector<CostumeType> types{CostumeType::Shoes};
  if (random.Range(0, 4) == 0)
    types.push_back(CostumeType::Onepiece);
  else
    types.insert(types.end(), {CostumeType::Top, CostumeType::Bottoms});
  for (auto extra : {CostumeType::Head, CostumeType::Glass, CostumeType::Socks, CostumeType::Back})
    if (random.Range(0, 4) == 0) types.push_back(extra);
  std::vector<int> clothes;
  for (auto type : types) {
    auto designs = Game::DesignManager::GetCostumeDesigns();
    std::erase_if(designs, [=](auto& design) { return design->Type != type; });
    if (!designs.empty()) clothes.push_back(AnyOf(designs, random)->Id);
  }
  return clothes;
}

namespace {

// FlatBuffers can't build a vector or another table while a table is open. So all lists are
// written first, and the returned function only adds their offsets to the user info. It captures
// them by value because it runs after this function has returned.
LocalServer::InfoFields Tell(Account& account, PacketBuilder& builder) {
  auto& looks = account.Of<Looks>();
  auto worn = builder.CreateVector(looks.worn);
  auto owned = builder.CreateVectorOfStructs(looks.Owned());
  std::vector<Packet::CostumeInventoryPacketInfo> costumes;
  for (auto& costume : account.Of<Purse>().Things(Purse::MainType::Costume))
    costumes.emplace_back(costume.id, costume.serial);
  auto costumeList = builder.CreateVectorOfStructs(costumes);
  std::vector<flatbuffers::Offset<Packet::StylePacketInfo>> styles;
  for (auto& style : looks.styles)
    styles.push_back(Packet::CreateStylePacketInfoDirect(builder, style.contents, style.position, &style.costumes));
  auto styleList = builder.CreateVector(styles);
  return [=](Packet::UserInfoServerBuilder& info) {
    info.add_AppearanceList(worn);
    info.add_AppearanceInventoryList(owned);
    info.add_CostumeInventoryList(costumeList);
    info.add_StyleList(styleList);
  };
}

constexpr int Done = 1, NameTaken = 2;

void RefuseName(Session& session) {
  session.Send([](PacketBuilder& builder) { return Packet::CreateCharacterCreateServer(builder, NameTaken); });
}

void Create(LocalServer& server, Session& session, const Packet::CharacterCreateClient& request) {
  // The name comes first: if it is refused, the account's looks and clothes haven't been touched.
  if (!server.Users().Rename(*session.Owner(), Tavi::ToText(request.Name()))) return RefuseName(session);
  std::vector<Packet::AppearancePacketInfo> looks;
  Tavi::ForEach(request.AppearanceList(), [&](auto* part) { looks.push_back(*part); });
  MakeCharacter(*session.Owner(), looks);
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateCharacterCreateServer(builder, Done, OpenDoor(server, builder, session.Owner(), {}));
  });
}

void ChangeLooks(Presence& presence, Session& session, const Packet::CharacterAppearanceChangeClient& request) {
  auto& looks = session.Owner()->Of<Looks>();
  // PutOn skips parts that the player doesn't own, and the request still gets its normal answer.
  Tavi::ForEach(request.AppearanceList(), [&](int id) { PutOn(looks, id); });
  session.Send([](PacketBuilder& builder) { return Packet::CreateCharacterAppearanceChangeServer(builder); });
  presence.TellLooks(session);
}

void ChangeClothes(Presence& presence, Session& session, const Packet::CharacterStyleChangeClient& request) {
  auto& account = *session.Owner();
  // Taken before the style changes, to compare with afterwards. A request can also change a style
  // that isn't in use now; then both lists are equal and the others aren't told.
  auto before = ClothesOf(account, session.As());
  std::vector<std::int64_t> owned;
  Tavi::ForEach(request.CostumeSerialList(), [&](std::int64_t serial) {
    // Drops serials that the player's purse has no item for.
    if (account.Of<Purse>().ItemOf(serial)) owned.push_back(serial);
  });
  account.Of<Looks>().SetStyle({request.ContentsType(), request.Position()}, owned);
  session.Send([](PacketBuilder& builder) { return Packet::CreateCharacterStyleChangeServer(builder); });
  auto now = ClothesOf(account, session.As());
  if (now == before) return;
  presence.TellOthers(session, [&](PacketBuilder& builder) {
    return Packet::CreateCharacterStyleChangeServerNotifyDirect(builder, session.UserIndex(), &now);
  });
}

}  // namespace

// The handlers keep references to the server and to Presence, so both must live as long as the
// handlers do.
void AddCharacters(LocalServer& server) {
  auto& world = server.World();
  auto& presence = server.Get<Presence>();
  server.OnUserInfo(Tell);
  world.On<Packet::CharacterCreateClient>([&](Session& session, auto& request) { Create(server, session, request); },
                                          [](Session& session, auto&) { RefuseName(session); });
  world.On<Packet::CharacterAppearanceChangeClient>(
      [&](Session& session, auto& request) { ChangeLooks(presence, session, request); });
  world.On<Packet::CharacterStyleChangeClient>(
      [&](Session& session, auto& request) { ChangeClothes(presence, session, request); });
}

}  // namespace Server
