// Cats walk a belt towards its end and spend a charge for every step and every hit on what is in their way.
#include <algorithm>

#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/board/blackboard.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"

namespace game {
namespace {

const M3Belt* BeltAt(const M3Sim& m3, M3Pos pos) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  return cell ? cell->belt : nullptr;
}
M3Pos FindNextPos(const M3Sim& m3, M3Pos pos) {
  const M3Belt* belt = BeltAt(m3, pos);
  return belt ? belt->next_pos : M3Pos::None;
}
M3Pos FindPrevPos(M3Sim& m3, M3Pos pos) {
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (it.item->belt && it.item->belt->next_pos == pos) return it.item->pos;
  return M3Pos::None;
}
// LongestWay is the most steps that a way may have: more of them lead round a closed belt.
std::size_t LongestWay(const M3Sim& m3) {
  return m3.field->all_cells().size();
}

// CostOf counts the charges that a cat needs for a chip on its way, with all that the chip holds.
std::int32_t CostOf(const M3Chip* chip, bool& is_end) {
  std::int32_t cost = 0;
  for (; chip && !is_end; chip = chip->child) {
    const bool is_being_hit = chip->damage_sequence_ticks > 0 && chip->life > 1;
    cost += std::max(1, is_being_hit ? chip->life - 1 : chip->life);
    is_end = chip->type() == KindOf(M3Chips::cat_end);
    if (chip->conf->is_still && !is_end) ++cost;
  }
  return cost;
}

std::int32_t CountNeedCharges(const M3Sim& m3, const M3Chip& cat) {
  std::int32_t need = 0;
  M3Pos pos = cat.pos();
  bool is_end = false;
  for (std::size_t step = 0; step < LongestWay(m3) && !is_end; ++step) {
    pos = FindNextPos(m3, pos);
    if (!BeltAt(m3, pos)) break;
    const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
    need += chip ? CostOf(chip, is_end) : 1;
  }
  return need;
}
bool IsFullCat(const M3Sim& m3, M3Chip& cat) {
  return M3Specifics::cat.GetCatCharges(&cat, RECORD_FIELD) >= CountNeedCharges(m3, cat);
}

M3Chip* FindCatOnBelt(M3Sim& m3, M3Pos pos, bool can_be_full) {
  for (std::size_t step = 0; step < LongestWay(m3); ++step) {
    pos = FindPrevPos(m3, pos);
    if (!m3.field->cells.IsValid(pos)) return nullptr;
    M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
    if (chip && chip->type() == KindOf(M3Chips::cat) && (can_be_full || !IsFullCat(m3, *chip))) return chip;
  }
  return nullptr;
}

// M3CatFindFirst returns the cat that is nearest to an end of its belt.
M3Chip* Script_M3CatFindFirst(M3Sim& m3, bool can_be_full) {
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    const M3Chip* chip = it.item->chip;
    if (!chip || chip->type() != KindOf(M3Chips::cat_end)) continue;
    if (M3Chip* cat = FindCatOnBelt(m3, it.item->pos, can_be_full)) return cat;
  }
  return nullptr;
}

M3Pos Script_M3CatGetNextPos(M3Sim& m3, M3Chip& cat) {
  return FindNextPos(m3, cat.pos());
}
bool Script_M3CatIsOnCorner(M3Sim& m3, M3Pos pos) {
  const M3Pos previous = FindPrevPos(m3, pos), next = FindNextPos(m3, pos);
  return !previous.is_none() && previous.x != next.x && previous.y != next.y;
}

// Charges are added, or taken, or set; whatever isn't added calms the cat.
void Script_M3CatChangeCharge(M3Sim&, M3Chip* cat, std::uint32_t value, std::uint32_t add, std::uint32_t del) {
  const M3SpecificCat& cats = M3Specifics::cat;
  if (add != 0) return cats.AddCatCharges(cat, RECORD_FIELD, std::int32_t(add));
  const std::int32_t had = cats.GetCatCharges(cat, RECORD_FIELD);
  cats.AddCatCharges(cat, RECORD_FIELD, del != 0 ? -std::int32_t(del) : std::int32_t(value) - had);
  cats.CatActivate(cat, RECORD_FIELD, false);
}
bool Script_M3CatIsActive(M3Chip* cat) {
  return M3Specifics::cat.IsActiveCat(cat, RECORD_FIELD);
}
std::int32_t Script_M3CatGetAmountCharges(M3Chip* cat) {
  return M3Specifics::cat.GetCatCharges(cat, RECORD_FIELD);
}
void Script_M3CatUseCharge(M3Sim&, M3Chip* cat) {
  M3Specifics::cat.CatActivate(cat, RECORD_FIELD, true);
}

std::string TriggerTowards(M3Pos from, M3Pos to, const char* move) {
  const char* way = from.x != to.x ? "side_" : to.y < from.y ? "up_" : to.y > from.y ? "down_" : nullptr;
  return way ? std::string(way) + move : "";
}
std::string Script_M3UICatGetMoveTrigger(M3Pos cat_pos, M3Pos next_pos) {
  return TriggerTowards(cat_pos, next_pos, "jump");
}
std::string Script_M3UICatGetDamageBlockTrigger(M3Pos cat_pos, M3Pos next_pos) {
  return TriggerTowards(cat_pos, next_pos, "kick");
}

Wait<> Script_M3CatWaitIgnoreLockInput(M3Sim& m3) {
  const M3Blackboard* blackboard = FindBlackboard(m3);
  while (!blackboard || !blackboard->cat_ignore_block_input) co_await NextTick{};
}

}  // namespace

const NativeList& CatNatives() {
  static const NativeList natives{
      Fn("M3CatFindFirst", Script_M3CatFindFirst, {"m3", "can_be_full"}),
      Fn("M3CatGetNextPos", Script_M3CatGetNextPos, {"m3", "cat"}),
      Fn("M3CatIsOnCorner", Script_M3CatIsOnCorner, {"m3", "pos"}),
      Fn("M3CatChangeCharge", Script_M3CatChangeCharge, {"m3", "cat", "value", "add", "del"}, 0, 0, 0),
      Fn("M3CatIsActive", Script_M3CatIsActive, {"cat"}),
      Fn("M3CatGetAmountCharges", Script_M3CatGetAmountCharges, {"cat"}),
      Fn("M3CatUseCharge", Script_M3CatUseCharge, {"m3", "cat"}),
      Fn("M3UICatGetMoveTrigger", Script_M3UICatGetMoveTrigger, {"cat_pos", "next_pos"}),
      Fn("M3UICatGetDamageBlockTrigger", Script_M3UICatGetDamageBlockTrigger, {"cat_pos", "next_pos"}),
      Fn("M3CatWaitIgnoreLockInput", Script_M3CatWaitIgnoreLockInput, {"m3"}),
  };
  return natives;
}

}  // namespace game
