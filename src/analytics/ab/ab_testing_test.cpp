/*
 * Checks how players get into test groups, how long they keep them and what is chosen by group:
 * levels, prices, billing tables and audience tags. Most of the tests build a Tested, ask for a
 * group, change the record, the clock or the player, and ask again. A group of -1 means that the
 * player is in none. Preferences and the cached time are global, so what one test writes there
 * isn't tied to the life of its Tested.
 */
#include "analytics/ab_testing.h"

#include <gtest/gtest.h>

#include "analytics/ab/audience_tagging.h"
#include "analytics/ab/environments.h"
#include "analytics/mobile_backend.h"
#include "analytics/remote_switch.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/view/ui_m3.h"
#include "records/save/state.h"
#include "records/shop/billing.h"
#include "script/binding/native.h"
#include "testing/game/played_game.h"
#include "testing/stats_surroundings.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using Status = EnumABTestClientStatus;

// A mistake in the JSON throws, so that a test can't go on with a half-filled record.
template <class T = ConfABTest>
T Written(std::string_view json) {
  T record;
  if (std::string error; !FromJson(record, json, error)) throw Error(error);
  return record;
}

// A player with settable id, registration time and login. The id decides the group: player 7 gets
// 7 % 3 = 1 among three groups, player 8 gets 2.
struct Tested : StatsSurroundings {
  explicit Tested(std::int32_t player_id = 7, const std::function<void(ConfigBundle&)>& add_more = {})
      : StatsSurroundings(add_more) {
    Preferences::Get().SetInt("StatsUtil_LastPlayerId", player_id);
    env.SetSwitch(remote);
  }
  // The name is the same for whatever record is passed, so a changed record still counts as the
  // same test and meets the group stored before.
  std::int32_t Group(const ConfABTest& conf) { return ab.GetGroupIndex({"@test", &conf}); }
  Status StatusOf(const ConfABTest& conf) { return ab.StorageRetrieveStatus({"@test", &conf}); }

  std::uint32_t registered = 5000;
  bool is_logged_in = true;
  MockRemoteSwitch remote;
  // The environment comes before ab, which is built with it. Both get lambdas that read the fields
  // above at the time of the question, so a test can change these later.
  ABTestingRemoteSwitchEnvironment env{[this] { return is_logged_in; }};
  ABTesting ab{configs, env, [this] { return registered; }, [] { return "3.1.0"; }};
};

TEST(ABTesting, GivesAGroupOrRemembersWhyNot) {
  // Player 7 lands on 'B' of "AAAB", as 7 % 4 = 3, and so in group 1. "BAC" goes before the count
  // of 9: 7 % 3 = 1 gives 'A', group 0, and the forced index 3 is ignored because the groups end
  // at 2. A valid forced group holds even after the end stamp. The time is 10000000, the
  // registration 5000 and its version 3.1.0; the cases at exactly these stamps show that the
  // limits are inclusive.
  const std::tuple<const char*, std::int32_t, Status> cases[] = {
      {R"("groups_count": 3)", 1, Status::Active},
      {R"("grouping_pattern": "AAAB")", 1, Status::Active},
      {R"("grouping_pattern": "BAC", "groups_count": 9, "force_group_index": 3)", 0, Status::Active},
      {R"("groups_count": 3, "force_group_index": 2, "end_stamp": 1)", 2, Status::GroupForced},
      {R"("groups_count": 0)", -1, Status::NoGroups},
      {R"("grouping_pattern": "Ab")", -1, Status::NoGroups},
      {R"("groups_count": 2, "start_stamp": 10000000, "end_stamp": 10000000)", 1, Status::Active},
      {R"("groups_count": 2, "start_stamp": 10000001)", -1, Status::StartNotReached},
      {R"("groups_count": 2, "end_stamp": 9999999)", -1, Status::EndReached},
      {R"("groups_count": 2, "player_reg_stamp_min": 5000, "player_reg_stamp_max": 5000)", 1, Status::Active},
      {R"("groups_count": 2, "player_reg_stamp_min": 5001)", -1, Status::RegStampTooOld},
      {R"("groups_count": 2, "player_reg_stamp_max": 4999)", -1, Status::RegStampTooNew},
      {R"("groups_count": 2, "player_reg_version_min": "3.2.0")", -1, Status::RegVersionTooOld},
      {R"("groups_count": 2, "player_reg_version_max": "3.0.9")", -1, Status::RegVersionTooNew},
  };
  for (const auto& [fields, group, status] : cases) {
    // A new player for each case, since a group stored under "@test" would carry over to the next.
    Tested player;
    const auto conf = Written("{" + std::string(fields) + "}");
    EXPECT_EQ(player.Group(conf), group) << fields;
    EXPECT_EQ(player.StatusOf(conf), status) << fields;
  }
  EXPECT_EQ(Tested().ab.GetGroupFromConf("@ab_tests/over_and_gone"), -1);
}

