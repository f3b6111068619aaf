/*
 * Lays the steps of a treasury out as cards that wander along a row of fixed places. After a step
 * is taken, DoChangePlate lets its gifts fly, opens its box if there is one, and has MoveCards
 * shift the cards, rotate the vector and fill them anew. The vectors cards and cards_pos share an
 * index: cards[0] holds the present step, wherever its object started. Two states guard the
 * motion: is_changed turns taps away until the cards are refilled, and steps_under_way holds back
 * the idle breathing until they have settled.
 */
#include "shop/offers/windows/treasury/ui_treasury_6_slots.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "core/text/format.h"
#include "engine/base/easing.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/motion/ui_routines.h"
#include "ui/motion/vfx.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/windows/active_window.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

// The ribbons, the last card's appearance and the return of the breathing are timed by this, too,
// so they stay in step with the cards when it changes.
constexpr float MOVE_TIME = 1;
constexpr float NEXT_CARD_AFTER = 1 / 15.0f;

}  // namespace

// Runs before the first fill, which needs the cards. The places of the cards and of the row are
// read here while nothing has moved; later positions are reckoned from them.
void UITreasury6Slots::Init() {
  for (int i = 1; i <= PlatesAmount(); ++i) {
    cards.emplace_back(Part(Format("{0}/plate_0{1}_anchor", {PlatesRoot(), i})));
    cards_pos.push_back(cards.back()->transform.LocalPosition());
  }
  idle_events = AddComponentOnce<AnimationEventListner>(Owner()).on_event.Subscribe(
      [this](const std::string& name) { OnIdleEvent(name); });
  ribbons_conveyor = std::make_unique<RibbonsConveyor>(Part("offer_treasury_anchor/offer_treasury_anim/ribbons"),
                                                       [this] { return GetActiveCardsAmount(); });
  ribbons_conveyor->TryHideRibbonsItems();
  row_pos = Row()->transform.LocalPosition();
  Row()->transform.SetLocalPosition(CentredRow());
}

Place UITreasury6Slots::Row() {
  return Part("offer_treasury_anchor/offer_treasury_anim");
}

// CentredRow is the place of the row in which the cards that are left stand in the middle.
Vec3 UITreasury6Slots::CentredRow() const {
  // The cards that are left fill the places from the first one on, so the row shifts by half a
  // place for each empty one. With places 200 apart and four of six cards left, that is 100 * 2 =
  // 200. It takes at least two places to measure the distance.
  const float half_a_place = (cards_pos[1].x - cards_pos[0].x) / 2;
  return row_pos + Vec3{half_a_place * float(PlatesAmount() - GetActiveCardsAmount()), 0, 0};
}

int UITreasury6Slots::GetActiveCardsAmount() const {
  return int(std::min(cards.size(), GetRewards().size()));
}

void UITreasury6Slots::FillCurrentRewards(Place) {
  // Steps is a span, so this keeps a view of the steps and no copy. DoChangePlate needs the view
  // to show the taken step again after its box.
  current_rewards = GetRewards();
  FillRewards(current_rewards);
}

void UITreasury6Slots::FillRewards(Steps steps) {
  for (std::size_t i = 0; i < cards.size(); ++i) {
    cards[i]->SetActive(i < steps.size());
    if (i < steps.size()) SetupPlate(*cards[i], int(i), steps);
  }
}

// The index is the place in the row, not the number in the card's name. It decides on the colour
// and on what the button does, so a card has to be set up again after it has moved.
void UITreasury6Slots::SetupPlate(Place card, int index, Steps steps) {
  FillPlate(card, steps[std::size_t(index)]);
  SetupButton(card, index);
  AnimatorOf(card).Play(index == 0 ? "pink_opened" : "beige_opened");
}

void UITreasury6Slots::Show() {
  if (auto* active = UI::GetActiveWindow(*this)) active->meta.has_background_tint(true);
  UI::RollbackBackgroundTint();
  anims->helper->animator->SetTrigger("new_reward");
}

