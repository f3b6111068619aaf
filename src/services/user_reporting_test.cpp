/*
 * Follows problem reports on three ways: silent, automatic through a gateway, and through the
 * form. In the two tests with a Harness nobody takes the post, so the failure arrives within the
 * submitting call itself. They copy the report in UserReportSubmitting, because it is dropped by
 * the time that call returns. The gateway test reads the body of the request instead.
 */
#include <gtest/gtest.h>

#include "engine/base/data.h"
#include "services/engine_user_reporting.h"
#include "services/user_reporting_script.h"
#include "testing/game/played_game.h"
#include "testing/harness.h"

namespace game {
namespace {

TEST(UserReporting, ASilentReportLeavesAtOnceWithTheGamesFiles) {
  Harness game;
  auto& reporter = SceneObject::Create("reporter").Add<UserReportingScript>();
  reporter.player_id_prefix = "plr_7_";
  reporter.world_state_64 = "state";
  // An empty replay is still a file, while custom_debug_info stays unset and adds none, hence two
  // attachments below.
  reporter.m3_replay_64 = "";
  reporter.project_id = "house";
  reporter.fallback_summary = "ID 7 - Auto crash report";
  reporter.take_screenshot = false;
  reporter.IsInSilentMode = true;
  UserReport sent;
  int submitted = 0;
  const auto listening = reporter.UserReportSubmitting.Subscribe([&] { sent = *reporter.CurrentUserReport(); });
  reporter.OnReportSubmitted = [&] { ++submitted; };
  reporter.CreateUserReport();
  // No step is needed: creating, submitting and failing all happen inside CreateUserReport.
  EXPECT_EQ(submitted, 1) << "also when nobody takes it";
  EXPECT_EQ(reporter.State(), UserReportingState::Idle);
  EXPECT_EQ(sent.summary, "ID 7 - Auto crash report");
  EXPECT_EQ(sent.project_identifier, "house");
  ASSERT_EQ(sent.attachments.size(), 2u);
  EXPECT_EQ(sent.attachments[0].file_name, "plr_7_WorldState.b64.txt");
  EXPECT_EQ(sent.attachments[1].name, "plr_7_M3Replay.b64.txt");
  // Without a CategoryDropdown the version is the only dimension.
  ASSERT_EQ(sent.dimensions.size(), 1u);
  EXPECT_EQ(sent.dimensions[0].first, "Platform.Version");
}

TEST(UserReporting, AReportGoesWhereTheSettingsSay) {
  std::string sent;
  // The address and the project are set before the game starts. The ping goes to a path of its
  // own, so it needs an answer of its own beside the report's.
  PlayedGame game({.with_server = true, .before_start = [&sent](PlayedGame& game) {
                     game.Set(Settings::USER_REPORTING_URL, Gateway::Url("/reports"));
                     game.Set(Settings::USER_REPORTING_PROJECT_ID, "house");
                     game.gateway.OnWeb("/reports/api/userreporting/projects/house/ping",
                                        [](const HttpRequest&) { return HttpResponse{.status = 200}; });
                     game.gateway.OnWeb("/reports/api/userreporting", [&sent](const HttpRequest& request) {
                       sent = request.body;
                       return HttpResponse{.status = 200};
                     });
                   }});
  // The report has to leave even though the replay cannot be filled, so this error is expected.
  game.ExpectError("Failed to fill M3 replay");
  bool is_submitted = false;
  EngineUserReportingWrapper::SendAutomaticReport([&] { is_submitted = true; }, "Auto crash report", {}, false);
  // Here the answer comes through the gateway, so the game has to be stepped until it arrives.
  EXPECT_TRUE(game.StepUntil([&] { return is_submitted; }));
  const Data report = Data::Parse(sent);
  EXPECT_EQ(report["ProjectIdentifier"].Text(), "house");
  // The summary passed in was "Auto crash report"; the player's id is put before it on the way.
  EXPECT_EQ(report["Summary"].Text(), "ID 7 - Auto crash report");
}

TEST(UserReporting, TheFormLeadsFromCreatingToAnErrorThatGoes) {
  Harness game;
  game.AddInterface();
  auto& reporter = SceneObject::Create("reporter").Add<UserReportingScript>();
  reporter.take_screenshot = false;
  reporter.project_id = "house";
  reporter.CategoryDropdown = &SceneObject::Create("category").Add<Label>();
  reporter.CategoryDropdown->text = "Sound";
  reporter.SummaryInput = &SceneObject::Create("summary").Add<InputField>();
  reporter.ErrorPopup = &SceneObject::Create("error").Add<Canvas>();
  reporter.UserReportForm = &SceneObject::Create("form").Add<Canvas>();
  reporter.CreateUserReport();
  // The canvases change only in Update, so a step has to pass before they can be checked.
  game.Step();
  EXPECT_TRUE(reporter.UserReportForm->IsEnabled());
  reporter.SummaryInput->SetText("No music");
  UserReport sent;
  const auto listening = reporter.UserReportSubmitting.Subscribe([&] { sent = *reporter.CurrentUserReport(); });
  reporter.SubmitUserReport();
  EXPECT_EQ(sent.summary, "No music");
  EXPECT_EQ(reporter.SummaryInput->Text(), "");
  EXPECT_EQ(sent.fields.at(0), std::pair(std::string("Category"), std::string("Sound")));
  // The category is added after "Platform.Version", so it is the last dimension, and the same pair
  // stands in the fields.
  EXPECT_EQ(sent.dimensions.back(), sent.fields.at(0));
  game.Step();
  EXPECT_FALSE(reporter.UserReportForm->IsEnabled());
  EXPECT_TRUE(reporter.ErrorPopup->IsEnabled());
  // Just over the 10 seconds for which the error stays.
  game.Step(10.1f);
  EXPECT_FALSE(reporter.ErrorPopup->IsEnabled());
}

}  // namespace
}  // namespace game
