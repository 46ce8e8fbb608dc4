/*
 * Runs web requests and downloads as routines that check once per frame whether their HTTP
 * operation is done. Service requests go one at a time behind the flag `requesting`, and pictures
 * behind `requestingImage`, while byte streams don't queue. Pictures are looked up among the
 * loaded textures, then in the file cache, and only then fetched. `AtEnd` guards reopen the flags,
 * hide the overlay and abort the operation, however a routine ends.
 */
#include "net/web_client.h"

#include <span>
#include <stdexcept>

#include "core/debugger.h"
#include "core/runtime_setting.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/render/texture.h"
#include "net/upward_calls.h"
#include "net/web_cache_manager.h"
#include "net/web_exceptions.h"
#include "net/web_texture_cache_manager.h"

namespace Tavi {

using Engine::HttpOperation;
using Engine::HttpOutcome;
using Engine::Observable;
using Engine::Unit;
using WebProtocol::ContentType;
using WebProtocol::Method;
using WebProtocol::ProtocolBase;

namespace {

// Runs an action when a routine ends, even if it was stopped or has thrown.
class AtEnd {
 public:
  explicit AtEnd(std::function<void()> action) : action(std::move(action)) {}
  AtEnd(const AtEnd&) = delete;
  // Guards in one routine run in reverse order of their declaration. The action must not throw,
  // since an exception that leaves a destructor ends the program.
  ~AtEnd() { action(); }

