/*
 * Runs the calendar's window, from laying out the strip of days to buying a gift and telling
 * flying rewards where to land. Show hands the mesa to the window, and Start then fills the
 * header, replay, timer, slots and podium before it scrolls to the day that matters. A press on a
 * slot ends in OnTryPurchaseItem, which buys through the gameplay at once and plays the flight of
 * the currency afterwards. A Motion travels with such animations and keeps replayed events waiting
 * until its last holder is gone.
 */
#include "minievents/advent/ui_mesa_advent.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/easing.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/scene/scene.h"
#include "minievents/advent/ui_mesa_advent_side_windows.h"
#include "progression/inventory/limits.h"
#include "records/events/base.h"
#include "shop/offers.h"
#include "shop/offers/kinds/special_offer_advent_buy_currency.h"
#include "shop/shop_windows.h"
#include "ui/motion/tween.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {
namespace {

constexpr const char *ITEM_OPENING_SOUND = "sound/ui/furniture_choose", *CURRENCY_ICON = "resource/icon";

// AnimateUIEvent has a branch for each of these types, so a new type needs a change in both
// places.
const UIMesaReplayWindow::Types handled_events{EnumMesaUIEvent::RewardUnlocked, EnumMesaUIEvent::MilestoneReached,
                                               EnumMesaUIEvent::DummyReward, EnumMesaUIEvent::RewardLocked};

// Null if there is no HUD or if it takes no flying rewards, because dynamic_cast passes a null on.
// Callers need one check for both cases.
IRewardsFlightTargetUI* HudTargets() {
  return dynamic_cast<IRewardsFlightTargetUI*>(UI::Find<UIIdleHudBase>());
}

}  // namespace

void UIMesaAdvent::Show(MesaAdvent& advent, const ConfUI& conf) {
  // Start reads mesa, so init has to set it. The calendar is captured by reference and must
  // outlive the opening of the window.
  UI::OpenAsync<UIMesaAdvent>(conf, {.init = [&advent](UIMesaAdvent& window) { window.mesa = &advent; }}).Forget();
}

void UIMesaAdvent::Start() {
  Part("close_btn").OnPress([this] { CloseSelf(); });
  Part("help_btn").OnPress([this] { ShowGuide(); });
  Part("title/text").Write(mesa->texts->title());
  Part("description_txt").Write(mesa->texts->main_description());
  SetupCurrency();
  SetupReplay(*mesa, handled_events);
  // Parts that were paid for, but whose flight nobody has seen, are on the dummy by now.
  if (!FindPending<MesaUIEventMilestoneReached>()) mesa->m3_gameplay->SewPaidDress();
  InitTimer();
  InitShopItemsSlots();
  // Made after the chance to sew paid parts above, so that the podium starts from the progress
  // that includes them.
  podium = std::make_unique<AdventPodium>(*this, Part("podium"), mesa->m3_gameplay->dummy_progress);
  StartRoutine(ScrollToFirst());
  ShowSpecialOfferUIIfNecessary();
}

// ShowSpecialOfferUIIfNecessary shows the offer at every third opening of the window.
void UIMesaAdvent::ShowSpecialOfferUIIfNecessary() {
  const LimitId openings(EnumLimit::mesa_open_ui_counter, mesa->id);
  // The counter is raised before it is read: openings 1 and 2 leave a remainder and return, and
  // opening 3 gives 3 % 3 = 0 and goes on.
  G::self->limits->IncIfNotMax(openings, mesa->hub.GetLocalTimeStamp());
  if (G::self->limits->TryGetValue(openings) % 3 != 0) return;
  // Without a running offer this opening passes with nothing shown, and the count goes on as
  // usual.
  if (SpecialOffer* const offer = SpecialOfferAdventBuyCurrency::FindRunning(*mesa)) offer->OnHUDIconClick(false);
}

void UIMesaAdvent::SetupCurrency() {
  const std::uint32_t currency = mesa->m3_gameplay->GetShopCurrency();
  currency_counter = &UIExtensions::MakeStockCounter(Part("resource/text"), currency);
  currency_counter->RefreshValue();
  // The amount of 1 serves just to make an item whose icon can be looked up.
  Part(CURRENCY_ICON).Draw(UIRewardUtils::GetIcon(IInventory::MakeItem(currency, 1), false), SpriteFit::FitInto);
}

