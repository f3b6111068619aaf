// Problem reports go to the maker with the player's state and the last replay: from a window in which players or
// testers describe the problem, or by themselves after a failure.
#pragma once

#include <functional>
#include <string>

#include "services/user_reporting_script.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class EngineUserReportingWrapper final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "EngineUserReportingWrapper";

  static void ShowReportForm();
  static void Configure();
  // SendAutomaticReport calls back when the report has been submitted, whether or not it arrived.
  static void SendAutomaticReport(std::function<void()> submitted, const std::string& category_label,
                                  std::optional<std::string> custom_debug_info, bool with_screenshot);

  void OnCreated() override;
  void Start() override;
  void Update() override;

 private:
  static void CreateReport(UserReportingScript& reporter);
  static void FillWorldState(UserReportingScript& reporter);
  static void FillM3Replay(UserReportingScript& reporter);

  Ref<UserReportingScript> reporter;
};

}  // namespace game
