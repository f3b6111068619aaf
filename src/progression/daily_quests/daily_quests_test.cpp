#include "records/progression/daily_quests.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "common/partnership_features.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/sim/sim.h"
#include "match3/view/ui_m3.h"
#include "progression/collections/collections_manager.h"
#include "progression/daily_quests/daily_quest_marker_generator.h"
#include "progression/daily_quests/daily_quest_schedule.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/daily_quests/quest_progress_data.h"
#include "records/json.h"
#include "records/meta_data.h"
#include "records/save/state.h"
#include "records/shared/limits.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/gateway/daily_quests_service.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"

namespace game {
namespace {

DailyQuestSystem& DailyQuests() {
  return *G::self->daily_quests;
}

GameState WithDailyQuests(int level, bool with_server = false) {
  return {.level = level, .knows_everything = true, .with_server = with_server, .has_daily_quests = true};
}

void RunOutNewcomersQuest(PlayedGame& game) {
  game.ComeHome();
  ASSERT_TRUE(DailyQuests().HasCurrentQuest());
  game.Restart(4 * game.DAY + 60);
  game.ComeHome();
}

TEST(DailyQuest, GrantsStepsByTheirSumsAndEnds) {
  ConfDailyQuest conf;
  for (const std::uint32_t chips : {10, 20, 30}) conf.rewards.emplace_back().collect_amount = chips;
  struct Case {
    std::uint32_t chips, granted, in_step;
  };
  for (const Case& one : {Case{9, 0, 9}, {10, 1, 0}, {31, 2, 1}, {60, 3, 0}}) {
    DailyQuest quest(5, conf, 100, 50);
    quest.CollectChips(one.chips, false);
    const auto restored = std::make_shared<DailyQuest>(5, conf, 100, 50, quest.ToData(1));
    EXPECT_EQ(restored->rewards_granted, one.granted);
    EXPECT_EQ(restored->GetCurrentRewardCollectedChipsAmount(), one.in_step);
    EXPECT_EQ(restored->state == DailyQuest::State::EndedAllRewardsGranted, one.granted == 3);
    EXPECT_EQ(QuestProgressDataQuest(restored).GetCollectedChipsAmount(), one.granted == 3 ? 30 : one.in_step);
  }

  DailyQuest quest(5, conf, 100, 50);
  quest.Update(150);
  quest.CollectChips(10, false);
  quest.Update(151);
  quest.CollectChips(50, false);
  EXPECT_EQ(quest.rewards_granted, 1u);
  EXPECT_FALSE(quest.FullyEnded());
  quest.MarkRewardsAsCollected();
  EXPECT_TRUE(quest.FullyEnded());

  quest.ResetLastCollectedChipsAmount();
  conf.rewards.front().collect_amount = 100;
  const DailyQuest updated(5, conf, 100, 50, quest.ToData(1));
  EXPECT_EQ(updated.rewards_granted, 1u) << "what was paid is not asked for again";
  EXPECT_EQ(updated.GetRewardToCollectCollectedChipsAmount(), 0u);
}

TEST(DailyQuests, CountTheChipsOfWonLevelsAndShowThemOnTheBoard) {
  PlayedGame game(WithDailyQuests(13));
  game.ComeHome();
  ASSERT_TRUE(DailyQuests().HasCurrentQuest());
  DailyQuests().AddXpBonus(600);
  game.OpenLevel();
  std::vector<std::string> marks;
  const Subscription watching = game.mode().ui_m3->m3->OnMarkerRemoved.Subscribe(
      [&](M3Chip*, M3MarkerType, const std::string& text) { marks.push_back(text); });
  for (int move = 0; move < 10 && marks.empty(); ++move) game.PlayToTheEnd(1);
  game.Step(2);
  ASSERT_FALSE(marks.empty());
  const std::uint32_t counted = DailyQuests().GetM3SessionCollectedChips();
  EXPECT_GE(counted, 2 * std::uint32_t(std::stoi(marks.front())));
  EXPECT_EQ(counted % 2, 0u);
  EXPECT_EQ(DailyQuests().current_quest->collected_chips_amount, 0u);

  game.WinOnBoard();
  game.ComeHome();
  const std::uint32_t credited = DailyQuests().current_quest->collected_chips_amount;
  EXPECT_GE(credited, counted);
  EXPECT_FALSE(DailyQuests().HasProgressToShow());
  game.LoseLevel();
  EXPECT_EQ(DailyQuests().current_quest->collected_chips_amount, credited);
}

TEST(DailyQuests, MarkTheirOwnChipsOnTheBoardThatIsPlayed) {
  PlayedGame game({.level = 12});
  game.OpenLevel();
  M3Sim& board = *game.mode().ui_m3->m3;
  ConfDailyQuestMarkerSettings settings =
      G::self->conf->Get<ConfDailyQuestMarkerSettings>("@daily_quests/markers_settings");
  settings.default_delay = 0;
  std::vector<std::pair<M3Chip*, std::string>> marks;
  const Subscription watching = board.OnMarkerRemoved.Subscribe(
      [&](M3Chip* chip, M3MarkerType, const std::string& text) { marks.emplace_back(chip, text); });
  ASSERT_EQ(board.fields.size(), 2u);
  for (const int index : {0, 1}) {
    board.SetFieldIdx(index);
    const std::vector<M3Chip*>& chips = board.field->chips;
    const auto lemon = std::ranges::find(chips, std::uint32_t(M3Chips::yellow), &M3Chip::type);
    ASSERT_NE(lemon, chips.end());
    M3ChipList match;  // with another piece, such as a cat of their colour
    match.push_back(*std::ranges::find_if(chips, [&](M3Chip* chip) { return chip->type() != (*lemon)->type(); }));
    match.push_back(*lemon);

    DailyQuestMarkerGenerator generator(board, (*lemon)->type(), settings);
    generator.SetMarker(match, true);
    generator.Track(**lemon, 3);
    generator.OnComboEnd();
    EXPECT_EQ(std::exchange(marks, {}), (decltype(marks){{*lemon, "+1"}, {*lemon, "+3"}}));
  }
  board.SetFieldIdx(0);
}

TEST(DailyQuests, CountEveryChipOnceFromTheFirstMoveOn) {
  PlayedGame game(WithDailyQuests(13));
  game.OpenLevel();
  M3Sim& board = *game.mode().ui_m3->m3;
  auto& conf = G::self->conf->Get<ConfDailyQuest>("@daily_quests/lemons");

  // The quest is for whatever the first move matches.
  std::uint32_t matched = 0;
  const auto take_first = [&](const M3ChipList& chips) {
    if (matched != 0) return;
    conf.chip = chips.front()->type();
    matched = std::uint32_t(chips.size());
  };
  const Subscription matches =
      board.OnMatch.Subscribe([&](const M3ChipList& chips, bool, std::uint32_t) { take_first(chips); });
  const Subscription replaces =
      board.OnReplace.Subscribe([&](const M3Sim::Replacement& made, bool, std::uint32_t) { take_first(made.chips); });
  game.MakeMove();
  ASSERT_TRUE(game.StepUntil([&] { return matched != 0; }));
  game.Step(0.3f);
  EXPECT_EQ(DailyQuests().GetM3SessionCollectedChips(), matched);

  // The next level may begin before the house has paid the last step.
  DailyQuests().current_quest->CollectChips(10000, false);
  const std::uint32_t counted = DailyQuests().GetM3SessionCollectedChips();
  game.PlayToTheEnd(4);
  EXPECT_EQ(DailyQuests().GetM3SessionCollectedChips(), counted);
  EXPECT_FALSE(DailyQuests().WillLostReward());
}

TEST(DailyQuests, AndCollectionsAreExplained) {
  PlayedGame game({.level = 19, .has_daily_quests = true});
  game.ComeHome();
  game.Step(10);
  game.ComeHome();
  for (const char* lesson : {"@tutorial/idle/daily_quest", "@tutorial/idle/collections"})
    EXPECT_EQ(G::self->tutorial->GetTutorialState(Configs::ID(lesson)), EnumTutorialState::Complete) << lesson;
}

TEST(DailyQuests, PayEveryStepOnceWhereverTheGameIsKilled) {
  PlayedGame game(WithDailyQuests(20));
  game.ComeHome();
  const std::int64_t coins = game.Has(EnumStock::MONEY), hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  const auto reach = [&](std::uint32_t chips, const char* window) {
    DailyQuests().current_quest->CollectChips(chips, false);
    G::self->SaveStateLocal();
    ASSERT_TRUE(game.WaitFor(window)) << game.OpenWindows();
  };

  reach(145, "UIDailyQuestRewardClaim");  // coins, a hammer, the bonus and a box
  game.Press("continue_btn");
  ASSERT_TRUE(game.WaitFor("UIDailyQuestReward"));
  game.Kill();
  game.ComeHome();
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 50 + 80);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
  EXPECT_TRUE(DailyQuests().HasXpBonus());

