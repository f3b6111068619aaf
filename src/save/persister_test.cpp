#include "save/persister.h"

#include <gtest/gtest.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <span>

#include "engine/device/files.h"
#include "records/meta_data.h"
#include "records/save/state.h"
#include "testing/harness.h"
#include "testing/save_files.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr const char* SECRET = "a key text";
constexpr int ROWS = 500;

// Every row tells which state it belongs to, so that a mixture shows.
DataSave State(std::int32_t number) {
  DataSave save;
  for (DataGame* half : {&save.local, &save.remote}) {
    half->ext_id = std::to_string(number);
    half->items.resize(ROWS);
    for (int i = 0; i < ROWS; ++i) {
      half->items[std::size_t(i)].id = std::uint32_t(i);
      half->items[std::size_t(i)].amount = number;
    }
  }
  return save;
}

// NumberOf tells a state's number; -1 for a state that is not whole.
std::int32_t NumberOf(const DataSave& save) {
  const std::int32_t number = save.local.items.empty() ? -1 : save.local.items[0].amount;
  return save.local == State(number).local && save.remote == State(number).remote ? number : -1;
}

struct PersisterTest : testing::Test {
  TemporaryFolder folder;
  fs::path file = folder.path / "saves" / "game.dat";

  PersistError Save(std::int32_t number, const std::string& secret = SECRET) {
    return Persister::SaveToFile(State(number), file, secret);
  }
  std::int32_t LoadedNumber() {
    DataSave save;
    return Persister::LoadNewest(save, file, SECRET).IsOk() ? NumberOf(save) : -1;
  }
  std::vector<std::string> Files() const {
    std::vector<std::string> names;
    if (fs::exists(file.parent_path()))
      for (const auto& entry : fs::directory_iterator(file.parent_path())) names.push_back(entry.path().filename());
    return names;
  }
};

TEST_F(PersisterTest, LeavesNothingButTheSave) {
  DataSave save;
  EXPECT_EQ(Persister::LoadFromFile(save, file, SECRET).ToString(), "NO_FILE()");
  const PersistError written = Save(1);
  EXPECT_EQ(written.ToString(), "OK, " + std::to_string(written.bytes) + " bytes");
  EXPECT_EQ(fs::file_size(file), std::uintmax_t(written.bytes + 15) / 16 * 16);
  Save(2);
  EXPECT_EQ(Files(), std::vector<std::string>{"game.dat"});
  const PersistError read = Persister::LoadFromFile(save, file, SECRET);
  EXPECT_EQ(read.bytes, written.bytes);
  EXPECT_EQ(NumberOf(save), 2);
}

TEST_F(PersisterTest, WithoutAKeyNothingIsTouched) {
  EXPECT_EQ(Save(1, "").ToString(), "NO_SECRET(Sekret is empty)");
  EXPECT_TRUE(Files().empty());
  Save(1);
  DataSave save;
  EXPECT_EQ(Persister::LoadFromFile(save, file, "").ToString(), "NO_SECRET(Sekret is empty)");
}

TEST_F(PersisterTest, TellsWhyAFileCantBeRead) {
  Save(1);
  DataSave save;
  const PersistError other_key = Persister::LoadFromFile(save, file, "another key");
  EXPECT_EQ(other_key.code, PersistCode::DATA_ERR) << other_key.ToString();
  EXPECT_TRUE(other_key.descr.starts_with("MsgPackDataReader read error: ")) << other_key.ToString();
  fs::resize_file(file, 7);
  EXPECT_FALSE(Persister::LoadFromFile(save, file, SECRET).IsOk());
  fs::remove(file);
  fs::create_directory(file);
  EXPECT_EQ(Persister::LoadFromFile(save, file, SECRET).code, PersistCode::IO_ERR);
  EXPECT_EQ(Save(1).code, PersistCode::IO_ERR);
  EXPECT_FALSE(fs::is_empty(file.parent_path()));
}

