/*
 * Provides the steps from which the plates of special offers are built: title, timer, prices, tag
 * and buy button. Init stores the offers and callbacks and finds root before it calls DoInit,
 * where a subclass picks its steps. The steps read those fields, so they must not run before Init.
 * Best price, discount and profit share one tag, so the last one called wins.
 */
#include "shop/bank/ui_offer_widget_base.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "shop/offers.h"
#include "shop/offers/offer_prices.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIOfferWidgetBase::Init(const SpecialOffer& its_special_offer, OfferPtr its_offer, OnBuyPackCb on_buy,
                             std::function<void()> update_content) {
  special_offer = &its_special_offer;
  offer = std::move(its_offer);
  OnBuyPack = std::move(on_buy);
  UpdateContent = std::move(update_content);
  root = Place(Owner())["plate_anchor/plate_anim/plate"];
  DoInit();
}

void UIOfferWidgetBase::SetupTitle(const std::string& title) {
  root["text"].Write(title.empty() ? L::T("Особое предложение!") : title);
}

void UIOfferWidgetBase::SetupTimer() {
  root["time_counter"].Show(special_offer->HasEnd());
  TimerView& view = UIHelper::AddTimerViewWithLeadingMinutes(root["time_counter/text"]);
  view.on_time_run_out = nullptr;  // that of the widget before
  view.Init([timed = special_offer] { return timed->GetOfferTimeLeft(); });
  // Set after Init, so that Init cannot call UpdateContent and have this widget replaced in the
  // middle of its DoInit.
  view.on_time_run_out = UpdateContent;
}

void UIOfferWidgetBase::SetupPurchaseButton() {
  root["btn/image/text"].Write(offer->local_price);
  root["btn"].OnQuietPress([widget = Ref(this)] {
    // The offer is read at the press, so one swapped in later is the one sold. OnBuyPack is copied
    // first, which keeps the function alive if the call removes the widget.
    if (widget) OnBuyPackCb(widget->OnBuyPack)(widget->offer);
  });
}

void UIOfferWidgetBase::SetupOldPrice() {
  const std::string old_price = UIMarketingHelper::ResolveOldPrice(*offer);
  root["text_crossed"].Write(old_price);
  // Hidden when the old price equals the current one, as there is then no reduction to show.
  root["text_crossed"].Show(old_price != offer->local_price);
}

void UIOfferWidgetBase::SetupTag(const std::string& text) {
  root["tag"].Show(!text.empty());
  root["tag/text"].Write(text);
}

void UIOfferWidgetBase::SetupBestPrice() {
  SetupTag(L::T("Лучшая цена"));
}

void UIOfferWidgetBase::SetupDiscount() {
  const std::uint32_t discount = offer->discount_percent;
  SetupTag(discount == 0 ? "" : UIExtensions::FmtDiscount(discount) + "\n" + L::T("скидка"));
}

void UIOfferWidgetBase::SetupProfit() {
  SetupTag(L::T("Бонус!") + "\n" + offer->profit());
}

}  // namespace game
