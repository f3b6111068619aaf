/*
 * Plays whole battle pass seasons in a simulated game and checks what the player ends up with.
 * Many tests build a SeasonGame, which starts a game with a running season, earns medals, taps
 * rewards, buys the ticket and brings on the ending; others drive a PlayedGame directly to set up
 * servers, clocks or decors. State is read back through the hub and the inventory, so a test sees
 * what survives a kill or a restart. Hub syncs are started without waiting, so a test steps the
 * game before it looks at their result.
 */
#include <gtest/gtest.h>

#include <map>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_migration.h"
#include "battlepass/bot/battle_pass_test_component.h"
#include "battlepass/bot/battle_pass_test_extensions.h"
#include "battlepass/hud/battle_pass_button.h"
#include "battlepass/tickets/ui_golden_ticket.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "battlepass/windows/ui_battle_pass_notices.h"
#include "common/partnership_features.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/rewards/reward_utils.h"
#include "records/analytics/progress_events.h"
#include "records/match3/failed_bubble.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "shop/results/ui_billing_result_base.h"
#include "testing/game/live_script.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/gateway/battle_pass_service.h"
#include "testing/heard_events.h"
#include "testing/visits/visits.h"
#include "ui/windows/ui_metadata_bundle.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/festival/battle_pass_replacement_monitor.h"
#include "world/hud/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// When the player gets the ticket: never, before any medals are earned, or only after the taps.
// The last two promise the same rewards, so Promised treats them alike.
enum class Ticket { None, FromTheStart, Late };

// One way to play a season. With kills, the game is killed right after each claim is tapped; with
// ends_while_open, time runs out while the track is on screen instead of across a restart.
struct SeasonCase {
  const char* season;
  Ticket ticket;
  int taps;  // rewards that are claimed by hand; the others are left to the ending
  bool kills = false;
  bool ends_while_open = false;
};

// GoogleTest finds this by its argument's namespace and uses it to print the parameter. The last
// case below reads "@season/lantern_night, ticket, killed, ends while open"; the number of taps is
// left out.
void PrintTo(const SeasonCase& of, std::ostream* out) {
  *out << of.season
       << (of.ticket == Ticket::None   ? ""
           : of.ticket == Ticket::Late ? ", ticket late"
                                       : ", ticket")
       << (of.kills ? ", killed" : "") << (of.ends_while_open ? ", ends while open" : "");
}

// Holds one game and the season it runs, with the steps a player takes as methods. They report
// failures through GoogleTest and mostly go on, so the test that calls them continues too.
class SeasonGame {
 public:
  explicit SeasonGame(const SeasonCase& of)
      : of(of), game({.level = 26, .knows_everything = true, .has_battle_pass = true}) {
    game.ComeHome();
    RunSeason(of.season);
  }

  // Looked up anew on each call, because End loads the hub's state again and Restart begins the
  // game again; a reference kept across either could be stale. The season must be known to the
  // hub, as the result is dereferenced unchecked.
  BattlePass& pass() const { return *G::self->battle_pass_hub->FindAvailableByProtoId(Configs::ID(of.season)); }
  BattlePassPartRewards& track() const { return pass().GetProgress().rewards; }

  // Adds the sum of the prices in the regular row, which reaches its end when prices are per step:
  // 0, 15 and 5 would make 20 medals. Nothing is unlocked until the track is opened or the states
  // are updated.
  void EarnAll() {
    std::int64_t medals = 0;
    for (const BattlePassReward& reward : track().regular_rewards) medals += reward.price.amount;
    game.inventory().Add(track().GetMedalProtoId(), medals);
  }
  // From the track, in the simulated store.
  void BuyTicket() {
    OpenTrack();
    game.Press("buy_queen_card/green_btn");
    game.Press("btn_green");
    EXPECT_TRUE(game.StepUntil([this] { return track().IsVip(); }, 30));
    game.ComeHome();
  }

  // Until all that the medals buy has been shown.
  void OpenTrack() {
    // ClaimNext, BuyTicket and End all come through here, so a window that is already open is kept
    // rather than opened twice.
    if (!pass().IsMainUIOpened()) pass().OpenMainUI();
    game.Await<UIBattlePassMainBase>();
    // A timeout is not reported here; it shows later, when the caller finds nothing to press or
    // claim.
    game.StepUntil([this] { return !track().HasRewardsReadyToUnlock(track().GetMedalAmount(), G::GetTimeStamp()); },
                   60);
    game.Step(1);
    // Input is waited for last, since callers press a button or scroll right afterwards.
    game.StepUntil([] { return UI::input_enabled(); }, 60);
  }