TEST_F(PersisterTest, FindsTheNewestWholeStateWhateverIsDamaged) {
  struct Case {
    const char* what;
    std::function<void(const fs::path& save, const fs::path& leftover)> damage;
    std::int32_t found;
  };
  const auto flip = [](const fs::path& path, double place) {
    std::string bytes = *ReadFile(path);
    bytes[std::size_t(double(bytes.size()) * place)] ^= 4;
    WriteFile(path, bytes);
  };
  const Case cases[] = {
      {"a write was interrupted before its end", [](auto&, auto& leftover) { fs::resize_file(leftover, 4000); }, 1},
      {"a write was interrupted at its very end",
       [](auto&, auto& leftover) { fs::resize_file(leftover, fs::file_size(leftover) - 16); }, 1},
      {"the temporary file was whole", [](auto&, auto&) {}, 2},
      {"the temporary file is damaged", [&](auto&, auto& leftover) { flip(leftover, 0.3); }, 1},
      {"the save is damaged at its start", [&](auto& save, auto&) { flip(save, 0); }, 2},
      {"the save is gone", [](auto& save, auto&) { fs::remove(save); }, 2},
      {"the save is empty", [](auto& save, auto&) { fs::resize_file(save, 0); }, 2},
      {"the save was moved away and the new one is half there",
       [](auto& save, auto& leftover) {
         fs::rename(save, leftover.string() + ".bak");
         fs::resize_file(leftover, 4000);
       },
       1},
      {"the save was moved away, but a new one is there",
       [](auto& save, auto& leftover) {
         fs::rename(save, leftover.string() + ".bak");
         fs::rename(leftover, save);
       },
       2},
  };
  for (const Case& each : cases) {
    fs::remove_all(file.parent_path());
    const fs::path leftover = file.string() + ".~0.5";
    Save(2);
    const std::string newer = *ReadFile(file);
    Save(1);
    WriteFile(leftover, newer);
    each.damage(file, leftover);
    EXPECT_EQ(LoadedNumber(), each.found) << each.what;
    EXPECT_TRUE(Save(3).IsOk());
    EXPECT_EQ(LoadedNumber(), 3) << each.what;
    EXPECT_EQ(Files(), std::vector<std::string>{"game.dat"}) << each.what;
  }
}

TEST_F(PersisterTest, OneStateIsEnoughToGoOn) {
  const DataSave whole{State(2).local, State(1).remote};
  Persister::SaveToFile(whole, file, SECRET);
  const std::string written = *ReadFile(file);
  for (const auto& [place, found, has_remote] : {std::tuple{0.8, 2, false}, {0.2, 1, true}}) {
    std::string bytes = written;
    bytes[std::size_t(double(bytes.size()) * place)] ^= 4;
    WriteFile(file, bytes);
    DataSave save;
    EXPECT_TRUE(Persister::LoadNewest(save, file, SECRET).IsOk());
    EXPECT_EQ(save.local, State(found).local);
    EXPECT_EQ(save.remote, has_remote ? State(found).remote : DataGame());
  }

  for (const std::string& other : {written + "x", written.substr(0, written.size() - 1)}) {
    WriteFile(file, other);
    DataSave save;
    EXPECT_TRUE(Persister::LoadNewest(save, file, SECRET).IsOk());
    EXPECT_EQ(save.local, State(2).local) << other.size();
  }

  std::string bytes = written;  // where the states meet, both are hit
  for (std::size_t at = bytes.size() / 2 - 100; at < bytes.size() / 2 + 100; ++at) bytes[at] ^= 4;
  WriteFile(file, bytes);
  DataSave save;
  const PersistError read = Persister::LoadNewest(save, file, SECRET);
  EXPECT_TRUE(read.IsOk() && read.bytes == 0 && read.lacks_tables) << read.ToString();
  EXPECT_EQ(save.local.ext_id, "2");
  EXPECT_FALSE(save.local.items.empty());

  Persister::SaveToFile({State(2).local, {}}, file, SECRET);  // nobody knows what the servers have
  bytes = *ReadFile(file);
  bytes[bytes.size() / 2] ^= 4;
  WriteFile(file, bytes);
  EXPECT_TRUE(Persister::LoadNewest(save, file, SECRET).lacks_tables);
  EXPECT_EQ(save.local.ext_id, "2") << "an empty state is no game";
}

