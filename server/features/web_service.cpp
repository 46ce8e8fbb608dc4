// The web service. It tells clients whether the game is available, and signs players in.
#include <nlohmann/json.hpp>

#include "engine/random.h"
#include "server/accounts.h"
#include "server/features/characters.h"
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

// Where the player goes after signing in. New players create their character in a place of their own.
static Way FirstWay(LocalServer& server, Account& account) {
  if (HasCharacter(account)) return account.home;
  if (server.service.asksForCharacter) return {{Packet::ServerTypeEnum::CharCreateScene, account.userIndex}};
  // The seed is the user index, so the generator starts the same way for an account whenever it
  // signs in.
  Engine::Random random(std::uint64_t(account.userIndex));
  MakeCharacter(account, RandomLooks(random));
  return {};
}

static HttpAnswer Login(LocalServer& server, const HttpMessage& message) {
  using Packet::SocialType;
  // With exceptions off, malformed JSON gives a discarded value. That isn't an object, so the type
  // becomes 0. A `social_type` that isn't a number does throw, and `HttpServer::Answer` turns this
  // into status 400.
  auto request = json::parse(message.body, nullptr, false);
  auto type = SocialType(request.is_object() ? request.value("social_type", 0) : 0);
  if (type < SocialType::Guest || type > SocialType::Apple) return {400, "{}"};
  // This comes before `Login`, so a refused player touches no account and gets no token. The
  // refusal is still status 200, with the reason in `result`.
  if (server.service.loginResult != 1) return {200, json{{"result", server.service.loginResult}}.dump()};
  auto token = request.value("access_token", "");
  auto account = server.Users().Login(token);
  // FirstWay may create a character, so it has to run before `new_account` is worked out below.
  // The token then carries the place and role that the reply also names.
  auto [place, role] = FirstWay(server, *account);
  json connection{{"ip", "127.0.0.1"},
                  {"port", server.World().Port()},
                  {"account_token", server.Users().Issue(account, {place, role})}};
  json reply{{"result", 1},
             {"user_index", account->userIndex},
             {"guest_id", account->guestId},
             {"new_account", !HasCharacter(*account)},
             {"connect_info", connection},
             {"server_type", int(place.type)},
             {"contents_type", int(role.contents)},
             {"image_url", server.Url() + "/pictures/"},
             {"apple_refresh_token", type == SocialType::Apple ? token : ""}};
  return {200, reply.dump()};
}

// The handlers keep a reference to the server and read `service` at each request, so a change to
// it shows in the next answer.
void AddWebService(LocalServer& server) {
  server.Http().Handle("/service/server_info", [&server](auto&) { return ServerInfo(server.service); });
  server.Http().Handle("/service/login", [&server](const HttpMessage& message) { return Login(server, message); });
}

}  // namespace Server
