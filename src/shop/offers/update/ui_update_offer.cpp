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
  ChildText("pivot/anim/title/text", L::T(update_offer.info.title));
  ChildText("pivot/anim/text_container/text", L::T("Обновите игру, чтобы запустить новое событие!"));
  MakeButton("pivot/anim/close_btn", [this] { CloseSelf(); });
  StatsUtil::UpdateOffer(EnumUpdateOfferAction::OpenUI);
}

}  // namespace game
