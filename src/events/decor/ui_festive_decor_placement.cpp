/*
 * Runs the windows that put a piece of festive decor on its placeholder, after a purchase, a
 * choice or a win. Open hands the window its data, DoStart aims the stage and fills the card
 * before the subclass adds its own in SetUp, and the button leads to Apply. Confirm only notes the
 * choice in confirmed; OnClose writes it to FestiveDecorState, or refreshes the placeholder if
 * nothing was confirmed, and then OnPlaced goes on to what the opener asked for. So a choice has
 * to be confirmed before OnClose reads the flag.
 */
#include "events/decor/ui_festive_decor_placement.h"

#include <utility>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/items.h"
#include "script/nodes/flow_nodes.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/windows/failures.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/festive_decor_state.h"
#include "world/locations/object_animation.h"

namespace game {
namespace {

constexpr const char* TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim";
constexpr const char* CARD = "shop_plate_anchor/shop_plate_anim/shop_plate_02/shop_plate_container";

// Null both for an empty placeholder and for one with no ObjectAnimation among its children, so
// callers need just one check.
ObjectAnimation* FindAnimation(const Ref<DecorPlaceholderFestive>& placeholder) {
  return placeholder ? placeholder->Owner().GetInChildren<ObjectAnimation>() : nullptr;
}

}  // namespace

void UIFestiveDecorPlacement::DoStart() {
  stage.BlockTaps();
  already_owned = base_gvnt->hub.inventory->Has(decor_proto->id, 1);  // whichever way it was won
  placeholder = DecorStage::FindPlaceholder(decor_proto->slot);
  // CloseSelf comes before SetUp here, so OnClose and OnPlaced have to cope with an empty
  // placeholder and a window that was never set up.
  if (!placeholder && NeedsPlace()) return CloseSelf();
  if (placeholder) stage.FocusOn(*placeholder);
  stage.LightUp();
  Part("ui_safe_area/remove_decor_btn_anchor").Hide();
  Part("shop_plate_anchor/shop_plate_anim/shop_plate_01").Hide();
  FillCard();
  SetUp();
}

void UIFestiveDecorPlacement::SetupButton(const std::string& caption) {
  const Place button = Part("ui_safe_area/buy_btn_anchor/buy_btn_anim/buy_btn");
  button["image/buy_txt"].Write(caption);
  button.OnPress([this] { Apply(); });
}

void UIFestiveDecorPlacement::FillCard() {
  const Place card = Part(CARD);
  card["text"].Write(decor_proto->name());
  // The badge is for a piece that the player has but has not yet confirmed in a window like this;
  // Confirm sets the seen mark that takes it away.
  card["new_panel"].Show(already_owned && !progress->IsItemSeen(progress_index));
  card["new_panel/new_text"].Write(L::T("New!"));
  card["plate/mask"].Hide();
  card["plate/plate_selected/mask/icon"].Draw(decor_proto->showcase_icon, SpriteFit::PreserveHeight);
}

void UIFestiveDecorPlacement::Confirm() {
  confirmed = true;
  // The applied reward is tracked once per piece: this test must come before the mark is set, or
  // it would never be tracked. Choosing the same piece again later skips it.
  if (!progress->IsItemSeen(progress_index)) base_gvnt->TrackAppliedReward(decor_proto->id);
  progress->SetItemSeen(progress_index, true);
}

// The plates make room at once, for the buttons of the house may come back meanwhile. The next window waits until the
// piece has appeared.
void UIFestiveDecorPlacement::CloseAfterEffect(float then_seconds) {
  const ObjectAnimation* const animation = FindAnimation(placeholder);
  if (!animation || !FindAnimation(placeholder)->HaveVFX()) return;
  // Looks the animation up afresh at each poll and holds its own copy of the placeholder, so it
  // needs neither the window nor the animation found above. If no animation is left, the wait
  // ends.
  const auto is_appearing = [placeholder = placeholder] {
    const ObjectAnimation* const now = FindAnimation(placeholder);
    return now && !now->IsAtRest();
  };
  const RunnableNode effect(MakeNode<SysScript::DelegateWaitWhile>(is_appearing));
  const RunnableNode pause(MakeNode<SysScript::WaitForSec>(then_seconds));
  anims->AnimationClose = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateClose, effect, pause});
}

void UIFestiveDecorPlacement::OnClose() {
  stage.Close();
  if (placeholder) placeholder->ClearPreview();
  // A confirmed choice is stored even without a placeholder, which is how a piece bought from the
  // other house still becomes the selected one.
  if (confirmed)
    FestiveDecorState::SetSelectedDecor(decor_proto->slot, decor_proto->id, true);
  else if (placeholder)
    placeholder->Refresh(false);
  OnPlaced();
  UIGvntCompetitiveWithMarkers::OnClose();
}

void UIFestiveDecorBuy::Open(GvntBase& gvnt, const ProtoFestiveDecor& decor, std::uint32_t price_stock_id,
                             std::int64_t price, GvntProgress& progress, std::int32_t index, Action return_to_shop,
                             Action not_enough_resources) {
  // The window opens asynchronously, so the references are captured as pointers: a plain [=] would
  // copy the objects. They must outlive the opening.
  const auto init = [=, gvnt = &gvnt, decor = &decor, progress = &progress](UIFestiveDecorBuy& window) {
    window.base_gvnt = gvnt;
    window.decor_proto = decor;
    window.price_stock_id = price_stock_id;
    window.price = price;
    window.progress = progress;
    window.progress_index = index;
    window.return_to_shop = return_to_shop;
    window.not_enough_resources_action = not_enough_resources;
  };
  UI::OpenAsync<UIFestiveDecorBuy>({.init = init}).Forget();
}

