/*
 * Turns log events and failures of unawaited tasks into crash reports, and stops the game at the
 * first fatal exception. Configure hooks this into the log; from then on HandleEngineLog gets the
 * events, forwards them to the crash reporter on the thread that logged them and leaves the rest
 * to the main thread. The flag has_failed, guarded by the lock, lets one fatal event through to
 * HandleFatal and drops whatever follows. HandleFatal saves what it can before it suspends the
 * game and tells the player.
 */
#include "common/exception_handling.h"

#include <cstdio>
#include <mutex>
#include <thread>

#include "analytics/measurements/lifetime_tracker.h"
#include "analytics/stats_util.h"
#include "app/failures/fatal_error_ui.h"
#include "app/failures/tech_support_metadata.h"
#include "app/root.h"
#include "common/events_system.h"
#include "common/game_loop.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "core/time/date_time.h"
#include "engine/base/data.h"
#include "engine/base/unobserved.h"
#include "engine/online/http.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/view/ui_m3.h"
#include "services/crash_reporter.h"
#include "services/engine_user_reporting.h"

namespace game {
namespace {

// Limits the stack in the JSON reports only; the crash reporter and the support metadata get it
// whole.
constexpr std::size_t LONGEST_STACK = 500;

std::thread::id main_thread_id;
std::mutex lock;  // the first exception may come from any thread
Subscription listening;
bool has_failed = false;

std::string AsText(DateTime date) {
  char text[40];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", date.Year(), date.Month(), date.Day(), date.Hour(),
                date.Minute(), date.Second());
  return text;
}

}  // namespace

void ExceptionHandling::Configure() {
  // The calling thread counts as the main one from here on, so Configure has to be called there.
  main_thread_id = std::this_thread::get_id();
  has_failed = false;
  Log::PreprocessRemoteLog = ConvertLogToJson;
  EngineUserReportingWrapper::Configure();
  UpdateCrashReportingMetadata();
  // The subscription is kept outside this function so that listening outlasts the call. With
  // backtraces suppressed, events go on with an empty stack.
  listening = ListenToLog([](const LogEvent& event) {
    HandleEngineLog(Settings::GAME_SUPPRESS_LOG_BACKTRACES ? LogEvent{event.text, {}, event.kind} : event);
  });
  SetUnobservedFailureHandler(HandleAsyncMethodCallException);
}

void ExceptionHandling::UpdateCrashReportingMetadata() {
  // HandleFatal calls this halfway through, so a failure is only noted and must not keep the later
  // steps from running.
  try {
    const std::string player = std::to_string(StatsUtil::GetInGamePlayerId());
    if (const auto& reporter = CrashReporters::engine) {
      reporter->SetValue("Player ID", player);
      reporter->SetValue("Advertising ID", StatsUtil::advertising_id.Get());
      reporter->SetValue("Platform", EventText(Platform::Get()));
    }
    if (const auto& reporter = CrashReporters::mobile_backend; reporter && !Platform::IsHuawei()) {
      const AnalyticsM3Level level = StatsUtil::GetCurrentM3LevelInfo();
      reporter->SetUserId(player);
      reporter->SetValue("Advertising ID", StatsUtil::advertising_id.Get());
      reporter->SetValue("Current M3 Level", std::to_string(level.num));
      reporter->SetValue("Current M3 Attempts", std::to_string(level.attempt));
      reporter->SetValue("Current M3 Sequence", StatsUtil::GetM3SequenceName(level.sequence));
      reporter->SetValue("Configs version", StatsUtil::conf_bundle_version.Get());
    }
  } catch (const std::exception& error) {
    Log::InfoSafe("Failed to set crash reporting metadata: " + std::string(error.what()));
  }
}

bool ExceptionHandling::IsOnMainThread() {
  return std::this_thread::get_id() == main_thread_id;
}

