// Live events as the player meets them, in the whole game.
#include <gmock/gmock.h>

#include <algorithm>
#include <map>

#include "battlepass/battle_pass_hub.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "engine/canvas/label.h"
#include "engine/canvas/scroll_view.h"
#include "engine/device/preferences.h"
#include "events/gvnt_capabilities.h"
#include "events/gvnt_hub.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/progress/gvnt_special_progress.h"
#include "events/tmnt/ui_gvnt_tmnt.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/ui_gvnt_base.h"
#include "match3/flow/level_sequence.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/result/ui_m3_victory.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_manager.h"
#include "records/enum_names.h"
#include "records/events/currency_events.h"
#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"
#include "records/match3/failed_bubble.h"
#include "records/net/gvnt_calls.h"
#include "records/offers/base.h"
#include "records/progression/global_quests.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "script/runtime/conditions.h"
#include "shop/offers/windows/events/ui_gvnt_prolong.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_tmnt.h"
#include "testing/game/with_everything.h"
#include "testing/gateway/live_events_service.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/windows/active_window.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumGvntStatus;

// One event is taken through four situations in turn: announced, ended by the servers while bought
// time runs, unheard of because syncs are refused, and gone from the schedule. The order matters,
// as each part starts from the state the one before has left.
TEST(LiveEvents, FollowTheServersAndTheTimeThatWasBought) {
  PlayedGame game({.level = 30, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::SlaggersBirthday, 3 * game.DAY);
                   }});
  auto& servers = game.gateway.Get<LiveEventsService>();
  const auto find = [] { return G::self->gvnt_hub->FindAvailable(EnumGvntType::SlaggersBirthday); };
  const auto becomes = [&](EnumGvntStatus status) {
    return game.StepUntil([&] { return find() && find()->info.status == status; }, 70);
  };
  ASSERT_TRUE(becomes(Active));
  // The tolerance leaves room for the time that went by while the event was arriving.
  EXPECT_NEAR(find()->SecondsLeft(), 3 * game.DAY, 60);

  game.ComeHome();  // it has been shown, and need not last longer for that
  servers.End(servers.events[0]);
  // Set before the next step, so the game learns of the servers' end and of the bought hour
  // together and has no moment in which the event is over.
  find()->progress().SetProlongTime(3600);
  game.Step(35);
  EXPECT_EQ(find()->info.status, Active) << "the player has bought another hour";
  // Taking the bought time away leaves only the servers' end, which has already come, so the
  // status has to turn to Finished without any new word from them.
  find()->progress().prolong_ftime = 0;
  EXPECT_TRUE(becomes(Finished));

  // A refused sync and an empty schedule are different things. The refusals must leave the event
  // in the hub; only the emptied list further down, which does get through, may remove it.
  game.gateway.Next<RPC_GVNT_SYNC>(Mishap::Refused(), 2);
  game.Step(65);
  EXPECT_NE(find(), nullptr) << "who hears nothing keeps what was announced";
  servers.events.clear();
  // Endings wait for the player's attention. Without refilling it the rounds below could run out
  // with the event still there.
  G::self->ui_attention->Regen();
  for (int i = 0; i < 5 && find(); ++i) {  // it stays until the player has seen its end
    game.ComeHome();
    game.Step(35);
  }
  EXPECT_EQ(find(), nullptr);
}

// The event is allowed, but MeetEvent is left out on purpose, so its welcome has not been played.
// The level window must then lack the card that PromiseNoCurrencyThatNothingIsLeftFor does find
// there for an event that was met.
TEST(LiveEvents, PromiseTheirCurrencyOnlyToWhoHasMetThem) {
  PlayedGame game(WithEvent(EnumGvntType::Christmas));
  const auto comes = [] { return G::self->gvnt_hub->FindAllowed(EnumGvntType::Christmas) != nullptr; };
  ASSERT_TRUE(game.StepUntil(comes, 30));
  game.Press("play_btn");
  game.Step(2);
  EXPECT_FALSE(game.IsShown("card_anchor_left"));
}

// The event is announced and ended before the game starts, so the player first hears of it when it
// is over. It has to reach its finished state by itself, and windows_seen, which gathers every
// window since the start, shows that no offer of more time came on the way.
TEST(LiveEvents, SellNoMoreTimeToWhoHasNeverMetThem) {
  PlayedGame game({.level = 50,
                   .knows_everything = true,
                   .with_server = true,
                   .has_offers = true,
                   .before_start = [](PlayedGame& game) {
                     auto& servers = game.gateway.Get<LiveEventsService>();
                     servers.End(servers.Announce(EnumGvntType::Easter21));
                   }});
  const auto find = [] { return G::self->gvnt_hub->FindAvailable(EnumGvntType::Easter21); };
  EXPECT_TRUE(game.StepUntil([&] { return find() && find()->progress().HasBeenFinished(); }, 60));
  EXPECT_FALSE(game.windows_seen.contains("UIGvntProlongWithDecor"));
}

