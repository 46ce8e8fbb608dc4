/*
 * Builds the URLs of web requests and converts between records and JSON for the classes derived
 * from ProtocolBase.
 */
#include "net/protocol_base.h"

#include <nlohmann/json.hpp>

#include "engine/json_fields.h"
#include "net/url_text.h"

namespace Tavi::WebProtocol {

std::string ProtocolBase::GetUrl(const std::string& baseURL) const {
  std::string url = baseURL;
  for (auto& segment : GetPath()) url += "/" + segment;
  char separator = '?';
  for (auto& [name, value] : GetQuery()) {
    // Only values are escaped, so names and path segments must fit a URL as they are. Two pairs
    // give "?a=1&b=2".
    url += separator + name + "=" + EscapeUrl(value);
    separator = '&';
  }
  return url;
}

std::string ProtocolBase::ToJson(const std::vector<Engine::Field>& fields) { return Engine::WriteJson(fields).dump(); }

void ProtocolBase::FromJson(const std::string& text, const std::vector<Engine::Field>& fields) {
  if (text.empty()) return;
  auto reply = nlohmann::json::parse(text);
  if (reply.is_array()) reply = {{"array", std::move(reply)}};
  Engine::ReadJson(reply, fields);
}

}  // namespace Tavi::WebProtocol
