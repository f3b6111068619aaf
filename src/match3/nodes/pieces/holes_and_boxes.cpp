// Mice that move from hole to hole, rings in boxes, and cookies in jars.
#include <algorithm>
#include <set>

#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/board/blackboard.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/spawner.h"
#include "match3/sim/specifics/specifics.h"

namespace game {
namespace {

M3Chip* Script_M3MouseHoleGetMouse(M3Chip& mouse_hole) {
  return mouse_hole.child;
}

// Nobody could catch a mouse in another zone.
bool IsFreeHole(const M3Sim& m3, M3Pos pos, M3Pos from) {
  const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
  return chip && m3.IsInActiveZone(pos) && !chip->is_going_to_die() && chip->type() == KindOf(M3Chips::mouse_hole) &&
         !m3.field->IsLockedWayForMovementOfChips(pos, from) && !chip->child;
}

// Asked in random order: every refusal costs a draw.
M3Chip* Script_M3MouseHoleFindNewHoleForMouse(M3Sim& m3, M3Chip& mouse_hole) {
  const M3Pos from = mouse_hole.pos();
  std::vector<M3Pos> candidates{from.to_left(), from.to_right(), from.to_above(), from.to_below()};
  while (!candidates.empty()) {
    const auto drawn = candidates.begin() + static_cast<std::ptrdiff_t>(m3.rand->DrawIndex(candidates.size()));
    if (IsFreeHole(m3, *drawn, from)) return M3Extensions::TryGetChip(m3.field->cells, *drawn);
    candidates.erase(drawn);
  }
  return nullptr;
}

void Script_M3MouseHoleStartMoveMouse(M3Sim&, M3Chip* mouse, M3Chip& old_hole, M3Chip& new_hole) {
  if (old_hole.child == mouse) {
    old_hole.is_child_spawned = false;
    old_hole.child = nullptr;
  }
  if (mouse) mouse->teleport_sequence_ticks = 2;
  if (!new_hole.child) new_hole.child = mouse;
}
Wait<> Script_M3MouseHoleMoveMouse(M3Chip* mouse) {
  while (mouse && mouse->teleport_sequence_ticks > 0 && --mouse->teleport_sequence_ticks > 0) co_await NextTick{};
}
bool Script_M3MouseInMotion(M3Sim&, M3Chip& mouse) {
  return mouse.teleport_sequence_ticks > 0;
}
void Script_M3MouseHoleRemoveMouse(M3Sim& m3, M3Chip& mouse_hole, M3Chip& mouse) {
  mouse.set_pos(mouse_hole.pos());
  mouse_hole.child = nullptr;
  m3.field->chips.push_back(&mouse);
}

bool Script_M3BoxWithRingHasRing(M3Chip* m3_chip) {
  return M3Specifics::ring.HasRing(m3_chip);
}

// GetAmountRingsInSpawners gives the rings that the field's generators may bring, below 0 without a limit. The limit is
// the spawner's, which many cells may share.
std::int32_t GetAmountRingsInSpawners(M3Sim& m3, const M3Field& field) {
  std::int32_t rings = 0;
  std::set<const M3Spawner*> counted;
  for (const M3Cell& cell : field.all_cells()) {
    const M3Spawner* spawner = cell.spawner ? m3.spawner->FindSpawner(cell.spawner->id) : nullptr;
    if (!spawner || !counted.insert(spawner).second) continue;
    const std::int32_t more = spawner->GetMaxToSpawnChips(KindOf(M3Chips::ring));
    if (more < 0) return more;
    rings += more;
  }
  return rings;
}

// CountRingsToHide gives as many as the level says, or else as its goal still lacks once the generators have brought
// theirs. Those of a generator may go to another zone, or be used up by the fields before.
std::int32_t CountRingsToHide(M3Sim& m3, M3Field& field, std::int32_t zone, std::int32_t amount, std::int32_t rings) {
  if (amount != 0) return amount;
  const M3Goals::Goal* goal = field.FindGoals(zone).Find(M3GoalType::REMOVE, KindOf(M3Chips::ring));
  const std::int32_t need = std::max((goal ? goal->required_num : 0) - rings, 0);
  const bool shares_generators = (zone >= 0 && field.zones.size() > 1) || &field != m3.fields.front().get();
  return shares_generators ? need : need - std::max(GetAmountRingsInSpawners(m3, field), 0);
}

std::vector<M3Chip*> Script_M3BoxWithRingSetRandomRing(M3Sim& m3) {
  const M3Blackboard& blackboard = GetBlackboard(m3);
  std::vector<M3Chip*> filled;
  for (std::int32_t index = 0; index < std::int32_t(m3.fields.size()); ++index) {
    M3Field& field = *m3.fields[std::size_t(index)];
    for (auto zone = std::int32_t(field.zones.size()) - 1; zone >= -1; --zone) {
      if (!blackboard.CanSetRandomRingInBox(index, zone)) continue;
      std::int32_t rings = 0;
      M3ChipList boxes = M3Specifics::ring.GetBoxesWithRings(field, zone, rings);
      std::int32_t left = CountRingsToHide(m3, field, zone, blackboard.GetAmountRandomRingInBox(index, zone), rings);
      for (; left > 0 && !boxes.empty(); --left) {
        const auto box = boxes.begin() + static_cast<std::ptrdiff_t>(m3.rand->DrawIndex(boxes.size()));
        M3Specifics::ring.AddRingInBox(*box, index);
        filled.push_back(*box);
        boxes.erase(box);
      }
    }
  }
  return filled;
}

bool Script_M3IsCookiesJar(std::uint32_t chip_id) {
  return M3Specifics::IsCookiesJar(chip_id);
}
std::vector<M3Chip*> Script_M3CookiesJarsGetAll(M3Sim& m3, std::uint32_t type) {
  std::vector<M3Chip*> jars;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    M3Chip* chip = it.item->chip;
    if (chip && chip->is_alive() && chip->type() == type && std::find(jars.begin(), jars.end(), chip) == jars.end())
      jars.push_back(chip);
  }
  return jars;
}
std::int32_t Script_M3CookiesJarGetCookieAmount(M3Sim&, M3Chip* chip) {
  return M3Specifics::cookies.GetCookieAmount(chip, RECORD_FIELD);
}
void Script_M3CookiesJarRemoveCookie(M3Chip* chip) {
  const M3SpecificCookies& cookies = M3Specifics::cookies;
  cookies.SetCookieAmount(chip, cookies.GetCookieAmount(chip, RECORD_FIELD) - 1, RECORD_FIELD);
}
std::int32_t Script_M3CookiesJarGetStateCookieAmount(std::int32_t life) {
  return M3SpecificCookies::GetCookieAmountByState(life);
}
void Script_M3CookiesJarsMarkAsDamaged(M3Chip* chip, bool value) {
  M3Specifics::cookies.CookiesJarsMarkAsDamaged(chip, value, RECORD_FIELD);
}
bool Script_M3CookiesJarsIsMarkDamaged(M3Chip* chip) {
  return M3Specifics::cookies.CookiesJarsIsMarkDamaged(chip, RECORD_FIELD);
}

}  // namespace

