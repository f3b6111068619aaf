/*
 * Decides whether a bonus level follows a main level, which one it is, and remembers how far the
 * player has come with them. HasBonusOnLevel answers without changing anything; GetBonusOnLevel
 * picks the level and sets last_round, which ActivateBonusLevel then writes into the level's row,
 * so the two must be called in that order. A won session puts the rows back to None, while a lost
 * one leaves the level active to be offered again. The rows in datas are both the saved state and
 * the history from which rounds are worked out.
 */
#include "match3/flow/bonus_levels.h"

#include <algorithm>

#include "match3/flow/level_sequence.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/sim/spawning/random.h"
#include "records/match3/sequences.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

// The record's own list of levels is made of the bonus levels.
const ConfM3BonusLevels& PrepareBonusConf(Configs& configs) {
  auto& conf = SettingsOf<ConfM3BonusLevels>(configs, "@bonus_levels");
  // Assigning replaces the old content, so preparing the same configuration twice adds no
  // duplicates. It also keeps the order, so an index into initial_levels is valid for levels too.
  conf.levels.assign(conf.initial_levels.begin(), conf.initial_levels.end());
  return conf;
}

}  // namespace

// Members are initialised in the order of their declaration: conf comes before sequence, so the
// list of levels is filled by the time the sequence receives it.
BonusLevels::BonusLevels(Configs& configs, std::unique_ptr<M3IRandom> random, const ABTesting* ab_testing)
    : configs(configs),
      conf(PrepareBonusConf(configs)),
      sequence(std::make_unique<LevelSequence>(configs, conf, ab_testing)),
      rand(std::move(random)) {
  sequence->SetupBonus();
}

// Defined here because the header only forward-declares the types held by unique_ptr, and deleting
// them needs their full definitions.
BonusLevels::~BonusLevels() = default;

bool BonusLevels::IsLocked() const {
  return !conf.enabled;
}

// A trigger names the main level before the bonus: trigger 10 leads to a bonus at main level 11. A
// finished row with the same main level means that the bonus here was already won.
bool BonusLevels::HasBonusOnLevel(std::uint32_t main_level) const {
  const auto was_won_here = [&](const DataBonusLevel& row) {
    return row.state == EnumBonusLevelState::None && row.main_lvl == main_level;
  };
  if (IsLocked() || (main_level != 0 && std::ranges::any_of(datas, was_won_here))) return false;
  const auto leads_here = [&](std::uint32_t trigger) { return trigger + 1 == main_level; };
  return std::ranges::any_of(conf.bonus_level_trigger, leads_here) && HasLevelToOffer(main_level);
}

// Mirrors the choice in GetBonusOnLevel without drawing. Asking about round + 1 covers the current
// round as well: no row has reached that round yet, so only the level's own conditions count.
bool BonusLevels::HasLevelToOffer(std::uint32_t main_level) const {
  const std::uint32_t round = GetLastRound();
  return HasActiveBonusLevel() || (round == 0 && GetNextInInitialOrder() != 0) ||
         !GetAvailableLevels(round + 1, main_level).empty();
}

std::uint32_t BonusLevels::GetBonusOnLevel(std::uint32_t main_level) {
  last_round = GetLastRound();
  if (HasActiveBonusLevel()) return GetActiveBonusLevel();
  const std::uint32_t level =
      last_round == 0 ? GetAvailableLevelForFirstRound(main_level) : GetRandomBonusLevel(last_round, main_level);
  // When the current round has nothing left, the next one begins: from round 2, last_round becomes
  // 3 before the draw. The result is still 0 if no level suits this main level.
  return level != 0 ? level : GetRandomBonusLevel(++last_round, main_level);
}

std::uint32_t BonusLevels::GetLastRound() const {
  // No rows at all also gives 0, so a new player and one in the middle of the first round are
  // treated alike.
  std::uint32_t round = 0;
  for (const DataBonusLevel& row : datas) round = std::max(round, row.attempt);
  return round;
}

// A level that has left the configuration since it was offered is not offered again.
std::uint32_t BonusLevels::GetActiveBonusLevel() const {
  for (const DataBonusLevel& row : datas)
    if (row.state == EnumBonusLevelState::Active && IndexOf(row.proto_id) >= 0) return row.proto_id;
  return 0;
}

