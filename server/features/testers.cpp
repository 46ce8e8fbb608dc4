// Commands for testers. The local server obeys everybody.
#include "net/schema/social.h"
#include "server/features/basketball.h"
#include "server/features/basketball_referee.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/purse.h"
#include "server/room.h"

namespace Server {

using Packet::GmCommandType;

// Gives all items of this type, except things with a serial that the player already has.
static void GiveAll(Purse& purse, Purse::MainType type, int count = 1) {
  // Repeating a command adds no second piece where a serial is found, while things without one,
  // given in stacks of 20, add up each time.
  for (auto& design : Game::DesignManager::Item::GetItemDesigns())
    if (design->Type.MainType == type && !purse.SerialOf(design->Id)) purse.Give(design->Id, count);
}

// Commands that aren't listed change nothing in the purse. They aren't refused, since the same
// command also goes to the referee, who may know it.
static void Obey(Purse& purse, GmCommandType command) {
  constexpr int many = 100, stack = 20;
  using MainType = Purse::MainType;
  if (command == GmCommandType::IncreaseGold) purse.Give(Purse::Gold, many);
  if (command == GmCommandType::IncreaseGem) purse.Give(Purse::Gem, many);
  if (command == GmCommandType::Costume) GiveAll(purse, MainType::Costume);
  if (command == GmCommandType::Furniture) GiveAll(purse, MainType::Furniture);
  if (command == GmCommandType::IncreaseMaterial) GiveAll(purse, MainType::RawMaterials, stack);
}

static void Answer(Session& session, bool isDone) {
  session.Send([=](Tavi::PacketBuilder& builder) { return Packet::CreateGMCommandServer(builder, isDone); });
}

void AddTesters(LocalServer& server) {
  server.World().On<Packet::GMCommandClient>(
      [&server](Session& session, auto& request) {
        // The positive answer comes last, so an exception on the way can't follow a success that
        // was already reported.
        Obey(session.Owner()->Of<Purse>(), request.CommandType());
        // Not every session has a referee, so the result is checked before the command is passed
        // on.
        if (auto* referee = server.Get<Courts>().RefereeOf(session)) referee->Obey(request.CommandType());
        Answer(session, true);
      },
      [](Session& session, auto&) { Answer(session, false); });
}

}  // namespace Server
