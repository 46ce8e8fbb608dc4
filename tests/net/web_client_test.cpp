/*
 * Tests web requests, downloads and the picture cache against real HTTP servers in the same
 * process. WebTest points the service and image addresses at its own server, whose handlers note
 * what arrives, and Get turns a stream into a value or a stored exception. Where a test must
 * decide when bytes are sent or a connection stays open, ServedByHand takes the server's place.
 * Requests advance while the player runs frames, so tests wait through the player, and they pass
 * seconds to its frames to reach time limits without waiting that long.
 */
#include "net/web_client.h"

#include <gtest/gtest.h>

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/read_until.hpp>
#include <asio/write.hpp>
#include <future>
#include <thread>

#include "core/runtime_setting.h"
#include "engine/application.h"
#include "engine/assets/asset_fetcher.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/render/texture.h"
#include "engine/timers.h"
#include "net/upward_calls.h"
#include "net/url_text.h"
#include "net/web_cache_manager.h"
#include "net/web_exceptions.h"
#include "net/web_texture_cache_manager.h"
#include "server/http_server.h"
#include "server/io_thread.h"
#include "support/compress.h"
#include "support/player.h"
#include "support/test_folder.h"

using namespace Tavi;
using asio::ip::tcp;
using WebProtocol::ServerInfo;

namespace {

struct Listing : WebProtocol::ProtocolBase, Engine::Record {
  FIELDS(Engine::Record, array)
  WebProtocol::Method GetMethod() const override { return WebProtocol::Method::Get; }
  std::vector<std::string> GetPath() const override { return {"a", "b"}; }
  // The value holds a space and an ampersand, so the query is only read correctly if it has been
  // escaped.
  std::vector<std::pair<std::string, std::string>> GetQuery() const override { return {{"q", "a b&c"}, {"n", "1"}}; }
  void SetResponse(const std::string& text) override { FromJson(text, Engine::FieldsOf(*this)); }
  std::vector<int> array;
};

struct WebTest : testing::Test {
  WebTest() {
    // Data and cache lie in the test's own folder, so no picture from another test can be found
    // there.
    Engine::Application::Current().SetFolders(folder / "data", folder / "cache");
    Engine::Log::SetEnabled(false);
    // These settings are shared by the whole process. Each test sets them anew because its server
    // has its own address, and because some tests point them elsewhere.
    RuntimeSetting::Instance().OverrideServiceUrl = http.Url() + "/service";
    RuntimeSetting::Instance().ImageUrl = http.Url() + "/images/";
    // Showing adds one and going back takes one away, so 0 after a request means that its overlay
    // was closed exactly once.
    UpwardCalls::Current().ShowWaiting = [this] { ++overlays; };
    UpwardCalls::Current().BackWaiting = [this](bool) { --overlays; };
    http.Handle("/service/server_info", [this](const Server::HttpMessage& message) -> Server::HttpAnswer {
      // The indices are appended in order of arrival, which reveals the order in which requests
      // were sent.
      indices += message.headers.at("x-tavi-packet-index") + " ";
      body = message.body;
      return {200, R"({"maintenance": true, "data_version": 4, "later": 1})"};
    });
    http.Handle("/service/a/b", [this](const Server::HttpMessage& message) -> Server::HttpAnswer {
      // The path is noted together with its query, for the test of escaping.
      body = message.path;
      return {200, "[3, 4]"};
    });
    http.Handle("/images/", [](const Server::HttpMessage& message) -> Server::HttpAnswer {
      // Any name below /images/ gets this picture, whose width of 3 the tests recognise. Names
      // ending in "empty" get an answer without a body.
      auto png = Engine::Texture(3, 2).EncodePng();
      return {200, message.path.ends_with("empty") ? "" : std::string(png.begin(), png.end())};
    });
  }
  ~WebTest() override {
    // The handlers use members that are destroyed before the server, such as `body`, so the
    // server's thread has to stop first.
    io.Stop();
    Engine::Log::SetEnabled(true);
  }

  // Runs frames until the stream completes or fails, and returns its last value. The result is
  // empty after a failure, whose exception is then in `thrown`, and also if the stream completes
  // without a value.
  template <class T>
  std::optional<T> Get(const Engine::Observable<T>& stream) {
    std::optional<T> result;
    bool ended = false;
    // Cleared first, so that an exception from an earlier call can't pass for one of this call.
    thrown = nullptr;
    stream.Subscribe([&](const T& value) { result = value; },
                     [&](std::exception_ptr error) {
                       thrown = error;
                       ended = true;
                     },
                     [&] { ended = true; });
    EXPECT_TRUE(player.WaitUntil([&] { return ended; }));
    return result;
  }
  auto Info(bool waiting = false) {
    return WebClient::RequestService(std::make_shared<ServerInfo>(3, 17), waiting, false);
  }

