/*
 * Checks how a season's track unlocks, claims, shows and saves its rewards. Many of the tests play
 * a whole game through SeasonGame or PlayedGame: they change configs or stock, open the track and
 * look at texts, windows and events. The others build a BattlePassPartRewards from a small config
 * and an Inventory, and pass the time in by hand, so they need no windows. Config changes set
 * through game.update are followed by a Restart before the test goes on.
 */
#include <gtest/gtest.h>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_test.h"
#include "battlepass/tickets/ui_golden_ticket.h"
#include "battlepass/track/ui_battle_pass_rewards_behaviour.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "engine/canvas/label.h"
#include "records/analytics/progress_events.h"
#include "records/progression/conditional_rewards.h"
#include "records/save/state.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/heard_events.h"

namespace game {
namespace {

// The player has the dress already that this step would give.
TEST(SeasonStep, BringsWhatACampaignAddsAlsoWhenItHasNothingItself) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  const std::uint32_t dress = Configs::ID("@item/dress/rire/postmistress");
  // Owning the dress makes the condition on the step's item fail, so that only the campaign's
  // addition can be left to give.
  season.game.inventory().Add(dress, 1);
  season.game.update = [dress](Configs& configs) {
    ItemAmount& item = configs.Get<ProtoBattlePassPartRewards>("@season/post_roads/rewards").regular[1].item[0];
    item = IInventory::MakeItem(dress, 1);
    item.condition = FindCondition(configs, "@item/dress/rire/postmistress");
    // An empty condition lets the campaign apply without further demands, whatever the calendar
    // says.
    configs.Get<ConfConditionalRewards>("@rewards/calendar").availability_condition = {};
  };
  season.game.Restart();
  season.game.ComeHome();
  season.game.inventory().Add(season.track().GetMedalProtoId(), 5);
  // Listening starts before the track opens, since the claim happens during OpenTrack and without
  // a tap.
  const HeardEvents heard;
  season.OpenTrack();
  EXPECT_EQ(season.game.inventory().GetTotalAmount(Configs::ID("@item/mesa/ball")), 2);
  const auto told = heard.Of<EventBattlePassReward>();
  // The two balls must arrive as one report with an amount of 2, not as an empty report for the
  // step and another for the campaign.
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0].res_received.at(0).amount, 2);
}

// The last step before it needs no tap, so it is claimed in the moment in which it is reached.
TEST(SeasonStep, ReportsTheSuperPrizeAsSoonAsItIsNext) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  // The ticket is put straight into the inventory, without a purchase.
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.EarnAll();
  const HeardEvents heard;
  season.OpenTrack();
  const auto told = heard.Of<EventBattlePassCustom>();
  // Exactly 1, so both a missing report and a repeated one fail.
  EXPECT_EQ(std::ranges::count(told, "superchest_avaliable", &EventBattlePassCustom::action_name), 1);
}

TEST(SeasonStep, PromisesWhatACampaignAddsUntilItIsClaimed) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.track().UpdateRewardsStates(10, 0);
  // Step 1 is claimed before the campaign exists. After the restart its card must not promise what
  // was never given, while the unclaimed step 2 still can.
  season.pass().Claim(season.track().regular_rewards[1]);
  season.game.update = [](Configs& configs) {
    configs.Get<ConfConditionalRewards>("@rewards/calendar").availability_condition = {};
  };
  season.game.Restart();
  season.game.ComeHome();
  season.OpenTrack();
  EXPECT_FALSE(season.game.IsShown("card_1/plate_free/conditional_reward"));
  EXPECT_TRUE(season.game.IsShown("card_2/plate_free/conditional_reward"));
}

TEST(SeasonStep, ShowsWhatItGaveThoughAnotherNamesTheSameDress) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  BattlePassPartRewards& track = season.track();
  ItemAmount dress = IInventory::MakeItem(Configs::ID("@item/dress/rire/postmistress"), 1);
  dress.condition = FindCondition(*G::self->conf, "@item/dress/rire/postmistress");
  const ItemAmount coins = IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 150);
  // Both steps name the dress first and the coins second. Claiming step 1 gives the dress, so its
  // condition no longer holds for step 2, which falls back on the coins.
  for (const std::size_t step : {1, 2}) track.regular_rewards[step].items = {dress, coins};
  track.UpdateRewardsStates(10, 0);
  for (const std::size_t step : {1, 2}) season.pass().Claim(track.regular_rewards[step]);
  // Asked only after both claims: judged by the present stock alone, step 1 would seem to have
  // given coins as well.
  EXPECT_EQ(track.GetShownItem(track.regular_rewards[1]).proto_id, dress.proto_id);
  EXPECT_EQ(track.GetShownItem(track.regular_rewards[2]).proto_id, coins.proto_id);
}

