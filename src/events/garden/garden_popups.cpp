/*
 * Fills the garden's windows with texts and wires their buttons, most of which simply close the
 * window. The congratulation is the exception: it is a small state machine on its Animator, where
 * taps set the closing triggers and SafeUpdate, on finding the closed state, either opens the
 * reward or closes the window. Its fields are read in SafeStart, so the opener must have set them
 * by then. The new-pot window hands its purchase back through on_ok, and the time-boost window
 * turns its closing into a flight to the pot.
 */
#include "events/garden/garden_popups.h"

#include <algorithm>
#include <utility>

#include "common/fmt.h"
#include "common/l.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/garden/ui_gvnt_growing_plants.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/windows/gvnt_windows.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "script/nodes/animation_event_listener.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

constexpr const char* WELCOME = "flower_fest_welcome_pivot/flower_fest_welcome_anim";
// Both the stock label and the icons that OnTap sends flying are looked up under this path.
constexpr const char* COUNTER = "ui_safe_area/top_panel_anchor/top_panel_anim/pivot/flower_counter/plate";
constexpr NameHash OPENED_REWARD{"opened_reward"};

}  // namespace

void UIGvntGrowingPlantsWelcome::SafeStart() {
  const Place panel = Part(WELCOME);
  panel["title/text"].Write(base_gvnt->GetTitle());
  panel["bottom_message_container/text_enter"].Write(base_gvnt->texts.welcome_description());
  panel["green_btn/image/text"].Write(L::T("Играть"));
  for (const char* button : {"close_btn", "green_btn"}) panel[button].OnPress([this] { CloseSelf(); });
  GvntWindows::ShowTimeLeft(panel["time_counter/text"], *base_gvnt, [this] { CloseSelf(); });
  GvntExtensions::PostponeReminder(*base_gvnt);
}

bool UIGvntGrowingPlantsWelcome::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntGrowingPlantsInfo::SafeStart() {
  const Place panel = Part("pivot_anchor/pivot_anim");
  const Place button = panel["continue_btn_anchor/continue_btn_anim/continue_btn"];
  MakeContinueButton(button, [this] { CloseSelf(); });
  panel["level_icon_anchor/text_02"].Write(L::T("Проходите уровни"));
  panel["quest_icon_anchor/text_01"].Write(L::T("Декорируйте комнату"));
  panel["seed_plate_anchor/text_03"].Write(L::T("Получайте семена"));
  panel["flower_plate_anchor/text_03"].Write(L::T("Собирайте урожай"));
  panel["flower_pivot/flower_anim/text"].Write(base_gvnt->texts.growing_plants_info_text());
  panel["bottom_text"].Write(L::T("Соберите всю коллекцию декора, чтобы получить дополнительную награду!"));
}

bool UIGvntGrowingPlantsInfo::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntGrowingPlantsGrownCongrats::SafeStart() {
  // The reference cast throws std::bad_cast for an event of another family, so the window can be
  // opened for growing plants only.
  gvnt = &dynamic_cast<const GvntGrowingPlantsBase&>(*base_gvnt);
  Part("ui_safe_area/title_txt").Write(L::T("Поздравляем!"));
  Part("message_text").Write(gvnt->texts.growing_plants_grown_congrats_description());
  MakeContinueButton(Part("continue_btn_anchor/continue_btn"), [this] { OnTap(); });
  // total_flowers covers flower and card together, and the card's share is its level: a total of 5
  // with a card of level 2 writes x3 here and lights two stars in SetupCard.
  Part("reward_container/flower/reward_counter/text").Write("x" + std::to_string(total_flowers - card.level));
  flowers_counter = &UIExtensions::MakeStockCounter(Part(COUNTER)["text_counter"], gvnt->GetPlantResource());
  // The cast comes before the minus because total_flowers is unsigned: negated as it is, 3 would
  // turn into 4294967293 instead of -3. The offset holds the new flowers back until CountUp runs.
  flowers_counter->offset = -std::int64_t(total_flowers);
  SetupCard();
  const Place flowers = Part("flower_container");
  SetActiveAllChildren(flowers, false);
  // The pictures must stand in the order of the enum, starting from Orange. With three pictures, a
  // kind that is 3 past Orange is clamped to index 2. The container needs at least one child,
  // since std::clamp requires its low bound not to exceed the high one.
  const std::int32_t picture = std::int32_t(flower) - std::int32_t(EnumGvntFlower::Orange);
  flowers->Child(std::clamp(picture, 0, flowers->ChildCount() - 1)).SetActive(true);  // the maker's next kind has none
  on_animation_event = EnsureComponent<AnimationEventListner>().on_event.Subscribe(
      [this](const std::string& name) { OnAnimationEvent(name); });
  // SafeUpdate calls CloseSelf when the Animator has already reached the closed state, so the
  // window gets its own closing playback here.
  anims->AnimationClose = UIAnimHelper::Playback(NameHash(0u));
  anims->helper->block_input = false;
}