  TestFolder folder;
  Player player;
  Server::IoThread io;
  Server::HttpServer http{io};
  std::string indices, body;
  std::exception_ptr thrown;
  int overlays = 0;
};

// A web server whose connections the test serves itself.
struct ServedByHand {
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()); }
  // Waits for a new connection, and answers its first request with the beginning of an answer.
  tcp::socket Answer(Player& player, const std::string& text) {
    tcp::socket connection(io);
    // A blocking accept would stop the player's frames, and the client might need them to connect.
    // Now each try returns at once, with an error as long as nobody has come.
    acceptor.non_blocking(true);
    EXPECT_TRUE(player.WaitUntil([&] {
      asio::error_code none;
      acceptor.accept(connection, none);
      return !none;
    }));
    std::string request;
    // Reads up to the blank line that ends the header, which is enough for requests without a
    // body.
    asio::read_until(connection, asio::dynamic_buffer(request), "\r\n\r\n");
    asio::write(connection, asio::buffer(text));
    // The connection stays open only as long as the caller keeps the returned socket.
    return connection;
  }

  asio::io_context io;
  // Port 0 lets the system choose a free port, which Url then asks for.
  tcp::acceptor acceptor{io, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
};

}  // namespace

TEST_F(WebTest, RequestsAreSentOneAfterTheOther) {
  auto second = Info(true);
  // Despite its name, this request starts first. The one made by Get below has to wait for it, so
  // when Get returns both are done and the overlay is gone.
  second.Subscribe();
  EXPECT_EQ(overlays, 1);
  auto reply = Get(Info());
  EXPECT_EQ((*reply)->Response.data_version, 4);
  EXPECT_TRUE((*reply)->Response.maintenance);
  EXPECT_EQ(body, R"({"app_version":17,"os_type":3})");
  EXPECT_EQ(indices, "1 2 ");
  EXPECT_EQ(overlays, 0);
}

TEST_F(WebTest, UrlsAndLists) {
  auto reply = Get(WebClient::RequestService(std::make_shared<Listing>(), false, false));
  EXPECT_EQ((*reply)->array, (std::vector{3, 4}));
  EXPECT_EQ(body, "/service/a/b?q=a+b%26c&n=1");
  // A plus, a percent sign, a space and a letter outside ASCII must all survive the way there and
  // back.
  EXPECT_EQ(UnescapeUrl(EscapeUrl("http://x/ü+1% ")), "http://x/ü+1% ");
}

TEST_F(WebTest, EachFailureHasItsException) {
  http.AnswerNextWith(500);
  Get(Info(true));
  try {
    std::rethrow_exception(thrown);
  } catch (const ProtocolException& error) {
    EXPECT_EQ(error.StatusCode, 500);
  }
  // Nothing is expected to listen on port 1, so this fails without any HTTP status, and with
  // another type of exception than the 500 above.
  RuntimeSetting::Instance().OverrideServiceUrl = "http://127.0.0.1:1";
  Get(Info(true));
  EXPECT_THROW(std::rethrow_exception(thrown), ConnectionException);
  EXPECT_EQ(overlays, 0);
  auto cancelled = Info(true).Subscribe();
  EXPECT_EQ(overlays, 1);
  // Disposing of the subscription calls neither handler, yet the overlay has to be closed.
  cancelled.Dispose();
  EXPECT_EQ(overlays, 0);
}

TEST_F(WebTest, TheNextRequestWaitsUntilAFailureIsHandled) {
  http.AnswerNextWith(500);
  std::string order;
  WebClient::SetDefaultExceptionHandler(
      [&](bool, std::exception_ptr) { return Engine::AfterFrames(20).Tap([&] { order += "handled "; }); });
  auto failing = Info().Subscribe([] { FAIL(); }, [&](std::exception_ptr) { order += "failed "; });
  auto next = Info().Subscribe([&] { order += "next"; });
  ASSERT_TRUE(player.WaitUntil([&] { return order.ends_with("next"); }));
  EXPECT_EQ(order, "handled failed next");
}

