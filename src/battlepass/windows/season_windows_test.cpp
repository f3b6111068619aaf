/*
 * Runs the windows of a season inside a played game and checks which of them open, what they show
 * and when they close. A test builds its own game, either from plain options, from a season with
 * chosen progress or from a named visit whose lead brings the game to the wanted window. It then
 * opens a window by class name, through the pass or by a press, lets time pass with Step or Await,
 * and looks at the parts on screen. Time has to be stepped because opening and closing are
 * asynchronous.
 */
#include <gtest/gtest.h>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_test.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "battlepass/tickets/ui_golden_ticket.h"
#include "battlepass/windows/ui_battle_pass_all_rewards.h"
#include "battlepass/windows/ui_battle_pass_booster_box.h"
#include "battlepass/windows/ui_battle_pass_guides.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "records/shop/billing.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"
#include "ui/windows/ui_metadata_bundle.h"

namespace game {
namespace {

// Scripts name no season with them. A part that a layout lacks is an error in the log.
TEST(SeasonWindows, ShowTheRunningSeasonWhenTheyAreOpenedByName) {
  PlayedGame game({.level = 26, .knows_everything = true, .has_battle_pass = true});
  game.ComeHome();
  RunSeason().GetProgress().rewards.UpdateRewardsStates(60, G::GetTimeStamp());  // some have to wait
  // Counts the windows that were really opened. A loop that matched nothing would pass without a
  // single check, so the total is compared at the end.
  int count = 0;
  for (const auto& [name, meta] : UIMetadataBundle::Type2Meta()) {
    const WindowClass* const type = WindowClass::Find(name);
    // The table also names windows without a class here and windows that have nothing to do with a
    // season. Both are passed over.
    if (!type || !WindowClass::Of<UIBattlePassBase>().IsAssignableFrom(*type)) continue;
    SCOPED_TRACE(name);
    // Without wait_other_ui = false the request could stand behind whatever else is open, and half
    // a second would not be enough.
    UI::OpenAsync(*type, {.wait_other_ui = false}).Forget();
    game.Step(0.5f);
    EXPECT_TRUE(UI::Find(*type));
    UI::Close(*type, {.immediately = true});
    ++count;
  }
  EXPECT_GT(count, 100);
}

TEST(SeasonWindows, ShowABoxAsItsSeasonSays) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  // Opens the box with the given layout and returns the name of the object made from it. The name
  // is read before CloseSelf, while the window surely exists, and coming home leaves a clean start
  // for the next call.
  const auto look = [&](const std::string& layout) {
    ProtoBattlePass season;
    season.booster_box_ui.prefab = layout;
    UIBattlePassBoosterBox::Show(season, 0, {IInventory::MakeItem(5, 1)}, nullptr, {});
    auto& window = game.Await<UIBattlePassBoosterBox>();
    const std::string name = window.Owner().Name();
    window.CloseSelf();
    game.ComeHome();
    return name;
  };
  EXPECT_EQ(look(""), "battle_pass_lockbox_screen(Clone)");
  EXPECT_EQ(look("ui/daily_quests/daily_quests_lockbox_screen"), "daily_quests_lockbox_screen(Clone)");

  // A class that the program does not have must leave an error in the log and still call and_then.
  // A claim waits for that call, so without it the track would stand still.
  game.ExpectError("UIBoxToCome");
  ProtoBattlePass season;
  season.booster_box_ui.ui_class = "UIBoxToCome";
  bool went_on = false;
  UIBattlePassBoosterBox::Show(season, 0, {IInventory::MakeItem(5, 1)}, nullptr, [&] { went_on = true; });
  game.Step(1);
  EXPECT_TRUE(went_on);
}

// The store's table for the player's country has no ticket, and the season no guide.
TEST(SeasonWindows, HaveNoButtonThatLeadsNowhere) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  // The change has to be in place before Restart, so that the game starts with records that lack
  // both the guide and the ticket's goods.
  season.game.update = [&](Configs& configs) {
    configs.Get<ProtoBattlePass>(season.of.season).guide_general = {};
    // The group is taken out of each billing table, so the result does not depend on which table
    // the player's country selects.
    configs.Foreach<ConfBillingTable>([](ConfBillingTable& table) {
      std::erase_if(table.groups, [](const ConfBillingGroup& group) {
        return group.id == EnumBillingGoodsGroup::SpecialOfferGoldenTicket;
      });
    });
  };
  season.game.Restart();
  season.game.ComeHome();
  const std::uint32_t about_ticket = season.pass().GetProto()->tutorial_lite_id;
  // The lesson is set back to Inactive by hand, so that the check after OpenTrack can tell whether
  // opening the window has started it.
  G::self->tutorial->SetTutorialState(about_ticket, EnumTutorialState::Inactive);
  season.OpenTrack();
  for (const char* button : {"buy_queen_card", "btn_queen_card", "info_btn"})
    EXPECT_FALSE(season.game.IsShown(button)) << button;
  EXPECT_EQ(G::self->tutorial->GetTutorialState(about_ticket), EnumTutorialState::Inactive) << "no lesson speaks of it";

