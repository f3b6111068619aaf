/*
 * Leads a report from its creation through the form to its sending, while the shared client
 * collects and posts. CreateUserReport asks the client for a report and TakeReport completes it.
 * Then the form or silent mode calls SubmitUserReport, which ends in FinishSubmitting. The screen
 * is not switched along the way: Update works it out from State(), which rests on
 * current_user_report and the flags. The callbacks hold a Ref and do nothing once the component is
 * gone.
 */
#include "services/user_reporting_script.h"

#include "core/coding/base64.h"
#include "core/text/format.h"
#include "engine/base/log.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

constexpr int SCREENSHOT_WIDTH = 1024, SCREENSHOT_HEIGHT = 576;
constexpr float ERROR_SECONDS = 10;

// With several entries of the same name the last one wins.
std::string LastValue(const UserReport::Pairs& pairs, std::string_view name, std::string otherwise) {
  for (const auto& [known, value] : pairs)
    if (known == name) otherwise = value;
  return otherwise;
}

// A canvas within another one is drawn with that, whatever its own switch says, so its object is switched as well.
void ShowCanvas(const Ref<Canvas>& canvas, bool is_shown) {
  if (!canvas) return;
  canvas->SetEnabled(is_shown);
  canvas->Owner().SetActive(is_shown);
}

}  // namespace

UserReportingState UserReportingScript::State() const {
  if (!current_user_report)
    return isCreatingUserReport ? UserReportingState::CreatingUserReport : UserReportingState::Idle;
  // A silent report shows nothing: even while it is being sent the state reads as Idle, so neither
  // form nor popup opens.
  if (IsInSilentMode) return UserReportingState::Idle;
  return isSubmitting ? UserReportingState::SubmittingForm : UserReportingState::ShowingForm;
}

void UserReportingScript::ConfigureClient(UserReportingPlatformType) {
  auto& client = UserReportingClient::Get();  // it sends asynchronously whatever is asked for
  client.Configure({.maximum_screenshot_count = 1});
  // The client's address and project must be set before this, as the path is made of them. The
  // answer is ignored, but Post calls both functions without a check, so they may not be left
  // empty.
  client.Post(
      client.address + "/api/userreporting/projects/" + client.project_identifier + "/ping", "application/json",
      "\"Ping\"", [](float, float) {}, [](bool) {});
}

void UserReportingScript::CreateUserReport() {
  // Reads and sets the flag in one step. TakeReport clears it.
  if (std::exchange(isCreatingUserReport, true)) return;
  auto& client = UserReportingClient::Get();
  if (take_screenshot) client.TakeScreenshot(SCREENSHOT_WIDTH, SCREENSHOT_HEIGHT);
  client.CreateUserReport([self = Ref(this)](UserReport report) {
    if (self) self->TakeReport(std::move(report));
  });
}

void UserReportingScript::TakeReport(UserReport report) {
  if (report.project_identifier.empty()) report.project_identifier = project_id;
  if (report.project_identifier.empty()) Report(LogKind::Warning, "The user report's project identifier is not set");
  AddTextAttachment(report, "WorldState.b64.txt", world_state_64);
  AddTextAttachment(report, "M3Replay.b64.txt", m3_replay_64);
  AddTextAttachment(report, "DebugInfo.txt", custom_debug_info);
  // For a platform "Linux" and a version "1.2" this gives "Linux.1.2", and without a platform
  // "Unknown.1.2".
  report.dimensions.emplace_back("Platform.Version", LastValue(report.device_metadata, "Platform", "Unknown") + "." +
                                                         LastValue(report.device_metadata, "Version", "0.0"));
  current_user_report = std::move(report);
  // Must come before the submitting below, which can finish within the call. A handler of
  // OnReportSubmitted that starts the next report would otherwise be turned away.
  isCreatingUserReport = false;
  SetThumbnail();
  if (IsInSilentMode) SubmitUserReport();
}

