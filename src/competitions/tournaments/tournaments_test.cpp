// The demo tournament from its first level to its reward, and what the hub makes of the servers' answers.
#include <gmock/gmock.h>

#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_schedule_demo.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "engine/device/preferences.h"
#include "records/json.h"
#include "testing/game/played_game.h"
#include "testing/game/test_tmnts.h"

namespace game {
namespace {

using testing::ElementsAre;

// The configuration is stored as JSON through before_start. Its start lies 10 seconds before the
// game's clock and it lasts one day, so the tournament is already running at first, and Restart(2
// * DAY) lands past its end.
GameState WithDemo(EnumTmntType type) {
  return {.level = 12, .knows_everything = true, .before_start = [type](PlayedGame& game) {
            ConfTmntDemo conf;
            conf.tmnt_id = 7;
            conf.tmnt_type = type;
            conf.stime = std::uint32_t(game.now()) - 10;
            conf.duration = PlayedGame::DAY;
            Preferences::Get().SetString(TmntScheduleDemo::CONF_KEY, ToJson({ConfTmntDemo::TABLE, &conf}));
          }};
}

// Expects tournament 7 to be available and individual, because the table is read as
// TmntRatingsIndividual. The result is the score of the first row, or 0 for an empty table.
std::uint32_t Score(PlayedGame& game) {
  TmntHub& hub = *G::self->tmnt_hub;
  auto rated = hub.GetRatings(*hub.FindAvailable(7));
  game.StepUntil([&] { return rated.IsDone(); }, 5);
  const auto table = rated.Take().ratings;
  const auto& items = table.as<TmntRatingsIndividual>()->items;
  return items.empty() ? 0 : items[0].score;
}

TEST(DemoTournament, ScoresEachLevelOnceAndPaysItsPlaceOnce) {
  PlayedGame game(WithDemo(EnumTmntType::Individual));
  game.ComeHome();
  TmntHub* hub = G::self->tmnt_hub.Get();
  const auto sync = [&] {
    auto synced = G::self->tmnt_hub->Sync(true);
    game.StepUntil([&] { return synced.IsDone(); }, 5);
  };
  sync();
  ASSERT_TRUE(hub->FindAllowed<TmntIndividual>());
  game.WinLevel();
  sync();
  game.LoseLevel();
  game.WinLevel();  // a silver medal
  sync();
  // No level is played between these two syncs, so the second must change neither the score nor
  // the metrics.
  sync();
  EXPECT_EQ(Score(game), 8u);
  EXPECT_EQ(hub->CountMetrics(*hub->FindAvailable(7)), 2);

  game.Restart(2 * game.DAY);
  game.Await<UITmntRewardCongrats>(60);
  game.ComeHome();
  // The pointer from before Restart is not reused. The sync lambda reads G::self on each call, so
  // it works on both sides of the restart.
  hub = G::self->tmnt_hub.Get();
  sync();
  const TmntPlace* place = nullptr;
  std::optional<TmntHub::MilestoneItems> items;
  // The window has already taken the reward. The claim still finds the place and returns 1, the
  // index to go on from, but brings no items.
  EXPECT_EQ(hub->ClaimFinishedPlaceAndRewards(0, place, items), 1);
  EXPECT_TRUE(place);
  EXPECT_FALSE(items);
}

TEST(TmntExtensions, FindsWhatAPlaceIsWorth) {
  // Places count from 1 and indexes from 0: {3} fits index 2 alone, while {4, 10} is a range with
  // both ends included, indexes 3 to 9.
  const struct {
    std::vector<std::int32_t> places;
    std::uint32_t from, to;  // indexes that fit
  } cases[] = {{{3}, 2, 2}, {{4, 10}, 3, 9}};
  for (const auto& rule : cases)
    for (std::uint32_t idx = 0; idx < 12; ++idx)
      EXPECT_EQ(TmntExtensions::PlaceIdxMatchesSpec(idx, rule.places), rule.from <= idx && idx <= rule.to) << idx;
  EXPECT_TRUE(TmntExtensions::PlaceIdxMatchesSpec(99, {-1}));
}

TEST(TmntChampsLevelsIterator, MixesTheSameOrderFromTheSameSeed) {
  ProtoLevelSequenceChamps levels;
  // The counter runs on between calls: normal levels get ids 1 to 10, hard ones 11 to 14, very
  // hard ones 15 and 16.
  auto fill = [id = 0u](auto& list, int amount) mutable {
    for (int i = 0; i < amount; ++i) list.emplace_back().id = ++id;
  };
  fill(levels.levels, 10);
  fill(levels.levels_hard, 4);
  fill(levels.levels_very_hard, 2);
  ConfTmntChamps conf;
  conf.no_hard_levels_first_N = conf.no_very_hard_levels_first_N = 2;
  conf.hard_2_normal_ratio = 0.3f;
  conf.very_hard_2_hard_ratio = 0.5f;
  const auto order = [&](std::int32_t seed) {
    TmntChampsLevelsIterator iterator(seed, conf);
    iterator.Init(levels);
    std::vector<std::uint32_t> ids;
    for (std::int32_t i = 0; i < iterator.GetCount(); ++i) ids.push_back(iterator.GetAt(i).id);
    return ids;
  };
  const auto ids = order(5);
  EXPECT_EQ(ids.size(), 14u);
  // Both first_N settings are 2, so the first two ids must come from the normal levels.
  EXPECT_TRUE(ids[0] <= 10 && ids[1] <= 10);
  EXPECT_EQ(ids, order(5));
  EXPECT_NE(ids, order(6));
}

}  // namespace
}  // namespace game