  // By its button, which the track is scrolled to. What it brings is looked at, unless the game is killed.
  void ClaimNext() {
    // Opening first is what unlocks the rewards that the medals pay for. Then the regular row is
    // searched before the golden one, and the first reward that can be tapped is taken, so each
    // call claims just one.
    OpenTrack();
    for (auto* row : {&track().regular_rewards, &track().vip_rewards}) {
      for (const BattlePassReward& reward : *row) {
        const bool has_button = reward.IsUnlocked() && !reward.is_auto && !reward.reopen;
        // Golden rewards count only with the ticket, and a reward whose waiting time still runs
        // has no button to tap yet.
        if (!has_button || (reward.is_vip && !track().IsVip()) || reward.GetTimeLeft(G::GetTimeStamp()) != 0) continue;
        UI::Find<UIBattlePassMainBase>()->ScrollToReward(std::uint32_t(reward.index), 0);
        game.Step(0.5f);
        // Reward 2 of the golden row, for instance, is pressed as "card_2/plate_paid/green_btn".
        game.Press("card_" + std::to_string(reward.index) + (reward.is_vip ? "/plate_paid" : "/plate_free") +
                   "/green_btn");
        // The kill falls between the tap and the display of the reward, the moment at which a
        // reward could get lost or be given twice.
        if (of.kills) game.Kill();
        return game.ComeHome();
      }
    }
    // Ends only this method, not the test, so a test that asks for more taps than there are
    // rewards reports each one in excess.
    FAIL() << "nothing to claim";
  }

  // Brings the season past its end and sees the ending through. Without ends_while_open, the
  // restart is given the season's whole duration, so the game comes up when the season is over.
  void End() {
    if (of.ends_while_open) {
      OpenTrack();
      DataGame state;
      G::self->battle_pass_hub->Save(state);
      // The end is set one second into the past in the saved state, which is loaded back, and then
      // in the live season's Info, so that both agree that time is up.
      for (DataBattlePass& own : state.battle_pass) own.ftime = G::GetTimeStamp() - 1;
      G::self->battle_pass_hub->Load(state);
      pass().Info.ftime = G::GetTimeStamp() - 1;
    } else {
      game.Restart(pass().GetProto()->duration);
    }
    SeeTheEnd();
  }
  void SeeTheEnd() {
    // Windows can stand before the ending, so the way home is repeated. Twenty rounds bound it: an
    // ending that never comes fails the test instead of hanging it. If the ending has been seen
    // already, nothing is stepped.
    for (int i = 0; i < 20 && !pass().GetProgress().HasSeenOutro(); ++i) {
      game.Step(2);
      game.ComeHome();
    }
    EXPECT_TRUE(pass().GetProgress().HasSeenOutro());
  }

  // All that the rows give, boxes opened.
  std::map<std::uint32_t, std::int64_t> Promised() const {
    // Keyed by item, so amounts of one item from several rewards, boxes and the ticket add up: 5
    // and 3 of the same item become 8.
    std::map<std::uint32_t, std::int64_t> items;
    const auto add = [&](const std::vector<BattlePassReward>& row) {
      for (const BattlePassReward& reward : row) {
        // A chest that can be opened again has no fixed total, so it cannot be promised.
        if (reward.reopen) continue;
        const ItemAmount item = reward.item();
        if (const auto* box = G::self->conf->Find<ProtoBoosterBox>(item.proto_id))
          for (const ItemAmount& one : RewardUtils::GetAllUniqueItems(box->reward)) items[one.proto_id] += one.amount;
        else if (!G::self->conf->Find<ProtoTimedBoosterItem>(item.proto_id) &&
                 EnumStock(item.proto_id) != EnumStock::COLLECTION_CARD)  // they are turned over
          items[item.proto_id] += item.amount;
      }
    };
    add(track().regular_rewards);
    // Without a ticket the golden row and the ticket's own rewards are not due, and only the
    // regular row counts.
    if (of.ticket == Ticket::None) return items;
    add(track().vip_rewards);
    // The lent lives are entered with 0 rather than left out. The key then exists, and the test
    // checks that their number is back where it was after the season.
    for (const ItemAmount& item : G::self->conf->Get<ProtoTicket>(track().GetVipProtoId()).rewards)
      items[item.proto_id] += item.proto_id == std::uint32_t(EnumStock::M3_LIFE_MAX) ? 0 : item.amount;  // that is lent
    return items;
  }

