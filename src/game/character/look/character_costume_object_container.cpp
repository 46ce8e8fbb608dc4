/*
 * Keeps a body dressed in a given set of designs. Missing pieces load side by side, and each goes
 * on as soon as it arrives and pushes out what shares its slot; surplus pieces go once all loads
 * have ended. The worn pieces sit in a map by type, whose references may have become null, so
 * walks over the map skip or drop those.
 */
#include "game/character/look/character_costume_object_container.h"

#include <algorithm>

#include "core/debugger.h"
#include "engine/scene_object.h"
#include "engine/world/skinned_mesh.h"

namespace Game {

using Engine::Observable, Engine::Unit;

Observable<Unit> CharacterCostumeObjectContainer::Create(const Designs& designs, int layer) {
  std::vector<Observable<Unit>> missing;
  // Null designs and those already worn are skipped, so asking again for a set that is fully worn
  // loads nothing.
  for (auto& design : designs)
    if (design && !Any([&](auto& piece) { return piece.Design == design; }))
      missing.push_back(CreatePiece(design, layer));
  // The list is copied, since the caller's own may be gone by the time the loads end. A design
  // that failed to load doesn't save the old piece in its slot, which goes unless it is in the
  // list too.
  return Engine::WhenAll(missing).Map([this, designs] {
    TakeOff(
        [&](auto& worn) { return std::ranges::none_of(designs, [&](auto& design) { return design.get() == &worn; }); });
    return Unit();
  });
}

Observable<Unit> CharacterCostumeObjectContainer::CreatePiece(const DesignPtr<CharacterCostumeDesign>& design,
                                                              int layer) {
  return CharacterCostumeObject::Create(design, *wearer.attachedRoot, wearer.parent, *wearer.rootBone, *wearer.body)
      .Map([this, layer](CharacterCostumeObject* piece) {
        if (piece) PutOn(*piece, layer);
        return Unit();
      })
      .Catch([](std::exception_ptr error) {
        // A piece that can't be loaded doesn't stop the others.
        Tavi::Debugger::LogException(error);
        return Observable<Unit>::Return({});
      });
}

void CharacterCostumeObjectContainer::PutOn(CharacterCostumeObject& piece, int layer) {
  // This comes before the new piece is stored, or the condition could match that one as well. It
  // also ends the old piece's effect on the body before the new one's begins.
  TakeOff([&](auto& worn) { return worn.IsSameSlot(piece.Design->Type); });
  piece.Show(true);
  piece.SetBlendShape(wearer.build);
  for (auto [property, value] : wearer.materialProperties) piece.SetMaterialProperty(property, value);
  piece.Object().SetLayerOfTree(layer);
  costumes[piece.Design->Type] = piece;
}

void CharacterCostumeObjectContainer::TakeOff(const std::function<bool(const CharacterCostumeDesign&)>& condition) {
  std::erase_if(costumes, [&](auto& entry) {
    auto& [type, piece] = entry;
    // A null reference is dropped without asking the condition, which needs a design to look at.
    if (piece && !condition(*piece->Design)) return false;
    if (piece) piece->TakeOff();
    return true;
  });
}

void CharacterCostumeObjectContainer::Activate(const Condition& isActive) const {
  ForEach([&](auto& piece) { piece.Show(isActive(piece)); });
}

bool CharacterCostumeObjectContainer::Any(const Condition& condition) const {
  return std::ranges::any_of(costumes, [&](auto& entry) { return entry.second && condition(*entry.second); });
}

void CharacterCostumeObjectContainer::ForEach(const std::function<void(CharacterCostumeObject&)>& action) const {
  for (auto& [type, piece] : costumes)
    if (piece) action(*piece);
}

bool CharacterCostumeObjectContainer::HasSameSlotTypeCostume(const CharacterCostumeDesign& design) const {
  return Any([&](auto& piece) { return design.IsSameSlot(piece.Design->Type); });
}

}  // namespace Game