void UITreasury6Slots::OnIdleEvent(const std::string& name) {
  constexpr std::string_view PREFIX = "start_scale_";
  int card = 0;
  // An event "start_scale_3" makes the third card in the present order breathe, cards[2]. If no
  // number follows the prefix, card stays 0 and the range check below drops it.
  if (steps_under_way > 0 || !name.starts_with(PREFIX)) return;
  std::from_chars(name.data() + PREFIX.size(), name.data() + name.size(), card);
  if (card >= 1 && card <= int(cards.size()))
    AnimatorOf(*cards[std::size_t(card - 1)], "plate_anim").SetTrigger("scale");
}

// A step is taken

Task<void> UITreasury6Slots::DoChangePlate() {
  // Set before the first wait, so that a second tap can't claim the next step while this one is
  // still flying.
  is_changed = true;
  ++steps_under_way;
  co_await DoFlightIcons();
  FlightRewards& taken = *cards.front()->Get<FlightRewards>();
  const bool has_box = taken.lockbox != nullptr;
  if (has_box) co_await DoFlightLockbox(taken);
  // Asked after the flight and the box, so the last gifts are seen, too. On this way is_changed
  // stays true and the closing window takes no more claims.
  if (CheckPurchases()) {
    UI::OpenAsync(WindowClass::Named("UITreasuryEnd")).Forget();
    CloseSelfImmediately();
    co_return;
  }
  const InputLock lock;
  if (has_box) {
    FillRewards(current_rewards);  // the card that was taken still shows its gift as it goes
    co_await DoShow(0);
  }
  co_await MoveCards();
  // The cards are refilled by now but still gliding, so the next step may begin before this one
  // has settled. That is why steps_under_way is a count and not a flag.
  is_changed = false;
}

Task<void> UITreasury6Slots::DoFlightIcons() {
  FlightRewards& icons = *cards.front()->Get<FlightRewards>();
  if (icons.slots.empty()) co_return;
  const auto make_flight = [&icons] {
    return UIRewardUtils::BuildRewardsFlightToAlphaScript(icons.slots, 0, 0.1f, 2.5f);
  };
  co_await LetIconsFly(icons, make_flight);
}

Task<void> UITreasury6Slots::DoFlightLockbox(FlightRewards& box) {
  const std::function<void()> at_take_off = [this] { Hide(); };
  const std::function<void()> at_the_end = [] {};  // it shows itself again with the next step
  co_await OpenLockbox(box, at_take_off, at_the_end);
}

// The cards move up, one shortly after the other. The first goes round to the end.
Task<void> UITreasury6Slots::MoveCards() {
  const Place first_card = cards[0], second_card = cards[1];
  // With no card to move, LetCardsBreatheAgain won't run, so the count is lowered here.
  if (!first_card->IsActive()) co_return --steps_under_way, void();
  const Ref<Animator> first_anim = &AnimatorOf(first_card, "plate_anim");
  first_card["plate_anim/plate_anchor/btn"].Hide();
  first_anim->SetTrigger("close");
  StartRoutine(FirstSlotDisappearanceAnim(first_card));
  if (second_card->IsActive()) StartRoutine(SecondSlotUnlockAnim(second_card, first_card));
  // The card at index i goes to place i - 1. The turn after the last index stands for the first
  // card: with six cards, 1 to 5 go to places 0 to 4, then card 0 goes to place 5.
  for (std::size_t i = 1; i <= cards.size(); ++i) {
    const bool goes_round = i == cards.size();
    const Place card = goes_round ? first_card : Place(cards[i]);
    if (!card->IsActive()) continue;
    if (goes_round) {
      // The first card must be closed before it jumps, or the jump would be seen. It is set down
      // one place before the last and glides into the last one.
      co_await UIRoutines::WaitAnimatorMoveTo("card_closed", first_anim, {});
      card->transform.SetLocalPosition(cards_pos.back() - Vec3{cards_pos[1].x - cards_pos[0].x, 0, 0});
    } else {
      StartRoutine(TrackSlotRibbonsControllerEvents(int(i)));
    }
    StartRoutine(MoveCard(card, cards_pos[i - 1]));
    co_await Seconds{NEXT_CARD_AFTER};
  }
  Sound::PlayOnceAt("sound/ui/booster_fly");
  // The order has to change before the fill, which gives steps to cards by index. If fewer steps
  // than cards are left, the taken card, now the last, is turned off.
  std::rotate(cards.begin(), cards.begin() + 1, cards.end());
  FillCurrentRewards(Part(PlatesRoot()));
  if (cards.back()->IsActive()) StartRoutine(LastCardAppearanceAnim(cards.back()));
  StartRoutine(LetCardsBreatheAgain());
}