  // A copy, since tests pass a temporary that is gone once the constructor returns.
  const SeasonCase of;
  PlayedGame game;
};

class Seasons : public testing::TestWithParam<SeasonCase> {};

// Compares each promised item's growth over the season with its promised amount, so a reward that
// is lost and one that is given twice both fail. The counts are taken before the ticket is bought,
// because the ticket gives items at once.
TEST_P(Seasons, GiveEveryRewardOnce) {
  SeasonGame season(GetParam());
  const auto promised = season.Promised();
  std::map<std::uint32_t, std::int64_t> before;
  for (const auto& [item, amount] : promised) before[item] = season.game.inventory().GetTotalAmount(item);

  if (GetParam().ticket == Ticket::FromTheStart) season.BuyTicket();
  season.EarnAll();
  for (int i = 0; i < GetParam().taps; ++i) season.ClaimNext();
  if (GetParam().ticket == Ticket::Late) season.BuyTicket();
  season.End();

  for (const auto& [item, amount] : promised)
    EXPECT_EQ(season.game.inventory().GetTotalAmount(item) - before[item], amount)
        << season.game.root().conf->Get<ConfBase>(item).strid;
}

// Together these cover no ticket, an early and a late one, kills during claims, and both ways to
// end. The taps stay below the number of rewards, so something is left for the ending to hand
// over.
INSTANTIATE_TEST_SUITE_P(BattlePass, Seasons,
                         testing::Values(SeasonCase{"@season/post_roads", Ticket::None, 3},
                                         SeasonCase{"@season/post_roads", Ticket::FromTheStart, 2, true},
                                         SeasonCase{"@season/honey_fair", Ticket::Late, 2},
                                         SeasonCase{"@season/lantern_night", Ticket::FromTheStart, 4, true, true}));

TEST(SeasonDecor, ReportsTheDressThatComesWithItApart) {
  SeasonGame season({"@season/lantern_night", Ticket::None, 0});
  BattlePassReward& lanterns = season.track().vip_rewards.back();
  // Listening has to begin before the claim. The claim is made directly on the last golden reward,
  // without medals or a ticket, as only the events matter here.
  const HeardEvents heard;
  season.pass().Claim(lanterns);
  std::vector<std::uint32_t> received;
  for (const auto& event : heard.Of<EventBattlePassReward>())
    if (event.reward_id == lanterns.index) received.push_back(event.res_received.at(0).id);
  // The comparison covers order and number: first the reward's own item, then the dress, each in
  // an event of its own, and nothing else for this reward.
  EXPECT_EQ(received, (std::vector{lanterns.item().proto_id, Configs::ID("@item/dress/rire/festive")}));
}

// Whoever is interrupted by the end of the program must not earn further steps for the same medals.
TEST(SeasonEnding, CountsMedalsOnce) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetMedalProtoId(), 11);  // two steps
  season.game.Restart(season.pass().GetProto()->duration);
  season.game.Await<UIBattlePassEndingWithRewards>(60);
  // The kill comes while the ending is on screen, after the medals were turned into steps. The
  // ending that End then shows must leave the progress at 3, not move it further.
  season.game.Kill();
  season.End();
  EXPECT_EQ(season.track().GetUnlockProgress(0, true), 3u);
}

TEST(SeasonEnding, ComesAfterTheLevelThatIsBeingPlayed) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.OpenLevel();
  // Time runs out while the level is open. The steps after it give the game the chance to notice,
  // and only then is the level won and the ending looked for.
  season.game.MoveCalendar(season.pass().GetProto()->duration);
  season.game.Step(5);
  season.game.WinOpenLevel();
  season.SeeTheEnd();
}

TEST(SeasonEnding, DoesNotComeWithAClockThatIsSetBack) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  BattlePassHub& hub = *G::self->battle_pass_hub;
  hub.Sync(true).Forget();
  game.Step(3);
  const BattlePass* const season = hub.FindActive();
  ASSERT_TRUE(season);
  game.MoveCalendar(-PlayedGame::HOUR);
  // The second sync meets a clock that is an hour behind the first. Comparing pointers below
  // demands that the very same season object stays active, not just one like it.
  hub.Sync(true).Forget();
  game.Step(3);
  EXPECT_EQ(hub.FindActive(), season);
}

