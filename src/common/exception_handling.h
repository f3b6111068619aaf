// ExceptionHandling decides what happens when an error reaches nobody: the first one of a run is fatal. The game stands
// still, what led to it is kept for the support, the maker is told, and the player sees a dialog. Implemented in app/.
#pragma once

#include <cstdint>
#include <exception>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/log.h"
#include "engine/base/task.h"

namespace game {

class ExceptionHandling {
 public:
  struct JsonError {
    enum class Level { ERROR_LOG, FATAL_CRASH, SUPPRESSED_CRASH };

    std::string ToJson() const;

    std::string level, version, message;
    std::string stack;  // its beginning
    std::uint32_t game_id = 0;
    std::string ad_id, device;
    std::int32_t platform = 0;
    std::int32_t game_mode = 0;
  };

  static void Configure();
  static void UpdateCrashReportingMetadata();
  static bool IsOnMainThread();

  static void HandleEngineLog(const LogEvent& event);  // on any thread
  static bool ShouldIgnoreExceptionLog(const std::string& text);
  static void HandleAsyncMethodCallException(const std::exception_ptr& exception);

  static std::string ConvertLogToJson(const std::string& message, const std::string& stack);
  static JsonError ConvertToJsonError(const std::string& message, const std::string& stack);
  static std::int32_t CurrentGameMode();

  inline static bool auto_send_engine_user_report = false;  // while a level is open
  inline static bool show_fatal_ui = true;
  inline static bool sending_fatal_error = false;
  inline static Event<const std::string&, const std::string&> OnFatalException;

 private:
  static void HandleFatal(const LogEvent& event);
  static void CrashlyticsLog(const LogEvent& event);
  static void LifetimeInfoTrackLog(LogKind kind);
  static void SaveLastM3Replay();
  static void PrintException(const LogEvent& event);
  static Task<void> SendFatalErrorAsync(std::string message, std::string stack);
  static void SuspendGame();
};

}  // namespace game
