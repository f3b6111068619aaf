/*
 * Tests the hang decision with made-up times, then the whole supervisor with a real hang of the
 * test's own thread, and last the stack trace of another thread. The supervisor's test moves the
 * data folder to a temporary place, and everything that touches the report file has to happen
 * between that move and its return.
 */
#include "core/device/anr_supervisor.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "core/device/stack_trace.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/base/heartbeat.h"
#include "engine/device/files.h"

namespace game {
namespace {

TEST(HangDetector, TellsOnceOfEachHang) {
  HangDetector detector(400, 100);
  std::string told;
  // The frame at 1000 starts the count: 1499 is 499 ms later and too early, 1500 reaches 400 +
  // 100, and 1600 is the same hang, already told. The frame at 1700 arms the detector again, and
  // 2300 is 600 ms after it.
  const std::pair<int, unsigned> seen[] = {{0, 0},    {900, 0},  {1000, 1},  {1400, 1}, {1499, 1},
                                           {1500, 1}, {1600, 1}, {1700, 40}, {2300, 40}};
  for (const auto& [now, frames] : seen) told += detector.IsHanging(now, frames) ? '!' : '.';
  EXPECT_EQ(told, ".....!..!") << "the start before the first frame is no hang";
}

TEST(ANRSupervisor, WritesWhereTheMainThreadHangsForTheNextRunToReport) {
  EXPECT_THROW(ANRSupervisor::Initialize(ANRSupervisor::Disabled, 100, 9000, 0), Error);
  EXPECT_THROW(ANRSupervisor::Initialize(ANRSupervisor::Manual, 100, 5001, 0), Error);
  const auto old = GameFolders().data;
  GameFolders().data = std::filesystem::temp_directory_path() / ("house-anr-" + std::to_string(getpid()));
  std::filesystem::create_directories(GameFolders().data);
  EXPECT_EQ(ANRSupervisor::RetrieveLastReport(), "");
  WriteFile(GameFolders().data / "anr_report.txt", "stuck");
  EXPECT_EQ(ANRSupervisor::RetrieveLastReport(), "stuck");
  EXPECT_EQ(ANRSupervisor::RetrieveLastReport(), "");

  // With a counter of 0 the detector would go on waiting for the first frame, and the loop below
  // would never end.
  ++frames_begun;
  ANRSupervisor::Initialize(ANRSupervisor::Auto, 1, 20, 0);
  std::string report;
  while (report.empty()) report = ANRSupervisor::RetrieveLastReport();  // this thread hangs
  EXPECT_TRUE(report.starts_with("The main thread has not answered for 20 ms:\n")) << report;
  // The heading takes 44 characters, so more than 60 means that some of the stack follows it.
  EXPECT_GT(report.size(), 60u) << "it says where";
  // The watching thread must be joined before its folder is removed, as it could still be writing
  // there.
  ANRSupervisor::StopWatching();
  std::filesystem::remove_all(GameFolders().data);
  GameFolders().data = old;
}

TEST(StackTrace, SeesWhatAnotherThreadDoes) {
  std::atomic<bool> done = false;
  const pthread_t main_thread = pthread_self();
  std::string stack;
  std::thread other([&] {
    stack = StackTraceOf(main_thread);
    done = true;
  });
  // This thread keeps running its own code until the signal has interrupted it; `stack` is read
  // only after the join.
  while (!done) {
  }
  other.join();
  EXPECT_NE(stack, "");
}

}  // namespace
}  // namespace game