  reach(70, "UICollectionGainCards");
  game.ComeHome();
  EXPECT_GT(G::self->collections->GetCardsClaimed(), 0);
  reach(1000, "UIDailyQuestRewardClaim");  // a rainbow, cards and the last box
  game.ComeHome();
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 50 + 80 + 300);
  EXPECT_EQ(game.Has(EnumStock::COLLECTION_CARD), 0);
  EXPECT_FALSE(DailyQuests().HasCurrentQuest());
  EXPECT_FALSE(DailyQuests().HasXpBonus());
}

TEST(DailyQuests, FortyDaysPayEachQuestOnceWhereverTheGameIsKilled) {
  const std::map<int, int> days_away{{3, 5},   {5, -1}, {8, 7},
                                     {10, -3}, {11, 4}, {13, 7}};  // before these visits; else 2
  const float seconds_into_claim[] = {0.1f, 0.8f, 1.7f, 3};

  PlayedGame game(WithDailyQuests(13, true));
  RunOutNewcomersQuest(game);
  const std::int64_t coins = game.Has(EnumStock::MONEY), hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  std::set<std::uint32_t> paid;
  for (int visit = 0; visit < 15; ++visit) {
    SCOPED_TRACE(visit);
    const int away = days_away.contains(visit) ? days_away.at(visit) : 2;
    if (visit > 0) game.Restart(away * game.DAY);
    game.ComeHome();
    ASSERT_TRUE(DailyQuests().HasCurrentQuest() || away < 0);
    if (DailyQuests().HasCurrentQuest() && DailyQuests().current_quest->collected_chips_amount == 0) {
      DailyQuest& quest = *DailyQuests().current_quest;
      ASSERT_TRUE(paid.insert(quest.id).second) << "quest " << quest.id << " has begun again";
      quest.CollectChips(quest.GetRewardByIndex(0).collect_amount + quest.GetRewardByIndex(1).collect_amount, false);
      G::self->SaveStateLocal();
      ASSERT_TRUE(game.WaitFor("UIDailyQuestRewardClaim")) << game.OpenWindows();
      game.Press("continue_btn");
      game.Step(seconds_into_claim[visit % 4]);
      game.Kill();
      game.ComeHome();
    }
    ASSERT_EQ(game.Has(EnumStock::MONEY), coins + 50 * std::ssize(paid));
    ASSERT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + std::ssize(paid));
  }
  EXPECT_GE(paid.size(), 12u);
}

