/*
 * Polls the stock of the plant resource on a timer and plays the popup with the growth. Without a
 * tournament that has time left the check is skipped and saved_amount stays, so the growth waits
 * for a later check.
 */
#include "events/garden/add_pie_to_tmnt.h"

#include <utility>

#include "common/g.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/garden/garden_popups.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

std::int64_t AddPieToTmnt::Count() const {
  return gvnt->hub.inventory->GetTotalAmount(gvnt->GetPlantResource());
}

void AddPieToTmnt::Update() {
  time -= Scenes::Get().clock.delta;
  if (time >= 0) return;
  time = UPDATE_TIME;
  const auto* const tmnt = G::self->tmnt_hub->FindAllowed<TmntGvnt>();
  if (!tmnt || tmnt->SecondsLeft(gvnt->hub.GetTime()) == 0) return;
  if (UI::Exists<UIGvntGrowingPlantsGrownCongrats>())
    time = WAIT_CLOSE_CONGRATS_TIME;
  else
    CheckChange();
}

void AddPieToTmnt::CheckChange() {
  // The saved amount follows drops too: going from 8 to 2 shows nothing, and a later 5 shows +3.
  const std::int64_t now = Count(), growth = now - std::exchange(saved_amount, now);
  if (growth <= 0) return;
  Place(Owner())["dialog_anim/text"].Write("+" + std::to_string(growth));
  AsComponent<Animator>(Owner()).Play("open");
}

}  // namespace game
