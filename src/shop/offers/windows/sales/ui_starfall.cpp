/*
 * Fills two offer windows whose buttons sell nothing. The star window shows progress and its
 * button just closes it, as the offer needs no further step from here. The confirmation of the
 * other offer takes its texts from the config and leads on to the bank.
 */
#include "shop/offers/windows/sales/ui_starfall.h"

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "ui/place.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIStarfall::Start() {
  const auto& offer = OfferAs<SpecialOfferStarfall>();
  const std::string panel = "starfall_welcome_pivot/starfall_welcome_anim/";
  MakeCloseButton(panel + "close_btn");
  Part(panel + "title/text").Write(offer.sale_conf().title());
  Part(panel + "bottom_message_container/text_enter").Write(offer.sale_conf().sub_title());
  Part(panel + "green_btn/image/text").Write(L::T("Участвовать"));
  Part(panel + "green_btn").OnPress([this] { OnGreenBtnClick(); });
  // The counter rises as stars are used up: with 20 at most and 15 still available it shows 5/20.
  const std::uint32_t most = offer.sale_conf().max_stars;
  Part(panel + "star_counter/text").Write(Format("{0}/{1}", {most - offer.available_stars(), most}));
  SetupTimer(Part(panel + "time_counter/text"), "{0}", Minutes::Always);
}

// Closes the window without a call to the offer, so pressing the button changes nothing in it.
void UIStarfall::OnGreenBtnClick() {
  ReportClick();
  CloseSelf();
}

void UIProtractedFailConfirmation::Start() {
  const auto& conf = OfferAs<SpecialOfferProtractedFail>().sale_conf();
  const std::string panel = "pivot_anchor/pivot_anim/";
  // The opening is reported under a separate analytics name, not under NAME, by which the window
  // is known.
  ReportOpening(ANALYTICS_UI_NAME);
  Part(panel + "text_title").Write(conf.confirm_wnd_title());
  Part(panel + "text").Write(conf.confirm_wnd_text());
  Part(panel + "offer_plate/text").Write(conf.confirm_wnd_bonus());
  MakeCloseButton(panel + "close_btn");
  const Place button = Part(panel + "green_btn_anchor/green_btn");
  button.WriteInside(L::T("Воспользоваться"));
  button.OnPress([this] { OnBank(); });
}

// The window closes before the bank is shown, so the two do not overlap. The bank is opened by the
// call that leaves out the reminder of an active offer, since the player has just come from one.
void UIProtractedFailConfirmation::OnBank() {
  CloseSelf();
  ReportClick();
  G::self->idle_mode->ShowBankWithoutRemindAboutActiveSpecialOffer();
}

}  // namespace game
