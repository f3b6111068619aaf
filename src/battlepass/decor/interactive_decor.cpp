#include "battlepass/decor/interactive_decor.h"

#include <utility>

#include "battlepass/decor/battle_pass_replacement_monitor.h"

namespace game {

void BattlePassInteractiveDecorHandler::OnPointerDown(PointerEvent& event) {
  down |= event.pointer <= 0;
}

void BattlePassInteractiveDecorHandler::OnDrag(PointerEvent& event) {
  if (event.pointer <= 0 && (event.position - event.press_position).Length() > MAX_DRAG) down = false;
}

void BattlePassInteractiveDecorHandler::OnPointerUp(PointerEvent& event) {
  if (event.pointer > 0 || !std::exchange(down, false)) return;
  if (enable && IsDecorInputAllowed()) BattlePassReplacementMonitor::OnStaticTap(Owner());
}

}  // namespace game
