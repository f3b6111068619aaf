// The plate of each kind of special offer in the bank.
#include <algorithm>
#include <array>

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/available_items.h"
#include "progression/rewards/reward_utils.h"
#include "records/events/rewards.h"
#include "records/offers/multipliers.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "shop/bank/pack_rewards.h"
#include "shop/bank/ui_offer_widget_base.h"
#include "shop/offers.h"
#include "shop/offers/golden_tree_goods.h"
#include "shop/offers/kinds/special_offer_gvnt_prolong.h"
#include "shop/offers/personal/special_offer_for_you_decreasing_bonus.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

using WidgetPanels = std::array<const char*, 9>;

// The order follows the reward numbers: entry 3 is panel_04, the first place of pivot_02. The
// ninth entry lies outside the numbered rows, and a plate with another layout replaces it.
constexpr WidgetPanels WIDGET_PANELS = {
    "pivot/panel_01_anchor/panel_01_pivot",           "pivot/pivot_01_anchor/pivot_01/panel_02_anchor",
    "pivot/pivot_01_anchor/pivot_01/panel_03_anchor", "pivot/pivot_02_anchor/pivot_02/panel_04_anchor",
    "pivot/pivot_02_anchor/pivot_02/panel_05_anchor", "pivot/pivot_03_anchor/pivot_03/panel_06_anchor",
    "pivot/pivot_03_anchor/pivot_03/panel_07_anchor", "pivot/pivot_04_anchor/pivot_04/panel_08_anchor",
    "pivot/panel_02_anchor/panel_02_pivot",
};

// Row n begins with the reward number 2n.
void ShowWidgetRows(Place root, int first_row, int last_row, std::size_t rewards) {
  // Five rewards show row 2, which needs 4, and hide rows 3 and 4, which need 6 and 8.
  for (int row = first_row; row <= last_row; ++row)
    root[Format("pivot/pivot_{0:00}_anchor", {row})].Show(int(rewards) >= 2 * row);
}

void FillWidgetRows(SceneObject& root, const SettledItems& rewards, PackRewards::Paths panels = WIDGET_PANELS) {
  PackRewards::FillPackRewards(root, rewards, panels, {}, "pivot/panel_02_anchor");
  // Row 1 is not in the range, so its visibility is left alone here.
  ShowWidgetRows(root, 2, 4, rewards.size());
}

// The crossed-out price and the discount tag hide themselves when there is nothing to show, so
// this plate also suits an offer without a discount.
class UIOfferWidgetSale final : public UIOfferWidgetBase {
  void DoInit() override {
    SetupTitle();
    SetupTimer();
    SetupOldPrice();
    SetupDiscount();
    SetupPurchaseButton();
    FillWidgetRows(*root, MergeItems(offer->GetGoods()));
  }
};

// Polls for a change of the interval's bonus while the plate is on show. A refill replaces the
// offer, the rewards and the tag; the title, price texts and timer stay as DoInit set them.
class UIOfferWidgetDecreasingBonus final : public UIOfferWidgetBase {
 public:
  // The clock runs out only with the offer, not with each interval of its bonus.
  void Update() override {
    const SpecialOfferForYouDecreasingBonus& bonus = decreasing_bonus();
    // When the bonus goes from 30 to 20 the values differ once; the refill stores 20, which stops
    // further refills. After the full time is over nothing is refilled, and the timer's callback
    // replaces the plate.
    if (bonus.GetOfferFullTimeLeft() > 0 && bonus.GetIntervalBonus() != shown_bonus) UpdateIntervalRewards();
  }

 private:
  void DoInit() override {
    SetupTitle();
    SetupOldPrice();
    SetupTimer();
    SetupPurchaseButton();
    UpdateIntervalRewards();
  }

  void UpdateIntervalRewards() {
    WidgetPanels panels = WIDGET_PANELS;
    // This plate has its ninth place inside row 4, so only the last path differs from the common
    // list.
    panels.back() = "pivot/pivot_04_anchor/pivot_04/panel_09_anchor";
    // Fetched again before the goods are read. The buy button and the statistics read this same
    // field, so what is sold and reported matches the rewards on the plate.
    offer = special_offer->GetBillingOffer();
    FillWidgetRows(*root, MergeItems(offer->GetGoods()), panels);
    shown_bonus = decreasing_bonus().GetIntervalBonus();
    // A bonus of 20 puts "+20%" on the second line; 0 passes an empty text, which hides the tag.
    SetupTag(shown_bonus == 0 ? "" : Format("{0}\n+{1}%", {L::T("Бонус!"), shown_bonus}));
  }

  const SpecialOfferForYouDecreasingBonus& decreasing_bonus() const {
    // A cast to a reference throws std::bad_cast on a mismatch, so the config must pair this
    // widget type with a decreasing bonus offer.
    return dynamic_cast<const SpecialOfferForYouDecreasingBonus&>(*special_offer);
  }

