#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/fields.h"

namespace Tavi::WebProtocol {

enum class Method { Get, Post, Delete };
enum class ContentType { None, Json, Form };

// A request to an endpoint of the web service, and the reply to it.
class ProtocolBase {
 public:
  virtual ~ProtocolBase() = default;

  virtual Method GetMethod() const = 0;
  virtual std::vector<std::string> GetPath() const { return {}; }
  virtual std::vector<std::pair<std::string, std::string>> GetQuery() const { return {}; }
  virtual ContentType GetContentType() const { return ContentType::None; }
  // JSON or a form, depending on the content type.
  virtual std::string GetBody() { return ""; }
  // Members that the reply doesn't have keep their defaults. If the reply is a list, the member `array` gets it.
  virtual void SetResponse(const std::string&) {}
  // True for requests with tokens, which must not appear in logs and error messages.
  virtual bool IsSecret() const { return false; }

  std::string GetUrl(const std::string& baseURL) const;

 protected:
  static std::string ToJson(const std::vector<Engine::Field>& fields);
  static void FromJson(const std::string& text, const std::vector<Engine::Field>& fields);
};

// Asks whether the service is up, and which version of the data it has.
class ServerInfo : public ProtocolBase {
 public:
  struct RequestBody : Engine::Record {
    FIELDS(Engine::Record, os_type, app_version)
    int os_type = 0, app_version = 0;
  };
  struct ResponseBody : Engine::Record {
    FIELDS(Engine::Record, redirect_url, maintenance, need_update, data_version)
    std::string redirect_url;
    bool maintenance = false, need_update = false;
    int data_version = 0;
  };

  ServerInfo(int osType, int appVersion) {
    Request.os_type = osType;
    Request.app_version = appVersion;
  }
  Method GetMethod() const override { return Method::Post; }
  std::vector<std::string> GetPath() const override { return {"server_info"}; }
  ContentType GetContentType() const override { return ContentType::Json; }
  std::string GetBody() override { return ToJson(Engine::FieldsOf(Request)); }
  void SetResponse(const std::string& response) override {
    Response = {};
    FromJson(response, Engine::FieldsOf(Response));
  }

  RequestBody Request;
  ResponseBody Response;
};

}  // namespace Tavi::WebProtocol
