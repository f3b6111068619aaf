#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// What the window does about the board's moments.
Module RuleScripts() {
  Module rules("m3/rules");
  const Var is_allowed("is_allowed");

  // The board hears of the swap when its animation has ended. A swap that brings nothing goes back.
  rules.Function("swap", {m3, ui, act, is_allowed},
                 {If(is_allowed, {Call("M3UIAddTask", ui, Lambda({}, {Call("M3UISwapChips", ui, act)}))},
                     {Call("M3UIAddTask", ui,
                           Lambda({}, {Call("M3UISwapChips", ui, act), Call("M3UISwapChips", ui, act, true)}))})});
  return rules;
}

}  // namespace game::content
