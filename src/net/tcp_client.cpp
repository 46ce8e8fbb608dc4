/*
 * Carries numbered, length-prefixed frames over a TCP socket. The nested Reader cuts the incoming
 * stream on the I/O thread and posts whole frames to the main queue, where the client queues them
 * in `unread`, checks their sequence and passes each payload to the handler or to the request that
 * awaits its code. Outgoing frames are kept until the server acknowledges them, so they survive a
 * lost connection. Each attempt to connect has a number, by which callbacks that belong to an
 * older connection are told apart and ignored.
 */
#include "net/tcp_client.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/main_queue.h"
#include "engine/timers.h"

namespace Tavi {

using Engine::Bytes;
using Engine::Observable;
using Engine::Unit;

namespace {

// Little-endian: the bytes 10 27 00 00 (hex) give 10000. They are widened to unsigned first, since
// shifting a high byte by 24 could overflow a signed int. At least four bytes must be readable.
std::int32_t ReadInt(const std::uint8_t* at) {
  return std::int32_t(std::uint32_t(at[0]) | std::uint32_t(at[1]) << 8 | std::uint32_t(at[2]) << 16 |
                      std::uint32_t(at[3]) << 24);
}

void AppendInt(Bytes& bytes, std::int32_t value) {
  for (int shift = 0; shift < 32; shift += 8) bytes.push_back(std::uint8_t(std::uint32_t(value) >> shift));
}

double Now() { return Engine::Clock::Current().RealTime(); }

// Packets are far smaller: a larger size means damaged data, or an attack.
constexpr std::int32_t LargestFrame = 16 << 20;
constexpr std::int32_t UsualFrame = 4096;
// Of a long frame, each part shows that the connection is alive. Otherwise, a slow one would be given up and restored
// again and again, and the frame would never arrive.
constexpr std::size_t Part = 512;

}  // namespace

// Cuts the stream into frames: reads the size, then all that follows. Runs on the I/O thread, and passes on whole
// frames only.
class TcpClient::Reader : public Engine::TcpListener {
 public:
  Reader(std::weak_ptr<TcpClient> client, int number, std::function<void(std::string)> onConnect)
      : client(std::move(client)), number(number), onConnect(std::move(onConnect)) {}

  std::size_t OnConnected() override {
    // Moved rather than copied, so that the reader lets go of the client and the socket which the
    // callback captures. The number returned below is how many bytes the next `OnRead` is to
    // bring.
    queue->Post([onConnect = std::move(onConnect)] { onConnect(""); });
    return SizePrefixLength;
  }
  void OnConnectFailed(const std::string& reason) override {
    queue->Post([onConnect = std::move(onConnect), reason] { onConnect(reason); });
  }
  // Alternates between two states. While `missing` is 0, the bytes are a size prefix; otherwise
  // they belong to the body. A payload of 1000 bytes makes `missing` 1008, which is read as parts
  // of 512 and 496 bytes, and then the next prefix is asked for.
  std::size_t OnRead(std::span<const std::uint8_t> bytes) override {
    if (!missing) {
      std::int32_t size = ReadInt(bytes.data());
      if (size < 0 || size > LargestFrame) {
        OnLost("a frame of " + std::to_string(size) + " bytes");
        return 0;
      }
      // The sent size leaves out the two sequence numbers. Adding them also keeps `missing` above
      // 0 for an empty payload, so that its body isn't mistaken for the next prefix.
      size += SequencePrefixLength;
      if (size > UsualFrame)
        Engine::Log::Warning("TcpClient.OnReadOtherThread: buffer overflow. will be grow up temporary! :" +
                             std::to_string(size));
      missing = std::size_t(size);
      return std::min(missing, Part);
    }
    arrived.insert(arrived.end(), bytes.begin(), bytes.end());
    // Relies on getting no more bytes than were asked for, since the unsigned count would wrap
    // around otherwise.
    if (missing -= bytes.size()) {
      ToClient([number = number](TcpClient& alive) { alive.OnPart(number); });
      return std::min(missing, Part);
    }
    auto frame = std::make_shared<const Bytes>(std::exchange(arrived, {}));
    ToClient([frame, number = number](TcpClient& alive) { alive.OnFrame(number, frame); });
    return SizePrefixLength;
  }
  void OnLost(const std::string& reason) override {
    ToClient([reason, number = number](TcpClient& alive) { alive.OnLost(number, reason); });
  }

