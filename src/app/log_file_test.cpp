#include "app/log_file.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "engine/device/files.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

// No file may grow any more, as on a full disk.
struct FullDisk {
  FullDisk() {
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, on_signal);
  }
  void (*on_signal)(int) = std::signal(SIGXFSZ, SIG_IGN);
  rlimit before{};
};

TEST(LogFile, GoesOnOnceTheDiskHasRoomAgain) {
  const engine::ScratchFolder folder;
  LogFile log(folder.path);
  log.Write({"before"});
  {
    const FullDisk disk;
    log.Write({"lost"});
  }
  log.Write({"after"});
  const std::string text = engine::ReadFile(folder / "log.txt").value_or("");
  EXPECT_TRUE(text.starts_with("before\n") && text.ends_with("after\n")) << text;
}

TEST(LogFile, BeginsOnceItsFolderCanBeMade) {
  const engine::ScratchFolder folder;
  LogFile log(folder / "player");
  log.Write({"lost"});
  std::filesystem::create_directory(folder / "player");
  log.Write({"kept"});
  EXPECT_EQ(engine::ReadFile(folder / "player/log.txt"), "kept\n");
}

}  // namespace
}  // namespace game