TEST(SeasonStep, ShowsWhatItGaveThoughAnEarlierSeasonGaveTheSameDress) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  ItemAmount dress = IInventory::MakeItem(Configs::ID("@item/dress/rire/postmistress"), 1);
  dress.condition = FindCondition(*G::self->conf, "@item/dress/rire/postmistress");
  const ItemAmount coins = IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 150);
  // The order of the pairs matters: the first season hands out the dress, and so the second one
  // can only give coins.
  for (const auto& [name, given] : {std::pair{"@season/post_roads", dress}, {"@season/post_roads/2", coins}}) {
    BattlePass& pass = RunSeason(name);
    BattlePassPartRewards& track = pass.GetProgress().rewards;
    track.regular_rewards[1].items = {dress, coins};
    track.UpdateRewardsStates(5, 0);
    pass.Claim(track.regular_rewards[1]);
    // The name in the message tells which of the two seasons failed.
    EXPECT_EQ(track.GetShownItem(track.regular_rewards[1]).proto_id, given.proto_id) << name;
  }
}

TEST(SeasonStep, ShowsTheOfferThatItBringsOnce) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  BattlePass& season = RunSeason("@season/lantern_night");
  BattlePassPartRewards& track = season.GetProgress().rewards;
  game.inventory().Add(track.GetVipProtoId(), 1);
  track.UpdateRewardsStates(14, 0);
  season.OpenMainUI();
  ASSERT_TRUE(game.WaitFor("UIGoldXMultiply"));
  // Two presses are just enough, one for the offer and one for the season's window. An offer that
  // came a second time would keep the player from reaching home.
  for (int i = 0; i < 2; ++i) {
    game.PressBack();
    game.Step(2);
  }
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST(SeasonStep, OpensAsManyBoxesAsItSays) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  BattlePassReward& step = season.track().regular_rewards[1];
  // A single item with an amount of 2, not two items. A small box brings one hammer here, so
  // opening the pair as one box would add 1 instead of 2.
  step.items = {IInventory::MakeItem(Configs::ID("@season/box/small"), 2)};
  const std::int64_t hammers = season.game.Has(EnumStock::M3_BOOSTER_HAMMER);
  season.pass().Claim(step);
  EXPECT_EQ(season.game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 2);
}

// The config is held by value and the track gets a pointer to it, so a case has to outlive the
// track that is built from it. The text in about names the case when an expectation fails.
struct TrackCase {
  const char* about;
  ProtoBattlePassPartRewards conf;
  int medals;
  bool has_ticket = false;
};

// Both differ from item 5, which MakeRow gives as the reward, so a claim can't be mistaken for
// medals or for the ticket.
constexpr std::uint32_t MEDAL = 6, TICKET = 7;

// Makes one step per price, each giving a single item 5. MakeRow({0, 15, 5}) is a row of three
// steps, the first of them free.
std::vector<ProtoBattlePassRewardForMedals> MakeRow(std::initializer_list<int> prices, bool is_auto = false) {
  std::vector<ProtoBattlePassRewardForMedals> row;
  for (const int price : prices) {
    row.emplace_back().item = {IInventory::MakeItem(5, 1)};
    row.back().price = IInventory::MakeItem(MEDAL, price);
    row.back().auto_ = is_auto;
  }
  return row;
}

