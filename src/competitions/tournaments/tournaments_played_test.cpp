// Tournaments against the tests' gateway and its opponents, by taps in the real game.
#include <gmock/gmock.h>

#include <algorithm>

#include "clubs/clubs_hub.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_reminders.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "match3/flow/level_sequence.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/btn_play_next_level.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/sim/setup/hook_binder.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/reward_utils.h"
#include "records/net/club_calls.h"
#include "records/net/tournament_calls.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/gateway/tournaments_service.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "world/hud/hud_elements.h"
#include "world/next_level.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::Field;

// The service comes back by reference, so what a test changes in its tournaments or rewards is the
// servers' own state and not a copy. The tests change it first and then sync, to let the game
// learn of it.
TournamentsService& Servers(PlayedGame& game) {
  return game.gateway.Get<TournamentsService>();
}

// The type is captured by value because the lambda runs when the game starts, long after this
// function has returned. A test that sets its own before_start replaces this one and has to
// announce the tournament itself. The tournament announced here is the one the tests then find
// under number 1.
GameState WithTmnt(EnumTmntType type) {
  return {.level = 40, .knows_everything = true, .with_server = true, .before_start = [type](PlayedGame& game) {
            PlayedTmnt::Announce(game, type);
          }};
}

// Adds up just the rows that are money itself. Other items and boxes count for nothing, and no
// rows give 0, so a test that compares a balance with this sum should also make sure that the sum
// isn't 0 on both sides.
std::int64_t MoneyFrom(const std::vector<DataTmntReward>& rewards) {
  std::int64_t sum = 0;
  for (const DataTmntReward& reward : rewards)
    if (reward.proto_id == std::uint32_t(EnumStock::MONEY)) sum += reward.amount;
  return sum;
}

// After a start the servers answer first, and others may have something to say.
template <class Window>
void WaitAtHomeFor(PlayedGame& game) {
  // The same question serves twice. It ends the wait early, and it keeps ComeHomeUnless from
  // closing the very window that is wanted when it appears on the way home. Each of the six rounds
  // waits a little and then clears away whatever else has opened.
  const auto has_come = [] { return UI::Exists<Window>(); };
  for (int i = 0; i < 6 && !has_come(); ++i) {
    game.StepUntil(has_come, 4);
    game.ComeHomeUnless(has_come);
  }
  // The loop ends without a word after its sixth round, so the window is asked for once more here.
  game.Await<Window>();
}

// The player goes from the invitation over a level, which brings a medal and thanks for taking part, to the reward for
// the place.
TEST(SocietyRout, IsPlayedFromItsWelcomeToItsReward) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  // ComeHomeUnless gives false when its condition came true before home was reached. False here
  // means that the invitation stood in the way, and the tests that expect no invitation ask for
  // true instead.
  EXPECT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITmntIndividualWelcome>(); }));
  game.Press("green_btn");
  game.EnterLevel();
  game.WinOpenLevel();
  PlayedTmnt::Sync(game);
  EXPECT_EQ(Servers(game).tournaments.at(1).metrics.size(), 1u);

  // Read before the window is opened, so that the gift for taking part shows as a difference of
  // exactly one hammer, whatever the inventory held at the start.
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  game.Press("assembly_btn");
  game.Await<UITmntRewardCongrats>();  // for taking part
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
  game.ComeHome();

  TournamentsService::Tournament& rout = Servers(game).tournaments.at(1);
  // The scores are lowered before End, so that the tournament closes with them and the player's
  // one medal is enough for a place that pays.
  for (auto& [player, score] : rout.scores) score = 1;
  Servers(game).End(rout);
  PlayedTmnt::Sync(game);
  // Three readings follow the payment. The sync has brought the reward but not yet paid it, so the
  // balance is the same after the first Kill. Once the congratulation is open the money is already
  // counted, though its coins are still flying. After the second Kill it must be that same amount,
  // neither lost nor paid twice.
  const std::int64_t money = game.Has(EnumStock::MONEY);
  game.Kill();  // before anybody has seen the reward
  EXPECT_EQ(game.Has(EnumStock::MONEY), money);
  game.Await<UITmntRewardCongrats>(60);
  const std::int64_t paid = game.Has(EnumStock::MONEY);
  EXPECT_GT(paid, money);
  Servers(game).tournaments.clear();
  game.Kill();  // before the coins have landed, and the servers have forgotten the tournament
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), paid);
}

TEST(SocietyRout, HandsOutEachGoalForGoldenMedalsOnce) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  // Looks the tournament up at each use, so the test holds no reference to it across a sync or an
  // opened window.
  const auto tmnt = [] { return G::self->tmnt_hub->FindAllowed<TmntIndividual>(); };
  for (std::uint32_t level = 1; level <= 7; ++level)
    PlayedTmnt::Count(*tmnt(), level, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  const std::int64_t money = game.Has(EnumStock::MONEY), rockets = game.Has(EnumStock::M3_BOOSTER_DOUBLE_ROCKET);
  UITmntIndividual::OpenFromIdleMode(*tmnt());
  // Seven medals reach two goals here, one worth 50 coins and one worth a rocket, and each has its
  // own congratulation. The inner loop taps until the first window is gone. Without it the second
  // round would find the same window again and take it for the second goal.
  for (int goal = 0; goal < 2; ++goal) {
    game.Await<UITmntRewardCongrats>();
    for (; UI::Exists<UITmntRewardCongrats>(); game.Step(0.5f)) game.TapAnything();
  }
  // Time for a third window, which must not come. The count last seen must be 7, the medals the
  // player has, and not the number at which the second goal was reached.
  game.Step(5);
  EXPECT_FALSE(UI::Exists<UITmntRewardCongrats>());
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 50);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_DOUBLE_ROCKET), rockets + 1);
  EXPECT_EQ(tmnt()->GetGoldenMedalsLastSeenCount(), 7u);
}

TEST(SocietyRout, HandsOutNoGoalIntoAnotherWindow) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  for (std::uint32_t level = 1; level <= 4; ++level)
    PlayedTmnt::Count(*G::self->tmnt_hub->FindAllowed<TmntIndividual>(), level, std::uint32_t(EnumTmntMedal::Golden));
  game.WinLevel();
  // Waits for the bar and not for the congratulation, because the other window has to be opened in
  // the short time between the two.
  ASSERT_TRUE(game.StepUntil([&] { return game.IsShown("progressbar_assembly_list"); }, 30));
  game.Press("tuning_btn");
  // Long enough for the congratulation to come if it ignored the window on top. It has to wait,
  // and must not be lost either: it comes as soon as that window is closed.
  game.Step(10);
  EXPECT_FALSE(UI::Exists<UITmntRewardCongrats>());
  game.Press("close_btn");
  game.Await<UITmntRewardCongrats>();
}