TEST(SeasonEnding, NeedsNoServers) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  const BattlePass& season = RunSeason("@season/honey_fair");
  // The gateway goes away before the calendar passes the end by 5 seconds, so the season has to
  // end on the client's own clock.
  game.gateway.is_away = true;
  game.MoveCalendar(season.SecondsLeft() + 5);
  game.Step(1);
  EXPECT_FALSE(G::self->battle_pass_hub->FindActive());
}

// Who pays in the last minute gets what the ticket promised, also when the season ends meanwhile.
TEST(SeasonEnding, HonoursTheTicketThatIsBeingPaid) {
  SeasonGame season({"@season/post_roads", Ticket::FromTheStart, 0, false, true});
  season.OpenTrack();
  season.game.Press("buy_queen_card/green_btn");
  season.game.MoveCalendar(season.pass().SecondsLeft() + 5);
  // The season must be over before the purchase is confirmed; otherwise this would only test an
  // ordinary purchase.
  ASSERT_TRUE(season.game.StepUntil([&] { return !season.pass().IsActive(); }, 60));
  season.game.Press("btn_green");
  season.game.Await<UIBillingResultBase>(30);
  season.game.ComeHome();
  EXPECT_TRUE(season.track().IsVip());
  EXPECT_EQ(season.game.Has(EnumStock::M3_LIFE_MAX), 3);
  season.game.Restart();
  season.SeeTheEnd();
  // The three lives are lent: they come with the ticket even after the end, and go once the ending
  // has been seen.
  EXPECT_EQ(season.game.Has(EnumStock::M3_LIFE_MAX), 0);
}

TEST(SeasonTasks, BeginAnewWithTheNextSeason) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(1);
  GlobalQuest& daily = G::self->global_quests->GetQuestById(season.pass().GetQuests()->quest_daily.quest_id);
  ASSERT_TRUE(daily.IsActive());
  // Gives the task some progress first, so that the 0 at the end proves a reset and not merely a
  // quest that was never touched.
  daily.tasks.front()->TrackAction(1, 0);
  BattlePassExtensions::FinishQuests(season.pass());
  EXPECT_FALSE(daily.IsActive());
  // Finishing only stops the quest. It starts again in the next step of the game, on the same
  // object, which is why the reference stays in use.
  season.game.Step(1);
  ASSERT_TRUE(daily.IsActive());
  EXPECT_EQ(daily.tasks.front()->GetProgress(), 0u);
}

TEST(SeasonTasks, PayAlsoWhenTheSeasonEndsFirst) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(1);
  // The quests are completed but their medals are not collected, so it is left to the ending to
  // count them.
  BattlePassTestExtensions::CompleteQuests(season.pass().GetQuests()->quest_daily);
  season.End();
  EXPECT_EQ(season.track().GetUnlockProgress(0, true), 3u);  // two steps for 13 medals
}

// It never began for the player, so there is no ending to wait for.
TEST(SeasonIcon, GoesWithASeasonThatTheStoryHeldBack) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(2);
  // Inactive children are searched too, so the button is found whether or not it is shown. Its
  // visibility is checked before the change, or the last check would pass for an icon that never
  // appeared.
  const auto* icon = UI::Find<UIIdleHudBase>()->Owner().GetInChildren<BattlePassButton>(engine::Search::AlsoInactive);
  ASSERT_TRUE(icon && icon->IsVisible());
  season.pass().GetProgress().SetSeenIntro(false);
  season.pass().Info.status = EnumBattlePassStatus::Finished;
  season.game.Step(2);
  EXPECT_FALSE(icon->IsVisible());
}

// A made-up track with the medals and ticket of its player, for testing the track's rules without
// a running game.
struct TrackCase {
  const char* about;
  ProtoBattlePassPartRewards conf;
  int medals;
  bool has_ticket = false;
};

constexpr std::uint32_t MEDAL = 6, TICKET = 7;

