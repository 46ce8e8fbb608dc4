/*
 * Builds a new character in a local `UserModel`, which the figure and the selection panels share,
 * and sends it to the server once a name is chosen. The looks start with the first design of each
 * type and can be drawn at random. Confirming opens the name screen, and each name it gives is
 * sent together with the current looks. When the server reports success, its connection info is
 * stored and the intro is loaded.
 */
#include "game/character/screens/ui_character_create.h"

#include "engine/random.h"
#include "game/character/character_requests.h"
#include "game/character/screens/create_panels.h"
#include "game/character/screens/ui_user_name_input.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "game/startup/account_manager.h"
#include "game/startup/intro.h"
#include "game/world/world_manager.h"
#include "net/packet_lists.h"
#include "net/schema/character.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using AppearanceType = TypeDesign::AppearanceType;

// Chooses a design for each type that newcomers can choose from. `indexOf` gets the number of designs, and returns the
// index of one.
template <class F>
static std::vector<AppearancePtr> Choose(F indexOf) {
  std::vector<AppearancePtr> looks;
  for (int type = int(AppearanceType::Body); type < int(AppearanceType::End); ++type) {
    auto designs = DesignManager::GetCharacterCreateAppearances(AppearanceType(type));
    // A type without designs is left out, so `indexOf` always gets at least 1. It must return an
    // index below the count, or `at` throws: with three designs, 0 to 2.
    if (designs.empty()) continue;
    auto& design = designs.at(std::size_t(indexOf(int(designs.size()))));
    looks.push_back(std::make_shared<CharacterAppearanceModel>(design, design->Color));
  }
  return looks;
}

void UICharacterCreate::OnStart() {
  UIUser::OnStart();
  m_buttonConfirm->Clicked().Subscribe([this] { ConfirmCreateCharacter(); }).AddTo(this);
  m_buttonRandom->Clicked().Subscribe([this] { RandomCharacter(); }).AddTo(this);
  // Creates `m_userModel`, so it must run before the panels below are given its equip model.
  InitPreview();
  auto& equipModel = m_userModel->AppearanceEquipModel;
  for (auto* panel : Object().GetAllInTree<PanelCharacterAppearanceSelect>()) panel->Set(equipModel);
  for (auto* panel : Object().GetAllInTree<PanelCharacterAppearanceToggles>()) panel->Set(equipModel);
}

void UICharacterCreate::InitPreview() {
  constexpr int shirt = 303025, jeans = 304017, shoes = 307016;
  // Index 0 picks the first design of each type, so the screen opens with the same looks each
  // time. The clothes are fixed.
  m_userModel = UserModel::CreateForNewUser(Choose([](int) { return 0; }), {shirt, jeans, shoes});
  ShowPreview();
}

void UICharacterCreate::ShowPreview() {
  m_panelCharacterPreview->CreateCharacterPreview(m_userModel, CharacterObjectBase::TemplateType::Preview,
                                                  CharacterObjectBase::AnimatorType::PreviewIdle,
                                                  CharacterObjectBase::Preview);
}

void UICharacterCreate::RandomCharacter() {
  // Changes the existing model instead of creating another, since the panels were given this one
  // in `OnStart`. The figure is then built anew from it.
  m_userModel->AppearanceEquipModel.Equip(Choose([](int count) { return Engine::Random::Current().Range(0, count); }));
  ShowPreview();
}

void UICharacterCreate::ConfirmCreateCharacter() {
  auto& screen = Tavi::UIManager::Instance().Push(Tavi::UIUserType::UserNameInput);
  // Kept in a member and not tied to a single answer: the name screen can give several names,
  // until `OnCreated` ends the subscription.
  disposable =
      screen.Get<UIUserNameInput>()->Set().Subscribe([this](const std::string& name) { SendCharacterCreate(name); });
}

void UICharacterCreate::SendCharacterCreate(const std::string& name) {
  // A failed request changes nothing here, so the player can confirm a name again.
  PacketHandlerWorld::CharacterCreateClient(m_userModel->AppearanceEquipModel.Get(), name)
      .Subscribe([this](const auto& reply) { OnCreated(*reply); }, [](std::exception_ptr) {})
      .AddTo(this);
}

void UICharacterCreate::OnCreated(const Packet::CharacterCreateServer& reply) {
  using enum PacketHandlerWorld::CharacterCreateResult;
  auto result = PacketHandlerWorld::CharacterCreateResult(reply.Result());
  if (result == NickNameDuplicate) UIManagerExtension::ShowToast("", GetString("ui_character_name_duplicate"));
  // After a duplicate name, the method ends here with the name subscription still active, so
  // another name can be sent. A success without connection info stops here too, since the steps
  // below read it.
  if (result != Success || !reply.ConnectInfo()) return;
  disposable.Dispose();  // another name would create another character
  auto& door = *reply.ConnectInfo();
  AccountManager::Instance().SetNextConnectionInfo(Tavi::ToText(door.Ip()), door.Port(),
                                                   Tavi::ToText(door.AccessToken()));
  Intro::Load();
}

}  // namespace Game