TEST(LiveEvents, GoOnWhenOneOfThemFails) {
  PlayedGame game({.level = 60, .knows_everything = true, .with_server = true});
  // A wrong reference in rewards spoils the progress of this one event, which the two expected
  // errors report. It takes effect with the Restart below. The spoilt event is announced first, so
  // a hub that gave up at the failure would not get to the second.
  game.update = [](Configs& configs) { configs.Get<ConfGvntMahjongGame>("@gvnt/mahjong_boat_club22").rewards = 1; };
  game.ExpectError("can't create progress conf");
  game.ExpectError("it can't be held");
  for (const auto type : {EnumGvntType::MahjongBoatClub22, EnumGvntType::SlaggersBirthday})
    game.gateway.Get<LiveEventsService>().Announce(type, 3 * game.DAY);
  game.Restart();
  const GvntHub& hub = *G::self->gvnt_hub;
  EXPECT_TRUE(game.StepUntil([&] { return hub.FindAvailable(EnumGvntType::SlaggersBirthday); }, 70));
  EXPECT_FALSE(hub.FindAvailable(EnumGvntType::MahjongBoatClub22));
}

// TwoEvents run at once, as when the player has bought more time for the first.
struct TwoEvents : PlayedGame {
  TwoEvents(EnumGvntType first, EnumGvntType second)
      : PlayedGame({.level = 50, .knows_everything = true, .with_server = true}) {
    // Each event is announced, given time to arrive and met before the next is announced, so the
    // order of the arguments is the order in which the player meets them. The emptied start
    // condition keeps the configs' own demands from holding either back.
    for (const EnumGvntType type : {first, second}) {
      G::self->conf->Get<ConfGvntBase>(UIGvntHelper::GetGvntConfByType(type, *G::self->conf)->id).start_condition = {};
      gateway.Get<LiveEventsService>().Announce(type);
      Step(35);
      MeetEvent(*this, type);
    }
  }
};

TEST(LiveEvents, EachShowWhatALevelHasBrought) {
  using enum EnumGvntType;
  // Both orders are played, since what is shown after a level must not depend on which event was
  // met first. The counter and the win streaks window have to come after the same level.
  for (const auto& [first, second] : {std::pair{Christmas22, Christmas}, {Christmas, Christmas22}}) {
    TwoEvents game(first, second);
    game.OpenLevel();
    game.WinOnBoard();
    EXPECT_TRUE(game.IsShown("seed_counter_anchor"));
    game.PressBack();
    EXPECT_TRUE(game.WaitFor("UIGvntWinStreaksReward"));
    game.ComeHome();
  }
  // Here both windows are looked up in windows_seen, because WinLevel goes through them and they
  // are closed by the time it returns.
  TwoEvents fields(MahjongBoatClub22, Easter21);
  fields.WinLevel();
  EXPECT_TRUE(fields.windows_seen.contains("UIGvntMahjongWinStreaksReward"));
  EXPECT_TRUE(fields.windows_seen.contains("UIGvntAttemptsReward"));
}

TEST(LiveEvents, WarnOfWhatEitherLosesWithALevel) {
  TwoEvents game(EnumGvntType::Christmas22, EnumGvntType::DarkCastle21);
  // The warning has two forms and players are divided between them. Turning this config off
  // settles on one, so the outcome does not hang on the group the test player falls into.
  G::self->conf->Get<ConfUIM3FailedBubble>("@ui_m3_failed_bubble").enabled = false;
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->UserGiveUp();
  game.Await<UIM3Quit>();
  // The first press does not leave the level yet but brings up what would be lost. In
  // HaveNothingAtStakeInLevelsThatDoNotCount the same press closes UIM3Quit at once.
  game.Press("btn2");
  game.Step(1);
  EXPECT_TRUE(game.IsShown("failed_bubble_pirate21")) << "the castle's tasks count for more at the first attempt";
}

// Its window won't open again, so nobody could take the turns.
TEST(LiveEvents, SayNothingOfWhatALevelHasBroughtTooLate) {
  PlayedGame game{WithEvent(EnumGvntType::MahjongBoatClub22)};
  MeetEvent(game, EnumGvntType::MahjongBoatClub22);
  game.SkipBonusLevels();
  for (const bool is_late : {false, true}) {
    // The list grows over the whole game. Left uncleared, the window of the first round would
    // still be in it and fail the late one.
    game.windows_seen.clear();
    game.OpenLevel();
    // The calendar moves after the level was opened, so the event was running when the level began
    // and is over when it is won.
    if (is_late) game.MoveCalendar(3 * game.DAY);
    game.WinOpenLevel();
    EXPECT_EQ(game.windows_seen.contains("UIGvntMahjongWinStreaksReward"), !is_late);
  }
}

TEST(LiveEvents, KeepTheirIconsWhileTheTimeThatWasBoughtRuns) {
  TwoEvents game(EnumGvntType::MahjongBoatClub22, EnumGvntType::Easter21);
  // Without bought time, the event met first has no icon beside the later one. Once SetProlongTime
  // gives it a day both icons must be there, and a press on the first has to lead to its own
  // window, not to that of the newer event.
  EXPECT_FALSE(game.IsShown("mahjong_boat_club22"));
  G::self->gvnt_hub->FindAllowed(EnumGvntType::MahjongBoatClub22)->progress().SetProlongTime(game.DAY);
  game.Step(1);
  EXPECT_TRUE(game.IsShown("easter21"));
  game.Press("mahjong_boat_club22/icon_btn");
  EXPECT_TRUE(game.WaitFor("UIGvntMahjongField"));
}

