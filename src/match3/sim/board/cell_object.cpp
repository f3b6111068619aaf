/*
 * Implements the state rules of the objects that share a cell with chips, and the geometry of
 * belts and barriers. Life is capped by the configuration, and the present life selects the damage
 * an object accepts through HandledDamage. The checksums start with position and type in
 * BeginObject, then append whatever state the class can change.
 */
#include "match3/sim/board/cell_object.h"

#include <algorithm>
#include <cstdlib>

#include "core/coding/crc32.h"

namespace game {
namespace {

// The cast gives negative values a defined form: -1 is hashed as 4294967295.
std::uint32_t AddWord(std::uint32_t crc, std::int32_t word) {
  return Crc32::AddHash(crc, std::uint32_t(word));
}

std::uint32_t AddFlag(std::uint32_t crc, bool flag) {
  return Crc32::AddHash(crc, std::uint8_t{flag});
}

std::uint32_t BeginObject(const M3ICellObject& object) {
  return Crc32::AddHash(Crc32::AddHash(0, object.pos().ToUInt32()), object.type());
}

}  // namespace

// The entries may come in any order, as the scan keeps the highest life below the wanted one.
// Among entries of equal life the first wins.
M3DamageType HandledDamage(const std::vector<M3Damage>& handled_damage, std::int32_t life) {
  if (handled_damage.empty()) return M3DamageType::NONE;
  const M3Damage* below = nullptr;
  for (const M3Damage& entry : handled_damage) {
    if (entry.life == life) return entry.type;
    if (entry.life < life && (!below || entry.life > below->life)) below = &entry;
  }
  return below ? below->type : handled_damage.front().type;
}

void M3Cover::SetLife(std::int32_t value) {
  life = std::min(value, conf->max_life);
}

std::uint32_t M3Cover::hash_sum() const {
  return AddFlag(AddFlag(AddWord(BeginObject(*this), life), is_dead), is_idle());
}

M3Blocker::M3Blocker(const M3ConfBlocker& conf) : conf(&conf), life(std::max(conf.max_life, 1)) {}

// With a maximum of 3, a value of 5 becomes 3 and 0 stays 0, which ends is_alive. An immortal
// blocker stays at 1 whatever is passed.
void M3Blocker::SetLife(std::int32_t value) {
  life = is_immortal() ? 1 : std::min(value, conf->max_life);
}

std::uint32_t M3Blocker::hash_sum() const {
  return AddFlag(AddFlag(AddWord(BeginObject(*this), life), is_dead), is_idle());
}

std::uint32_t M3Blocked::hash_sum() const {
  return AddFlag(AddFlag(BeginObject(*this), is_dead), is_idle());
}

std::uint32_t M3Mat::hash_sum() const {
  return BeginObject(*this);
}

std::uint32_t M3Rider::hash_sum() const {
  return BeginObject(*this);
}

M3PosList M3Barrier::GetCellPosList() const {
  M3PosList list;
  for (std::int32_t x = 0; x < width; ++x)
    for (std::int32_t y = 0; y < height; ++y) list.push_back(_pos + M3Pos(x, y));
  return list;
}

// Progress of the goal is not part of the checksum.
std::uint32_t M3Barrier::hash_sum() const {
  const std::uint32_t crc = AddWord(AddWord(BeginObject(*this), width), height);
  return AddFlag(AddFlag(crc, is_dead), is_idle());
}

// Rows grow downwards, so a smaller y means UP. A horizontal difference wins over a vertical one:
// from (1,1) to (2,0) is RIGHT.
M3Dir M3Belt::GetDir() const {
  if (next_pos.x > pos.x) return M3Dir::RIGHT;
  if (next_pos.x < pos.x) return M3Dir::LEFT;
  return next_pos.y < pos.y ? M3Dir::UP : M3Dir::DOWN;
}

bool M3Belt::IsConnectedToNext() const {
  // The sum is 0 for a belt leading to itself and 2 for a diagonal neighbour, so both count as
  // unconnected.
  return std::abs(next_pos.x - pos.x) + std::abs(next_pos.y - pos.y) == 1;
}

}  // namespace game
