#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

#include "core/singletons.h"
#include "engine/routine.h"
#include "net/protocol_base.h"

namespace Engine {
class HttpOperation;
class Texture;
}  // namespace Engine

namespace Tavi {

// Sends requests to the web service, one at a time, and fetches pictures from the image store.
class WebClient : public PersistentSingleton<WebClient> {
 public:
  // Sends the protocol's request, and returns the protocol once it has its reply. Fails with one of the web exceptions.
  // `waiting` shows the waiting overlay in the meantime. With `customErrorHandler`, the default handler isn't called.
  template <class T>
  static Engine::Observable<std::shared_ptr<T>> RequestService(std::shared_ptr<T> protocol, bool waiting,
                                                               bool customErrorHandler) {
    return Instance().Request(protocol, waiting, customErrorHandler).Map([protocol] { return protocol; });
  }
  using ExceptionHandler = std::function<Engine::Observable<Engine::Unit>(bool waiting, std::exception_ptr)>;
  static void SetDefaultExceptionHandler(ExceptionHandler handler) {
    Instance().defaultExceptionHandler = std::move(handler);
  }
  template <class T>
  static Engine::Observable<Engine::Unit> ObserveCompleted() {
    return Instance().completed.AsObservable().Filter([](std::type_index type) { return type == typeid(T); }).AsUnit();
  }

  // `url` is relative to the image store. Pictures are cached in memory and on disk. Each must be released when it is
  // no longer shown.
  static Engine::Observable<std::shared_ptr<Engine::Texture>> RequestImage(const std::string& url);
  static Engine::Observable<std::vector<std::uint8_t>> RequestByteStream(const std::string& url);
  static void ReleaseImage(const std::shared_ptr<Engine::Texture>& texture);

 private:
  Engine::Observable<Engine::Unit> Request(std::shared_ptr<WebProtocol::ProtocolBase> protocol, bool waiting,
                                           bool customErrorHandler);
  Engine::Routine SendService(std::shared_ptr<WebProtocol::ProtocolBase> protocol, bool waiting);
  Engine::Routine SendImage(std::string url, std::shared_ptr<std::shared_ptr<Engine::Texture>> result);

  ExceptionHandler defaultExceptionHandler;
  Engine::Subject<std::type_index> completed;
  std::int64_t seq = 0;
  bool requesting = false, requestingImage = false;
};

}  // namespace Tavi
