// The script functions and classes that act on the running board. They need no window: rule scripts, chip scripts and
// board tasks call them alike. The lists below are parts of BoardNatives.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& BoardNatives();

const NativeList& BoardTypeNatives();   // positions, chips, cells, actions, damage events and the board itself
const NativeList& BoardEditNatives();   // look up, make and replace what stands in a cell
const NativeList& DamageNatives();      // damage of single cells, and marks
const NativeList& DamageWaveNatives();  // damage that runs over the board
const NativeList& RainbowNatives();     // the steps of the colour bomb
const NativeList& RocketNatives();      // where a rocket flies to
const NativeList& PortalGoalNatives();  // portals, generators and goal events
const NativeList& TurnNatives();        // turns, input, waiting and chance
const NativeList& ChipNatives();        // chips of one kind, belts and swaps
const NativeList& SearchNatives();      // where boosters, honey and foam go
const NativeList& BoosterNatives();
const NativeList& FieldNatives();  // fields and zones
const NativeList& GiftNatives();   // what gifts hold, and the lives of chips
const NativeList& GravityFlowNatives();
const NativeList& CompassNatives();
const NativeList& CatNatives();
const NativeList& HoleAndBoxNatives();
const NativeList& GoalTotalNatives();
const NativeList& LinkedPieceNatives();    // bowknots, bobbins and umbrellas
const NativeList& ColouredPieceNatives();  // paint trays and bird nests

}  // namespace game