  std::uint32_t shown_bonus = 0;  // in percent
};

class UIOfferWidgetDress final : public UIOfferWidgetBase {
  void DoInit() override {
    SetupTitle();
    SetupTimer();
    SetupBestPrice();
    SetupPurchaseButton();
    // Rows are counted from the list that ExcludeDress returns, so what it takes out does not open
    // a row.
    FillWidgetRows(*root, ExcludeDress(MergeItems(offer->GetGoods()), *G::self->conf));
  }
};

class UIOfferWidgetSofa final : public UIOfferWidgetBase {
  void DoInit() override {
    SetupTitle();
    SetupTimer();
    SetupBestPrice();
    SetupOldPrice();
    SetupPurchaseButton();
    SettledItems rewards = MergeItems(offer->GetGoods());
    // Money moves to the front and both groups keep their own order: box, coins, hammer becomes
    // coins, box, hammer. The merged list is a local copy, so the offer's goods stay as they are.
    std::ranges::stable_partition(rewards, [](const ItemAmount& item) { return IsMoney(item.proto_id); });
    FillWidgetRows(*root, rewards);
  }
};

class UIOfferWidgetGoldenTree final : public UIOfferWidgetBase {
  void DoInit() override {
    SetupTitle(L::T("Золотое дерево"));
    SetupTimer();
    SetupProfit();
    SetupOldPrice();
    SetupPurchaseButton();
    const auto goods = GoldenTreeGoods::FindIn(offer->GetGoods());
    const std::string promise =
        goods ? L::T(
                    "Получи <coin>{0} прямо сейчас и золотое дерево!\nСобирай с дерева <coin>{1} каждый "
                    "день в течение {2} дней",
                    {UIExtensions::FmtCoins(goods->coins), UIExtensions::FmtCoins(goods->daily_coins), goods->days})
              : "";
    // Written even when the goods hold no tree, since the prefab object may be in use again and
    // still carry the text of an earlier offer.
    root["pivot/message_text_container_01/message_text_01"].Write(promise);
    // Passes only the first panel path and does not touch the rows, unlike the plates that use
    // FillWidgetRows.
    PackRewards::FillPackRewards(*root, MergeItems(offer->GetGoods()), PackRewards::Paths(WIDGET_PANELS).first(1));
  }
};

class UIOfferWidgetGoldenBox final : public UIOfferWidgetBase {
  void DoInit() override {
    SetupTitle(L::T("Золотой резерв!"));
    SetupTimer();
    SetupPurchaseButton();
    // The coin amount goes straight into the first panel's text, without PackRewards.
    root["pivot/panel_01_anchor/panel_01_pivot/text"].Write(UIExtensions::FmtCoins(offer->GetCoins()));
  }
};

// Splits the goods in two: a booster box gets a button with a tooltip, and the other rewards go to
// ordinary panels. The plate has one such button, and it serves the first box found.
class UIOfferWidgetTreasury final : public UIOfferWidgetBase {
  void DoInit() override {
    SetupTitle(L::T("Сокровища особняка Грин"));
    SetupTimer();
    SetupPurchaseButton();
    const SettledItems goods = offer->GetGoods();
    const auto box = std::ranges::find_if(goods, BoxOf);
    const bool has_box = box != goods.end();
    SetupRewardSlots(goods, has_box);
    const Place button = root["pivot/pivot_01_anchor/pivot_01/panel_02_anchor/panel_02/box_btn"];
    // Two parents above box_btn is panel_02_anchor, so the whole panel appears or disappears with
    // the box.
    button->Parent()->Parent()->SetActive(has_box);
    if (has_box) SetupBoxIcon(button, *BoxOf(*box));
  }

  // Gives null for a reward of another kind, which lets the same function serve as the test in
  // find_if and erase_if.
  static const ProtoBoosterBox* BoxOf(const ItemAmount& reward) {
    return dynamic_cast<const ProtoBoosterBox*>(UIRewardUtils::GetConf(reward));
  }

  // A box takes the second panel's place.
  void SetupRewardSlots(const SettledItems& goods, bool has_box) {
    static constexpr const char* PANELS[] = {
        "pivot/pivot_01_anchor/pivot_01/panel_01_anchor", "pivot/pivot_01_anchor/pivot_01/panel_03_anchor",
        "pivot/pivot_02_anchor/pivot_02/panel_03_anchor", "pivot/pivot_02_anchor/pivot_02/panel_04_anchor",
        "pivot/pivot_02_anchor/pivot_02/panel_05_anchor"};
    SettledItems others = goods;
    std::erase_if(others, BoxOf);
    std::vector<SceneObject*> panels;
    for (const char* path : PANELS) panels.push_back(root.Find(path));
    if (has_box) {
      // Entry 1 is hidden and dropped, so the second ordinary reward moves on to the first panel
      // of pivot_02.
      if (panels[1]) panels[1]->SetActive(false);
      panels.erase(panels.begin() + 1);
    }
    // Absent panels are dropped only now, because removing them earlier would shift the entry at
    // index 1.
    std::erase(panels, nullptr);
    PackRewards::Fill(others, panels, {.replace_gold_icon = true});
    // Counts all goods, the box included. With a box, coins and a hammer, the hammer lands in this
    // second row, though only two rewards are ordinary; counting those would hide it.
    if (const Place row = root.Find("pivot/pivot_02_anchor")) row.Show(goods.size() >= 3);
  }

