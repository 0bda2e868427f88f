/*
 * Filters messages by CurrentLogLevel, fills their gaps and passes them to Hand with the event of
 * their kind. The level is checked before the text is put together, so messages that are filtered
 * out cost no formatting, though their arguments are still evaluated by the caller.
 */
#pragma once
#include "engine/base/event.h"
#include "engine/base/log.h"

namespace Ostrevo::Core::Debug {
// The order matters, as levels are compared by it. With CurrentLogLevel at ALWAYS or DISABLED,
// warnings and errors are silent too.
enum class LogLevel { VERBOSE, DEBUG, INFO, WARNING, ERROR, ALWAYS, DISABLED };

// Hands messages from a level up to whoever listens, or else to the game's log in development builds.
class Logger {
 public:
  static inline LogLevel CurrentLogLevel = LogLevel::INFO;
  static Event<const std::string&>& OnLogInfo();
  static Event<const std::string&>& OnLogWarning();
  static Event<const std::string&>& OnLogError();

  // The given level only decides whether the message passes. It goes out as information even when
  // that level is ERROR.
  template <class... Args>
  static void LogInfo(LogLevel logLevel, std::string_view info, const Args&... args) {
    if (logLevel >= CurrentLogLevel) Hand(OnLogInfo(), ::LogLevel::Info, Log::Fill(info, {Log::ToText(args)...}));
  }
  template <class... Args>
  static void LogWarning(std::string_view warning, const Args&... args) {
    if (CurrentLogLevel <= LogLevel::WARNING)
      Hand(OnLogWarning(), ::LogLevel::Warning, Log::Fill(warning, {Log::ToText(args)...}));
  }
  template <class... Args>
  static void LogError(std::string_view error, const Args&... args) {
    if (CurrentLogLevel <= LogLevel::ERROR)
      Hand(OnLogError(), ::LogLevel::Error, Log::Fill(error, {Log::ToText(args)...}));
  }

 private:
  static void Hand(Event<const std::string&>& listeners, ::LogLevel level, const std::string& text);
};
}  // namespace Ostrevo::Core::Debug
