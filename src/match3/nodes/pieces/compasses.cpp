// Compasses, which are hit from where they point to, and music boxes, which open and close.
#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"

namespace game {
namespace {

enum Side { ABOVE = 1, RIGHT = 2, BELOW = 3, LEFT = 4 };

std::vector<M3Chip*> Script_M3CompassesGetAll(M3Sim& m3) {
  std::vector<M3Chip*> compasses;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    M3Chip* chip = it.item->chip;
    if (!chip || !chip->is_alive()) continue;
    if (M3Specifics::IsCompass(chip->type()))
      compasses.push_back(chip);
    else if (chip->child && M3Specifics::IsCompass(chip->child->type()))
      compasses.push_back(chip->child);
  }
  return compasses;
}

void Script_M3ChangeCompasses(M3Sim& m3) {
  for (M3Chip* compass : Script_M3CompassesGetAll(m3))
    if (compass->is_alive()) M3Specifics::compass.ChangeDir(compass);
}

std::int32_t Script_M3CompassGetDir(M3Sim&, M3Chip* chip) {
  return M3Specifics::compass.GetDir(chip, RECORD_FIELD);
}

// A compass with two lives points both ways. Everything but a bomb must be in line with a compass to damage it.
bool Script_M3CompassCanDamageFrom(M3Sim&, M3Chip& chip, M3Pos pos, M3DamageType type) {
  const M3Pos way = chip.pos() - pos;
  const bool is_bomb = type == M3DamageType::BOMB_DIRECT;
  const bool in_row = way.y == 0 || is_bomb, in_column = way.x == 0 || is_bomb;
  const std::int32_t dir = M3Specifics::compass.GetDir(&chip, RECORD_FIELD);
  if (chip.life == 2) return dir == RIGHT || dir == LEFT ? in_row && way.x != 0 : in_column && way.y != 0;
  switch (dir) {
    case ABOVE: return in_column && way.y > 0;
    case RIGHT: return in_row && way.x < 0;
    case BELOW: return in_column && way.y < 0;
    case LEFT: return in_row && way.x > 0;
    default: return false;
  }
}

// The arrow that points to the hit goes, and the other one stays.
void Script_M3CompassRemoveArrow(M3Chip& chip, M3Pos pos) {
  const M3Pos way = chip.pos() - pos;
  const std::int32_t dir = M3Specifics::compass.GetDir(&chip, RECORD_FIELD);
  const bool lies = dir == RIGHT || dir == LEFT;
  M3Specifics::compass.SetDir(&chip, lies ? (way.x == 1 ? RIGHT : LEFT) : (way.y == 1 ? BELOW : ABOVE), RECORD_FIELD);
}

void Script_M3ChangeMusicBoxes(M3Sim& m3) {
  M3ChipList boxes;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (M3Chip* chip = it.item->chip;
        !it.item->IsLocked() && chip && chip->is_alive() && chip->type() == KindOf(M3Chips::music_box))
      boxes.push_back(chip);
  for (M3Chip* box : boxes) {
    const std::int32_t max_life = box->conf->max_life;
    if (box->life == 1)
      box->SetLife(max_life);
    else if (box->life == max_life)
      box->SetLife(1);
  }
}

}  // namespace

const NativeList& CompassNatives() {
  static const NativeList natives{
      Fn("M3ChangeMusicBoxes", Script_M3ChangeMusicBoxes, {"m3"}),
      Fn("M3CompassCanDamageFrom", Script_M3CompassCanDamageFrom, {"m3", "chip", "pos", "type"}),
      Fn("M3ChangeCompasses", Script_M3ChangeCompasses, {"m3"}),
      Fn("M3CompassRemoveArrow", Script_M3CompassRemoveArrow, {"chip", "pos"}),
      Fn("M3CompassesGetAll", Script_M3CompassesGetAll, {"m3"}),
      Fn("M3CompassGetDir", Script_M3CompassGetDir, {"m3", "chip"}),
  };
  return natives;
}

}  // namespace game