void UIFestiveDecorBuy::SetUp() {
  // Shows the piece in the room before it is paid for; OnClose clears this preview whether or not
  // the player buys.
  if (placeholder) placeholder->SelectPreview(decor_proto->prefab);
  Part(std::string(TOP_PANEL) + "/backwards_btn").OnPress([this] { CloseSelf(); });
  SetupButton(already_owned ? L::T("Выбрать") : L::T("Купить"));
  ShowPrice();
}

void UIFestiveDecorBuy::ShowPrice() {
  const Place counter = Part(TOP_PANEL)["flower_counter_anchor"];
  const Place price_panel = Part(CARD)["price_panel"];
  counter.Show(!already_owned);
  price_panel.Show(!already_owned);
  // An owned piece is only chosen, so with both price parts hidden there is no counter or price to
  // fill.
  if (already_owned) return;
  const std::string icon = UIRewardUtils::GetIcon(price_stock_id, true);
  UIExtensions::MakeStockCounter(counter["flower_counter/image/text_counter"], price_stock_id);
  counter["flower_counter/image/flower_icon"].Draw(icon, SpriteFit::PreserveHeight);
  price_panel["panel/text"].Write(UIExtensions::FmtCoins(price));
  price_panel["panel/flower_icon_container/flower_icon"].Draw(icon, SpriteFit::PreserveHeight);
}

void UIFestiveDecorBuy::Apply() {
  // A second press while the window closes finds confirmed set and stops before Pay, so the price
  // is taken once. already_owned can't serve for this, as it keeps its value from DoStart. When
  // Pay fails, nothing is confirmed and the window is not closed here.
  if (confirmed || (!already_owned && !Pay())) return;
  Confirm();
  CloseAfterEffect(1);
  CloseSelf();
}

bool UIFestiveDecorBuy::Pay() {
  IInventory& inventory = *base_gvnt->hub.inventory;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntDecorPurchase>(*base_gvnt);
  event.decor_id = decor_proto->id;
  // The order counts from 1: the piece at index 0 is sent as 1.
  event.decor_order = std::uint32_t(progress_index + 1);
  GameAnalytics::EventBegin(event);
  // Spend comes before anything is granted. If it fails, the event begun above is discarded, the
  // opener's action runs, and neither the piece nor a campaign reward is given.
  if (!inventory.Spend(price_stock_id, price)) {
    GameAnalytics::DiscardPendingEvent();
    if (not_enough_resources_action) not_enough_resources_action();
    return false;
  }
  base_gvnt->TrackNewReward(decor_proto->id);
  inventory.Add(decor_proto->id, 1);
  const GvntInfo& info = base_gvnt->info;
  ConditionalRewards& campaigns = *base_gvnt->hub.conditional_rewards;
  campaigns.TryApplyGvntReward(info.type, info.id, std::uint32_t(progress_index + 1));
  // Kept in the window until OnPlaced, so the campaign's reward is shown after the piece has been
  // put in place.
  extra = campaigns.TryDequeueActivityAppliedReward(EnumActivityType::Gvnt, info.id);
  GameAnalytics::EventCommit();
  return true;
}

void UIFestiveDecorBuy::OnPlaced() {
  // Taking the action out of the field lets it run only once. With an extra reward it is handed to
  // that window instead of being called here; after DontReturnToShop it is empty.
  const Action go_on = std::exchange(return_to_shop, nullptr);
  if (extra)
    UIConditionalReward::Open(*extra, go_on);
  else if (go_on)
    go_on();
}

// Back leaves without buying, unlike in UIFestiveDecorAutoApply, where it counts as a press of the
// button.
bool UIFestiveDecorBuy::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIFestiveDecorAutoApply::Open(GvntBase& gvnt, const ProtoFestiveDecor& decor, GvntProgress& progress,
                                   std::int32_t index, Action return_action) {
  const auto init = [=, gvnt = &gvnt, decor = &decor, progress = &progress](UIFestiveDecorAutoApply& window) {
    window.base_gvnt = gvnt;
    window.decor_proto = decor;
    window.progress = progress;
    window.progress_index = index;
    window.return_action = return_action;
  };
  UI::OpenAsync<UIFestiveDecorAutoApply>({.init = init}).Forget();
}

void UIFestiveDecorAutoApply::SetUp() {
  // With the back button hidden, both the main button and Android back go through Apply.
  for (const char* part : {"backwards_btn", "flower_counter_anchor"}) Part(TOP_PANEL)[part].Hide();
  Part(CARD)["price_panel"].Hide();
  SetupButton(L::T("Поставить"));
}

void UIFestiveDecorAutoApply::Apply() {
  // Without the piece in the inventory the window still closes, but nothing is marked as seen or
  // selected.
  if (!confirmed && base_gvnt->hub.inventory->Has(decor_proto->id, 1)) Confirm();
  CloseSelf();
}

void UIFestiveDecorAutoApply::OnPlaced() {
  // OnClose has already passed its test of confirmed, so confirming here sets the seen mark but
  // does not select the piece.
  if (!confirmed && HasFailed(*window_class)) Confirm();  // or the way back would lead here again
  CloseAfterEffect(1.5f);
  Sound::PlayOnceAt("sound/ui/furniture_place");
  if (const Action go_on = std::exchange(return_action, nullptr)) go_on();
}

bool UIFestiveDecorAutoApply::OnAndroidBack() {
  Apply();
  return true;
}

}  // namespace game