 private:
  // Posts an action to the main queue. The client is locked only when the action runs there, so
  // one that has been destroyed by then is skipped.
  template <class F>
  void ToClient(F action) {
    queue->Post([client = client, action] {
      if (auto alive = client.lock()) action(*alive);
    });
  }

  std::shared_ptr<Engine::MainQueue> queue = Engine::MainQueue::Current();
  std::weak_ptr<TcpClient> client;
  int number;
  std::function<void(std::string)> onConnect;
  Bytes arrived;            // of the current frame
  std::size_t missing = 0;  // the rest of it
};

TcpClient::TcpClient(std::string host, int port, std::shared_ptr<ITcpClientHandler> handler)
    : host(std::move(host)), port(port), handler(std::move(handler)) {}

TcpClient::~TcpClient() {
  if (connection) connection->Close();
}

// ---------- connecting ----------

Observable<Unit> TcpClient::Connect(float timeoutSec) {
  auto attempt = Observable<Unit>::Create([self = shared_from_this(), timeoutSec](Engine::Observer<Unit> observer) {
    struct Attempt {
      std::shared_ptr<Engine::TcpSocket> socket;
      Engine::Subscription timer;
      bool done = false;
    };
    auto attempt = std::make_shared<Attempt>();
    // Makes every earlier attempt that is still under way stale. `Close` raises the count for the
    // same reason.
    int number = ++self->attempts;
    auto fail = [observer](const std::string& text) {
      observer.OnError(std::make_exception_ptr(std::runtime_error(text)));
    };
    Engine::Log::Info("TcpClient.Connect: " + self->Name() + " connecting...");
    // Drops this connection if the client was closed, or has begun a new attempt, in the meantime.
    auto isStale = [=] {
      // If attempt 3 is pending and `Close` raises `attempts` to 4, attempt 3 closes its own
      // socket and completes with neither a value nor an error.
      if (number == self->attempts) return false;
      attempt->socket->Close();
      observer.OnCompleted();
      return true;
    };
    auto onConnect = [=](const std::string& error) {
      // The timer and the socket's callback race, and whichever comes first sets `done`. The other
      // one then does nothing.
      if (std::exchange(attempt->done, true)) return;
      attempt->timer.Dispose();
      if (isStale()) return;
      if (!error.empty()) return fail("TcpClient.Connect: " + self->Name() + " " + error);
      self->Use(attempt->socket, number);
      observer.Finish({});
    };
    attempt->timer = Engine::After(timeoutSec, Engine::TimeKind::Real).Subscribe([=] {
      if (std::exchange(attempt->done, true) || isStale()) return;
      attempt->socket->Close();
      fail("TcpClient.Connect: " + self->Name() + " timeout");
    });
    // The reader posts `onConnect` to the main queue instead of calling it directly, so
    // `attempt->socket` is set before the callback needs it.
    attempt->socket =
        Engine::TcpSocket::Connect(self->host, self->port, std::make_shared<Reader>(self, number, onConnect));
  });
  return attempt.TapError(LogError);
}

// Adopts a connected socket. The old connection must be closed first, since `Close` acts on
// whatever `connection` holds and also resets `IsVerified`. Pending replies are kept across the
// change. The handler is told last, when it can already write.
void TcpClient::Use(std::shared_ptr<Engine::TcpSocket> socket, int number) {
  Close(true, false);
  Engine::Log::Info("TcpClient.Connect: " + Name() + " connected");
  connection = std::move(socket);
  connectionNumber = number;
  LastReadTime = Now();
  handler->OnConnect();
}

// ---------- writing ----------

void TcpClient::Write(std::span<const std::uint8_t> payload, bool reconnect) {
  if (!IsConnected()) return;
  // A reconnect frame always has the number 1, doesn't advance the count and isn't saved, so the
  // numbering of ordinary frames goes on where it was.
  int sequence = reconnect ? 1 : ++LastWriteSequence;
  Bytes frame;
  frame.reserve(payload.size() + SizePrefixLength + SequencePrefixLength);
  // Counts the payload alone: 20 bytes of payload give the size 20, but a frame of 32 bytes.
  AppendInt(frame, std::int32_t(payload.size()));
  AppendInt(frame, sequence);
  AppendInt(frame, LastReadSequence);
  frame.insert(frame.end(), payload.begin(), payload.end());
  auto shared = std::make_shared<const Bytes>(std::move(frame));
  // Saved before it is written, so that it is sent again if writing fails.
  if (!reconnect) savedWritePackets.emplace_back(sequence, shared);
  connection->Write(shared);
}

Observable<Payload> TcpClient::WriteAndWait(std::vector<std::uint8_t> payload, int resultCode, bool reconnect,
                                            std::function<void()> onCancelled) {
  return Observable<Payload>::Defer([=, self = shared_from_this(), payload = std::move(payload)] {
    if (!self->IsConnected())
      return Observable<Payload>::Throw(std::runtime_error("TcpClient.Write: " + self->Name() + " disconnected"));
    auto waiting = std::make_shared<Waiting>();
    waiting->onCancelled = onCancelled;
    // With two requests for code 7, the older one fails here and the first reply goes to the newer
    // one. The second reply then finds nobody, which `repeated` lets `Deliver` treat as a mere
    // warning.
    if (auto older = std::exchange(self->waitingResponse[resultCode], waiting)) {
      self->repeated.insert(resultCode);
      older->reply.OnError(std::make_exception_ptr(
          std::runtime_error("TcpClient.Write: " + self->Name() + " duplicated code " + std::to_string(resultCode))));
    }
    self->Write(payload, reconnect);
    return waiting->reply.AsObservable();
  });
}

void TcpClient::GiveUp(int resultCode, const std::string& reason, std::function<void()> onLate) {
  givenUp[resultCode] = std::move(onLate);
  // Taken out of the map before it fails, so that a subscriber may ask for the same code again at
  // once.
  if (auto waiting = waitingResponse.extract(resultCode))
    waiting.mapped()->reply.OnError(std::make_exception_ptr(std::runtime_error(reason)));
}

// Acknowledgements are cumulative: with 4, 5 and 6 saved, `lastSeq` 5 leaves only 6.
void TcpClient::RemoveSavedWritePacket(int lastSeq) {
  std::erase_if(savedWritePackets, [lastSeq](auto& saved) { return saved.first <= lastSeq; });
}

void TcpClient::RewriteSavedWritePacket(int lastSeq) {
  RemoveSavedWritePacket(lastSeq);
  if (connection)
    for (auto& [sequence, frame] : savedWritePackets) connection->Write(frame);
}

// Saved frames bear numbers of the old count, so they can't be sent in the new one, which starts
// at 1 again.
void TcpClient::ResetSequenceForChattingReconnect() {
  LastReadSequence = LastWriteSequence = LastAcknowledgedSequence = 0;
  savedWritePackets.clear();
  CancelWaitingResponseAll();
}

// ---------- reading ----------

void TcpClient::OnFrame(int number, const std::shared_ptr<const std::vector<std::uint8_t>>& frame) {
  // `Close` leaves `connectionNumber` as it is, so frames posted before it are only caught by the
  // check for a null connection.
  if (number != connectionNumber || !connection) return;
  unread.push_back(frame);
  ReadOn();
}

void TcpClient::OnPart(int number) {
  if (number == connectionNumber) LastReadTime = Now();
}

// Frames that arrive meanwhile gather in `unread`. A lost connection ends the rest early, as
// `OnLost` reads them regardless of `isResting`.
void TcpClient::RestUntilNextFrame() {
  isResting = true;
  Engine::AfterFrames().Subscribe([client = weak_from_this()] {
    auto alive = client.lock();
    if (!alive) return;
    alive->isResting = false;
    alive->ReadOn();
  });
}

void TcpClient::ReadOn() {
  while (!isResting && !unread.empty()) ReadNext();
}

void TcpClient::ReadNext() {
  // Removed before it is handled, since a handler may call `Close`, which clears `unread`. The
  // local pointer keeps the bytes alive.
  auto frame = std::move(unread.front());
  unread.pop_front();
  // The reader has dropped the size prefix and ensures that these eight bytes exist, even if the
  // payload is empty.
  std::int32_t sequence = ReadInt(frame->data()), ack = ReadInt(frame->data() + 4);
  Payload payload(frame, SequencePrefixLength);
  // A frame that is too short for a packet still counts, since the server has numbered it.
  bool hasPacket = payload.Bytes().size() >= 4;
  bool reconnect = hasPacket && handler->IsReconnectPacket(payload);
  if (AcceptSequence(sequence, reconnect)) {
    if (hasPacket)
      Dispatch(payload);
    else
      Debugger::Error(LogCategory::Default, "TcpClient: a frame without a packet");
    // Done after the dispatch, so a frame that the handler writes meanwhile still acknowledges the
    // previous number.
    if (!reconnect) {
      LastReadSequence = sequence;
      LastAcknowledgedSequence = ack;
      RemoveSavedWritePacket(ack);
    }
  }
  LastReadTime = Now();
}

bool TcpClient::AcceptSequence(int sequence, bool reconnect) {
  // After frame 41, only 42, a count that restarts at 1 or a reconnect reply is accepted. Anything
  // else closes the connection, but keeps the saved frames and the waits.
  if (reconnect || sequence == 1 || sequence == LastReadSequence + 1) return true;
  Debugger::Error(LogCategory::Default, "TcpClient.OnReadMainThread: invalid sequence. last(" +
                                            std::to_string(LastReadSequence) + ") current(" + std::to_string(sequence) +
                                            ")");
  Close(false, false);
  return false;
}

// Exceptions must stop here: otherwise `ReadNext` wouldn't record the sequence, and the next frame
// would be refused as out of order.
void TcpClient::Dispatch(const Payload& payload) {
  try {
    std::optional<int> code;
    if (!handler->OnPacket(payload, code) && code) Deliver(*code, payload);
  } catch (const std::exception& error) {
    Debugger::LogException(error);
  }
}

void TcpClient::Deliver(int code, const Payload& payload) {
  auto found = waitingResponse.find(code);
  if (found == waitingResponse.end()) {
    auto text = "TcpClient.OnReadMainThread: invalid packet code " + std::to_string(code);
    // Checked before `givenUp`, so `onLate` isn't called for a code that is in both. Codes stay in
    // both collections as long as the client lives.
    if (repeated.contains(code)) return Debugger::Warning(LogCategory::Default, text);
    auto late = givenUp.find(code);
    if (late == givenUp.end()) return Debugger::Error(LogCategory::Default, text);
    Debugger::Warning(LogCategory::Default, text);
    return late->second();
  }
  auto waiting = found->second;
  // Erased before the reply is passed on, so that a subscriber can request the same code again
  // without colliding with its own finished wait.
  waitingResponse.erase(found);
  // Completes the stream even if a subscriber throws, since this unblocks input.
  try {
    waiting->reply.OnNext(payload);
  } catch (const std::exception& error) {
    Debugger::LogException(error);
  }
  waiting->reply.OnCompleted();
}

// ---------- closing ----------

void TcpClient::OnLost(int number, const std::string& reason) {
  // The server's last packets may tell why it has closed the connection, so they are handled first.
  while (number == connectionNumber && !unread.empty()) ReadNext();
  // A handler may have closed or replaced the connection in the loop above, and then this loss is
  // no longer news.
  if (number != connectionNumber || !connection) return;
  if (reason.empty())
    Debugger::Error(LogCategory::Default, "TcpClient.OnReadOtherThread: readBytes is zero");
  else
    Debugger::LogException(std::runtime_error("TcpClient.OnReadOtherThread: " + reason));
  Close(false, false);
}

// `connection` is emptied before the handler hears of it, so a nested `Close` doesn't report
// twice. Saved frames and sequence numbers stay for a reconnection.
void TcpClient::Close(bool silently, bool cancelWaitingResponse) {
  IsVerified = false;
  ++attempts;
  unread.clear();
  if (auto closing = std::exchange(connection, nullptr)) {
    Engine::Log::Info("TcpClient.Close: " + Name());
    closing->Close();
    handler->OnClose(silently);
  }
  if (cancelWaitingResponse) CancelWaitingResponseAll();
}

void TcpClient::CancelWaitingResponseAll() {
  // The map is swapped out first, so that callbacks can start new requests without changing what
  // is being iterated.
  for (auto& [code, waiting] : std::exchange(waitingResponse, {})) {
    waiting->reply.Dispose();
    if (waiting->onCancelled) waiting->onCancelled();
  }
}

}  // namespace Tavi
