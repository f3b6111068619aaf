#include "app/bot/input_simulation.h"

#include "app/bot/pointer_input_driver.h"
#include "engine/base/busy.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"

namespace game {

InputSimulation::InputSimulation() : driver(std::make_unique<PointerInputDriver>()) {}

Task<bool> InputSimulation::Tap(Ref<SceneObject> cmp, std::int32_t x_offset, std::int32_t y_offset) {
  while (busy) co_await NextFrame{};
  const Busy gesture(busy);
  if (!cmp || !cmp->IsActive()) co_return false;
  co_return co_await driver->Tap(++ids, *cmp, x_offset, y_offset);
}

Task<bool> InputSimulation::Merge(Ref<SceneObject> c1, Ref<SceneObject> c2) {
  while (busy) co_await NextFrame{};
  const Busy gesture(busy);
  if (!c1 || !c2) co_return false;
  co_return co_await driver->Swipe(++ids, *c1, *c2);
}

Task<bool> InputSimulation::FollowHint(Ref<UIM3> ui) {
  while (busy) co_await NextFrame{};
  const Busy gesture(busy);
  if (!ui || !ui->Owner().IsActive() || !ui->ui_hint || !ui->ui_hint->IsValid()) co_return false;
  co_return co_await driver->FollowHint(++ids, ui);
}

}  // namespace game
