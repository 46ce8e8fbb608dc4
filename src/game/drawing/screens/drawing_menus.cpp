/*
 * Leads the player from the menus to a drawing, and shows the gallery's slots for opening or
 * saving a picture. New and opened pictures both start with a character action, with -1 for an
 * empty page or else the index of the slot. A slot takes its name from the picture model and loads
 * its thumbnail by itself. Its position among the slots in the tree is its gallery index, so the
 * order in the scene matters.
 */
#include "game/drawing/screens/drawing_menus.h"

#include <algorithm>

#include "game/data/model/model_manager.h"
#include "game/data/model/picture_storage_model.h"
#include "game/drawing/picture_requests.h"
#include "game/drawing/screens/ui_drawing.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/presence.h"
#include "net/web_client.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

// The action brings the board, and the board opens the drawing screen.
static void StartDrawing(Engine::Component& screen, int imageIndex) {
  PacketHandlerWorld::CharacterActionClient(Packet::CharacterActionType::PictureDrawing, nullptr, imageIndex)
      .Subscribe()
      .AddTo(screen);
}

void UILifeStyle::OnStart() {
  UIUser::OnStart();
  buttonDrawing->Clicked()
      .Subscribe([] { UIManager::Instance().Push(Tavi::UIUserType::DrawingMenu, true); })
      .AddTo(this);
}

void UIDrawingMenu::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UsePortraitCamera(*this);
  buttonNew->Clicked().Subscribe([this] { StartDrawing(*this, -1); }).AddTo(this);
  buttonOpen->Clicked().Subscribe([] { UIManager::Instance().Push(Tavi::UIUserType::SubGallery, true); }).AddTo(this);
}

// ---------- slots ----------

void PictureSlot::Refresh(int index) {
  auto& name = ModelManager::Instance().Pictures().PictureDatas().at(std::size_t(index)).name;
  text->SetText(name);
  // Cancels a load that is still running, so that a late thumbnail can't appear in a slot that has
  // since been refreshed, and gives back the old texture.
  Release();
  image->SetEnabled(false);
  if (name.empty()) return;
  // If the thumbnail can't be loaded, the slot keeps its name and the image stays off. The request
  // has already logged the error.
  loading = PacketHandlerWorld::ThumbnailLoadClient(index).Subscribe(
      [this](const std::shared_ptr<Engine::Texture>& thumbnail) {
        image->SetTexture(thumbnail);
        image->SetEnabled(true);
      },
      [](auto) {});
}

void PictureSlot::Release() {
  loading.Dispose();
  // The image is tested because this also runs from `OnDestroy`. The load is ended first, so that
  // no new texture arrives after the old one was given back.
  if (image && image->GetTexture()) Tavi::WebClient::ReleaseImage(image->GetTexture());
  if (image) image->SetTexture(nullptr);
}

static std::vector<PictureSlot*> RefreshSlots(const Engine::Component& owner) {
  auto slots = owner.Object().GetAllInTree<PictureSlot>();
  // The minimum only lets the list shrink: slots beyond the storage limit are left out, and no
  // null slots are added.
  slots.resize(std::min<std::size_t>(slots.size(), PictureStorageMax));
  for (std::size_t i = 0; i < slots.size(); ++i) slots[i]->Refresh(int(i));
  return slots;
}

void UISubGallery::OnStart() {
  UIUser::OnStart();
  auto slots = Object().GetAllInTree<PictureSlot>();
  for (std::size_t i = 0; i < slots.size(); ++i)
    slots[i]
        ->Clicked()
        .Subscribe([=, this, slot = slots[i]] {
          // The name is checked at the click, since the subscription is made once but the names
          // change with each refresh.
          if (slot->HasName()) StartDrawing(*this, int(i));
        })
        .AddTo(this);
}

void UISubGallery::OnUIShow() {
  auto slots = RefreshSlots(*this);
  // Needs the refresh first, because `HasName` reads the text that `Refresh` sets.
  m_coverBlock->Object().SetActive(std::ranges::none_of(slots, &PictureSlot::HasName));
}

void SaveSelectSlotPanel::OnStart() {
  auto slots = Object().GetAllInTree<PictureSlot>();
  for (std::size_t i = 0; i < slots.size(); ++i)
    slots[i]->Clicked().Subscribe([=, this, slot = slots[i]] { OnSelectSlot(int(i), *slot); }).AddTo(this);
  buttonCancel->Clicked().Subscribe([this] { Object().SetActive(false); }).AddTo(this);
}

void SaveSelectSlotPanel::Open() {
  Object().SetActive(true);
  // The names are read anew at each opening, since a save may have filled a slot in the meantime.
  RefreshSlots(*this);
}

void SaveSelectSlotPanel::OnSelectSlot(int index, const PictureSlot& slot) {
  // An empty slot is taken at once. For a filled one, the panel stays open behind the question, so
  // after a no the player can choose another.
  if (!slot.HasName()) return SaveSelectSlot(index);
  UIManager::Instance()
      .ShowPopupYesOrNo(GetString("ui_drawing_title_overwrite"), GetString("ui_drawing_message_overwrite"))
      .Subscribe([=, this](bool yes) {
        if (yes) SaveSelectSlot(index);
      })
      .AddTo(this);
}

void SaveSelectSlotPanel::SaveSelectSlot(int index) {
  Object().SetActive(false);
  // The panel must lie below a `UIDrawing` in the tree, which does the saving and reports a
  // failure.
  Object().GetInParents<UIDrawing>()->DoSave(index);
}

}  // namespace Game
