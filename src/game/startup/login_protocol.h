/*
 * Describes the login exchange, a JSON POST to the path "login", together with the two records
 * that it sends and receives. The caller fills Request, GetBody turns it into JSON, and
 * SetResponse parses the reply's text into Response, where the caller finds it.
 */
#pragma once
#include "net/protocol_base.h"

namespace Game {

// Signs in to the game. The answer says who the player is, and which server has their first world.
class Login : public Tavi::WebProtocol::ProtocolBase {
 public:
  struct RequestBody : Engine::Record {
    FIELDS(Engine::Record, social_type, access_token, apple_login_authorize, world_index, marketing_info, night_push)
    int social_type = 0;
    std::string access_token;
    bool apple_login_authorize = false;
    int world_index = 1;
    bool marketing_info = false, night_push = false;
  };
  struct ConnectInfo : Engine::Record {
    FIELDS(Engine::Record, ip, port, account_token)
    std::string ip;
    int port = 0;
    std::string account_token;
  };
  struct ResponseBody : Engine::Record {
    FIELDS(Engine::Record, result, user_index, guest_id, new_account, connect_info, server_type, contents_type,
           image_url, apple_refresh_token)
    int result = 0, user_index = 0;
    std::string guest_id;
    bool new_account = false;
    ConnectInfo connect_info;
    int server_type = 0, contents_type = 0;
    std::string image_url, apple_refresh_token;
  };

  Tavi::WebProtocol::Method GetMethod() const override { return Tavi::WebProtocol::Method::Post; }
  std::vector<std::string> GetPath() const override { return {"login"}; }
  Tavi::WebProtocol::ContentType GetContentType() const override { return Tavi::WebProtocol::ContentType::Json; }
  std::string GetBody() override { return ToJson(Engine::FieldsOf(Request)); }
  void SetResponse(const std::string& response) override {
    // Starts again from the defaults, so that a field absent from this reply can't keep its value
    // from an earlier one.
    Response = {};
    FromJson(response, Engine::FieldsOf(Response));
  }
  // The request carries an access token, and the reply an account token and Apple's refresh token.
  bool IsSecret() const override { return true; }

  RequestBody Request;
  ResponseBody Response;
};

}  // namespace Game
