// Levels that nobody has drawn: boards with pieces of other levels on them, in zones, and one after the other. A
// patient player with hammers must win each. MIXED_LEVELS says how many are played, and FIRST_LEVEL with which to
// begin.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <random>

#include "match3/sim/board/kinds.h"
#include "match3/sim/replay/replay.h"
#include "match3/sim/specifics/specifics.h"
#include "testing/board/hint_player.h"

namespace game {
namespace {

// A level of coins is over when its moves are.
bool IsForCoins(const M3ConfLevel& level) {
  return std::ranges::any_of(level.fields[0].goals, [](const auto& goal) { return goal.type == M3GoalType::COLLECT; });
}

bool IsFree(const M3ConfLevelCell& cell) {
  return cell.chip == M3Chips::clear && cell.chip_layer0 == M3ChipsLayered::clear &&
         cell.chip_cover == M3Covers::clear && cell.chip_mat == M3Mats::clear &&
         cell.chip_blocker == M3ChipsBlocker::clear && cell.chip_belt == M3Belts::clear;
}

M3ConfLevelCell* FindCell(M3ConfLevelField& field, M3Pos pos) {
  const auto found = std::ranges::find(field.cells, pos, [](const M3ConfLevelCell& cell) { return M3Pos(cell.pos); });
  return found == field.cells.end() ? nullptr : &*found;
}

class LevelMixer {
 public:
  explicit LevelMixer(PackedLevels& packed) : packed_(packed), levels_(packed.MainSequence()) {
    std::erase_if(levels_, [](const M3ConfLevel* level) { return IsForCoins(*level); });
  }

  // Its `comment` says what it was made of.
  M3ConfLevel Make(std::uint32_t seed) {
    random_.seed(seed);
    level_ = AnyLevel();
    level_.comment = level_.strid;
    level_.turns_limit = 400;
    for (int donors = 1 + Upto(2); donors > 0; --donors) AddPieces(AnyLevel());
    if (Maybe(30)) AddField(AnyLevel());
    for (M3ConfLevelField& field : level_.fields)
      if (Maybe(50)) SplitIntoZones(field);
    return level_;
  }

 private:
  int Upto(int most) { return int(random_() % unsigned(most + 1)); }
  bool Maybe(int percent) { return Upto(99) < percent; }
  const M3ConfLevel& AnyLevel() { return *levels_[std::size_t(Upto(int(levels_.size()) - 1))]; }

  bool CanBeRemoved(std::uint32_t piece);
  void AddPieces(const M3ConfLevel& donor);
  void AddField(const M3ConfLevel& donor);
  void SplitIntoZones(M3ConfLevelField& field);
  std::uint32_t AddGenerators(const M3ConfLevel& donor);
  void AddSettings(const M3ConfLevel& donor, std::int32_t field, std::uint32_t generators, const M3Pos* of_cell);

