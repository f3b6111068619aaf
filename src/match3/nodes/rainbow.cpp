/*
 * Carries out the steps of a rainbow's action for scripts: find the rainbow, choose the colours,
 * select the matching chips in mixed order, then damage or replace them one by one. The steps
 * share the is_activated flag on the chips: selection sets it, damage clears it, and replacement
 * hands it to the new chip. Random choices draw from the simulation's generator, so a draw added
 * or removed here shifts the later ones.
 */
#include "match3/nodes/board_natives.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

bool IsRainbow(const M3Chip* chip, M3Chips kind) {
  return chip && chip->type() == KindOf(kind);
}
bool IsRainbow(const M3Chip* chip) {
  return IsRainbow(chip, M3Chips::rainbow) || IsRainbow(chip, M3Chips::super_rainbow);
}

// A chip inside of others counts with its colour.
std::uint32_t GetType(const M3Chip* chip) {
  while (chip->child) chip = chip->child;
  return chip->match_type();
}

// Adds one colour at most, and none when no regular chip is found, so callers can end up with
// fewer colours than they wanted.
void AddRandomColour(M3Sim& m3, std::vector<std::uint32_t>& colours) {
  M3Pos pos;
  if (!M3Extensions::FindRandomRegularChipPos(m3, *m3.rand, colours, pos)) return;
  if (const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos)) colours.push_back(GetType(chip));
}

// Every chip leaves its place: one random cycle.
void Mix(M3IRandom& rand, std::vector<M3Chip*>& chips) {
  // The partner comes from the i - 1 places below, not from the place itself; that is what makes
  // one cycle. With three chips, place 2 swaps with 0 or 1, then place 1 with 0, which gives two
  // possible orders, both without a chip in its old place.
  for (std::size_t i = chips.size(); i > 1; --i) {
    std::swap(chips[i - 1], chips[rand.DrawIndex(i - 1)]);
  }
}

// The first chip wins when both are rainbows; null means that neither is.
M3Chip* Script_M3RainbowFindByAct(M3Sim&, M3Action act) {
  if (IsRainbow(act.chip)) return act.chip;
  return IsRainbow(act.chip2) ? act.chip2 : nullptr;
}

// The colour it was swapped with, else one by chance; a super rainbow takes a second one.
std::vector<std::uint32_t> Script_M3RainbowGetChipTypeByAction(M3Sim& m3, M3Action act) {
  std::vector<std::uint32_t> colours;
  if (act.type == M3ActionType::SWAP_BOMB2REG || act.type == M3ActionType::SWAP_REG2BOMB) {
    if (act.chip2) colours.push_back(GetType(act.chip2));
  } else {
    AddRandomColour(m3, colours);
  }
  // Comes after the first colour, so the search is given a list that already holds it. Two super
  // rainbows still add just one colour; the result has zero to two entries.
  if (IsRainbow(act.chip, M3Chips::super_rainbow) || IsRainbow(act.chip2, M3Chips::super_rainbow))
    AddRandomColour(m3, colours);
  return colours;
}

std::vector<M3Chip*> Script_M3RainbowSelectChips(M3Sim& m3, std::vector<std::uint32_t> types) {
  std::vector<M3Chip*> selected;
  for (std::uint32_t type : types) {
    std::vector<M3Chip*> chips;
    for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
      M3Chip* chip = it.item->chip;
      if (!chip || !M3Matcher::Matches(*chip, type, false, it.item->pos) || it.item->IsLocked()) continue;
      chip->is_activated = true;
      chips.push_back(chip);
    }
    // Mixed per type and then appended, so the chips of the first type all come before those of
    // the second.
    Mix(*m3.rand, chips);
    selected.insert(selected.end(), chips.begin(), chips.end());
  }
  return selected;
}

bool Script_M3RainbowCanActivateChip(M3Sim& m3, M3Pos pos, M3DamageType damage_type) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  return cell && !cell->cover && m3.IsSimpleMatchable(cell->chip) && m3.CanDamageChip(cell->chip, damage_type);
}

