/*
 * Creates the scene's screens from the configured lists and moves between them. `Init` and `Warm`
 * both run `CreateUI`, which builds each screen and files it by id, and then `ShowStartingUI`,
 * which shows the first user screen if there is to be one. From then on `topUI` holds the screen
 * in front and `stack` the ones beneath it, lowest first, so the top itself is not in the stack.
 * `Show` either puts the top under the new screen or hides everything, and `Back` undoes one push.
 * `OnUpdate` closes screens that were marked as done while others covered them.
 */
#include "ui/ui_manager.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/sound_manager.h"
#include "core/ui_events.h"
#include "engine/application.h"
#include "engine/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/files.h"
#include "engine/json_fields.h"
#include "engine/template.h"
#include "engine/timers.h"
#include "ui/loading.h"
#include "ui/ui.h"
#include "ui/ui_ids.h"

namespace Tavi {

using Engine::SceneObject;

// ---------- making the screens ----------

static std::filesystem::path FileOf(const std::string& name) {
  return Engine::Application::Current().ContentFolder() / "UI" / (name + ".json");
}

// `names` points to one of the three lists, which lets the same code read each of them. The
// manager's own names come before those of the sets: with {A} in `config` and {B} in a set, the
// result is {A, B}. The order matters, because the first user screen becomes the starting one.
std::vector<std::string> UIManager::NamesOf(Names names) const {
  auto all = config.*names;
  for (auto& set : config.sets) {
    auto text = Engine::ReadFile(FileOf("Set/" + set));
    if (!text) throw std::runtime_error("there is no set of screens named " + set);
    UIManagerConfig shared;
    Engine::ReadJson(nlohmann::json::parse(*text), Engine::FieldsOf(shared));
    all.insert(all.end(), (shared.*names).begin(), (shared.*names).end());
  }
  return all;
}

SceneObject& UIManager::Make(const std::string& name, SceneObject* parent) {
  if (auto file = FileOf(name); std::filesystem::exists(file)) return Engine::Template::Read(file)->Instantiate(parent);
  auto* info = Engine::ComponentClasses::Find(name);
  if (!info) throw std::runtime_error("there is no screen named " + name);
  auto& root = SceneObject::Create(name, parent);
  root.Add<Engine::Canvas>();
  // `UI::OnStart` fits the layout to the display only if it finds a scaler, so a screen without a
  // file gets one here.
  root.Add<Engine::CanvasScaler>();
  root.Add(*info);
  return root;
}

UIInfoPtr UIManager::Create(const std::string& name, SceneObject& parent) {
  auto& root = Make(name, &parent);
  auto* screen = root.Get<IUI>();
  if (!screen) throw std::runtime_error(name + " has no screen component");
  // On first creation the screen is not in the maps yet, so `FindUI` can't find it during its own
  // `Init`.
  for (auto* initable : root.GetAll<IInitableUI>()) initable->Init();
  auto& canvas = root.GetOrAdd<Engine::Canvas>();
  canvas.mode = Engine::CanvasMode::Camera;
  canvas.worldCamera = camera;
  return std::make_shared<UIInfo>(UIInfo{name, screen->GetId(), &root, &canvas, root.Get<UIOption>()});
}

std::optional<ScreenId> UIManager::CreateAll(const char* rootName, Names names, Instances& into) {
  auto& root = SceneObject::Create(rootName, &Object());
  // Kept for `Show`, which creates a lost screen again below this root, and for
  // `SetVisibilityUserAll`.
  if (names == &UIManagerConfig::userUI) userUIRoot = root;
  std::optional<ScreenId> first;
  for (auto& name : NamesOf(names)) {
    if (name.empty()) continue;
    auto info = Create(name, root);
    if (!first) first = info->Id;
    if (!into.emplace(info->Id, info).second)
      throw std::runtime_error(name + " has the id of another screen: " + info->Id.Name());
  }
  return first;
}

std::optional<ScreenId> UIManager::CreateUI() {
  if (!instances.empty()) return startingUI;  // they exist if an error has interrupted `Warm`
  // Stays muted when this returns. `Init` and `Warm` turn the effects on again just before they
  // show the starting screen.
  SoundManager::Instance().MuteSFX(true);
  CreateAll("Persistent", &UIManagerConfig::persistentUI, persistentInstances);
  CreateAll("System", &UIManagerConfig::systemUI, instances);
  if (auto waiting = FindUI(UISystemType::Waiting)) {
    // `ShowWaiting` activates this overlay directly instead of through `Show`, so `BringToFront`
    // doesn't replace these values. Stacked screens count up from 0, one per push, and so stay
    // below 100.
    waiting->Canvas->mode = Engine::CanvasMode::Overlay;
    waiting->Canvas->sortingOrder = 100;
  }
  auto first = CreateAll("User", &UIManagerConfig::userUI, instances);
  return startingUI = config.useStartingUserUI ? first : std::nullopt;
}

void UIManager::Init() {
  // Has to come before `CreateUI`, since `Create` hands the camera to every canvas.
  if (!camera) camera = Engine::Camera::Main();
  auto first = CreateUI();
  SoundManager::Instance().MuteSFX(false);
  ShowStartingUI(first);
}

Engine::Observable<Engine::Unit> UIManager::Warm() {
  return Engine::Observable<Engine::Unit>::Defer([this] {
    if (!camera) camera = Engine::Camera::Main();
    auto first = CreateUI();
    for (auto& [id, info] : instances) info->Root->SetActive(true);
    return Engine::AfterFrames().Tap([this, first] {
      SoundManager::Instance().MuteSFX(false);
      ShowStartingUI(first);
    });
  });
}

void UIManager::ShowStartingUI(std::optional<ScreenId> id) {
  // Persistent screens are in the other map and keep their state.
  for (auto& [each, info] : instances) info->Root->SetActive(false);
  if (id) Show(*id, false, false);
}

void UIManager::OnDestroy() {
  if (waitingUICount > 0) ReleaseInput();
  for (auto* map : {&instances, &persistentInstances})
    for (auto& [id, info] : *map)
      if (info->Root && !info->Root->GetInTree<IUILoading>()) info->Root->Destroy();
}

// ---------- the stack ----------

void UIManager::CheckTarget(const UIInfoPtr& target, ScreenId id) const {
  if (!target) throw std::invalid_argument("UIManager.Show: invalid id. " + id.Name());
  // The top is not in the stack and passes this check, which allows `Show` to refresh it. A screen
  // beneath the top is refused, so it can't lie in the stack twice.
  for (auto& entry : stack)
    if (entry.beneath == target) throw std::invalid_argument("UIManager.Show: alreay stacked. " + id.Name());
}

// With A and B in the stack and C on top, pushing D gives the stack A, B, C. Navigating to D
// instead hides all three and leaves the stack empty. Pushing C onto itself only sends it Hide and
// Show, and the stack stays as it is.
SceneObject& UIManager::Show(ScreenId id, bool isStack, bool hide) {
  auto target = FindUI(id);
  CheckTarget(target, id);
  // A loading screen is destroyed when the way into a world is given up. Then it has to be created again.
  if (!target->Root) *target = *Create(target->Name, *userUIRoot);
  auto top = topUI.Value();
  if (top && isStack && top == target) {
    ExecuteEventsCustom::Hide(*target->Root);
    ExecuteEventsCustom::Show(*target->Root);
    return *target->Root;
  }
  if (top && isStack)
    PutUnder(top, hide);
  else if (top)
    HideAll(top);
  return BringToFront(target);
}

void UIManager::PutUnder(const UIInfoPtr& top, bool hide) {
  ExecuteEventsCustom::Blur(*top->Root);
  if (!hide) {
    stack.push_back({top, std::nullopt});
    return;
  }
  // Records which screens were active, so that `Back` doesn't reveal one that an earlier push had
  // hidden. With A hidden and B active beneath the top C, the flags are {false, true, true}. The
  // last one stands for C itself, so there are as many flags as stack entries after the push.
  std::vector<bool> flags;
  for (auto& entry : stack) flags.push_back(entry.beneath->Root->IsActiveSelf());
  flags.push_back(true);
  stack.push_back({top, std::move(flags)});
  // Runs over a copy, since deactivating a screen can run code that changes the stack.
  for (auto& entry : std::vector(stack)) entry.beneath->Root->SetActive(false);
}

void UIManager::HideAll(const UIInfoPtr& top) {
  auto hide = [](const UIInfoPtr& info) {
    ExecuteEventsCustom::Hide(*info->Root);
    info->Root->SetActive(false);
  };
  hide(top);
  for (auto& entry : std::vector(stack)) hide(entry.beneath);
  stack.clear();
}

SceneObject& UIManager::BringToFront(const UIInfoPtr& target) {
  // Showing a screen again cancels an earlier `Close`, which would otherwise take it away at the
  // next update.
  done.erase(target->Id);
  // Each screen beneath moves the new one closer to the camera by 1 plus its extra distance. With
  // two beneath, one of them with an extra of 5, the result is 100 - 1 - 6 = 93.
  float distance = DefaultPlaneDistance;
  for (auto& entry : stack)
    distance -= 1 + float(entry.beneath->Option ? entry.beneath->Option->ExtraPlaneDistance : 0);
  // Screens may have left the stack from beneath the last one, so their number doesn't tell how high that lies.
  target->Canvas->sortingOrder = stack.empty() ? DefaultSortingOrder : stack.back().beneath->Canvas->sortingOrder + 1;
  target->Canvas->planeDistance = distance;
  target->Root->SetActive(true);
  // Set before the Show event, since a screen may push another one or go back while it handles that.
  topUI.Set(target);
  isStacked.Set(!stack.empty());
  ExecuteEventsCustom::Show(*target->Root);
  return *target->Root;
}

// Does nothing when the stack is empty, so the last screen stays. The new top is set before the
// old one gets its Hide event, so handlers already see the state after the step.
void UIManager::Back(bool noHideNotify) {
  if (stack.empty()) return;
  auto top = topUI.Value();
  auto entry = std::move(stack.back());
  stack.pop_back();
  // Restores the screens further down if this push had hidden them. The last flag is left out,
  // because it belongs to the screen that now comes to the top and is activated below.
  if (entry.activeFlags)
    for (std::size_t i = 0; i + 1 < entry.activeFlags->size() && i < stack.size(); ++i)
      stack[i].beneath->Root->SetActive((*entry.activeFlags)[i]);
  topUI.Set(entry.beneath);
  isStacked.Set(!stack.empty());
  if (!noHideNotify) ExecuteEventsCustom::Hide(*top->Root);
  // Other screens may have been opened or closed while the event was handled.
  if (!IsSeen(top) && (!top->Option || !top->Option->IsManualHide)) top->Root->SetActive(false);
  if (!IsSeen(entry.beneath)) return;
  entry.beneath->Root->SetActive(true);
  if (topUI.Value() == entry.beneath) ExecuteEventsCustom::Focus(*entry.beneath->Root);
}

// True for the screen on top, and for those beneath it that no later push has hidden.
bool UIManager::IsSeen(const UIInfoPtr& screen) const {
  if (topUI.Value() == screen) return true;
  // The search includes the screen's own entry, since its flags come from the push that covered
  // it. If A was covered by a hiding push of B, and B by a plain push of C, then B is seen and A
  // is not.
  auto place = std::ranges::find(stack, screen, &Stacked::beneath);
  return place != stack.end() && std::none_of(place, stack.end(), [](auto& entry) { return entry.activeFlags; });
}

// Takes a screen that is about to be destroyed out of the stack, wherever it lies.
void UIManager::Leave(SceneObject& screen) {
  auto top = topUI.Value();
  if (top && top->Root == &screen) {
    if (!stack.empty()) return Back(false);
    topUI.Set(nullptr);
    return ExecuteEventsCustom::Hide(screen);
  }
  auto gone = std::ranges::find_if(stack, [&](auto& entry) { return entry.beneath->Root == &screen; });
  if (gone == stack.end()) return;
  // Flags are matched to screens by position, so the entries above must lose the flag at this
  // place too. Taking A out of A, B, C turns C's flags {true, false, true} into {false, true}.
  auto place = gone - stack.begin();
  for (auto above = gone + 1; above != stack.end(); ++above)
    if (above->activeFlags) above->activeFlags->erase(above->activeFlags->begin() + place);
  stack.erase(gone);
  isStacked.Set(!stack.empty());
}

void UIManager::Back(int count) {
  while (count-- > 0) Back(false);
}

void UIManager::BackAll() {
  while (!stack.empty()) Back(false);
}

// If the screen isn't in the stack, this goes all the way back to the lowest one.
void UIManager::BackUntil(ScreenId id) {
  while (!stack.empty() && topUI.Value()->Id != id) Back(false);
}

void UIManager::BackIf(ScreenId id) {
  if (!stack.empty() && topUI.Value()->Id == id) Back(false);
}

void UIManager::Close(ScreenId id) {
  done.insert(id);
  CloseDone();
}

void UIManager::CloseDone() {
  // Forgets screens that have left by another way. The loop below then closes several in a row if
  // the marked ones lie directly under each other, but never the last screen.
  std::erase_if(done, [this](ScreenId id) { return !IsShown(id); });
  while (!stack.empty() && done.erase(topUI.Value()->Id)) Back(false);
}

void UIManager::OnUpdate() {
  // Comes before the back key, so that the key acts on the screen that remains.
  CloseDone();
  CheckAndroidBackButton();
}

UIInfoPtr UIManager::FindUI(ScreenId id) const {
  // If both maps have the id, the scene's own screen wins over the persistent one.
  for (auto* map : {&instances, &persistentInstances})
    if (auto found = map->find(id); found != map->end()) return found->second;
  return nullptr;
}

bool UIManager::IsShown(ScreenId id) const {
  auto top = topUI.Value();
  // Tells whether the screen is in use, not whether it can be seen: one that a push has hidden
  // counts as well.
  return (top && top->Id == id) || std::ranges::any_of(stack, [&](auto& entry) { return entry.beneath->Id == id; });
}

void UIManager::SetVisibilityUserAll(bool show) {
  if (userUIRoot) userUIRoot->SetActive(show);
}

}  // namespace Tavi
