/*
 * Runs one bot command at a time and keeps a status file about it for whoever drives the bot.
 * TryLoad finds the command, Run marks it active and starts the script it names, and Tick works
 * through the tasks until none is left, then logs the end and calls Stop. ActiveCmd tells whether
 * a run is on. A fatal exception comes in through ReportException, which logs what it can about
 * the board and sets fatal_stop, whereupon QuitAfterFailure may end the program.
 */
#include "app/bot/ext_bot.h"

#include <utility>

#include "common/exception_handling.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/device/files.h"
#include "engine/device/program.h"
#include "engine/scene/scene.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/sim.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "records/settings/services.h"
#include "save/configs.h"
#include "script/modules/environment.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr std::size_t LARGEST_COMMAND = std::size_t{1} << 20;

std::vector<std::string> SplitAtCommas(const std::string& text) {
  // One part is there from the start, so an empty text gives one empty part and not none; "a,,b"
  // gives a, an empty part and b.
  std::vector<std::string> parts(1);
  for (const char c : text) {
    if (c == ',')
      parts.emplace_back();
    else
      parts.back() += c;
  }
  return parts;
}

// Compact writes JSON without blanks or line breaks, as those who drive the bot read it.
std::string Compact(const Data& data) {
  if (!data.IsRecord() && !data.IsList()) return data.Print();
  std::string inner;
  for (const Data& item : data.Items()) inner += Compact(item) + ",";
  for (const auto& [name, member] : data.Members()) inner += Data(name).Print() + ":" + Compact(member) + ",";
  // Each item has left a comma behind it: for a list of 1 and 2, inner is "1,2," and the result
  // "[1,2]". An empty list or record has no comma to drop, and pop_back on an empty string is
  // undefined.
  if (!inner.empty()) inner.pop_back();
  return data.IsRecord() ? "{" + inner + "}" : "[" + inner + "]";
}

void Write(const std::filesystem::path& file, const Data& data) {
  if (const std::error_code error = WriteFile(file, Compact(data)))
    throw Error("Can't write " + file.string() + ": " + error.message());
}

void Remove(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

std::string YesNo(bool value) {
  return value ? "True" : "False";
}

}  // namespace

std::filesystem::path ExtCmd::FilePath() {
  return Platform::GetPersistentPath("ext_cmd.js");
}

std::optional<ExtCmd> ExtCmd::TryLoad() {
  // A command file goes before the settings, which count only when no file can be read.
  if (const auto text = ReadFile(FilePath(), LARGEST_COMMAND)) {
    const Data data = Data::Parse(*text);
    ExtCmd cmd{data["main"].Text(), {}};
    for (const Data& argument : data["args"].Items()) cmd.args.push_back(argument.Text());
    return cmd;
  }
  if (Settings::EXT_BOT_CMD.empty()) return std::nullopt;
  return ExtCmd{Settings::EXT_BOT_CMD, SplitAtCommas(Settings::EXT_BOT_CMD_ARGS)};
}

void ExtCmd::SaveToFile(const ExtCmd& cmd) {
  Data args = Data::List();
  for (const std::string& argument : cmd.args) args.Add(argument);
  Write(FilePath(), Data::Record({{"main", cmd.main}, {"args", std::move(args)}}));
}

void ExtCmd::RemoveFile() {
  Remove(FilePath());
}

std::filesystem::path ExtBot::StatusFile() {
  return Platform::GetPersistentPath("ext_status.js");
}

void ExtBot::Run(Configs& configs, const ExtCmd& cmd) {
  if (ActiveCmd) return Log(ExtCode::Message, "[WRN] === ActiveCmd is not null ===");
  ActiveCmd = cmd;
  is_unfinished = true;
  // Must come before the first Log, which writes the status file; later it would delete the RUN
  // entry.
  CleanStatusFile();
  CleanLastM3ReplayFile();
  Log(ExtCode::Message, "=== RUN " + cmd.main + ";args(" + std::to_string(cmd.args.size()) + ");" +
                            Settings::VERSION() + ";" + Settings::VERSION_BRANCH() + ";" +
                            Settings::VERSION_REV_HASH() + ";" + Platform::DeviceModel() + " ===");
  ExceptionHandling::auto_send_engine_user_report = false;
  ExceptionHandling::show_fatal_ui = false;
  // Local statics are set up once per process, so a second Run does not add the handlers again and
  // nothing is reported twice.
  static const int reporting = ExceptionHandling::OnFatalException.Add(ReportException);
  static const int watching = engine::OnLowMemory.Add(OnLowMemory);
  (void)reporting, (void)watching;
  RunScript(configs, cmd);
}

void ExtBot::RunScript(Configs& configs, const ExtCmd& cmd) {
  const auto& script = configs.Get<ConfStandaloneScript>(cmd.main);
  DynVal* const arguments = DynVal::New();  // the call takes it over
  ScriptType<std::vector<std::string>>::Write(*arguments, cmd.args);
  VEXAExtensions::RunNodeOnce(ScriptEnvironment::Interpreter(), script.script, {arguments});
}