void Script_M3RainbowDamageChip(M3Sim& m3, M3Chip& chip, M3Pos pos, M3Pos source_pos, M3DamageType damage_type) {
  // Cleared before the cover is tried, so the flag is down even when the cover takes the hit and
  // the chip gets none. The cover is hit with BOMB_DIRECT; damage_type applies to the chip alone.
  chip.is_activated = false;
  if (m3.DamageAtCover(pos, M3DamageType::BOMB_DIRECT)) return;
  const M3Sim::TrackerScope tracking(m3, m3.CheckBombDamageTrackerAtMat(source_pos, false));
  m3.DamageChip(&chip, pos, damage_type, pos, KindOf(M3Chips::rainbow));
}

M3Chip* Script_M3RainbowReplaceChip(M3Sim& m3, M3Chip& chip, std::uint32_t type1, std::uint32_t type2) {
  // A type2 of 0 means there is no second type, and nothing is drawn. Otherwise 49 or less gives
  // type1, and 50 or more gives type2.
  const std::uint32_t type = type2 != 0 && m3.rand->GetRandomRange(0, 100) > 49 ? type2 : type1;
  const M3Cell* cell = M3Extensions::FindCell(*m3.field, &chip);  // a falling chip is ahead of its position
  if (type == 0 || !cell) return &chip;
  // The flag is down during the replacement and goes up again if that is refused. Callers must go
  // on with the returned chip, which may be the old or the new one.
  chip.is_activated = false;
  M3Chip* made = m3.assets->NewChip(type, 1);
  if (!m3.ReplaceAt(cell->pos, made)) {
    chip.is_activated = true;
    return &chip;
  }
  made->is_activated = true;
  made->spawn_sequence_ticks = 0;
  return made;
}

void Script_M3ActivateChip(M3Chip& chip) {
  chip.is_activated = true;
  chip.spawn_sequence_ticks = 0;
}

void Script_M3RainbowChangeDamageTick(M3Sim& m3, M3Chip* chip, std::int32_t param) {
  if (!chip) return;
  // Zero selects the fixed duration. Other values scale the unit, so a param of 3 lasts three
  // times as long as 1.
  const FInt duration = param != 0 ? FInt::FromParts(0, 120) * param : FInt::FromParts(0, 50);
  chip->damage_sequence_ticks = m3.Ticks(duration);
}

// Counts the cells that the zone's iterator yields, with or without a chip, so it can exceed the
// number of chips.
std::uint32_t Script_M3ComboRainbowCountTargets(M3Sim& m3) {
  std::uint32_t count = 0;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) ++count;
  return count;
}

}  // namespace

const NativeList& RainbowNatives() {
  static const NativeList natives{
      Fn("M3ComboRainbowCountTargets", Script_M3ComboRainbowCountTargets, {"m3"}),
      Fn("M3RainbowGetChipTypeByAction", Script_M3RainbowGetChipTypeByAction, {"m3", "act"}),
      Fn("M3RainbowSelectChips", Script_M3RainbowSelectChips, {"m3", "types"}),
      Fn("M3RainbowCanActivateChip", Script_M3RainbowCanActivateChip, {"m3", "pos", "damage_type"}),
      Fn("M3RainbowDamageChip", Script_M3RainbowDamageChip, {"m3", "chip", "pos", "source_pos", "damage_type"}),
      Fn("M3RainbowReplaceChip", Script_M3RainbowReplaceChip, {"m3", "chip", "type1", "type2"}),
      Fn("M3ActivateChip", Script_M3ActivateChip, {"chip"}),
      Fn("M3RainbowChangeDamageTick", Script_M3RainbowChangeDamageTick, {"m3", "chip", "param"}),
      Fn("M3RainbowFindByAct", Script_M3RainbowFindByAct, {"m3", "act"}),
  };
  return natives;
}

}  // namespace game