TEST(ABTesting, KeepsAGroupInTheSaveForAsLongAsItExists) {
  DataGame save;
  auto conf = Written(R"({"groups_count": 3})");
  {
    Tested first(8);
    ASSERT_EQ(first.Group(conf), 2);
    conf.force_group_index = 0;
    // The forced group is an answer for the moment and doesn't replace the stored 2, which is what
    // the save receives once the forcing is lifted.
    EXPECT_EQ(first.Group(conf), 0);
    conf.force_group_index = -1;
    first.ab.Save(save);
  }
  Tested later(7);
  later.ab.Load(save);
  // By id player 7 would be in group 1, so the 2 comes from the save.
  EXPECT_EQ(later.Group(conf), 2);
  EXPECT_TRUE(later.log.empty());
  // Two groups are 0 and 1, so the saved 2 no longer exists. The player is placed anew, 7 % 2 = 1,
  // and this is logged.
  conf.groups_count = 2;
  EXPECT_EQ(later.Group(conf), 1);
  EXPECT_EQ(later.log.size(), 1u) << "the maker hears of the change";
}

TEST(ABTesting, KeepsAGroupThroughAStartWithAWrongClock) {
  auto conf = Written(R"({"groups_count": 3, "start_stamp": 9999000, "end_stamp": 10001000})");
  Tested player(8);
  ASSERT_EQ(player.Group(conf), 2);
  conf.groups_count = 4;  // who comes now gets another
  // The test runs from 9999000 to 10001000, so 9995000 falls before its start and 10005000 after
  // its end.
  for (const std::uint32_t wrong : {player.NOW - 5000, player.NOW + 5000}) {
    G::time_stamp_cached = wrong;
    EXPECT_EQ(player.Group(conf), -1);
    EXPECT_EQ(player.ab.StorageRetrieveGroup({"@test", &conf}), -1);
    G::time_stamp_cached = player.NOW;
    // A new placing among four groups would give 8 % 4 = 0; the 2 shows that the stored group
    // outlasted the wrong clock, although it wasn't given out meanwhile.
    EXPECT_EQ(player.Group(conf), 2);
  }
}

TEST(ABTesting, WaitsForTheLoginBeforeItGivesUpOnAnUnregisteredPlayer) {
  const auto conf = Written(R"({"groups_count": 2})");
  Tested player;
  player.registered = 0;
  player.is_logged_in = false;
  EXPECT_EQ(player.Group(conf), -1);
  // Nothing is stored before the login, so the question stays open. After the login the refusal is
  // remembered, and the later registration doesn't undo it.
  EXPECT_EQ(player.ab.TestsCount(), 0);
  player.is_logged_in = true;
  EXPECT_EQ(player.Group(conf), -1);
  player.registered = 5000;
  EXPECT_EQ(player.Group(conf), -1) << "who has seen the game without it stays out";
}

TEST(ABTesting, ThrowsOneDiceForAllOfflineTests) {
  // With a million groups, two separate dice would hardly ever agree, so the same group for
  // "@another" points to a shared one.
  const auto conf = Written(R"({"groups_count": 1000000, "can_work_offline": true})");
  Tested player(0);
  player.registered = 0;
  const std::int32_t group = player.Group(conf);
  EXPECT_EQ(group, Preferences::Get().GetInt("ABTestingDefaultEnvironment_fallback_dice") % 1000000);
  EXPECT_EQ(player.ab.GetGroupIndex({"@another", &conf}), group);
  EXPECT_GT(group, 0);
}

TEST(ABTesting, FollowsItsSwitchAndKeepsTheGroupWhileThatIsSilent) {
  const auto conf = Written(R"({"groups_count": 3, "remote_switch_group_var": "ab_x"})");
  Tested player;
  EXPECT_EQ(player.Group(conf), -1);
  EXPECT_EQ(player.ab.TestsCount(), 0);
  // By id the group would be 1, which isn't among the answers. The 0 is a real group, not a
  // missing value, and it stays when the variable is deleted.
  for (const std::int32_t group : {2, 0}) {
    Preferences::Get().SetInt("MockRemoteSwitch_ab_x", group);
    EXPECT_EQ(player.Group(conf), group);
  }
  Preferences::Get().Delete("MockRemoteSwitch_ab_x");
  EXPECT_EQ(player.Group(conf), 0);
}