// Makes one reward per price, all alike except for the price: {5, 15} gives two rewards of one
// item each, at 5 and at 15 medals.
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
      {"sums as prices, and a chest that opens again", {}, 100, true},
  };
  for (TrackCase& track : tracks) track.conf.vip_proto_id = TICKET;
  // With 12 medals the 5 at the end is affordable, but the 15 before it is not. A check that
  // looked at single prices would report something to unlock for ever.
  tracks[0].conf.regular = MakeRow({0, 15, 5});
  tracks[0].conf.vip = MakeRow({0, 15, 5});
  tracks[1].conf.regular = MakeRow({5, 5}, true);
  tracks[1].conf.vip = MakeRow({5, 5});
  // The medals cover both steps at once, but the waiting time keeps the rewards from being due,
  // and that must not keep the window coming.
  tracks[1].conf.unlock_time = 3600;
  tracks[2].conf.regular = MakeRow({5, 5});
  tracks[2].conf.vip = MakeRow({5, 5}, true);
  // Both have a third golden reward where the regular row has only two. Priced at 20, it is out of
  // reach for 10 medals and well within reach for 100.
  for (std::size_t i : {3, 4}) {
    tracks[i].conf.version = EnumBattlePassRewardsPartVersion::ABSOLUTE_PRICE;
    tracks[i].conf.regular = MakeRow({5, 5});
    tracks[i].conf.vip = MakeRow({5, 5, 20});
  }
  tracks[4].conf.vip.back().reopen = true;
  return tracks;
}

// It opens by itself for as long as there is something to unlock or to claim there without a tap.
TEST(SeasonTrack, LetsTheMainWindowComeToAnEnd) {
  constexpr std::uint32_t NOW = 100'000;
  for (const TrackCase& of : MakeTracks()) {
    SCOPED_TRACE(of.about);
    Inventory inventory;
    inventory.Add(MEDAL, of.medals);
    inventory.Add(TICKET, of.has_ticket);
    BattlePassPartRewards track(&of.conf, inventory);
    // The medals that the update reports as used are spent at once, so the next question is asked
    // with what is left.
    const auto unlock = [&] { inventory.Spend(MEDAL, track.UpdateRewardsStates(track.GetMedalAmount(), NOW)); };
    unlock();  // the last time the game was ended before anything was claimed
    int times = 0;
    for (; times < 20 && track.HasRewardsReadyToUnlock(track.GetMedalAmount(), NOW); ++times) {
      unlock();
      for (auto* row : {&track.regular_rewards, &track.vip_rewards})
        for (BattlePassReward& reward : *row)
          if ((reward.is_auto || std::size_t(reward.index) >= track.regular_rewards.size()) && track.IsDue(reward, NOW))
            reward.state = reward.reopen ? EnumBattlePassRewardState::LOCKED : EnumBattlePassRewardState::CLAIMED;
    }
    EXPECT_LT(times, 20);
    // Only the third track has golden rewards that need no tap; none of them may be left unlocked
    // but unclaimed.
    for (const BattlePassReward& reward : track.vip_rewards) EXPECT_FALSE(reward.is_auto && reward.IsUnlocked());
  }
}

// Scripts name no season with them. What a layout lacks is an error in the log.
TEST(SeasonWindows, ShowTheRunningSeasonWhenTheyAreOpenedByName) {
  PlayedGame game({.level = 26, .knows_everything = true, .has_battle_pass = true});
  game.ComeHome();
  RunSeason();
  int count = 0;
  for (const auto& [name, meta] : UIMetadataBundle::Type2Meta()) {
    const WindowClass* const type = WindowClass::Find(name);
    // Names without a window class and windows that have nothing to do with seasons are passed
    // over.
    if (!type || !WindowClass::Of<UIBattlePassBase>().IsAssignableFrom(*type)) continue;
    SCOPED_TRACE(name);
    UI::OpenAsync(*type, {}, {}, {}, {}, false).Forget();
    game.Step(0.5f);
    EXPECT_TRUE(UI::Find(*type));
    UI::Close(*type, true, UI::Any);
    ++count;
  }
  // Guards the loop itself: if the names or the filter stopped matching, it would check nothing
  // and still pass.
  EXPECT_GT(count, 100);
}

TEST(SeasonWindows, CloseWithoutASeason) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  for (const char* name : {"UIBattlePassCircus21", "UIBattlePassEaster22", "UIBattlePassIntro", "UIGoldenTicket",
                           "UIBattlePassGuideGeneral"}) {
    SCOPED_TRACE(name);
    // The error is announced before the window is opened, since it is logged while the window
    // looks for its season.
    game.ExpectError("No season runs");
    UI::OpenAsync(name, {}, {}, {}, {}, false).Forget();
    game.Step(2);
    EXPECT_FALSE(UI::Find(WindowClass::Named(name)));
  }
}

