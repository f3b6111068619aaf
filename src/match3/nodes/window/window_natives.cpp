/*
 * Joins sixteen lists of script functions into one, and gives script tasks a wait by the scene
 * clock.
 */
#include "match3/nodes/window/window_natives.h"

#include "engine/scene/scene.h"

namespace game {

// Zero or less returns at once. With frames of 0.1, WaitFrames(0.25) takes three.
Wait<> WaitFrames(float seconds) {
  for (; seconds > 0; seconds -= Scenes::Get().clock.delta) co_await NextTick{};
}

const NativeList& WindowNatives() {
  static const NativeList natives{
      WindowViewNatives(),   WindowInputNatives(), ChipMotionNatives(),   DamageChannelNatives(),
      BoardElementNatives(), CameraNatives(),      BoosterInputNatives(), FlightNatives(),
      GoalFlightNatives(),   RewardNatives(),      VictoryNatives(),      BoosterPanelNatives(),
      PieceLookNatives(),    LinkedLookNatives(),  ColouredLookNatives(), TutorialBoardNatives()};
  return natives;
}

}  // namespace game