Task<void> UITreasury6Slots::MoveCard(Ref<SceneObject> card, Vec3 to) {
  const Vec3 from = card->transform.LocalPosition();
  const auto move = [=](float t) {
    if (card) card->transform.SetLocalPosition(Lerp(from, to, Ease(Easing::ElasticEaseInOut, Clamp01(t))));
  };
  co_await UIExtensions::DoAnimateNumber(MOVE_TIME, 0, 1, move);
}

Task<void> UITreasury6Slots::LetCardsBreatheAgain() {
  // If a second step starts during this wait, the count is 2 and falls to 1 here, so the breathing
  // stays off until that step has settled as well.
  co_await Seconds{MOVE_TIME};
  StartRoutine(MoveCard(Row().Get(), CentredRow()));
  --steps_under_way;
}

Task<void> UITreasury6Slots::TrackSlotRibbonsControllerEvents(int place) {
  const auto& groups = RibbonsConveyor::GroupsOf(place);
  for (const std::string_view group : groups) {
    ribbons_conveyor->OnAnimationEvent(group);
    // The groups share the time of one move: four of them would follow each other at 0.25 seconds.
    co_await Seconds{MOVE_TIME / float(groups.size())};
  }
}

Task<void> UITreasury6Slots::FirstSlotDisappearanceAnim(Ref<SceneObject> card) {
  co_await WaitAnimatorEvent(&AnimatorOf(*card, "plate_anim"), "start open_mark anim on first card");
  AnimatorOf(*card, "plate_anim/plate_anchor/mark_icon_anchor").Play("open");
  ribbons_conveyor->OnAnimationEvent(RibbonsConveyor::GroupsOf(0).front());
}

Task<void> UITreasury6Slots::SecondSlotUnlockAnim(Ref<SceneObject> card, Ref<SceneObject> first_card) {
  // The closing animation of the first card sets the pace for the second. Its two events must come
  // in the order of the waits, as the second is listened for after the first has arrived.
  const Ref<Animator> first_anim = &AnimatorOf(*first_card, "plate_anim");
  co_await WaitAnimatorEvent(first_anim, "recolore_second_card");
  AnimatorOf(*card).SetTrigger("beige_to_pink");
  co_await WaitAnimatorEvent(first_anim, "start unlock anim on second card");
  const Ref<Animator> lock = &AnimatorOf(*card, "plate_anim/plate_anchor/btn/image/progress_locked_tag");
  lock->Play("unlock");
  co_await UIRoutines::WaitAnimatorMoveTo("closed", lock, {});
  lock->Owner().SetActive(false);
}

Task<void> UITreasury6Slots::LastCardAppearanceAnim(Ref<SceneObject> card) {
  AnimatorOf(*card, "plate_anim").SetTrigger("open");
  // The gifts present themselves halfway through the move. The card was refilled before this
  // routine started, so its slots are those of the new step.
  co_await Seconds{MOVE_TIME / 2};
  for (SceneObject* slot : card->Get<FlightRewards>()->slots) {
    AnimatorOf(*slot).Play("presentation");
    if (SceneObject* effect = slot->Find("presentation_vfx")) effect->SetActive(true);
  }
}

}  // namespace game
