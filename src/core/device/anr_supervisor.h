// ANRSupervisor watches the main thread from a thread of its own. When frames stop coming it writes what the main
// thread is doing to a file, for the next run to report. It never ends the program: here that is the player's choice.
#pragma once

#include <cstdint>
#include <string>

namespace game {

class ANRSupervisor {
 public:
  // RunMode says in which states of the program a system's own watchdog may end it.
  enum RunMode : std::int32_t { Disabled, Auto, AutoBackground, AutoForeground, Manual };

  // Initialize watches from now on, unless the mode is Manual. It throws for Disabled, and for a threshold above the 5
  // seconds after which systems themselves take a program for dead.
  static void Initialize(std::int32_t mode, std::int32_t checkIntervalMs, std::int32_t detectionThresholdMs,
                         std::int32_t falsePositiveGuardDelayMs);
  static void StartWatching();  // throws before Initialize
  static void StopWatching();

  static std::string RetrieveLastReport();  // once; empty when there is none
};

// HangDetector decides from the frames seen so far whether the main thread hangs. Time is in milliseconds, on any
// clock.
class HangDetector {
 public:
  HangDetector(std::int64_t threshold, std::int64_t guard) : threshold(threshold), guard(guard) {}

  // IsHanging is true once for each hang, when no frame has come for the threshold and then for the guard's delay.
  // Before the first frame nothing is a hang: the program still starts.
  bool IsHanging(std::int64_t now, std::uint32_t frames);

 private:
  const std::int64_t threshold, guard;
  std::int64_t last_change = 0;
  std::uint32_t last_frames = 0;
  bool is_told = true;
};

}  // namespace game