// A lesson opens the window of the event that runs, and waits for its own.
TEST(LiveEvents, TeachOneAfterTheOtherWhenTwoBegin) {
  PlayedGame game({.level = 50, .with_server = true});
  auto& servers = game.gateway.Get<LiveEventsService>();
  GvntInfo& early = servers.Announce(EnumGvntType::Christmas22);
  // Held back as Incoming until the other event has been announced and had time to arrive. The one
  // announced first thus begins last, while the player, who has not come home yet, has been taught
  // neither.
  early.status = Incoming;
  game.Step(35);
  servers.Announce(EnumGvntType::SlaggersBirthday);
  game.Step(35);
  early.status = Active;
  const auto is_taught = [](EnumGvntType type) {
    const GvntBase* const event = G::self->gvnt_hub->FindAllowed(type);
    return event && GvntExtensions::IsTutorialComplete(*event);
  };
  // The loop watches only the event that began last. That the other was taught as well is left to
  // the second check below it. Attention is refilled in each round so that a lesson is not put off
  // for lack of it.
  for (int i = 0; i < 6 && !is_taught(EnumGvntType::Christmas22); ++i) {
    game.Step(35);
    G::self->ui_attention->Regen();
    game.ComeHome();
  }
  EXPECT_TRUE(is_taught(EnumGvntType::Christmas22));
  EXPECT_TRUE(is_taught(EnumGvntType::SlaggersBirthday));
}

// The second round adds a session in which the event can't even be built from its config. What the
// player had collected must outlast that session and still be paid out when the config is whole
// again.
TEST(LiveEvents, PayWhatIsLeftAlsoWhenTheServersHaveForgottenThem) {
  for (const bool fails_at_first : {false, true}) {
    SCOPED_TRACE(fails_at_first);
    PlayedGame game({.level = 30, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                       game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::SlaggersBirthday, 3 * game.DAY);
                     }});
    MeetEvent(game, EnumGvntType::SlaggersBirthday);
    game.inventory().Add(EnumStock::GVNT_ELEPHANT, 60);
    const std::int64_t money = game.Has(EnumStock::MONEY);
    game.gateway.Get<LiveEventsService>().events.clear();
    // The sync is started without waiting for it, and the step after it lets the emptied schedule
    // arrive while the currency is still in the inventory.
    G::self->gvnt_hub->Sync(false).Forget();
    game.Step(1);
    if (fails_at_first) {
      // Spoils the config for one session only. The hook is taken off again before the next
      // Restart, which then loads the proper rewards.
      game.update = [](Configs& configs) { configs.Get<ConfGvntBase>("@gvnt/birthday").rewards = 1; };
      game.ExpectError("progress");
      game.ExpectError("it can't be held");
      game.Restart();
      game.ComeHome();
      game.update = nullptr;
    }
    game.Restart(5 * game.DAY);
    const auto is_gone = [] { return !G::self->gvnt_hub->FindAvailable(EnumGvntType::SlaggersBirthday); };
    for (int i = 0; i < 5 && !is_gone(); ++i) {
      game.ComeHome();
      game.Step(35);
    }
    EXPECT_TRUE(is_gone());
    // Both halves are needed: more money shows that the leftover currency was paid for, and the
    // zero below shows that it was taken, so it can't be paid for again.
    EXPECT_GT(game.Has(EnumStock::MONEY), money);
    EXPECT_EQ(game.Has(EnumStock::GVNT_ELEPHANT), 0);
  }
}

TEST(LiveEvents, InviteNobodyToPlayForATournamentThatEndsWithThem) {
  GameState state = WithEvent(EnumGvntType::SlaggersBirthday);
  state.with_server = true;
  PlayedGame game(std::move(state));
  GvntBase& event = MeetEvent(game, EnumGvntType::SlaggersBirthday);
  PlayedTmnt::Announce(game, EnumTmntType::Gvnt);
  PlayedTmnt::Sync(game);
  event.ui_actions.Tmnt(*G::self->tmnt_hub->FindAllowed<TmntGvnt>());
  game.Await<UIGvntTmnt>();
  // Seen here first, so that its absence later means that the end of the event took it away from
  // the open table, and not that it was missing from the beginning.
  EXPECT_TRUE(game.IsShown("table_right_btn_copy"));
  game.MoveCalendar(3 * game.DAY);
  game.Step(1);
  EXPECT_FALSE(game.IsShown("table_right_btn_copy"));
}

TEST(LiveEvents, OpenTheTableOfTheirTournamentAtThePlayersRow) {
  GameState state = WithEvent(EnumGvntType::SlaggersBirthday);
  state.with_server = true;
  PlayedGame game(std::move(state));
  const GvntBase& event = MeetEvent(game, EnumGvntType::SlaggersBirthday);
  PlayedTmnt::Announce(game, EnumTmntType::Gvnt);
  PlayedTmnt::Sync(game);
  game.inventory().Add(EnumStock::GVNT_ELEPHANT, 1);  // the last place
  event.ui_actions.Tmnt(*G::self->tmnt_hub->FindAllowed<TmntGvnt>());
  const Place list = game.Await<UIGvntTmnt>().Part("top_anchor/top_anim/shelf_container/list_scroll_view");
  // One piece of currency puts the player in the last row. The list must therefore open scrolled
  // to its very end, which is where the vertical position is 0.
  EXPECT_EQ(list.As<engine::ScrollView>().NormalizedPosition().y, 0);
}