// Script_Holds is a plain function without an object of its own, so the test passes it the state
// through this global.
bool condition_holds;
bool Script_Holds() {
  return condition_holds;
}

TEST(ABTesting, AsksItsConditionsAgainOnlyWhereTheyAreVolatile) {
  static const NativeList natives{Fn("Holds", Script_Holds)};
  TestScripts scripts{&natives};
  scripts.Add({vexa::Module("ab")
                   .Function("holds", {}, {vexa::Return(vexa::Call("Holds"))})
                   .Function("label", {}, {vexa::Return("payers")})});
  // Without volatile conditions the first time that one holds is final: a start lets the player in
  // for good, and an expulsion keeps the player out for good. Volatile ones are followed at each
  // step, both ways. The group is 7 % 2 = 1 whenever the player is in.
  const struct {
    ConfVEXA ConfABTest::*condition;
    bool is_volatile;
    std::int32_t groups[3];  // while it doesn't hold, then holds, then doesn't
  } cases[] = {{&ConfABTest::start_condition, false, {-1, 1, 1}},
               {&ConfABTest::start_condition, true, {-1, 1, -1}},
               {&ConfABTest::expel_condition, false, {1, -1, -1}},
               {&ConfABTest::expel_condition, true, {1, -1, 1}}};
  for (const auto& each : cases) {
    Tested player;
    auto conf = Written(R"({"groups_count": 2})");
    conf.*each.condition = vexa::Reference("ab", "holds");
    conf.resolve_cohort_label = vexa::Reference("ab", "label");
    conf.volatile_conditions = each.is_volatile;
    for (int step = 0; step < 3; ++step) {
      condition_holds = step == 1;
      EXPECT_EQ(player.Group(conf), each.groups[step]) << &each - cases << ", step " << step;
    }
    EXPECT_EQ(player.ab.GetDataAt(0).cohort_label, "payers");
  }
}

TEST(ABTesting, PicksTheLevelOfTheFirstVariantThatHasOne) {
  // The default level counts as group 0 unless the baseline is switched off; then three levels
  // make three groups, and 7 % 3 = 1 picks 12. Being in the baseline is an answer too: level 5 is
  // taken, and the second variant isn't used. A variant that is over or whose level doesn't exist
  // passes the choice on. The 'Z' stands for group 25, far beyond the two levels, and gives the
  // last of them.
  const std::pair<std::string, std::uint32_t> cases[] = {
      {R"({"ab_levels": [11, 12, 13]})", 13},  // the seventh player: group 3 of 4
      {R"({"ab_levels": [11, 12, 13], "treat_default_level_as_baseline": false})", 12},
      {R"({"ab_levels": [11], "force_group_index": 0}, {"ab_levels": [21]})", 5},
      {R"({"ab_levels": [11], "end_stamp": 1}, {"ab_levels": [21]})", 21},
      {R"({"ab_levels": [11, 12], "grouping_pattern": "AZ"})", 12},
      {R"({"ab_levels": [99]}, {"ab_levels": [21]})", 21},  // there is no level 99
  };
  const auto add_levels = [](ConfigBundle& bundle) {
    for (const std::uint32_t level : {5, 11, 12, 13, 21})
      Tested::Add<M3ConfLevel>(bundle, "@m3/levels/" + std::to_string(level), level);
  };
  for (const auto& [variants, level] : cases) {
    Tested player(7, add_levels);
    const auto conf = Written<ProtoLevelSequence>(
        R"({"strid": "@m3/main", "levels": [{"id": 9, "level": 5, "ab_test": [)" + variants + "]}]}");
    EXPECT_EQ(LevelSequence(player.configs, conf, &player.ab).GetLevelIdAt(0), level) << variants;
    // The later variants are entered as tests too, even where the first has already decided.
    ASSERT_EQ(player.ab.TestsCount(), std::ssize(conf.levels[0].ab_test));
    // The name is made from the sequence, the id 9 of the entry, not its level 5, and the variant
    // counted from 1.
    EXPECT_EQ(player.ab.GetDataAt(0).strid, "M3_main_L9_T1");
  }
}

