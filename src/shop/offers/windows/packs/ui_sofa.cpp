/*
 * Fills two layouts of an offer that sells several packs side by side, one plate with its own buy
 * button for each pack. The base class writes the common texts, builds the plates and runs the
 * tooltip, and each layout supplies its own Fill and FillRewards. FillBooster numbers the boosters
 * across all plates through the shared icons counter, so the order in which plates are filled
 * decides which tooltip text belongs to which icon.
 */
#include "shop/offers/windows/packs/ui_sofa.h"

#include <algorithm>

#include "common/l.h"
#include "core/text/format.h"
#include "shop/offers/kinds/pack_sale.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {

namespace {

const std::string SOFA_ROOT = "sofa_offer_anchor/sofa_offer_anim/";

}  // namespace

void UISofaBase::FillTexts() {
  const auto& conf = OfferAs<SpecialOfferSofa>().sale_conf();
  MakeCloseButton(OnTopPanel("close_btn"));
  Part(OnTopPanel("title_text")).Write(conf.title());
  Part(SOFA_ROOT + "top_message_text").Write(conf.sub_title());
}

void UISofaBase::FillPlates() {
  const std::vector<SceneObject*> places =
      FillRow(Part(SOFA_ROOT + "plate_group"), {"plate_0{0}_anchor"}, packs.size());
  for (std::size_t i = 0; i < places.size(); ++i) {
    const Place plate = Place(*places[i])["plate_anim"];
    FillRewards(plate, *packs[i]);
    // Each lambda keeps its own copy of the pack's pointer, so a button buys the pack of its own
    // plate whatever i becomes later.
    SetupBuyButton(plate["btn"], *packs[i], [this, pack = packs[i]] { Buy(pack); });
  }
}

// The counter is not reset between plates: if the first plate has two boosters and the second
// three, they take texts 0 and 1, then 2, 3 and 4. The arrow's direction is decided before the
// counter moves on, so the booster whose index equals TOP_TOOLTIP_REWARD still has it pointing
// down.
void UISofaBase::FillBooster(Place icon, const ItemAmount& booster) {
  icon.Draw(UIRewardUtils::GetIcon(booster, true), SpriteFit::PreserveHeight);
  const bool points_up = icons > TOP_TOOLTIP_REWARD;
  const std::size_t text = icons++;
  const auto& texts = OfferAs<SpecialOfferSofa>().sale_conf().tooltip_texts;
  // A booster beyond the end of the configured texts gets no press handler. The lambda holds a
  // reference to its entry, so the offer's settings must outlive the icon's handler.
  if (text < texts.size())
    icon.OnQuietPress([=, this, &entry = texts[text]] { ShowTooltip(icon, entry.text(), points_up); });
}

// All icons share this one tooltip, so its text and arrow are set anew before each showing.
void UISofaBase::ShowTooltip(Place icon, const std::string& text, bool points_up) {
  auto& tooltip = Part("tooltip_sofa").As<UITooltip>();
  tooltip.Text(text);
  tooltip.UseArrow(points_up ? UITooltip::TooltipArrow::up : UITooltip::TooltipArrow::down);
  tooltip.Show(icon);
  tooltip.AutoHide(TOOLTIP_HIDE_DELAY);
}

void UISofaBase::OnClose() {
  Part("tooltip_sofa").As<UITooltip>().ForceHide();
  UIPackWindow::OnClose();
}

void UISofa::Fill() {
  FillTexts();
  SetupAvatar();
  Part(SOFA_ROOT + "time_message/message_text").Write(OfferAs<SpecialOfferSofa>().sale_conf().timer_text());
  auto& timer = AddComponentOnce<TimerView>(Part(SOFA_ROOT + "time_message/time_counter_text"));
  timer.format = TimerView::Format::Interval;
  timer.Init([offer = special_offer] { return offer->GetOfferTimeLeft(); });
  Part(SOFA_ROOT + "time_message").Show(special_offer->HasEnd());
  // The list can only shrink here: with a limit of 3, five packs become three and two stay two. It
  // has to happen before FillPlates, which asks for a plate per pack. UISofaNew keeps all its
  // packs.
  packs.resize(std::min(packs.size(), PURCHASE_COUNT));
  FillPlates();
}

void UISofa::FillRewards(Place plate, const Offer& pack) {
  // Coins have a panel of their own here, so only boosters take up places in the row.
  const auto [coins, boosters] = SeparateBoosterItems(pack.GetGoods());
  plate["coin_panel_anchor"].Show(coins > 0);
  plate["coin_panel_anchor/panel/text"].Write(UIExtensions::FmtCoins(coins));
  const std::vector<SceneObject*> places = FillRow(plate["bonus_icon"], {"bonus_0{0}"}, boosters.size());
  for (std::size_t i = 0; i < places.size(); ++i) {
    const Place bonus = *places[i];
    bonus["text"].Write(UIRewardUtils::GetRewardName(boosters[i], true));
    FillBooster(bonus["booster_icon"], boosters[i]);
  }
}

void UISofaNew::Fill() {
  FillTexts();
  SetupTimer(Part(SOFA_ROOT + "time_message/text"));
  Part(SOFA_ROOT + "time_message").Show(special_offer->HasEnd());
  FillPlates();
}

// Plates for more packs than the layout has are copies of its last one, and one pack alone has the best price.
void UISofaNew::FillRewards(Place plate, const Offer& pack) {
  const SettledItems rewards = pack.GetGoods();
  const std::vector<SceneObject*> slots = FillRow(plate["plate"], {"bonus_icon_0{0}"}, rewards.size());
  for (std::size_t i = 0; i < slots.size(); ++i) {
    Place(*slots[i])["text"].Write(UIRewardUtils::GetRewardName(rewards[i], true));
    // Currency gets its amount written but skips FillBooster, so it uses up no tooltip number: for
    // currency, A and B, text 0 belongs to A and 1 to B.
    if (rewards[i].proto_id != Offer::HARD_CURRENCY_ID) FillBooster(Place(*slots[i])["icon"], rewards[i]);
  }
  // The best pack is the one whose sku matches the offer's own billing offer, and only its plate
  // shows the label and the mark.
  const bool is_best = special_offer->GetBillingOffer()->sku == pack.sku;
  // Plates may lack these parts, so each is looked up with Find and used only if present.
  if (const Place label = plate.Find("plate/text")) {
    label.Write(L::T("Получи все бустеры сразу!!"));
    label.Show(is_best);
  }
  if (const Place mark = plate.Find("plate/bonus_mark_01")) {
    mark["text_02"].Write(L::T("Лучшая цена!"));
    mark.Show(is_best);
  }
  if (const Place old_price = plate.Find("plate/text_bottom")) old_price.Hide();
}

}  // namespace game
