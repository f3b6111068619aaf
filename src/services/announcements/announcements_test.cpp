/*
 * Plays announcements through in a simulated game, from a link or a direct call to the window that
 * opens, and checks texts, timing and where the buttons lead. The tests edit the live
 * configuration records first and build or request the announcement afterwards, so that it picks
 * up the changes. Time moves on only as the game is stepped, and the waits are chosen around the
 * manager's RETRY_TIMEOUT of 10 seconds.
 */
#include <gtest/gtest.h>

#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "battlepass/windows/ui_battle_pass_notices.h"
#include "core/text/month_and_day.h"
#include "core/text/text.h"
#include "engine/canvas/label.h"
#include "events/gvnt_base.h"
#include "records/events/base.h"
#include "services/announcements/ui_announcements.h"
#include "services/deeplinks/deeplink_retriever.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/test_links.h"
#include "testing/game/test_season.h"
#include "world/quests/story_lock.h"
#include "world/quests/windows/ui_quest_list.h"

namespace game {
namespace {

// Starts each test at home with a player at level 3, which is below the level 21 that the fair
// asks for, so the fair's own window comes up and not the feature.
struct Announcements : testing::Test {
  Announcements() { game.ComeHome(); }

  static std::string TextOf(UIWindowBase& window, const std::string& path) {
    return ReplaceAll(window.Part("pivot/anim/" + path).As<Label>().text, "\u200B", "");  // marks plural forms
  }
  bool OneComes(float seconds) {
    return game.StepUntil([] { return UI::HaveOpenWindowOrDialog(); }, seconds);
  }