void UIMesaAdvent::InitTimer() {
  const Place text = Part("time_counter/text");
  if (!mesa->IsActive()) return text.Write(L::T("Завершено"));
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(text);
  // Captures the mesa's pointer and not the window, so the time left is read from the calendar
  // itself.
  timer.Init([shown = mesa] { return shown->GetTimeLeft(); });
  // The timer sits on the text's own object, so it is switched off before the final word is
  // written there.
  timer.on_time_run_out = [timer = Ref(&timer)] {
    timer->SetEnabled(false);
    Place(timer->Owner()).Write(L::T("Завершено"));
    UI::Close<UIMesaAdventNotEnoughCurrency>();  // there is nothing to win them for
  };
}

// The layout has one group of days; there are as many as the calendar needs.
void UIMesaAdvent::InitShopItemsSlots() {
  scroll = &Part("scroll_view").As<ScrollView>();
  const Place tpl = Place(scroll->content->Owner())["items_group"];
  tpl.Hide();
  // The number of children in the template is the divisor below, so the template needs at least
  // one child.
  const int width = tpl->ChildCount(), count = int(mesa->m3_gameplay->GetShopItems().size());
  SceneObject* group = nullptr;
  for (int i = 0; i < count; ++i) {
    // With groups of 7 and 10 days, days 0 and 7 each start a group. Day 7 gives 7 / 7 + 1 = 2 for
    // the name and takes child 0 of that second group.
    if (i % width == 0) {
      group = &CloneTpl(tpl);
      group->SetName(Format("items_group_{0:00}", {i / width + 1}));
      group->SetActive(true);
      // All children are hidden first and shown one by one below, so a last group that isn't full
      // has no empty slots on view.
      SetActiveAllChildren(*group, false);
    }
    SceneObject& widget = group->Child(i % width);
    widget.SetActive(true);
    // Slots are added in the order of the days, so a position in shop_items is also the day's
    // index. Item and the scrolling rely on that.
    shop_items.push_back(std::make_unique<UIShopItem>(
        widget, i, *mesa->m3_gameplay, mesa->hub.inventory, [this, i] { OnTryPurchaseItem(i); }, lent_layouts.Adder()));
  }
}

// Returns a share of one common token. While anyone holds it, lock succeeds and later callers join
// in. When the last share is dropped, motion_ expires and HandleEvent may go on. The char is there
// just to be counted.
UIMesaAdvent::Motion UIMesaAdvent::BeginAnimation() {
  Motion motion = motion_.lock();
  if (!motion) motion_ = motion = std::make_shared<char>();
  return motion;
}

// GetInitialScrollProgress looks for a day that is bought and not yet shown, then for one that can be bought, then for
// the one that comes next.
std::int32_t UIMesaAdvent::GetInitialScrollProgress() const {
  const MesaGameplayAdvent& gameplay = *mesa->m3_gameplay;
  const auto find = [&](auto test) {
    const auto found = std::ranges::find_if(shop_items, [&](const auto& item) { return test(*item); });
    return found == shop_items.end() ? -1 : std::int32_t(found - shop_items.begin());
  };
  // All three searches run before the loop, and the first that found something wins. If days 0 to
  // 2 are bought and shown, day 3 is open and day 4 is locked, the results are -1, 3 and 4, and
  // the strip goes to 3.
  for (const std::int32_t index :
       {find([&](const UIShopItem& item) { return gameplay.IsRewardPurchased(item.index) && !item.IsApplied(); }),
        find([&](const UIShopItem& item) {
          return gameplay.IsRewardUnlocked(item.index) && !gameplay.IsRewardPurchased(item.index);
        }),
        find([&](const UIShopItem& item) { return !gameplay.IsRewardUnlocked(item.index); })})
    if (index >= 0) return index;
  // Reached when every day is bought and shown, or when there are no days.
  return 0;
}