// IndexOf goes by the level's own id: the sequence answers with the level that a test has put in its place.
std::int32_t BonusLevels::IndexOf(std::uint32_t level_id) const {
  const auto found = std::ranges::find(conf.initial_levels, level_id, &ConfM3BonusLevel::level);
  return found == conf.initial_levels.end() ? -1 : std::int32_t(found - conf.initial_levels.begin());
}

std::uint32_t BonusLevels::GetAvailableLevelForFirstRound(std::uint32_t main_level) {
  const std::uint32_t level = GetNextInInitialOrder();
  return level != 0 ? level : GetRandomBonusLevel(0, main_level);
}

std::uint32_t BonusLevels::GetNextInInitialOrder() const {
  // Walks the orders from 1 up and ends at the first that no level has, so they must be
  // consecutive: with 1, 2 and 4 the walk stops at 3.
  for (std::uint32_t order = 1; const ConfM3BonusLevel* entry = FindBonusLevelByInitialOrder(order); ++order)
    if (!PlayedLevelOnRound(entry->level, 0)) return entry->level;
  return 0;
}

std::uint32_t BonusLevels::GetRandomBonusLevel(std::uint32_t round, std::uint32_t main_level) {
  const std::vector<std::uint32_t> levels = GetAvailableLevels(round, main_level);
  // Relies on the upper bound being exclusive: 3 levels must give an index from 0 to 2.
  return levels.empty() ? 0 : levels[std::size_t(rand->GetRandomRange(0, std::int32_t(levels.size())))];
}

std::vector<std::uint32_t> BonusLevels::GetAvailableLevels(std::uint32_t round, std::uint32_t main_level) const {
  std::vector<std::uint32_t> levels;
  // Levels with an initial_order are left out of the draw; GetNextInInitialOrder hands them out in
  // round 0.
  for (const ConfM3BonusLevel& entry : conf.initial_levels)
    if (entry.initial_order == 0 && entry.min_level <= main_level && !PlayedLevelOnRound(entry.level, round))
      levels.push_back(entry.level);
  return levels;
}

const ConfM3BonusLevel* BonusLevels::FindBonusLevelByInitialOrder(std::uint32_t order) const {
  const auto found = std::ranges::find(conf.initial_levels, order, &ConfM3BonusLevel::initial_order);
  return found == conf.initial_levels.end() ? nullptr : &*found;
}

bool BonusLevels::PlayedLevelOnRound(std::uint32_t level_id, std::uint32_t round) const {
  return std::ranges::any_of(
      datas, [&](const DataBonusLevel& row) { return row.proto_id == level_id && row.attempt == round; });
}

void BonusLevels::ActivateBonusLevel(std::uint32_t level_id, std::uint32_t main_level) {
  sequence->SetLevel(IndexOf(level_id));
  // A level offered before gets its old row back, which keeps one row for each level. Its earlier
  // round and main level are overwritten.
  const auto known = std::ranges::find(datas, level_id, &DataBonusLevel::proto_id);
  UpdateDate(known != datas.end() ? *known : datas.emplace_back(), level_id, main_level);
}

void BonusLevels::UpdateDate(DataBonusLevel& row, std::uint32_t level_id, std::uint32_t main_level) const {
  row.proto_id = level_id;
  row.state = EnumBonusLevelState::Active;
  row.attempt = last_round;
  row.main_lvl = main_level;
}

void BonusLevels::CompleteBonusLevel() {
  // Rows are kept and not erased, since their rounds and main levels are still needed to tell what
  // was played and where.
  for (DataBonusLevel& row : datas) row.state = EnumBonusLevelState::None;
}

void BonusLevels::AttachToM3Meta(GameModeM3& m3_meta) {
  // The handler captures this object, and the subscription is held in level_results until
  // DetachFromM3Meta drops it.
  level_results = m3_meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionEnd && event.arg == GameModeM3::ARG_SESSION_WON) CompleteBonusLevel();
  });
}

void BonusLevels::Load(const DataGame& state) {
  datas = state.bonus_levels;
  // The saved list holds rows of several sequences, so the right one is found by id. Save
  // accordingly appends its row there, but replaces bonus_levels as a whole.
  for (const DataLevelState& row : state.levels)
    if (row.level_sequence_proto_id == sequence->id) sequence->Load(row);
}

void BonusLevels::Save(DataGame& state) const {
  state.bonus_levels = datas;
  state.levels.push_back(sequence->Save());
}

}  // namespace game