TEST(SeasonAtStake, IsWhatWarnsWhoLeavesALevel) {
  using Warnings = std::vector<std::pair<const char*, std::string>>;
  // Tells the player that enough points for a reward have been collected and would be lost by
  // giving up.
  const std::string reach =
      "Вы собрали достаточно очков, чтобы получить награду. Уверены, что хотите сдаться и потерять их?";
  // Tells the player that giving up now loses the doubled progress on tasks.
  const std::string twice = "Ой! Если сдашься сейчас, потеряешь двойной прогресс по заданиям!";
  const struct {
    bool is_new_design;
    int attempt;
    Warnings warnings;
  } cases[] = {{true, 0, {{"first_bubble/bubble/reward/icon_01/counter", "x5"}, {"second_bubble/bubble/text", twice}}},
               {true, 1, {{"first_bubble/bubble/reward/icon_01/counter", "x3"}, {"second_bubble/bubble/text", reach}}},
               {false, 0, {{"failed_bubble_season/bubble/text", reach}}}};
  const GameState visit = FindVisit("season_loss");
  for (const auto& of : cases) {
    PlayedGame game(visit);
    const auto& conf = G::self->conf->Get<ConfUIM3FailedBubble>("@ui_m3_failed_bubble");
    // The design and the attempt are set before the visit is led to its place, so the bubbles are
    // built from them.
    const_cast<ConfUIM3FailedBubble&>(conf).enabled = of.is_new_design;
    G::self->m3_levels->FindMainSequence()->SetCurrentLevelAttempt(of.attempt);
    visit.lead(game);
    for (const auto& [label, text] : of.warnings) {
      EXPECT_EQ(game.Text(label), text);
      // Closing one warning brings up the next, so the texts are checked in the order in which
      // they appear.
      game.Press("close_btn");
      game.Step(1);
    }
  }
}

TEST(SeasonBot, PlaysASeasonThrough) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(1);
  const auto& bot = BattlePassTestComponent::Make(*season.pass().GetProto());
  // The windows that are open are printed on failure, as they show where the bot got stuck.
  EXPECT_TRUE(season.game.StepUntil([&] { return !bot.IsBusy(); }, 600)) << season.game.OpenWindows();
  EXPECT_TRUE(season.track().IsAllRewardsUnlocked(0, true));
}

// Its scene and its lessons play as for a new player.
TEST(FirstSeason, IsIntroduced) {
  // Without knows_everything, the player has yet to see the introduction and the lessons, which
  // the other tests skip.
  PlayedGame game({.level = 26, .has_battle_pass = true});
  game.Await<UIBattlePassIntro>(120);
  game.Press("green_btn");
  const BattlePass& season = *G::self->battle_pass_hub->FindActive();
  for (int i = 0; i < 20 && !season.IsTutorialComplete(); ++i) game.ComeHome();
  EXPECT_TRUE(season.GetProgress().HasSeenIntro());
  EXPECT_TRUE(season.IsTutorialComplete());
  EXPECT_TRUE(game.inventory().Has(season.GetProto()->intro_decor, 1));
}

TEST(FirstSeason, LeavesItsDecorAlsoWhenItsSceneIsCutOff) {
  PlayedGame game({.level = 26, .has_battle_pass = true});
  game.Await<UIBattlePassIntro>(120);
  game.Press("green_btn");
  ASSERT_TRUE(game.StepUntil([] { return G::self->idle_mode->IsInEventCutscene(); }, 60));
  // The save falls in the middle of the scene, and the kill right after it leaves that as the last
  // state. The decor must be in place although the scene never finished.
  game.root().SaveStateLocal();
  game.Kill();
  EXPECT_NE(G::self->cutscene_decor_states->GetCutsceneId(Configs::ID("@props/seasons/parcels")), 0u);
}

TEST(SeasonReminder, ComesOnceNearTheEndToWhoHasNoTicket) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetMedalProtoId(), 20);
  season.OpenTrack();
  // ComeHomeUnless is true if the way home was free and false if the offer stood in it. So the
  // offer is absent at first, comes with an hour left, and does not return after it is closed.
  const auto is_offered = [] { return UI::Exists<UIGoldenTicket>(); };
  EXPECT_TRUE(season.game.ComeHomeUnless(is_offered));
  season.game.MoveCalendar(season.pass().SecondsLeft() - 3600);
  season.game.Step(5);
  EXPECT_FALSE(season.game.ComeHomeUnless(is_offered));
  season.game.Press("close_btn");
  season.game.Step(1);
  EXPECT_TRUE(season.game.ComeHomeUnless(is_offered));
}

