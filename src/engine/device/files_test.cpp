/*
 * Tries files and preferences in a real scratch folder, with the trouble made on purpose: a link
 * that leads out, a folder in the way, broken JSON and a write that comes late.
 */
#include "engine/device/files.h"

#include <gtest/gtest.h>

#include <future>

#include "engine/base/task.h"
#include "engine/device/preferences.h"
#include "testing/scratch_folder.h"

namespace engine {
namespace {

TEST(Files, APathNeverLeavesItsFolder) {
  const ScratchFolder folder;
  std::filesystem::create_directories(folder / "content/a");
  std::filesystem::create_symlink("/etc", folder / "content/out");
  const auto content = folder / "content";
  EXPECT_EQ(Below(content, "a/new/file"), content / "a/new/file");
  for (const char* bad : {"", ".", "..", "/etc/passwd", "a/../../x", "out/passwd", "out"})
    EXPECT_EQ(Below(content, bad), std::nullopt) << bad;
}

TEST(Files, AFailedWriteLeavesTheOldFile) {
  const ScratchFolder folder;
  const auto file = folder / "deep/state";
  EXPECT_FALSE(WriteFile(file, "one"));
  // A folder can't be opened for writing, so the second write ends before its rename and the old
  // bytes stay.
  std::filesystem::create_directory(file.string() + ".part");  // stands in the way of the next write
  EXPECT_TRUE(WriteFile(file, "two"));
  EXPECT_EQ(ReadFile(file), "one");
  EXPECT_EQ(ReadFile(file, 2), std::nullopt) << "larger than the reader wants";
}

TEST(Preferences, SurviveARestartAndADamagedFile) {
  const ScratchFolder folder;
  const auto file = folder / "prefs.json";
  Preferences preferences;
  preferences.Open(file);
  preferences.SetInt("lives", 5);
  // The byte 0xff is no UTF-8. Flush must still succeed and keep the other values.
  preferences.SetString("name", "Ана\xff");
  EXPECT_TRUE(preferences.Flush());
  Preferences next;
  next.Open(file);
  EXPECT_EQ(next.GetInt("lives"), 5);
  EXPECT_EQ(next.GetInt("name", 7), 7) << "a text is no number";
  ASSERT_FALSE(WriteFile(file, "{\"lives\": 5"));
  next.Open(file);
  EXPECT_FALSE(next.Has("lives"));
  next.SetInt("lives", 1);
  EXPECT_TRUE(next.Flush());
}

// The waiting jobs hold up the workers, so the write of 5 starts only after Flush has put 4 on the
// disk. Its count of changes is the lower one by then, and it must leave the file alone.
TEST(Preferences, AreNotReplacedByOlderOnesThatAWorkerWritesLate) {
  const ScratchFolder folder;
  Preferences preferences;
  preferences.Open(folder / "prefs.json");
  std::promise<void> later;
  const std::shared_future<void> until = later.get_future();
  for (int worker = 0; worker < 2; ++worker) RunOnWorker([until] { until.wait(); });
  preferences.SetInt("lives", 5);
  preferences.FlushOnWorker();
  preferences.SetInt("lives", 4);
  EXPECT_TRUE(preferences.Flush());
  later.set_value();
  FinishWorkers();
  preferences.Open(folder / "prefs.json");
  EXPECT_EQ(preferences.GetInt("lives"), 4);
}

}  // namespace
}  // namespace engine
