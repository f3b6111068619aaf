// Levels are drawn as text:
//
//   "board": ["r+ g+ .+",
//             "b  X2 .'",
//             "#  .~ .s"]
//
// A cell is one letter for its chip, with a number for a life other than 1, and signs for what else lies
// there:
//   .  any colour   -  nothing   #  no cell       r g b y c p  colours     H V B R O  bombs, R the rocket, O
//   the rainbow X  box          K  key       P  plate         F  flower       S  foam      T  a stack of
//   plates
//   +  generator    '  ice       |  chain         j  jelly                 w  web
//   s  stone tiles  h  honey     ~  carpet
// "belts" are closed loops given by their corners, "pipes" lead from below one cell to above another, and
// with "key_holes" keys leave at the foot of every column.
#pragma once

#include "source.h"

namespace game {

// Turns the drawings of a level's fields into the cells of its record. Throws an Error for what no level has.
void DrawLevel(Json& level);

}  // namespace game
