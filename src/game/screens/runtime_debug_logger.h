/*
 * Declares the log window, which receives messages through the IRuntimeDebugLogger interface. A
 * message waits in m_logDatas until Drain takes it, and `recentAdded` then tells KeepAtEnd that
 * the list has grown.
 */
#pragma once
#include <deque>
#include <string>
#include <utility>

#include "core/category_log_handler.h"
#include "engine/canvas/button.h"
#include "ui/ui.h"

namespace Tavi {
class ScrollRectCustom;
}

namespace Game {

// Shows log messages on the screen, for testers. An error opens it.
class RuntimeDebugLogger : public Tavi::UISystem, public Tavi::Analysis::IRuntimeDebugLogger {
 public:
  FIELDS(UISystem, m_pivot, m_itemPool, m_scrollRect, m_panelObject, m_closeButton, m_reportButton)

  // The message appears within a second.
  void EnqueueLog(Engine::LogType type, const std::string& message) override;
  // Adds the line at once, without the queue, as do the three methods below.
  void Log(const std::string& message) { Add(message, {}); }
  void Warning(const std::string& message);
  void Error(const std::string& message);
  void Exception(const std::string& message);

  void ShowSelf();
  void OnCloseButton();
  void OnUserReport();

  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void Drain();
  void Add(const std::string& message, std::optional<Engine::Color> color);
  void AddSerious(const std::string& message, const Engine::Color& color);
  void KeepAtEnd();

  // Add copies m_itemPool under m_pivot for each line; without m_itemPool it drops the message.
  Engine::Ref<Engine::SceneObject> m_pivot, m_itemPool, m_panelObject;
  Engine::Ref<Tavi::ScrollRectCustom> m_scrollRect;
  Engine::Ref<Engine::Button> m_closeButton, m_reportButton;
  bool recentAdded = false;
  // Empty until the first line is added.
  std::string recentText;
  std::deque<std::pair<Engine::LogType, std::string>> m_logDatas;
};

}  // namespace Game