void UserReportingScript::AddTextAttachment(UserReport& report, const char* file_name,
                                            const std::optional<std::string>& text) const {
  // Only an unset text is left out. An empty one still makes an empty file.
  if (!text) return;
  const std::string name = player_id_prefix + file_name;
  report.attachments.push_back({name, name, "text/plain", *text});
}

void UserReportingScript::SubmitUserReport() {
  if (isSubmitting || !current_user_report) return;
  // Set before the event below, so a listener that submits again does not send the report twice.
  isSubmitting = true;
  FillFromForm(*current_user_report);
  ClearForm();
  // Comes after the form is read and before the sending, so listeners see the complete report.
  // Later may be too late, since a failure at once already drops current_user_report.
  RaiseUserReportSubmitting();
  const auto show_progress = [self = Ref(this)](float upload, float) {
    if (self && self->ProgressText) self->ProgressText->text = Format("{0:P}", {upload});
  };
  UserReportingClient::Get().SendUserReport(*current_user_report, show_progress, [self = Ref(this)](bool success) {
    if (self) self->FinishSubmitting(success);
  });
}

void UserReportingScript::FillFromForm(UserReport& report) const {
  // An input that is present wins even when it is empty. The fallback serves only reporters
  // without that input.
  if (SummaryInput)
    report.summary = SummaryInput->Text();
  else if (fallback_summary)
    report.summary = *fallback_summary;
  if (CategoryDropdown) {
    report.dimensions.emplace_back("Category", CategoryDropdown->text);
    report.fields.emplace_back("Category", CategoryDropdown->text);
  }
  if (DescriptionInput) report.fields.emplace_back("Description", DescriptionInput->Text());
}

void UserReportingScript::FinishSubmitting(bool success) {
  if (!success) StartRoutine(ShowError());
  // The report and the flag are cleared before the handler runs, so it finds the component ready
  // for another report.
  current_user_report.reset();
  isSubmitting = false;
  if (OnReportSubmitted) OnReportSubmitted();
}

Task<void> UserReportingScript::ShowError() {
  isShowingError = true;
  co_await Seconds{ERROR_SECONDS};
  isShowingError = false;
}

void UserReportingScript::CancelUserReport() {
  // Without a report the state is no longer ShowingForm, so the next Update hides the form.
  current_user_report.reset();
  ClearForm();
}

void UserReportingScript::ClearForm() {
  if (SummaryInput) SummaryInput->SetText("");
  if (DescriptionInput) DescriptionInput->SetText("");
}

void UserReportingScript::SetThumbnail() {
  if (!current_user_report || !ThumbnailViewer) return;
  auto picture = Picture::Decode(FromBase64(current_user_report->thumbnail).value_or(""));
  // If nothing can be decoded, as without a screenshot, the viewer keeps what it had.
  if (!picture) return;
  thumbnail = Sprite::Make("thumbnail", std::move(*picture));
  // The viewer gets a bare pointer, so the member has to keep the sprite alive while it is shown.
  ThumbnailViewer->sprite = thumbnail.get();
  ThumbnailViewer->keep_shape = true;
}

void UserReportingScript::Start() {
  if (!EventSystem::Current()) SceneObject::Create("EventSystem").Add<EventSystem>();
}

void UserReportingScript::Update() {
  if (IsHotkeyEnabled && Input::Get().WentDown(Key::Report)) CreateUserReport();
  auto& client = UserReportingClient::Get();
  client.is_self_reporting = IsSelfReporting;
  client.sends_events_to_analytics = SendEventsToAnalytics;

  const UserReportingState state = State();
  if (UserReportButton) UserReportButton->interactable = state == UserReportingState::Idle;
  ShowCanvas(UserReportForm, state == UserReportingState::ShowingForm);
  ShowCanvas(SubmittingPopup, state == UserReportingState::SubmittingForm);
  // The error does not depend on the state, which is back to Idle after a failure while the popup
  // stays up for ERROR_SECONDS.
  ShowCanvas(ErrorPopup, isShowingError);
}

}  // namespace game
