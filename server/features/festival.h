#pragma once

namespace Server {

class LocalServer;
class Session;

// Points for a match, told to the player before its result.
void RewardMatch(LocalServer& server, Session& session, bool hasWon);

}  // namespace Server
