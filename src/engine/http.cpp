#include "engine/http.h"

#include <curl/curl.h>
#include <zlib.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include "engine/application.h"
#include "engine/class_wide.h"
#include "engine/clock.h"

namespace Engine {

bool HttpOperation::IsDone() {
  constexpr double longestSilence = 30;
  if (Outcome() != HttpOutcome::Running) return true;
  double now = Clock::Current().AwakeTime();
  if (!isSent) waitingSince = now;
  std::int64_t soFar = downloaded;
  if (timeout == 0 && soFar != std::exchange(downloadedBefore, soFar)) waitingSince = now;
  if (now - waitingSince > (timeout > 0 ? timeout : longestSilence)) isLate = aborted = true;
  return false;
}

// `window` tells zlib which headers to expect. Returns nothing if the data isn't compressed that way.
static std::optional<std::string> Inflate(const std::string& body, int window) {
  z_stream stream{};
  if (inflateInit2(&stream, window) != Z_OK) return std::nullopt;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(body.data()));
  stream.avail_in = uInt(body.size());
  std::string result;
  int state = Z_OK;
  while (state == Z_OK) {
    char piece[16384];
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = sizeof piece;
    state = inflate(&stream, Z_NO_FLUSH);
    result.append(piece, sizeof piece - stream.avail_out);
  }
  inflateEnd(&stream);
  if (state != Z_STREAM_END || stream.avail_in > 0) return std::nullopt;
  return result;
}

// Undoes the compression of an answer. What isn't compressed stays as it is.
static std::string Unpack(std::string body) {
  constexpr int gzipOrZlib = 15 + 32, raw = -15;  // some servers call both zlib and raw data "deflate"
  for (int window : {gzipOrZlib, raw})
    if (auto plain = Inflate(body, window)) return *plain;
  return body;
}

// Carries out one request with libcurl.
class Transfer {
 public:
  Transfer(HttpRequest newRequest, std::shared_ptr<HttpOperation> newOperation)
      : request(std::move(newRequest)), operation(std::move(newOperation)), easy(curl_easy_init()) {
    for (auto& header : request.headers) headers = curl_slist_append(headers, header.c_str());
    curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
    // A phone that has left the Wi-Fi isn't told that its connections are dead.
    curl_easy_setopt(easy, CURLOPT_MAXAGE_CONN, 4L);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_NOPROXY, "127.0.0.1,localhost,::1");
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, errorBuffer);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Write);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, &Progress);
    curl_easy_setopt(easy, CURLOPT_XFERINFODATA, this);
    curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
    if (request.method != "GET") {
      if (request.method != "POST") curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
      curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
      curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE, long(request.body.size()));
    }
    if (!request.toFile.empty()) {
      // Asks for plain files, since a download that broke off continues at a byte of the file. libcurl still
      // understands compressed ones.
      curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "identity");
      GoOnFromFile();
    }
    // libcurl finds no certificates on phones, so the app brings its own.
    auto certificates = Application::Current().ContentFolder() / "Certificates.pem";
    if (std::filesystem::exists(certificates)) curl_easy_setopt(easy, CURLOPT_CAINFO, certificates.c_str());
  }
  ~Transfer() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
    if (file) std::fclose(file);
  }
  Transfer(const Transfer&) = delete;

  CURL* Handle() const { return easy; }
  const std::string& Host() const { return host; }
  void Begin() { operation->isSent = true; }

  // Some stores name an encoding, but send plain files, or begin in the middle of compressed ones. Returns true if the
  // file has to be requested once more, so that it is taken as it is.
  bool MustRepeat(CURLcode result) {
    // If more follows after the end of the compressed data, libcurl calls this a write error, too.
    bool isMisread = result == CURLE_BAD_CONTENT_ENCODING || (result == CURLE_WRITE_ERROR && !hasFailedToWrite);
    if (!isMisread || std::exchange(takesAnswerAsItIs, true)) return false;
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, nullptr);
    errorBuffer[0] = 0;
    if (file) std::fclose(std::exchange(file, nullptr));
    return true;
  }

  void Finish(CURLcode result) {
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &operation->status);
    // Some servers compress without being asked. libcurl isn't told to undo this, since it drops answers that aren't
    // encoded as their header says, and a sign-in can't be sent again.
    curl_header* encoding = nullptr;
    if (curl_easy_header(easy, "Content-Encoding", 0, CURLH_HEADER, -1, &encoding) == CURLHE_OK)
      operation->body = Unpack(std::move(operation->body));
    // An empty answer makes an empty file.
    if (result == CURLE_OK && !request.toFile.empty() && !WriteToFile("", 0)) result = CURLE_WRITE_ERROR;
    if (file && std::fclose(std::exchange(file, nullptr)) != 0) result = CURLE_WRITE_ERROR;
    operation->errorText = operation->isLate ? "no answer in time"
                           : errorBuffer[0]  ? errorBuffer
                                             : curl_easy_strerror(result);
    operation->outcome.store(OutcomeOf(result), std::memory_order_release);
  }

 private:
  static Transfer& Self(void* data) { return *static_cast<Transfer*>(data); }

  void GoOnFromFile() {
    std::error_code none;
    auto size = std::filesystem::file_size(request.toFile, none);
    if (!none) startedAt = std::int64_t(size);
    if (startedAt > 0) curl_easy_setopt(easy, CURLOPT_RANGE, (std::to_string(startedAt) + "-").c_str());
  }

  // Opens the file when the first bytes arrive, since only then it is known whether the server continues the download
  // or starts over.
  bool WriteToFile(const char* bytes, std::size_t size) {
    if (!file) {
      long status = 0;
      curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
      if (status >= 300) return true;
      if (status != 206) startedAt = 0;
      file = std::fopen(request.toFile.c_str(), status == 206 ? "ab" : "wb");
    }
    return file && std::fwrite(bytes, 1, size, file) == size;
  }

  static std::size_t Write(char* bytes, std::size_t, std::size_t size, void* data) {
    auto& self = Self(data);
    if (self.request.toFile.empty())
      self.operation->body.append(bytes, size);
    else
      self.hasFailedToWrite = !self.WriteToFile(bytes, size);
    return self.hasFailedToWrite ? 0 : size;
  }

  static int Progress(void* data, curl_off_t, curl_off_t now, curl_off_t, curl_off_t) {
    auto& self = Self(data);
    self.operation->downloaded = self.startedAt + now;
    return self.operation->aborted ? 1 : 0;
  }

  HttpOutcome OutcomeOf(CURLcode result) const {
    if (operation->isLate) return HttpOutcome::ConnectionError;
    if (operation->aborted) return HttpOutcome::Aborted;
    if (result == CURLE_WRITE_ERROR || result == CURLE_BAD_CONTENT_ENCODING) return HttpOutcome::DataProcessingError;
    if (result == CURLE_UNSUPPORTED_PROTOCOL || result == CURLE_URL_MALFORMAT) return HttpOutcome::DataProcessingError;
    if (result != CURLE_OK) return HttpOutcome::ConnectionError;
    // A redirection that can't be followed is an error, too.
    return operation->status >= 300 ? HttpOutcome::ProtocolError : HttpOutcome::Success;
  }

  // The host of a URL, with the scheme and the port.
  static std::string HostOf(const std::string& url) {
    auto host = url.find("://");
    return url.substr(0, url.find('/', host == url.npos ? 0 : host + 3));
  }

  HttpRequest request;
  std::string host = HostOf(request.url);
  std::shared_ptr<HttpOperation> operation;
  CURL* easy;
  curl_slist* headers = nullptr;
  std::FILE* file = nullptr;
  std::int64_t startedAt = 0;
  bool takesAnswerAsItIs = request.toFile.empty();  // libcurl only unpacks files
  bool hasFailedToWrite = false;
  char errorBuffer[CURL_ERROR_SIZE] = {};
};

