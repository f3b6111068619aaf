#include "shop/offers/update/ui_update_offer.h"

#include "analytics/stats_util.h"
#include "common/l.h"

namespace game {

void UIUpdateOffer::FillInjector(UIInjector& injector) {
  on_click = [](UIUpdateAppButtonComponent&) { StatsUtil::UpdateOffer(EnumUpdateOfferAction::Click); };
  injector.Set(update_offer);
  injector.Set(on_click);
}

void UIUpdateOffer::Start() {
  Resolve();
  Part("pivot/anim/title/text").Write(L::T(update_offer.info.title));
  Part("pivot/anim/text_container/text").Write(L::T("Обновите игру, чтобы запустить новое событие!"));
  Part("pivot/anim/close_btn").OnPress([this] { CloseSelf(); });
  StatsUtil::UpdateOffer(EnumUpdateOfferAction::OpenUI);
}

}  // namespace game