void ExceptionHandling::HandleEngineLog(const LogEvent& event) {
  const bool is_fatal = event.kind == LogKind::Exception && !ShouldIgnoreExceptionLog(event.text);
  {
    // The lock covers the flag alone. Handling an event may log again and come back here on the
    // same thread, which would deadlock if the mutex were still held.
    const std::lock_guard guard(lock);
    if (has_failed) return;
    // The flag is false at this point, so an ordinary event just writes false again. After a
    // warning and then a fatal exception it is true, and the next event returns above.
    has_failed = is_fatal;
  }
  CrashlyticsLog(event);
  if (event.kind != LogKind::Error && event.kind != LogKind::Exception) return;
  // The event is captured by value, because the main thread may run this after the caller's
  // reference is gone.
  const auto handle = [event, is_fatal] {
    LifetimeInfoTrackLog(event.kind);
    if (is_fatal && G::self) HandleFatal(event);  // or the game is over already
  };
  // Failures on other threads wait in the dispatcher's queue. Without a game there is no queue,
  // and they go no further than the crash reporter.
  if (IsOnMainThread())
    handle();
  else if (G::self)
    G::self->main_thread_dispatcher->Enqueue(handle);
}

// Runs on the main thread and needs G::self, which the caller has checked. The replay and the
// metadata come first, while the state they describe is still that of the failure.
void ExceptionHandling::HandleFatal(const LogEvent& event) {
  SaveLastM3Replay();
  UpdateCrashReportingMetadata();
  if (const auto& metadata = G::self->tech_support_metadata)
    metadata->SetCrashReport(Format("At {0} UTC ({1}):\n\n{2}\n{3}", {AsText(ToDateTimeUTC(G::time_stamp())),
                                                                      Settings::VERSION(), event.text, event.stack}));
  PrintException(event);
  SendFatalErrorAsync(event.text, event.stack).Forget();
  // For an automatic report SuspendGame is handed over as a callback; otherwise the game stops
  // right here.
  if (auto_send_engine_user_report)
    EngineUserReportingWrapper::SendAutomaticReport(SuspendGame, "Auto crash report", std::nullopt, true);
  else
    SuspendGame();
  if (show_fatal_ui) FatalErrorUI::Show();
  OnFatalException(event.text, event.stack);
}

void ExceptionHandling::CrashlyticsLog(const LogEvent& event) {
  if (!CrashReporters::mobile_backend) return;
  // An ignored exception isn't written here, but LifetimeInfoTrackLog still counts it.
  if (event.kind == LogKind::Exception && ShouldIgnoreExceptionLog(event.text)) return;
  // Indexed by LogKind, so the order has to follow that of the enum.
  static constexpr const char* PREFIXES[] = {"", "[Warning] ", "[Error] ", "[Exception] "};
  std::string text = PREFIXES[std::size_t(event.kind)] + event.text;
  if (!event.stack.empty()) text += "\n, stack:\n" + event.stack;
  CrashReporters::mobile_backend->Log(text);
}

void ExceptionHandling::LifetimeInfoTrackLog(LogKind kind) {
  if (!G::self || !G::self->lifetime_info) return;
  if (kind == LogKind::Error) G::self->lifetime_info->TrackError();
  if (kind == LogKind::Exception) G::self->lifetime_info->TrackException();
}

// Loading pictures late can fail without harm.
bool ExceptionHandling::ShouldIgnoreExceptionLog(const std::string& text) {
  // Recognised by the wording of the message alone: if that changes, the same failure counts as
  // fatal.
  return text.find("while registering a sprite atlas") != std::string::npos;
}

// A failure in here must not be reported as one more.
void ExceptionHandling::SaveLastM3Replay() {
  if (!UIM3::active || !UIM3::active->m3_recorder) return;
  M3SmartRecorder& recorder = *UIM3::active->m3_recorder;
  // Cleared before saving, so that an error during Save can't call it. What Save throws is
  // swallowed as well, and HandleFatal goes on.
  recorder.OnCriticalError = nullptr;
  try {
    recorder.Save();
  } catch (const std::exception&) {
  }
}

