#include "match3/mode/start/ui_super_rainbow_item.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/side_activities.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "match3/sim/setup/conf_repo.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/match3/boosters.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {

void UISuperRainbowItem::Init(const M3IConfRepo& configs, bool bonus_level) {
  is_bonus_level = bonus_level;
  inventory = G::self->player_inventory.Get();
  booster = GetLentBooster(configs);
  if (booster) {
    inventory_events =
        inventory->GetEventsHandler().OnEvent.Subscribe([this](const auto& event) { OnInventoryHandler(event.e); });
    tooltip = &UITooltip::Setup(Place(Owner())["double_rainbow_tooltip"], "");
    Place(Owner())["plate"].OnPress([this] { tooltip->Show(nullptr); });
  }
  UpdateView();
}

// A player who holds a sample of the booster sees the sample.
const M3ConfAccumulativeBooster* UISuperRainbowItem::GetLentBooster(const M3IConfRepo& configs) const {
  const std::uint32_t lent = SideActivities::FindLentBooster().id;
  const auto* const offered = lent ? configs.FindConfig<M3ConfAccumulativeBooster>(lent) : nullptr;
  const bool has_sample = offered && offered->sampler != 0 && inventory->GetTotalAmount(offered->sampler) >= 1;
  return has_sample ? configs.FindConfig<M3ConfAccumulativeBooster>(offered->sampler) : offered;
}

void UISuperRainbowItem::Update() {
  G::self->booster_lives->Update();
  if (!SideActivities::FindLentBooster()) Owner().SetActive(false);  // what lends it has ended meanwhile
}

void UISuperRainbowItem::OnInventoryHandler(const InventoryEvent& event) {
  if (event.proto_id == booster->id || event.proto_id == booster->use_id) UpdateView();
}

void UISuperRainbowItem::UpdateView() {
  Owner().SetActive(booster && !is_bonus_level);
  if (!Owner().IsActiveSelf()) return;
  BoosterRegenerator* regenerator = G::self->booster_lives->GetBoosterRegenerator(booster->id);
  if (regenerator) regenerator->Update();
  const bool is_owned = inventory->GetTotalAmount(booster->id) >= 1;
  const std::int64_t charges = inventory->GetTotalAmount(booster->use_id);
  tooltip->Text(charges > 0 ? booster->ui_start_level_tooltip() : booster->ui_start_level_tooltip2());

  const Place counter = Place(Owner())["plate/booster_counter"];
  counter["text_counter"].Write(Format("{0}/{1}", {charges, CalcMaxUses()}));
  ShowGO(counter, is_owned && charges > 0);
  ShowCountdown(is_owned && charges == 0 ? regenerator : nullptr);

  const Place buy = Place(Owner())["plate/buy_btn"];
  buy.Show(!is_owned && SideActivities::FindLentBooster().offer);
  buy["image/text"].Write(L::T("Купить"));
  buy.OnPress(OnBuy);
}

void UISuperRainbowItem::ShowCountdown(const BoosterRegenerator* regenerator) {
  const Place plate = Place(Owner())["plate/time_counter"];
  ShowGO(plate, regenerator != nullptr);
  if (!regenerator) return;
  auto& timer = plate["text_counter"]->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Interval;
  timer.SetEnabled(true);
  timer.Init([regenerator] { return regenerator->SecondsUntilNextRegen(); });
  timer.on_time_run_out = [&timer, plate] {
    timer.SetEnabled(false);
    plate.Hide();
  };
}

std::int64_t UISuperRainbowItem::CalcMaxUses() const {
  std::int64_t uses = booster->def_uses;
  for (const std::uint32_t upgrade : booster->upgrades) uses += inventory->GetTotalAmount(upgrade);
  return uses;
}

void UISuperRainbowItem::ShowGO(SceneObject& object, bool shown) {
  object.SetActive(shown);
  auto* animator = shown ? object.Get<Animator>() : nullptr;
  if (!animator) return;
  animator->SetEnabled(false);
  animator->Play("infinity_counter_backplate_open");
}

void UISuperRainbowItem::OnBuy() {
  if (const LentBooster lent = SideActivities::FindLentBooster(); lent.offer) lent.offer();
}

}  // namespace game
