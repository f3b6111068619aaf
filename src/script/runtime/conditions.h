// Conditions and numbers that configuration leaves to scripts: a function runs once, at once, and leaves its answer.
#pragma once

#include <cstdint>
#include <initializer_list>

#include "script/runtime/task_manager.h"

namespace game {

// CheckVEXACondition is true for an empty reference. A script's answer holds only when it is true, or exactly 1; one
// that fails doesn't hold.
bool CheckVEXACondition(const ScriptNodeWrapper& condition, std::initializer_list<DynVal*> values = {});
// GetVEXAValue gives 0 for an empty reference.
std::int32_t GetVEXAValue(const ScriptNodeWrapper& script, std::initializer_list<DynVal*> values = {});

}  // namespace game