std::vector<TrackCase> MakeTracks() {
  std::vector<TrackCase> tracks{
      {"a cheap step behind a dear one", {}, 12},
      {"a reward that needs no tap, but has its time", {}, 12},
      {"the last golden reward needs no tap", {}, 30, true},
      {"sums as prices, and a golden reward beyond the end", {}, 10, true},
  };
  for (TrackCase& track : tracks) track.conf.vip_proto_id = TICKET;
  // 12 medals can't pay the 15, though they would pay the 5 behind it. The track must not go on
  // promising that last step while the one before it is shut.
  tracks[0].conf.regular = MakeRow({0, 15, 5});
  tracks[0].conf.vip = MakeRow({0, 15, 5});
  // Only the free row claims itself, and its rewards come an hour apart, so one may be unlocked
  // and still not be due.
  tracks[1].conf.regular = MakeRow({5, 5}, true);
  tracks[1].conf.vip = MakeRow({5, 5});
  tracks[1].conf.unlock_time = 3600;
  tracks[2].conf.regular = MakeRow({5, 5});
  tracks[2].conf.vip = MakeRow({5, 5}, true);
  // The third golden reward lies past the two free steps and asks for 20 where the player has 10,
  // so it must not count as ready.
  tracks[3].conf.version = EnumBattlePassRewardsPartVersion::ABSOLUTE_PRICE;
  tracks[3].conf.regular = MakeRow({5, 5});
  tracks[3].conf.vip = MakeRow({5, 5, 20});
  return tracks;
}

// The main window opens by itself for as long as there is something to unlock or to claim there without a tap.
TEST(SeasonTrack, LetsTheMainWindowComeToAnEnd) {
  constexpr std::uint32_t NOW = 100'000;
  for (const TrackCase& of : MakeTracks()) {
    SCOPED_TRACE(of.about);
    Inventory inventory;
    inventory.Add(MEDAL, of.medals);
    inventory.Add(TICKET, of.has_ticket);
    BattlePassPartRewards track(&of.conf, inventory);
    // UpdateRewardsStates returns the medals that it has used, and spending them keeps the
    // inventory in step with the track. Left out, the same medals would pay again in the next
    // round.
    const auto unlock = [&] { inventory.Spend(MEDAL, track.UpdateRewardsStates(track.GetMedalAmount(), NOW)); };
    unlock();  // the last time the game was ended before anything was claimed
    int times = 0;
    // The limit of 20 turns a track that never comes to rest into a failed expectation instead of
    // a hanging test.
    for (; times < 20 && track.HasRewardsReadyToUnlock(track.GetMedalAmount(), NOW); ++times) {
      unlock();
      // Stands in for the main window: it claims what needs no tap, namely automatic rewards and
      // golden ones past the free row, once they are due. A reward that can be reopened goes back
      // to LOCKED, the others end as CLAIMED.
      for (auto* row : {&track.regular_rewards, &track.vip_rewards})
        for (BattlePassReward& reward : *row)
          if ((reward.is_auto || std::size_t(reward.index) >= track.regular_rewards.size()) && track.IsDue(reward, NOW))
            reward.state = reward.reopen ? EnumBattlePassRewardState::LOCKED : EnumBattlePassRewardState::CLAIMED;
    }
    EXPECT_LT(times, 20);
    // Nothing automatic may be left lying in the golden row when the loop ends, or the window
    // would still have work to do.
    for (const BattlePassReward& reward : track.vip_rewards) EXPECT_FALSE(reward.is_auto && reward.IsUnlocked());
  }
}

// The first step has no price.
TEST(SeasonTrack, TakesRowsAsTheyAre) {
  constexpr std::uint32_t NOW = 100'000;
  ProtoBattlePassPartRewards conf;
  conf.vip_proto_id = TICKET;
  conf.unlock_time = 3600;
  conf.regular = MakeRow({0, 5, 5});
  // This is an empty item, unlike the price of 0 medals that MakeRow has put there.
  conf.regular[0].price = {};
  conf.vip = MakeRow({0, 5, 5, 20});
  Inventory inventory;
  inventory.Add(MEDAL, 100);
  BattlePassPartRewards track(&conf, inventory);
  EXPECT_EQ(track.GetMedalAmount(), 100);
  EXPECT_FALSE(track.IsVip());
  inventory.Spend(MEDAL, track.UpdateRewardsStates(track.GetMedalAmount(), NOW));
  // Without the ticket the rewards come one after the other, so the next one is a full unlock_time
  // of 3600 seconds away.
  EXPECT_EQ(track.GetTimeToUnlockNextReward(NOW), 3600u);

  inventory.Add(TICKET, 1);
  track.UpdateRewardsStates(track.GetMedalAmount(), NOW);
  // The golden row has four steps and the free one three, and the 100 medals must also open the
  // one beyond.
  EXPECT_FALSE(track.vip_rewards.back().IsLocked());
  for (BattlePassReward& reward : track.regular_rewards) reward.state = EnumBattlePassRewardState::CLAIMED;
  // Starts at 1 to leave the first golden reward unclaimed. It alone then has to give a wait of 0
  // and still count as something to claim.
  for (std::size_t i = 1; i < track.vip_rewards.size(); ++i)
    track.vip_rewards[i].state = EnumBattlePassRewardState::CLAIMED;
  EXPECT_EQ(track.GetTimeToUnlockNextReward(NOW), 0u);
  EXPECT_TRUE(track.HasUnclaimedRewards(NOW));  // what the ticket gives at once
}