TEST(SocietyRout, PaysAGoalOnceThoughTheServersForgetItForAWhile) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  // Brings the player to the given number of golden medals, shows them to the servers and opens
  // the table, where a goal is paid. The loop counts only what is missing, so a second call with
  // the same number adds no medal and merely opens the table again.
  const auto see_medals = [&game](std::int32_t medals) {
    auto& tmnt = *G::self->tmnt_hub->FindAllowed<TmntIndividual>();
    while (tmnt.GetGoldenMedalsCount() < medals) PlayedTmnt::Count(tmnt, 1, std::uint32_t(EnumTmntMedal::Golden));
    PlayedTmnt::Sync(game);
    UITmntIndividual::OpenFromIdleMode(tmnt);
    game.Await<UITmntIndividual>();
    game.Step(10);
    game.ComeHome();
  };
  see_medals(3);
  // Read after the first visit to the table, so it already includes what the goal paid. Any later
  // difference would be a second payment.
  const std::int64_t money = game.Has(EnumStock::MONEY);
  // The exchange empties the servers' list and keeps its contents, medals included. The game then
  // syncs, starts anew and syncs again without the tournament before the same contents are put
  // back, so whatever remembers the payment must outlive the tournament's absence.
  const auto tournaments = std::exchange(Servers(game).tournaments, {});
  PlayedTmnt::Sync(game);
  game.Restart(60);
  game.ComeHome();
  PlayedTmnt::Sync(game);
  Servers(game).tournaments = tournaments;
  PlayedTmnt::Sync(game);
  EXPECT_EQ(G::self->tmnt_hub->FindAllowed<TmntIndividual>()->GetGoldenMedalsCount(), 3);
  see_medals(3);
  EXPECT_EQ(game.Has(EnumStock::MONEY), money);
}

// The counters that say what was paid live for two months.
TEST(SocietyRout, PaysNothingAgainToWhoWasAwayForMonths) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  for (std::uint32_t level = 1; level <= 3; ++level)
    PlayedTmnt::Count(*G::self->tmnt_hub->FindAllowed<TmntIndividual>(), level, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  // This window has to come and go first. It is of the same class as the one for the goal, so the
  // Await further down could otherwise be content with the wrong one.
  WaitAtHomeFor<UITmntRewardCongrats>(game);  // thanks for taking part
  game.ComeHome();
  UITmntIndividual::OpenFromIdleMode(*G::self->tmnt_hub->FindAllowed<TmntIndividual>());
  game.Await<UITmntRewardCongrats>();
  game.ComeHome();
  Servers(game).tournaments.clear();
  // Both rounds use the same game, one after the other: a hundred days without servers, then a
  // hundred more with them. Each absence is longer than the two months that the counters live, so
  // the counters can't be what prevents a second payment.
  for (const bool is_offline : {true, false}) {
    // The list already holds the congratulations from the first part of the test, and in the
    // second round whatever the first one saw, so it must be emptied before each start.
    game.windows_seen.clear();
    game.gateway.is_away = is_offline;
    game.Restart(100 * game.DAY);
    // Windows may come one after another, and each return home makes room for the next. Several
    // rounds are needed before the absence of one means anything.
    for (int i = 0; i < 3; ++i) {
      game.Step(5);
      game.ComeHome();
    }
    EXPECT_FALSE(game.windows_seen.contains("UITmntRewardCongrats")) << is_offline;
  }
}

// The icon may do so while the window opens.
TEST(SocietyRout, CountsAGoalThatItsIconHandsOut) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  TmntHub& hub = *G::self->tmnt_hub;
  const auto tmnt = [&hub] { return hub.FindAllowed<TmntIndividual>(); };
  for (std::uint32_t level = 1; level <= 3; ++level)
    PlayedTmnt::Count(*tmnt(), level, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  UITmntIndividual::OpenFromIdleMode(*tmnt());
  ASSERT_TRUE(game.StepUntil([&] { return game.IsShown("reward_01"); }, 30));
  const auto& place = dynamic_cast<const TmntPlaceIndividual&>(*hub.FindPlace(*tmnt()));
  // Claims the reward past the open window, as the icon would. The returned items must not be
  // empty, or else the window had paid first and the test would show nothing.
  EXPECT_FALSE(tmnt()->ClaimGoldenMedalsReward(place.league, game.inventory()).empty());
  game.Step(5);
  // Three medals were counted, yet the counter reads 1/3. It shows the way to the next goal and
  // not the total, so the window has noticed that the first goal was handed out elsewhere.
  EXPECT_EQ(game.Text("medal_counter/counter"), "1/3");
  EXPECT_FALSE(game.IsShown("reward_01"));
  const Place bar = UI::Find<UITmntIndividual>()->Part("assembly_list_anchor/assembly_list_anim/progressbar_anchor_01");
  EXPECT_FLOAT_EQ(bar["progressbar_anim/progressbar/progressbar"].As<LinearSmoothProgressBar>().GetProgress(), 0.3f);
}

// The dress is for players who lack it.
TEST(SocietyRout, ShowsAllThatAGoalGives) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  // A reference into the running game's own config, so the changes below hold for this game
  // without an update. They are made before the player comes home and reaches the goal.
  auto& goals = G::self->tmnt_hub->config().individual.rewards.front().golden_medals_rewards;
  const std::uint32_t dress = Configs::ID("@item/dress/rire/postmistress");
  goals[0].items.insert(goals[0].items.begin(), IInventory::MakeItem(dress, 1));
  // The condition is a script function. The new item goes to the front of the list, which moves
  // the goal's own first item to index 1, where the expectation below looks for it.
  goals[0].items.front().condition = vexa::Reference("battle_pass", "lacks_uniform");
  game.ComeHome();
  const auto tmnt = [] { return G::self->tmnt_hub->FindAllowed<TmntIndividual>(); };
  for (std::uint32_t level = 1; level <= goals[0].medals; ++level)
    PlayedTmnt::Count(*tmnt(), level, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  UITmntIndividual::OpenFromIdleMode(*tmnt());
  // ElementsAre checks number and order as well: the window has to show the dress first, then the
  // goal's own item, and nothing else. An item with a condition must not be left out while its
  // condition holds.
  EXPECT_THAT(
      game.Await<UITmntRewardCongrats>().rewards,
      ElementsAre(Field(&ItemAmount::proto_id, dress), Field(&ItemAmount::proto_id, goals[0].items[1].proto_id)));
}

// A reminder brings the table along.
TEST(SocietyRout, TellsOfItsGoalsHoweverItOpens) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  const auto tmnt = [] { return G::self->tmnt_hub->FindAllowed<TmntIndividual>(); };
  PlayedTmnt::Count(*tmnt(), 1, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  // The table is asked for as a reminder would do it. The task needs game steps to finish, and its
  // result may be taken only when it is done.
  auto table = G::self->tmnt_hub->GetRatings(*tmnt());
  game.StepUntil([&] { return table.IsDone(); }, 10);
  UITmntIndividual::OpenWithPreloadedRating(*tmnt(), table.Take().ratings);
  game.Await<UITmntIndividual>();
  game.Press("reward_03");
  game.Step(1);
  EXPECT_TRUE(game.IsShown("medal_counter/counter"));
  for (const char* part : {"medal_counter", "bonus_01"}) {
    // A part may be active and still lie outside the screen, which IsShown alone need not tell. So
    // the height of each part is checked too, and it has to lie between 0 and 750.
    const float height = game.ScreenPoint(*game.Get("gift_message_bonus_assembly_list").FindDeep(part)).y;
    EXPECT_TRUE(0 < height && height < 750) << part;
  }
}

TEST(SocietyRout, HandsOutTheGoalsThatWereReachedBeforeItsEnd) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  for (std::uint32_t level = 1; level <= 7; ++level)
    PlayedTmnt::Count(*G::self->tmnt_hub->FindAllowed<TmntIndividual>(), level, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  const std::int64_t rockets = game.Has(EnumStock::M3_BOOSTER_DOUBLE_ROCKET);
  // Saved by hand, so that the state from which the game starts after Kill has the seven medals in
  // it. End comes after this and without a sync, so the device learns that the tournament is over
  // only when it starts again a day later.
  game.root().SaveStateLocal();
  Servers(game).End(Servers(game).tournaments.at(1));
  game.Kill(game.DAY);
  EXPECT_EQ(game.Await<UITmntRewardCongrats>(60).lockbox_index, 1);  // three goals have the last of four looks
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_DOUBLE_ROCKET), rockets + 1);
}

