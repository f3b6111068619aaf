/*
 * Takes a test through a chain of checks to a group number and remembers the result in storage, in
 * a row found by the test's id. A forced group comes first, then the player's registration, the
 * dates of the test and the stored group; the environment is asked last. The methods are const but
 * write to storage, so a mere question can add a row or change its status. Billing tables and
 * levels go the same way, under names built here.
 */
#include "analytics/ab_testing.h"

#include <algorithm>
#include <bitset>

#include "analytics/analytics_extensions.h"
#include "assets/files/hash.h"
#include "common/platform.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/text/version_utils.h"
#include "core/time/date_time.h"
#include "match3/flow/level_sequence.h"
#include "records/match3/levels.h"
#include "records/save/state.h"
#include "records/shared/ab_params_ops.h"
#include "records/shop/billing.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"

namespace game {
namespace {

// A pattern with other signs than A to Z has no groups.
std::int32_t CountGroupsOfPattern(std::string_view pattern) {
  // Repeated letters count once: "AAB" has two groups.
  std::bitset<26> letters;
  for (const char letter : pattern) {
    if (letter < 'A' || letter > 'Z') return 0;
    letters.set(std::size_t(letter - 'A'));
  }
  return std::int32_t(letters.count());
}

// This runs when a test's row is first written. If the script fails, the row keeps an empty label
// and the script is not tried again for it.
std::string ResolveCohortLabel(const ConfABTest& conf) {
  if (VEXAExtensions::IsEmpty(conf.resolve_cohort_label)) return {};
  try {
    return VEXAExtensions::RunForResult(conf.resolve_cohort_label)->str();
  } catch (const std::exception& error) {
    Log::Error("The name of a test's cohort failed: " + Script::GetError(error));
    return {};
  }
}

// The name is hashed into the test's id, so its parts must stay put. Without a suffix, the second
// variant of entry 120 ends in L120_T2; moved to first place it would end in L120_T1 and be
// another test with another row.
std::string NameOfLevelTest(const ConfABTestM3Level& variant, const LevelSequence& sequence, std::uint32_t entry_id,
                            std::size_t number) {
  if (!variant.remote_switch_group_var.empty()) return variant.remote_switch_group_var;
  const bool has_suffix = !variant.strid_suffix.empty();
  return "M3_" + sequence.ShortAlias() + "_" +
         (has_suffix ? variant.strid_suffix : Format("L{0}_T{1}", {entry_id, number}));
}

}  // namespace

ABTesting::ABTest::ABTest(std::string strid, const ConfABTest* conf)
    : ABTest(std::move(strid), conf, conf->groups_count) {}

// The struct must declare id before strid: members are initialized in the order of declaration,
// and the hash needs the name before it is moved away. A pattern overrides the explicit count.
ABTesting::ABTest::ABTest(std::string strid, const ConfABTest* conf, std::int32_t explicit_groups_count)
    : id(Hash::CRC32(strid)),
      strid(std::move(strid)),
      conf(conf),
      groups_count(conf->grouping_pattern.empty() ? explicit_groups_count
                                                  : CountGroupsOfPattern(conf->grouping_pattern)) {}

ABTesting::ABTesting(Configs& configs, IEnvironment& env, std::function<std::uint32_t()> GetPlayerRegistrationStamp,
                     std::function<std::string()> GetPlayerRegistrationVersion)
    : configs(configs),
      env(&env),
      GetPlayerRegistrationStamp(std::move(GetPlayerRegistrationStamp)),
      GetPlayerRegistrationVersion(std::move(GetPlayerRegistrationVersion)) {}

std::int32_t ABTesting::GetGroupIndex(const ABTest& test) const {
  using enum EnumABTestClientStatus;
  const auto is_group = [&](std::int32_t group) { return group >= 0 && group < test.groups_count; };
  const std::int32_t stored = KeptGroup(test);
  if (is_group(test.conf->force_group_index)) {
    // The row keeps the stored group, not the forced one: with 0 stored and 1 forced, the caller
    // gets 1 and the row still says 0. So the force can be lifted without a trace on the group.
    StorageRemember(test, stored, GroupForced);
    return test.conf->force_group_index;
  }
  // This has to come before the stored group is used, or a player with a group would stay in a
  // test that is over.
  if (!CheckABTestAvailable(test)) return ABTest::GROUP_INVALID;

  // A computed group is decided once; a switch is followed wherever it goes.
  const bool is_computed = test.conf->remote_switch_group_var.empty();
  // A stored group beyond the present count doesn't pass: with 2 stored and two groups left, only
  // 0 and 1 are valid and the group is computed anew.
  if (is_computed && is_group(stored)) {
    StorageRemember(test, stored, Active);
    return stored;
  }
  // Only players without a usable group get here, so one who has a group keeps it when the start
  // condition turns false. With volatile_conditions it was already asked in WhyPlayerDoesNotSuit,
  // and there it binds everyone.
  if (is_computed && !CanBeStarted(test)) {
    KeepOut(test, StartConditionNotMet);
    return ABTest::GROUP_INVALID;
  }
  const std::int32_t group = env->CalcGroupIndex(test);
  // The row stays as it is, status included, and the caller gets the group of last time, or -1 if
  // there was none.
  if (group == ABTest::GROUP_CALC_ERR) return stored;
  if (group == ABTest::GROUP_INVALID) return group;
  // The change is only reported; the new group still replaces the stored one below.
  if (stored >= 0 && group != stored && !Platform::IsEditor())
    Log::ErrorRemote(Format("A/B group somehow changed for test {0}: {1} -> {2}", {test.strid, stored, group}))
        .Forget();
  StorageRemember(test, group, Active);
  return group;
}

// The servers may name a test that is newer than this version, and this version a test that is over and gone.
std::int32_t ABTesting::GetGroupFromConf(std::uint32_t id) const {
  return configs.Find<ConfABTest>(id) ? GetGroupIndex(GetABTestFromConf(id)) : ABTest::GROUP_INVALID;
}

std::int32_t ABTesting::GetGroupFromConf(std::string_view strid) const {
  return GetGroupFromConf(Configs::ID(strid));
}

// The test points to the record and doesn't copy it, so it must not be kept longer than the record
// lives.
ABTesting::ABTest ABTesting::GetABTestFromConf(std::uint32_t id) const {
  const auto& conf = configs.Get<ConfABTest>(id);
  return {conf.strid, &conf};
}

bool ABTesting::CanBeStarted(const ABTest& test) const {
  return CheckVEXACondition(test.conf->start_condition);
}

bool ABTesting::CheckABTestAvailable(const ABTest& test) const {
  // When the player doesn't suit, the dates are not looked at and their reasons don't reach the
  // row.
  return CheckPlayerSuitsForABTest(test) && CheckABTestActive(test);
}

bool ABTesting::CheckPlayerSuitsForABTest(const ABTest& test) const {
  using enum EnumABTestClientStatus;
  std::uint32_t reg_stamp = GetPlayerRegistrationStamp();
  // Offline, a player without a stamp counts as registered right now, and the limits below are
  // checked against that moment.
  if (reg_stamp == 0 && test.conf->can_work_offline) reg_stamp = std::uint32_t(ToStamp(DateTime::UtcNow()));
  // The answer is false either way; IsReady only decides whether the reason is written. Writing it
  // too early would shut the player out, since the check below refuses RegStampMissing even after
  // a stamp has arrived.
  if (reg_stamp == 0) return env->IsReady() && KeepOut(test, RegStampMissing);

  const EnumABTestClientStatus status = StorageRetrieveStatus(test);
  // These two statuses hold as long as they stand in the row. With volatile_conditions an expelled
  // player is checked again and may return.
  if (status == RegStampMissing || (status == Expelled && !test.conf->volatile_conditions)) return false;
  const auto reason = WhyPlayerDoesNotSuit(test, reg_stamp);
  return !reason || KeepOut(test, *reason);
}

std::optional<EnumABTestClientStatus> ABTesting::WhyPlayerDoesNotSuit(const ABTest& test,
                                                                      std::uint32_t reg_stamp) const {
  using enum EnumABTestClientStatus;
  const ConfABTest& conf = *test.conf;
  if (reg_stamp < conf.player_reg_stamp_min) return RegStampTooOld;
  // Both limits are inclusive, and a maximum of 0 means there is none.
  if (conf.player_reg_stamp_max != 0 && reg_stamp > conf.player_reg_stamp_max) return RegStampTooNew;

  std::string version = GetPlayerRegistrationVersion();
  // An unknown version counts as the oldest: a minimum of 1.1.0 keeps such a player out, a maximum
  // of 1.1.0 lets them in.
  if (version.empty()) version = "1.0.0";
  const std::string &oldest = conf.player_reg_version_min, &newest = conf.player_reg_version_max;
  if (!oldest.empty() && VersionUtils::Compare(version, oldest) < 0) return RegVersionTooOld;
  if (!newest.empty() && VersionUtils::Compare(version, newest) > 0) return RegVersionTooNew;

  // Players who already have a group are asked this too, so the condition can end a test for them
  // halfway.
  if (!VEXAExtensions::IsEmpty(conf.expel_condition) && CheckVEXACondition(conf.expel_condition)) return Expelled;
  if (conf.volatile_conditions && !CanBeStarted(test)) return StartConditionNotMet;
  return std::nullopt;
}

bool ABTesting::CheckABTestActive(const ABTest& test) const {
  using enum EnumABTestClientStatus;
  const std::uint32_t now = env->GetCurrentTimeStamp();
  if (test.groups_count < 1) {
    const std::string& pattern = test.conf->grouping_pattern;
    // The status still holds the result of the last check, so a bad pattern is reported once and
    // not at every question. A test with neither pattern nor groups is kept out without a report.
    if (!pattern.empty() && StorageRetrieveStatus(test) != NoGroups)
      Log::ErrorRemote(Format("A/B test {0} has a pattern without groups: {1}", {test.strid, pattern})).Forget();
    return KeepOut(test, NoGroups);
  }
  if (now < test.conf->start_stamp) return KeepOut(test, StartNotReached);
  // The stamps themselves still belong to the test, and an end of 0 means it has no end. Neither
  // reason is final: the dates are compared again at the next question.
  if (test.conf->end_stamp != 0 && now > test.conf->end_stamp) return KeepOut(test, EndReached);
  return true;
}

std::uint32_t ABTesting::ResolveBillingTableId(const ConfBillingForGeo& entry) const {
  if (entry.ab_test.empty()) return entry.table;
  const ConfABTestBilling& conf = entry.ab_test.front();
  const auto tables_count = std::int32_t(conf.tables.size());
  // Entries with the same currency on one platform get the same name, and with it the same row and
  // group.
  const std::string name = Format("BILLING_{0}_{1}", {StatsName(Platform::Get()), entry.currency_code});
  const std::int32_t group =
      conf.based_on_test != 0 ? GetGroupFromConf(conf.based_on_test) : GetGroupIndex({name, &conf, tables_count});
  // The group may come from another test or a switch and lie beyond the tables. Group 3 with two
  // tables gives 0 here and so the entry's usual table.
  const std::uint32_t table = group >= 0 && group < tables_count ? conf.tables[std::size_t(group)] : 0;
  return table != 0 ? table : entry.table;  // an update may have removed the group's own
}

// The first variant that has a level for the player wins, but each is asked: the statistics want all their groups.
std::uint32_t ABTesting::ResolveM3LevelId(LevelSequence& sequence, std::int32_t index) const {
  const ConfM3LevelSequenceEntry& entry = sequence.GetAt(index);
  std::uint32_t picked = 0;
  std::size_t number = 0;
  for (const ConfABTestM3Level& variant : entry.ab_test) {
    // The number goes up for each variant, even one named otherwise, so that T2 is the second in
    // the list whatever the first is called.
    const std::uint32_t level = PickLevel(variant, NameOfLevelTest(variant, sequence, entry.id, ++number), entry.level);
    if (picked == 0 && sequence.configs.Find<M3ConfLevel>(level)) picked = level;  // an update may have removed it
  }
  return picked != 0 ? picked : entry.level;
}

// PickLevel gives 0 when the variant has no level for the player.
std::uint32_t ABTesting::PickLevel(const ConfABTestM3Level& variant, const std::string& name,
                                   std::uint32_t own_level) const {
  // The baseline adds a group in front. With it and the levels 501 and 502 there are three groups:
  // 0 plays the entry's own level, 1 gets 501 and 2 gets 502.
  const std::int32_t baseline = variant.treat_default_level_as_baseline ? 1 : 0;
  const auto levels_count = std::int32_t(variant.ab_levels.size());
  const std::int32_t group = variant.based_on_test != 0 ? GetGroupFromConf(variant.based_on_test)
                                                        : GetGroupIndex({name, &variant, levels_count + baseline});
  if (group < 0) return 0;
  if (group < baseline) return own_level;
  // A group past the end takes the last level: group 5 with a baseline and two levels gives min(4,
  // 1) = 1, the second. An empty list must be caught first, as the index would be -1.
  return levels_count == 0 ? 0 : variant.ab_levels[std::size_t(std::min(group - baseline, levels_count - 1))];
}

// The pointer is good only until storage grows or is loaded again; don't hold it across a call
// that may add a row.
DataABTest* ABTesting::StorageFind(const ABTest& test) const {
  const auto row = std::ranges::find(storage, test.id, &DataABTest::id);
  return row == storage.end() ? nullptr : &*row;
}

// Unlike StorageRetrieveGroup, this gives the group even while the player is kept out, so KeepOut
// can write it back and GetGroupIndex can return to it.
std::int32_t ABTesting::KeptGroup(const ABTest& test) const {
  const DataABTest* const row = StorageFind(test);
  return row && IsValid(*row) ? row->group_index : ABTest::GROUP_INVALID;
}

std::int32_t ABTesting::StorageRetrieveGroup(const ABTest& test) const {
  const DataABTest* const row = StorageFind(test);
  return row && IsInForce(*row) ? row->group_index : ABTest::GROUP_INVALID;
}

EnumABTestClientStatus ABTesting::StorageRetrieveStatus(const ABTest& test) const {
  const DataABTest* const row = StorageFind(test);
  return row && IsValid(*row) ? row->status : EnumABTestClientStatus::None;
}

// Name and label are set once, with the new row; later calls change only the group and the status.
void ABTesting::StorageRemember(const ABTest& test, std::int32_t group, EnumABTestClientStatus status) const {
  DataABTest* row = StorageFind(test);
  if (!row) {
    std::string label = ResolveCohortLabel(*test.conf);  // first: its script may ask other tests
    row = &storage.emplace_back();
    row->id = test.id;
    row->strid = test.strid;
    row->cohort_label = std::move(label);
  }
  row->group_index = group;
  row->status = status;
}

// KeepOut leaves the group in the row. The clock may be wrong today, and later the player might get another group or
// none.
bool ABTesting::KeepOut(const ABTest& test, EnumABTestClientStatus reason) const {
  StorageRemember(test, KeptGroup(test), reason);
  return false;
}

bool ABTesting::IsInForce(const DataABTest& row) {
  using enum EnumABTestClientStatus;
  return IsValid(row) && row.group_index >= 0 && (row.status == Active || row.status == GroupForced);
}

std::string ABTesting::GetGroupLetter(std::int32_t group) {
  return AbGroupLetter(group);
}

std::int32_t ABTesting::GetGroupIndexFromLetter(char letter) {
  if (letter >= 'A' && letter <= 'Z') return letter - 'A';
  // Patterns with such signs count no groups, so GetGroupIndex turns their tests away before a
  // letter is looked up.
  throw Error(
      Format("Invalid A/B group letter '{0}', must be an uppercase latin letter A-Z", {std::string(1, letter)}));
}

// All rows are replaced, so a group decided before loading is lost unless the save has it too.
void ABTesting::Load(DataGame& state) {
  storage = state.ab_tests;
}

void ABTesting::Save(DataGame& state) {
  state.ab_tests = storage;
}

}  // namespace game
