/*
 * Runs the drawing screen, both for the host, who draws, and for those who watch. `Draw` and
 * `Watch` lead to `Begin`, which makes a session; once its picture is ready, the screen is pushed,
 * and `OnUIShow` sets up the tools or starts the watching. Touches and tools act on the session's
 * picture, then `Sync` sends the changes and `Refresh` decides which controls can be used. The
 * session can end while the screen's handlers live on, so the tools test for it and for its
 * picture. Hiding the screen ends the session.
 */
#include "game/drawing/screens/ui_drawing.h"

#include <cmath>

#include "core/sound_triggers.h"
#include "core/texture2d_ex.h"
#include "core/virtual_camera_manager.h"
#include "engine/random.h"
#include "engine/render/rich_text.h"
#include "engine/render/texture.h"
#include "engine/text_format.h"
#include "game/character/character_object_default.h"
#include "game/data/model/user_model.h"
#include "game/drawing/character_action_picture_drawing.h"
#include "game/drawing/drawing_canvas.h"
#include "game/drawing/picture_requests.h"
#include "game/drawing/screens/color_popup.h"
#include "game/drawing/screens/drawing_menus.h"
#include "game/drawing/unsaved_picture.h"
#include "game/screens/ui_manager_extension.h"
#include "game/startup/account_manager.h"
#include "game/world/presence.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"
#include "ui/widgets/touch_panels.h"