// The tournament pays the player's place once, and the event goes on to the end that the servers have moved.
TEST(LiveEvents, HoldATournamentOfWhatIsCollected) {
  PlayedGame game({.level = 40, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::SlaggersBirthday, 4 * game.DAY);
                     PlayedTmnt::Announce(game, EnumTmntType::Gvnt);
                   }});
  auto& tournaments = game.gateway.Get<TournamentsService>();
  MeetEvent(game, EnumGvntType::SlaggersBirthday).ui_actions.Shop();  // which says nothing of the tournament at first
  game.ComeHome();
  game.WinLevel();
  game.ComeHome();
  game.inventory().Add(EnumStock::GVNT_ELEPHANT, 60);
  const auto find = [] { return G::self->gvnt_hub->FindAvailable(EnumGvntType::SlaggersBirthday); };
  find()->ui_actions.Shop();
  game.Press("table_right_btn_copy");
  auto& table = game.Await<UIGvntTmnt>();
  // The count goes by children, whether they are shown or not, so the two row templates kept in
  // the list are part of the sum.
  EXPECT_EQ(table.Part("top_anchor/top_anim/shelf_container/list_scroll_view/viewport/content/list")->ChildCount(),
            2 + int(TournamentsService::OPPONENTS) + 1)
      << "two templates, the opponents and the player";
  game.ComeHome();

  const std::int64_t money = game.Has(EnumStock::MONEY);
  tournaments.End(tournaments.tournaments.at(1));
  PlayedTmnt::Sync(game);
  const auto is_paid = [] { return UI::Exists<UITmntRewardCongrats>(); };
  // ComeHomeUnless returns false when its condition stops it on the way, so false here means that
  // the window with the tournament's reward has come up.
  EXPECT_FALSE(game.ComeHomeUnless(is_paid));
  // The game is killed with the reward window still open. The exact sum below catches both
  // mistakes: a balance of 1000 has to become 1300, not stay at 1000 because the reward was lost,
  // nor reach 1600 because it was paid again at the next start.
  game.Kill();
  game.ComeHome();
  game.Step(65);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 300);

  // The servers bring the end forward from four days to one hour. The running event has to take
  // over the new time, and only then is the calendar moved past it.
  game.gateway.Get<LiveEventsService>().events[0].ftime = game.now() + std::uint32_t(game.HOUR);
  EXPECT_TRUE(game.StepUntil([&] { return find()->SecondsLeft() <= game.HOUR; }, 70));
  game.MoveCalendar(game.HOUR);
  for (int i = 0; i < 3 && !find()->progress().HasBeenFinished(); ++i) {
    game.Step(35);
    game.ComeHome();
  }
  EXPECT_TRUE(find()->progress().HasBeenFinished());
  EXPECT_EQ(game.Has(EnumStock::GVNT_ELEPHANT), 0);
}

// The device's clock is ahead of the servers' by more days than an ending is worth showing.
TEST(LiveEvents, SellTwoMoreDaysWhenTheServersEndThem) {
  PlayedGame game({.level = 50, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     // Only the servers' clock is turned back by three days; the device keeps its
                     // own. It is set before the event is announced, so the game meets the
                     // difference from its first sync on.
                     game.gateway.now = [] { return std::uint32_t(PlayedGame::now() - 3 * PlayedGame::DAY); };
                     game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::Easter21, 4 * game.DAY);
                   }});
  auto& servers = game.gateway.Get<LiveEventsService>();
  MeetEvent(game, EnumGvntType::Easter21);
  const auto find = [] { return G::self->gvnt_hub->FindAvailable(EnumGvntType::Easter21); };
  G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/gvnt/easter21/prolong").start_condition =
      vexa::Reference("offers", "mail_is_over");
  servers.End(servers.events[0]);
  ASSERT_TRUE(game.StepUntil([&] { return find()->info.status == Finished; }, 70));
  LevelSequence& levels = *G::self->m3_levels->GetMainSequence();
  const std::int32_t level = levels.GetCurrentLevelIndex();
  game.SkipBonusLevels();
  // Puts the player past the last level for one check. The index saved above is put back right
  // after it, since the offer further down depends on levels being left to play.
  levels.SetLevel(levels.GetLevelsCount());
  EXPECT_FALSE(UIGvntHelper::CanBeProlonged(*find(), false)) << "no level is left that would bring anything";
  levels.SetLevel(level);
  const std::uint32_t bird = Configs::ID("@item/festive/gate_mail");
  // One is added and one spent, which leaves 0 in stock after the item has been owned. That must
  // not make more time worth selling, while the single one added afterwards, and kept, must.
  game.inventory().Add(bird, 1);
  game.inventory().Spend(bird, 1);
  EXPECT_FALSE(UIGvntHelper::CanBeProlonged(*find(), false)) << "what was taken back comes again by itself";
  game.inventory().Add(bird, 1);
  const auto is_offered = [] { return UI::Exists<UIGvntProlong>(); };
  for (int i = 0; i < 3 && !is_offered(); ++i) game.ComeHomeUnless(is_offered);
  game.Await<UIGvntProlong>();
  game.ExpectError("Suspicious payment - empty rewards");  // it brings time
  // The next syncs are refused before the purchase is made, so the status and the time checked
  // below can only come from the purchase itself.
  game.gateway.Next<RPC_GVNT_SYNC>(Mishap::Refused(), 2);
  game.Press("offer_anchor/offer_anim/btn");
  game.Await<UIBillingResultBase>();
  game.ComeHome();
  EXPECT_EQ(find()->info.status, Active) << "also while the servers don't say so";
  EXPECT_GE(find()->SecondsLeft(), 2 * game.DAY) << "as was sold";

  game.gateway.Next<RPC_GVNT_SYNC>(Mishap::Refused(), 2);
  // Two days were sold. After one day away the event still runs, from what was saved, as the
  // servers are silent again. The Restart by two more days makes three in all, which is past the
  // end.
  game.Kill(game.DAY);
  game.ComeHome();
  EXPECT_EQ(find()->info.status, Active);
  // Cleared so that the window looked for below belongs to the second end, and not to the one
  // before the purchase.
  game.windows_seen.clear();
  game.Restart(2 * game.DAY);
  EXPECT_TRUE(game.ComeHomeUnless(is_offered)) << "it is sold once";
  EXPECT_EQ(find()->info.status, Finished);
  EXPECT_TRUE(game.windows_seen.contains("UIGvntLoseConfirmation")) << "the player is told of this end, too";
}