void ExceptionHandling::PrintException(const LogEvent& event) {
  Log::ErrorSafe("====== [EXCEPTION] ======");
  Log::ErrorSafe("log: " + event.text);
  Log::ErrorSafe("stack: " + event.stack);
  Log::ErrorSafe("=========================");
}

// The strings are taken by value because nobody awaits this task, and it may outlive the event
// they come from.
Task<void> ExceptionHandling::SendFatalErrorAsync(std::string message, std::string stack) {
  // The exchange comes first, so the flag is set even when there is no address to send to, and
  // later calls end here.
  if (std::exchange(sending_fatal_error, true) || Settings::CLIENT_ERR_URL.empty()) co_return;
  JsonError error = ConvertToJsonError(message, stack);
  error.level = show_fatal_ui ? "FATAL_CRASH" : "SUPPRESSED_CRASH";
  // Both values are encoded, since an & or = inside the JSON would otherwise split the form.
  const std::string form = "ver=" + UrlEncode(Settings::VERSION()) + "&stack=" + UrlEncode(error.ToJson());
  co_await Log::post(Settings::CLIENT_ERR_URL, form);
}

void ExceptionHandling::SuspendGame() {
  // Time stops even when there is no game object left to stop.
  G::SetTimeScale(0);
  if (G::self) G::self->FatalStop();
}

// Configure installs this as the step that remote log messages pass through before they are sent.
std::string ExceptionHandling::ConvertLogToJson(const std::string& message, const std::string& stack) {
  JsonError error = ConvertToJsonError(message, stack);
  error.level = "ERROR_LOG";
  return error.ToJson();
}

ExceptionHandling::JsonError ExceptionHandling::ConvertToJsonError(const std::string& message,
                                                                   const std::string& stack) {
  JsonError error;
  error.version = Settings::VERSION();
  error.message = message;
  error.stack = Truncate(stack, LONGEST_STACK);
  error.game_id = StatsUtil::GetInGamePlayerId();
  error.ad_id = StatsUtil::advertising_id.Get();
  error.device = Platform::DeviceModel();
  error.platform = std::int32_t(Platform::Get());
  error.game_mode = CurrentGameMode();
  return error;
}

std::string ExceptionHandling::JsonError::ToJson() const {
  Data record = Data::Record();
  record.Put("level", level);
  record.Put("version", version);
  record.Put("message", message);
  record.Put("stack", stack);
  // An id that fits goes as an integer. One such as 3000000000 is too large for a 32-bit int and
  // goes as a double, which is exact for whole numbers up to 2^53.
  record.Put("game_id", std::in_range<int>(game_id) ? Data(int(game_id)) : Data(double(game_id)));
  record.Put("ad_id", ad_id);
  record.Put("device", device);
  record.Put("platform", platform);
  record.Put("game_mode", game_mode);
  return record.Print();
}

std::int32_t ExceptionHandling::CurrentGameMode() {
  // Without a game or its loop the mode is reported as 0.
  return G::self && G::self->game_loop ? std::int32_t(G::self->game_loop->current_mode()) : 0;
}

// The log event leads the failure to HandleEngineLog.
void ExceptionHandling::HandleAsyncMethodCallException(const std::exception_ptr& exception) {
  // An exception_ptr can't be inspected directly, so it is thrown again to sort it by type.
  // Cancelled leaves before anything is logged; the other failures are logged and then reported.
  try {
    std::rethrow_exception(exception);
  } catch (const Cancelled&) {
    return;  // nobody waits for it any more, and it was told so
  } catch (const std::exception& error) {
    Log::Error("Exception in async method call! " + std::string(error.what()));
  } catch (...) {
    Log::Error("Exception in async method call!");
  }
  ReportException(exception, "a task that nobody awaits");
}

}  // namespace game