TEST(SeasonTrack, LetsNobodyWaitForAClockThatWasAhead) {
  constexpr std::uint32_t NOW = 100'000, DAY = 86'400, WAIT = 3600;
  ProtoBattlePassPartRewards conf;
  conf.unlock_time = WAIT;
  conf.regular = MakeRow({0, 5, 5, 5});
  Inventory inventory;
  BattlePassPartRewards ahead(&conf, inventory), track(&conf, inventory);
  // 15 medals open the steps at 0, 5, 5 and 5, but with a clock that is a day ahead. The times
  // saved from it lie 86,400 seconds too late for NOW.
  ahead.UpdateRewardsStates(15, NOW + DAY);
  ahead.regular_rewards[1].state = EnumBattlePassRewardState::CLAIMED;
  DataGame save;
  std::uint32_t row_id = 1;
  // The 7 has to be the same in saving and loading, as it tells whose rows these are.
  ahead.SaveReward(save, 7, row_id);
  track.LoadReward(save, 7, NOW);
  // With step 1 claimed, step 2 waits 3600 seconds and step 3 twice that, 7200. Times taken over
  // as saved would add the whole day.
  EXPECT_EQ(track.regular_rewards[2].GetTimeLeft(NOW), WAIT);
  EXPECT_EQ(track.regular_rewards[3].GetTimeLeft(NOW), 2 * WAIT);
}

// An update cuts the track short, and the next one mends that.
TEST(SeasonTrack, StillKnowsTheStepsThatItLacksForAWhile) {
  ProtoBattlePassPartRewards conf;
  conf.regular = MakeRow({0, 5, 5, 5});
  Inventory inventory;
  // The track in the middle has no config and therefore no steps of its own. It must carry the
  // rows that it can't place from the first save to the second.
  BattlePassPartRewards before(&conf, inventory), without(nullptr, inventory), after(&conf, inventory);
  before.UpdateRewardsStates(10, 0);
  DataGame first, second;
  std::uint32_t row_id = 1;
  before.SaveReward(first, 7, row_id);
  without.LoadReward(first, 7, 0);
  without.SaveReward(second, 7, row_id);
  after.LoadReward(second, 7, 0);
  // 10 medals pay for steps 1 and 2 at 5 each, so step 3 is the first that must come back locked.
  EXPECT_TRUE(after.regular_rewards[2].IsUnlocked());
  EXPECT_TRUE(after.regular_rewards[3].IsLocked());
}

// This track counts all medals together, and its last golden reward costs more than the others.
TEST(SeasonTrack, SaysHowManyMedalsItsLastRewardStillNeeds) {
  SeasonGame season({"@season/lantern_night", Ticket::None, 0});
  season.game.update = [](Configs& configs) {
    auto& golden = configs.Get<ProtoBattlePassPartRewards>("@season/lantern_night/rewards").vip;
    // The golden row gets one more reward, a copy of its second with a price of 20, so that the
    // row ends on something dearer.
    golden.push_back(golden[1]);
    golden.back().price.amount = 20;
  };
  season.game.Restart();
  season.game.ComeHome();
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.game.inventory().Add(season.track().GetMedalProtoId(), 75);
  season.OpenTrack();
  season.game.Step(1);
  // The 75 are the medals put in above, in full: the counter must not take off what earlier steps
  // have cost.
  EXPECT_EQ(season.game.Text("panel_left/text_progress_counter"), "75/90");
}

