/*
 * Fills the widgets that draw an item: icon, number, grade frame and marks. PanelIconWithCount
 * hands the design to its PanelIcon and the number to its PanelCount, and PanelUserMoney is built
 * from two such pairs. A widget can be filled again with another item. Where it shows live data,
 * `following` holds the subscription, and the setters for fixed contents dispose of it first.
 */
#include "game/screens/item_panels.h"

#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"

namespace Game {

void PanelIcon::Set(const ItemDesign& design) { image->Set(design.GetIconPath(m_index), true); }

void PanelCount::Set(std::int64_t count, int newDisplay) {
  // `newDisplay` is a set of flags: for 1500, the value 3 gives "X 1,500", 1 gives "1,500" and 0
  // gives "1500".
  auto number = newDisplay & Separator ? Engine::Format("{0:N0}", count) : std::to_string(count);
  text->SetText((newDisplay & Multiply ? "X " : "") + number);
}

// ---------- icon and count ----------

void PanelIconWithCount::ShowIcon(const DesignPtr<ItemDesign>& design) {
  if (design)
    panelIcon->Set(*design);
  else
    panelIcon->Clear();
}

void PanelIconWithCount::Set(const ItemWithCountDesign& item) {
  using namespace DesignManager::Item;
  // Without a main type the id alone finds the design. With one, an id of 0 stands for the first
  // design of that type.
  if (item.ItemType == TypeDesign::ItemMainType::None) return SetByItemId(item.ItemId, item.Count);
  Set(item.ItemId ? GetItemFirstDesignByMainType(item.ItemType, item.ItemId)
                  : GetItemFirstDesignByMainType(item.ItemType),
      item.Count);
}

void PanelIconWithCount::Set(const DesignPtr<ItemDesign>& design, std::int64_t count) {
  // Otherwise a later change in what the player has would overwrite the given number.
  following.Dispose();
  ShowIcon(design);
  panelCount->Set(count);
}

void PanelIconWithCount::SetByItemId(int itemId) {
  ShowIcon(DesignManager::Item::GetItemDesign(itemId));
  auto& store = ModelManager::Instance();
  // Before the models are initialized there is no count to follow, so just the icon is set.
  if (store.IsInitialized())
    following = store.Items().ObserveCount(itemId).Subscribe([this](int count) { panelCount->Set(count); });
}

void PanelUserMoney::OnStart() {
  constexpr int gold = 101, gem = 201;
  panelGold->SetByItemId(gold);
  panelGem->SetByItemId(gem);
}

// ---------- inventory cells ----------

void ItemGradeSelector::Setup(TypeDesign::ItemGrade grade) {
  // The grade is an index into the images: grade 2 shows the third and hides the others. A grade
  // outside the list hides them all.
  for (std::size_t i = 0; i < m_gradeImages.size(); ++i)
    if (m_gradeImages[i]) m_gradeImages[i]->Object().SetActive(int(i) == int(grade));
}

static void Show(const Engine::Ref<Engine::Image>& mark, bool visible) {
  if (mark) mark->Object().SetActive(visible);
}

void PanelItemInventoryElement::ShowDesign(const ItemDesign& design) {
  if (m_gradeSelector) m_gradeSelector->Setup(design.Grade);
  m_iconImage->Set(design.GetIconPath(0), true);
}

void PanelItemInventoryElement::Set(const ItemDesign& design) {
  following.Dispose();
  ShowDesign(design);
  for (auto* mark : {&m_favoritesImage, &m_lockImage, &m_usedImage, &m_newImage}) Show(*mark, false);
}

void PanelItemInventoryElement::Set(const std::shared_ptr<ItemModel>& model) {
  ShowDesign(*model->Design);
  // The first notification is skipped, so that binding the cell doesn't mark the item as new. The
  // callback shares ownership of the model, which therefore lives as long as the subscription.
  following = model->changed.Observe().Skip(1).Subscribe([this, model] { ShowMarks(*model, true); });
  ShowMarks(*model, false);
}

void PanelItemInventoryElement::ShowMarks(const ItemModel& model, bool isNew) {
  Show(m_newImage, isNew);
  Show(m_favoritesImage, model.IsFavorite());
  Show(m_lockImage, model.IsLocked());
  Show(m_usedImage, model.IsUsed());
}

}  // namespace Game