TEST(LiveEvents, LastNoLongerForAClockThatWasAhead) {
  PlayedGame game(WithEvent(EnumGvntType::SlaggersBirthday));
  // The event lives through a start with the clock 30 days ahead, and then the clock goes back. An
  // end reckoned from the later date would now leave about 30 days too many, so the time left is
  // held against min_duration.
  game.Restart(30 * game.DAY);
  game.ComeHome();
  game.Restart(-30 * game.DAY);
  game.ComeHome();
  const GvntBase& event = *G::self->gvnt_hub->FindAvailable(EnumGvntType::SlaggersBirthday);
  EXPECT_TRUE(event.progress().HasPrepared());
  EXPECT_LE(event.SecondsLeft(), event.base_config.min_duration);
}

TEST(LiveEvents, HaveNothingAtStakeInLevelsThatDoNotCount) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  MeetEvent(game, EnumGvntType::Christmas);
  G::self->conf->Get<ConfUIM3FailedBubble>("@ui_m3_failed_bubble").enabled =
      false;  // half of the players have the other
  game.WinLevel();
  auto& horoscope = *G::self->mesa_manager->Get<MesaHoroscope>();
  horoscope.Start(0);
  // The level comes from the horoscope's own sequence and not from the main one. The Christmas
  // event is running and has been played for, yet giving up this level takes nothing from it, so
  // there is nothing to warn of.
  G::self->idle_mode->PlayM3(horoscope.m3_gameplay->level_sequence());
  game.EnterLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->UserGiveUp();
  game.Await<UIM3Quit>();
  game.Press("btn2");
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UIM3Quit>()) << "it warns of lanterns that are lost with the level";
}

TEST(LiveEvents, PromiseNoCurrencyThatNothingIsLeftFor) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
  // Gives enough to claim rewards until ClaimNextReward returns null. Each reward is added by
  // hand, as the windows that would do it are passed over. The special progress is then emptied in
  // the same way.
  game.inventory().Add(EnumStock::GVNT_CANDYCANE, 120);
  while (const auto* const reward = event.progress().ClaimNextReward()) game.inventory().Add(*reward);
  game.inventory().Add(EnumStock::GVNT_CANDYCANE_SPECIAL, 70);
  game.inventory().Add(event.hub.special_progress->GetProgress(event).ClaimReachedRewards());
  for (const bool is_last_day : {false, true}) {
    // With all rewards claimed the card still shows in the first round, as the event goes on. In
    // the second the automatic extra time of 60 has been set, and the card must be gone. GetEnd
    // carries that time into ftime before the window is opened.
    if (is_last_day) event.progress().SetAutoProlongTime(60);
    event.info.ftime = event.progress().GetEnd(event.info.ftime);
    game.ComeHome();
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    EXPECT_EQ(game.IsShown("card_anchor_left"), !is_last_day);
  }
}

// The player goes from one level straight into the next, while the icon in the house counts them together.
TEST(LiveEvents, TellAfterEachLevelWhatThatOneHasPaid) {
  PlayedGame game{WithEvent(EnumGvntType::SlaggersBirthday)};
  MeetEvent(game, EnumGvntType::SlaggersBirthday);
  game.OpenLevel();
  for (const bool is_last : {false, true}) {
    // Taken anew for each level. If the first pays 10 and the second 12, the second summary has to
    // say 12; one that counted on from the first would say 22.
    const std::int64_t before = game.Has(EnumStock::GVNT_ELEPHANT);
    game.PlayToTheEnd(6);
    game.WinOnBoard();
    auto& summary = game.Await<UIM3SimpleVictorySummary>();
    EXPECT_EQ(summary.Part("counters_conteiner/seed_counter_anchor/seed_counter_anim/text_counter").As<Label>().text,
              std::to_string(game.Has(EnumStock::GVNT_ELEPHANT) - before));
    if (is_last) break;
    game.Press("play_btn");
    game.EnterLevel();
  }
}