  void SetupBoxIcon(Place button, const ProtoBoosterBox& box) {
    // The handler keeps a reference to box and a pointer to this widget, so both must live as long
    // as the button can be pressed.
    button.OnPress([this, button, &box] { ShowBoxTooltip(button, box); });
    button.Show();
    const Place looks = button["image"];
    looks.Show();
    // With four children the pictures are 1 to 3, so icon 0 becomes 1 and icon 9 becomes 3. The
    // image needs at least two children, because std::clamp requires an upper bound not below the
    // lower one.
    const int picture = std::clamp(int(box.icon), 1, looks->ChildCount() - 1);  // the first is the mark
    for (int i = 0; i < looks->ChildCount(); ++i)
      looks->Child(i).SetActive(looks->Child(i).Name() == "mark" || i == picture);
  }

  void ShowBoxTooltip(const SceneObject& button, const ProtoBoosterBox& box) {
    // Init sets root to plate_anchor/plate_anim/plate, so two parents up is plate_anchor, which
    // holds the tooltip.
    const Place anchor = *root->Parent()->Parent();
    const Place tooltip = anchor["gift_message_bonus"];
    UIWidgetRewardHintPopup::FillSlots(tooltip["gifts_message_anim/plate_01"],
                                       RewardUtils::GetAllUniqueItems(box.reward), std::nullopt);
    // The button's position is converted to the anchor's space, in which its child the tooltip is
    // placed. Only x is set, so the tooltip lines up with the button and keeps its own height.
    UIExtensions::SetX(tooltip, anchor->transform.PointToLocal(button.transform.Position()).x);
    UIWidgetRewardHintPopup::Of(tooltip).Show();
  }
};

class UIOfferWidgetGvntProlong final : public UIOfferWidgetBase {
  void DoInit() override {
    const auto& conf = dynamic_cast<const ConfSpecialOfferGvntProlong&>(*special_offer->conf);
    // May find no event, and the title then goes without the event's name.
    const GvntBase* const gvnt_base = G::self->gvnt_hub->FindAvailable(conf.gvnt_type);
    SetupTitle(gvnt_base ? Format("{0}\n{1}", {L::T("Продление события"), gvnt_base->GetTitle()})
                         : L::T("Продление события"));
    SetupTimer();
    SetupPurchaseButton();
    root["pivot/pivot_01_anchor/pivot_01/panel_01_anchor/panel_01/text"].Write(
        fmt::FmtIntervalApprox(conf.prolong_duration));
    const std::int64_t more = SpecialOfferGvntProlong::MorePercent(conf);
    const Place panel = root["pivot/pivot_02_anchor/pivot_02/panel_02_anchor/panel_02"];
    panel["text"].Write(Format("+{0}%", {more}));
    // At 25 the panel reads "+25%"; at 0 it is hidden, so the "+0%" just written is not seen.
    panel.Show(more != 0);
  }
};

}  // namespace

// Each call adds a new component to the object, so an earlier one has to be removed first, as
// UIOfferWidget::Clear does. A new enum value needs its own case here; until it has one, the
// result is null and the bank passes over its candidates.
UIOfferWidgetBase* UIOfferWidgetBase::CreateUIOfferWidget(UIBankWidgetType type, SceneObject& object) {
  switch (type) {
    case UIBankWidgetType::Sale: return &object.Add<UIOfferWidgetSale>();
    case UIBankWidgetType::Dress: return &object.Add<UIOfferWidgetDress>();
    case UIBankWidgetType::Sofa: return &object.Add<UIOfferWidgetSofa>();
    case UIBankWidgetType::GoldenTree: return &object.Add<UIOfferWidgetGoldenTree>();
    case UIBankWidgetType::GoldenBox: return &object.Add<UIOfferWidgetGoldenBox>();
    case UIBankWidgetType::Treasury: return &object.Add<UIOfferWidgetTreasury>();
    case UIBankWidgetType::GvntProlong: return &object.Add<UIOfferWidgetGvntProlong>();
    case UIBankWidgetType::DecreasingBonus: return &object.Add<UIOfferWidgetDecreasingBonus>();
    default: return nullptr;
  }
}

}  // namespace game