void UIGvntGrowingPlantsGrownCongrats::SetupCard() {
  decor = &gvnt->hub.configs->Get<ProtoFestiveDecor>(card.decor_id);
  const Place plate = Part("reward_container/card/plate");
  plate["text"].Write(decor->name());
  plate["card_image_container/icon"].Draw(decor->showcase_icon, SpriteFit::PreserveHeight);
  const Place stars = plate["flower_counter"];
  // A level of 2 turns on children 0 and 1 and turns off the rest; a level above the number of
  // children lights them all.
  for (std::int32_t i = 0; i < stars->ChildCount(); ++i) stars->Child(i).SetActive(std::uint32_t(i) < card.level);
  for (const char* mark : {"mark_panel", "new_panel"}) plate[mark].Show(is_new);
  plate["new_panel/new_text"].Write(L::T("New!"));
  Part("reward_container/card").OnPress([this] {
    // Set before OnTap, because the preview opens only later, in OnClose. The flag stays set even
    // if OnTap ignores this tap during a transition.
    preview_card = true;
    OnTap();
  });
}

// The flower first, then its reward; what is new flies to the counter.
void UIGvntGrowingPlantsGrownCongrats::OnTap() {
  auto& animator = EnsureComponent<Animator>();
  if (reward_shown) return;
  // A tap counts in the two resting states alone: in the opened one it closes the flower, in
  // OPENED_REWARD it closes the reward. Taps during a transition fall through without effect, so
  // no trigger is set early.
  if (animator.IsIn(UIAppearAnimations::StateOpened)) return animator.SetTrigger("close");
  if (!animator.IsIn(OPENED_REWARD)) return;
  animator.SetTrigger("close_reward");
  for (const char* icon : {"flower_icon_card", "flower_icon"})
    Part(COUNTER)[icon].As<CoinsFlightAnimation>().FireAndForget();
  // Tells SafeUpdate that the next closed state is the final one, and makes OnTap ignore further
  // taps.
  reward_shown = true;
}

void UIGvntGrowingPlantsGrownCongrats::SafeUpdate() {
  auto& animator = EnsureComponent<Animator>();
  if (!animator.IsIn(UIAppearAnimations::StateClosed)) return;
  // The closed state is reached twice: after the flower, when the reward is still to open, and
  // after the reward, when the window can go.
  reward_shown ? CloseSelf() : animator.SetTrigger("open_reward");
}

void UIGvntGrowingPlantsGrownCongrats::OnAnimationEvent(const std::string& name) {
  if (name == "start_fly_counter_flowers") {
    Sound::PlayOnceAt("sound/ui/getting_extra_moves");
    flowers_counter->ANIM_TIME = 0.7f;
    flowers_counter->hide_zero = true;
  } else if (name == "finish_fly_counter_flowers") {
    // The count starts at the finish event rather than at the start, so that the number grows once
    // the flowers have arrived.
    StartRoutine(AnimatedStockCounterLabel::CountUp(flowers_counter, 0.5f));
  }
}