void ExtBot::Tick() {
  if (!ActiveCmd) return;
  // A script must have queued a task by the first tick, or the run counts as done at once.
  // stop_on_next_tick ends the run even with tasks left.
  if (!stop_on_next_tick && tasks.IsBusy()) return tasks.Tick();
  is_unfinished = false;
  Log(ExtCode::Done, "=== DONE " + ActiveCmd->main + " ===");
  // Stop clears ActiveCmd, which the DONE entry reads, so the entry is written first.
  Stop();
  if (QuitAppOnComplete) RequestQuit();
}

void ExtBot::QuitAfterFailure() {
  if (fatal_stop && ActiveCmd && QuitAppOnComplete && !Settings::EXT_BOT_ERROR_PAUSE) RequestQuit();
}

// Leaves is_unfinished alone. Tick clears it before calling this, so a run that is broken off in
// another way keeps the mark.
void ExtBot::Stop() {
  tasks.Stop();
  ActiveCmd.reset();
  stop_on_next_tick = false;
  fatal_stop = false;
}

void ExtBot::PersistActiveCmd() {
  // This is the file that TryLoad looks at first, so a later start can take the command up again.
  if (ActiveCmd) ExtCmd::SaveToFile(*ActiveCmd);
}

void ExtBot::Log(ExtCode code, const std::string& message) {
  if (code == ExtCode::Exception)
    game::Log::Error("[ExtBot] " + message);
  else if (code != ExtCode::Message || message.find("[WRN]") == message.npos)
    game::Log::Info("[ExtBot] " + message);
  AddToLogs(code, message);
}

void ExtBot::AddToLogs(ExtCode code, const std::string& message) {
  status.entries.push_back({float(Scenes::Get().clock.real_time), std::int32_t(code), message});
  FlushStatus();
}

void ExtBot::FlushStatus() {
  // The whole file is written anew from all entries each time one is added, so it is complete JSON
  // after every entry.
  Data entries = Data::List();
  for (const ExtLogEntry& entry : status.entries)
    entries.Add(Data::Record({{"time", double(entry.time)}, {"error", entry.error}, {"message", entry.message}}));
  Write(StatusFile(), Data::Record({{"entries", std::move(entries)}}));
}

void ExtBot::CleanStatusFile() {
  Remove(StatusFile());
}
void ExtBot::CleanLastM3ReplayFile() {
  Remove(UIM3::LAST_REPLAY_FILE());
}

void ExtBot::ReportException(const std::string& log, const std::string& stack) {
  std::string text = log + "\n";
  try {
    text += "UI input enabled:" + YesNo(UI::input_enabled()) + "\n";
    const UIM3* const board = UIM3::active;
    if (board && board->m3) text += DescribeLevel() + DescribeHint();  // it may be closing
    text += "\n" + stack + "\n";
    if (board && board->m3_recorder) text += "M3 Replay:" + board->m3_recorder->GetReplayString().value_or("") + "\n";
  } catch (const std::exception&) {
    // An incomplete report says more than none.
  }
  // Logged outside the try, so that the text gathered before an exception still gets out.
  // fatal_stop follows once the entry is in the file, as it lets QuitAfterFailure end the program.
  Log(ExtCode::Exception, text);
  fatal_stop = true;
}

void ExtBot::OnLowMemory() {
  Log(ExtCode::Message, "[STAT] {table: \"event_value\", event: \"low_mem\", version: \"" + Settings::VERSION() +
                            "\", revHash: \"" + Settings::VERSION_REV_HASH() + "\", branch: \"" +
                            Settings::VERSION_BRANCH() + "\", deviceModel: \"" + Platform::DeviceModel() + "\" }");
}

// Needs UIM3::active with its m3 set, which ReportException checks before it calls this and
// DescribeHint.
std::string ExtBot::DescribeLevel() {
  const UIM3& ui = *UIM3::active;
  const M3ConfLevel& level = ui.m3->conf_level;
  return Format("M3 Level: {0}({1}), Revision: {2}, Seed: {3}, Idle: {4}",
                {level.strid, std::to_string(level.id), std::to_string(level.revision), std::to_string(ui.rand_seed),
                 YesNo(ui.m3->IsIdle({.check_marks = true, .check_tasks = true}))}) +
         "\n";
}

std::string ExtBot::DescribeHint() {
  const UIM3& ui = *UIM3::active;
  if (!ui.ui_hint) return "M3 Hint: \n\n";
  std::string text = "M3 Hint: " + ui.ui_hint->ToString() + "\n\n";
  if (!ui.ui_hint->IsValid()) return text;
  // The way leads from the hint's start position to a cell, its chip and the chip's view. Without
  // a cell or a chip the text ends with the hint; a missing view is reported as "not found".
  const M3Cell* const cell = ui.m3->field->cells.TryAt(ui.ui_hint->StartPos());
  const M3Chip* const chip = cell ? cell->chip : nullptr;
  if (!chip) return text;
  const UIChip* const view = ui.FindChip(chip);
  return text + "M3 Hint Chip: " + chip->ToString() + " : " +
         Data::Record({{"conf", chip->conf->strid}, {"life", int(chip->life)}}).Print() +
         "\n\nM3 Chip UI: " + (view ? "is_dead: " + YesNo(view->IsDead()) : "not found") + "\n";
}

}  // namespace game