// The player leaves the game in a level, and comes back long after.
TEST(SocietyRout, PaysWhatItOwesThoughTheServersHaveForgottenIt) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  for (std::uint32_t level = 1; level <= 7; ++level)
    PlayedTmnt::Count(*G::self->tmnt_hub->FindAllowed<TmntIndividual>(), level, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  const std::int64_t money = game.Has(EnumStock::MONEY), rockets = game.Has(EnumStock::M3_BOOSTER_DOUBLE_ROCKET);
  // In a level the player can't be congratulated. The sync that follows brings the end and the
  // rewards, and these must be kept until the player is home, by which time the servers no longer
  // know the tournament.
  game.OpenLevel();
  Servers(game).End(Servers(game).tournaments.at(1));
  PlayedTmnt::Sync(game);
  Servers(game).tournaments.clear();
  game.Restart(7 * game.DAY);
  for (int i = 0; i < 4; ++i) {
    game.Step(5);
    game.ComeHome();
  }
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_DOUBLE_ROCKET), rockets + 1);
  // Two debts meet here. The seven medals are worth 50 coins and a rocket, as for a player who
  // opens the table in time, and the place adds the money that the servers granted at the end.
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 50 + MoneyFrom(Servers(game).rewards));
  EXPECT_TRUE(G::self->tmnt_hub->available.empty());
}

TEST(SocietyRout, PaysWhoTookPartBeforeAnUpdateAskedForMoreLevels) {
  // In the first round the medal is counted on this device. In the second it is written straight
  // into the servers' record, so the device can know of it only from a sync. Both players have
  // taken part and both must be paid.
  for (const bool has_played_here : {true, false}) {  // or on another device
    PlayedGame game(WithTmnt(EnumTmntType::Individual));
    game.ComeHome();
    auto& tournament = Servers(game).tournaments.at(1);
    if (has_played_here)
      PlayedTmnt::Count(*G::self->tmnt_hub->FindAllowed<TmntIndividual>(), 1, std::uint32_t(EnumTmntMedal::Golden));
    else
      tournament.metrics[1].value = std::uint32_t(EnumTmntMedal::Golden);
    for (auto& [player, score] : tournament.scores) score = 1;
    PlayedTmnt::Sync(game);
    // The change takes effect with the next start. The player is at level 40 and 90 are now asked
    // for, so the tournament would no longer be open to them if they hadn't taken part already.
    game.update = [](Configs& configs) { configs.Get<ConfTmnt>("@tmnt").min_player_level = 90; };
    game.Restart(2 * game.DAY);
    WaitAtHomeFor<UITmntRewardCongrats>(game);
  }
}

// What the servers grant after the congratulation is given without a window.
TEST(SocietyRout, OpensABoxThatComesLate) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  PlayedTmnt::Count(*G::self->tmnt_hub->FindAllowed<TmntIndividual>(), 1, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  // Marks tournament 1 as congratulated before its rewards exist. What the servers grant from here
  // on has no window to wait for and must be given directly.
  UITmntHelper::SetCongratsShown(1);
  TournamentsService::Tournament& rout = Servers(game).tournaments.at(1);
  for (auto& [player, score] : rout.scores) score = 1;
  Servers(game).End(rout);
  const auto& box = G::self->conf->Get<ProtoBoosterBox>("@season/box/small");
  // One row is kept and turned into a box of which the player gets one. This has to come after
  // End, which is where the rows come from.
  Servers(game).rewards.resize(1);
  Servers(game).rewards.front().proto_id = box.id;
  Servers(game).rewards.front().amount = 1;
  // A copy of the row before it, and then the reference is used to give it a number of its own, so
  // that the two can't be taken for one. No item in the configs has the id 4711, as a row from a
  // later version might.
  DataTmntReward& unknown = Servers(game).rewards.emplace_back(Servers(game).rewards.front());
  unknown.id = unknown.proto_id = 4711;
  const std::uint32_t gift = RewardUtils::GetAllUniqueItems(box.reward).front().proto_id;
  const std::int64_t before = game.inventory().GetTotalAmount(gift);
  PlayedTmnt::Sync(game);
  for (int i = 0; i < 4; ++i) {
    game.Step(5);
    game.ComeHome();
  }
  // The box must have been opened: its content has grown by one and no box is left in the
  // inventory. The row with the unknown item is neither given nor dropped, so exactly one still
  // waits.
  EXPECT_EQ(game.inventory().GetTotalAmount(gift), before + 1);
  EXPECT_EQ(game.inventory().GetTotalAmount(box.id), 0);
  EXPECT_EQ(G::self->tmnt_hub->rewards.CountForTmnt(1), 1);  // one of a later version still waits
}

// Whether the player is still in the club shows only after the tournaments have come.
TEST(ClubsChampionship, PaysWhatItOwesThoughTheServersHaveForgottenIt) {
  PlayedGame game(WithTmnt(EnumTmntType::Clubs));
  game.ComeHome();
  // For clubs the value that goes with a level is not a medal but the id of the club for which it
  // was won.
  PlayedTmnt::Count(*G::self->tmnt_hub->FindAllowed<TmntClubs>(), 1, G::self->clubs_hub->last_club->id);
  PlayedTmnt::Sync(game);
  const std::int64_t money = game.Has(EnumStock::MONEY);
  game.OpenLevel();
  Servers(game).tournaments.at(1).scores.clear();
  Servers(game).End(Servers(game).tournaments.at(1));
  PlayedTmnt::Sync(game);
  Servers(game).tournaments.clear();
  // Has to be set before the restart, since it applies to the next such call, which the start
  // makes. The rewards are then known for a while before the membership is, and they must not be
  // given up in between.
  game.gateway.Next<RPC_CLUB_GET_MEMBERSHIP>(Mishap::Late(3));
  game.Restart(7 * game.DAY);
  WaitAtHomeFor<UITmntRewardCongrats>(game);
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + MoneyFrom(Servers(game).rewards));
}

// They count for the club into which the player has changed, though it is unknown meanwhile.
TEST(ClubsChampionship, CountsLevelsOfAGameThatBeganWithoutServers) {
  PlayedGame game(WithTmnt(EnumTmntType::Clubs));
  game.ComeHome();
  PlayedTmnt::Sync(game);
  auto& clubs = game.gateway.Get<ClubsService>();
  // The change of club happens on the servers alone. The game learns of it only from the question
  // below, and the sync after that tells the tournament.
  clubs.Leave(clubs.player_id);
  clubs.Join("The Tea Rose", "Vera");
  const std::uint32_t club = clubs.ClubOf(clubs.player_id)->info.id;
  const Task<bool> answer = G::self->clubs_hub->CheckMyLastClub();
  game.StepUntil([&] { return answer.IsDone(); });
  PlayedTmnt::Sync(game);
  // The servers are away before the game starts again, so the membership can't be asked for while
  // the level is won. The level has to be counted for the club that was known last, which is the
  // new one.
  game.gateway.is_away = true;
  game.Restart();
  game.WinLevel();
  game.gateway.is_away = false;
  PlayedTmnt::Sync(game);
  EXPECT_TRUE(std::ranges::any_of(Servers(game).tournaments.at(1).metrics, [club](const auto& metric) {
    return metric.second.level != 0 && metric.second.value == club;
  }));
}

