#include <gtest/gtest.h>

#include "records/competitions/tournaments.h"
#include "records/competitions/win_streak.h"
#include "records/json.h"
#include "records/shared/limits.h"
#include "save/config_bundle.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

template <class R>
std::string MistakesOf(std::string_view json, ConfLimits limits = {}) {
  R record;
  std::string error, mistakes;
  EXPECT_TRUE(FromJson(record, json, error)) << error;
  ConfigBundle bundle;
  bundle.Add("@it", record);
  bundle.Add("@limits", limits);
  Configs content;
  content.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
  CheckCompetitions(content, [&](const ConfBase&, const std::string& what) { mistakes += what + "; "; });
  return mistakes;
}

TEST(CompetitionRules, RefuseWhatNobodyCanWin) {
  const auto places = [](const std::string& list) {
    return MistakesOf<ConfTmnt>(R"({"clubs": {"rewards": [{"place": )" + list + "}]}}");
  };
  EXPECT_EQ(places(R"([1]}, {"place": [1, 3]}, {"place": [-1])"), "");
  for (const char* const list : {"[0]", "[3, 1]"}) EXPECT_EQ(places(list), "clubs.rewards[0] pays no place; ") << list;
  EXPECT_EQ(places(R"([1, 10]}, {"place": [2])"), "clubs.rewards[1] pays no place; ");

  const auto milestones = [](const std::string& list) {
    return MistakesOf<ConfTmnt>(R"({"chest": {"milestones": [)" + list + "]}}");
  };
  EXPECT_EQ(milestones(R"({"id": 31, "cups_required": 1}, {"id": 61, "cups_required": 2})"), "");
  EXPECT_EQ(milestones(R"({"id": 1, "cups_required": 1}, {"id": 32, "cups_required": 2})"),
            "chest.milestones has ids that are more than 30 apart; ");

  ConfLimits limits;
  ConfLimit& seen = limits.items.emplace_back();
  seen.id = EnumLimit::tmnt_golden_medals_last_seen_count;
  seen.max = 2;
  EXPECT_EQ(
      MistakesOf<ConfTmnt>(R"({"individual": {"rewards": [{"golden_medals_rewards": [{"medals": 3}]}]}})", limits),
      "needs a max of 3 for tmnt_golden_medals_last_seen_count; ");
  EXPECT_EQ(
      MistakesOf<ConfRainbowRush>(R"({"rewards": [{"place": [2, 3]}, {"place": [1]}], "score_for_unused_move": 1})"),
      "needs the winner's reward first in rewards; ");
  EXPECT_EQ(MistakesOf<ConfTmnt>(R"({"rainbow_rush": {"rewards": [{"place": [1]}]}})"),
            "has races without points, and needs one of the fields score_for_...; ");
}

TEST(CompetitionRules, RefuseLossesThatLeadOn) {
  EXPECT_EQ(MistakesOf<ConfWinStreak>(R"({"progress": [{}, {"rollback_wins": 2}, {"rollback_wins": 4}]})"),
            "has rollback_wins 4 after 3 wins; ");
  EXPECT_EQ(MistakesOf<ConfWinStreak>(R"({"progress": [{"reward": [{"proto_id": 7}]}]})"),
            "gives 7, which isn't a booster for one level; ");
}

}  // namespace
}  // namespace game
