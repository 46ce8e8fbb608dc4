#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/observable.h"
#include "game/data/model/appearance_models.h"
#include "rules/design/appearance_design.h"

namespace Packet {
struct CharacterCreateServer;
}

namespace Game {

namespace PacketHandlerWorld {

enum class CharacterCreateResult { Success = 1, NickNameDuplicate = 2 };

Engine::Observable<std::shared_ptr<const Packet::CharacterCreateServer>> CharacterCreateClient(
    const std::vector<AppearancePtr>& modelList, const std::string& name);
// Saves what the player's face and body look like, and drops whatever else was being tried on.
Engine::Observable<Engine::Unit> CharacterAppearanceChangeClient(const std::vector<AppearancePtr>& modelList);
// Saves what the player wears in the current contents. Costumes that they don't own are left out.
Engine::Observable<Engine::Unit> CharacterStyleChangeClient(
    const std::vector<DesignPtr<CharacterCostumeDesign>>& costumeDesigns);
// What the player would wear if they kept all costumes that they are trying on and already own.
std::vector<DesignPtr<CharacterCostumeDesign>> CalcEquipList();

}  // namespace PacketHandlerWorld

// Shows the new looks and clothes of other players. Called once, when the app starts.
void HandleLooks();

}  // namespace Game