TEST(DailyQuests, GiveTheBoxThatIsStillShutWhenThePlayerQuits) {
  PlayedGame game(WithDailyQuests(20));
  game.ComeHome();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  DailyQuests().current_quest->CollectChips(145, false);
  G::self->SaveStateLocal();
  ASSERT_TRUE(game.WaitFor("UIDailyQuestRewardClaim"));
  game.Press("continue_btn");
  ASSERT_TRUE(game.WaitFor("UIDailyQuestReward"));
  UI::CloseAllImmediately();
  game.Step(0.1f);
  game.Restart();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 50 + 80);
}

TEST(DailyQuests, GiveUnseenWhatTheirWindowsFailToShow) {
  struct Case {
    const char* window;
    std::uint32_t chips;
    EnumStock won;
  };
  for (const Case& one : {Case{"UIDailyQuestRewardClaim", 45, EnumStock::MONEY},
                          Case{"UIDailyQuestReward", 145, EnumStock::M3_BOOSTER_DOUBLE_ROCKET}}) {
    SCOPED_TRACE(one.window);
    PlayedGame game(WithDailyQuests(20));
    game.ComeHome();
    game.ExpectError("");
    UIMeta& meta = UI::GetClassMeta(WindowClass::Named(one.window));
    game.Set(meta.prefab, "kit/heading");
    const std::int64_t before = game.Has(one.won);
    DailyQuests().current_quest->CollectChips(one.chips, false);
    game.Step(10);
    game.ComeHome();
    EXPECT_GT(game.Has(one.won), before);
    EXPECT_FALSE(DailyQuests().current_quest->HasRewardToCollect());
    EXPECT_TRUE(G::self->game_data->CanSave());
  }
}

