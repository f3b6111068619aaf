#include "shop/offers/kinds/bonus_offers.h"

#include <algorithm>
#include <cmath>

#include "engine/base/numbers.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "shop/offers.h"
#include "shop/offers/windows/events/ui_gvnt_x_multiply.h"
#include "ui/ui.h"

namespace game {

SpecialOfferGvntXMultiply* SpecialOfferGvntXMultiply::FindRunning(EnumSpecialOfferGroup group, EnumGvntType type) {
  for (SpecialOffer* offer : G::self->special_offers->GetActiveOffers())
    if (auto* const bonus = dynamic_cast<SpecialOfferGvntXMultiply*>(offer);
        bonus && bonus->conf->group == group && bonus->sale_conf().gvnt_type == type)
      return bonus;
  return nullptr;
}

std::int64_t SpecialOfferGvntXMultiply::GetBonusAmount(std::int64_t base) const {
  for (const auto& pair : sale_conf().multiplication_map)
    if (pair.base_amount == base) return pair.result_amount - base;
  return ToInt64(std::nearbyint(sale_conf().multiplier * float(base)));  // halves to the even neighbour
}

bool SpecialOfferGvntXMultiply::IconExtraCondition() const {
  const GvntBase* const gvnt = G::self->gvnt_hub->FindAllowed(sale_conf().gvnt_type);
  return gvnt && GvntExtensions::HasMoreToWin(*gvnt) && BonusOffer::IconExtraCondition();
}

void SpecialOfferGvntXMultiply::ShowOfferWindow(std::function<void()> and_then) {
  if (!HasWindow()) {
    if (and_then) and_then();
    return;
  }
  MonitoringTrackImpression();
  const auto init = [this, and_then = std::move(and_then)](UIGvntXMultiply& window) {
    window.special_offer = this;
    window.on_complete = and_then;
  };
  UI::OpenAsync<UIGvntXMultiply>(GetWindow(), {.pre_init = init}).Forget();
}

SpecialOfferStarfall::SpecialOfferStarfall(const ConfSpecialOfferStarfall& conf)
    : BonusOffer(conf),
      total_stars(std::uint32_t(G::self->player_inventory->GetTotalAmount(EnumStock::M3_STAR_LIMITED))) {}

void SpecialOfferStarfall::OnFirstRun() {
  G::self->player_inventory->SetTotalAmount(EnumStock::M3_STAR_LIMITED, 0);
  total_stars = 0;
}

std::int64_t SpecialOfferStarfall::GetBonusStarsCount(std::int64_t base) const {
  const std::int64_t left = available_stars();
  return left >= 2 * base ? base : std::max<std::int64_t>(left - base, 0);
}

void SpecialOfferStarfall::AddStars(std::int64_t count) {
  const std::uint32_t most = sale_conf().max_stars;
  total_stars = std::uint32_t(std::min<std::int64_t>(total_stars + count, most));
  if (total_stars == most) Finish();
}

}  // namespace game