// After a start its tournament may be known before its size is.
TEST(ClubsChampionship, LeavesOutAClubThatIsTooSmall) {
  GameState state = WithTmnt(EnumTmntType::Clubs);
  // Replaces the step that WithTmnt has set, so the tournament has to be announced here too. The
  // club is emptied before the game starts, for its size must be too small from the very
  // beginning.
  state.before_start = [](PlayedGame& game) {
    PlayedTmnt::Announce(game, EnumTmntType::Clubs);
    auto& clubs = game.gateway.Get<ClubsService>();
    // The loop runs over a copy of the members, because Leave changes the list that it would
    // otherwise be walking through.
    for (const ClubMember& member : std::vector(clubs.ClubOf(clubs.player_id)->members))
      if (member.player_id != clubs.player_id) clubs.Leave(member.player_id);
  };
  PlayedGame game(std::move(state));
  game.ComeHome();
  PlayedTmnt::Sync(game);
  game.gateway.Next<RPC_CLUB_GET_MEMBERSHIP>(Mishap::Late(3));
  game.Restart();
  game.ComeHome();
  PlayedTmnt::Sync(game);
  // No level is won in this test. So not even an entry without a level may reach the servers,
  // although the tournament was known some time before the club's size.
  EXPECT_TRUE(Servers(game).tournaments.at(1).metrics.empty());
}

// Levels that are won while the servers are away count as soon as they are back.
TEST(SocietyRout, CountsLevelsThatWereWonWithoutServers) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  game.gateway.is_away = true;
  game.WinLevel();
  game.WinLevel();
  EXPECT_TRUE(Servers(game).tournaments.at(1).metrics.empty());
  game.gateway.is_away = false;
  PlayedTmnt::Sync(game);
  EXPECT_EQ(Servers(game).tournaments.at(1).metrics.size(), 2u);
}

TEST(SocietyRout, CountsALevelThatIsWonWhileOneAnswerLeavesItOut) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  game.WinLevel();
  // The servers' whole record is taken away for one sync and then put back, with the first level
  // in it. The second level is won in between, when the last answer didn't name the tournament,
  // and must be counted all the same: one entry from before the gap and one from within it.
  const auto known = std::exchange(Servers(game).tournaments, {});
  PlayedTmnt::Sync(game);
  game.WinLevel();
  Servers(game).tournaments = known;
  PlayedTmnt::Sync(game);
  EXPECT_EQ(Servers(game).tournaments.at(1).metrics.size(), 2u);
}

TEST(SocietyRout, EndsDuringALevel) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  game.WinLevel();
  game.OpenLevel();
  Servers(game).End(Servers(game).tournaments.at(1));
  PlayedTmnt::Sync(game);
  game.WinOpenLevel();
  EXPECT_EQ(G::self->tmnt_hub->metrics.size(), 1u) << "a medal that comes too late is none";
  game.ComeHome();
  // The hub keeps its rows after they are given. Its list is therefore as long as the servers',
  // and yet none of them still waits for tournament 1.
  EXPECT_EQ(Servers(game).rewards.size(), std::size_t(G::self->tmnt_hub->rewards.rewards.size()));
  EXPECT_EQ(G::self->tmnt_hub->rewards.CountForTmnt(1), 0);
}

// Meanwhile its icon has no place to show, but the place may change.
TEST(SocietyRout, LeavesTheHouseInPeaceWhileItsResultsAreCounted) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  game.WinLevel();
  TournamentsService::Tournament& rout = Servers(game).tournaments.at(1);
  for (auto& [player, score] : rout.scores) score = 0;
  PlayedTmnt::Sync(game);
  game.ComeHome();

  // Over since a second ago, but without results. This is the state between the end and the
  // reward, in which the tournament is still listed and can no longer be played.
  rout.is_counted_at_once = false;
  rout.info.ftime = game.gateway.now() - 1;
  PlayedTmnt::Sync(game);
  game.Step(2);
  // With all scores at 0 the player was in front, and now the others overtake. The icon would
  // normally show such a change, but it is hidden during the count, and an activity that waited
  // for it would keep the house busy.
  for (auto& [player, score] : rout.scores) score = 100;
  PlayedTmnt::Sync(game);
  game.ComeHome();
  game.Step(2);
  EXPECT_FALSE(UI::Find<UIIdleHudExt>()->IsPlayingActivities());
}

TEST(Tournaments, EndWhileThePlayerWaitsForOpponents) {
  const auto title_after_the_end = [](EnumTmntType type, auto open, const char* title) {
    PlayedGame game(WithTmnt(type));
    TournamentsService::Tournament& held = Servers(game).tournaments.at(1);
    // Without this the tournament would close with its results at once, and the window would have
    // another thing to say.
    held.is_counted_at_once = false;
    game.ComeHome();
    open(*G::self->tmnt_hub->FindAvailable(type));
    game.Step(5);
    // The end passes while the window is open. No sync tells it so, and it has to notice by the
    // clock.
    game.MoveCalendar(3 * game.DAY);
    game.Step(2);
    return game.Text(title);
  };
  const auto open_rout = [](ITmnt& tmnt) { UITmntIndividual::OpenFromIdleMode(dynamic_cast<TmntIndividual&>(tmnt)); };
  const auto open_marathon = [](ITmnt& tmnt) {
    // A table without any clubs, which is what the player sees while waiting for opponents.
    const Poly<TmntRatings> no_clubs(TmntRatingsBakeryMarathon{});
    UITmntBakeryMarathon::OpenWithPreloadedRating(dynamic_cast<TmntBakeryMarathon&>(tmnt), no_clubs);
  };
  EXPECT_EQ(title_after_the_end(EnumTmntType::Individual, open_rout, "greetings_panel/title_txt"), "Конкурс завершен");
  EXPECT_EQ(title_after_the_end(EnumTmntType::BakeryMarathon, open_marathon, "text_top"), "Конкурс завершен");
}

TEST(Tournaments, InviteNobodyWhileTheirResultsAreCounted) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  TournamentsService::Tournament& rout = Servers(game).tournaments.at(1);
  rout.is_counted_at_once = false;
  rout.info.ftime = game.gateway.now() - 1;
  PlayedTmnt::Sync(game);
  // True means that home was reached and no invitation came. The icon must still open the table,
  // which says that the contest is over, and a level won now must bring no medal.
  EXPECT_TRUE(game.ComeHomeUnless([] { return UI::Exists<UITmntIndividualWelcome>(); }));
  game.Press("assembly_btn");
  game.Await<UITmntIndividual>();
  EXPECT_EQ(game.Text("greetings_panel/title_txt"), "Конкурс завершен");
  game.ComeHome();
  game.WinLevel();
  EXPECT_TRUE(G::self->tmnt_hub->metrics.empty());
}

TEST(Tournaments, CountDownAgainWhenTheyAreProlonged) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  TournamentsService::Tournament& rout = Servers(game).tournaments.at(1);
  rout.is_counted_at_once = false;
  // The first end lies 5 seconds ahead, and the ten steps pass it, so the icon must say that
  // points are being counted. The second round moves the end to two hours from now, and the icon
  // has to return from that state to its countdown.
  for (const std::uint32_t seconds : {5u, 7200u}) {
    rout.info.ftime = game.gateway.now() + seconds;
    PlayedTmnt::Sync(game);
    game.Step(10);
    EXPECT_EQ(game.Text("assembly_btn/image/time_counter/image/text_counter") == "Подсчет", seconds == 5) << seconds;
  }
}