  PackedLevels& packed_;
  std::vector<const M3ConfLevel*> levels_;
  std::mt19937 random_;
  M3ConfLevel level_;
};

// AddGenerators tells by how much the donor's numbers grow. The first generator is everybody's, and knows all colours.
std::uint32_t LevelMixer::AddGenerators(const M3ConfLevel& donor) {
  const std::uint32_t last = std::ranges::max(level_.spawn_chances, {}, &M3ConfLevelSpawnChance::spawner_id).spawner_id;
  for (M3ConfLevelSpawnChance chance : donor.spawn_chances) {
    const bool is_known = std::ranges::any_of(
        level_.spawn_chances, [&](const M3ConfLevelSpawnChance& other) { return other.obj.chip == chance.obj.chip; });
    if (chance.spawner_id > 1)
      chance.spawner_id += last;
    else if (is_known)
      continue;
    level_.spawn_chances.push_back(chance);
  }
  return last;
}

void LevelMixer::AddSettings(const M3ConfLevel& donor, std::int32_t field, std::uint32_t generators,
                             const M3Pos* of_cell) {
  for (M3ConfLevelSpecifics setting : donor.specifics) {
    const bool is_for_cell = M3Specifics::IsSpecificsForCell(setting.type);
    if (!is_for_cell && setting.type != M3LevelSpecificsType::SetSpawnChipForLayer) continue;
    if (of_cell && (!is_for_cell || M3Specifics::CellGetPos(setting) != *of_cell)) continue;
    setting.sparams[0] = field;
    if (setting.type == M3LevelSpecificsType::SetSpawnerForGift)
      for (std::size_t i = 3; i < setting.sparams.size(); i += 3) setting.sparams[i] += std::int32_t(generators);
    level_.specifics.push_back(setting);
  }
}

bool LevelMixer::CanBeRemoved(std::uint32_t piece) {
  const auto* const chip = packed_.configs.Find<M3ConfChip>(piece);
  const auto is_blast = [](const M3Damage& damage) { return HasAny(damage.type, M3DamageType::BOMB_DIRECT); };
  return !chip ||
         (chip->max_life > 0 && chip->restore_life == 0 && std::ranges::any_of(chip->handled_damage, is_blast));
}

// AddPieces takes those that can be removed and need no others, and puts them where the board has plain chips.
void LevelMixer::AddPieces(const M3ConfLevel& donor) {
  level_.comment += " + " + donor.strid;
  const std::uint32_t generators = AddGenerators(donor);
  M3ConfLevelField& field = level_.fields[0];
  for (const M3ConfLevelCell& cell : donor.fields[0].cells) {
    M3ConfLevelCell* const to = FindCell(field, cell.pos);
    if (!to || !IsFree(*to)) continue;
    if (cell.spawner > 1 && to->spawner == 1) to->spawner = cell.spawner + generators;
    const auto* const chip = packed_.configs.Find<M3ConfChip>(KindOf(cell.chip));
    const bool is_large = cell.chip == M3Chips::empty || cell.chip_blocked != M3ChipsBlocked::clear ||
                          (chip && chip->width * chip->height > 1);
    if (IsFree(cell) || is_large || cell.chip_belt != M3Belts::clear || to->spawner != 0 || !Maybe(70)) continue;
    if (!CanBeRemoved(KindOf(cell.chip)) || !CanBeRemoved(KindOf(cell.chip_layer0))) continue;
    M3ConfLevelCell copy = cell;
    copy.gravity = to->gravity;
    copy.spawner = 0;
    *to = copy;
    const M3Pos pos = cell.pos;
    AddSettings(donor, 0, generators, &pos);
  }
  for (const M3ConfLevelBarrier& barrier : donor.fields[0].barriers)
    if (field.barriers.empty() && IsRegularChip(barrier.goal_id) && FindCell(field, barrier.pos))
      field.barriers = {barrier};
  for (const M3ConfLevelGoal& goal : donor.fields[0].goals)
    if (field.zones.size() == 1 && goal.type == M3GoalType::REMOVE_ALL &&
        std::ranges::count(field.goals, goal.id, &M3ConfLevelGoal::id) == 0)
      field.goals.push_back(goal);
}

void LevelMixer::AddField(const M3ConfLevel& donor) {
  level_.comment += ", then " + donor.strid;
  const std::uint32_t generators = AddGenerators(donor);
  AddSettings(donor, std::int32_t(level_.fields.size()), generators, nullptr);
  M3ConfLevelField& field = level_.fields.emplace_back(donor.fields[0]);
  for (M3ConfLevelCell& cell : field.cells)
    if (cell.spawner > 1) cell.spawner += generators;
}

// Two halves, where nothing lies across the middle. Each asks for all that lies in it.
void LevelMixer::SplitIntoZones(M3ConfLevelField& field) {
  const int middle = field.width / 2;
  const auto is_across = [&](const M3ConfLevelCell& cell) {
    return (cell.pos.x == middle || cell.pos.x == middle - 1) && !IsFree(cell);
  };
  const auto is_for_all = [](const M3ConfLevelGoal& goal) { return goal.type == M3GoalType::REMOVE_ALL; };
  if (field.zones.size() > 1 || !field.portals.empty() || !field.barriers.empty() ||
      std::ranges::any_of(field.cells, is_across) || !std::ranges::all_of(field.goals, is_for_all))
    return;
  level_.comment += ", in zones";
  M3ConfLevelFieldZone left = field.zones[0];
  left.width = middle;
  left.goals = std::move(field.goals);
  field.goals.clear();
  M3ConfLevelFieldZone right = left;
  right.pos.x = middle;
  right.width = field.width - middle;
  field.zones = {left, right};
}

// Takes to the hammers when the hints alone don't help for long.
void PlayPatiently(HintPlayer& player) {
  constexpr int TURNS_WITHOUT_HAMMERS = 150;
  M3Sim& m3 = player.recorder.m3();
  bool is_stuck = false;
  m3.OnEvent.Add([&](M3Event event) { is_stuck |= event == M3Event::LoseByShuffle; });
  for (player.Settle(); !m3.is_win && !is_stuck && m3.turns_left() > 0; player.Settle()) {
    ASSERT_TRUE(player.MakeMove()) << "there is no move, and no shuffle";
    player.Settle();
    if (m3.turns_num() < TURNS_WITHOUT_HAMMERS) continue;
    const auto& cells = m3.field->all_cells();
    for (std::size_t i = 0; i < cells.size(); ++i) {
      const M3Cell& cell = cells[(i + std::size_t(m3.turns_num()) * 7) % cells.size()];
      const bool is_plain = cell.chip && m3.IsSimpleMatchable(cell.chip) && !cell.blocker && !cell.cover;
      if (!is_plain && player.recorder.TryApplyBooster(Configs::ID("@m3/boosters/hammer"), cell.pos, M3Pos::None))
        break;
    }
  }
  EXPECT_TRUE(m3.is_win || is_stuck) << "it is never won" << m3.ToString();
}

TEST(MixedLevels, CanBeWonAndReplayAlike) {
  const auto number = [](const char* name, int otherwise) {
    const char* const given = std::getenv(name);
    return given ? std::atoi(given) : otherwise;
  };
  const int first = number("FIRST_LEVEL", 1), last = first + number("MIXED_LEVELS", 20) - 1;
  PackedLevels packed;
  LevelMixer mixer(packed);
  for (int seed = first; seed <= last; ++seed) {
    const M3ConfLevel level = mixer.Make(std::uint32_t(seed));
    SCOPED_TRACE("level " + std::to_string(seed) + ": " + level.comment);
    const auto m3 = packed.NewBoard(level, seed), again = packed.NewBoard(level, seed);
    HintPlayer player(*m3, HintPlayer::Style::BestHint);
    PlayPatiently(player);
    M3Replay replay(*again, player.recorder.GetReplayInfo());
    while (replay.Tick()) {
    }
    EXPECT_EQ(replay.GetError(), "");
    EXPECT_EQ(again->crc(), m3->crc());
  }
}

}  // namespace
}  // namespace game
