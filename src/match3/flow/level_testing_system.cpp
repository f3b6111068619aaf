#include "match3/flow/level_testing_system.h"

#include <algorithm>
#include <ranges>

#include "analytics/stats_util.h"
#include "assets/files/ext_files.h"
#include "common/g.h"
#include "engine/base/random.h"
#include "match3/flow/level_sequence.h"
#include "match3/sim/extensions.h"
#include "net/simple_server_api.h"
#include "progression/inventory/limits.h"
#include "records/match3/levels.h"
#include "records/net/test_level_calls.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "script/runtime/conditions.h"

namespace game {
namespace {

constexpr EnumLimit lvl_change_limit = EnumLimit::m3_testing_system_lvl_change;  // main levels since the last test

template <class T>
T DrawOneOf(const std::vector<T>& all) {
  return all[std::size_t(Random::Shared().Range(0, std::int32_t(all.size())))];
}

bool IsWithinBounds(const ConfM3TestingItem& test, std::uint32_t level_number) {
  return (test.min_level == 0 || level_number > test.min_level) &&
         (test.max_level == 0 || level_number <= test.max_level);
}

}  // namespace

M3LevelTestingSystem::M3LevelTestingSystem(Configs& configs, Limits& limits, std::function<std::uint32_t()> time_getter,
                                           std::unique_ptr<ISimpleServerAPI> api)
    : configs(configs), limits(limits), time_getter(std::move(time_getter)), api(std::move(api)) {}

M3LevelTestingSystem::~M3LevelTestingSystem() = default;

void M3LevelTestingSystem::RefreshConfigs() {
  static const ProtoLevelSequence no_levels;
  conf = &SettingsOf<ConfM3TestingSystem>(configs, "@m3/tests/testing_system");
  const auto* const levels = configs.Find<ProtoLevelSequence>(conf->sequence);
  level_sequence = levels ? levels : &no_levels;
}

void M3LevelTestingSystem::SetupM3Mechanics2lvl(const LevelSequence& main) {
  ConfM3Mechanics2Level table;
  try {
    table = ExtFiles::LoadMetaStruct<ConfM3Mechanics2Level>("ext_config/m3_mechanics2level.bytes");
  } catch (const std::exception&) {
    return;  // the table is optional: without it every mechanic counts as known
  }
  if (table.level_sequence_id != main.conf->id) return;
  for (const ConfM3MechanicUnlock& entry : table.mapping) m3_mechanic2lvl[entry.mechanic] = entry.unlock_since_level;
  for (const auto& [mechanic, partner] : M3Extensions::pair_m3_mechanics())
    if (m3_mechanic2lvl.contains(partner) && m3_mechanic2lvl[mechanic] == 0)
      m3_mechanic2lvl[mechanic] = m3_mechanic2lvl[partner];
}

std::uint32_t M3LevelTestingSystem::GetMinLevelByMechanics(std::uint32_t level_id) {
  if (const auto known = level2level_by_mech.find(level_id); known != level2level_by_mech.end()) return known->second;
  const auto& level = configs.Get<M3ConfLevel>(level_id);
  std::uint32_t lowest = 0;
  for (const auto& field : level.fields)
    for (const M3ConfLevelCell& cell : field.cells)
      for (const auto& [mechanic, since] : m3_mechanic2lvl)
        if (since > lowest && M3Extensions::CheckMechanic(level, &cell, mechanic)) lowest = since;
  return level2level_by_mech[level_id] = lowest;
}

std::uint32_t M3LevelTestingSystem::GetCurLevelNum() {
  return G::self ? StatsUtil::GetMainPlaythroughM3LevelNumber() : 0;
}

void M3LevelTestingSystem::NextLevel(LevelSequence& main, std::uint32_t main_level_id) {
  if (const auto forced = TakeForcedLevel()) return SaveTestLevel(main_level_id, *forced);
  if (!CheckVEXACondition(conf->unlock_condition)) return;
  if (const auto running = TryFindActiveTestMechanic()) return SaveTestLevel(main_level_id, *running);
  if (!CanBeReplaced(main_level_id)) return;
  const bool is_due = limits.TryGetValue(lvl_change_limit) >= conf->frequency_limit - 1;  // with a limit of 0, never
  if (const auto fresh = is_due ? TryFindNewTestLevel(main) : std::nullopt) return SaveTestLevel(main_level_id, *fresh);
  limits.Add(lvl_change_limit, 1, time_getter());
}

bool M3LevelTestingSystem::CanBeReplaced(std::uint32_t main_level_id) const {
  const auto* const level = configs.Find<M3ConfLevel>(main_level_id);
  return level && level->difficulty == M3LevelOfDifficulty::Normal && level->tutorial.empty();
}

std::optional<M3LevelTestingSystem::Candidate> M3LevelTestingSystem::TakeForcedLevel() {
  if (!forced_test) return std::nullopt;
  const auto index = std::size_t(++forced_test_index);
  if (index < forced_test->random_levels.size()) return Candidate{forced_test->id, forced_test->random_levels[index]};
  forced_test = nullptr;
  return std::nullopt;
}

// The next level of a row that has begun.
std::optional<M3LevelTestingSystem::Candidate> M3LevelTestingSystem::TryFindActiveTestMechanic() const {
  for (const ConfM3TestingSystemItem& item : conf->items)
    for (const ConfM3TestingItem& test : item.tests) {
      const auto* const chunk = configs.Find<ConfM3TestingChunk>(test.id);
      if (!chunk || !chunk->is_continuous || chunk->random_levels.size() < 2) continue;
      const std::vector<std::uint32_t>& row = chunk->random_levels;
      if (!UsedTestLevel(chunk->id, row.front()) || UsedTestLevel(chunk->id, row.back())) continue;
      for (std::size_t i = row.size() - 1; i > 0; --i)
        if (UsedTestLevel(chunk->id, row[i - 1])) return Candidate{chunk->id, row[i]};
    }
  return std::nullopt;
}

std::optional<M3LevelTestingSystem::Candidate> M3LevelTestingSystem::TryFindNewTestLevel(LevelSequence& main) {
  const std::uint32_t level_number = GetCurLevelNum();
  std::vector<Candidate> candidates;
  for (const ConfM3TestingSystemItem& item : conf->items)
    for (const ConfM3TestingItem& test : item.tests) {
      const auto* const chunk = configs.Find<ConfM3TestingChunk>(test.id);  // none once an update has removed it
      if (!chunk || !CheckVEXACondition(test.condition) || !IsWithinBounds(test, level_number)) continue;
      if (const std::uint32_t level = FindNewTestLevel(main, *chunk, level_number))
        candidates.push_back({test.id, level});
    }
  return candidates.empty() ? std::nullopt : std::optional(DrawOneOf(candidates));
}

std::uint32_t M3LevelTestingSystem::FindNewTestLevel(LevelSequence& main, const ConfM3TestingChunk& chunk,
                                                     std::uint32_t level_number) {
  const std::vector<std::uint32_t>& all = chunk.random_levels;
  const auto is_free = [&](std::uint32_t level) {
    return configs.Find<M3ConfLevel>(level) && !UsedTestLevel(chunk.id, level) && CheckLevelUsageLimit(chunk.id, level);
  };
  if (all.empty()) return 0;
  if (chunk.is_continuous)
    return is_free(all.front()) && main.CanReplaceSeveralLevelsInRow(std::int32_t(all.size())) ? all.front() : 0;
  std::vector<std::uint32_t> fitting;
  for (const std::uint32_t level : all)
    if (is_free(level) && GetMinLevelByMechanics(level) < level_number) fitting.push_back(level);
  return fitting.empty() ? 0 : DrawOneOf(fitting);
}

bool M3LevelTestingSystem::CheckLevelUsageLimit(std::uint32_t test_id, std::uint32_t level_id) const {
  for (const TestLevelInfo& info : levels)
    if (info.test_id == test_id && info.lvl_id == level_id) return info.amount < conf->level_usage_limit;
  return true;
}

bool M3LevelTestingSystem::UsedTestLevel(std::uint32_t test_id, std::uint32_t level_id) const {
  return std::ranges::any_of(
      datas, [&](const DataTestLevel& row) { return row.test_id == test_id && row.test_lvl == level_id; });
}

void M3LevelTestingSystem::SaveTestLevel(std::uint32_t main_level_id, Candidate test) {
  DataTestLevel row;
  row.id = 1;
  for (const DataTestLevel& earlier : datas) row.id = std::max(row.id, earlier.id + 1);
  row.orig_lvl = main_level_id;
  row.test_lvl = test.level_id;
  row.test_id = test.test_id;
  datas.push_back(row);
  ReportUse(test).Forget();
  limits.Remove(lvl_change_limit);
}

// The replacement stands whatever the answer.
Task<void> M3LevelTestingSystem::ReportUse(Candidate test) {
  RPC_TEST_LEVEL_USE call;
  call.req.test_id = test.test_id;
  call.req.lvl_id = test.level_id;
  co_await api->Call(call);
}

Task<bool> M3LevelTestingSystem::Sync() {
  RPC_TEST_LEVELS_SYNC call;
  const bool succeeded = co_await api->Call(call);
  if (succeeded) levels = std::move(call.rsp.levels);
  co_return succeeded;
}

std::uint32_t M3LevelTestingSystem::FindTestLevel(std::uint32_t main_level_id) const {
  for (const DataTestLevel& row : std::views::reverse(datas))  // a main level may come again, and be replaced anew
    if (row.orig_lvl == main_level_id && configs.Find<M3ConfLevel>(row.test_lvl))
      return HasTestLevel(row.test_id, row.test_lvl) ? row.test_lvl : 0;
  return 0;
}

std::uint32_t M3LevelTestingSystem::GetLevelId(std::uint32_t main_level_id) const {
  const std::uint32_t test = FindTestLevel(main_level_id);
  return test != 0 ? test : main_level_id;
}

bool M3LevelTestingSystem::HasTestLevel(std::uint32_t test_id, std::uint32_t level_id) const {
  for (const ConfM3TestingSystemItem& item : conf->items)
    for (const ConfM3TestingItem& test : item.tests)
      if (test.id == test_id) {
        const auto* const chunk = configs.Find<ConfM3TestingChunk>(test_id);
        return chunk && std::ranges::count(chunk->random_levels, level_id) != 0;
      }
  return false;
}

bool M3LevelTestingSystem::SawTutorial(std::uint32_t tutorial_id) const {
  return std::ranges::any_of(datas, [&](const DataTestLevel& row) {
    const auto* level = configs.Find<M3ConfLevel>(row.test_lvl);
    const M3ConfTutorialPreset* preset = level ? M3Extensions::GetTutorial(*level) : nullptr;
    return preset && preset->proto_id == tutorial_id;
  });
}

std::uint32_t M3LevelTestingSystem::GetLevelNum(std::uint32_t level_id) const {
  const auto found = std::ranges::find(level_sequence->levels, level_id, &ConfM3LevelSequenceEntry::level);
  return found == level_sequence->levels.end() ? 0 : found->id;
}

void M3LevelTestingSystem::Load(const DataGame& state) {
  datas = state.test_levels;
}

void M3LevelTestingSystem::Save(DataGame& state) const {
  state.test_levels = datas;
}

LevelTestingSystemLocalData M3LevelTestingSystem::GetDataToSave() {
  LevelTestingSystemLocalData data;
  data.levels = levels;
  return data;
}

}  // namespace game