const NativeList& HoleAndBoxNatives() {
  static const NativeList natives{
      Fn("M3MouseHoleGetMouse", Script_M3MouseHoleGetMouse, {"mouse_hole"}),
      Fn("M3MouseHoleFindNewHoleForMouse", Script_M3MouseHoleFindNewHoleForMouse, {"m3", "mouse_hole"}),
      Fn("M3MouseHoleStartMoveMouse", Script_M3MouseHoleStartMoveMouse, {"m3", "mouse", "old_hole", "new_hole"}),
      Fn("M3MouseHoleMoveMouse", Script_M3MouseHoleMoveMouse, {"mouse"}),
      Fn("M3MouseHoleRemoveMouse", Script_M3MouseHoleRemoveMouse, {"m3", "mouse_hole", "mouse"}),
      Fn("M3MouseInMotion", Script_M3MouseInMotion, {"m3", "mouse"}),
      Fn("M3BoxWithRingHasRing", Script_M3BoxWithRingHasRing, {"m3_chip"}),
      Fn("M3BoxWithRingSetRandomRing", Script_M3BoxWithRingSetRandomRing, {"m3"}),
      Fn("M3IsCookiesJar", Script_M3IsCookiesJar, {"chip_id"}),
      Fn("M3CookiesJarsMarkAsDamaged", Script_M3CookiesJarsMarkAsDamaged, {"chip", "value"}),
      Fn("M3CookiesJarsIsMarkDamaged", Script_M3CookiesJarsIsMarkDamaged, {"chip"}),
      Fn("M3CookiesJarGetStateCookieAmount", Script_M3CookiesJarGetStateCookieAmount, {"life"}),
      Fn("M3CookiesJarsGetAll", Script_M3CookiesJarsGetAll, {"m3", "type"}),
      Fn("M3CookiesJarRemoveCookie", Script_M3CookiesJarRemoveCookie, {"chip"}),
      Fn("M3CookiesJarGetCookieAmount", Script_M3CookiesJarGetCookieAmount, {"m3", "chip"}),
  };
  return natives;
}

}  // namespace game
