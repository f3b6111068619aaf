// These tests start the program itself, as a person or the system would.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include <cstdio>
#include <thread>

#include "engine/base/engine_ns.h"
#include "engine/device/files.h"
#include "engine/drawing/picture.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

// ProgramRun runs the program from a working folder that has no content.
class ProgramRun {
 public:
  ProgramRun(const std::filesystem::path& data, const std::string& arguments, const std::string& screen = "") {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "brellwick";
    const std::string command = "cd / && echo $$ && LANG=en_US.UTF-8 exec " + screen + " '" + program.string() + "'" +
                                (screen.empty() ? " --headless" : "") + " --data '" + data.string() + "' " + arguments +
                                " 2>&1";
    pipe = popen(command.c_str(), "r");
    ReadUntil("\n");
    process = std::stoi(output);
  }

  bool ReadUntil(std::string_view text) {
    for (char line[4096]; output.find(text) == output.npos; output += line)
      if (!std::fgets(line, sizeof line, pipe)) return false;
    return true;
  }
  bool IsRunning() const {
    siginfo_t ended{};
    return waitid(P_PID, id_t(process), &ended, WEXITED | WNOHANG | WNOWAIT) == 0 && ended.si_pid == 0;
  }
  int ExitCode() {
    ReadUntil("what it never prints");
    const int status = pclose(pipe);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

  pid_t process = 0;
  std::string output;

 private:
  FILE* pipe;
};

TEST(Program, ListsItsOptionsAndRefusesOthers) {
  const ScratchFolder data;
  ProgramRun help(data.path, "--help"), nonsense(data.path, "--nonsense");
  EXPECT_EQ(help.ExitCode(), 0);
  EXPECT_THAT(help.output, HasSubstr("--seconds"));
  EXPECT_EQ(nonsense.ExitCode(), 2);
  EXPECT_TRUE(std::filesystem::is_empty(data.path)) << "neither starts the game";
}

TEST(Program, OpensItsWindowAsItWasLeftIfTheScreenStillAllowsIt) {
  if (std::system("command -v xvfb-run > /dev/null") != 0) GTEST_SKIP() << "the package xvfb is not installed";
  const struct {
    const char* left;
    int width, height;
  } starts[] = {{"", 921, 518},  // the first one leaves some of a small screen to others
                {"10 20 700 400 0", 700, 400},
                {"3000 2000 1500 480 0", 921, 518},
                {"10 20 700 400 4097", 1024, 768}};
  for (const auto& [left, width, height] : starts) {
    const ScratchFolder data;
    WriteFile(data / "preferences.json", std::string(R"({"WINDOW": ")") + left + "\"}");
    ProgramRun run(data.path, "--seconds 0.01 --shot '" + (data / "shot.png").string() + "'",
                   "xvfb-run -a -s '-screen 0 1024x768x24'");
    run.ExitCode();
    const auto shot = engine::Picture::Decode(ReadFile(data / "shot.png").value_or(""));
    ASSERT_TRUE(shot) << run.output;
    EXPECT_EQ(std::pair(shot->width, shot->height), std::pair(width, height)) << left;
  }
}

TEST(Program, HasItsFolderToItselfAndSavesWhenItIsToldToEnd) {
  for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
    const ScratchFolder data;
    ProgramRun first(data.path, "--seconds 9999");
    const auto log = [&] { return ReadFile(data / "log.txt").value_or(""); };
    while (first.IsRunning() && log().find("TitleScreen") == std::string::npos) std::this_thread::yield();
    ProgramRun second(data.path, "");
    EXPECT_EQ(second.ExitCode(), 1);
    EXPECT_THAT(second.output, HasSubstr("already running"));

    const std::size_t before = log().size();
    kill(first.process, signal);
    EXPECT_EQ(first.ExitCode(), 0);
    EXPECT_THAT(log().substr(before), HasSubstr("Saved to file: "));
    EXPECT_THAT(log(), Not(HasSubstr("error: ")));
  }
}

TEST(Program, TellsByItsExitCodeHowTheBotHasFared) {
  const struct {
    const char *command, *arguments, *says;
    int exit_code;
  } runs[] = {{R"({"main": "@bot/start"})", "--seconds 9999", "It starts", 0},
              {R"({"main": "@bot/win_level"})", "--seconds 3", "=== RUN", 1},
              {R"({"main": "@bot/nobody"})", "--seconds 9999", "Invalid config", 1}};
  for (const auto& [command, arguments, says, exit_code] : runs) {
    const ScratchFolder data;
    WriteFile(data / "ext_cmd.js", command);
    ProgramRun run(data.path, std::string("--size 334x188 ") + arguments);
    EXPECT_EQ(run.ExitCode(), exit_code) << run.output;
    EXPECT_THAT(ReadFile(data / "ext_status.js").value_or(""), HasSubstr(says));
  }
}

// The bot plays a whole evening by taps and swipes: the first lessons, levels, tasks for their stars, and the chapter's
// end.
TEST(Program, IsPlayedByTheBotFromItsFirstStartIntoTheSecondChapter) {
  const ScratchFolder data;
  WriteFile(data / "ext_cmd.js", R"({"main": "@bot/play", "args": ["12"]})");
  ProgramRun run(data.path, "--seconds 9999");
  EXPECT_EQ(run.ExitCode(), 0);
  EXPECT_THAT(ReadFile(data / "log.txt").value_or(""), Not(HasSubstr("error: ")));
  const std::string status = ReadFile(data / "ext_status.js").value_or("");
  EXPECT_THAT(status, AllOf(HasSubstr("Level 13"), HasSubstr("quest/02/kitchen"), Not(HasSubstr("memory: -"))))
      << status;
}

}  // namespace
}  // namespace game