TEST_F(WebTest, ASilentRequestTimesOut) {
  http.StallNextAfter(5);
  auto waiting = Info(true).Subscribe([] { FAIL(); }, [this](std::exception_ptr error) { thrown = error; });
  // The time must not start before the request has reached the server.
  player.WaitUntil([&] { return http.RequestCount() == 1; });
  // The time passes in steps of one second, because a single long frame is treated as sleep and
  // doesn't count towards the limit.
  for (int second = 0; second < 31; ++second) player.Frame(1);
  ASSERT_TRUE(player.WaitUntil([&] { return bool(thrown); }, 1000));
  EXPECT_THROW(std::rethrow_exception(thrown), ConnectionException);
}

TEST_F(WebTest, ThePhonesSleepDoesNotCountAsWaiting) {
  std::promise<void> gate;
  http.Handle("/slow", [&](auto&) -> Server::HttpAnswer {
    // Holds the answer back until the test allows it. A promise gives out its future only once, so
    // this handler can serve just one request.
    gate.get_future().wait();
    return {200, "here"};
  });
  auto request = Engine::Http::Send({.url = http.Url() + "/slow"});
  player.Frame();
  // One frame that lasts an hour. Counted as waiting, it would have ended the request long before
  // the gate opens.
  player.Frame(3600);
  EXPECT_FALSE(request->IsDone());
  gate.set_value();
  ASSERT_TRUE(player.WaitUntil([&] { return request->IsDone(); }));
  EXPECT_EQ(request->Body(), "here") << request->ErrorText();
}

TEST_F(WebTest, AHostGetsSixRequestsAtOnceAndTheTimeInTheQueueDoesNotCount) {
  std::vector<std::shared_ptr<Engine::HttpOperation>> silent;
  for (int i = 0; i < 6; ++i) {
    http.StallNextAfter(5);
    silent.push_back(Engine::Http::Send({.url = http.Url() + "/images/p"}));
    // Waiting for each request to arrive makes sure that the stall meant for it isn't used up by
    // another one.
    ASSERT_TRUE(player.WaitUntil([&] { return http.RequestCount() == i + 1; }));
  }
  auto next = Engine::Http::Send({.url = http.Url() + "/service/a/b"});
  for (int second = 0; second < 31; ++second) {
    // For seconds 0 to 28 the seventh request must still be waiting. From 29 on it may be done,
    // since the silent ones reach their time limit and make room.
    EXPECT_TRUE(second >= 29 || !next->IsDone());
    player.Frame(1);
    for (auto& each : silent) each->IsDone();
  }
  ASSERT_TRUE(player.WaitUntil([&] { return next->IsDone(); }));
  // It has spent about as long in the queue as the others were allowed in all, and still succeeds:
  // its own time began when it was sent.
  EXPECT_EQ(next->Outcome(), Engine::HttpOutcome::Success) << next->ErrorText();
  EXPECT_EQ(http.MostConnections(), 6);
}

TEST_F(WebTest, RedirectionsAreFollowedAsFarAsTheyLead) {
  auto redirect = [this](const std::string& to) {
    // `to` is copied, because the handler is still called after this lambda has returned.
    http.Handle("/elsewhere/server_info", [to](auto&) -> Server::HttpAnswer {
      return {307, "", "", {"Location: " + to}};
    });
    RuntimeSetting::Instance().OverrideServiceUrl = http.Url() + "/elsewhere";
    return Get(Info());
  };
  auto reply = redirect(http.Url() + "/service/server_info");
  ASSERT_TRUE(reply);
  EXPECT_EQ((*reply)->Response.data_version, 4);
  // A 307 keeps the method and the body, so the body must have been sent again to the new address.
  EXPECT_EQ(body, R"({"app_version":17,"os_type":3})");
  // An address that leads back to itself, one that isn't HTTP and an empty one. Each must end in
  // an exception and not in an endless chain.
  for (auto& nowhere : {http.Url() + "/elsewhere/server_info", std::string("file:///etc/hostname"), std::string()}) {
    EXPECT_FALSE(redirect(nowhere)) << nowhere;
    EXPECT_TRUE(thrown);
  }
}

TEST_F(WebTest, NullCountsAsMissing) {
  http.Handle("/service/server_info", [](auto&) -> Server::HttpAnswer {
    return {200, R"({"redirect_url": null, "data_version": 4})"};
  });
  auto reply = Get(Info());
  ASSERT_TRUE(reply);
  EXPECT_EQ((*reply)->Response.redirect_url, "");
}

