/*
 * Runs a thread that wakes at an interval, compares the frame counter with what it saw before, and
 * writes the main thread's stack to a file when the counter has stood still too long. Initialize
 * checks the settings and replaces the one global Watchdog, which StartWatching and StopWatching
 * then control. The decision itself is left to HangDetector, which knows no threads or clocks.
 * RetrieveLastReport reads the same file, usually in a later run, and removes it.
 */
#include "core/device/anr_supervisor.h"

#include <pthread.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <memory>
#include <mutex>
#include <thread>

#include "core/device/stack_trace.h"
#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/base/heartbeat.h"
#include "engine/base/log.h"
#include "engine/device/files.h"

namespace game {
namespace {

using Milliseconds = std::chrono::milliseconds;

constexpr std::int32_t SYSTEM_THRESHOLD = 5000;
constexpr std::size_t LONGEST_REPORT = std::size_t{1} << 20;

std::filesystem::path ReportPath() {
  return GameFolders().data / "anr_report.txt";
}

class Watchdog {
 public:
  Watchdog(std::int32_t interval, std::int32_t threshold, std::int32_t guard)
      : interval(interval), threshold(threshold), guard(guard), path(ReportPath()), main_thread(pthread_self()) {}
  ~Watchdog() { Stop(); }

  void Start() {
    // A running thread is joined first, both because assigning to a joinable std::thread
    // terminates the program and because the flag can then be reset without the lock.
    Stop();
    is_stopping = false;
    thread = std::thread([this] { Watch(); });
  }
  void Stop() {
    if (!thread.joinable()) return;
    {
      const std::lock_guard guard(lock);
      // The flag is set under the lock so that the watching thread can't check it, miss the change
      // and then sleep through the notification.
      is_stopping = true;
    }
    wake.notify_all();
    thread.join();
  }

 private:
  void Watch() {
    // Each start gets a new detector. If frames have already begun, its first look counts as a
    // change, and the time runs from there.
    HangDetector detector(threshold, guard);
    std::unique_lock waiting(lock);
    // A timeout yields false and leads to a look; a stop yields true and ends the loop. At least 1
    // ms is waited, since an interval of 0 would spin. The lock is free only during the wait, so
    // Stop waits for a report that is being written.
    while (!wake.wait_for(waiting, Milliseconds(std::max(interval, 1)), [this] { return is_stopping; })) {
      // A steady clock keeps a change of the system's time from looking like a hang.
      const auto now = std::chrono::steady_clock::now().time_since_epoch();
      if (!detector.IsHanging(std::chrono::duration_cast<Milliseconds>(now).count(), frames_begun)) continue;
      WriteFile(path, Format("The main thread has not answered for {0} ms:\n{1}",
                             {threshold + guard, StackTraceOf(main_thread)}));
    }
  }

  const std::int32_t interval, threshold, guard;
  const std::filesystem::path path;
  const pthread_t main_thread;
  std::mutex lock;
  std::condition_variable wake;
  bool is_stopping = false;
  std::thread thread;
};

std::unique_ptr<Watchdog> watchdog;

}  // namespace

void ANRSupervisor::Initialize(std::int32_t mode, std::int32_t checkIntervalMs, std::int32_t detectionThresholdMs,
                               std::int32_t falsePositiveGuardDelayMs) {
  if (mode == Disabled)
    throw Error("Can't pass Disabled as a RunMode. If you don't want ANRSupervisor, simply don't call Initialize");
  if (detectionThresholdMs > SYSTEM_THRESHOLD)
    throw Error(
        Format("Detection threshold must be less than {0} ms ({1} given), "
               "otherwise the OS will always detect an ANR before we do.",
               {SYSTEM_THRESHOLD, detectionThresholdMs}));
  // The sum is made in 64 bits so that large settings can't overflow. Exceeding the limit here
  // only warns: 1000 + 4000 + 500 = 5500 is still accepted.
  const std::int64_t sum = std::int64_t{checkIntervalMs} + detectionThresholdMs + falsePositiveGuardDelayMs;
  if (sum > SYSTEM_THRESHOLD)
    Report(LogKind::Warning,
           Format("[ANR] checkIntervalMs + detectionThresholdMs + falsePositiveGuardDelayMs "
                  "should be less than OS ANR detection threshold of {0} ms to maximize early detection chances. "
                  "{1} + {2} + {3} = {4} ms given",
                  {SYSTEM_THRESHOLD, checkIntervalMs, detectionThresholdMs, falsePositiveGuardDelayMs, sum}));
  if (mode == AutoBackground || mode == AutoForeground)
    Report(LogKind::Warning,
           Format("[ANR] Android SDK level is {0} lower than {1} required for background state detection. "
                  "Resorting to Auto mode.",
                  {0, 14}));  // this system has no such levels
  // The assignment destroys an earlier watchdog, which joins its thread, before the new one can
  // start.
  watchdog = std::make_unique<Watchdog>(checkIntervalMs, detectionThresholdMs, falsePositiveGuardDelayMs);
  if (mode != Manual) StartWatching();
}

void ANRSupervisor::StartWatching() {
  if (!watchdog) throw Error("Initialize must be called first");
  watchdog->Start();
}

void ANRSupervisor::StopWatching() {
  if (watchdog) watchdog->Stop();
}

std::string ANRSupervisor::RetrieveLastReport() {
  const auto path = ReportPath();
  std::error_code error;
  if (!std::filesystem::exists(path, error)) return {};
  const auto report = ReadFile(path, LONGEST_REPORT);
  // The file goes even when it could not be read, so a bad report is not met again at each start.
  // If removing fails, the text is withheld and a warning is logged instead.
  std::filesystem::remove(path, error);
  if (report && !error) return *report;
  Report(LogKind::Warning, "Failed to read intercepted Android ANR report from '" + path.string() + "': '" +
                               (error ? error.message() : "it can't be read") + "'");
  return {};
}

bool HangDetector::IsHanging(std::int64_t now, std::uint32_t frames) {
  // Only a difference matters, not an increase, so the counter may wrap around.
  if (frames != last_frames) {
    last_frames = frames;
    last_change = now;
    is_told = false;
  }
  if (is_told || now - last_change < threshold + guard) return false;
  return is_told = true;
}

}  // namespace game