 private:
  std::function<void()> action;
};

// Unless the request has succeeded, throws an exception with a text like "{what} ConnectionError(reason). url".
void ThrowIfFailed(const HttpOperation& operation, const std::string& what, const std::string& url) {
  auto text = [&](const char* kind, const std::string& reason) {
    return what + " " + kind + "(" + reason + "). " + url;
  };
  switch (operation.Outcome()) {
    case HttpOutcome::Success:
      return;
    case HttpOutcome::DataProcessingError:
      throw DataProcessingException(text("DataProcessingError", operation.ErrorText()));
    case HttpOutcome::ProtocolError:
      throw ProtocolException(text("ProtocolError", std::to_string(operation.Status())), operation.Status());
    // Every outcome not named above counts as a failed connection.
    default:
      throw ConnectionException(text("ConnectionError", operation.ErrorText()));
  }
}

void LogStatus(const std::string& what, const HttpOperation& operation, const std::string& url) {
  Debugger::Log(LogCategory::Web, what + " : " + std::to_string(operation.Status()) + " " + url);
}

std::string MethodName(Method method) {
  // Indexed by the enum's value, so the order must match that of `Method`.
  static constexpr const char* names[] = {"GET", "POST", "DELETE"};
  return names[int(method)];
}

std::string PathOf(const std::string& url) {
  auto host = url.find("://");
  auto path = url.find('/', host == url.npos ? 0 : host + 3);
  return path == url.npos ? "/" : url.substr(path, url.find('?', path) - path);
}

Engine::HttpRequest MakeRequest(ProtocolBase& protocol, const std::string& url, std::int64_t number) {
  Engine::HttpRequest request{.method = MethodName(protocol.GetMethod()), .url = url};
  request.headers.push_back("x-tavi-packet-index: " + std::to_string(number));
  // Only POST requests carry a body and a content type.
  if (protocol.GetMethod() != Method::Post) return request;
  request.body = protocol.GetBody();
  auto type = protocol.GetContentType();
  if (type == ContentType::Json) request.headers.push_back("Content-Type: application/json");
  if (type == ContentType::Form) request.headers.push_back("Content-Type: application/x-www-form-urlencoded");
  return request;
}

}  // namespace

Observable<Unit> WebClient::Request(std::shared_ptr<ProtocolBase> protocol, bool waiting, bool customErrorHandler) {
  auto sent = Engine::ToObservable([=, this] { return SendService(protocol, waiting); }).Tap([this, protocol] {
    // Through a reference, `typeid` gives the concrete class of the protocol, so that listeners
    // learn which request has succeeded.
    auto& done = *protocol;
    completed.OnNext(typeid(done));
  });
  return sent.Catch([=, this](std::exception_ptr error) {
    auto failed = Observable<Unit>::Throw(error);
    // Without a default handler, or if the caller deals with errors itself, the error goes
    // straight to the subscriber.
    if (!defaultExceptionHandler || customErrorHandler) return failed;
    // The next request waits until this one's failure has been dealt with.
    requesting = true;
    auto open = [self = Engine::Ref<WebClient>(this)] {
      if (self) self->requesting = false;
    };
    // The subscriber still gets the original error once the handler has finished. The handler must
    // not wait for another `Request`, because that one would wait for the flag which is only
    // cleared after the handler.
    return defaultExceptionHandler(waiting, error).Finally(open).Then([failed] { return failed; });
  });
}

Engine::Routine WebClient::SendService(std::shared_ptr<ProtocolBase> protocol, bool waiting) {
  // Shown before queueing, so input is also blocked while earlier requests are running.
  if (waiting) UpwardCalls::Current().ShowWaiting();
  AtEnd hide([waiting] {
    if (waiting) UpwardCalls::Current().BackWaiting(false);
  });
  while (requesting) co_await Engine::NextFrame();
  // Nothing suspends between the end of the loop and this line, so just one of the waiting
  // routines gets through. The guard comes after it: a routine that is stopped while still
  // queueing must not clear the flag of the one that is running.
  requesting = true;
  AtEnd open([self = Engine::Ref<WebClient>(this)] {
    if (self) self->requesting = false;
  });

  auto& setting = RuntimeSetting::Instance();
  std::string url = protocol->GetUrl(setting.GetServiceUrl());
  // Numbered only when its turn has come, so the numbers follow the order of sending.
  auto request = MakeRequest(*protocol, url, ++seq);
  // This text also goes into the exceptions of `ThrowIfFailed`, so a secret body is already left
  // out here.
  std::string shown = url + ", " + (protocol->IsSecret() ? "(hidden)" : request.body);
  Debugger::Log(LogCategory::Web, request.method + " : " + shown);
  // Nothing is sent in this mode. The request succeeds after two frames, and the protocol gets no
  // response.
  if (setting.IsStandAlone()) {
    co_await Engine::Frames(2);
    co_return;
  }
  Analysis::CrashReportManager::SetMetadata("LastHTTP", PathOf(url));
  auto operation = Engine::Http::Send(std::move(request));
  // Declared last and therefore run first: the operation is aborted before the flag lets the next
  // request start.
  AtEnd abort([operation] { operation->Abort(); });
  // Waits for at least a frame, so that callers never get the answer inside their own call.
  do {
    co_await Engine::NextFrame();
  } while (!operation->IsDone());
  ThrowIfFailed(*operation, "Request", shown);
  // The body of a DELETE reply is ignored, and `SetResponse` isn't called for an empty reply.
  std::string reply = protocol->GetMethod() == Method::Delete ? "" : operation->Body();
  Debugger::Log(LogCategory::Web, "Response : " + shown + " -> " + (protocol->IsSecret() ? "(hidden)" : reply));
  if (!reply.empty()) protocol->SetResponse(reply);
}

// ---------- pictures ----------

// Null if the bytes aren't a picture: some networks answer every request with a web page of their own.
static std::shared_ptr<Engine::Texture> Decode(const std::string& url, std::span<const std::uint8_t> bytes) {
  auto texture = std::make_shared<Engine::Texture>(2, 2, Engine::PixelFormat::RGB);
  texture->name = url;
  if (!texture->Load(bytes)) return nullptr;
  // Registers the texture, so that the next request for this URL needs neither the file nor the
  // network.
  WebTextureCacheManager::Instance().Add(url, texture);
  return texture;
}

Observable<std::shared_ptr<Engine::Texture>> WebClient::RequestImage(const std::string& url) {
  using Texture = std::shared_ptr<Engine::Texture>;
  return Observable<Texture>::Defer([url] {
    // A routine gives no value of its own, so it leaves the texture in this shared slot, from
    // which `Map` takes it. Each subscription has its own slot.
    auto result = std::make_shared<Texture>();
    std::string full = RuntimeSetting::Instance().GetImageUrl() + url;
    return Engine::ToObservable([=] { return Instance().SendImage(full, result); }).Map([result] { return *result; });
  });
}

Engine::Routine WebClient::SendImage(std::string url, std::shared_ptr<std::shared_ptr<Engine::Texture>> result) {
  Debugger::Log(LogCategory::Web, "RequestImage : " + url);
  while (requestingImage) co_await Engine::NextFrame();
  // Taken before the caches are searched. If two callers want the same picture, the second waits
  // and can then find the first one's texture instead of downloading it again.
  requestingImage = true;
  AtEnd open([self = Engine::Ref<WebClient>(this)] {
    if (self) self->requestingImage = false;
  });
  if ((*result = WebTextureCacheManager::Instance().Load(url))) {
    Debugger::Log(LogCategory::Web, "RequestImage(cached texture) : " + url);
    co_return;
  }
  auto stored = WebCacheManager::Instance().GetCache(url);
  // A stored file that doesn't decode is passed over, and the download below replaces it.
  if (stored && (*result = Decode(url, *stored))) {
    Debugger::Log(LogCategory::Web, "RequestImage(cached file) : " + url);
    co_return;
  }
  auto operation = Engine::Http::Send({.url = url, .timeout = 0});
  AtEnd abort([operation] { operation->Abort(); });
  do {
    co_await Engine::NextFrame();
  } while (!operation->IsDone());
  ThrowIfFailed(*operation, "RequestImage", url);
  LogStatus("RequestImage", *operation, url);
  auto& body = operation->Body();
  std::span bytes(reinterpret_cast<const std::uint8_t*>(body.data()), body.size());
  if (body.empty()) throw std::runtime_error("RequestImage empty. " + url);
  if (!(*result = Decode(url, bytes))) throw DataProcessingException("RequestImage no picture. " + url);
  // Stored only after decoding has succeeded, so a web page sent in place of a picture doesn't get
  // into the cache.
  WebCacheManager::Instance().AddCache(url, bytes);
}

void WebClient::ReleaseImage(const std::shared_ptr<Engine::Texture>& texture) {
  WebTextureCacheManager::Instance().Release(texture);
}

// Takes its arguments by value, since the routine goes on after the call that created it has
// returned.
static Engine::Routine SendByteStream(std::string url, std::shared_ptr<std::vector<std::uint8_t>> result) {
  Debugger::Log(LogCategory::Web, "RequestByteStream : " + url);
  auto operation = Engine::Http::Send({.url = url, .timeout = 0});
  AtEnd abort([operation] { operation->Abort(); });
  do {
    co_await Engine::NextFrame();
  } while (!operation->IsDone());
  ThrowIfFailed(*operation, "RequestByteStream", url);
  LogStatus("RequestByteStream", *operation, url);
  // An empty body counts as a failure even if the request itself has succeeded.
  if (operation->Body().empty()) throw std::runtime_error("RequestByteStream empty. " + url);
  result->assign(operation->Body().begin(), operation->Body().end());
}

Observable<std::vector<std::uint8_t>> WebClient::RequestByteStream(const std::string& url) {
  return Observable<std::vector<std::uint8_t>>::Defer([url] {
    auto result = std::make_shared<std::vector<std::uint8_t>>();
    std::string full = RuntimeSetting::Instance().GetImageUrl() + url;
    return Engine::ToObservable([=] { return SendByteStream(full, result); }).Map([result] { return *result; });
  });
}

}  // namespace Tavi
