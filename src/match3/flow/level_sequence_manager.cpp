#include "match3/flow/level_sequence_manager.h"

#include <algorithm>
#include <array>

#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "common/settings.h"
#include "core/log.h"
#include "core/text/format.h"
#include "match3/session/game_session.h"
#include "records/analytics/ab_tests.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {
namespace {

constexpr std::array<std::uint32_t, 2> EXCEPT_OLD_SEQUENCE = {132681886, 109023124};  // gone, but still in some saves

}  // namespace

LevelSequenceManager::LevelSequenceManager(Configs& configs, TimeGetter time_getter, ABTesting& ab_testing,
                                           IRemoteSwitch& remote_switch)
    : configs(configs), time_getter(std::move(time_getter)), ab_testing(ab_testing) {
  SetSwitch(remote_switch);
}

void LevelSequenceManager::SetSwitch(IRemoteSwitch& remote) {
  ResetSwitch();
  remote_switch = &remote;
  switch_sync = remote.OnSynced.Subscribe([this] { OnRemoteSwitchRefreshed(); });
}

void LevelSequenceManager::OnRemoteSwitchRefreshed() {
  for (const auto& sequence : all_sequences)
    if (auto* editable = dynamic_cast<IEditableLevelsIterator*>(&sequence->levels()))
      editable->SetCount(GetMaxLevelsUnlocked(*sequence->conf));
}

std::int32_t LevelSequenceManager::GetMaxLevelsUnlocked(const ProtoLevelSequence& conf) const {
  const std::string& name = conf.remote_swtich_var_unlocked_levels;
  if (!Settings::GAME_USE_M3_SEQ_REMOTE_SWITCH || !remote_switch || name.empty()) return -1;
  const std::int32_t lowest = conf.remote_swtich_unlocked_levels_default;
  return remote_switch->IsSet(name) ? std::max(remote_switch->GetInt(name), lowest) : lowest;
}

void LevelSequenceManager::Setup(std::uint32_t levels_spec_id) {
  Setup(configs.Get<ProtoM3LevelsSpec>(levels_spec_id));
}

void LevelSequenceManager::Setup(const ProtoM3LevelsSpec& spec) {
  levels_spec = &spec;
  Refresh();
  if (testing_system) testing_system->SetupMainLevelSequence(*FindMainSequence());
}

// A test may begin, end or move the player at any time, and an update may replace the story's sequence, but a level's
// win counts in the sequence where it began.
void LevelSequenceManager::Refresh() {
  if (!levels_spec || IsMainLevelPlayed()) return;
  if (LevelSequence* const last = FindById(main_place.level_sequence_proto_id)) main_place = last->Save();
  UpdateMainSequenceFromSpec(*levels_spec);
  LevelSequence& main = GetSequenceById(main_sequence_id);
  main.SetupPlaytest(false);
  main.audience_tag = main_sequence_audience;
  if (main_place.level_sequence_proto_id == 0)  // the save doesn't say which one was the main one
    main_place = (main.has_started ? main : GetSequenceById(levels_spec->main_sequence)).Save();
  if (main_place.level_sequence_proto_id != main.id) main.Load(main_place);
  main_place.level_sequence_proto_id = main.id;
  for (const auto& sequence : all_sequences) sequence->SetMain(sequence.get() == &main);
  for (const ConfM3LevelsPlaytest& playtest : levels_spec->playtests) {
    LevelSequence& sequence = GetSequenceById(playtest.level_sequence);
    sequence.SetupPlaytest(true);
    sequence.SetTimeRange(playtest.time_stamp_since, playtest.time_stamp_until, time_getter);
  }
}

bool LevelSequenceManager::IsMainLevelPlayed() const {
  const LevelSequence* const main = FindMainSequence();
  const M3GameSession* const session = StatsUtil::GetActiveM3Session();
  return main && session && session->GetLevelSequence() == main;
}