TEST(Tournaments, InviteNobodyToATeaPartyThatWasHeld) {
  PlayedGame game(WithTmnt(EnumTmntType::Chest));
  // The congratulation for the last milestone is the sign that the party was held. With it on
  // record, neither the welcome nor the table may open, though the tournament itself still runs.
  UITmntHelper::SetMilestoneCongratsShown(1, G::self->tmnt_hub->config().chest.milestones.back().id);
  EXPECT_TRUE(game.ComeHomeUnless([] { return UI::Exists<UITmntChestWelcome>() || UI::Exists<UITmntChest>(); }));
}

TEST(SocietyRout, TellsOfItsResultsOnlyWhoHasTakenPart) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  const TmntHub& hub = *G::self->tmnt_hub;
  // One scheduler is asked twice, and it must look at the hub anew each time. Its first answer is
  // no valid time, and after one medal, even before a sync, it has one.
  const NotificationSchedulerTmntFinished after_its_end(DateTime::Now, hub, EnumTmntType::Individual, 30 * game.DAY);
  EXPECT_FALSE(IsValid(after_its_end.SuggestNotificationTime({})));
  PlayedTmnt::Count(*hub.FindAllowed(EnumTmntType::Individual), 1, std::uint32_t(EnumTmntMedal::Golden));
  EXPECT_TRUE(IsValid(after_its_end.SuggestNotificationTime({})));
}

// The table of a contest that the player has not joined would only say that others are still to come.
TEST(GardenWalk, InvitesAgainWhoHasNotPlayed) {
  PlayedGame game(WithTmnt(EnumTmntType::Bugz));
  game.ComeHome();
  game.Restart(game.DAY / 2);
  WaitAtHomeFor<UITmntBugzWelcome>(game);
}

TEST(Tournaments, ARemindersTableComesTooLateWhenThePlayerHasOpenedIt) {
  PlayedGame game(WithTmnt(EnumTmntType::Clubs));
  game.ComeHome();
  TmntClubs& tmnt = *G::self->tmnt_hub->FindAllowed<TmntClubs>();
  PlayedTmnt::Count(tmnt, 1, G::self->clubs_hub->last_club->id);
  PlayedTmnt::Sync(game);
  // Either of these two limits would hold the reminder back: the pause between reminders, and the
  // mark that this tournament has had its turn in the session.
  G::self->limits->Remove(EnumLimit::tmnt_reminder_pause);
  G::self->limits->Remove({EnumLimit::reminder_session, tmnt.Info().id});
  // Applies to the next request for a table, which is the one that the reminder makes. The player
  // opens the window meanwhile, and the steps below outlast the delay. So the reminder's table
  // arrives after the player has opened the window, and must not open it once more when it is
  // closed.
  game.gateway.Next<RPC_TMNT_GET_RATINGS>(Mishap::Late(3));
  ASSERT_TRUE(UITmntHelper::TryRemind<UITmntClubs>(EnumUIAttentionGroup::TMNT_CLUBS_MAIN));
  UITmntClubs::OpenFromIdleMode(tmnt);
  game.Step(5);
  game.Press("close_btn");
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UITmntClubs>());
}

// The player's club has climbed, and its row is still on the way.
TEST(ClubsChampionship, TabsMayBeSwitchedWhileRowsChangePlaces) {
  PlayedGame game(WithTmnt(EnumTmntType::Clubs));
  game.ComeHome();
  Servers(game).tournaments.at(1).scores[G::self->clubs_hub->last_club->id] = 100;
  // The place that the player saw last is put below the one that the score of 100 gives, so the
  // window opens with the row moving. The tabs are then pressed one right after the other, while
  // it is under way.
  G::self->limits->Set({EnumLimit::tmnt_last_seen_place_top_clubs, 1}, 3, G::time_stamp());
  UITmntClubs::OpenFromIdleMode(*G::self->tmnt_hub->FindAllowed<TmntClubs>());
  for (const char* tab : {"top_mark_right", "top_mark_left"}) game.Press(tab);
  game.Step(3);
  EXPECT_TRUE(game.IsShown("clubs_list_rating_scroll_view"));
}

TEST(Tournaments, TheWayToTheTeaPartyStandsWhereItWasLeft) {
  PlayedGame game(WithTmnt(EnumTmntType::Chest));
  // Moves the ids away from the positions in the list, so that a window which took one for the
  // other would stand at the wrong present.
  for (ConfTmntChestMilestone& milestone : G::self->tmnt_hub->config().chest.milestones) milestone.id += 30;
  for (auto& [member, score] : Servers(game).tournaments.at(1).scores) score = 3;
  // The first opening moves along the way and remembers where it stopped. The second has to begin
  // there, so the same present must be active both times.
  for (int opening = 0; opening < 2; ++opening) {
    game.ComeHome();
    UITmntChest::OpenFromIdleMode(*G::self->tmnt_hub->FindAllowed<TmntChest>());
    const auto& window = game.Await<UITmntChest>();
    game.Step(8);
    EXPECT_TRUE(window.Owner().FindDeep("gift_icon02_btn")->IsActive()) << "opening " << opening;
  }
  EXPECT_TRUE(game.IsShown("message_text/text"));  // how many cups are missing
  // The end passes with the window still open. How many cups are missing is of no use any more, so
  // the message has to go even though no results have come.
  Servers(game).tournaments.at(1).is_counted_at_once = false;
  game.MoveCalendar(3 * game.DAY);
  game.Step(1);
  EXPECT_FALSE(game.IsShown("message_text/text"));
}

// There are more milestones than the layout has presents.
TEST(Tournaments, EachPresentOfTheTeaPartyPromisesItsOwnReward) {
  PlayedGame game(WithTmnt(EnumTmntType::Chest));
  game.ComeHome();
  auto& milestones = G::self->tmnt_hub->config().chest.milestones;
  milestones.resize(7);
  // The number starts at 1 and grows in the last statement of the loop, after the id and the cups
  // have used it. The fifth milestone thus has id 5, asks for 50 cups and gives 500 coins, which
  // is the amount that the fifth present must name below.
  for (std::uint32_t number = 1; ConfTmntChestMilestone & milestone : milestones) {
    milestone.id = number;
    milestone.cups_required = 10 * number;
    milestone.rewards = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 100 * number++)};
  }
  for (auto& [member, score] : Servers(game).tournaments.at(1).scores) score = 6;
  UITmntChest::OpenFromIdleMode(*G::self->tmnt_hub->FindAllowed<TmntChest>());
  const auto& window = game.Await<UITmntChest>();
  game.Step(25);
  game.Press("gift_icon05_btn");
  game.Step(1);
  const SceneObject* const amount = window.Owner().FindDeep("gift_message_bonus")->FindDeep("text");
  EXPECT_EQ(amount->Get<Label>()->text, "x500");
}

// The others

struct Kind {
  EnumTmntType type;
  // Serves twice: it is looked for in the list of open windows, and it names the test case.
  // GoogleTest allows only letters, digits and underscores there and wants no name twice.
  const char* welcome;
  std::vector<const char*> way_to_level;  // what is pressed from there to the window before a level
};

// Individual tournaments and the rainbow rush aren't here, since they have tests of their own. The
// marathon needs a card to be chosen, and the champions have a second green button before the
// level.
const Kind KINDS[] = {
    {EnumTmntType::Chest, "UITmntChestWelcome", {"green_btn"}},
    {EnumTmntType::Clubs, "UITmntClubsWelcome", {"green_btn"}},
    {EnumTmntType::Bugz, "UITmntBugzWelcome", {"green_btn"}},
    {EnumTmntType::BakeryMarathon, "UITmntBakeryMarathonWelcome", {"green_btn", "card01"}},
    {EnumTmntType::Champs, "UITmntChampsWelcome", {"green_btn", "green_btn"}},
};

