/*
 * Serves layouts that don't all have the same buttons: the continue, close and bank buttons are
 * set up only where FindPart finds them, while the title, message and timer are expected in each.
 */
#include "shop/offers/windows/events/ui_x_multiply.h"

#include "common/l.h"
#include "shop/offers.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "ui/place.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIGoldXMultiply::Start() {
  const auto& conf = OfferAs<SpecialOfferGoldXMultiply>().sale_conf();
  ReportOpening(ANALYTICS_UI_NAME);
  if (const Place button = FindPart(TINT_BOTTOM + "continue_btn_anchor/continue_btn")) {
    MakeContinueButton(button, [this] { CloseSelf(); });
  }
  if (FindPart(TINT_TOP + "close_btn_anchor/close_btn")) MakeCloseButton(TINT_TOP + "close_btn_anchor/close_btn");
  if (const Place button = FindPart(TINT_BOTTOM + "btn_green_anchor/btn_green")) {
    button.WriteInside(L::T("В банк"));
    button.OnPress([this] { ToBank(); });
  }
  Part(TINT_TOP + "title/text").Write(conf.title());
  Part(TINT_BOTTOM + "text_message").Write(ForTint(conf.text()));
  SetupTimer(Part(TINT_TIME), conf.timer_format(), Minutes::Always);
  // The label's parent goes too when the offer has no end, or an empty timer frame would stay.
  Part(TINT_TIME)->Parent()->SetActive(special_offer->HasEnd());
  SetupAvatar();
}

}  // namespace game
