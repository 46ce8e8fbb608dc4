/*
 * Runs a client against a local server in one process and replaces the client's calls to the
 * layers above with counters and text that a test can compare. Connect fetches a token, opens the
 * world connection and sends the verification; Enter continues until the connection counts as
 * verified. Ignore and DropWorld then disturb the exchange from the server's side. Server state is
 * touched inside server.Do, and waiting goes through player.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/log.h"
#include "engine/tcp_socket.h"
#include "net/connection_manager.h"
#include "net/packet_handler.h"
#include "net/schema/packet.h"
#include "net/server_time.h"
#include "net/upward_calls.h"
#include "server/local_server.h"
#include "server/room.h"
#include "support/player.h"

// A client of the local server's world. It counts the overlays and notes the popups that the layers above would show.
class ConnectionTest : public testing::Test {
 protected:
  ConnectionTest() {
    Engine::Log::SetEnabled(false);
    auto& above = Tavi::UpwardCalls::Current();
    above.ShowWaiting = [this] { ++overlays; };
    // Closes one overlay or all of them: from 3, the count goes to 2, or to 0 if all is set.
    above.BackWaiting = [this](bool all) { overlays = all ? 0 : overlays - 1; };
    above.ShowNetworkError = [this](int code) { popups += "network" + std::to_string(code) + " "; };
    above.ShowServerError = [this](bool, int code) { popups += "server" + std::to_string(code) + " "; };
    above.ShowAuthError = [this] { popups += "auth "; };
    above.ShowUnknownError = [this](int code) { popups += "unknown" + std::to_string(code) + " "; };
    above.IsChangingWorld = [this] { return isChangingWorld; };
    above.StartServerTime = [this](long long time) { serverTime.Start(time); };
    above.SetNextChatConnection = [this](auto info) { chat = info; };
    above.AddChatReconnectMessage = [this] { ++chatReconnections; };
  }
  ~ConnectionTest() override { Engine::Log::SetEnabled(true); }

  auto& Connections() { return Tavi::ConnectionManager::Instance(); }
  void Connect() { Connect({"127.0.0.1", server.World().Port(), Token()}); }
  void Connect(const Tavi::ConnectionInfo& info) {
    bool done = false;
    // The verification is sent only once the connection is made. The subscription is a member, so
    // it outlives this call.
    entering = Connections()
                   .Connect(World, info)
                   .Then([=] { return Tavi::PacketHandler::UserConnectVerifyClient(World, info.AccessToken); })
                   .Subscribe([&] { done = true; });
    ASSERT_TRUE(player.WaitUntil([&] { return done; }));
  }
  void Enter() {
    Connect();
    auto verify = Tavi::PacketHandler::UserConnectDoneClient(World).Subscribe();
    ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(World); }));
  }
  std::string Token() {
    std::string token;
    server.Do([&] { token = server.Users().Issue(server.Users().Login("me"), {}); });
    return token;
  }
  // The next packet of this kind stays unanswered.
  void Ignore(Packet::PacketCode code) {
    server.Do([&] { server.World().orders.ignoreNext = int(code); });
  }
  void DropWorld() {
    server.Do([&] { server.World().DropConnections(); });
    // Waits until the client has noticed the loss too, so that the test continues from a state
    // both sides share.
    ASSERT_TRUE(player.WaitUntil([&] { return !Connections().IsVerified(World); }));
  }

  // Its clock stands still while the server has something to read or to answer.
  struct Client : Player {
    void WaitForOthers(double) override {
      // The sockets settle on both sides of the server's turn: first for what the client sent,
      // then for the answers.
      Engine::TcpSocket::Settle();
      if (server) server->Settle();
      Engine::TcpSocket::Settle();
    }
    std::unique_ptr<Server::LocalServer> server = std::make_unique<Server::LocalServer>("content/remote");
  };

  static constexpr auto World = Tavi::ConnectionType::World;

  Client player;
  // Refers into player, which therefore has to be declared first.
  Server::LocalServer& server = *player.server;
  Engine::Subscription entering;
  Tavi::ServerTime serverTime;
  std::shared_ptr<const Tavi::ConnectionInfo> chat;
  std::string popups;
  int overlays = 0, chatReconnections = 0;
  bool isChangingWorld = false;
};
