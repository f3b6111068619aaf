/*
 * Turns a test into a group number for this player. The default environment takes the player's id,
 * or a number kept on the device for tests that can work offline, and divides it over the pattern
 * or the count of groups. The remote one reads the number from a switch variable and hands tests
 * without a variable to the default one.
 */
#include "analytics/ab/environments.h"

#include <limits>

#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/random.h"

namespace game {

std::uint32_t ABTestingDefaultEnvironment::GetCurrentTimeStamp() const {
  return G::GetTimeStamp();
}

std::uint32_t ABTestingDefaultEnvironment::GetPlayerId() const {
  return StatsUtil::GetInGamePlayerId();
}

std::int32_t ABTestingDefaultEnvironment::CalcGroupIndex(const ABTesting::ABTest& test) {
  std::uint32_t player_id = GetPlayerId();
  if (player_id == 0 && test.conf->can_work_offline) player_id = FallbackDice();
  if (test.groups_count < 2) return 0;
  const std::string& pattern = test.conf->grouping_pattern;
  // With the pattern "AAB", id 7 gives 7 % 3 = 1, the second A, so group 0. A letter's share of
  // the players is set by how often it stands there.
  if (!pattern.empty()) return ABTesting::GetGroupIndexFromLetter(pattern[player_id % pattern.size()]);
  return std::int32_t(player_id % std::uint32_t(test.groups_count));
}

std::uint32_t ABTestingDefaultEnvironment::FallbackDice() {
  PrefInt fallback_dice("ABTestingDefaultEnvironment_fallback_dice");
  // 0 means not thrown yet, which is why the range starts at 1.
  if (fallback_dice.Get() == 0) {
    fallback_dice.Update(Random::Shared().Range(1, std::numeric_limits<std::int32_t>::max()));
    Log::Info(Format("A/B test: Setting fallback dice to {0}", {fallback_dice.Get()}));
  }
  Log::Info(Format("A/B test: Using fallback dice as player id: {0}", {fallback_dice.Get()}));
  return std::uint32_t(fallback_dice.Get());
}

std::int32_t ABTestingRemoteSwitchEnvironment::CalcGroupIndex(const ABTesting::ABTest& test) {
  const std::string& variable = test.conf->remote_switch_group_var;
  if (variable.empty()) return fallback.CalcGroupIndex(test);
  try {
    const bool is_set = remote_switch && remote_switch->IsSet(variable);
    // For an unset variable ABTesting returns the stored group and writes nothing.
    return is_set ? remote_switch->GetInt(variable) : ABTesting::ABTest::GROUP_CALC_ERR;
  } catch (const std::exception& error) {
    Log::ErrorRemote("Error extracting A/B-test group " + test.strid + ": " + error.what()).Forget();
    return fallback.CalcGroupIndex(test);
  }
}

}  // namespace game