TEST(CutSave, HasOnlyWholeRows) {
  const DataSave whole = State(1);
  std::string plain;
  ASSERT_EQ(MetaData::Save(whole, plain), MetaIoError::NONE);
  for (std::size_t size = 16; size < plain.size() / 2; size += 16) {
    DataSave cut;
    ReadPlainSave(cut, std::string_view(plain).substr(0, size));
    const auto& rows = cut.local.items;
    ASSERT_TRUE(std::ranges::equal(rows, std::span(whole.local.items).first(rows.size()))) << size;
  }
}

TEST_F(PersisterTest, AnOlderStateNeverReplacesANewerOne) {
  Harness game;
  auto older = Persister::SaveToFileAsync(State(1), file, SECRET);
  Save(2);
  EXPECT_TRUE(game.StepUntil([&] { return older.IsDone(); }));
  EXPECT_TRUE(older.Take().IsOk());
  EXPECT_EQ(LoadedNumber(), 2);
}

// The disk changes only in calls to the system. A process that saves is killed at the first of them, the next time at
// the second, until it gets through. It stops twice for each: before the call and after it.
TEST_F(PersisterTest, SurvivesBeingKilledAtAnyMoment) {
  constexpr int MAY_NOT_BE_TRACED = 77;
  ASSERT_TRUE(Save(1).IsOk());
  const std::string before = *ReadFile(file);
  int status = 0, found = 0, with_leftovers = 0;
  for (int stops = 1; !WIFEXITED(status) || stops == 1; stops += 2) {
    const pid_t child = fork();
    if (child == 0) {
      if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) _exit(MAY_NOT_BE_TRACED);
      raise(SIGSTOP);
      _exit(Save(2).IsOk() ? 0 : 1);
    }
    waitpid(child, &status, 0);
    for (int i = 0; i < stops && WIFSTOPPED(status); ++i) {
      ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
      waitpid(child, &status, 0);
    }
    if (WIFEXITED(status) && WEXITSTATUS(status) == MAY_NOT_BE_TRACED) GTEST_SKIP() << "this system lets nobody trace";
    if (WIFSTOPPED(status)) {
      kill(child, SIGKILL);
      waitpid(child, nullptr, 0);
    }
    with_leftovers += Files().size() > 1;
    found = LoadedNumber();
    ASSERT_GE(found, 1) << "killed at stop " << stops;
    fs::remove_all(file.parent_path());
    WriteFile(file, before);
  }
  EXPECT_EQ(status, 0);
  EXPECT_EQ(found, 2);
  EXPECT_GT(with_leftovers, 0);
}

// The full disk is mounted for this test alone, which takes a process that has its own view of the file system.
TEST_F(PersisterTest, AFullDiskKeepsTheOldSave) {
  const pid_t child = fork();
  if (child == 0) {
    const fs::path disk = folder.path;
    if (unshare(CLONE_NEWNS | (getuid() == 0 ? 0 : CLONE_NEWUSER)) != 0 ||
        mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0 ||
        mount("tmpfs", disk.c_str(), "tmpfs", 0, "size=64k") != 0)
      _exit(77);
    if (!Save(1).IsOk()) _exit(1);
    const std::string too_much(64 << 10, 'x');
    WriteFile(disk / "download", too_much);  // leaves nothing behind that would take the save's place
    if (!Save(2).IsOk()) _exit(2);
    std::ofstream(disk / "ballast") << too_much;
    const PersistError failed = Save(3);
    if (failed.code != PersistCode::IO_ERR_DISK_FULL) _exit(3);
    if (LoadedNumber() != 2 || Files().size() != 1) _exit(4);
    fs::rename(disk / "ballast", file.string() + ".~0.5");  // a kill may leave half a write, which fills the disk
    if (LoadedNumber() != 2) _exit(5);
    _exit(Save(4).IsOk() && LoadedNumber() == 4 ? 0 : 6);
  }
  int status = 0;
  waitpid(child, &status, 0);
  if (WIFEXITED(status) && WEXITSTATUS(status) == 77) GTEST_SKIP() << "this system gives tests no disk";
  EXPECT_EQ(status, 0);
}

}  // namespace
}  // namespace game
