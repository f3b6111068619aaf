// The test bot plays the game by itself. A test outside puts a command file into the player's folder: a script of the
// configuration and its arguments. What the bot logs, and how the game fails, stands in a status file beside it.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "app/bot/input_simulation.h"
#include "engine/base/engine_ns.h"
#include "script/runtime/task_manager.h"

namespace game {

class Configs;

struct ExtCmd {
  static std::filesystem::path FilePath();
  static std::optional<ExtCmd>
  TryLoad();  // from the file, or else from the settings; throws if the file makes no sense
  static void SaveToFile(const ExtCmd& cmd);
  static void RemoveFile();

  std::string main;  // "@" name of a standalone script
  std::vector<std::string> args;
};

enum class ExtCode : std::int32_t { Message = 0, Exception = 1, Done = 128 };

struct ExtLogEntry {
  float time;  // real seconds since the start
  std::int32_t error;
  std::string message;
};

struct ExtStatus {
  std::vector<ExtLogEntry> entries;
};

class ExtBot {
 public:
  static std::filesystem::path StatusFile();

  static void Run(Configs& configs, const ExtCmd& cmd);
  static void Tick();              // goes on with what its script has queued; when nothing is left the bot is done
  static void QuitAfterFailure();  // in place of Tick, while the game stands still; unless the settings say to pause
  static bool HasFailed() { return is_unfinished; }  // the last run broke off, or was cut short
  static void Stop();
  static void ScheduleStop() { stop_on_next_tick = true; }
  static void PersistActiveCmd();  // it goes on after a restart
  static void AddTask(const ScriptNodeWrapper& task) { tasks.Add(task); }

  static void Log(ExtCode code, const std::string& message);
  static void AddToLogs(ExtCode code, const std::string& message);
  static void ReportException(const std::string& log, const std::string& stack);
  static void OnLowMemory();

  inline static std::optional<ExtCmd> ActiveCmd;
  inline static bool QuitAppOnComplete = true;
  inline static InputSimulation Input;

 private:
  static void FlushStatus();
  static void CleanStatusFile();
  static void CleanLastM3ReplayFile();
  static void RunScript(Configs& configs, const ExtCmd& cmd);
  static std::string DescribeLevel();
  static std::string DescribeHint();

  inline static ScriptTaskManager tasks{false};
  inline static ExtStatus status;  // of this process
  inline static bool stop_on_next_tick = false;
  inline static bool fatal_stop = false;
  inline static bool is_unfinished = false;
};

}  // namespace game