// JoinChampions lets the player take part as if all levels before had been won.
void JoinChampions(PlayedGame& game) {
  const auto find = [] { return G::self->tmnt_hub->FindAvailable<TmntChamps>(); };
  game.StepUntil([&] { return find() != nullptr; }, 20);
  // An entry for level 0, which stands for no level that was won. It is the reason why the tests
  // below look for entries with another level when they want to know whether a victory counted.
  PlayedTmnt::Count(*find(), 0, 0);
}

struct TournamentKind : testing::TestWithParam<Kind> {
  static void GoToLevel(PlayedGame& game) {
    const Kind& kind = GetParam();
    // Must come before the way home, for the champions' welcome is shown only to players who may
    // take part.
    if (kind.type == EnumTmntType::Champs) JoinChampions(game);
    for (auto& [opponent, score] : Servers(game).tournaments.at(1).scores) score = 0;
    EXPECT_FALSE(game.ComeHomeUnless([&] { return game.OpenWindows().find(kind.welcome) != std::string::npos; }));
    for (const char* button : kind.way_to_level) game.Press(button);
  }
};

TEST_P(TournamentKind, IsPlayedFromItsWelcomeToItsReward) {
  const Kind& kind = GetParam();
  PlayedGame game(WithTmnt(kind.type));
  TournamentsService::Tournament& held = Servers(game).tournaments.at(1);
  GoToLevel(game);
  // The servers are away from before the level begins until after it is won, so the entry must be
  // kept on the device and sent by the sync that follows.
  game.gateway.is_away = true;  // the level counts all the same
  game.EnterLevel();
  game.WinOpenLevel();
  game.gateway.is_away = false;
  PlayedTmnt::Sync(game);
  EXPECT_TRUE(std::ranges::any_of(held.metrics, [](const auto& metric) { return metric.second.level != 0; }));
  game.ComeHome();

  const std::int64_t money = game.Has(EnumStock::MONEY);
  // In the tea party the cups of the members count together, so a high score for each reaches a
  // milestone. In the other kinds scores belong to opponents, and without them the player is
  // first.
  if (kind.type == EnumTmntType::Chest)
    for (auto& [member, score] : held.scores) score = 20;
  else
    held.scores.clear();
  Servers(game).End(held);
  PlayedTmnt::Sync(game);
  game.Kill();  // before anybody has seen the reward
  WaitAtHomeFor<UITmntRewardCongrats>(game);
  game.Kill();  // before it has landed
  for (int i = 0; i < 5; ++i) {
    game.Step(4);
    game.ComeHome();
  }
  // Makes sure that money was granted at all. Without this the comparison that follows would also
  // hold for a tournament that pays nothing.
  EXPECT_GT(MoneyFrom(Servers(game).rewards), 0);
  EXPECT_EQ(game.Has(EnumStock::MONEY) - money, MoneyFrom(Servers(game).rewards));
  EXPECT_EQ(UITmntHelper::MilestoneCongratsAlreadyShown(1, 1), kind.type == EnumTmntType::Chest);
}

TEST_P(TournamentKind, MayEndDuringALevel) {
  PlayedGame game(WithTmnt(GetParam().type));
  TournamentsService::Tournament& held = Servers(game).tournaments.at(1);
  GoToLevel(game);
  game.EnterLevel();
  Servers(game).End(held);
  PlayedTmnt::Sync(game);
  game.WinOpenLevel();
  PlayedTmnt::Sync(game);
  game.ComeHome();
  // The level was won after the end, so it may not be counted, whichever of the two syncs might
  // carry it. An entry for level 0 is allowed, since the champions have one from joining.
  EXPECT_TRUE(std::ranges::none_of(held.metrics, [](const auto& metric) { return metric.second.level != 0; }));
  EXPECT_EQ(G::self->tmnt_hub->rewards.CountForTmnt(1), 0);
  game.WinLevel();
}

INSTANTIATE_TEST_SUITE_P(All, TournamentKind, testing::ValuesIn(KINDS),
                         [](const auto& info) { return std::string(info.param.welcome); });

// The best of all have won them all, and the next tournament may begin during a level.
TEST(Champions, NeverRunOutOfLevelsAndKeepTheOneThatIsPlayed) {
  PlayedGame game(WithTmnt(EnumTmntType::Champs));
  JoinChampions(game);
  game.ComeHome();
  LevelSequence& levels = G::self->tmnt_hub->FindAllowed<TmntChamps>()->GetLevelSequence();
  // One past the last index, which is where a player stands who has won them all. The window has
  // to begin again at 0 instead of asking for a level that doesn't exist.
  levels.SetLevel(levels.GetLevelsCount());
  UITmntChamps::OpenFromIdleMode(*G::self->tmnt_hub->FindAllowed<TmntChamps>());
  game.Await<UITmntChamps>();
  game.Press("green_btn");
  game.Await<UIM3LevelDescription>();
  EXPECT_EQ(levels.GetCurrentLevelIndex(), 0);

  levels.SetLevel(5);
  game.EnterLevel();
  Servers(game).End(Servers(game).tournaments.at(1));
  Servers(game).Announce(EnumTmntType::Champs);
  PlayedTmnt::Sync(game);
  const auto* const next = G::self->tmnt_hub->FindAvailable<TmntChamps>();
  ASSERT_EQ(next->Info().id, 2u);
  // Asked only for its effect. Both tournaments play the same sequence, and the new one would
  // start it anew, but a level is open, so the index must stay at 5. Once the level is over the
  // same question puts it back to 0.
  next->GetLevelSequence();
  EXPECT_EQ(levels.GetCurrentLevelIndex(), 5);
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_EQ(next->GetLevelSequence().GetCurrentLevelIndex(), 0);
}

TEST(Champions, InviteNobodyWhileTheirPointsAreCounted) {
  PlayedGame game(WithTmnt(EnumTmntType::Champs));
  JoinChampions(game);
  EXPECT_TRUE(UIM3Helper::IsActiveTmntChamps());
  TournamentsService::Tournament& champions = Servers(game).tournaments.at(1);
  // Order matters here: the count is held back first and the end set after it, so that the sync
  // finds a tournament that is over and has no results. The champions' mode must then be off,
  // though the tournament is still listed.
  champions.is_counted_at_once = false;
  champions.info.ftime = game.gateway.now() - 1;
  PlayedTmnt::Sync(game);
  EXPECT_FALSE(UIM3Helper::IsActiveTmntChamps());
}

TEST(Champions, BeginNoLevelAfterTheEnd) {
  PlayedGame game(WithTmnt(EnumTmntType::Champs));
  JoinChampions(game);
  game.ComeHome();
  UITmntChamps::OpenFromIdleMode(*G::self->tmnt_hub->FindAllowed<TmntChamps>());
  game.Await<UITmntChamps>();
  game.Press("green_btn");
  game.Await<UIM3LevelDescription>();
  // The window before the level is open when the tournament ends. It has to close by itself, or
  // its button would begin a level that belongs to nothing.
  game.MoveCalendar(10 * game.DAY);
  game.Step(3);
  EXPECT_EQ(UI::Find<UIM3LevelDescription>(), nullptr);
}

