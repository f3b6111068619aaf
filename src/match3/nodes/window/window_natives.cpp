#include "match3/nodes/window/window_natives.h"

namespace game {

const NativeList& WindowNatives() {
  static const NativeList natives{
      WindowViewNatives(),   WindowInputNatives(), ChipMotionNatives(),   DamageChannelNatives(),
      BoardElementNatives(), CameraNatives(),      BoosterInputNatives(), FlightNatives(),
      GoalFlightNatives(),   RewardNatives(),      VictoryNatives(),      BoosterPanelNatives(),
      PieceLookNatives(),    LinkedLookNatives(),  ColouredLookNatives(), TutorialBoardNatives()};
  return natives;
}

}  // namespace game