Task<void> UIMesaAdvent::ScrollToFirst() {
  co_await NextFrame{};  // the strip is laid out by then
  if (!shop_items.empty()) scroll->SetHorizontalPosition(ScrollPositionOf(GetInitialScrollProgress()));
}

// Gives the scroll position, from 0 to 1, that puts the day at the left edge of the view, or at
// the right edge if asked. With content 1000 wide, a view of 400 and a slot of 100 at 500, the
// room is 600: the left edge needs 500 / 600 = 0.83, the right one (500 + 100 - 400) / 600 = 0.33.
float UIMesaAdvent::ScrollPositionOf(std::int32_t index, bool at_the_right) const {
  const RectTransform &content = *scroll->content,
                      &slot = shop_items.at(std::size_t(index))->widget.As<RectTransform>();
  // A slot lies inside a group and not directly in the content, so its edge goes through world
  // coordinates to be measured from the content's left side.
  const Vec3 left = slot.Owner().transform.PointToWorld({slot.LocalRect().x, 0, 0});
  float x = content.Owner().transform.PointToLocal(left).x - content.LocalRect().x;
  const float view = scroll->View().Size().x, room = content.Size().x - view;
  if (at_the_right) x += slot.Size().x - view;
  // If all days fit into the view there is nothing to scroll, and dividing by the room would make
  // no sense.
  return room <= 0 ? 0 : Clamp01(x / room);
}

// The list scrolls only as far as it takes to show the day, for those before it can be bought, too.
Task<void> UIMesaAdvent::ScrollToItem(std::int32_t index, float duration) {
  const float from = scroll->HorizontalPosition();
  // Any position between the two bounds shows the whole day. With bounds 0.33 and 0.83, a strip at
  // 0 moves to 0.33, one at 0.5 stays and one at 1 goes back to 0.83. A slot must not be wider
  // than the view, or the bounds would be in the wrong order for clamp.
  const float to = std::clamp(from, ScrollPositionOf(index, true), ScrollPositionOf(index));
  for (float elapsed = 0; elapsed < duration; co_await NextFrame{}) {
    // Time is added before the strip is moved, so the last step has a share of 1 and ends exactly
    // at the goal. A duration of 0 moves nothing.
    elapsed += Scenes::Get().clock.delta;
    scroll->SetHorizontalPosition(Lerp(from, to, Ease(Easing::QuadraticEaseInOut, Clamp01(elapsed / duration))));
  }
}

void UIMesaAdvent::UpdateNextShopItem(std::int32_t index) {
  // The last day has no next one, and Item would throw for an index past the end.
  if (index + 1 < std::ssize(shop_items)) Item(index + 1).UpdateState();
}

void UIMesaAdvent::Update() {
  // Checked each frame, so the counter stops under a covering window and goes on by itself once
  // that is gone.
  currency_counter->SetEnabled(!IsCovered());
}

// IsCovered tells whether the offer of the calendar's currency or what was just won covers the window: nothing moves
// below them.
bool UIMesaAdvent::IsCovered() {
  return UI::Exists<UIConditionalReward>() || OfferIsShown();
}

void UIMesaAdvent::OnClose() {
  if (podium) podium->Dispose();  // it may close before it was set up
  UIMesaReplayWindow::OnClose();
}

void UIMesaAdvent::OnRelease() {
  // The slots were given the adder of lent_layouts, so they are destroyed before the layouts go
  // back.
  shop_items.clear();
  lent_layouts.GiveBack();
  UIMesaReplayWindow::OnRelease();
}

bool UIMesaAdvent::OnAndroidBack() {
  CloseSelf();
  return true;
}

// Buying

