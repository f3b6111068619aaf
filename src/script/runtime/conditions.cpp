/*
 * Runs a configured script on the given values and reads its answer as a yes or no, or as an
 * integer. A failing condition is logged and counts as false, while a failing number script lets
 * its exception through to the caller.
 */
#include "script/runtime/conditions.h"

#include "core/log.h"
#include "engine/base/numbers.h"

namespace game {
namespace {

// Held keeps the values for the time of the run, also when the script fails.
struct Held {
  explicit Held(std::initializer_list<DynVal*> values) : values(values) {
    for (DynVal* value : values)
      if (value) value->Retain();
  }
  ~Held() {
    for (DynVal* value : values)
      if (value) value->Release();
  }
  // The list only refers to the caller's array, so a Held mustn't outlive the call it was made in.
  std::initializer_list<DynVal*> values;
};

}  // namespace

bool CheckVEXACondition(const ScriptNodeWrapper& condition, std::initializer_list<DynVal*> values) {
  const Held held(values);
  if (VEXAExtensions::IsEmpty(condition)) return true;
  try {
    return VEXAExtensions::RunForResult(condition, values)->bval();
  } catch (const std::exception& error) {
    Log::Error("A condition failed: " + Script::GetError(error));
    return false;
  }
}

std::int32_t GetVEXAValue(const ScriptNodeWrapper& script, std::initializer_list<DynVal*> values) {
  const Held held(values);
  if (VEXAExtensions::IsEmpty(script)) return 0;
  return ToInt(VEXAExtensions::RunForResult(script, values)->num());
}

}  // namespace game
