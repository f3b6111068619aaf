// Log writes what happens: lines with the time and the frame go to the engine's log, a bounded history and listeners;
// errors that the maker must see also go to the client-error gateway.
//
// Info, Error and the remote forms are for the main thread; the safe forms for any.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class Log {
 public:
  // RemoteLogPreprocessor turns a remote error line and a stack trace into the text that is sent.
  using RemoteLogPreprocessor = std::function<std::string(const std::string& message, const std::string& stacktrace)>;
  // Post posts a form to an address and ends when the post has. The game root gives the way out.
  using Post = std::function<Task<void>(std::string url, std::string form_body)>;

  static void Info(std::string_view message);
  static void Error(std::string_view message);
  static void InfoSafe(std::string_view message);
  static void ErrorSafe(std::string_view message);

  static Task<void> ErrorRemote(std::string message);
  static void ErrorRemoteWithStack(std::string_view message);
  static std::string ErrorRemotePrepare(std::string_view message, const std::string& stacktrace);
  static Task<void> SendErrorToServer(std::string message);

  static std::string MakeMsg(std::string_view message);
  static std::string MakeMsgAndAddToHistory(std::string_view message);
  static const std::string& History() { return history; }

  inline static std::int32_t frame_count = 0;
  inline static std::int32_t tick_count = 0;
  inline static std::string CLIENT_VERSION = "1";
  inline static std::string CLIENT_ERR_URL;
  inline static RemoteLogPreprocessor PreprocessRemoteLog;
  inline static Post post;
  inline static std::function<void(const std::string&)> on_info;
  inline static std::function<void(const std::string&)> on_error;

 private:
  static constexpr std::size_t LONGEST_HISTORY = std::size_t{1} << 20;
  inline static std::string history;  // the latest lines, whole ones
};

}  // namespace game
