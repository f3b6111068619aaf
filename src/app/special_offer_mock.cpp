#include "app/special_offer_mock.h"

#include "app/root.h"
#include "core/time/date_time.h"
#include "engine/base/numbers.h"
#include "save/configs.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/kinds/special_offer_gift_for_payment.h"
#include "shop/offers/ui_gift_for_payment_behaviour.h"

namespace game {

SpecialOfferMock::SpecialOfferMock() = default;
SpecialOfferMock::~SpecialOfferMock() = default;

void SpecialOfferMock::OnCreated() {
  StartRoutine(Preview());
}

Task<void> SpecialOfferMock::Preview() {
  co_await Root::MakeMock().ToItsEnd();
  Init();
}

void SpecialOfferMock::Init() {
  const auto* const conf = G::self ? G::self->conf->FindByStrID<ConfSpecialOfferGiftForPayment>(strid) : nullptr;
  if (conf) SetupGiftForPayment(*conf);
}

void SpecialOfferMock::SetupGiftForPayment(const ConfSpecialOfferGiftForPayment& conf) {
  offer = std::make_unique<SpecialOfferGiftForPayment>(conf);
  offer->scheduler = std::make_shared<OfferSchedulerRunOnce>();
  offer->shared = &shared;
  offer->GetTimeStamp = [this] { return GetTimeStamp(); };
  offer->Start(nullptr);
  AsComponent<UIGiftForPaymentBehaviour>(*ui).Init(
      *offer, [](const OfferPtr&) {}, [] {});
}

std::uint32_t SpecialOfferMock::GetTimeStamp() const {
  return std::uint32_t(ToInt64(ToStamp(DateTime::Now()))) + offset;
}

}  // namespace game