TEST_F(WebTest, NoTokenReachesTheLog) {
  struct Secret : ServerInfo {
    using ServerInfo::ServerInfo;
    bool IsSecret() const override { return true; }
    std::string GetBody() override { return "TOKEN"; }
    void SetResponse(const std::string& text) override { answer = text; }
    std::string answer;
  };
  http.Handle("/service/server_info", [](auto&) -> Server::HttpAnswer { return {200, "TOKEN"}; });
  std::string log;
  Engine::Log::SetEnabled(true);
  // The old handler is put back before the checks, as this one refers to the local `log`.
  auto before = Engine::Log::SetHandler([&](auto, auto& line) { log += line + "\n"; });
  auto reply = Get(WebClient::RequestService(std::make_shared<Secret>(3, 17), false, false));
  // The second request fails, so that the lines and the error text of a failure are searched for
  // the token too.
  http.AnswerNextWith(500);
  Get(WebClient::RequestService(std::make_shared<Secret>(3, 17), false, false));
  Engine::Log::SetHandler(before);
  EXPECT_EQ((*reply)->answer, "TOKEN");
  // Proves that the requests were logged at all. With an empty log, the next check would mean
  // nothing.
  EXPECT_NE(log.find("server_info"), std::string::npos);
  EXPECT_EQ((log + Engine::TextOf(thrown)).find("TOKEN"), std::string::npos);
}

TEST_F(WebTest, AStoreWithoutRangesSendsTheWholeFileAgain) {
  std::string whole(1000, 'x');
  http.Handle("/store/", [&](auto&) -> Server::HttpAnswer { return {200, whole}; });
  auto file = folder / "part";
  // Four bytes are there already, like the start of an earlier download. If the full answer were
  // appended to them, the file would have 1004 bytes and not 1000.
  Engine::WriteFile(file, "xxxx");
  auto download = Engine::Http::Send({.url = http.Url() + "/store/a", .timeout = 0, .toFile = file});
  ASSERT_TRUE(player.WaitUntil([&] { return download->IsDone(); }));
  EXPECT_EQ(download->Outcome(), Engine::HttpOutcome::Success);
  EXPECT_EQ(Engine::ReadFile(file), whole);
}

// Some servers compress without being asked. Others name an encoding, and send plain text. Either way, the request is
// only sent once: it may be a sign-in with a token that can't be used again.
TEST_F(WebTest, AnswersMayBeEncoded) {
  int sent = 0;
  for (std::string encoding : {"gzip", "deflate", "aws-chunked", "utf-8"}) {
    http.ChangeAnswers([=](auto&, auto& answer) {
      if (encoding == "gzip" || encoding == "deflate") Compress(answer);
      // A gzip header of 10 bytes and a trailer of 8 make the 18 bytes that are cut, which leaves
      // the bare deflate data.
      if (encoding == "deflate") answer.body = answer.body.substr(10, answer.body.size() - 18);  // without gzip's frame
      answer.headers.push_back("Content-Encoding: " + encoding);
    });
    auto reply = Get(Info());
    ASSERT_TRUE(reply) << encoding << ": " << Engine::TextOf(thrown);
    EXPECT_EQ((*reply)->Response.data_version, 4) << encoding;
    // The count rises by exactly one per encoding. A silent second try would make it 2 in the
    // first round.
    EXPECT_EQ(http.RequestCount(), ++sent) << encoding;
  }
}

TEST_F(WebTest, AListOfAssetsMayTakeLongWhileItKeepsComing) {
  ServedByHand server;
  Engine::AssetFetcher fetcher;
  std::size_t received = 0;
  fetcher.FetchText(server.Url(), [&](auto& text, auto error) {
    received = text.size();
    thrown = error;
  });
  // More than the connection's buffers hold, so the client has received some of each piece before the clock goes on.
  std::string piece(16 << 20, 'x');
  auto connection =
      server.Answer(player, "HTTP/1.1 200 -\r\nContent-Length: " + std::to_string(3 * piece.size()) + "\r\n\r\n");
  for (int i = 0; i < 3; ++i) {
    asio::write(connection, asio::buffer(piece));
    // Three pieces with 20 seconds after each make 60 in all, more than a silent request is given.
    // The download survives because no single pause is that long.
    player.Frames(20, 1);
  }
  ASSERT_TRUE(player.WaitUntil([&] { return received || thrown; }));
  EXPECT_EQ(received, 3 * piece.size()) << Engine::TextOf(thrown);
}