  PlayedGame game{GameState{.level = 3, .knows_everything = true, .language = EnumLanguage::en}};
  // A reference into the loaded configuration: what a test writes here is what the next
  // announcement is built from.
  ConfAnnouncement& fair = game.root().conf->Get<ConfAnnouncement>("@announcements/summer_fair");
  const std::string link = LinkToAnnouncement("@announcements/summer_fair");
};

TEST_F(Announcements, TellWhenItBeginsAndWhatIsMissingOneAtATime) {
  // Two links make two announcements, and both have to outlast the restart that follows.
  FollowLink(link);
  FollowLink(link);
  game.root().RestartGame();
  // The first window may open before the way home is finished, so its appearance ends the wait as
  // well.
  game.ComeHomeUnless([] { return UI::Exists<UIAnnouncementWithStartDate>(); });
  auto& window = game.Await<UIAnnouncementWithStartDate>();
  EXPECT_EQ(TextOf(window, "title/text"), "The Summer Fair");
  EXPECT_EQ(TextOf(window, "bottom_message_container/text_start"),
            "Starts " + MonthAndDay(ToDateTime(fair.subject.planned_start_stamp)));
  EXPECT_EQ(TextOf(window, "bottom_message_container/text_enter"), "Reach level 21 and join in!");
  EXPECT_TRUE(window.Part("pivot/anim/illustration")->IsActive());
  game.Press("green_btn");
  game.Step(1);
  // After the button, 1 + 6 seconds fall short of the 10 that must pass between launches; up to 3
  // more reach them.
  EXPECT_FALSE(OneComes(6));
  EXPECT_TRUE(OneComes(3)) << "ten seconds after the first";
}

TEST_F(Announcements, CountDownToTheEndAndAreDroppedAfterIt) {
  // A start at the present moment makes the fair active, so the window with the timer is due and
  // not the one with the date.
  fair.subject.planned_start_stamp = game.now();
  fair.subject.planned_end_stamp = game.now() + 15;
  fair.subject.planned_conditions.at(0).value = 3;  // holds nobody back, so the story's condition speaks
  FollowLink(link);
  auto& window = game.Await<UIAnnouncementWithTimer>();
  EXPECT_EQ(TextOf(window, "bottom_message_container/text_enter"), "Complete 2 more tasks and join in!");
  // The countdown runs for at most 15 seconds; the sixteenth leaves room for the window to finish
  // its animation and close.
  ASSERT_TRUE(game.StepUntil([] { return !UI::Exists<UIAnnouncementWithTimer>(); }, 16));
  EXPECT_GE(game.now(), fair.subject.planned_end_stamp);

  game.Step(2);
  FollowLink(link);
  // With the end past, neither window fits the date. Eleven seconds exceed RETRY_TIMEOUT, so the
  // manager has had its chance to launch the announcement and has dropped it.
  EXPECT_FALSE(OneComes(11));
}

TEST_F(Announcements, OpenTheFeatureItselfWhenItIsOpenToThePlayer) {
  BattlePass& season = RunSeason();
  fair.subject.type = EnumAnnouncementSubjectType::BattlePass;
  fair.subject.proto = season.Info.proto_id;
  // The lock makes the subject refuse, so the first TryShow must fall back to the window with the
  // start date. Once the lock is lifted, the same record must lead straight to the season. TryShow
  // is called directly, which leaves the queue and its delay out.
  season.is_story_lock = true;
  UIAnnouncementHelper::TryShow(Announcement(fair));
  game.Await<UIAnnouncementWithStartDate>();
  game.Press("green_btn");
  game.Step(1);
  season.is_story_lock = false;
  UIAnnouncementHelper::TryShow(Announcement(fair));
  game.Await<UIBattlePassMainBase>();
}

TEST(SeasonAnnouncements, OpenTheSeasonAlsoWhenTheirLinkHasStartedTheGame) {
  PlayedGame game({.level = 20, .knows_everything = true});
  RunSeason();
  game.update = [](Configs& configs) {
    auto& subject = configs.Get<ConfAnnouncement>("@announcements/summer_fair").subject;
    subject.type = EnumAnnouncementSubjectType::BattlePass;
    subject.proto = Configs::ID("@season/post_roads");
  };
  // The link is in place before the restart, so the game finds it while starting and not while
  // already running.
  game.Set(DeeplinkSources::getDeeplink, [] { return LinkToAnnouncement("@announcements/summer_fair"); });
  game.Restart();
  const auto opens = [] { return UI::Exists<UIBattlePassMainBase>(); };
  // The season may open on the way home, in which case ComeHomeUnless returns false, or after
  // arrival. Twelve seconds cover one full RETRY_TIMEOUT.
  EXPECT_TRUE(!game.ComeHomeUnless(opens) || game.StepUntil(opens, 12));
}

TEST(EventAnnouncements, OpenOnlyAnEventThatRunsForThePlayer) {
  PlayedGame game{WithEvent(EnumGvntType::FlowerFest)};
  GvntBase& event = MeetEvent(game, EnumGvntType::FlowerFest);
  auto& fair = game.root().conf->Get<ConfAnnouncement>("@announcements/summer_fair");
  fair.subject.type = EnumAnnouncementSubjectType::Gvnt;
  fair.subject.proto = event.base_config.id;
  using enum EnumGvntStatus;
  // The first two cases differ in the story lock alone, the first and the last two in the status
  // alone, so each reason for refusal is tested by itself.
  for (const auto& [status, is_held_back, opens] :
       {std::tuple(Active, false, true), {Active, true, false}, {Incoming, false, false}, {Finished, false, false}}) {
    event.info.status = status;
    event.is_story_lock = is_held_back;
    EXPECT_EQ(Announcement(fair).subject->IsAllowed(), opens) << int(status) << is_held_back;
  }
}

TEST_F(Announcements, OfTheStoryLockAreLeftOutOnceTheEventIsOver) {
  const Announcement locked(game.root().conf->Get<ConfAnnouncement>("@announcements/story_lock"));
  // The open quest list keeps the screen busy, so the announcement is still waiting when its end,
  // 5 seconds ahead, passes during the 6 second step. Closing everything then frees the screen,
  // and nothing may appear.
  UI::OpenSync<UIQuestList>();
  UIAnnouncementAboutStoryLock::Show(locked, game.now() + 5, true);
  game.Step(6);
  UI::CloseAllImmediately();
  EXPECT_FALSE(game.StepUntil([] { return UI::Exists<UIAnnouncementAboutStoryLock>(); }, 5));
}

TEST_F(Announcements, OfTheStoryLockComeSinglyAndLeadToTheTasks) {
  const Announcement locked(game.root().conf->Get<ConfAnnouncement>("@announcements/story_lock"));
  UIAnnouncementAboutStoryLock::Show(locked, 0, true);
  // The second call comes while the first is on its way, and the third, further down, while the
  // window is open. Both must be ignored, so a single window is found.
  UIAnnouncementAboutStoryLock::Show(locked, 0, true);
  auto& window = game.Await<UIAnnouncementAboutStoryLock>();
  UIAnnouncementAboutStoryLock::Show(locked, 0, false);
  EXPECT_EQ(UI::FindAll<UIAnnouncementAboutStoryLock>().size(), 1u);
  EXPECT_EQ(TextOf(window, "text_container/text"), "The event has started! Complete 2 more tasks and join in!");
  // An end stamp of 0 means that there is nothing to count down to.
  EXPECT_FALSE(window.Part("pivot/anim/time_counter")->IsActive());
  game.Press("green_btn");
  game.Await<UIQuestList>();
  EXPECT_FALSE(StoryLockHelper::is_wnd_active);
}

TEST_F(Announcements, OfASeasonsStoryLockHoldNothingBackWhenARestartCutsThemOff) {
  auto& locked = game.root().conf->Get<ConfAnnouncementStoryLock>("@announcements/story_lock");
  locked.subject.type = EnumAnnouncementSubjectType::BattlePass;
  locked.custom_ui.ui_class = "UIBattlePassIntro";
  StoryLock<ProtoBattlePass> lock(G::self->conf.Get(), &game.inventory());
  UI::OpenSync<UIQuestList>();
  lock.TryShowStoryLockAnnouncement(0, game.DAY, false);  // waits for the list to go
  game.Step(1);
  EXPECT_TRUE(StoryLockHelper::is_wnd_active);
  // Cuts the waiting announcement off before its window has opened. The flag must fall all the
  // same, and the second attempt below must get through to the window.
  UI::CloseAllImmediately();
  game.Step(1);
  EXPECT_FALSE(StoryLockHelper::is_wnd_active);

  lock.TryShowStoryLockAnnouncement(0, game.DAY, false);
  game.Await<UIBattlePassIntro>();
  game.Press("green_btn");
  game.Await<UIQuestList>();
  EXPECT_FALSE(StoryLockHelper::is_wnd_active);
}

TEST(MonthAndDay, IsWrittenAsEachCountryDoes) {
  // One minute before midnight, a shift forward by a time zone would show as June 6.
  for (const auto& [culture, text] : {std::pair("en-US", "June 5"), {"ru-RU", "5 июня"}, {"ja-JP", "6月5日"}})
    EXPECT_EQ(MonthAndDay(DateTime(2025, 6, 5, 23, 59), Culture::Of(culture)), text);
}

}  // namespace
}  // namespace game
