/*
 * Collects the errors and exceptions logged on one thread and prints them as a block. Dispose
 * after AllOK prints at once and stops listening. Dispose without AllOK only moves the state to
 * Exception, and the block is printed when the next exception is logged.
 */
#include "core/device/test_results_output.h"

#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

// Results live on behind the output for as long as it listens.
struct TestResultsOutput::Results {
  void ApplicationOnLogMessageReceived(const LogEvent& event) {
    // After a Dispose without AllOK plain errors no longer count; only an exception does, and it
    // completes the block.
    const bool counts = event.kind == LogKind::Exception || (event.kind == LogKind::Error && state != State::Exception);
    if (!counts || std::this_thread::get_id() != thread) return;
    messages.push_back(event.text);
    if (state == State::Exception) DoDispose();
  }

  void DoDispose() {
    // Listening ends before the printing, because the lines go to the same log.
    listening.Leave();
    if (messages.empty()) return;
    const auto print = [](std::string line) { Report(LogKind::Info, std::move(line)); };
    print("=== TEST RESULTS ===");
    for (std::string& message : std::exchange(messages, {})) print(std::move(message));
    print("=== TEST RESULTS ===");
    if (state == State::Exception) print("=== TEST HAD ERRORS ===");
    state = State::Disabled;
  }

  State state = State::Disabled;
  std::vector<std::string> messages;
  // Messages from other threads are dropped, so the list needs no lock.
  const std::thread::id thread = std::this_thread::get_id();
  Subscription listening;
};

TestResultsOutput::TestResultsOutput(bool enabled) : results(std::make_shared<Results>()) {
  if (!enabled) return;
  results->state = State::Regular;
  results->listening =
      ListenToLog([results = results](const LogEvent& event) { results->ApplicationOnLogMessageReceived(event); });
}

void TestResultsOutput::AllOK() {
  results->state = State::AllOK;
}
TestResultsOutput::State TestResultsOutput::state() const {
  return results->state;
}

void TestResultsOutput::Dispose() {
  if (results->state == State::AllOK)
    results->DoDispose();
  else if (results->state == State::Regular)
    results->state = State::Exception;
}

}  // namespace game