TEST(OwnSeasons, ComeOneAfterTheOtherWhateverTheServersHold) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  // Leaves the hub enough time to bring in seasons from both sides, of which exactly one may be
  // active.
  game.Step(70);
  const auto& seasons = G::self->battle_pass_hub->GetAllAvailable();
  EXPECT_EQ(std::ranges::count_if(seasons, [](const auto& season) { return season->IsActive(); }), 1);
}

TEST(OwnSeasons, EndOnceAllHasBeenClaimed) {
  SeasonGame season({"@season/lantern_night", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.EarnAll();
  // Unlocks the rewards without opening the track, and ApplyRewards then claims them. No time has
  // passed, so only the claims can have ended the season.
  season.track().UpdateRewardsStates(season.track().GetMedalAmount(), G::GetTimeStamp());
  season.pass().ApplyRewards();
  G::self->battle_pass_hub->Sync(true).Forget();
  season.game.Step(1);
  EXPECT_FALSE(season.pass().IsActive());
}

// The servers' seasons come to who is through with those of everybody.
BattlePassInfo& BeginRemoteSeason(PlayedGame& game) {
  FinishOwnSeasons();
  game.ComeHome();
  game.root().conf->Get<ProtoBattlePass>("@season/lantern_night").is_individual = false;
  BattlePassInfo& info = game.gateway.Get<BattlePassService>().seasons.emplace_back();
  info.id = 7;
  info.proto_id = Configs::ID("@season/lantern_night");
  info.status = EnumBattlePassStatus::Active;
  info.ctime = info.stime = info.srtime = std::uint32_t(game.now());
  info.ftime = info.stime + 3 * 86'400;
  G::self->battle_pass_hub->Sync(true).Forget();
  game.Await<UIBattlePassIntro>(120);
  game.Press("green_btn");
  game.ComeHome();
  return info;
}

// Who has begun one may finish it.
TEST(RemoteSeason, StaysWhenTheServersEndItEarly) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  BattlePassInfo& info = BeginRemoteSeason(game);
  BattlePassHub& hub = *G::self->battle_pass_hub;
  ASSERT_TRUE(hub.FindActive());
  EXPECT_EQ(hub.FindActive()->Info.id, 7u);
  EXPECT_TRUE(hub.FindActive()->GetProgress().HasSeenIntro());
  // The margin of 600 seconds allows for the time that the introduction took.
  EXPECT_NEAR(hub.FindActive()->SecondsLeft(), 3 * 86'400, 600);

  // Changes the season in place on the servers. After the sync the player must still have the full
  // three days, not the early end.
  info.status = EnumBattlePassStatus::Finished;
  info.frtime = std::uint32_t(game.now());
  hub.Sync(true).Forget();
  game.Step(3);
  ASSERT_TRUE(hub.FindActive());
  EXPECT_NEAR(hub.FindActive()->SecondsLeft(), 3 * 86'400, 600);
}

TEST(DemoSeason, NeedsNoServers) {
  PlayedGame game({.level = 26, .knows_everything = true, .has_battle_pass = true});
  FinishOwnSeasons();
  game.ComeHome();
  game.root().conf->Get<ProtoBattlePass>("@season/lantern_night").is_individual = false;
  PartnershipFeatures::battle_pass_force_demo = true;
  G::self->battle_pass_hub->Sync(true).Forget();
  const bool comes = game.WaitFor("UIBattlePassIntro", 120);
  // The flag is static and would outlive this game, so it is reset before the result is checked
  // and cannot reach later tests.
  PartnershipFeatures::battle_pass_force_demo = false;
  EXPECT_TRUE(comes) << game.OpenWindows();
}

// What the servers have is over for who has begun it only when its time is up, or when they take it away.
TEST(RemoteSeason, HoldsBackNewOwnSeasonsAsLongAsItIsThere) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  std::vector<std::uint32_t>& own_seasons = game.root().conf->Get<ConfSeasons>("@seasons").individual;
  // Leaves one own season, which BeginRemoteSeason then finishes. The one that is added afterwards
  // is therefore new to the player and would begin if the servers' season did not hold it back.
  own_seasons = {Configs::ID("@season/post_roads")};
  BeginRemoteSeason(game);
  own_seasons.push_back(Configs::ID("@season/honey_fair"));  // with an update of the game
  BattlePassHub& hub = *G::self->battle_pass_hub;
  hub.Sync(true).Forget();
  game.Step(3);
  ASSERT_TRUE(hub.FindActive());
  EXPECT_EQ(hub.FindActive()->Info.id, 7u);

  game.inventory().Add(std::uint32_t(EnumStock::M3_LIFE_MAX), 3);  // lent with the ticket
  game.ExpectError("[BATTLE_PASS] don't find");
  // Now the servers take the season away. After the syncs the own season must take its place, and
  // the lent lives must be gone once its introduction shows.
  game.gateway.Get<BattlePassService>().seasons.clear();
  for (int i = 0; i < 2; ++i) {
    hub.Sync(true).Forget();
    game.Step(3);
  }
  ASSERT_TRUE(hub.FindActive());
  EXPECT_EQ(hub.FindActive()->Info.proto_id, Configs::ID("@season/honey_fair"));
  game.Restart();  // two welcomes in a row would be too much
  game.Await<UIBattlePassIntro>(120);
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE_MAX), 0);
}

