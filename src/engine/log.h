#pragma once
#include <exception>
#include <functional>
#include <string>

namespace Engine {

enum class LogType { Error, Assert, Warning, Log, Exception };

// The engine's log: callable from any thread, with one replaceable handler.
class Log {
 public:
  using Handler = std::function<void(LogType, const std::string&)>;

  static void Info(const std::string& text) { Write(LogType::Log, text); }
  static void Warning(const std::string& text) { Write(LogType::Warning, text); }
  static void Error(const std::string& text) { Write(LogType::Error, text); }
  static void Exception(const std::exception& error) { Write(LogType::Exception, error.what()); }
  static void Write(LogType type, const std::string& text);

  // Returns the previous handler. Without one, the log goes to standard error.
  static Handler SetHandler(Handler handler);
  static void SetEnabled(bool enabled);
};

// The message of a caught exception.
std::string TextOf(const std::exception_ptr& error);

}  // namespace Engine