namespace Game {

using Engine::Vector2;
using Packet::CharacterActionType;
using Tavi::UIManager;

// ---------- drawing and watching ----------

void UIDrawing::WaitForBoard() {
  // The flag stands for the one wait that this screen has opened, so a second call adds none and
  // `StopWaiting` closes no more than one.
  if (!std::exchange(isWaiting, true)) UIManager::Instance().ShowWaiting(true);
}

void UIDrawing::Draw(DrawingCanvasObject& board, int imageIndex) {
  auto unsaved = UnsavedPicture::Load(imageIndex);
  // Spray depends on the seed, so unsaved changes must be repeated with the seed they were drawn
  // with. Only a drawing without such changes gets a new one.
  if (unsaved.changes.empty()) unsaved.randomSeed = Engine::Random::Current().Range(0, Drawing::SeedCount);
  Begin(board, {AccountManager::Instance().UserIdx, imageIndex, unsaved.randomSeed, true, std::move(unsaved.changes)});
}

void UIDrawing::Watch(int userIndex, int randomSeed, int imageIndex) {
  auto* world = WorldManager::Instance().CurrentWorld();
  auto* drawer = world ? world->GetCharacter<CharacterObjectDefault>(userIndex) : nullptr;
  auto* action = drawer ? drawer->Action().Running<CharacterActionPictureDrawing>() : nullptr;
  if (action && action->drawingCanvasObject())
    Begin(*action->drawingCanvasObject(), {userIndex, imageIndex, randomSeed, false});
}

void UIDrawing::Begin(DrawingCanvasObject& board, DrawingSession::Begin begin) {
  // Ends an earlier session together with its screen. As this also stops the waiting,
  // `WaitForBoard` has to come after it.
  Leave();
  edited = exitAfterSave = false;
  WaitForBoard();
  session = std::make_unique<DrawingSession>(
      board, begin, [this] { OnReady(); }, [this] { OnFailed(); });
}

// An error ends all waiting by itself.
void UIDrawing::StopWaiting() {
  if (std::exchange(isWaiting, false) && UIManager::Instance().WaitingUICount() > 0)
    UIManager::Instance().BackWaiting();
}

// Before a restart, the player reads what went wrong. Neither this screen nor another notice may cover that.
void UIDrawing::OnReady() {
  if (UIManager::Instance().IsRestarting()) return Leave();
  StopWaiting();
  // Restored changes count as edits, so they can be saved and leaving asks about them. This is set
  // before `Push`, because `OnUIShow` refreshes the save button from it.
  edited = !session->begin.unsaved.empty();
  UIManager::Instance().Push(GetId(), true);
  if (edited) UIManagerExtension::ShowToast("", GetString("ui_drawing_message_unsaved"));
}

void UIDrawing::OnFailed() {
  // Read before `Leave`, which destroys the session. Without a session, the failure is treated as
  // the host's.
  bool wasHost = !session || session->begin.isHost;
  Leave();
  if (UIManager::Instance().IsRestarting()) return;
  if (auto* player = Player(); wasHost && player) player->Action().AskToEnd();
  Tavi::ComponentEx::ShowPopupNotice(*this, "", GetString("ui_drawing_message_open_failed"));
}

void UIDrawing::Leave() {
  StopWaiting();
  // If this screen isn't open yet, `BackAll` would only close the screens of others.
  if (session && Object().IsActive()) UIManager::Instance().BackAll();
  // This may run inside a callback of that very session, for example when a watched drawer is
  // lost, so callers mustn't use the session afterwards.
  session.reset();
}

void UIDrawing::OnUIShow() {
  if (!session) return;
  bool isHost = session->begin.isHost;
  for (auto& object : m_hideWhenNoHostObjects)
    if (object) object->SetActive(isHost);
  m_spectatorMessage->Object().Parent()->SetActive(!isHost);
  m_cameraSwipeToggle->SetInteractable(isHost);
  // For a watcher, the toggle is on and locked, so touches move the view and `MayDraw` stays
  // false.
  m_cameraSwipeToggle->SetIsOn(!isHost);
  if (isHost) {
    BrushToggle->SetIsOn(true);
    SetSelectedColor(m_defalutSelectedColor);
    // The slider only reports changes, so the picture also gets the size directly.
    SizeSlider->SetValue(Drawing::LargestSize / 2);
    if (auto* picture = session->Picture()) picture->SetSize(SizeSlider->Value());
    Refresh();
  } else {
    auto* owner = session->Owner();
    // Tags in a name could change the look of the message, so they are removed. If the owner is
    // already gone, the name is left empty.
    m_spectatorMessage->SetText(Engine::Format(GetString("ui_drawing_message_watching"),
                                               owner ? Engine::WithoutTags(owner->Model()->UserName) : ""));
    session->StartLook([this] { Leave(); });
  }
}

void UIDrawing::OnUIHide() {
  bool wasHost = session && session->begin.isHost;
  // Ends an open stroke while there is still a session to send it and keep it on the device.
  if (wasHost) OnPointerUp();
  session.reset();
  if (m_zoomController) m_zoomController->ResetZoom();
  if (ColorPopup) ColorPopup->Object().SetActive(false);
  if (m_saveSelectSlotPanel) m_saveSelectSlotPanel->Object().SetActive(false);
  auto* player = Player();
  // If the action has already ended or changed, there is nothing left to end.
  if (wasHost && player && player->Action().CurrentAction().Value() == CharacterActionType::PictureDrawing)
    player->Action().AskToEnd();
}

// ---------- the tools ----------

void UIDrawing::OnStart() {
  UIUser::OnStart();
  // Back closes one layer at a time: first the choice of a slot, then the colour popup, and only
  // then the drawing.
  SetCustomBackButtonHandler([this] {
    auto& choosing = m_saveSelectSlotPanel->Object();
    if (choosing.IsActive()) return choosing.SetActive(false);
    if (ColorPopup && ColorPopup->Object().IsActive()) return ColorPopup->Object().SetActive(false);
    OnExit();
  });
  ConnectTools();
  ConnectButtons();
  ConnectPalette();
}

void UIDrawing::ConnectTools() {
  auto connect = [this](Tavi::ToggleCustom& toggle, DrawingTool tool) {
    toggle.OnValueChangedAsObservable()
        .Subscribe([=, this](bool on) {
          // A toggle also reports when it goes off. Only the one that goes on chooses the tool.
          if (auto* picture = session && on ? session->Picture() : nullptr) picture->SetTool(tool);
          Sync();
        })
        .AddTo(this);
  };
  connect(*BrushToggle, DrawingTool::Brush);
  connect(*SprayToggle, DrawingTool::Spray);
  connect(*EraserToggle, DrawingTool::Eraser);
  connect(*PainterToggle, DrawingTool::Painter);
  connect(*ColorPickerToggle, DrawingTool::ColorPicker);
  SizeSlider->SetRange(Drawing::SmallestSize, Drawing::LargestSize);
  SizeSlider->Changed()
      .Subscribe([this](float size) {
        if (auto* picture = session ? session->Picture() : nullptr) picture->SetSize(size);
        CenterAimImage->Object().SetLocalScale({size, size, 1});
        Sync();
      })
      .AddTo(this);
  m_cameraSwipeToggle->OnValueChangedAsObservable()
      .Subscribe([this](bool on) {
        // `OnPointerMove` doesn't look at this toggle, so a stroke left open would go on while the
        // camera is being moved.
        OnPointerUp();
        if (swipeArea) swipeArea->SetActive(on);
        Refresh();
      })
      .AddTo(this);
  if (auto* pinch = swipeArea ? swipeArea->Get<Tavi::OnPanelPinch>() : nullptr)
    pinch->Pinch()
        .Subscribe([this](const Tavi::OnPanelPinch::Change& change) {
          if (m_zoomController) m_zoomController->ChangeZoom(change.second);
        })
        .AddTo(this);
}

void UIDrawing::ConnectButtons() {
  UnDoButton->Clicked().Subscribe([this] { TryUndoRedo(true); }).AddTo(this);
  RedoButton->Clicked().Subscribe([this] { TryUndoRedo(false); }).AddTo(this);
  m_resetButton->Clicked().Subscribe([this] { OnReset(); }).AddTo(this);
  m_exitButton->Clicked().Subscribe([this] { OnExit(); }).AddTo(this);
  buttonMix->Clicked()
      .Subscribe([this] {
        if (ColorPopup) ColorPopup->Object().SetActive(!ColorPopup->Object().IsActive());
      })
      .AddTo(this);
  m_saveButton->Clicked()
      .Subscribe([this] {
        // The player may have chosen to save on leaving and then closed the panel. Without the
        // reset, this later save would leave the screen too.
        exitAfterSave = false;
        m_saveSelectSlotPanel->Open();
      })
      .AddTo(this);
}

void UIDrawing::ConnectPalette() {
  auto items = Object().GetAllInTree<PaletteItem>();
  for (auto* item : items) item->Clicked().Subscribe([=, this] { OnPaletteItemClick(*item); }).AddTo(this);
  // With fewer items in the palette, the default colour keeps its initial value.
  if (DefaultSelectPaletteIndex < int(items.size()))
    m_defalutSelectedColor = items[std::size_t(DefaultSelectPaletteIndex)]->paletteColor();
  SetSelectedColor(m_defalutSelectedColor);
  SetChangePaletteColorMode(false);
}

void UIDrawing::OnPaletteItemClick(PaletteItem& item) {
  // Normally a tap selects the item's colour. In the change mode it goes the other way: the item
  // takes the selected colour, and the toggle goes off again, so each switching-on is for one
  // item.
  if (!changePaletteColorMode) return SetSelectedColor(item.paletteColor());
  item.SetColor(color);
  if (ColorPopup) ColorPopup->ResetChangePaletteColor();
}

void UIDrawing::SetChangePaletteColorMode(bool value) {
  OnPointerUp();
  changePaletteColorMode = value;
  _paletteBackground->Object().SetActive(value);
  Refresh();
}

Engine::Color UIDrawing::selectedColor() const { return color; }

void UIDrawing::SetSelectedColor(const Engine::Color& newColor) {
  auto* picture = session ? session->Picture() : nullptr;
  // A stroke keeps the colour it began with. Returning before anything is set also keeps `color`,
  // the colour image and the picture in agreement.
  if (picture && picture->IsPressed()) return;
  color = newColor;
  m_colorImage->SetColor(color);
  if (picture) picture->SelectColor(color);
}

void UIDrawing::Sync() {
  if (!session) return;
  // The flag is only raised here. It falls when a session begins, after a save, or when the player
  // gives up the changes.
  if (session->Sync()) edited = true;
  Refresh();
}

void UIDrawing::Refresh() {
  auto* picture = session ? session->Picture() : nullptr;
  bool hasUndo = picture && picture->HasUndo(), hasRedo = picture && picture->HasRedo();
  bool isFree = !changePaletteColorMode;
  UnDoButton->SetInteractable(isFree && hasUndo);
  RedoButton->SetInteractable(isFree && hasRedo);
  m_saveButton->SetInteractable(isFree && edited);
  // A picture from the gallery can be reset even before the first stroke, as the page isn't empty
  // then.
  m_resetButton->SetInteractable(isFree && (hasUndo || hasRedo || (session && session->IsFilled())));
  m_cameraSwipeToggle->SetInteractable(isFree && session && session->begin.isHost);
  for (auto* toggle : {&BrushToggle, &SprayToggle, &EraserToggle, &PainterToggle, &ColorPickerToggle})
    (*toggle)->SetInteractable(isFree && !m_cameraSwipeToggle->isOn());
  // The size has no meaning for the painter and the colour picker, so the slider is hidden for
  // them.
  bool hasSize = BrushToggle->isOn() || SprayToggle->isOn() || EraserToggle->isOn();
  SizeSlider->Object().Parent()->SetActive(hasSize && !m_cameraSwipeToggle->isOn());
}

// ---------- the page ----------

bool UIDrawing::MayDraw() const {
  // Tested where a stroke begins. Later moves only need a picture that is pressed, so whatever
  // turns this false has to end the stroke itself.
  return session && session->begin.isHost && !m_cameraSwipeToggle->isOn() && !changePaletteColorMode;
}

void UIDrawing::OnPointerDown(Vector2 position) {
  auto* picture = MayDraw() ? session->Picture() : nullptr;
  auto point = picture ? session->Board()->drawingCanvas()->PointAt(position) : std::nullopt;
  if (!point) return;
  // Picking a colour begins no stroke, so there is no pointer, no sound and nothing to send.
  if (picture->CurrentTool() == DrawingTool::ColorPicker) return SetSelectedColor(picture->ColorAt(*point));
  picture->OnPointerDown(*point);
  PlaySound(ToggleOf(picture->CurrentTool()));
  ShowPointer(position);
}

const Engine::SceneObject& UIDrawing::ToggleOf(DrawingTool tool) const {
  // The colour picker would fall through to the brush, but `OnPointerDown` returns before it asks
  // for its toggle.
  auto& toggle = tool == DrawingTool::Spray     ? SprayToggle
                 : tool == DrawingTool::Eraser  ? EraserToggle
                 : tool == DrawingTool::Painter ? PainterToggle
                                                : BrushToggle;
  return toggle->Object();
}

void UIDrawing::PlaySound(const Engine::SceneObject& control) {
  for (auto* child : control.Children()) Tavi::SoundTrigger::PlayOf(*child);
}

void UIDrawing::ShowPointer(Vector2 position) {
  if (!pointer) return;
  // The pointer lies on the screen and not on the page, so it grows with the zoom: size 20 at
  // magnification 2 is shown as 40.
  float size = SizeSlider->Value() * (m_zoomController ? m_zoomController->Magnification() : 1);
  pointer->SetActive(true);
  pointer->SetPosition(position);
  pointer->SetLocalScale({size, size, 1});
}

void UIDrawing::OnPointerMove(Vector2 position, bool isOverPage) {
  auto* picture = session ? session->Picture() : nullptr;
  if (!picture || !picture->IsPressed()) return;
  // A finger over a control that covers the page counts as off the page, even if the page lies
  // beneath it.
  auto point = isOverPage ? session->Board()->drawingCanvas()->PointAt(position) : std::nullopt;
  point ? picture->OnPointerMove(*point) : picture->OnPointerOut();
  ShowPointer(position);
}

// Besides the lifted finger, saving, leaving, hiding and changes of mode call this to finish a
// stroke first, so it also runs when nothing is pressed.
void UIDrawing::OnPointerUp() {
  if (pointer) pointer->SetActive(false);
  auto* picture = session ? session->Picture() : nullptr;
  if (!picture) return;
  picture->OnPointerUp();
  Sync();
}

void UIDrawing::TryUndoRedo(bool ifUndo) {
  if (auto* picture = session ? session->Picture() : nullptr) picture->TryUndoRedo(ifUndo);
  Sync();
}

void UIDrawing::OnReset() {
  UIManager::Instance()
      .ShowPopupYesOrNo(GetString("ui_drawing_title_reset"), GetString("ui_drawing_message_reset"))
      .Subscribe([this](bool yes) {
        // The session is looked up only when the answer comes, since it may have ended while the
        // question was open.
        auto* picture = yes && session ? session->Picture() : nullptr;
        if (picture) picture->DoReset();
        Sync();
      })
      .AddTo(this);
}

// ---------- saving and leaving ----------

void UIDrawing::DoSave(int index) {
  auto* picture = session ? session->Picture() : nullptr;
  if (!picture) return;
  constexpr int Thumbnail = 32;
  // Finishes and sends an open stroke before the page is encoded, so that the saved picture and
  // the recorded changes agree.
  OnPointerUp();
  auto& texture = *picture->Page().Texture();
  auto small = Tavi::Texture2DEx::ResizeTexture(texture, Thumbnail, Thumbnail, Engine::PixelFormat::RGB);
  PacketHandlerWorld::PictureSaveClient(index, small->EncodePng(), texture.EncodePng())
      .Subscribe([=, this](bool saved) { OnSaved(index, saved); }, [=, this](auto) { OnSaved(index, false); })
      .AddTo(this);
}

void UIDrawing::OnSaved(int index, bool saved) {
  // Taken and cleared before the result is looked at: after a failed save the player stays, and a
  // later save doesn't leave by surprise.
  bool leaves = std::exchange(exitAfterSave, false);
  if (!saved) return Tavi::ComponentEx::ShowPopupNotice(*this, "", GetString("ui_drawing_message_save_failed"));
  PlaySound(m_saveButton->Object());
  // An older drawing that was never saved must not come back over the new picture in this slot.
  UnsavedPicture::Forget(index);
  if (session) session->OnSaved(index);
  // Also forgets the changes kept for the slot that the drawing began with. For a picture opened
  // from slot 2 and saved in slot 5, both 5 and 2 are forgotten.
  Discard();
  Refresh();
  if (leaves) DoExit();
}

void UIDrawing::OnExit() {
  // Comes before the test, because finishing the stroke may be what sets `edited`.
  OnPointerUp();
  if (!edited || !session || !session->begin.isHost) return DoExit();
  // A player who closes the question goes on drawing.
  UIManager::Instance()
      .ShowPopupYesOrExtra(GetString("ui_drawing_title_save"), GetString("ui_drawing_message_leave"))
      .Subscribe([this](std::optional<bool> saves) {
        if (!saves) return;
        if (!*saves) {
          Discard();
          return DoExit();
        }
        // The screen isn't left yet. `OnSaved` does that once the server has taken the picture.
        exitAfterSave = true;
        m_saveSelectSlotPanel->Open();
      })
      .AddTo(this);
}

void UIDrawing::Discard() {
  edited = false;
  if (session) UnsavedPicture::Forget(session->begin.imageIndex);
}

// The rest happens in `OnUIHide`, which ends the session and the character's action.
void UIDrawing::DoExit() { UIManager::Instance().BackAll(); }

// ---------- the screen's parts ----------

void DrawingInputArea::OnPointerDown(Engine::PointerEvent& event) {
  // One finger draws at a time. Others are ignored until it is lifted, so a second touch can
  // neither move nor end the stroke.
  if (finger != NoFinger) return;
  finger = event.id;
  Object().GetInParents<UIDrawing>()->OnPointerDown(event.position);
}

void DrawingInputArea::OnDrag(Engine::PointerEvent& event) {
  if (finger == event.id)
    Object().GetInParents<UIDrawing>()->OnPointerMove(event.position, event.hit.Get() == &Object());
}

void DrawingInputArea::OnPointerUp(Engine::PointerEvent& event) {
  if (finger != event.id) return;
  finger = NoFinger;
  Object().GetInParents<UIDrawing>()->OnPointerUp();
}

Engine::Color PaletteItem::paletteColor() const { return Object().Get<Engine::Image>()->GetColor(); }
void PaletteItem::SetColor(const Engine::Color& color) { Object().Get<Engine::Image>()->SetColor(color); }
Engine::Observable<Engine::Unit> PaletteItem::Clicked() const { return Object().Get<Engine::Button>()->Clicked(); }

static constexpr float MinimumFov = 5, MaximumFov = 30, SwipeZoomFactor = -0.025f;

static Engine::VirtualCamera* DrawingCamera() {
  // Asked first, so that `Instance` isn't called when there is no camera manager.
  if (!Tavi::VirtualCameraManager::IsInstantiated()) return nullptr;
  auto* info = Tavi::VirtualCameraManager::Instance().GetVirtualCameraInfo(Tavi::VirtualCameraType::Drawing);
  return info ? info->Camera.Get() : nullptr;
}

void ZoomController::OnStart() {
  // Keeps the view from before any zooming, to which `ResetZoom` returns and against which
  // `Magnification` measures.
  if (auto* camera = DrawingCamera()) defulatFOV = camera->lens.fieldOfView;
  if (slider)
    slider->Changed()
        .Subscribe([this](float value) { Show(MaximumFov - value * (MaximumFov - MinimumFov)); })
        .AddTo(this);
}

void ZoomController::ChangeZoom(float delta) {
  // The factor is negative, so a positive change zooms in: 100 narrows the view by 2.5 degrees.
  if (auto* camera = DrawingCamera()) Show(camera->lens.fieldOfView + delta * SwipeZoomFactor);
}

void ZoomController::ResetZoom() { Show(defulatFOV); }

float ZoomController::Magnification() const {
  auto* camera = DrawingCamera();
  // What the camera sees at a given distance grows with the tangent of half the angle. From 30 to
  // 15 degrees, the page looks 0.268 / 0.132, or about 2.03 times as large. Without a camera, the
  // scale is 1.
  auto height = [](float fieldOfView) { return std::tan(fieldOfView / 2 * Engine::DegToRad); };
  return camera ? height(defulatFOV) / height(camera->lens.fieldOfView) : 1;
}

void ZoomController::Show(float fieldOfView) {
  fieldOfView = std::clamp(fieldOfView, MinimumFov, MaximumFov);
  if (auto* camera = DrawingCamera()) camera->lens.fieldOfView = fieldOfView;
  // Set silently, as a reported change would call `Show` again. The formula is the inverse of the
  // one in `OnStart`, so the slider also follows a pinch.
  if (slider) slider->SetValueSilently((MaximumFov - fieldOfView) / (MaximumFov - MinimumFov));
}

}  // namespace Game
