// Log events: what went wrong or is worth knowing, with where it happened. They may come from any thread.
#pragma once

#include <exception>
#include <functional>
#include <string>

#include "engine/base/event.h"

namespace engine {

enum class LogKind { Info, Warning, Error, Exception };

struct LogEvent {
  std::string text;
  std::string stack;  // where: the hook, component or file that was at work
  LogKind kind = LogKind::Info;
};

// Listeners are called on the reporting thread. Without any, events are written to the standard error stream.
using LogListener = std::function<void(const LogEvent&)>;
[[nodiscard]] Subscription ListenToLog(LogListener listener);

void Report(LogKind kind, std::string text, std::string stack = {});
void ReportException(const std::exception_ptr& exception, std::string where);
// ReportOnce reports each text once: content that is broken is asked for again and again.
void ReportOnce(LogKind kind, std::string text, std::string stack = {});

}  // namespace engine