TEST(ABTesting, KeepsThePriceAndTheRewardOfALevelWhoseTestsEndMeanwhile) {
  PlayedGame game({.level = 12, .stock = {{EnumStock::MONEY, 1000}}, .knows_everything = true});
  game.SkipBonusLevels();
  auto& prices = G::self->conf->Get<ConfABTest>("@ab_tests/m3_buy_moves_steps");
  prices.force_group_index = 1;  // moves for 700 in place of 900
  // Index 11 is the twelfth level, the one being played. The new variant has one level and no
  // baseline, so it has a single group.
  auto& level = G::self->conf->Get<ProtoLevelSequence>("@m3/sequences/main").levels[11].ab_test.emplace_back();
  level.ab_levels = {Configs::ID("@m3/levels/020")};  // a very hard one, for two stars
  level.treat_default_level_as_baseline = false;
  level.can_work_offline = true;
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  // Both tests end while the loss window is open, between the offer and the purchase.
  prices.force_group_index = -1;
  level.end_stamp = 1;
  game.Press("btn_container/btn/image");
  game.Step(4);
  // 1000 - 700 = 300. The usual price of 900 would leave 100.
  EXPECT_EQ(game.Has(EnumStock::MONEY), 300);
  game.WinOnBoard();
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 2);
}

TEST(ABTesting, PicksACountrysBillingTable) {
  auto entry = Written<ConfBillingForGeo>(R"({"currency_code": "EUR", "table": 1, "ab_test": [{"tables": [2, 3]}]})");
  Tested player;
  // The default table has no group of its own here: two tables make two groups, and 7 % 2 = 1
  // picks the second, 3.
  EXPECT_EQ(player.ab.ResolveBillingTableId(entry), 3u);
  EXPECT_EQ(player.ab.GetDataAt(0).strid, "BILLING_GPLAY_EUR");
  entry.ab_test[0].tables[1] = 0;
  EXPECT_EQ(player.ab.ResolveBillingTableId(entry), 1u) << "a release has removed the table of the player's group";
  // The table is put back, so that the end stamp alone accounts for the next answer.
  entry.ab_test[0].tables[1] = 3;
  entry.ab_test[0].end_stamp = 1;
  EXPECT_EQ(player.ab.ResolveBillingTableId(entry), 1u);
}

TEST(ABTestAudienceTagging, TakesTheLastTagOfTheTestsThatThePlayerIsIn) {
  const auto first = Written<ConfABTestM3Sequence>(
      R"({"strid": "@first", "groups_count": 2, "groups": [{"audience": 100}, {"audience": 101}]})");
  const auto second =
      Written<ConfABTestM3Sequence>(R"({"strid": "@second", "groups_count": 1, "groups": [{"audience": 200}]})");
  Tested player;
  ABTestAudienceTagging tagging;
  // The second &first must be ignored. If it were taken, it would be the last source, and its 101
  // would hide the 200.
  for (const auto* conf : {&first, &second, &first})
    tagging.AddSource(std::make_unique<ABAudienceTagForSequenceTest>(player.ab, *conf));
  EXPECT_EQ(int(tagging.GetAudienceTag()), 0);
  for (const auto& [conf, tag] : {std::pair{&first, 101}, {&second, 200}}) {
    // Reading the tag doesn't place the player, hence the 0 above. This question stores the group:
    // 7 % 2 = 1 for the first test, 7 % 1 = 0 for the second.
    player.ab.GetGroupIndex({conf->strid, conf});
    EXPECT_EQ(int(tagging.GetAudienceTag()), tag);
  }
}

struct SlowConfig final : IRemoteConfig {
  // The callback is kept rather than called, so the test decides when the fetch ends and how, and
  // can end it more than once.
  void Fetch(double, std::function<void(const FetchResult&)> done) override { fetched = std::move(done); }
  void Activate(std::function<void()> done) override { done(); }
  bool Has(std::string_view) const override { return true; }
  // This is 4294967298, too big for 32 bits; its lower 32 bits are the 2 that GetInt is expected
  // to return.
  std::int64_t GetInteger(std::string_view) const override { return (std::int64_t{1} << 32) + 2; }
  std::string GetText(std::string_view) const override { return {}; }
  std::function<void(const FetchResult&)> fetched;
};

TEST(CloudRemoteSwitch, SpeaksOfNewValuesOnlyAfterAGoodFetchAndWhileItLives) {
  StatsSurroundings world;
  SlowConfig config;
  auto remote = std::make_unique<CloudRemoteSwitchFirebase>(config);
  int syncs = 0;
  remote->OnSynced.Add([&] { ++syncs; });
  remote->Sync();
  config.fetched({IRemoteConfig::FetchStatus::Failure, "Throttled"});
  EXPECT_EQ(syncs, 0);
  config.fetched({});
  EXPECT_EQ(remote->GetInt("big"), 2);
  remote.reset();
  // The callback outlives the switch and must do nothing now, so the count stays at 1.
  config.fetched({});
  EXPECT_EQ(syncs, 1);
}

}  // namespace
}  // namespace game
