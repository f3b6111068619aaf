/*
 * Each message first becomes a line with time, frame and tick. The plain forms add it to the
 * history, then report it to the engine's log, then call the listener, so a listener already finds
 * the line in History(). The remote forms share the history but call no listener, and pass the
 * reported text on to the server.
 */
#include "core/log.h"

#include <cstdio>

#include "core/device/stack_trace.h"
#include "core/time/date_time.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/url_encoding.h"

namespace game {
namespace {

std::string ReportForm(const std::string& message) {
  return UrlEncodeForm({{"ver", Log::CLIENT_VERSION}, {"stack", message}});
}

}  // namespace

std::string Log::MakeMsg(std::string_view message) {
  const DateTime now = DateTime::Now();
  char head[64];
  const int length = std::snprintf(head, sizeof head, "%d:%02d:%02d.%03d %d(%d) ", now.Hour(), now.Minute(),
                                   now.Second(), now.Millisecond(), frame_count, tick_count);
  std::string line(head, std::size_t(length));
  // Room for the message and the line end, so that the appends need no further allocation.
  line.reserve(line.size() + message.size() + 1);
  return line.append(message).append(1, '\n');
}

std::string Log::MakeMsgAndAddToHistory(std::string_view message) {
  std::string line = MakeMsg(message);
  history += line;
  if (history.size() > LONGEST_HISTORY) {
    // Half of the history goes at once, up to the end of a line, so that this happens rarely.
    const auto end = history.find('\n', history.size() - LONGEST_HISTORY / 2);
    // Past 1,048,576 bytes, less than 524,288 remain. A newest line longer than that goes too,
    // which leaves the history empty.
    history.erase(0, end == history.npos ? history.size() : end + 1);
  }
  return line;
}

void Log::Info(std::string_view message) {
  const std::string line = MakeMsgAndAddToHistory(message);
  Report(LogKind::Info, line);
  if (on_info) on_info(line);
}

void Log::Error(std::string_view message) {
  const std::string line = MakeMsgAndAddToHistory(message);
  Report(LogKind::Error, line);
  if (on_error) on_error(line);
}

void Log::InfoSafe(std::string_view message) {
  Report(LogKind::Info, MakeMsg(message));
}
void Log::ErrorSafe(std::string_view message) {
  Report(LogKind::Error, MakeMsg(message));
}

std::string Log::ErrorRemotePrepare(std::string_view message, const std::string& stacktrace) {
  std::string line = MakeMsgAndAddToHistory(message);
  // The history keeps the line as it was; the engine's log and the caller get the rewritten one.
  if (PreprocessRemoteLog) line = PreprocessRemoteLog(line, stacktrace);
  Report(LogKind::Error, line);
  return line;
}

// Without a post function or an address the task ends and nothing is sent.
Task<void> Log::SendErrorToServer(std::string message) {
  if (post && !CLIENT_ERR_URL.empty()) co_await post(CLIENT_ERR_URL, ReportForm(message));
}

// Not a coroutine itself, so the line is logged at the call, whatever becomes of the task.
Task<void> Log::ErrorRemote(std::string message) {
  return SendErrorToServer(ErrorRemotePrepare(message, ""));
}

void Log::ErrorRemoteWithStack(std::string_view message) {
  SendErrorToServer(ErrorRemotePrepare(message, StackTrace())).Forget();
}

}  // namespace game