// A player who has just been shown other windows is asked later.
TEST(LiveEvents, KeepWhatWasCollectedUntilThePlayerIsAskedWhetherHeIsDone) {
  PlayedGame game{WithEvent(EnumGvntType::SlaggersBirthday)};
  const GvntBase& event = MeetEvent(game, EnumGvntType::SlaggersBirthday);
  game.inventory().Add(EnumStock::GVNT_ELEPHANT, 60);
  // Read back instead of assuming 60, since the player may have been given some on meeting the
  // event.
  const std::int64_t collected = game.Has(EnumStock::GVNT_ELEPHANT);
  // With no attention left the ending can't be put before the player. Time is up, but the currency
  // stays and nothing is confirmed. After Regen the confirmation, the finish and the loss of the
  // currency have to come together.
  G::self->ui_attention->attention = 0;
  game.MoveCalendar(3 * game.DAY);
  game.Step(40);
  ASSERT_TRUE(GvntExtensions::IsFinishedOrTimedOut(event));
  EXPECT_EQ(game.Has(EnumStock::GVNT_ELEPHANT), collected);
  EXPECT_FALSE(event.progress().is_ending_confirmed);

  G::self->ui_attention->Regen();
  for (int i = 0; i < 3 && !event.progress().HasBeenFinished(); ++i) {
    game.Step(35);
    game.ComeHome();
  }
  EXPECT_TRUE(event.progress().is_ending_confirmed);
  EXPECT_TRUE(event.progress().HasBeenFinished());
  EXPECT_EQ(game.Has(EnumStock::GVNT_ELEPHANT), 0);
}

// Without a server, events follow the sample's own plan.
TEST(LiveEvents, ComeOneAfterAnother) {
  PlayedGame game({.level = 60, .knows_everything = true, .before_start = [](PlayedGame&) {
                     // Preferences are kept apart from the game state given above, so a value from
                     // an earlier run could make the plan start somewhere in the middle.
                     engine::Preferences::Get().Delete("GvntScheduleDemo_CurrentBP");
                   }});
  const auto current = [] {
    const GvntBase* const event = G::self->gvnt_hub->GetActive();
    return event ? event->info.type : EnumGvntType::None;
  };
  // A copy, since the game is restarted several times while the loop goes through the list.
  const std::vector<ConfGvntDemo> in_order = G::self->gvnt_hub->config().demo_gvnts;
  for (const ConfGvntDemo& next : in_order) {
    // An entry of the plan without a config can't be held, so waiting for it would only fail the
    // test.
    if (!UIGvntHelper::GetGvntConfByType(next.gvnt_type, *game.root().conf)) continue;
    ASSERT_TRUE(game.StepUntil([&] { return current() == next.gvnt_type; }, 130))
        << int(current()) << " instead of " << int(next.gvnt_type);
    // Three days pass between visits, and four visits are the limit. If an event outstays them,
    // the wait for the next one fails and names both.
    for (int visits = 0; visits < 4 && current() == next.gvnt_type; ++visits) {  // its time counts once it is seen
      game.ComeHome();
      game.Restart(3 * game.DAY);
      game.ComeHome();
    }
  }
  game.Step(70);
  EXPECT_EQ(current(), EnumGvntType::None);
  const auto& season = game.root().conf->Get<ProtoBattlePass>("@season/post_roads");
  EXPECT_TRUE(CheckVEXACondition(season.start_condition)) << "seasons wait for one more event";
}

// By the sample's own plan, for a player who comes once a day.
TEST(LiveEvents, NeverEndInOneNightWithASeason) {
  GameState state = WithEverything(50);
  state.knows_everything = true;
  state.gets_gifts = state.has_mini_events = false;
  PlayedGame game(std::move(state));
  // True between the moment an event's time is up and the moment the player has been through its
  // end, and only for an event whose welcome was seen. This is looked at once a day, before
  // anything is played.
  const auto waits_for_its_end = [](const GvntBase* event) {
    return event->progress().HasSeenIntro() && !event->progress().HasBeenFinished() &&
           GvntExtensions::IsFinishedOrTimedOut(*event);
  };
  int events = 0, seasons = 0;
  for (int day = 0; day < 6; ++day) {
    const bool has_event = std::ranges::any_of(G::self->gvnt_hub->available, waits_for_its_end);
    const bool has_season = G::self->battle_pass_hub->FindFinishedWithoutOutro() != nullptr;
    EXPECT_FALSE(has_event && has_season) << "on day " << day;
    events += has_event;
    seasons += has_season;
    for (int levels = 0; levels < 2; ++levels) {
      game.ComeHome();
      game.SkipBonusLevels();
      game.WinLevel();
    }
    game.ComeHome();
    game.Restart(game.DAY);
  }
  // The loop would also be content with six days in which nothing ended. These two counts make
  // sure that both kinds of ending did occur, and on different days.
  EXPECT_GT(events, 0);
  EXPECT_GT(seasons, 0);
}