TEST(DailyQuests, ShowNoEmptyClaimBeforeBoxesAlone) {
  PlayedGame game(WithDailyQuests(20));
  game.ComeHome();
  std::vector<ConfDailyQuestReward>& steps = G::self->conf->Get<ConfDailyQuest>("@daily_quests/lemons").rewards;
  steps[0] = steps[3];
  steps[1] = steps[7];
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  DailyQuests().current_quest->CollectChips(steps[0].collect_amount + steps[1].collect_amount, false);
  ASSERT_TRUE(game.WaitFor("UIDailyQuestReward"));
  game.ComeHome();
  EXPECT_FALSE(game.windows_seen.contains("UIDailyQuestRewardClaim"));
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 80 + 300);
}

TEST(DailyQuests, SettleWhatStepsGiveBeforeTheyGiveIt) {
  PlayedGame game(WithDailyQuests(18));
  game.ComeHome();
  std::vector<ConfDailyQuestReward>& steps = G::self->conf->Get<ConfDailyQuest>("@daily_quests/lemons").rewards;
  const auto from_level_19 = [&](ItemAmount item) {
    item.condition = steps.at(4).reward.front().condition;
    return item;
  };
  steps[0].reward = {from_level_19(steps[3].reward.front()), steps[0].reward.front()};  // a box, or else coins
  steps[1].reward = {from_level_19(steps[1].reward.front())};
  const Subscription grows_up = game.inventory().GetEventsHandler().OnEvent.Subscribe([&](const auto& change) {
    if (EnumStock(change.e.proto_id) == EnumStock::MONEY && game.level() == 18)
      G::self->m3_levels->GetMainSequence()->NextLevel();
  });
  const std::int64_t coins = game.Has(EnumStock::MONEY), hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  DailyQuests().current_quest->CollectChips(45, false);
  ASSERT_TRUE(game.WaitFor("UIDailyQuestRewardClaim"));
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 50);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers);
  EXPECT_FALSE(DailyQuests().current_quest->HasRewardToCollect());
}

TEST(DailyQuests, PromiseNoFurtherStepAfterTheirEnd) {
  PlayedGame game({.level = 14, .knows_everything = true, .has_daily_quests = true});
  game.ComeHome();
  ASSERT_TRUE(game.IsShown("daily_quests_counter/image"));
  DailyQuests().current_quest->CollectChips(15, false);
  game.MoveCalendar(4 * game.DAY);
  ASSERT_TRUE(game.WaitFor("UIDailyQuestRewardClaim"));
  game.ComeHome();
  EXPECT_FALSE(game.IsShown("daily_quests_counter/image"));
}