bool UIGvntGrowingPlantsGrownCongrats::OnAndroidBack() {
  OnTap();
  return true;
}

void UIGvntGrowingPlantsGrownCongrats::OnClose() {
  UIGvntBase::OnClose();
  // The exchange clears the flag, so a repeated OnClose would not open the preview again.
  if (std::exchange(preview_card, false)) CardPreview();
}

// CardPreview opens the card in the garden's place.
void UIGvntGrowingPlantsGrownCongrats::CardPreview() {
  Configs& configs = *gvnt->hub.configs;
  const auto& shop = configs.Get<ConfGvntDecorShop>(gvnt->GetShopId());
  // Captures the event and not this: the callback is handed to another window while this one is
  // closing.
  const auto not_enough = [event = base_gvnt] { event->ui_actions.NotEnoughResources(1); };
  UIFestiveDecorBuy::Open(*base_gvnt, *decor, std::uint32_t(shop.currency), 0, gvnt->progress(),
                          GvntExtensions::PlaceOfSeenMark(*gvnt, configs, decor->id),
                          GvntWindows::ReturnToShop(*gvnt, false), not_enough);
  UI::Close<UIGvntGrowingPlants>({.state_mask = UI::Open});
}

void UIGvntGrowingPlantsNewPot::SafeStart() {
  Part("pivot/close_btn").OnPress([this] { CloseSelf(); });
  Part("pivot/title/text").Write(base_gvnt->texts.new_pot_title());
  Part("pivot/text").Write(base_gvnt->texts.new_pot_description());
  Part("pivot/green_btn_anchor/green_btn/image/text").Write(std::to_string(cost));
  Part("pivot/green_btn_anchor/green_btn").OnPress([this] {
    // The exchange empties on_ok before calling it, so a second press finds nothing to buy. An
    // unset on_ok just closes the window.
    if (const auto buy = std::exchange(on_ok, nullptr)) buy();
    CloseSelf();
  });
}

bool UIGvntGrowingPlantsNewPot::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntGrowingPlantsPotTimeBoost::Open(SceneObject* pot, std::uint32_t ad_seconds_boost) {
  // The window opens asynchronously, so the pot is held in a Ref, and Dismiss tests that Ref
  // before using it.
  const auto init = [pot = Ref<SceneObject>(pot), ad_seconds_boost](UIGvntGrowingPlantsPotTimeBoost& window) {
    window.pot = pot;
    window.ad_seconds_boost = ad_seconds_boost;
  };
  UI::OpenAsync<UIGvntGrowingPlantsPotTimeBoost>({.init = init}).Forget();
}

void UIGvntGrowingPlantsPotTimeBoost::Start() {
  Part("time_counter_anchor/time_counter_anim/text_counter").Write("-" + fmt::FmtIntervalHuman(ad_seconds_boost));
}

void UIGvntGrowingPlantsPotTimeBoost::Dismiss() {
  // A click, the background and the back key all lead here, and the flag lets just the first of
  // them start the flight.
  if (std::exchange(is_dismissed, true)) return;
  if (pot) {
    UIRewardUtils::Flight way;
    way.notify_target = false;
    way.targets = {&AddComponentOnce<RewardsFlightTargetSimple>(*pot)};
    const std::vector<SceneObject*> clock{Part("time_counter_anchor/time_counter_anim/time_icon")};
    // The flight is played as the closing animation, so it has to be assigned before CloseSelf.
    // The default SettledItem stands beside the single clock icon; no reward is granted here.
    anims->AnimationClose =
        UIAnimHelper::Playback(RunnableNode(UIRewardUtils::BuildRewardsFlightScript(clock, {SettledItem()}, way)));
    anims->can_block_other_uis = false;
  }
  CloseSelf();
}

bool UIGvntGrowingPlantsPotTimeBoost::OnAndroidBack() {
  Dismiss();
  return true;
}

}  // namespace game