// The scene's decors of two seasons become two for the backyard, of which the player chooses one.
TEST(SeasonDecor, MovesBehindTheHouse) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  const auto has = [&](const char* item) { return game.inventory().GetTotalAmount(Configs::ID(item)); };
  const auto add = [&](const char* item) { game.inventory().Add(Configs::ID(item), 1); };
  // Two decors of one season and one of another: the first two become a single dovecote, the third
  // a stall.
  add("@item/battle_pass/season/post_roads/decor1");
  add("@item/battle_pass/season/post_roads/decor3");
  add("@item/battle_pass/season/honey_fair/decor1");
  game.ExpectError("Could not load module");  // the game's own scripts are away meanwhile
  const vexa::Var decor("decor");
  RunLiveScript({vexa::Set(decor, vexa::Call("BattlePassConvertCutsceneDecorToBackyardDecor")),
                 vexa::Call("BattlePassChangeBackyardDecor", decor, true), vexa::Return(1)});
  EXPECT_EQ(has("@item/battle_pass/season/post_roads/decor1"), 0);
  EXPECT_EQ(has("@item/battle_pass/decor/signpost"), 0);  // the dovecote counts for more
  EXPECT_EQ(has("@item/battle_pass/decor/dovecote"), 1);
  EXPECT_EQ(has("@item/battle_pass/decor/stall"), 1);

  game.Restart();
  game.ComeHome();
  const auto chosen = [] { return BattlePassDecorState::GetSelectedDecor(EnumBattlePassDecorSlot::BACK)->strid; };
  EXPECT_EQ(chosen(), "@item/battle_pass/decor/stall");
  // Fetched only after the restart, as it belongs to the location that is loaded now.
  auto* place = G::self->location_context->current_location()->Owner().GetInChildren<DecorPlaceholderBattlePass>(
      engine::Search::AlsoInactive);
  const auto open = [&] {
    G::self->idle_mode->battle_pass_replacement_monitor->OpenUIShop(place->Owner());
    game.Await<UIBattlePassDecorSelection>();
    // Picks the other decor without settling on it. Going back must keep the stall; only the
    // select button makes the dovecote the choice.
    game.Press("plate_01");
  };
  open();
  game.Press("backwards_btn");
  game.ComeHome();
  EXPECT_EQ(chosen(), "@item/battle_pass/decor/stall");
  open();
  game.Press("select_btn");
  game.ComeHome();
  EXPECT_EQ(chosen(), "@item/battle_pass/decor/dovecote");
}

TEST(SeasonDecor, ComesBackWhenTheClientIsNewer) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.inventory().Add(Configs::ID("@item/battle_pass/season/post_roads/decor2"), 1);
  game.inventory().Add(Configs::ID("@item/battle_pass/decor/dovecote"), 1);
  // Set before the restart, because the migration has to find it when the game starts. Afterwards
  // the scene's decor must be back in the scene, with the backyard's choice still in place.
  engine::Preferences::Get().SetInt(BattlePassMigration::PREF_KEY_FORCE, 1);
  game.Restart();
  game.ComeHome();
  EXPECT_NE(G::self->cutscene_decor_states->GetCutsceneId(Configs::ID("@props/seasons/cart")), 0u);
  const ProtoBattlePassDecor* chosen = BattlePassDecorState::GetSelectedDecor(EnumBattlePassDecorSlot::BACK);
  ASSERT_TRUE(chosen);
  EXPECT_EQ(chosen->strid, "@item/battle_pass/decor/dovecote");
}

}  // namespace
}  // namespace game