TEST(Champions, AreNeverAnotherTournamentWithTheirNumber) {
  PlayedGame game(WithTmnt(EnumTmntType::Individual));
  game.ComeHome();
  // Only the id inside the new tournament's info is changed, so the servers now name two
  // tournaments of different types with the same number. The hub must not give out the one it
  // knows as a tournament of champions.
  Servers(game).Announce(EnumTmntType::Champs).info.id = 1;
  PlayedTmnt::Sync(game);
  EXPECT_FALSE(G::self->tmnt_hub->FindAvailable(EnumTmntType::Champs));
}

TEST(Champions, LeaveTheirPlayButtonToTheStoryAfterTheEnd) {
  PlayedGame game(WithTmnt(EnumTmntType::Champs));
  JoinChampions(game);
  game.ComeHome();
  // Starts as null, so the comparison at the end also fails if the button never calls back.
  const LevelSequence* opened = nullptr;
  BtnPlayNextLevel button(UI::Find<UIIdleHudExt>()->Part("ui_safe_area/play_btn_anchor/play_btn_anim"),
                          *G::self->tmnt_hub->FindAllowed<TmntChamps>(),
                          [&opened](LevelSequence* levels, BonusLevels*) { opened = levels; });
  // The button was made for the tournament and outlives it. It must decide at the press, and not
  // when it is made, which levels it opens.
  game.MoveCalendar(10 * game.DAY);
  game.Step(1);
  button.OnPlay();
  EXPECT_EQ(opened, G::self->m3_levels->GetMainSequence());
}

TEST(Champions, StayAwayWhenTheirLevelsAreOfAnotherKind) {
  PlayedGame game(WithTmnt(EnumTmntType::Champs));
  G::self->tmnt_hub->config().champs.sequence = Configs::ID("@m3/sequences/bonus");
  // Nothing is expected in so many words. The test holds if the game gets through joining, the way
  // home and a level, though the sequence in the config is not of the champions' kind.
  JoinChampions(game);
  game.ComeHome();
  game.WinLevel();
}

TEST(TournamentOfRainbows, GoesOnThoughTheNextOneIsListedBeforeIt) {
  PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
  game.ComeHome();
  G::self->tmnt_hub->FindAllowed<TmntRainbowRush>()->Start();
  Servers(game).Announce(EnumTmntType::RainbowRush);
  PlayedTmnt::Sync(game);
  // The running race must be found by its having started and not by its position. The loop looks
  // in one order, turns the list round and looks in the other.
  std::ranges::reverse(G::self->tmnt_hub->available);
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(G::self->tmnt_hub->FindAllowed<TmntRainbowRush>()->IsStarted());
    std::ranges::reverse(G::self->tmnt_hub->available);
  }
}

TEST(TournamentOfRainbows, PaysItsWinnerOnce) {
  PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
  G::self->tmnt_hub->config().rainbow_rush.tutorial = 4711;  // an update has removed it
  EXPECT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITmntRainbowRushWelcome>(); }));
  game.Press("green_btn");
  game.Await<UITmntRainbowRushStartEvent>();
  game.Press("continue_btn");
  game.Await<UITmntRainbowRush>();
  game.Press("close_btn");
  game.ComeHome();
  game.WinLevel();
  game.ComeHome();

  const std::int64_t money = game.Has(EnumStock::MONEY);
  // A race lasts an hour, so this ends the one that was started above. Its prize of 300 is then
  // put at risk twice, by a Kill while the result shows and by another while the prize is on its
  // way.
  game.MoveCalendar(3600);
  WaitAtHomeFor<UITmntRainbowRush>(game);
  game.Step(1);
  game.Kill();  // while the result shows
  WaitAtHomeFor<UITmntRainbowRush>(game);
  game.Press("green_btn");
  game.Await<UITmntRewardCongrats>();
  game.Kill();  // before the prize has landed
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 300);
}

// The player leads while the table is open, and is overtaken in the last seconds.
TEST(TournamentOfRainbows, FindsItsWinnerAfterTheEnd) {
  PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
  game.ComeHome();
  const auto rush = []() -> TmntRainbowRush& { return dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(1)); };
  rush().Start();
  game.WinLevel();
  game.ComeHome();
  // Their points grow with the time of the race. Twenty seconds before its end the others are
  // still behind the player, and with their last points they pass. The result must therefore be
  // taken from the final standing and not from the table that was open.
  for (auto& [opponent, score] : Servers(game).tournaments.at(1).scores) score = 3595;  // a point a second
  game.MoveCalendar(rush().RainbowRushSecondsLeft() - 20);
  UITmntRainbowRush::OpenFromIdleMode(rush());
  game.Await<UITmntRainbowRush>();
  game.StepUntil([&] { return !rush().rating.empty(); }, 5);
  // Places count from 0, so this is the lead.
  EXPECT_EQ(rush().my_place, 0u);

  const std::int64_t money = game.Has(EnumStock::MONEY);
  game.MoveCalendar(20);
  game.Step(3);
  game.Press("green_btn");
  game.ComeHome();
  EXPECT_TRUE(rush().IsClosed());
  EXPECT_EQ(game.Has(EnumStock::MONEY), money);
}

// The servers end the tournament during the race, and then forget it: they refuse its table, or send an empty one. A
// level that is lost still brings nothing.
TEST(TournamentOfRainbows, PaysItsWinnerThoughTheServersHaveForgottenIt) {
  // The two rounds are the two ways of forgetting. With 0 the game runs on, and the servers refuse
  // the table of a tournament they don't have. With three days the game starts anew and gets a
  // table without rows.
  for (const std::int64_t seconds_away : {0l, 3 * PlayedGame::DAY}) {
    SCOPED_TRACE(seconds_away);
    PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
    game.ComeHome();
    const auto rush = []() -> TmntRainbowRush& { return dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(1)); };
    rush().Start();
    Servers(game).tournaments.at(1).scores = {{201, 0}};
    game.WinLevel();
    PlayedTmnt::Sync(game);
    Servers(game).End(Servers(game).tournaments.at(1));
    PlayedTmnt::Sync(game);
    // Taken before a level that is going to be lost. The rainbow set off in it earns points at
    // first, and these must be gone again even after the progress is saved.
    const std::uint32_t score = rush().GetScore();
    game.OpenLevel();
    UIM3::active->m3->OnRainbowActivation({3, 3}, 100, EnumRainbowActivationType::SimpleRainbowDestruction, 0);
    UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
    game.ComeHome();
    rush().SaveProgress();
    EXPECT_EQ(rush().GetScore(), score);

    const std::int64_t money = game.Has(EnumStock::MONEY);
    Servers(game).tournaments.clear();
    if (seconds_away == 0) {
      game.MoveCalendar(3600);
    } else {
      // Has to be in place before the restart, because the game may ask for the table as soon as
      // it starts.
      game.gateway.On<RPC_TMNT_GET_RATINGS>(
          [](RPC_TMNT_GET_RATINGS& call) { call.rsp.ratings = Poly<TmntRatings>(TmntRatingsRainbowRush()); });
      game.Restart(seconds_away);
    }
    WaitAtHomeFor<UITmntRainbowRush>(game);
    game.Press("green_btn");
    game.ComeHome();
    EXPECT_EQ(game.Has(EnumStock::MONEY), money + 300);
    PlayedTmnt::Sync(game);
    EXPECT_TRUE(G::self->tmnt_hub->available.empty());
  }
}