// All steps open before the player's eyes.
TEST(SeasonTrack, AsksForNothingThatIsDone) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.EarnAll();
  season.game.inventory().Add(season.track().GetMedalProtoId(), 3);
  season.OpenTrack();
  season.game.Step(2);
  auto& window = *UI::Find<UIBattlePassMainBase>();
  const auto& columns = window.Owner().GetInChildren<UIBattlePassRewardsBehaviour>()->GetColumns();
  // The 3 spare medals don't show here, as the player has no ticket and the plate asks for that
  // instead.
  EXPECT_EQ(Place(columns.back()->Owner())["plate_paid/plate/progress/text_progress"].As<Label>().text, "0/20");
  EXPECT_EQ(Place(columns.back()->Owner())["plate_paid/text_description"].As<Label>().text,
            "Купите <b>королевскую карту</b>, чтобы получать бонусы до конца сезона!");
  // The card has to be on screen before the tap, because the tap goes to a point on the screen.
  // The step in between gives the scrolling time to settle.
  window.ScrollToReward(3, 0);
  season.game.Step(0.5f);
  season.game.Tap(Harness::ScreenPoint(Place(columns[3]->Owner())["plate_free/icon_lockboxes"]));
  season.game.Step(1);
  // Step 3 is earned, so the hint must speak of the reward and not of medals to collect.
  EXPECT_EQ(season.game.Text("tooltip_free_reward"), "Ваша награда!");
}

TEST(SeasonTrack, ShowsWhatTheTicketBringsInAWindowWithATimer) {
  SeasonGame season({"@season/honey_fair", Ticket::None, 0});
  season.EarnAll();
  season.game.inventory().Add(season.track().GetMedalProtoId(), 3);
  season.OpenTrack();
  season.game.Step(2);
  auto& window = *UI::Find<UIBattlePassMainBase>();
  const auto* super_prize = window.Owner().GetInChildren<UIBattlePassRewardsBehaviour>()->GetSuperBox();
  // In this season the spare medals do count on the plate without a ticket: 3 of the 20.
  EXPECT_EQ(Place(super_prize->Owner())["plate_paid/plate/progress/text_progress"].As<Label>().text, "3/20");
  window.ScrollToReward(5, 0);
  season.game.Step(0.5f);
  season.game.Press("card_5/plate_free/icon");
  // Awaits the base class, so it does not matter which of the ticket windows opens.
  season.game.Await<UIBattlePassGoldenTicketBase>();
}

TEST(SeasonTrack, AsksForNoPointsOnceTheSeasonIsOver) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.OpenTrack();
  // Five seconds past the end, while the track stays open, so the hint has to follow the clock and
  // not the state at opening.
  season.game.MoveCalendar(season.pass().SecondsLeft() + 5);
  season.game.Step(1);
  season.game.Press("card_3/plate_free");
  season.game.Step(1);
  EXPECT_EQ(season.game.Text("tooltip_free_reward"), "Сезон завершен");
}

TEST(SeasonTrack, IsWhereThePlayerHasLeftItForAnotherWindow) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.OpenTrack();
  // Looks for the window afresh on each call. The one found before the ticket window opened may be
  // gone by the time that the position is read again.
  const auto scroll = [] {
    return Ref(&UI::Find<UIBattlePassMainBase>()->Owner().GetInChildren<UIBattlePassRewardsBehaviour>()->GetScroll());
  };
  scroll()->SetHorizontalPosition(0.4f);
  season.game.Press("buy_queen_card/green_btn");
  season.game.Await<UIGoldenTicket>();
  season.game.PressBack();
  season.game.Await<UIBattlePassMainBase>();
  // The position is a fraction from a laid out scroll view, so a difference of 0.01 is let
  // through.
  EXPECT_NEAR(scroll()->HorizontalPosition(), 0.4f, 0.01f);
}

TEST(BattlePassTrack, KnowsThePriceOfTheNextReward) {
  ProtoBattlePassPartRewards rewards;
  rewards.regular.resize(2);
  rewards.regular[0].price.amount = 10;
  rewards.regular[1].price.amount = 20;
  rewards.vip.resize(1);
  rewards.vip[0].price.amount = 90;
  EXPECT_EQ(BattlePassExtensions::GetPriceToNextReward(rewards, 1), 20);
  // Index 2 lies past the two free steps. A golden reward that can't be reopened is not a goal
  // there, so the answer stays at the last free price, 20, and turns to 90 once reopen is set.
  EXPECT_EQ(BattlePassExtensions::GetPriceToNextReward(rewards, 2), 20);
  rewards.vip[0].reopen = true;
  EXPECT_EQ(BattlePassExtensions::GetPriceToNextReward(rewards, 2), 90);
}

}  // namespace
}  // namespace game