  season.game.ComeHome();
  // The store still sells no ticket, but now the player owns one. The button of an owner must
  // therefore lead to the ticket's window although nothing can be bought.
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);  // bought before
  season.OpenTrack();
  season.game.Press("bought_queen_card/green_btn");
  season.game.Await<UIGoldenTicket>();
}

TEST(SeasonWindows, CallNoRewardOfALaterStepEarned) {
  PlayedGame game("season_alt_advert");
  FindVisit("season_alt_advert").lead(game);
  EXPECT_TRUE(game.IsShown("reward_03")) << "stars";
  EXPECT_FALSE(game.IsShown("reward_04")) << "coins, two steps ahead";
  game.Press("info_btn");
  game.Await<UIBattlePassGuideGoldTicket>();
}

TEST(SeasonWindows, PromiseTheSuperPrizeToWhoHasTheMedalsForIt) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  // The states of the steps are set once, before the loop. The two rounds differ just in the
  // medals of the inventory: with 0 the text must not name the super prize, with 20 it must.
  season.track().UpdateRewardsStates(200, 0);
  for (const int medals : {0, 20}) {
    season.game.inventory().SetTotalAmount(season.track().GetMedalProtoId(), medals);
    UI::OpenAsync(WindowClass::Named("UIBattlePassEaster22GoldenTicketAdvertise")).Forget();
    season.game.Await<UIBattlePassGoldenTicketBase>();
    EXPECT_EQ(season.game.Text("text_limit").find("супер-приз") != std::string::npos, medals == 20);
    season.game.ComeHome();
  }
}

// A moving avatar is a small layout, and needs no icon.
TEST(SeasonWindows, ShowAMovingAvatarAmongAllRewards) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  auto& avatar = G::self->conf->Get<ProtoBattlePassPlayerAvatar>("@item/battle_pass/avatar/post_roads");
  avatar.icon_display_mode = EnumIconDisplayMode::InstantiatePrefab;
  avatar.icon = "";
  avatar.main_ui_icon = "kit/heading";
  UIBattlePassAllRewards::Open({IInventory::MakeItem(avatar.id, 1)}, {});
  const Place slot = season.game.Await<UIBattlePassAllRewards>().Part(
      "plate_anchor/plate_anim/reward_layouts/layout_01/reward_01/reward_01");
  // The one child is the small layout that was put into the placeholder. None would mean that the
  // avatar was treated as a plain picture.
  EXPECT_EQ(slot["icon_placeholder"]->ChildCount(), 1);
}

TEST(SeasonWindows, GoOnFromARewardWhereverThePlayerTaps) {
  PlayedGame game("season_reward");
  FindVisit("season_reward").lead(game);
  // The tap lands on the icons and not on a button, and still has to close the window.
  game.Tap("reward_icons");
  game.Step(1);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST(SeasonWindows, SellNoTimeThatIsOver) {
  PlayedGame game("season_skip_time");
  FindVisit("season_skip_time").lead(game);
  ASSERT_TRUE(UI::Exists<UIBattlePassGoldenTicketBase>());
  // After one hour three rewards still wait, and the open window has to count them anew. After
  // four more, five in all, no wait is left to sell and the window must have closed by itself.
  game.MoveCalendar(PlayedGame::HOUR);
  game.Step(2);
  EXPECT_EQ(game.Text("window/rewards/text"), "Доступно наград с тайм-аутом: 3");
  game.MoveCalendar(4 * PlayedGame::HOUR);
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UIBattlePassGoldenTicketBase>());
}

// It has ended between the player's tap and the window.
TEST(SeasonWindows, OpenWhatThePlayerDidNotWaitFor) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.EarnAll();
  season.pass().OpenMainUI();
  season.game.Await<UIBattlePassMainBase>();
  // Back is pressed as soon as the window is there, before its queue has had time to open the
  // steps. OnClose has to open them instead, which is why nothing may be ready to unlock
  // afterwards.
  UI::HandleAndroidBackButton();
  season.game.Step(1);
  EXPECT_FALSE(season.track().HasRewardsReadyToUnlock(season.track().GetMedalAmount(), G::GetTimeStamp()));
}

TEST(SeasonWindows, DoNotOpenForAWaitThatIsOver) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.pass().OpenGoldenTicketSkipTimeUI({});
  // It does not matter whether the window never opens or closes at once. Two seconds later the
  // player must be at home.
  season.game.Step(2);
  EXPECT_TRUE(season.game.IsAtHome()) << season.game.OpenWindows();
}

TEST(SeasonWindows, CloseWithoutASeason) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  for (const char* name : {"UIBattlePassCircus21", "UIBattlePassEaster22", "UIBattlePassIntro", "UIGoldenTicket",
                           "UIBattlePassGuideGeneral"}) {
    SCOPED_TRACE(name);
    // The error is expected anew for each name, since every one of these windows looks for the
    // season itself and closes when there is none.
    game.ExpectError("No season runs");
    UI::OpenAsync(name, {.wait_other_ui = false}).Forget();
    game.Step(2);
    EXPECT_FALSE(UI::Find(WindowClass::Named(name)));
  }
}

}  // namespace
}  // namespace game
