#include "shop/offers/core/special_offer_reminder.h"

#include <algorithm>

#include "common/g.h"
#include "progression/inventory/limits.h"
#include "shop/offers/core/special_offer.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/activities/limiter.h"

namespace game {

bool RemindSpecialOffer::OnRemind() const {
  constexpr auto GROUP = EnumUIAttentionGroup::SPECIAL_OFFERS_OTHER;
  UIAttention& attention = *G::self->ui_attention;
  const bool has_window = special_offer->HaveIcon() && special_offer->IsInteractive();
  if (!special_offer->IsRunning() || !has_window || !attention.Allow(GROUP)) return false;
  attention.Paid(GROUP);
  special_offer->OnHUDIconClick(true);
  return true;
}

bool SpecialOfferReminder::CheckReminds() {
  std::erase_if(reminds, [](const RemindSpecialOffer& remind) { return !remind.special_offer->IsRunning(); });
  std::ranges::stable_sort(reminds, {}, [](const RemindSpecialOffer& remind) {
    return std::pair(!remind.force, remind.force ? 0 : remind.special_offer->GetOfferTimeLeft());
  });
  // Whoever has just refused an offer isn't reminded of it.
  const auto shown = std::ranges::find_if(reminds, [](const RemindSpecialOffer& remind) {
    const LimitId windows{EnumLimit::reminder_session, remind.special_offer->conf->id};
    return G::self->limits->TryGetValue(windows) == 0 && TryRemind(remind);
  });
  if (shown == reminds.end()) return false;
  MakePauseOnSession(shown->special_offer->conf->id);
  return true;
}

bool SpecialOfferReminder::TryRemind(const RemindSpecialOffer& remind) {
  Limiter& limiter = *G::self->uis_showing_limiter;
  if (limiter.IsMax() || !remind.OnRemind()) return false;
  limiter.Inc();
  return true;
}

void SpecialOfferReminder::MakePauseOnSession(std::uint32_t offer_id) {
  G::self->limits->Inc({EnumLimit::reminder_session, offer_id}, G::GetTimeStamp());
}

bool SpecialOfferReminder::CheckPauseOnSession(std::uint32_t offer_id) const {
  return !G::self->limits->IsMax({EnumLimit::reminder_session, offer_id});
}

void SpecialOfferReminder::Load(DataGame&) {
  G::self->limits->RemoveAllRelated(EnumLimit::reminder_session);
}

}  // namespace game
