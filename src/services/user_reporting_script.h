// UserReportingScript builds one problem report at a time, with the game's own attachments, and leads it through the
// report form or, in silent mode, straight out.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/task.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/label.h"
#include "services/user_reporting_client.h"

namespace game {

enum class UserReportingState : std::int32_t { Idle, CreatingUserReport, ShowingForm, SubmittingForm };
enum class UserReportingPlatformType : std::int32_t { Default, Async };

class UserReportingScript : public Component {
 public:
  static constexpr const char* NAME = "user_reporting";

  void CreateUserReport();  // nothing while one is being created
  void SubmitUserReport();  // nothing without a report or while one is on its way
  void CancelUserReport();
  bool IsSubmitting() const { return isSubmitting; }
  bool IsShowingError() const { return isShowingError; }
  UserReportingState State() const;
  const UserReport* CurrentUserReport() const { return current_user_report ? &*current_user_report : nullptr; }
  static void ConfigureClient(UserReportingPlatformType platform = UserReportingPlatformType::Default);

  void Start() override;
  void Update() override;

  static void Fields(auto& field) {
    field("project_id", &UserReportingScript::project_id);
    field("category", &UserReportingScript::CategoryDropdown);
    field("description", &UserReportingScript::DescriptionInput);
    field("error_popup", &UserReportingScript::ErrorPopup);
    field("hotkey", &UserReportingScript::IsHotkeyEnabled);
    field("progress", &UserReportingScript::ProgressText);
    field("submitting_popup", &UserReportingScript::SubmittingPopup);
    field("summary", &UserReportingScript::SummaryInput);
    field("thumbnail", &UserReportingScript::ThumbnailViewer);
    field("button", &UserReportingScript::UserReportButton);
    field("form", &UserReportingScript::UserReportForm);
  }

  std::string player_id_prefix;  // before the name of every attachment
  std::optional<std::string> world_state_64, m3_replay_64, custom_debug_info;
  std::string project_id;  // for reports that have none
  std::optional<std::string> fallback_summary;
  std::function<void()> OnReportSubmitted;  // whether or not it arrived
  bool take_screenshot = true;
  bool IsInSilentMode = false;
  bool IsHotkeyEnabled = false;
  bool IsSelfReporting = false;
  bool SendEventsToAnalytics = false;
  Event<> UserReportSubmitting;  // just before a report leaves

  // The form's parts; any may be missing.
  Ref<Label> CategoryDropdown;  // shows the chosen category
  Ref<InputField> SummaryInput, DescriptionInput;
  Ref<Canvas> UserReportForm, SubmittingPopup, ErrorPopup;
  Ref<Label> ProgressText;
  Ref<Image> ThumbnailViewer;
  Ref<Button> UserReportButton;

 protected:
  virtual void RaiseUserReportSubmitting() { UserReportSubmitting(); }

 private:
  void TakeReport(UserReport report);
  void AddTextAttachment(UserReport& report, const char* file_name, const std::optional<std::string>& text) const;
  void FillFromForm(UserReport& report) const;
  void ClearForm();
  void SetThumbnail();
  void FinishSubmitting(bool success);
  Task<void> ShowError();

  std::optional<UserReport> current_user_report;
  std::unique_ptr<Sprite> thumbnail;
  bool isCreatingUserReport = false;
  bool isShowingError = false;
  bool isSubmitting = false;
};

}  // namespace game
