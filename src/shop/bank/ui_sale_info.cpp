/*
 * Fills the two sale windows from fields that their opener has set. Each Start writes the texts,
 * hands the goods and a table of panel paths to PackRewards, and ties the buttons to CloseSelf.
 * The Christmas window also runs a countdown and lets the opener's SetupPurchaseButton wire its
 * green button. The fields must be set before Start, which reads them at once.
 */
#include "shop/bank/ui_sale_info.h"

#include "common/fmt.h"
#include "common/l.h"
#include "core/text/format.h"
#include "shop/bank/pack_rewards.h"
#include "shop/offers/kinds/gifts_offer.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/widgets/timer_view.h"

namespace game {

namespace {

// These paths go with "pivot" as the root in UIBlackFridayPreview, so renaming a node in the
// window's layout means changing them here too.
constexpr const char* SALE_GIFT_PANELS[] = {
    "panel/panel_boosters/panel_container_top/panel_01_anchor",
    "panel/panel_boosters/panel_container_top/panel_02_anchor",
    "panel/panel_boosters/panel_container_top/panel_03_anchor",
    "panel/panel_boosters/panel_container_top/panel_04_anchor",
    "panel/panel_boosters/panel_container_bottom/panel_01_anchor",
    "panel/panel_boosters/panel_container_bottom/panel_02_anchor",
    "panel/panel_boosters/panel_container_bottom/panel_03_anchor",
};

constexpr const char* SALE_PACK_PANELS[] = {
    "pivot_01_anchor/pivot_01/panel_01_anchor", "pivot_02_anchor/pivot_02/panel_02_anchor",
    "pivot_02_anchor/pivot_02/panel_03_anchor", "pivot_02_anchor/pivot_02/panel_04_anchor",
    "pivot_03_anchor/pivot_05/panel_05_anchor", "pivot_03_anchor/pivot_05/panel_06_anchor",
    "pivot_03_anchor/pivot_05/panel_07_anchor", "pivot_04_anchor/pivot_05/panel_08_anchor",
    "pivot_04_anchor/pivot_05/panel_09_anchor", "pivot_04_anchor/pivot_05/panel_10_anchor",
};

}  // namespace

void UISaleInfo::Update() {
  // The pointer is followed on each update, so UIBlackFridayPreview needs special_offer as well,
  // though its own Start doesn't use it.
  if (!special_offer->IsRunning()) CloseSelf();
}

bool UISaleInfo::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBlackFridayPreview::Start() {
  Part("pivot/title/text").Write(L::T("Подарки за платёж!"));
  Part("pivot/panel/panel_currency").Hide();
  PackRewards::FillPackRewards(Part("pivot"), rewards, SALE_GIFT_PANELS);
  Part("pivot/green_btn_anchor/green_btn/image/text").Write(L::T("OK"));
  Part("pivot/green_btn_anchor/green_btn").OnPress([this] { CloseSelf(); });
  Part("pivot/close_btn").OnPress([this] { CloseSelf(); });
}

void UIChristmasSalePreview::Start() {
  const ConfSpecialOfferBlackFriday& conf = special_offer->sale_conf();
  const Place root = Part("pivot_anchor/pivot_anim");
  root["top_text"].Write(conf.title());

  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(root["time_counter_layout/time_counter/text"]);
  // conf is held by reference and read again whenever the text is formatted, so the sale's config
  // must outlive the timer.
  timer.custom_formatter = [&conf](std::uint32_t seconds) {
    return Format(conf.timer_title(), {fmt::FmtInterval(float(seconds), true)});
  };
  timer.Init([sale = special_offer] { return sale->GetOfferTimeLeft(); });

  const Place panels = root["offer_coins"];
  // Two or more kinds of reward get the general subtitle; a single one, or none, gets the subtitle
  // about coins.
  root["christmas_socks_icon/text"].Write(rewards.size() > 1 ? conf.info_sub_title() : conf.info_coins_sub_title());
  const SettledItems goods = MergeItems(offer->GetGoods());
  PackRewards::FillPackRewards(panels, goods, SALE_PACK_PANELS, rewards);

  root["close_btn"].OnQuietPress([this] { CloseSelf(); });
  // An empty std::function throws when called, so the opener must have set this one.
  SetupPurchaseButton(root["green_btn"], offer);
}

}  // namespace game
