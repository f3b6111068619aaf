/*
 * Binds an icon to an offer and lets a TimerView count the time down. When it runs out, the
 * closing text is written and the icon's object hidden. The offer is kept by pointer, so it must
 * outlive the icon.
 */
#include "shop/offers/special_offer_icon.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "shop/offers.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UISpecialOfferIcon::Init(const SpecialOffer& offer) {
  special_offer = &offer;
  InitTimer();
}

void UISpecialOfferIcon::InitTimer() {
  auto& view = AddComponentOnce<TimerView>(*timer);
  view.format = TimerView::Format::Interval;
  view.on_time_run_out = [this] { OnTimeRunOut(); };
  view.SetEnabled(true);
  // A purchase may end the offer before its time.
  view.Init([offer = special_offer] { return offer->IsRunning() ? offer->GetOfferTimeLeft() : 0; });
}

void UISpecialOfferIcon::OnTimeRunOut() {
  if (timer) timer.Write(L::T("Закончен"));
  Owner().SetActive(false);
}

}  // namespace game
