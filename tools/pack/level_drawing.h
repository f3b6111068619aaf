// Levels are drawn as text:
//
//   "board": ["r+ g+ .+",
//             "b  X2 .'",
//             "#  .~ .s"]
//
// A cell is one letter for its chip, with a number for a life other than 1, and signs for what else lies there:
//   .  any colour   -  nothing   #  no cell   r g b y c p  colours   1 2 3 4  colours by chance, alike all over the
//   board H V B R O  bombs, R the rocket, O the rainbow         X  box   K  key   P  plate   F  flower   S  foam
//   +  generator, with its number if that isn't 1         ^ < >  chips fall this way
//   '  ice   |  chain   m  mirror chain   j  jelly   x  inside a box   o  in a mouse hole   *  with a stamp
//   w  web   z  smoke   s  stone tiles   g  glass   h  honey   ~  carpet
// A piece of several cells is drawn in its top left one, and nothing in the others.
//
// The level's "legend" gives other letters their meaning: the fields of a cell, and the settings of a special piece.
//   "L": {"chip": "lyre"}
//   "paints": ["red", "random_1"]      "birds": ["red", "blue"], as they come out      "candies": 9      "cookies": 2
//   "needle": "UP", or "NONE" for chance      "umbrella": {"charge": 8, "points": "LEFT", "turn": 1}
//   "releases": [{"spawner": 2, "amount": 3, "chance": 1}]
//
// Beside its board a field may have these, of which all but the last three are lists of ways given by their corners:
//   "belts"    closed loops                  "rugs"       from a cat to its basket
//   "ribbons"  tie the bowknots along them   "threads"    from a bobbin to the end of its thread
//   "wall_lines": [{"from": [0, 2], "to": [3, 2], "side": "DOWN", "type": "armored"}]
//   "pipes": [{"from": [1, 2], "to": [0, 1]}] lead from below one cell to above another
//   "key_holes": true lets keys leave at the foot of every column
#pragma once

#include <functional>
#include <string>

#include "source.h"

namespace game {

// Turns the drawings of a level's fields into the cells of its record. Throws an Error for what no level has.
void DrawLevel(Json& level);

// With "go_round": {"from": 11, "until": 2000} a sequence repeats its levels from the 11th on, under new numbers, until
// it has 2000. What unlocks at a level number would lock again in a sequence that merely began anew. A level that there
// is as LEVEL/again, too, comes again as that.
void GoRound(Json& sequence, const std::function<bool(const std::string& level)>& exists);

}  // namespace game
