#include "match3/nodes/board_natives.h"
#include "match3/nodes/rocket_targeting.h"

namespace game {
namespace {

// The mark tells the rocket's script the way and keeps other rockets off.
OrFail<void> Script_M3FindAndMarkTargetRocket(M3Sim& m3, std::uint32_t mark, M3Pos from_pos, bool is_combo_with_bomb) {
  M3Cell* cell = M3RocketTargeting(m3, from_pos, is_combo_with_bomb).FindTarget();
  if (!cell) return Fail{};
  cell->AddMark(mark);
  return {};
}

}  // namespace

const NativeList& RocketNatives() {
  static const NativeList natives{
      Fn("M3FindAndMarkTargetRocket", Script_M3FindAndMarkTargetRocket,
         {"m3", "mark", "from_pos", "is_combo_with_bomb"}, false),
  };
  return natives;
}

}  // namespace game
