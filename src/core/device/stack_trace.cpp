#include "core/device/stack_trace.h"

#include <cxxabi.h>
#include <execinfo.h>
#include <semaphore.h>

#include <csignal>
#include <cstdlib>
#include <ctime>
#include <memory>
#include <mutex>

namespace game {
namespace {

constexpr int MOST_FRAMES = 32;

std::string Describe(void* const* frames, int first, int count) {
  const std::unique_ptr<char*, decltype(&std::free)> lines(backtrace_symbols(frames, count), std::free);
  std::string text;
  for (int i = first; lines && i < count; ++i) {
    // A line reads "program(mangled+0x12) [0x...]".
    const std::string line = lines.get()[i];
    const auto open = line.find('('), plus = line.find('+', open);
    const std::string name = open == line.npos || plus == line.npos ? "" : line.substr(open + 1, plus - open - 1);
    int status = 1;
    const std::unique_ptr<char, decltype(&std::free)> plain(
        name.empty() ? nullptr : abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status), std::free);
    text += (status == 0 ? std::string(plain.get()) : line) + "\n";
  }
  return text;
}

// TakeFrames, the signal's handler, fills these. It must not allocate, so whoever asked makes the text.
void* interrupted_frames[MOST_FRAMES];
int interrupted_count = 0;
sem_t interrupted;

void TakeFrames(int) {
  interrupted_count = backtrace(interrupted_frames, MOST_FRAMES);
  sem_post(&interrupted);
}

}  // namespace

std::string StackTrace() {
  void* frames[MOST_FRAMES];
  return Describe(frames, 1, backtrace(frames, MOST_FRAMES));
}

std::string StackTraceOf(pthread_t thread) {
  static std::mutex one_at_a_time;
  const std::lock_guard guard(one_at_a_time);
  static const bool is_ready = [] {
    void* frame;
    backtrace(&frame, 1);  // loads what it needs, which the handler must not
    struct sigaction action {};
    action.sa_handler = TakeFrames;
    action.sa_flags = SA_RESTART;
    return sem_init(&interrupted, 0, 0) == 0 && sigaction(SIGUSR2, &action, nullptr) == 0;
  }();
  while (is_ready && sem_trywait(&interrupted) == 0) {
  }  // an answer that came too late for who asked before
  if (!is_ready || pthread_kill(thread, SIGUSR2) != 0) return {};
  timespec deadline{};
  clock_gettime(CLOCK_REALTIME, &deadline);
  deadline.tv_sec += 1;
  if (sem_timedwait(&interrupted, &deadline) != 0) return {};
  return Describe(interrupted_frames, 2, interrupted_count);  // without the handler and its caller
}

}  // namespace game
