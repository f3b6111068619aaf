/*
 * Lets scripts ask about the fields of a level and their zones, follow the switch from one field
 * to the next, and clear leftover blocks. Questions about a given field go through FieldAt, which
 * throws for a number that the level does not have. The two waits watch the same flag,
 * wait_field_switch, from opposite sides, so a script that follows a whole switch awaits the start
 * first and the finish second.
 */
#include "match3/nodes/board_natives.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

M3Field& FieldAt(M3Sim& m3, std::uint32_t field) {
  if (field >= m3.fields.size()) throw Error("The level has no field " + std::to_string(field));
  return *m3.fields[field];
}

M3Rect Script_M3FieldZoneGetRect(M3Sim& m3, std::uint32_t field, std::uint32_t zone) {
  const auto& zones = FieldAt(m3, field).zones;
  if (zone >= zones.size()) throw Error("Field " + std::to_string(field) + " has no zone " + std::to_string(zone));
  return zones[zone]->rect;
}
M3Rect Script_M3GetActiveZoneRect(M3Sim& m3) {
  return m3.GetActiveZoneRect();
}
bool Script_M3FieldZoneHas(M3Sim& m3, std::uint32_t field, M3Pos pos) {
  for (const auto& zone : FieldAt(m3, field).zones)
    if (zone->rect.Contains(pos)) return true;
  return false;
}

// M3GetCountZones counts the zones of all fields together when there is no field of that number.
std::int32_t Script_M3GetCountZones(M3Sim& m3, std::int32_t field_idx) {
  // The default of -1 becomes the largest unsigned number, fails the test below and so leads to
  // the sum over all fields.
  const auto index = std::uint32_t(field_idx);
  if (index < m3.fields.size()) return std::int32_t(m3.fields[index]->zones.size());
  std::size_t count = 0;
  for (const auto& field : m3.fields) count += field->zones.size();
  return std::int32_t(count);
}
std::int32_t Script_M3GetCountFields(M3Sim& m3) {
  return std::int32_t(m3.fields.size());
}

void Script_M3FinishSwitchToNextZoneOrField(M3Sim& m3) {
  m3.TryFinishSwitchToNextZoneOrField();
}
Wait<> Script_M3WaitStartSwitchField(M3Sim& m3) {
  while (!m3.wait_field_switch) co_await NextTick{};
}
// Returns at once when no switch is under way, also when one has yet to begin.
Wait<> Script_M3WaitFinishSwitchField(M3Sim& m3) {
  while (m3.wait_field_switch) co_await NextTick{};
}

// M3CanShowAllFieldOnStartLevel is false for the one tutorial that begins with a closer look.
bool Script_M3CanShowAllFieldOnStartLevel(M3Sim& m3) {
  constexpr std::uint32_t CLOSE_LOOK_TUTORIAL = 62792692;
  const M3ConfTutorialPreset* tutorial = M3Extensions::GetTutorial(m3.conf_level);
  return !tutorial || tutorial->proto_id != CLOSE_LOOK_TUTORIAL;
}

void RemoveBlocks(M3Sim& m3, M3Cell& cell) {
  // A barrier stays only if it has a goal and that goal is complete; one without a goal is
  // destroyed.
  if (M3Barrier* barrier = cell.barrier; barrier && !(barrier->goal && barrier->goal->is_complete()))
    m3.ForceDestroyBarrier(barrier);
  if (cell.curtain && cell.curtain->is_alive()) m3.DamageAt(cell.pos, M3DamageType::SYSTEM);
  // Read after the barrier and the curtain have been dealt with, so the chip and the lock are
  // judged as those steps left them.
  M3Chip* chip = cell.chip;
  if (!chip || chip->type() != KindOf(M3Chips::jelly) || cell.IsLocked()) return;
  chip->damage_cooldown_sequence_ticks = 0;
  // Cut down first, so that the single hit below has no more than one life to take.
  if (chip->life > 1) chip->SetLife(1);
  m3.DamageChip(chip, cell.pos, M3DamageType::SYSTEM);
}
void Script_M3AutoRemoveBlocks(M3Sim& m3) {
  for (M3Cell& cell : m3.field->all_cells())
    if (m3.IsInActiveZone(cell.pos)) RemoveBlocks(m3, cell);
}

}  // namespace

const NativeList& FieldNatives() {
  static const NativeList natives{
      Fn("M3FieldZoneGetRect", Script_M3FieldZoneGetRect, {"m3", "field", "zone"}),
      Fn("M3GetActiveZoneRect", Script_M3GetActiveZoneRect, {"m3"}),
      Fn("M3FieldZoneHas", Script_M3FieldZoneHas, {"m3", "field", "pos"}),
      Fn("M3GetCountZones", Script_M3GetCountZones, {"m3", "field_idx"}, -1),
      Fn("M3GetCountFields", Script_M3GetCountFields, {"m3"}),
      Fn("M3FinishSwitchToNextZoneOrField", Script_M3FinishSwitchToNextZoneOrField, {"m3"}),
      Fn("M3WaitStartSwitchField", Script_M3WaitStartSwitchField, {"m3"}),
      Fn("M3WaitFinishSwitchField", Script_M3WaitFinishSwitchField, {"m3"}),
      Fn("M3CanShowAllFieldOnStartLevel", Script_M3CanShowAllFieldOnStartLevel, {"m3"}),
      Fn("M3AutoRemoveBlocks", Script_M3AutoRemoveBlocks, {"m3"}),
  };
  return natives;
}

}  // namespace game
