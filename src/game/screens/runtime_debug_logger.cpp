/*
 * Turns log messages into coloured lines of a scrolling list. EnqueueLog just stores a message;
 * once a second Drain passes the stored ones to the method for their type, and Add copies a line
 * for each from a template. Errors and exceptions also open the window, unless their message is a
 * known one. The latest text is remembered for the report button.
 */
#include "game/screens/runtime_debug_logger.h"

#include "core/debugger.h"
#include "engine/application.h"
#include "engine/canvas/text.h"
#include "engine/scene_object.h"
#include "engine/ticks.h"
#include "engine/timers.h"
#include "game/screens/user_reporter.h"
#include "ui/list/scroll_rect_custom.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Color;
using Engine::LogType;
using Tavi::UIManager;
using Tavi::Analysis::CategoryLogHandler;

void RuntimeDebugLogger::OnCreate() {
  // In other builds the log handler isn't given this object, so it passes no messages here.
  if (Engine::Application::Current().IsDevelopmentBuild()) CategoryLogHandler::Instance().SetupRuntimeDebugLogger(this);
  if (m_panelObject) m_panelObject->SetActive(false);
}

// Takes back the pointer from OnCreate, so the handler doesn't call an object that is gone.
void RuntimeDebugLogger::OnDestroy() { CategoryLogHandler::Instance().SetupRuntimeDebugLogger(nullptr); }

void RuntimeDebugLogger::OnStart() {
  constexpr double updateInterval = 1;
  UISystem::OnStart();
  // Real time keeps the messages coming while the game's own time stands still.
  Engine::Every(updateInterval, Engine::TimeKind::Real).Subscribe([this] { Drain(); }).AddTo(this);
  Engine::EveryTick(Engine::Tick::EndOfFrame).Subscribe([this] { KeepAtEnd(); }).AddTo(this);
  if (m_closeButton) m_closeButton->Clicked().Subscribe([this] { OnCloseButton(); }).AddTo(this);
  if (m_reportButton) m_reportButton->Clicked().Subscribe([this] { OnUserReport(); }).AddTo(this);
}

void RuntimeDebugLogger::EnqueueLog(LogType type, const std::string& message) {
  m_logDatas.emplace_back(type, message);
}

void RuntimeDebugLogger::Drain() {
  // The queue is emptied before the loop. A message that is logged while lines are being added
  // goes into the new queue and waits for the next round, instead of disturbing this loop.
  for (auto& [type, message] : std::exchange(m_logDatas, {})) {
    if (type == LogType::Log) Log(message);
    if (type == LogType::Warning) Warning(message);
    if (type == LogType::Exception) Exception(message);
    if (type == LogType::Error || type == LogType::Assert) Error(message);
  }
}

void RuntimeDebugLogger::Warning(const std::string& message) { Add(message, Color{1, 0.92156863f, 0.015686275f}); }
void RuntimeDebugLogger::Error(const std::string& message) { AddSerious(message, {1, 0, 0}); }
void RuntimeDebugLogger::Exception(const std::string& message) { AddSerious(message, {1, 0, 1}); }

void RuntimeDebugLogger::AddSerious(const std::string& message, const Color& color) {
  // A known message gets no line at all, and doesn't open the window.
  if (Tavi::Analysis::IsKnownMessage(message)) return;
  Add(message, color);
  ShowSelf();
}

void RuntimeDebugLogger::Add(const std::string& message, std::optional<Color> color) {
  if (!m_itemPool) return;
  auto& line = m_itemPool->Copy(m_pivot);
  line.SetActive(true);
  auto& text = *line.GetInTree<Engine::Text>();
  text.SetText(message);
  // Without a colour the line keeps that of the template.
  if (color) text.SetColor(*color);
  recentText = message;
  recentAdded = true;
}

void RuntimeDebugLogger::KeepAtEnd() {
  // While the list is inactive `recentAdded` stays set, so the scrolling is made up for once it is
  // visible.
  if (!recentAdded || !m_scrollRect || !m_scrollRect->Object().IsActive()) return;
  if (m_scrollRect->NormalizedPosition().y != 0) m_scrollRect->SetNormalizedPosition(0, 1);
  recentAdded = false;
}

void RuntimeDebugLogger::ShowSelf() {
  // Several errors in a row must push the screen just once, since OnCloseButton goes back by one
  // step.
  if (!UIManager::Instance().IsShown(GetId())) UIManager::Instance().Push(GetId(), false);
  if (m_panelObject) m_panelObject->SetActive(true);
}

void RuntimeDebugLogger::OnCloseButton() {
  if (m_panelObject) m_panelObject->SetActive(false);
  UIManager::Instance().Back();
}

void RuntimeDebugLogger::OnUserReport() {
  OnCloseButton();
  // Only the latest line goes into the report. Closing the window leaves recentText as it was.
  if (auto* reporter = UIManager::Instance().FindUI<UserReporter>(Tavi::UISystemType::UserReporter))
    reporter->CreateUserReport(recentText, "");
}

}  // namespace Game
