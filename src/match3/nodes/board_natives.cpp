/*
 * Joins the lists of the board's script functions and types into one, built at the first call and
 * returned by reference; a further list reaches callers of BoardNatives only once it is named
 * here.
 */
#include "match3/nodes/board_natives.h"

namespace game {

const NativeList& BoardNatives() {
  static const NativeList natives{
      BoardTypeNatives(), BoardEditNatives(),  DamageNatives(),    DamageWaveNatives(),  RainbowNatives(),
      RocketNatives(),    PortalGoalNatives(), TurnNatives(),      ChipNatives(),        SearchNatives(),
      BoosterNatives(),   FieldNatives(),      GiftNatives(),      GravityFlowNatives(), CompassNatives(),
      CatNatives(),       HoleAndBoxNatives(), GoalTotalNatives(), LinkedPieceNatives(), ColouredPieceNatives()};
  return natives;
}

}  // namespace game
