/*
 * Fills a problem report with the player's id, the saved world state and the last replay, then
 * lets UserReportingScript create it. The window and the automatic path share CreateReport and
 * differ in which reporter they use: the window has its own part, while automatic reports use a
 * component on the root's object. World state and replay are optional, and a failure to get either
 * does not stop the report.
 */
#include "services/engine_user_reporting.h"

#include <utility>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/platform.h"
#include "core/coding/base64.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/device/files.h"
#include "engine/scene/scene_object.h"
#include "records/meta_data.h"
#include "save/game_data.h"
#include "ui/ui.h"

namespace game {
namespace {

// 16 shifted left by 20 is 16,777,216 bytes, or 16 MiB.
constexpr std::size_t LARGEST_REPLAY = std::size_t{16} << 20;

}  // namespace

void EngineUserReportingWrapper::ShowReportForm() {
  UI::OpenSync<EngineUserReportingWrapper>();
}

void EngineUserReportingWrapper::Configure() {
  UserReportingScript::ConfigureClient();
}

void EngineUserReportingWrapper::SendAutomaticReport(std::function<void()> submitted, const std::string& category_label,
                                                     std::optional<std::string> custom_debug_info,
                                                     bool with_screenshot) {
  // The same component serves one automatic report after another, so each field below is set anew,
  // even when its value is empty.
  auto& reporter = G::self->Owner().GetOrAdd<UserReportingScript>();
  // Player 42 and the category "Crash" give "ID 42 - Crash".
  reporter.fallback_summary = Format("ID {0} - {1}", {std::to_string(G::self->game_data->PLAYER_ID()), category_label});
  reporter.custom_debug_info = std::move(custom_debug_info);
  reporter.take_screenshot = with_screenshot;
  reporter.OnReportSubmitted = std::move(submitted);
  // This and the fields above must be set before CreateReport, which starts the report.
  reporter.IsInSilentMode = true;
  CreateReport(reporter);
}

void EngineUserReportingWrapper::CreateReport(UserReportingScript& reporter) {
  reporter.player_id_prefix = Format("plr_{0}_", {std::to_string(StatsUtil::GetInGamePlayerId())});
  FillWorldState(reporter);
  FillM3Replay(reporter);
  reporter.CreateUserReport();
}

// A report without the world's state is better than none.
void EngineUserReportingWrapper::FillWorldState(UserReportingScript& reporter) {
  // A reused reporter may still hold the state from an earlier report; without the reset, a
  // failure below would send that one.
  reporter.world_state_64.reset();
  try {
    DataGame state;
    G::self->game_data->FillState(state);
    std::string bytes;
    // The bytes are used only after a complete save, and go as Base64 because they are binary.
    if (MetaData::Save(state, bytes) == MetaIoError::NONE) reporter.world_state_64 = ToBase64(bytes);
  } catch (const std::exception& error) {
    Log::Error("Failed to fill world in user report: " + std::string(error.what()));
  }
}

void EngineUserReportingWrapper::FillM3Replay(UserReportingScript& reporter) {
  const auto file = Platform::GetPersistentPath("m3_last_replay.txt");
  // The limit keeps an oversized file out of the report. With no result the field stays empty, and
  // the report goes without a replay.
  reporter.m3_replay_64 = ReadFile(file, LARGEST_REPLAY);
  if (!reporter.m3_replay_64) Log::Error("Failed to fill M3 replay in user report: can't read " + file.string());
}

// Both popups start switched off, so that only the form shows at first.
void EngineUserReportingWrapper::OnCreated() {
  UIWindowBase::OnCreated();
  Part("UserReportButton").Hide();
  for (const char* popup : {"UserReportErrorPopup", "UserReportSubmittingPopup"})
    Part(popup).As<Canvas>().SetEnabled(false);
}

void EngineUserReportingWrapper::Start() {
  Part("UserReportForm/Panel/CancelButton").OnPress([this] { CloseSelf(); });
  // The submit button and Update both use this reference, so it has to be set here, before either
  // can run.
  reporter = &Part("UserReporting").As<UserReportingScript>();
  Part("UserReportForm/Panel/SubmitButton").OnPress([this] { reporter->SubmitUserReport(); });
  Part("UserReportErrorPopup/Panel/CloseButton").OnPress([this] { CloseSelf(); });
  // The report is made as the window opens, and the submit button only sends it. Were the reporter
  // still idle at the next Update, the window would close at once.
  CreateReport(*reporter);
}

// The window has nothing left to show when the report has gone, or when the player has been told that it has not.
void EngineUserReportingWrapper::Update() {
  if (reporter->State() == UserReportingState::Idle && !reporter->IsShowingError()) CloseSelfImmediately();
}

}  // namespace game
