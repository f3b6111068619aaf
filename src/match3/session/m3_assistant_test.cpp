/*
 * Tests which factor follows an absence, how results move it, and which test groups are locked.
 * The clock stands still at NOW, and absences are made by moving the stop time back. Results
 * arrive as events of a GameModeM3, so the subscription is tested along with the steps.
 */
#include "match3/session/m3_assistant.h"

#include <gtest/gtest.h>

#include "match3/sim/setup/conf_repo.h"
#include "records/analytics/ab_tests.h"
#include "testing/test_groups.h"

namespace game {
namespace {

// NOW is large enough to take 50 days off without an unsigned wrap.
constexpr std::uint32_t HOUR = 3600, DAY = 24 * HOUR, NOW = 100 * DAY;

class Rules : public M3IConfRepo {
 public:
  Rules() {
    Add(0, DAY, {1.5f, 1.2f});
    Add(DAY, 3 * DAY, {2.0f});
    Add(3 * DAY, 0, {3.0f});
  }
  int Count() const override { return 0; }
  std::uint32_t ClassAt(int) const override { return 0; }
  const ConfBase* At(int) const override { return nullptr; }

  M3ConfRules conf;
  ConfABTest test;

 protected:
  // Whatever id or name is asked for, the answer is the one test or the one set of rules.
  const ConfBase* Find(std::uint32_t) const override { return &test; }
  const ConfBase* Find(std::string_view) const override { return &conf; }

 private:
  void Add(std::uint32_t d1, std::uint32_t d2, std::vector<float> factors) {
    M3SimplificationByMissedDays& rule = conf.simplification_by_missed_days.emplace_back();
    rule.d1 = d1;
    rule.d2 = d2;
    rule.factors = std::move(factors);
  }
};

TEST(M3Assistant, HelpsAfterAnAbsenceUntilEnoughLevelsAreWon) {
  Rules rules;
  M3Assistant assistant(
      rules, [] { return NOW; }, nullptr);
  GameModeM3 mode;
  assistant.AttachToM3Meta(mode);
  const auto finish = [&](std::uint32_t result) { mode.events.Fire(GameModeM3::Event::SessionEnd, result); };

  assistant.UpdateLastAbsenceTime(NOW + 2);  // the clock was set back
  EXPECT_EQ(assistant.GetFactorByMissedDays(), 1);
  assistant.UpdateLastAbsenceTime(NOW - 3 * HOUR);
  EXPECT_EQ(assistant.GetFactorByMissedDays(), 1.5f);
  finish(GameModeM3::ARG_SESSION_LOST);
  EXPECT_EQ(assistant.GetFactorByMissedDays(), 1.5f);
  finish(GameModeM3::ARG_SESSION_WON);
  EXPECT_EQ(assistant.GetFactorByMissedDays(), 1.2f);

  // 50 days fit only the third rule, which has no upper end. It replaces the first one, though
  // that still had its 1.2 to give.
  assistant.UpdateLastAbsenceTime(NOW - 50 * DAY);
  EXPECT_EQ(assistant.GetFactorByMissedDays(), 3.0f);
  assistant.UpdateLastAbsenceTime(NOW - HOUR);  // a short one takes nothing back
  EXPECT_EQ(assistant.GetFactorByMissedDays(), 3.0f);
  // The third rule has a single factor, so one win uses it up.
  finish(GameModeM3::ARG_SESSION_WON);
  EXPECT_EQ(assistant.GetFactorByMissedDays(), 1);
}

TEST(M3Assistant, IsLockedForTheFirstGroupOfItsTestAlone) {
  // Id 0 means that no test is set, so group 0 is not locked there, while under test 9 it is.
  for (const auto& [test, group, locked] : {std::tuple{0u, 0, false}, {9u, 0, true}, {9u, -1, true}, {9u, 1, false}}) {
    Rules rules;
    rules.conf.ab_test_assistant = test;
    const TestGroups groups(group);
    EXPECT_EQ(M3Assistant(
                  rules, [] { return NOW; }, &groups)
                  .IsLocked(),
              locked)
        << test << " " << group;
  }
}

}  // namespace
}  // namespace game
