/*
 * Derives the condition of a chip from its countdowns, flags and fall state, and describes it for
 * checksums and logs. No single state variable exists: can_be_damaged gathers the countdowns and
 * flags, is_idle adds outside control, falling and activation, and IsLeavesPos and the checksum
 * build on that. A new countdown therefore has to be entered in these conditions by hand. Curtains
 * reuse the chip's life as their length, and chip lists offer lookups over borrowed pointers.
 */
#include "match3/sim/board/chip.h"

#include <algorithm>

#include "core/coding/crc32.h"
#include "match3/sim/board/kinds.h"

namespace game {

M3Chip::M3Chip(const M3ConfChip& conf) : conf(&conf), life(std::max(conf.max_life, 1)) {}

// A chip of colour clear matches by its own id, so two clear chips of different kinds do not
// match.
std::uint32_t M3Chip::match_type() const {
  return conf->color != M3Chips::clear ? KindOf(conf->color) : conf->id;
}

bool M3Chip::can_be_damaged() const {
  // The bitwise OR is zero only when every term is zero, so one running countdown or a block is
  // enough to refuse damage. external_control is absent: a held chip can still be hit.
  const std::int32_t busy = shuffle_sequence_ticks | landing_sequence_ticks | match_sequence_ticks |
                            damage_sequence_ticks | replace_sequence_ticks | swallow_sequence_ticks |
                            damage_cooldown_sequence_ticks | spawn_sequence_ticks | move_on_belt_sequence_ticks |
                            teleport_sequence_ticks | block;
  return busy == 0 && !destroy_guard && !is_dead && !is_replaced;
}

bool M3Chip::is_pos_synced() const {
  // Falling, landing, spawning and teleporting are not consulted here, unlike in is_idle.
  const std::int32_t busy = external_control | block | shuffle_sequence_ticks | damage_sequence_ticks |
                            swallow_sequence_ticks | replace_sequence_ticks | move_on_belt_sequence_ticks;
  return busy == 0 && !is_replaced && !is_dead;
}

// Death is tested before the fall target, so a dying chip counts as leaving even the cell it was
// falling to.
bool M3Chip::IsLeavesPos(M3Pos pos) const {
  if (is_idle() || child) return false;
  if (life < 1 || is_dead) return true;
  if (fall_target != M3Pos::None && fall_target != pos) return true;
  return swallow_sequence_ticks > 0;
}

void M3Chip::SetLife(std::int32_t value) {
  life = is_immortal() ? 1 : std::min(value, conf->max_life);
}

M3ConfLevelSpecifics& M3Chip::AddSpecifics(M3ConfLevelSpecifics spec) {
  // Each entry has its own allocation, so the returned reference survives later growth of the
  // vector.
  return *specifics.emplace_back(std::make_unique<M3ConfLevelSpecifics>(std::move(spec)));
}

// With several entries of one type, the first added is returned.
M3ConfLevelSpecifics* M3Chip::FindSpecifics(M3LevelSpecificsType type) const {
  for (const auto& spec : specifics)
    if (spec->type == type) return spec.get();
  return nullptr;
}

std::uint32_t M3Chip::hash_sum() const {
  std::uint32_t crc = Crc32::AddHash(0, _pos.ToUInt32());
  // The list needs a single element type, hence the casts. The countdowns enter the checksum only
  // through is_idle below, and a child does not enter it at all.
  for (std::uint32_t word : {conf->id, std::uint32_t(life), std::uint32_t(block), mark})
    crc = Crc32::AddHash(crc, word);
  crc = Crc32::AddHash(crc, std::uint8_t{is_dead});
  crc = Crc32::AddHash(crc, std::uint8_t{is_idle()});
  return rider ? Crc32::AddHash(crc, rider->hash_sum()) : crc;
}

// Several state tags may follow one another: a chip that is both falling and being matched shows
// "*gm".
std::string M3Chip::ToString() const {
  std::string text = KindName(type()) + " at " + _pos.ToString() + " ";
  if (!is_idle()) text += "*";
  if (external_control != 0) text += "c" + std::to_string(external_control);
  const struct {
    bool holds;
    const char* tag;
  } states[] = {
      {is_dead, "x"},
      {is_falling(), "g"},
      {spawn_sequence_ticks > 0, "s"},
      {teleport_sequence_ticks > 0, "t"},
      {replace_sequence_ticks > 0, "r"},
      {landing_sequence_ticks > 0, "l"},
      {swallow_sequence_ticks > 0, "S"},
      {shuffle_sequence_ticks > 0, "Sh"},
      {damage_sequence_ticks > 0, "d"},
      {damage_cooldown_sequence_ticks > 0, "D"},
      {match_sequence_ticks > 0, "m"},
  };
  for (const auto& state : states)
    if (state.holds) text += state.tag;
  if (fall_target != M3Pos::None) text += " ft: " + fall_target.ToString();
  if (fall_velocity != FInt()) text += " fv: " + fall_velocity.ToString();
  if (rider) text += " cr:" + std::to_string(rider->type());
  return text;
}

M3PosList M3Curtain::GetCellPosList() const {
  M3PosList list;
  // A curtain at (2,1) with life 3 gives (2,1), (2,2) and (2,3). The lower bound of 1 agrees with
  // the height in rect().
  for (std::int32_t i = 0; i < std::max(life, 1); ++i) list.push_back(_pos + M3Pos(0, i));
  return list;
}

bool M3ChipList::Contains(const M3Chip* chip) const {
  return std::find(begin(), end(), chip) != end();
}

M3PosList M3ChipList::GetPosList() const {
  M3PosList list;
  for (const M3Chip* chip : *this) list.push_back(chip->pos());
  return list;
}

std::string M3ChipList::ToString() const {
  std::string text;
  for (const M3Chip* chip : *this) {
    // Tells apart chips of the same kind in a log. The value comes from the address, so it may
    // differ between runs.
    const auto hash = std::uint32_t(std::hash<const M3Chip*>()(chip));
    text += "[" + std::to_string(chip->type()) + "," + chip->pos().ToString() + "," + std::to_string(hash) + "]";
  }
  return text;
}

}  // namespace game