TEST(TournamentOfRainbows, MayBeginWhileThePlayerIsAtHome) {
  PlayedGame game({.level = 40, .date = 10 * PlayedGame::DAY, .knows_everything = true, .with_server = true});
  game.ComeHome();
  PlayedTmnt::Announce(game, EnumTmntType::RainbowRush);
  PlayedTmnt::Sync(game);
  const auto rush = []() -> TmntRainbowRush& { return dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(1)); };
  rush().Start();
  game.MoveCalendar(100);
  game.ComeHome();
  game.Press("rainbow_rush_btn");
  game.Await<UITmntRainbowRush>();
  game.Step(2);
  // Places count from 0, so 11 is shown as 12. The table has fewer rows than there are places, and
  // the player is put in the last one without those in between.
  EXPECT_EQ(rush().my_place, 11u);
  EXPECT_EQ(game.Text("bubble_05/plate/numbers/02/text"), "12");  // in the last row, though others are between
  EXPECT_TRUE(game.IsShown("bubble_05/plate/plate_01"));

  // The clock goes back by three days during a race. Reckoned from its start alone the race would
  // then have three days more to run, but what is left may never be longer than the hour that a
  // race lasts.
  game.Restart(-3 * game.DAY);  // the clock was ahead
  EXPECT_TRUE(game.StepUntil([&] { return rush().RainbowRushSecondsLeft() <= 3600; }, 20));
}

// Others' races are stamped by the servers, whose clock may be hours ahead of the player's.
TEST(TournamentOfRainbows, CountsWhatOthersReachByAnyClock) {
  PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
  game.ComeHome();
  const auto rush = []() -> TmntRainbowRush& { return dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(1)); };
  rush().Start();
  game.MoveCalendar(600);
  game.Step();
  for (const std::uint32_t ahead : {0u, 3u * 3600}) {
    TmntHubLocalData known = G::self->tmnt_hub->GetDataToSave();
    // The gap between the two stamps is how the game knows by how much the servers' clock is ahead
    // of its own.
    known.last_server_sync_stamp = known.last_local_sync_stamp + ahead;
    G::self->tmnt_hub->OnLoad(known);
    std::vector<TmntRatingsCommonItem> others(1);
    others[0].player_id = 201;
    // By the servers' clock the other player began 600 seconds ago and reached 50 points after 300
    // of them, so the points must count. Taken for local time, the start would lie 10200 seconds
    // in the future in the second round, and the score would be missing.
    others[0].stime = G::time_stamp() + ahead - 600;
    TmntScoreHistory& step = others[0].score_history.emplace_back();
    step.score = 50;
    step.ctime = 300;
    rush().UpdateRating(others);
    EXPECT_EQ(rush().rating.at(0).score, 50u) << ahead;
  }
}

TEST(TournamentOfRainbows, PromisesNothingWhenNoRaceFitsAnyMore) {
  PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
  game.ComeHome();
  game.Press("play_btn");
  const Place card = game.Await<UIM3LevelDescription>().Part("card_left/card_rainbow_rush_start");
  EXPECT_TRUE(card->IsActive());
  // Passes the time while the card is still on the screen, so that the tap meets an offer which
  // has just run out. The card has to go, and no race may begin.
  game.MoveCalendar(dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(1)).RainbowRushSecondsLeft());
  game.Tap("card_rainbow_rush_start/card_anim/card/start_btn");
  game.Step(1);
  EXPECT_FALSE(card->IsActive());
  EXPECT_FALSE(UI::Exists<UITmntRainbowRushStartEvent>());
}

TEST(TournamentOfRainbows, CountsTheWinAtOnceAndTheFinaleWithTheVictory) {
  PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
  game.ComeHome();
  const auto rush = []() -> TmntRainbowRush& { return dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(1)); };
  rush().Start();
  game.OpenLevel();
  std::uint32_t at_the_win = 0;
  M3Sim& board = *UIM3::active->m3;
  // The score is read before the extra rainbow is set off, in the same event. It therefore shows
  // what the win alone has brought, and the rainbow after it stands for the finale.
  board.OnEvent.Add([&](M3Event event) {
    if (event != M3Event::Win) return;
    at_the_win = rush().GetScore();
    board.OnRainbowActivation({3, 3}, 100, EnumRainbowActivationType::SimpleRainbowDestruction, 0);
  });
  game.WinOnBoard();
  EXPECT_GT(at_the_win, 0u);
  // The rainbow of the finale must add at least 500 points to what the win gave. The second check
  // asks that the score last shown has caught up with it.
  EXPECT_GE(rush().GetScore(), at_the_win + 500);
  EXPECT_EQ(rush().GetScore(), rush().last_score());
}

TEST(BakeryMarathon, IsExplainedInTheHouseAndAtItsTable) {
  GameState state = WithTmnt(EnumTmntType::BakeryMarathon);
  state.knows_everything = false;
  PlayedGame game(state);
  const auto is_known = [](const char* lesson) {
    return G::self->tutorial->GetTutorialState(Configs::ID(lesson)) == EnumTutorialState::Complete;
  };
  TournamentsService::Tournament& held = Servers(game).tournaments.at(1);
  // The end is put a second into the past and its true value kept, so the same tournament can be
  // open again further down. While it is over the lesson must be neither shown nor marked as
  // learnt, for the player would then miss it the next time.
  const std::uint32_t end = std::exchange(held.info.ftime, game.gateway.now() - 1);
  held.is_counted_at_once = false;
  PlayedTmnt::Sync(game);
  game.ComeHome();
  EXPECT_FALSE(is_known("@tutorial/idle/tmnt_bakery_marathon_welcome")) << "this one is over, but not the next";

  held.info.ftime = end;
  PlayedTmnt::Sync(game);
  game.ComeHome();
  EXPECT_TRUE(is_known("@tutorial/idle/tmnt_bakery_marathon_welcome"));
  UITmntBakeryMarathon::OpenFromIdleMode(*G::self->tmnt_hub->FindAllowed<TmntBakeryMarathon>());
  EXPECT_TRUE(game.StepUntil([] { return UI::Exists<UITutorialBubble>(); }, 20)) << game.OpenWindows();
  game.ComeHome();
  EXPECT_TRUE(is_known("@tutorial/idle/tmnt_bakery_marathon_main_screen"));
}

// The servers may close the race while its result shows, or never have heard of the player.
TEST(TournamentOfRainbows, PaysNobodyElse) {
  for (const bool is_known : {true, false}) {
    SCOPED_TRACE(is_known);
    PlayedGame game(WithTmnt(EnumTmntType::RainbowRush));
    EXPECT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITmntRainbowRushWelcome>(); }));
    game.Press("green_btn");
    game.Await<UITmntRainbowRushStartEvent>();
    game.Press("continue_btn");
    game.Await<UITmntRainbowRush>();
    game.Press("close_btn");
    game.ComeHome();

    TournamentsService::Tournament& held = Servers(game).tournaments.at(1);
    PlayedTmnt::Sync(game);
    // Cleared after the sync that could have sent the player's entry, so the servers have no trace
    // of the player when the race is settled. In the other round the entry stays.
    if (!is_known) held.metrics.clear();
    const std::int64_t money = game.Has(EnumStock::MONEY);
    game.MoveCalendar(3600);
    WaitAtHomeFor<UITmntRainbowRush>(game);
    // The table has to arrive before End. The result is then already on the screen when the sync
    // takes the tournament away, and the button must still close the race, without a prize.
    game.Step(5);  // its table comes
    Servers(game).End(held);
    PlayedTmnt::Sync(game);
    game.Press("green_btn");
    game.ComeHome();
    EXPECT_TRUE(dynamic_cast<TmntRainbowRush&>(TmntHub::Latest(1)).IsClosed());
    EXPECT_EQ(game.Has(EnumStock::MONEY), money);
  }
}

}  // namespace
}  // namespace game