// A phone that has left the Wi-Fi isn't told that its connections are dead.
TEST_F(WebTest, AConnectionIsNotUsedAgainAfterARest) {
  ServedByHand server;
  std::string answer = "HTTP/1.1 200 -\r\nContent-Length: 0\r\n\r\n";
  auto first = Engine::Http::Send({.url = server.Url()});
  // The socket is kept, so the client gets no sign that this connection is no longer served.
  auto dead = server.Answer(player, answer);
  ASSERT_TRUE(player.WaitUntil([&] { return first->IsDone(); }));
  std::this_thread::sleep_for(std::chrono::milliseconds(5100));  // libcurl counts whole seconds of real time
  auto second = Engine::Http::Send({.url = server.Url()});
  // Only a new connection is accepted here. If the client sent its request over the old one, this
  // wait would fail.
  auto alive = server.Answer(player, answer);
  ASSERT_TRUE(player.WaitUntil([&] { return second->IsDone(); }));
  EXPECT_EQ(second->Outcome(), Engine::HttpOutcome::Success) << second->ErrorText();
}

TEST_F(WebTest, TwoRequestsForAPictureShareOneDownload) {
  std::shared_ptr<Engine::Texture> first, second;
  auto one = WebClient::RequestImage("p.png").Subscribe([&](auto& picture) { first = picture; });
  auto two = WebClient::RequestImage("p.png").Subscribe([&](auto& picture) { second = picture; });
  ASSERT_TRUE(player.WaitUntil([&] { return first && second; }));
  EXPECT_EQ(first, second);
  EXPECT_EQ(http.RequestCount(), 1);
}

// A hotel's Wi-Fi answers every request with a web page until the guest has paid.
TEST_F(WebTest, AWebPageIsRefusedAsAPicture) {
  std::string answer = "<html>Welcome!</html>";
  // `answer` is captured by reference, so changing it below changes what the server sends.
  http.Handle("/images/page", [&](auto&) -> Server::HttpAnswer { return {200, answer}; });
  EXPECT_FALSE(Get(WebClient::RequestImage("page.png")));
  EXPECT_THROW(std::rethrow_exception(thrown), DataProcessingException);
  auto png = Engine::Texture(3, 2).EncodePng();
  answer.assign(png.begin(), png.end());
  // The same name now gives the picture, so the refused page wasn't kept in the cache.
  EXPECT_EQ((*Get(WebClient::RequestImage("page.png")))->Width(), 3);
}

TEST_F(WebTest, WithoutAFolderPicturesAreNotKept) {
  std::filesystem::remove_all(folder / "cache");
  // A file with the folder's name keeps the cache from creating its folder.
  Engine::WriteFile(folder / "cache", "in the way");
  WebCacheManager::Instance().Init();
  EXPECT_TRUE(Get(WebClient::RequestImage("p.png")));
}

TEST_F(WebTest, PicturesAreSharedAndKept) {
  auto first = Get(WebClient::RequestImage("p.png"));
  auto again = Get(WebClient::RequestImage("p.png"));
  EXPECT_EQ(*first, *again);
  EXPECT_EQ((*first)->Width(), 3);
  EXPECT_EQ(http.RequestCount(), 1);
  WebClient::ReleaseImage(*first);
  EXPECT_FALSE((*first)->IsDestroyed());
  // The picture was requested twice, so it is destroyed only with the second release.
  WebClient::ReleaseImage(*first);
  EXPECT_TRUE((*first)->IsDestroyed());
  WebCacheManager::Instance().Init();  // as after a restart
  EXPECT_EQ((*Get(WebClient::RequestImage("p.png")))->Width(), 3);
  // The count is still 1 although the texture was destroyed: the picture came from the files of
  // the cache.
  EXPECT_EQ(http.RequestCount(), 1);
  EXPECT_FALSE(Get(WebClient::RequestImage("empty")));
  EXPECT_TRUE(thrown);
}

TEST_F(WebTest, TheCacheKeepsToItsSize) {
  auto& cache = WebCacheManager::Instance();
  std::vector<std::uint8_t> half(WebCacheManager::MaxSize / 2);
  cache.AddCache("a", half);
  cache.AddCache("b", half);
  EXPECT_EQ(cache.TotalSize(), WebCacheManager::MaxSize);
  // Reading a also marks it as used, so b is now the one unused for longest. The single byte added
  // next exceeds the limit, and b has to go.
  EXPECT_TRUE(cache.GetCache("a"));
  cache.AddCache("c", std::vector<std::uint8_t>(1));
  EXPECT_TRUE(cache.GetCache("a"));
  EXPECT_FALSE(cache.GetCache("b"));
}
