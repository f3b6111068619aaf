// Goals that ask for all there is of something: what the pieces on the board hold says how much.
#include <algorithm>

#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"

namespace game {
namespace {

// Fields with all their zones, from the last one down, and then as a whole (-1).
template <class Step>
void ForEachZone(M3Sim& m3, Step step) {
  for (auto& field : m3.fields)
    for (auto zone = std::int32_t(field->zones.size()) - 1; zone >= -1; --zone) step(*field, zone);
}

// GetPieces lists a piece that covers several cells once, in the cell where it stands.
template <class Test>
M3ChipList GetPieces(const M3Field& field, std::int32_t zone, Test is_wanted) {
  M3ChipList pieces;
  for (auto it = M3Extensions::GetAllChips(field, zone); it.Next();) {
    M3Chip* chip = it.item->chip;
    if (chip && is_wanted(*chip) && (!chip->is_multi_cell() || chip->pos() == it.item->pos)) pieces.push_back(chip);
  }
  return pieces;
}

// CountTotal leaves out what lies in zones that are done: nobody comes back there.
template <class Test, class Amount>
std::int32_t CountTotal(M3Sim& m3, M3GoalTags tag, Test is_wanted, Amount amount) {
  std::int32_t total = 0;
  ForEachZone(m3, [&](M3Field& field, std::int32_t zone) {
    M3Goals::Goal* goal = field.FindGoals(zone).Find(M3GoalType::REMOVE_ALL, KindOf(tag));
    if (!goal) return;
    const auto count = [&](std::int32_t in) {
      std::int32_t held = 0;
      for (M3Chip* piece : GetPieces(field, in, is_wanted)) held += amount(*piece);
      return held;
    };
    const std::int32_t zones_done = field.curr_zone_idx, known = goal->required_num;
    if (zone < 0 || zone >= zones_done) goal->required_num = goal->collected_num + count(zone);
    for (std::int32_t done = 0; zone < 0 && done < zones_done; ++done) goal->required_num -= count(done);
    if (goal->required_num != known && field.FindGoals(zone).IsTracking()) {
      m3.goals.Update();
      m3.OnChangeGoal(goal, field.zone->rect.top_left, M3GoalAnimType::QUIET, nullptr, nullptr);
    }
    total += goal->required_num;
  });
  return total;
}

std::int32_t CountPaints(const M3Chip& tray) {
  const M3ConfLevelSpecifics* record = tray.FindSpecifics(M3Specifics::paint_tray.specifics_type());
  std::int32_t paints = 0;
  for (std::size_t i = 3; record && i < record->sparams.size(); ++i)
    if (record->sparams[i] != 0 && TableOf(M3ChipsPaint::clear).find(record->sparams[i])) ++paints;
  return paints;
}

// What comes out of a piece costs it lives, so that some of what a level has put in may never come out.
std::int32_t Script_M3CountTotalPaintInTrays(M3Sim& m3) {
  return CountTotal(
      m3, M3GoalTags::paint, [](const M3Chip& chip) { return M3Specifics::IsPaintTray(chip.type()); },
      [](const M3Chip& tray) { return std::min(CountPaints(tray), tray.life); });
}
std::int32_t Script_M3CountTotalCoilInTrays(M3Sim& m3) {
  return CountTotal(
      m3, M3GoalTags::coil, [](const M3Chip& chip) { return chip.type() == KindOf(M3Chips::tray); },
      [](const M3Chip& tray) { return tray.life; });
}
std::int32_t Script_M3CountTotalCookieInCookiesJars(M3Sim& m3) {
  return CountTotal(
      m3, M3GoalTags::cookie, [](const M3Chip& chip) { return M3Specifics::IsCookiesJar(chip.type()); },
      [](M3Chip& jar) {
        return std::min(M3Specifics::cookies.GetCookieAmount(&jar, RECORD_FIELD), (jar.life + 1) / 2);
      });
}

// A bookcase gives books at some of its lives; the zones' are met once more in their field.
std::int32_t Script_M3CountTotalBookInBookcase(M3Sim& m3, std::vector<std::uint32_t> lifes_to_generate,
                                               std::int32_t generate_count) {
  std::int32_t count = 0;
  ForEachZone(m3, [&](M3Field& field, std::int32_t zone) {
    const auto is_bookcase = [](const M3Chip& chip) { return chip.type() == KindOf(M3Chips::bookcase); };
    for (const M3Chip* bookcase : GetPieces(field, zone, is_bookcase))
      for (std::uint32_t life : lifes_to_generate)
        if (std::int64_t(life) < bookcase->life) count += generate_count;
  });
  return count;
}

void Script_M3UpdateRequiredGoals(M3Sim& m3, M3GoalType goal_type, std::uint32_t goal_id, std::int32_t count) {
  if (M3Goals::Goal* goal = m3.goals.Find(goal_type, goal_id)) goal->required_num = count;
}
// Blocks add up.
void Script_M3SetBlockForGoal(M3Sim& m3, M3GoalType goal_type, std::uint32_t goal_id, bool enable) {
  if (M3Goals::Goal* goal = m3.field->FindGoal(goal_type, goal_id)) goal->set_block_flag(enable);
}

// New ones wait for the next turn.
std::vector<M3Chip*> Script_M3IcebombsGetAll(M3Sim& m3) {
  M3ChipList bombs;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    M3Chip* chip = it.item->chip;
    if (!chip || !chip->is_alive() || !M3Specifics::IsIcebomb(chip->type()) || it.item->IsLocked()) continue;
    if (!bombs.Contains(chip) && (chip->spawn_at_turn == 0 || m3.turns_num() > chip->spawn_at_turn))
      bombs.push_back(chip);
  }
  return {bombs.begin(), bombs.end()};
}

}  // namespace

const NativeList& GoalTotalNatives() {
  static const NativeList natives{
      Fn("M3IcebombsGetAll", Script_M3IcebombsGetAll, {"m3"}),
      Fn("M3CountTotalPaintInTrays", Script_M3CountTotalPaintInTrays, {"m3"}),
      Fn("M3CountTotalCoilInTrays", Script_M3CountTotalCoilInTrays, {"m3"}),
      Fn("M3CountTotalBookInBookcase", Script_M3CountTotalBookInBookcase,
         {"m3", "lifes_to_generate", "generate_count"}),
      Fn("M3CountTotalCookieInCookiesJars", Script_M3CountTotalCookieInCookiesJars, {"m3"}),
      Fn("M3UpdateRequiredGoals", Script_M3UpdateRequiredGoals, {"m3", "goal_type", "goal_id", "count"}),
      Fn("M3SetBlockForGoal", Script_M3SetBlockForGoal, {"m3", "goal_type", "goal_id", "enable"}),
  };
  return natives;
}

}  // namespace game