TEST(DailyQuests, LeaveTheSettingsInReachBesideAnEventsCounter) {
  GameState state = WithEvent(EnumGvntType::FlowerFest);
  state.has_daily_quests = true;
  PlayedGame game(state);
  MeetEvent(game, EnumGvntType::FlowerFest);
  ASSERT_TRUE(game.IsShown("top_panel_layout/daily_quests_counter") && game.IsShown("top_panel_layout/seed_counter"));
  game.Press("tuning_btn");
  EXPECT_TRUE(game.WaitFor("UISettings")) << game.OpenWindows();
}

TEST(DailyQuests, ShowWhatTheyCollectWhateverItIs) {
  PlayedGame game(WithDailyQuests(14));
  game.ComeHome();
  for (const char* const chip : {"@m3/chips/yellow", "@m3/chips/rocket", "@m3/chips/green"}) {
    G::self->conf->Get<ConfDailyQuest>("@daily_quests/lemons").chip = Configs::ID(chip);
    UI::OpenAsync("UIDailyQuestStartOrange").Forget();
    ASSERT_TRUE(game.WaitFor("UIDailyQuestStartOrange"));
    int piles = 0;
    for (const char* const pile : {"illustration_01", "illustration_02", "illustration_of_others"})
      piles += game.IsShown("illustration/" + std::string(pile) + "/chip_1");
    EXPECT_EQ(piles, 1) << chip;
    game.Press("close_btn");
  }
}

TEST(DailyQuests, AreAnnouncedOnceAlsoWhenTheGameForgetsThatInTime) {
  PlayedGame game({.level = 14, .knows_everything = true, .has_daily_quests = true});
  game.update = [](Configs& configs) {
    for (ConfLimit& limit : configs.Get<ConfLimits>("@limits").items)
      if (limit.id == EnumLimit::daily_quest_start_window_quest_id) limit.ttl = std::int32_t(60 * RunningGame::DAY);
  };
  game.Restart();
  ASSERT_TRUE(game.WaitFor("UIDailyQuestStartOrange"));
  UI::HandleAndroidBackButton();
  game.Step(2);
  EXPECT_FALSE(game.WaitFor("UIDailyQuestStartOrange", 4));
}

TEST(DailyQuests, FollowTheTimetableAndSurviveItsDelayAndItsLoss) {
  PlayedGame game(WithDailyQuests(13, true));
  RunOutNewcomersQuest(game);
  ASSERT_TRUE(DailyQuests().HasCurrentQuest());
  EXPECT_EQ(DailyQuests().current_quest->id, 3u);
  DailyQuests().current_quest->CollectChips(2, false);
  game.ComeHome();

  // A save that comes before the timetable keeps the quest's row.
  DataGame saved;
  DailyQuests().Save(saved);
  DailyQuestSystem waiting(std::make_unique<DailyQuestsAPI>(*G::self->server_api, G::GetEngineTime, true),
                           G::self->conf->Get<ConfDailyQuestNewbieQuest>("@daily_quests/newbie_quest"), 0,
                           *G::self->conf);
  waiting.Load(saved);
  waiting.TryPickCurrentQuest(G::GetTimeStamp());
  EXPECT_FALSE(waiting.HasCurrentQuest());
  DataGame saved_early;
  waiting.Save(saved_early);
  EXPECT_EQ(saved_early.daily_quests, saved.daily_quests);
  ASSERT_TRUE(game.StepUntil([&] { return waiting.HasCurrentQuest(); }));

  // A run without a timetable keeps the row as well, and so does one with an older timetable that lacks the quest.
  std::string older;
  MetaData::SaveText(ConfDailyQuestTimetable(), older);
  for (const std::string& cached : {std::string(), older}) {
    Preferences::Get().SetString(DailyQuestSystem::LOCAL_TIMETABLE_STORAGE_KEY, cached);
    game.gateway.Next<RPC_DAILY_QUESTS_GET_TIMETABLE>(Mishap::LostReply());
    game.Restart();
    game.ComeHome();
    EXPECT_FALSE(DailyQuests().HasCurrentQuest());
  }
  game.Restart();
  ASSERT_TRUE(game.StepUntil([] { return DailyQuests().HasCurrentQuest(); }));

  game.gateway.Next<RPC_DAILY_QUESTS_GET_TIMETABLE>(Mishap::LostReply());
  game.Restart();
  game.ComeHome();
  ASSERT_TRUE(DailyQuests().HasCurrentQuest()) << "the cached timetable serves";
  EXPECT_EQ(DailyQuests().current_quest->collected_chips_amount, 2u);

  // One timetable may lack the quest. What was won in one that the servers have dropped is still paid.
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  DailyQuests().current_quest->CollectChips(2, false);
  G::self->SaveStateLocal();
  game.gateway.Get<DailyQuestsService>().timetable.items.clear();
  game.Kill();
  EXPECT_TRUE(DailyQuests().HasCurrentQuest());
  game.Restart(ServerList::CERTAIN_AFTER);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
  EXPECT_FALSE(DailyQuests().HasCurrentQuest());
  EXPECT_EQ(DailyQuests().previous_quest_id, 3);
}

