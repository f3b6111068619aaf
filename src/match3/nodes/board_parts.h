// Parts of a board that scripts use, and that the board itself knows only by their interfaces.
#pragma once

#include <cstdint>

namespace game {

class M3Blackboard;
class M3MultiTypeSpawner;
class M3Sim;

M3Blackboard* FindBlackboard(const M3Sim& m3);  // none for boards that share nothing
M3Blackboard& GetBlackboard(const M3Sim& m3);
M3MultiTypeSpawner& GetSpawner(const M3Sim& m3);

// The field's index in the records that scripts make for pieces of which the level says nothing.
constexpr std::int32_t RECORD_FIELD = 1;

}  // namespace game