TEST(LiveEvents, LeaveWhoIsToSkipThemAlone) {
  PlayedGame game(WithEvent(EnumGvntType::Pirate21));
  MeetEvent(game, EnumGvntType::Pirate21);
  auto& own = G::self->conf->Get<ConfGvntCollectingCurrency>("@gvnt/birthday");
  own.is_individual = true;
  own.duration = std::uint32_t(game.DAY);
  own.start_condition = {};
  // Borrowed from a daily quest of the pirate event, which this player is in the middle of, so the
  // birthday event has a condition for being skipped that already holds.
  own.skip_condition = G::self->conf->Get<ConfGlobalQuest>("@gvnt/pirate21/quest/daily").start_condition;
  G::self->conf->Get<ConfGvnt>("@gvnt").individual = {own.id};
  ASSERT_TRUE(game.StepUntil([] { return G::self->gvnt_hub->FindAvailable(EnumGvntType::SlaggersBirthday); }, 70));
  game.Step(70);
  const GvntBase& event = *G::self->gvnt_hub->FindAvailable(EnumGvntType::SlaggersBirthday);
  // A skipped event does appear in the hub, but goes straight to Finished. HasBeenStarted stays
  // false, which tells it from one that was played to its end.
  EXPECT_EQ(event.info.status, Finished);
  EXPECT_FALSE(event.progress().HasBeenStarted());
}

// LiveEvent plays a kind of each family from its welcome to its end.
class LiveEvent : public testing::TestWithParam<EnumGvntType> {
 protected:
  // Looked up at each call, because the tests restart the game and an event kept from before would
  // belong to the old one. It gives null until the event has come, and Currency and IsOver use it
  // unchecked, so Arrive has to go first.
  static GvntBase* Find() { return G::self->gvnt_hub->FindAvailable(GetParam()); }
  // Currency is what levels pay. The event takes it back when it is over.
  static std::uint32_t Currency() {
    // Events with a merge field pay in mystery boxes, and the first one allowed stands for them.
    // The others must have a collection currency: the cast to a reference throws std::bad_cast for
    // an event that has neither.
    if (const auto* const merge = dynamic_cast<const IActivityWithMergeField*>(Find()))
      return G::self->conf->Get<ConfMergeField>(merge->GetFieldId()).allowed_mystery_boxes.front();
    return dynamic_cast<const IGvntWithCollectionCurrency&>(*Find()).GetCollectionCurrency();
  }
  static bool IsOver() { return Find()->progress().HasBeenFinished(); }

  static void Arrive(PlayedGame& game) {
    game.Require(game.StepUntil([] { return Find() != nullptr; }, 30), "The event does not come");
    game.ComeHome();
    // Coming home once may not be enough for the welcome to have been played, so this waits until
    // levels may count for the event. Without it a test could win a level that brings nothing.
    game.Require(game.StepUntil([] { return GvntExtensions::IsReadyForM3(*Find()); }, 60), "It is not welcomed");
    game.ComeHome();
  }

  // SeeTheEnd returns all that the player has at last.
  static std::map<std::uint32_t, std::int64_t> SeeTheEnd(PlayedGame& game) {
    for (int levels = 0; levels < 3; ++levels) {
      game.ComeHome();
      // The wait ends when the event is over or when something takes the player away from home. In
      // the second case the next round closes it and looks again. If the player is still at home
      // and nothing has happened, a level is won to bring attention back.
      if (game.StepUntil([&] { return IsOver() || !game.IsAtHome(); }, 70) && IsOver()) break;
      if (game.IsAtHome()) game.WinLevel();  // it waits for the player's attention
    }
    game.ComeHome();
    game.Require(IsOver(), "It does not end");
    // Items with an amount of 0 are left out, so an item that was used up and one that was never
    // owned look the same when two such maps are compared.
    std::map<std::uint32_t, std::int64_t> all;
    game.inventory().ForeachItem([&](std::uint32_t id, std::int64_t amount) {
      if (amount > 0) all[id] = amount;
      return false;
    });
    return all;
  }
};

