// A painter whom the server plays draws by the fountain, where players can watch.
#include <algorithm>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/random.h"
#include "net/schema/character.h"
#include "net/schema/drawing.h"
#include "rules/drawing/painted_picture.h"
#include "server/features/features.h"
#include "server/features/people.h"
#include "server/local_server.h"
#include "server/person.h"

namespace Server {

using Packet::CharacterActionType;
using Tavi::PacketBuilder;

namespace {

// Runs as a chain of delayed steps: Arrive once, then Begin, Paint for one stroke at a time,
// PutAway, and Begin again with the next picture. With 20 strokes a round takes 3 + 20 pauses of
// 2.5 to 4.5 + 15 + 6 seconds, so 74 to 114.
class Painter {
 public:
  explicit Painter(LocalServer& server) : server(server) {
    server.OnPopulate([this] { Arrive(); });
  }

 private:
  static constexpr Stand Place{{3.4f, 0, -8.2f}, -22};

  void Arrive() {
    ReadPictures();
    // Without pictures the chain never starts. The later steps rely on this, since they index the
    // list and divide by its size.
    if (pictures.empty()) return;
    // Index 4 is the fifth entry in the list of People, so reordering the names there changes who
    // paints.
    constexpr int afterTheResidents = 4;
    person = Person::Enter(server.World(), server.Get<People>().All().at(afterTheResidents), {}, Place);
    Begin();
  }

  void ReadPictures() {
    // With an error code, a folder that can't be opened yields no files instead of an exception.
    std::error_code none;
    std::vector<std::filesystem::path> files;
    for (auto& file : std::filesystem::directory_iterator(server.Assets() / "LifeStyle/Drawing/Pictures", none))
      files.push_back(file.path());
    // Directories are listed in no particular order. Sorting makes the sequence of pictures the
    // same on each start.
    std::ranges::sort(files);
    // The try block is the body of the loop, so a broken file is logged and the others still load.
    for (auto& file : files) try {
        pictures.push_back(Game::PaintedPicture::Parse(Engine::ReadFile(file).value()));
      } catch (const std::exception& error) {
        Engine::Log::Error(file.string() + ": " + error.what());
      }
  }

  void Begin() {
    Act(CharacterActionType::PictureDrawing, -1);
    // One seed goes into both the start packet and the server's own Drawing, so it must be picked
    // once and shared.
    int seed = Engine::Random::Current().Range(0, Game::Drawing::SeedCount);
    person->Do([=](PacketBuilder& builder) { return Packet::CreatePictureDrawingStartClient(builder, -1, seed); });
    drawing = std::make_unique<Game::Drawing>(seed);
    next = 0;
    Then(3, [this] { Paint(); });
  }

  void Paint() {
    auto& strokes = pictures[current].strokes;
    // Also true at once for a picture without strokes, which then just waits its 15 seconds.
    if (next == strokes.size()) return Then(15, [this] { PutAway(); });
    // Drawing the stroke leaves messages in the Drawing. They are taken out right away and sent as
    // the painter's own packets, so a stroke is sent before the next one begins.
    strokes[next++].Draw(*drawing);
    for (auto& message : drawing->TakeMessages())
      person->Do(
          [&](PacketBuilder& builder) { return Packet::CreatePictureDrawingClient(builder, message.Write(builder)); });
    Then(Engine::Random::Current().Range(2.5f, 4.5f), [this] { Paint(); });
  }

  void PutAway() {
    Act(CharacterActionType::None, 0);
    // Wraps around: three pictures give 0, 1, 2, 0.
    current = (current + 1) % pictures.size();
    Then(6, [this] { Begin(); });
  }

  void Act(CharacterActionType type, std::int64_t target) {
    person->Do([=](PacketBuilder& builder) { return Packet::CreateCharacterActionClient(builder, type, target); });
  }
  // Keeps the pending step in a single member, so a step should schedule its successor last and
  // just once.
  void Then(double seconds, std::function<void()> action) { step = server.World().After(seconds, std::move(action)); }

  LocalServer& server;
  std::shared_ptr<Person> person;
  std::vector<Game::PaintedPicture> pictures;
  std::unique_ptr<Game::Drawing> drawing;
  std::size_t current = 0, next = 0;
  Engine::SerialSubscription step;
};

}  // namespace

void AddPainter(LocalServer& server) { server.Get<Painter>(); }

}  // namespace Server
