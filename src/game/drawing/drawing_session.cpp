/*
 * Runs one stay at a drawing board, for the player who draws as well as for one who watches. It
 * prepares an empty page, loads the saved picture if there is one, repeats the unsaved changes and
 * moves the camera to the page, and then calls onReady; a step that can't go on calls onFailed
 * instead. While the camera is there, people in front of the page are hidden in each frame. From
 * then on, Sync takes new strokes from the picture, keeps them on the phone and sends them to the
 * others.
 */
#include "game/drawing/drawing_session.h"

#include "core/camera_extensions.h"
#include "core/virtual_camera_manager.h"
#include "engine/camera.h"
#include "engine/layers.h"
#include "engine/ticks.h"
#include "engine/timers.h"
#include "game/character/character_object_default.h"
#include "game/drawing/drawing_canvas.h"
#include "game/drawing/picture_requests.h"
#include "game/drawing/unsaved_picture.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"

namespace Game {

using Bytes = std::vector<std::uint8_t>;

DrawingSession::DrawingSession(DrawingCanvasObject& newBoard, Begin begin, std::function<void()> onReady,
                               std::function<void()> onFailed)
    : begin(begin), board(newBoard), onReady(std::move(onReady)), onFailed(std::move(onFailed)) {
  // Comes before any loading, since Picture returns null until the page has been initialized.
  newBoard.drawingCanvas()->Initialize(begin.randomSeed);
  if (!begin.isHost) {
    LoadPicture();
    return;
  }
  sender = std::make_unique<DrawingSyncSender>();
  // The one who draws loads the picture only after the server has accepted the start. Watchers
  // have no sender, and a null sender marks them below.
  subscriptions.Own(PacketHandlerWorld::PictureDrawingStartClient(begin.imageIndex, begin.randomSeed)
                        .Subscribe([this] { LoadPicture(); }, [this](auto) { Fail(); }));
}

static WorldObject* CurrentWorld() {
  return WorldManager::IsInstantiated() ? WorldManager::Instance().CurrentWorld() : nullptr;
}

// Names would float in front of the page.
static void ShowNames(bool shown) {
  auto names = Engine::Layers::Current().Bit("UserName");
  if (auto* camera = Engine::Camera::Main())
    camera->cullingMask = shown ? camera->cullingMask | names : camera->cullingMask & ~names;
}

DrawingSession::~DrawingSession() {
  // Names and people are untouched until Approach sets this flag, so there is nothing to show
  // again before that.
  if (!isApproached) return;
  ShowNames(true);
  if (Tavi::VirtualCameraManager::IsInstantiated()) Tavi::VirtualCameraManager::Instance().Back();
  for (auto& person : hidden)
    if (person) person->SetupEnableRenderers(true);
}

// Whether somebody would hide the page: the one who draws, this phone's player, or anybody who stands before the board.
bool DrawingSession::IsInTheWay(const CharacterObjectDefault& person) const {
  // These two are hidden wherever they stand.
  if (&person == Owner() || &person == Player()) return true;
  // Measured in the board's own space, so the area turns with the board. Somebody at x 0.5 and z
  // 0.3 is hidden, but at z 0.7 they stay visible.
  constexpr float aside = 0.65f, behind = -0.4f, beyond = 0.6f;
  auto at = board->Object().ToLocal(person.Object().Position());
  return std::abs(at.x) < aside && at.z > behind && at.z < beyond;
}

// Runs in each frame, since people walk about and change clothes.
void DrawingSession::HideWhoIsInTheWay() {
  auto* world = CurrentWorld();
  if (!world || !board) return;
  // The old list is set aside to be compared with the new one, so that whoever has stepped out of
  // the way is shown again below.
  auto before = std::exchange(hidden, {});
  for (auto* character : world->GetCharactersIncludePlayer())
    if (auto* person = dynamic_cast<CharacterObjectDefault*>(character); person && IsInTheWay(*person)) {
      person->SetupEnableRenderers(false);
      hidden.push_back(person);
    }
  for (auto& person : before)
    if (person && !std::ranges::count(hidden, person.Get(), &Engine::Ref<CharacterObjectDefault>::Get))
      person->SetupEnableRenderers(true);
}

Drawing* DrawingSession::Picture() const {
  auto* canvas = board ? board->drawingCanvas() : nullptr;
  return canvas ? canvas->Picture() : nullptr;
}

CharacterObjectDefault* DrawingSession::Owner() const {
  // The one who draws is this phone's player, so no search by index is needed.
  if (begin.isHost) return Player();
  auto* world = CurrentWorld();
  return world ? world->GetCharacter<CharacterObjectDefault>(begin.ownerUserIndex) : nullptr;
}

void DrawingSession::LoadPicture() {
  constexpr double Patience = 15;
  if (!IsFilled()) return DrawUnsaved();
  auto picture =
      PacketHandlerWorld::PictureLoadClientURL(PacketHandlerWorld::PictureUrl(begin.ownerUserIndex, begin.imageIndex));
  // Whichever comes first goes to Fill: the picture, or empty bytes after 15 seconds, so that the
  // wait ends in any case.
  auto nothing = Engine::After(Patience).MapTo(Bytes());
  subscriptions.Own(Engine::Race<Bytes>({picture, nothing})
                        .Subscribe([this](const Bytes& png) { Fill(png); }, [this](auto) { Fail(); }));
}

void DrawingSession::Fill(const Bytes& png) {
  // The board may have been destroyed while the picture was loading, which makes this null.
  auto* picture = Picture();
  bool isFilled = picture && picture->Page().FillData(png);
  isFilled ? DrawUnsaved() : Fail();
}

// Repeats the changes that were never saved, also for those who watch.
void DrawingSession::DrawUnsaved() {
  // The list starts with the old unsaved changes, because Sync keeps the whole list each time and
  // would otherwise lose them.
  changes = begin.unsaved;
  if (auto* picture = Picture())
    for (auto& change : changes) picture->Simulate(change);
  if (sender) sender->Send(changes);
  Approach();
}

// Moves the camera to the page. The screen only opens when it is there.
void DrawingSession::Approach() {
  constexpr double Seconds = 0.5;
  auto* camera = board ? Tavi::VirtualCameraManager::Instance().Push(Tavi::VirtualCameraType::Drawing) : nullptr;
  auto* owner = Owner();
  if (!camera || !owner) return Fail();
  isApproached = true;
  ShowNames(false);
  camera->follow = board->seeTransform();
  // Cuts away what is nearer to the camera than the board's origin: a place at z -1.2 gives a near
  // plane of 1.2. A place that isn't behind the origin leaves the lens as it is.
  if (float behind = -board->relativeSeePosition().z; behind > 0) camera->lens.nearClip = behind;
  if (auto* aim = camera->Object().Get<Tavi::VirtualCameraPanTilt>()) {
    float yaw = owner->Object().Rotation().Euler().y;
    // Rounded up to whole degrees. With a yaw of 90 and an angle of 23.4, the camera can turn from
    // 66 to 114.
    float limit = std::ceil(board->GetCameraHorizontalHandlingLimitAngle());
    aim->SetPan(yaw, yaw - limit, yaw + limit);
    aim->SetTilt(0);
  }
  subscriptions.Own(Engine::EveryTick(Engine::Tick::LateUpdate).Subscribe([this] { HideWhoIsInTheWay(); }));
  // The board can disappear during this half second, so it is checked again before the screen
  // opens.
  subscriptions.Own(Engine::After(Seconds).Subscribe([this] { board ? Show() : Fail(); }));
}

void DrawingSession::Show() {
  // Moved into a local first, so that the function outlives the call even if it destroys this
  // session. Nothing of the session may be used afterwards; the same holds for Fail.
  auto ready = std::move(onReady);
  ready();
}

void DrawingSession::Fail() {
  auto failed = std::move(onFailed);
  failed();
}

bool DrawingSession::Sync() {
  auto* picture = Picture();
  auto messages = picture ? picture->TakeMessages() : std::vector<DrawingMessage>();
  if (messages.empty()) return false;
  // Copied before the messages are moved to the sender. The kept record holds all changes since
  // the last save, not just the new ones.
  changes.insert(changes.end(), messages.begin(), messages.end());
  UnsavedPicture{begin.randomSeed, changes}.Keep(begin.imageIndex);
  if (sender) sender->Send(std::move(messages));
  return true;
}

void DrawingSession::OnSaved(int index) {
  // A save under another index says nothing about this picture, so its changes stay.
  if (index == begin.imageIndex) changes.clear();
}

void DrawingSession::StartLook(std::function<void()> onLost) {
  // Needs the board to exist, which has been checked right before onReady is called.
  board->HideIcon();
  simulator = std::make_unique<CanvasSimulator>(*board->drawingCanvas(), begin.ownerUserIndex, std::move(onLost));
}

}  // namespace Game