TEST_P(LiveEvent, IsPlayedFromItsWelcomeToItsEnd) {
  PlayedGame game(WithEvent(GetParam()));
  Arrive(game);
  game.WinLevel();
  game.ComeHome();
  EXPECT_TRUE(GvntExtensions::IsActive(*Find()));
  // Leaves something unspent for the event to take back; otherwise the currency missing at the end
  // would prove little.
  game.inventory().Add(Currency(), 5);

  game.Restart(3 * game.DAY);
  const auto at_the_end = SeeTheEnd(game);
  EXPECT_FALSE(at_the_end.contains(Currency()));
  game.Restart(600);
  EXPECT_EQ(SeeTheEnd(game), at_the_end) << "once and for all";
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST_P(LiveEvent, IsIntroducedToANewcomer) {
  GameState newcomer = WithEvent(GetParam());
  newcomer.knows_everything = false;
  PlayedGame game(newcomer);
  const auto plays_scene = [&] { return game.root().idle_mode->IsInEventCutscene(); };
  // The way home stops as soon as the scene plays, which is why the loop does not close it before
  // the check below can see it.
  for (int i = 0; i < 10 && !game.StepUntil(plays_scene, 10); ++i) game.ComeHomeUnless(plays_scene);
  ASSERT_TRUE(plays_scene());
  const auto is_taught = [] { return GvntExtensions::IsTutorialComplete(*Find()); };
  bool has_seen_window = false;
  for (int i = 0; i < 10 && !is_taught(); ++i) {
    const auto sees_window = [] {
      return GvntExtensions::IsTutorialActive(*Find()) && std::ranges::any_of(UI::windows, [](const auto& window) {
               return dynamic_cast<const UIGvntBase*>(window->wnd.Get());
             });
    };
    // ComeHomeUnless gives false when it was stopped by the window, hence the negation. The result
    // is gathered over the rounds, as the lesson may open its window in any of them.
    has_seen_window |= !game.ComeHomeUnless(sees_window);
    game.ComeHome();
  }
  EXPECT_TRUE(has_seen_window);
  EXPECT_TRUE(is_taught());
}

TEST_P(LiveEvent, PaysTheSameHoweverOftenTheGameIsKilled) {
  const auto what_is_left = [](bool is_killed) {
    PlayedGame game(WithEvent(GetParam()));
    Arrive(game);
    // The castle offers one step at each start, so there is currency for one.
    game.inventory().Add(Currency(), GetParam() == EnumGvntType::DarkCastle21 ? 25 : 45);
    game.Restart(3 * game.DAY);
    for (int kills = 0; is_killed && kills < 10; ++kills) {
      bool is_paid = false;
      // Notes the first change to the inventory, and the game is killed right then, in the midst
      // of the payment. The subscription is made again in each round because every kill brings a
      // new game.
      const auto watch = game.inventory().GetEventsHandler().OnEvent.Subscribe([&](const auto&) { is_paid = true; });
      // Coming home without any change to the inventory means that nothing is left to pay, so
      // there is nothing more to interrupt.
      if (game.ComeHomeUnless([&] { return is_paid; })) break;
      game.Kill();
    }
    return SeeTheEnd(game);
  };
  // Everything the player owns is compared, so a reward lost through a kill shows up as well as
  // one given twice.
  EXPECT_EQ(what_is_left(true), what_is_left(false));
}

// There is no check at the end of this test or the next because SeeTheEnd has its own: its Require
// fails the test when the event does not finish.
TEST_P(LiveEvent, EndsWhileItsWindowIsOpen) {
  PlayedGame game(WithEvent(GetParam()));
  Arrive(game);
  Find()->ui_actions.Main();
  ASSERT_TRUE(game.StepUntil([] { return UI::HaveOpenWindowOrDialog(); }, 5));
  game.Step(3);
  game.MoveCalendar(3 * game.DAY);
  game.Step(70);
  SeeTheEnd(game);
}

TEST_P(LiveEvent, EndsDuringALevel) {
  PlayedGame game(WithEvent(GetParam()));
  Arrive(game);
  game.OpenLevel();
  // The event ends behind the open level, and the level is won only afterwards. The victory
  // windows thus meet an event whose time is already up.
  game.MoveCalendar(3 * game.DAY);
  game.Step(70);
  game.WinOnBoard();
  SeeTheEnd(game);
}

// The house's own buttons are away while a window of the event is open.
TEST_P(LiveEvent, GivesTheHouseBackHoweverItsWindowsAreLeft) {
  PlayedGame game{WithEvent(GetParam())};
  GvntBase& event = MeetEvent(game, GetParam());
  const std::function<void()> windows[] = {[&] { OpenEvent(event); }, [&] { event.ui_actions.Shop(); },
                                           [&] { event.ui_actions.SpecialShop(); }};
  for (std::size_t i = 0; i < std::size(windows); ++i)
    for (const bool by_key : {true, false}) {
      windows[i]();
      game.Step(3);
      if (by_key)
        UI::HandleAndroidBackButton();
      else
        game.Tap({667, 4});
      game.ComeHome();
      // Some of these windows lie in the event's own place, which coming home does not leave. Up
      // to three presses of the back key lead out of it, each with time to take effect.
      for (int tries = 0; tries < 3 && UI::Find<UIGvntLocationHud>();
           ++tries, game.Step(2))  // from the event's own place
        UI::HandleAndroidBackButton();
      game.Press("play_btn");
      // Pressing the button is not proof enough, so the level's window has to open. A failure
      // prints the index and the way out: "1false" is the shop left by a tap.
      EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIM3LevelDescription>(); }, 5)) << i << by_key;
      game.ComeHome();
    }
}

// The window before a level broke off half done, and nobody could play.
TEST(LiveEvents, WithoutRewardsForLevelsLetThePlayerPlay) {
  PlayedGame game("streak_card");
  game.ComeHome();
  // Emptied after the game has started and just before a level is opened, so the event stays as it
  // was and only the window before the level finds nothing to show.
  G::self->conf->Foreach<ConfGvntM3ExtraReward>([](ConfGvntM3ExtraReward& conf) { conf.rewards.clear(); });
  game.OpenLevel();
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_TRUE(game.IsAtHome());
}

// Six tests for nine kinds make 54 runs. A kind added here must offer a merge field or a
// collection currency, or Currency can't serve it.
INSTANTIATE_TEST_SUITE_P(Sample, LiveEvent,
                         testing::Values(EnumGvntType::FlowerFest, EnumGvntType::SlaggersBirthday,
                                         EnumGvntType::Christmas, EnumGvntType::Pirate21, EnumGvntType::DarkCastle21,
                                         EnumGvntType::Easter21, EnumGvntType::Christmas22,
                                         EnumGvntType::HillsGreenhouse22, EnumGvntType::MahjongBoatClub22),
                         [](const auto& param) {
                           // GoogleTest puts this name at the end of each run's name, so a failure
                           // tells the event by name instead of by its place in the list. The
                           // names must be unique and made of letters, digits or underscores.
                           return std::string(ToEnumName<EnumGvntType>(std::int32_t(param.param)));
                         });

}  // namespace
}  // namespace game
