/*
 * Passes log events to the subscribed listeners, or to the standard error stream if there are
 * none. One record under one mutex holds the listeners and what ReportOnce has seen;
 * ReportException and ReportOnce both end in Report. Listeners run after the lock is released, so
 * they may themselves report, subscribe or leave.
 */
#include "engine/base/log.h"

#include <cstdio>
#include <map>
#include <mutex>
#include <set>
#include <utility>
#include <vector>

namespace engine {
namespace {

struct Listeners {
  std::mutex mutex;
  std::map<int, std::shared_ptr<LogListener>> by_id;
  std::set<std::string> reported;
  int last_id = 0;
};
Listeners& TheListeners() {
  static auto* listeners = new Listeners;  // threads may report until the very end
  return *listeners;
}

}  // namespace

Subscription ListenToLog(LogListener listener) {
  auto& all = TheListeners();
  std::lock_guard lock(all.mutex);
  const int id = ++all.last_id;
  all.by_id[id] = std::make_shared<LogListener>(std::move(listener));
  return Subscription([id] {
    std::lock_guard lock(TheListeners().mutex);
    TheListeners().by_id.erase(id);
  });
}

void Report(LogKind kind, std::string text, std::string stack) {
  // The copied pointers keep a listener alive if it leaves meanwhile, so it may still receive this
  // event.
  std::vector<std::shared_ptr<LogListener>> listeners;
  {
    auto& all = TheListeners();
    std::lock_guard lock(all.mutex);
    for (auto& [id, listener] : all.by_id) listeners.push_back(listener);
  }
  const LogEvent event{std::move(text), std::move(stack), kind};
  if (listeners.empty()) {
    // Indexed by LogKind, so the order must follow the enum.
    const char* name[] = {"", "warning: ", "error: ", "exception: "};
    std::fprintf(stderr, "%s%s%s%s\n", name[static_cast<int>(kind)], event.text.c_str(),
                 event.stack.empty() ? "" : " in ", event.stack.c_str());
  }
  for (auto& listener : listeners) (*listener)(event);
}

void ReportException(const std::exception_ptr& exception, std::string where) {
  std::string text = "Unknown exception";
  try {
    // Rethrowing gives access to the text; exception must not be null.
    std::rethrow_exception(exception);
  } catch (const std::exception& e) {
    text = e.what();
  } catch (...) {
  }
  Report(LogKind::Exception, std::move(text), std::move(where));
}

void ReportOnce(LogKind kind, std::string text, std::string stack) {
  {
    auto& all = TheListeners();
    std::lock_guard lock(all.mutex);
    // The key is place and text, so the same text from another place is reported too; the kind
    // doesn't count.
    if (!all.reported.insert(stack + '\n' + text).second) return;
  }
  Report(kind, std::move(text), std::move(stack));
}

}  // namespace engine
