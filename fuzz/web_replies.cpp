// Reads damaged replies of the web service. Each must either fill the fields or throw an exception.
#include <exception>

#include "game/startup/login_protocol.h"

namespace {

// Has the types of fields that the game's own replies lack.
class Lists : public Tavi::WebProtocol::ProtocolBase {
 public:
  struct Entry : Engine::Record {
    FIELDS(Engine::Record, name, small, large, share, isNew, at, colour)
    std::string name;
    std::int8_t small = 0;
    std::uint64_t large = 0;
    double share = 0;
    bool isNew = false;
    Engine::Vector3 at;
    Engine::Color colour;
  };
  struct ResponseBody : Engine::Record {
    FIELDS(Engine::Record, array, numbers)
    std::vector<Entry> array;
    std::vector<std::vector<int>> numbers;
  };
  Tavi::WebProtocol::Method GetMethod() const override { return Tavi::WebProtocol::Method::Get; }
  void SetResponse(const std::string& response) override { FromJson(response, Engine::FieldsOf(Response)); }
  ResponseBody Response;
};

void Read(Tavi::WebProtocol::ProtocolBase&& protocol, const std::string& reply) try {
  protocol.SetResponse(reply);
} catch (const std::exception&) {
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  std::string reply(data, data + size);
  Read(Tavi::WebProtocol::ServerInfo(3, 1), reply);
  Read(Game::Login(), reply);
  Read(Lists(), reply);
  return 0;
}
