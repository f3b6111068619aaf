#include "shop/offers/windows/sales/ui_starfall.h"

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIStarfall::Start() {
  const auto& offer = OfferAs<SpecialOfferStarfall>();
  const std::string panel = "starfall_welcome_pivot/starfall_welcome_anim/";
  MakeCloseButton(panel + "close_btn");
  ChildText(panel + "title/text", offer.sale_conf().title());
  ChildText(panel + "bottom_message_container/text_enter", offer.sale_conf().sub_title());
  ChildText(panel + "green_btn/image/text", L::T("Участвовать"));
  MakeButton(panel + "green_btn", [this] { OnGreenBtnClick(); });
  const std::uint32_t most = offer.sale_conf().max_stars;
  ChildText(panel + "star_counter/text", Format("{0}/{1}", {most - offer.available_stars(), most}));
  SetupTimer(GetChild(panel + "time_counter/text"), "{0}", Minutes::Always);
}

void UIStarfall::OnGreenBtnClick() {
  ReportClick();
  CloseSelf();
}

void UIProtractedFailConfirmation::Start() {
  const auto& conf = OfferAs<SpecialOfferProtractedFail>().sale_conf();
  const std::string panel = "pivot_anchor/pivot_anim/";
  ReportOpening(ANALYTICS_UI_NAME);
  ChildText(panel + "text_title", conf.confirm_wnd_title());
  ChildText(panel + "text", conf.confirm_wnd_text());
  ChildText(panel + "offer_plate/text", conf.confirm_wnd_bonus());
  MakeCloseButton(panel + "close_btn");
  SceneObject& button = GetChild(panel + "green_btn_anchor/green_btn");
  UIExtensions::ChildText(&button, L::T("Воспользоваться"));
  MakeButton(button, [this] { OnBank(); });
}

void UIProtractedFailConfirmation::OnBank() {
  CloseSelf();
  ReportClick();
  G::self->idle_mode->ShowBankWithoutRemindAboutActiveSpecialOffer();
}

}  // namespace game
