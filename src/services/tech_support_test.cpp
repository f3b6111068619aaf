/*
 * Checks the ways from the game to help and to the store: the support widget, the web page used
 * without it, the problem report form and the store link. The support tests bring the game to its
 * title screen, put fakes in the place of the publisher, the browser or the error log, and read
 * the effects after a step of game time. The page test makes no TestPublisher, and that leaves it
 * without a widget.
 */
#include "services/tech_support.h"

#include <gmock/gmock.h>

#include "services/browser.h"
#include "services/engine_user_reporting.h"
#include "services/ui_app_update.h"
#include "testing/game/played_game.h"
#include "testing/game/test_publisher.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_message.h"

namespace game {
namespace {

using testing::HasSubstr;

TEST(TechSupport, OpensOneWidgetWithOneSnapshotAndForgetsTheUnread) {
  TestPublisher publisher;
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  ITechSupport& support = *game.root().tech_support;
  // Nothing in the test asks for tickets, so the check must have come from the game on its way to
  // the title screen.
  EXPECT_GE(publisher.ticket_checks, 1);
  publisher.delegate->OnNewTickets();
  EXPECT_TRUE(support.HasUnreadResponses());

  // Two requests before a single step must still give one widget and one log entry. The entry
  // holds the pairs given here, and the caller's "Source Placement" stands in it instead of the
  // placement's own name.
  support.Contact(EnumTechSupportPlacement::SettingsScreen, {{"Source Placement", "Attic"}, {"Cat", "asleep"}});
  support.ShowHelpCenter(EnumTechSupportPlacement::SettingsScreen);
  game.Step(0.1f);
  EXPECT_EQ(publisher.widgets_shown, 1);
  EXPECT_FALSE(support.HasUnreadResponses());
  ASSERT_EQ(game.log.size(), 1u);
  EXPECT_THAT(game.log[0].text, testing::AllOf(HasSubstr("[TECH_SUPPORT_UPDATE]: "), HasSubstr("Attic"),
                                               HasSubstr("asleep"), testing::Not(HasSubstr("SettingsScreen"))));
}

TEST(TechSupport, DoesNotWaitForSilentServers) {
  TestPublisher publisher;
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  game.Set(Log::CLIENT_ERR_URL, std::string("https://errors.test/"));
  // The post takes 60 seconds and the test steps only 6, so the widget has to appear while the
  // post is still pending.
  game.Set(Log::post, Log::Post([](std::string, std::string) -> Task<void> { co_await Seconds{60}; }));
  game.root().tech_support->ShowHelpCenter(EnumTechSupportPlacement::SettingsScreen);
  game.Step(6);
  EXPECT_EQ(publisher.widgets_shown, 1);
}

TEST(TechSupport, WithoutTheWidgetOpensItsPageAndIsOfferedOnlyIfThereIsOne) {
  for (const std::string page : {"", "https://help.test/"}) {
    RunningGame game;
    game.Set(Settings::PKIT_SUPPORT_WEB_URL, page);
    std::vector<std::string> pages;
    // The comma expression records the address and then returns true, as a browser that has opened
    // the page.
    game.Set(Browser::system, [&](const std::string& url) { return pages.push_back(url), true; });
    ASSERT_TRUE(game.ReachTitleScreen());
    game.Tap("tuning_btn");
    game.Step(1);
    EXPECT_EQ(game.IsShown("question_btn"), !page.empty());
    // The call goes past the button, which is hidden when there is no page. Then a message has to
    // appear and no address may reach the browser.
    game.root().tech_support->ShowHelpCenter(EnumTechSupportPlacement::TitleScreen);  // as after an error
    game.Step(1);
    EXPECT_EQ(UI::Exists<UIMessage>(), page.empty());
    EXPECT_EQ(pages.size(), page.empty() ? 0u : 1u);
  }
}

TEST(ProblemReport, SaysWhenItCouldNotLeave) {
  PlayedGame game("problem_report");
  FindVisit("problem_report").lead(game);
  game.Press("SubmitButton");
  game.Step(0.1f);
  EXPECT_TRUE(game.IsShown("UserReportErrorPopup"));
  game.Press("CloseButton");
  game.Step(1);
  EXPECT_FALSE(UI::Exists<EngineUserReportingWrapper>());
}

TEST(StoreLink, CountsItsAttemptsAndKeepsItsOwnQuery) {
  RunningGame game;
  game.Set(Settings::STORE_URL, "https://store.test/go?from=game&t=old");
  PrefInt attempts("attempts");
  // The result is dropped, but the call counts, so the next link says attempt=2. There t=old gives
  // way to t=6, while from=game stays in front.
  UIAppUpdate::BuildStoreURL(attempts, 5);
  EXPECT_THAT(UIAppUpdate::BuildStoreURL(attempts, 6),
              testing::MatchesRegex(R"(https://store.test/go\?from=game&attempt=2&pid=[0-9]+&t=6&srcver=[0-9.]+)"));
}

}  // namespace
}  // namespace game