void UIMesaAdvent::OnTryPurchaseItem(std::int32_t index) {
  if (!mesa->IsActive()) return CloseSelf();  // its time ran out meanwhile, and its ending waits
  MesaGameplayAdvent& gameplay = *mesa->m3_gameplay;
  // Since Purchase runs before the animation, a second press on the same day during the flight
  // ends here.
  if (!gameplay.IsRewardUnlocked(index) || gameplay.IsRewardPurchased(index)) return;
  if (!gameplay.CanPurchase(index)) {
    // The window may be gone by the time this runs, so it is held by a Ref and checked.
    return mesa->ui->ShowNotEnoughCurrency([window = Ref(this)] {
      if (window) window->CloseSelf();
    });
  }
  Motion motion = BeginAnimation();  // the purchase is shown after its flight
  // The order matters: the reward of the day being bought is settled before the purchase, those of
  // the days still unbought after it. Days bought earlier keep what they have.
  Item(index).SettleReward();
  gameplay.Purchase(index);
  for (const auto& item : shop_items)
    if (!gameplay.IsRewardPurchased(item->index)) item->SettleReward();
  StartRoutine(AnimatePurchase(index, std::move(motion)));
}

// The unnamed Motion is kept in the coroutine's frame, so replayed events wait until the purchase
// animation has ended, too.
Task<void> UIMesaAdvent::AnimatePurchase(std::int32_t index, Motion) {
  const Place source = Part(CURRENCY_ICON), price = Item(index).price_icon();
  SceneObject& flying = CloneTpl(source);
  flying.SetActive(true);
  flying.SetParent(UI::flight_reward.Get());
  // Set again after the change of parent, so that the copy starts exactly over the icon.
  flying.transform.SetPosition(source->transform.Position());
  // The ratio of the sizes makes the icon land as large as the one at the price: from 100 to 50
  // wide is a scale of 0.5.
  const Vec2 from = source.As<RectTransform>().Size(), to = price.As<RectTransform>().Size();
  const InputLock lock;
  // Shared with the callback, which may outlive this coroutine. It is set even if the icon is
  // already gone, so the wait below still ends.
  const auto has_landed = std::make_shared<bool>();
  Tween::PickupReward(flying, price->transform.Position(), 2, 1, Vec3{to.x / from.x, to.y / from.y, 1},
                      [has_landed](Ref<SceneObject> icon) {
                        if (icon) icon->Destroy();
                        *has_landed = true;
                      });
  while (!*has_landed) co_await NextFrame{};
  Sound::PlayOnceAt(ITEM_OPENING_SOUND);
  co_await Item(index).PlayPurchaseAnim();
}

// Targets of flying rewards

IRewardsFlightTarget* UIMesaAdvent::GetRewardFlightDestination(const ItemAmount& reward) {
  // The podium is asked for clothes alone. If it has no place for the item, the common lookup
  // below decides, as it does for all other rewards.
  IRewardsFlightTarget* part = dynamic_cast<const ProtoClothesItem*>(UIRewardUtils::GetConf(reward))
                                   ? podium->GetClothesItemFlightTarget(reward)
                                   : nullptr;
  return part ? part : UIRewardUtils::GetUIFlightTarget(reward);
}

IRewardsFlightTarget* UIMesaAdvent::GetFlightTargetForCoins() {
  return HudTargets() ? HudTargets()->GetFlightTargetForCoins() : nullptr;
}
IRewardsFlightTarget* UIMesaAdvent::GetFlightTargetForLives(std::uint32_t proto_id) {
  return HudTargets() ? HudTargets()->GetFlightTargetForLives(proto_id) : nullptr;
}
IRewardsFlightTarget* UIMesaAdvent::GetFlightTargetForM3Boosters(std::uint32_t proto_id) {
  return HudTargets() ? HudTargets()->GetFlightTargetForM3Boosters(proto_id) : nullptr;
}
IRewardsFlightTarget* UIMesaAdvent::GetFlightTargetForStar() {
  return HudTargets() ? HudTargets()->GetFlightTargetForStar() : nullptr;
}
IRewardsFlightTarget* UIMesaAdvent::GetFlightTargetCustom(std::uint32_t proto_id) {
  // The calendar's own currency is the one custom item with a place in this window. GetOrAdd lets
  // repeated calls share one component on the icon.
  if (proto_id != mesa->m3_gameplay->GetShopCurrency()) return nullptr;
  return &Part(CURRENCY_ICON)->GetOrAdd<RewardsFlightTargetSimpleScalable>();
}

}  // namespace game
