// The offer of more time, which begins when an event ends.
#include "core/log.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "events/ui/gvnt_helper.h"
#include "records/enum_names.h"
#include "shop/offers.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "world/next_level.h"

namespace game {
namespace {

SpecialOffersSubManagerRegular* RegularOffers(const GvntBase& gvnt) {
  const SpecialOffersManager* const offers = gvnt.hub.special_offers;
  return offers ? offers->GetSubManager<SpecialOffersSubManagerRegular>() : nullptr;
}

// Untranslated, for the log alone. Empty when nothing does.
std::string WhatForbidsProlongation(const GvntBase& gvnt) {
  if (!gvnt.EndingIsActual()) return "Завершение ивента не актуально";
  if (!RegularOffers(gvnt)) return "SpecialOffersSubManagerRegular == null";
  const auto* const with_offer = dynamic_cast<const IGvntWithSpecialOffer*>(&gvnt);
  if (!with_offer) return "Ивент не поддерживает продление";
  const SpecialOffer* const offer = with_offer->GetProlongSpecialOffer();
  if (!offer) return "Акция продлениея не задана";
  if (offer->IsRunning()) return "Акция сейчас уже запущена";
  using enum EnumSpecialOfferState;
  if (offer->state == FinishedPurchased || offer->state == FinishedIgnored)
    return "Акция уже была запущена ранее и завершилась";
  if (!UIM3Helper::HasNextLevel()) return "Уровни закончились, и дополнительное время ничего не принесет";
  if (GvntExtensions::HasSuccessor(gvnt)) return "Уже идет следующий ивент этого типа";
  // Nobody pays for what comes back as soon as the event is over.
  if (UIGvntHelper::HasTakenBack(gvnt)) return "Декорации прошлого ивента вернутся игроку и так";
  return offer->CanBeStarted() ? "" : "Условия запуска акции из конфига не выполнены";
}

}  // namespace

// An event that the player has never met finishes at once, and would take no more time.
bool UIGvntHelper::CanBeProlonged(const GvntBase& gvnt, bool with_logs) {
  if (gvnt.progress().HasBeenFinished() || !gvnt.progress().HasSeenIntro()) return false;
  const std::string_view kind = ToEnumName<EnumGvntType>(std::int32_t(gvnt.info.type));
  const std::string obstacle = WhatForbidsProlongation(gvnt);
  if (with_logs) {
    Log::Info(Format("Проверка запуска акции продления ивента {0}", {kind}));
    Log::Info(obstacle.empty() ? Format("Запуск акции продления ивента {0} разрешен", {kind})
                               : "Запуск акции продления невозможен:\"" + obstacle + '"');
  }
  return obstacle.empty();
}

bool UIGvntHelper::CheckProlong(GvntBase& gvnt) {
  if (!CanBeProlonged(gvnt, false)) return false;
  const auto& with_offer = dynamic_cast<const IGvntWithSpecialOffer&>(gvnt);
  SpecialOffersSubManagerRegular& offers = *RegularOffers(gvnt);
  if (auto* const doubling = SpecialOfferGvntXMultiply::FindRunning(with_offer.GetSpecialOfferGroup(), gvnt.info.type))
    offers.ForceFinish(*doubling);
  offers.ForceStart(*with_offer.GetProlongSpecialOffer());
  return true;
}

bool UIGvntHelper::CheckActiveProlongation(const GvntBase& gvnt) {
  const auto* const with_offer = dynamic_cast<const IGvntWithSpecialOffer*>(&gvnt);
  const SpecialOffer* const offer = with_offer ? with_offer->GetProlongSpecialOffer() : nullptr;
  return gvnt.progress().HasSeenIntro() && RegularOffers(gvnt) && offer && offer->IsRunning();
}

}  // namespace game
