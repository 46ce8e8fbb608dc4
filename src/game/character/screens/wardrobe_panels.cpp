/*
 * Lets the player try on looks and costumes in the wardrobe and sends the outcome as a request. A
 * tap on a list element goes through TryOn, which changes a preview model of the user model and
 * leaves the models of what is worn as they are. IsChanged reads the preview alone, while the two
 * save methods combine it with what is worn and send one complete list. Init has to run before
 * Set, since it fills the `scrollviews` that Set goes through.
 */
#include "game/character/screens/wardrobe_panels.h"

#include "game/character/character_requests.h"
#include "game/character/screens/panel_character_preview.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"

namespace Game {

using Engine::Observable, Engine::Unit;
using AppearanceType = TypeDesign::AppearanceType;

static UserModel& User() { return ModelManager::Instance().GetUserModel(); }

// ---------- looks ----------

// Tapping what the player already wears takes off what was tried on in its place.
static void TryOn(const AppearancePtr& item) {
  auto& tried = *User().AppearanceEquipPreviewModel;
  // Unlike with costumes, a second tap on a look that is being tried on doesn't take it off but
  // equips it again.
  if (User().AppearanceEquipModel.Get(item->Design->Type) == item)
    tried.Unequip(item->Design->Type);
  else
    tried.Equip(item->Design, item->Color);
}

void PanelCharacterAppearance::Init() {
  for (auto* list : Object().GetAllInTree<ScrollViewCharacterAppearance>()) {
    scrollviews.emplace_back(list);
    if (!list->View) continue;
    list->View->OnClickAsObservable()
        .Subscribe([](const Tavi::ElementPtr& element) {
          if (auto* item = dynamic_cast<CharacterAppearanceElement*>(element.get())) TryOn(item->Model);
        })
        .AddTo(this);
  }
}

void PanelCharacterAppearance::Set(PanelCharacterPreview& panelPreview) {
  // Drops the subscriptions of an earlier Set. Without this, showing a list would move the preview
  // once for every time that Set has run.
  disposables.Clear();
  for (auto& list : scrollviews) {
    list->Set();
    bool isWhole = list->Category == AppearanceType::Body || list->Category == AppearanceType::Skin;
    auto point = isWhole ? PanelCharacterPreview::Full : PanelCharacterPreview::Head;
    disposables.Own(
        list->Shown.AsObservable().Subscribe([point, preview = Engine::Ref(panelPreview)] { preview->Focus(point); }));
  }
}

bool PanelCharacterAppearance::IsChanged() { return !User().AppearanceEquipPreviewModel->Get().empty(); }

Observable<Unit> PanelCharacterAppearance::CharacterAppearanceChangeClient() {
  auto& tried = *User().AppearanceEquipPreviewModel;
  std::vector<AppearancePtr> list;
  for (auto& item : tried.Get())
    if (auto owned = ModelManager::Instance().Appearances().Get(item.Design->Id)) list.push_back(owned);
  // Fills up the types for which nothing is tried on. With body A and skin B worn and skin C tried
  // on, the request holds C and A.
  for (auto& worn : User().AppearanceEquipModel.Get())
    if (!tried.Get(worn->Design->Type)) list.push_back(worn);
  return PacketHandlerWorld::CharacterAppearanceChangeClient(list);
}

// ---------- clothes ----------

// The first tap puts a costume on, the next one takes it off.
static void TryOn(const DesignPtr<CharacterCostumeDesign>& design) {
  auto& tried = *User().CostumeEquipPreviewModel;
  auto worn = User().ContentsStorageModel->Get()->CostumeEquipModel.Get(design->Type);
  // A worn costume whose type is hidden doesn't count as worn, so the next tap on it reaches Equip
  // and puts it back on.
  bool isWorn = worn && worn->Design == design && !tried.GetHiddenTypes().contains(design->Type);
  if (isWorn || tried.Get(design->Type) == design)
    tried.Unequip({design});
  else
    tried.Equip({design});
}

void PanelCharacterCostume::Init() {
  for (auto* list : Object().GetAllInTree<ScrollViewCharacterCostume>()) {
    // The category is the number of lists found so far, so the first list gets 0 and the second 1.
    // The order in the tree must therefore match CostumeCategory, and the list may be added only
    // after this line.
    list->Init(CostumeCategory(scrollviews.size()));
    scrollviews.emplace_back(list);
    if (!list->View) continue;
    list->View->OnClickAsObservable()
        .Subscribe([](const Tavi::ElementPtr& element) {
          if (auto* item = dynamic_cast<CharacterCostumeElement*>(element.get())) TryOn(item->model->Design);
        })
        .AddTo(this);
  }
}

void PanelCharacterCostume::Set() {
  for (auto& list : scrollviews) list->Set();
}

bool PanelCharacterCostume::IsChanged() {
  auto& tried = *User().CostumeEquipPreviewModel;
  // Taking off a worn costume can leave nothing tried on, so the hidden types count as a change
  // too.
  return !tried.Get().empty() || !tried.GetHiddenTypes().empty();
}

Observable<Unit> PanelCharacterCostume::CharacterStyleChangeClient() {
  auto& tried = *User().CostumeEquipPreviewModel;
  // This is a copy, so adding the worn designs doesn't alter the preview.
  auto designs = tried.Get();
  for (auto& worn : User().ContentsStorageModel->Get()->CostumeEquipModel.Get())
    if (!tried.GetHiddenTypes().contains(worn->Design->Type)) designs.push_back(worn->Design);
  return PacketHandlerWorld::CharacterStyleChangeClient(designs);
}

}  // namespace Game
