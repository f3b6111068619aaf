// The script functions that act on the board's window: they belong in its tasks, which run once a frame. The lists
// below are parts of WindowNatives.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& WindowNatives();

Wait<> WaitFrames(float seconds);  // until frames of so much time have passed

const NativeList& WindowViewNatives();     // the classes of the views, and how to find them
const NativeList& WindowInputNatives();    // the player's input, tasks, and what scripts set on the window's board
const NativeList& ChipMotionNatives();     // scripts that move the views of chips
const NativeList& DamageChannelNatives();  // what explosions look like
const NativeList& BoardElementNatives();   // frames, nudges, mats, blockers and counters
const NativeList& CameraNatives();         // from field to field
const NativeList& BoosterInputNatives();   // boosters that the player aims
const NativeList& FlightNatives();         // effects and chips on curves
const NativeList& GoalFlightNatives();     // what was collected flies to its counter
const NativeList& RewardNatives();         // what a victory pays
const NativeList& VictoryNatives();        // the steps of the celebration
const NativeList& BoosterPanelNatives();   // the boosters panel and what presents boosters
const NativeList& PieceLookNatives();      // what special pieces show of their state
const NativeList& LinkedLookNatives();     // bowknots, bobbins and umbrellas
const NativeList& ColouredLookNatives();   // paint trays and bird nests
const NativeList& TutorialBoardNatives();  // tutorials of levels

}  // namespace game
