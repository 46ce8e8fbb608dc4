// The service that tells what is up, and signs players in.
#include <nlohmann/json.hpp>

#include "server/accounts.h"
#include "server/features/features.h"
#include "server/http_server.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using nlohmann::json;

static HttpAnswer ServerInfo(const LocalServer::Service& service) {
  json reply{{"redirect_url", ""},
             {"maintenance", service.isMaintained},
             {"need_update", service.needsUpdate},
             {"data_version", 1}};
  return {200, reply.dump()};
}

static HttpAnswer Login(LocalServer& server, const HttpMessage& message) {
  using Packet::SocialType;
  auto request = json::parse(message.body, nullptr, false);
  auto type = SocialType(request.is_object() ? request.value("social_type", 0) : 0);
  if (type < SocialType::Guest || type > SocialType::Apple) return {400, "{}"};
  if (server.service.loginResult != 1) return {200, json{{"result", server.service.loginResult}}.dump()};
  auto token = request.value("access_token", "");
  auto account = server.Users().Login(token);
  Place city;
  json connection{
      {"ip", "127.0.0.1"}, {"port", server.World().Port()}, {"account_token", server.Users().Issue(account, city)}};
  json reply{{"result", 1},
             {"user_index", account->userIndex},
             {"guest_id", account->guestId},
             {"new_account", false},
             {"connect_info", connection},
             {"server_type", int(city.type)},
             {"contents_type", 0},
             {"image_url", server.Url() + "/pictures/"},
             {"apple_refresh_token", type == SocialType::Apple ? token : ""}};
  return {200, reply.dump()};
}

void AddWebService(LocalServer& server) {
  server.Http().Handle("/service/server_info", [&server](auto&) { return ServerInfo(server.service); });
  server.Http().Handle("/service/login", [&server](const HttpMessage& message) { return Login(server, message); });
}

}  // namespace Server