namespace {

// The thread that does the transfers, one for each app. It sleeps while there is nothing to do.
class Worker {
 public:
  Worker() : multi(curl_multi_init()), thread([this] { Run(); }) {}
  ~Worker() {
    ending = true;
    curl_multi_wakeup(multi);
    thread.join();
    transfers.clear();
    waiting.clear();
    curl_multi_cleanup(multi);
  }

  void Add(std::unique_ptr<Transfer> transfer) {
    ++underWay;
    {
      std::lock_guard lock(mutex);
      waiting.push_back(std::move(transfer));
    }
    curl_multi_wakeup(multi);
  }

  bool IsBusy() const { return underWay > 0; }

 private:
  void Run() {
    while (!ending) {
      int running = 0;
      curl_multi_perform(multi, &running);
      FinishEnded();
      TakeWaiting();
      // Aborts are noticed in progress callbacks, which come at least this often.
      curl_multi_poll(multi, nullptr, 0, running ? 100 : 60'000, nullptr);
    }
    for (auto& transfer : transfers) {
      curl_multi_remove_handle(multi, transfer->Handle());
      transfer->Finish(CURLE_ABORTED_BY_CALLBACK);
    }
  }

  void TakeWaiting() {
    constexpr int mostForEachHost = 6;
    std::lock_guard lock(mutex);
    for (auto& transfer : waiting) {
      if (std::ranges::count(transfers, transfer->Host(), &Transfer::Host) >= mostForEachHost) continue;
      transfer->Begin();
      curl_multi_add_handle(multi, transfer->Handle());
      transfers.push_back(std::move(transfer));
    }
    std::erase(waiting, nullptr);
  }

  void FinishEnded() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      CURLcode result = message->data.result;
      CURL* easy = message->easy_handle;
      curl_multi_remove_handle(multi, easy);
      auto ended = std::find_if(transfers.begin(), transfers.end(), [&](auto& each) { return each->Handle() == easy; });
      if ((*ended)->MustRepeat(result)) {
        curl_multi_add_handle(multi, easy);
        continue;
      }
      (*ended)->Finish(result);
      transfers.erase(ended);
      --underWay;
    }
  }

  CURLM* multi;
  std::mutex mutex;
  std::vector<std::unique_ptr<Transfer>> waiting, transfers;
  std::atomic<bool> ending = false;
  std::atomic<int> underWay = 0;
  std::thread thread;
};

}  // namespace

std::shared_ptr<HttpOperation> Http::Send(HttpRequest request) {
  // Writing to a secure connection that the other side has closed would otherwise end the process.
  static const auto ready = std::pair(curl_global_init(CURL_GLOBAL_DEFAULT), std::signal(SIGPIPE, SIG_IGN));
  (void)ready;
  auto operation = std::make_shared<HttpOperation>();
  operation->timeout = request.timeout;
  operation->waitingSince = Clock::Current().AwakeTime();
  ClassWide<Worker>().Add(std::make_unique<Transfer>(std::move(request), operation));
  return operation;
}

bool Http::IsBusy() { return ClassWide<Worker>().IsBusy(); }

}  // namespace Engine
