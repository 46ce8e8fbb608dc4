#pragma once

namespace Server {

class LocalServer;
class Session;

// Gives points for a match, and tells the player. Call this before they are told the match's result.
void RewardMatch(LocalServer& server, Session& session, bool hasWon);

}  // namespace Server
