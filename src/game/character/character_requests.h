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
// The player looks like this from now on. Nothing is tried on any more.
Engine::Observable<Engine::Unit> CharacterAppearanceChangeClient(const std::vector<AppearancePtr>& modelList);
// The player wears exactly these for the contents of the moment, as far as they own them.
Engine::Observable<Engine::Unit> CharacterStyleChangeClient(
    const std::vector<DesignPtr<CharacterCostumeDesign>>& costumeDesigns);
// What to wear when all that is tried on and owned is kept on.
std::vector<DesignPtr<CharacterCostumeDesign>> CalcEquipList();

}  // namespace PacketHandlerWorld

// What others change about themselves. Once, at the app's start.
void HandleLooks();

}  // namespace Game