TEST(DailyQuests, TheNewcomersOutlivesAReleaseThatLacksIt) {
  PlayedGame game(WithDailyQuests(13, true));
  bool is_there = false;
  game.update = [&](Configs& configs) {
    if (!is_there) configs.Get<ConfDailyQuestNewbieQuest>("@daily_quests/newbie_quest").quest = 1;
  };
  game.ComeHome();
  DailyQuests().current_quest->CollectChips(2, false);
  for (const int days : {0, 4}) {
    is_there = false;
    game.Restart(days * game.DAY);
    game.ComeHome();
    is_there = true;
    game.Restart();
    game.ComeHome();
    ASSERT_TRUE(DailyQuests().HasCurrentQuest());
    EXPECT_EQ(DailyQuests().current_quest->id == DailyQuest::NEWBIE_ID, days == 0) << "it doesn't begin anew";
    EXPECT_EQ(DailyQuests().current_quest->collected_chips_amount, days == 0 ? 2u : 0u);
  }
}

TEST(DailyQuests, TheNewcomersFollowsAClockThatIsSetBack) {
  PlayedGame game(WithDailyQuests(13));
  game.MoveCalendar(10 * game.DAY);
  game.ComeHome();
  ASSERT_TRUE(DailyQuests().HasCurrentQuest());
  game.MoveCalendar(game.DAY);
  DailyQuests().AddXpBonus(600);
  game.Restart(-11 * game.DAY);
  game.ComeHome();
  EXPECT_LE(DailyQuests().current_quest->remaining_time, 92 * game.HOUR);
  EXPECT_LE(DailyQuests().SecondsLeftXpBonus(), 600u);
}

TEST(DailyQuests, OfDaysThatHaveNotComeMakePlaceForThoseOfToday) {
  PlayedGame game(WithDailyQuests(13, true));
  RunOutNewcomersQuest(game);
  game.Restart(10 * game.DAY);
  game.ComeHome();
  ASSERT_EQ(DailyQuests().current_quest->id, 8u);
  game.Restart(-10 * game.DAY);
  game.ComeHome();
  game.Step(5);
  ASSERT_TRUE(DailyQuests().HasCurrentQuest());
  EXPECT_EQ(DailyQuests().current_quest->id, 3u);
}

TEST(DailyQuests, ComeFromThePreferencesInADemonstration) {
  PlayedGame game(WithDailyQuests(13));
  const auto item = game.gateway.Get<DailyQuestsService>().timetable.items.at(2);
  Preferences::Get().SetString(DailyQuestScheduleDemo::PREFS_KEY, ToJson(item));
  RunOutNewcomersQuest(game);
  EXPECT_TRUE(DailyQuests().HasCurrentQuest() && DailyQuests().current_quest->id == item.id);

  Preferences::Get().SetString(DailyQuestScheduleDemo::PREFS_KEY, "{broken");
  game.Restart();
  EXPECT_FALSE(PartnershipFeatures::IsDailyQuestDemoMode());
}

}  // namespace
}  // namespace game