void LevelSequenceManager::UpdateMainSequenceFromSpec(const ProtoM3LevelsSpec& spec) {
  main_sequence_id = spec.main_sequence;
  main_sequence_audience = EnumM3SeqABTestAudienceTag::None;
  if (!main_sequence_ab_test) return;
  const std::int32_t group = ab_testing.GetGroupIndex(*main_sequence_ab_test);
  const ConfABTest* test = main_sequence_ab_test->conf;
  const auto* variants = test && group >= 0 ? configs.Find<ConfABTestM3Sequence>(test->id) : nullptr;
  if (!variants) return;
  const std::string complaint = "Misconfigured M3 Sequence A/B test " + main_sequence_ab_test->strid;
  if (test->groups_count != std::int32_t(variants->groups.size()) || group >= test->groups_count)
    return Log::ErrorRemoteWithStack(complaint + ": ab_conf.groups_count != ab_conf.groups.Count");
  const ConfABTestM3SequenceEntry& entry = variants->groups[std::size_t(group)];
  if (!configs.Find<ProtoLevelSequence>(entry.sequence))
    return Log::ErrorRemoteWithStack(complaint + ": group " + ABTesting::GetGroupLetter(group) + " has no sequence");
  main_sequence_id = entry.sequence;
  main_sequence_audience = entry.audience;
}

LevelSequence* LevelSequenceManager::GetMainSequence() {
  Refresh();
  return FindMainSequence();
}

std::uint32_t LevelSequenceManager::GetCurrentLevelNumber() {
  LevelSequence* main = GetMainSequence();
  return main ? main->GetLevelNumber() : 1;
}

LevelSequence* LevelSequenceManager::FindById(std::uint32_t id) const {
  const auto found = std::ranges::find_if(all_sequences, [id](const auto& sequence) { return sequence->id == id; });
  return found == all_sequences.end() ? nullptr : found->get();
}

LevelSequence& LevelSequenceManager::GetSequenceById(std::uint32_t id) {
  if (bonus_levels && id == bonus_levels->sequence->id) return *bonus_levels->sequence;
  LevelSequence* known = FindById(id);
  return known ? *known : CreateSequence(id);
}

LevelSequence& LevelSequenceManager::CreateSequence(std::uint32_t id) {
  auto sequence = std::make_unique<LevelSequence>(configs, id, &ab_testing);
  sequence->SetTimeGetter(time_getter);
  if (sequence->conf->used_level_testing) sequence->SetTestingSystem(testing_system);
  return *all_sequences.emplace_back(std::move(sequence));
}

// Playtests are tried in the configuration's order, for the order of the sequences depends on the save.
LevelSequence* LevelSequenceManager::GetMostRelevantPlaytestSequence() const {
  if (!levels_spec) return nullptr;
  for (const ConfM3LevelsPlaytest& playtest : levels_spec->playtests)
    if (LevelSequence* sequence = FindById(playtest.level_sequence);
        sequence && !sequence->IsComplete() && sequence->TimeIsInRange())
      return sequence;
  return nullptr;
}

void LevelSequenceManager::Load(DataGame& state) {
  main_place = {};
  unknown.clear();
  for (const DataLevelState& row : state.levels) {
    const std::uint32_t id = row.level_sequence_proto_id;
    if (row.state == LevelSequence::STARTED_AS_MAIN) {
      main_place = row;
    } else if (!configs.Find<ProtoLevelSequence>(id)) {
      unknown.push_back(row);
      continue;
    }
    try {
      GetSequenceById(id).Load(row);
    } catch (const std::exception& error) {
      if (std::ranges::find(EXCEPT_OLD_SEQUENCE, id) == EXCEPT_OLD_SEQUENCE.end())
        Log::ErrorRemoteWithStack(Format("Failed to load level sequence by id {0}: {1}, skipping", {id, error.what()}));
    }
  }
  if (bonus_levels) bonus_levels->Load(state);
  if (testing_system) testing_system->Load(state);
}

void LevelSequenceManager::Save(DataGame& state) {
  state.levels.clear();
  for (const auto& sequence : all_sequences) state.levels.push_back(sequence->Save());
  state.levels.insert(state.levels.end(), unknown.begin(), unknown.end());
  if (bonus_levels) bonus_levels->Save(state);
  if (testing_system) testing_system->Save(state);
}

}  // namespace game
