/*
 * Holds what lies in one board cell and answers questions about it. Place, operator[], Unplace and
 * Contains share one numbering of the layers, so a new layer has to be added to both switches and
 * to MAX_LAYERS. The layer pointers are plain addresses: emptying a layer drops the pointer and
 * deletes nothing. Marks and the fall countdown belong to the cell itself and, together with the
 * idle states of its objects, decide IsIdle.
 */
#include "match3/sim/board/cell.h"

#include <algorithm>

#include "core/coding/crc32.h"

namespace game {

// Keeps the address of the record, which must therefore outlive the cell. Spawner number 0 leaves
// the spawner unset.
M3Cell::M3Cell(const M3ConfLevelCell& conf) : pos(conf.pos), gravity(conf.gravity), conf(&conf) {
  if (conf.spawner != 0) spawner = M3SpawnerInstance{conf.spawner, {}};
}

M3ICellObject* M3Cell::operator[](int layer_idx) const {
  switch (layer_idx) {
    case LAYER_CHIP: return chip;
    case LAYER_BLOCKER: return blocker;
    case LAYER_BLOCKED: return blocked;
    case LAYER_MAT: return mat;
    case LAYER_COVER: return cover;
    case LAYER_CURTAIN: return curtain;
    case LAYER_BARRIER: return barrier;
  }
  return nullptr;
}

// The casts are unchecked, so the caller must pass an object of the class that belongs to the
// layer. An index outside the layers stores nothing.
void M3Cell::Place(int layer_idx, M3ICellObject* obj, bool update_pos) {
  switch (layer_idx) {
    case LAYER_CHIP: chip = static_cast<M3Chip*>(obj); break;
    case LAYER_BLOCKER: blocker = static_cast<M3Blocker*>(obj); break;
    case LAYER_BLOCKED: blocked = static_cast<M3Blocked*>(obj); break;
    case LAYER_MAT: mat = static_cast<M3Mat*>(obj); break;
    case LAYER_COVER: cover = static_cast<M3Cover*>(obj); break;
    case LAYER_CURTAIN: curtain = static_cast<M3Curtain*>(obj); break;
    case LAYER_BARRIER: barrier = static_cast<M3Barrier*>(obj); break;
  }
  if (obj && update_pos) obj->set_pos(pos);
}

void M3Cell::SetBelt(M3Belt* new_belt) {
  belt = new_belt;
  belt->pos = pos;
}

M3Cell* M3Cell::Unplace(const M3ICellObject* obj) {
  // Without this check null would equal the first empty layer, and the call would report success.
  if (!obj) return nullptr;
  for (int layer = 0; layer < MAX_LAYERS; ++layer) {
    if ((*this)[layer] != obj) continue;
    Place(layer, nullptr, false);
    return this;
  }
  return nullptr;
}

bool M3Cell::Contains(const M3ICellObject* obj) const {
  for (int layer = 0; layer < MAX_LAYERS; ++layer)
    if ((*this)[layer] == obj) return true;
  return false;
}

void M3Cell::AddMark(std::uint32_t mark) {
  if (!HasMark(mark)) marks.push_back(mark);
}

bool M3Cell::HasMark(std::uint32_t mark) const {
  return std::find(marks.begin(), marks.end(), mark) != marks.end();
}

void M3Cell::SetBlockForFall(std::int32_t ticks, bool force) {
  if (force || ticks > block_for_fall_sequence_ticks) block_for_fall_sequence_ticks = ticks;
}

bool M3Cell::IsIdle() const {
  // HasAnyMark also counts a mark on the chip, not just those of the cell.
  if (HasAnyMark() || block_for_fall_sequence_ticks > 0) return false;
  // A mat is left out because it has no idle state.
  return (!chip || chip->is_idle()) && (!cover || cover->is_idle()) && (!blocker || blocker->is_idle()) &&
         (!blocked || blocked->is_idle()) && (!barrier || barrier->is_idle()) && (!curtain || curtain->is_idle());
}

std::uint32_t M3Cell::hash_sum() const {
  std::uint32_t crc = Crc32::AddHash(0, pos.ToUInt32());
  // Generic because hash_sum is not declared in M3ICellObject. Empty layers add nothing to the
  // checksum, and the order of the calls below is part of the result.
  const auto add = [&crc](const auto* object) {
    if (object) crc = Crc32::AddHash(crc, object->hash_sum());
  };
  add(chip);
  add(cover);
  add(blocker);
  add(blocked);
  add(mat);
  add(barrier);
  add(curtain);
  return crc;
}

std::string M3Cell::ToString() const {
  std::string text;
  const auto add = [&text](const M3ICellObject* object, const char* sign) {
    if (object) text += std::to_string(object->type()) + sign;
  };
  add(mat, ".");
  add(blocked, "b");
  add(blocker, "B");
  if (belt) {
    // Indexed by the numeric value of M3Dir, so the order must follow that enum. A belt that leads
    // to its own cell is caught first, since GetDir would call it DOWN.
    constexpr const char* signs[] = {"v", "^", "<", ">"};
    text += belt->next_pos == belt->pos ? "|" : signs[int(belt->GetDir())];
  }
  add(chip, "");
  add(cover, "c");
  add(barrier, "*");
  add(curtain, "C");
  return text.empty() ? "-" : text;
}

}  // namespace game
