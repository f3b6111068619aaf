// The step by which the row of a treasury moves on: the rewards of the plate that was taken fly to the player, a box
// among them is opened, the plate collapses, the next one slides in, and the second loses its lock.
#include "common/object_tree.h"
#include "engine/base/easing.h"
#include "engine/canvas/rect_transform.h"
#include "script/nodes/animation_event_listener.h"
#include "script/nodes/flow_nodes.h"
#include "shop/offers/windows/treasury/ui_treasury_base.h"
#include "shop/offers/windows/treasury/ui_treasury_lockbox.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/motion/ui_routines.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

// Waits until script_tasks as a whole is idle, so other scripts running there prolong the wait
// too.
Task<void> WaitForScripts() {
  const auto are_done = [] { return !G::self->script_tasks->IsBusy(); };
  co_await Until{are_done};
}

}  // namespace

// is_changed stays true through all the waits and falls only when the row is about to be refilled;
// on the way out through ShowTheEnd it is left true. Without a first plate the rewards part is
// skipped, and the row still collapses and refills.
Task<void> UITreasuryBase::DoChangePlate() {
  is_changed = true;
  if (first) {
    Animator& mark = AnimatorOf(*first, "plate_anim/plate_anchor/mark_icon_anchor");
    FlightRewards& rewards = *first->Get<FlightRewards>();
    // The icons go before the box: DoFlightIcons hides the window only if there are slots, and
    // DoFlightLockbox relies on that to know whether it must hide the window itself.
    co_await DoFlightIcons();
    if (rewards.lockbox) co_await DoFlightLockbox(rewards);
    first["plate_anim/plate_anchor/btn"].Hide();
    co_await DoShow(0.4f);
    co_await Seconds{0.2f};
    mark.Play("open");
    co_await UIRoutines::WaitAnimatorMoveTo("opened", &mark, {});
    co_await Seconds{0.8f};
    AnimatorOf(*first).Play("close");
  }
  co_await Seconds{0.5f};
  co_await Collapse();
  if (last) AnimatorOf(*last).Play("open");
  co_await UnlockLockedTag();
  if (CheckPurchases()) co_return ShowTheEnd();
  // The references to the old row are dropped before the plates are filled again, so nothing here
  // still points at the plate that has closed.
  first = last = locked_tag = nullptr;
  is_changed = false;
  FillCurrentRewards(Part(PlatesRoot()));
}

// The plate that was taken makes room for the one that has waited.
Task<void> UITreasuryBase::Collapse() {
  // A missing plate counts as width 0 and is skipped when widths are set, so the last step of a
  // row merely shrinks the first plate.
  constexpr float SECONDS = 1;
  const auto width_of = [](const Ref<SceneObject>& plate) {
    return plate ? AddComponentOnce<RectTransform>(*plate).Size().x : 0;
  };
  const auto set_width = [](const Ref<SceneObject>& plate, float width) {
    if (plate) AddComponentOnce<RectTransform>(*plate).SetSizeDelta({width, 0});
  };
  if (last) {
    last->SetActive(true);
    AnimatorOf(*last).Play("closed");
  }
  // Both widths are read once, before move begins to overwrite them; read inside move, they would
  // shrink with every step. With 300 going and 200 coming, halfway (way = 0.5) gives 150 and 100,
  // and the end gives 0 and 200.
  const float going = width_of(first), coming = width_of(last);
  const auto move = [=, this](float t) {
    const float way = Ease(Easing::QuadraticEaseInOut, Clamp01(t));
    set_width(first, going * (1 - way));
    set_width(last, coming * way);
  };
  co_await UIExtensions::DoAnimateNumber(SECONDS, 0, 1, move);
}

Task<void> UITreasuryBase::UnlockLockedTag() {
  if (!locked_tag) co_return;
  co_await Seconds{0.5f};
  Animator& lock = AnimatorOf(*locked_tag);
  lock.Play("unlock");
  co_await UIRoutines::WaitAnimatorMoveTo("closed", &lock, {});
  // The tag is tested again because it may have gone during the waits above.
  if (locked_tag) locked_tag->SetActive(false);
}

// Icons

Task<void> UITreasuryBase::DoFlightIcons() {
  FlightRewards& icons = *first->Get<FlightRewards>();
  // Returns with the window still visible, which is why DoFlightLockbox hides it when there are no
  // slots.
  if (icons.slots.empty()) co_return;
  co_await Seconds{0.5f};
  Hide();
  co_await Seconds{0.1f};
  // Handed over as a function so that LetIconsFly builds the script only after ShowParts has run.
  // The reference to icons holds because this coroutine awaits the flight.
  const auto make_flight = [&icons] {
    return UIRewardUtils::BuildRewardsFlightScript(icons.slots, icons.items, {.additional_delay = 0.5f});
  };
  co_await LetIconsFly(icons, make_flight);
}

Task<void> UITreasuryBase::LetIconsFly(FlightRewards& icons, std::function<NodePtr()> make_flight) {
  icons.ShowParts();
  Sound::PlayOnceAt("sound/ui/win_reward_fly");
  G::self->script_tasks->Add(make_flight());
  // The copy stands in for the box on the flight layer while the window is hidden. If it is still
  // there when the lockbox window starts, on_start in OpenLockbox destroys it.
  if (icons.lockbox_go) {
    SceneObject& copy = CloneTpl(*icons.lockbox_go);
    copy.SetParent(UI::flight_reward.Get());
    icons.lockbox_go_cln = &copy;
  }
  co_await NextFrame{};
  co_await WaitForScripts();
  icons.Reset();
}

// A box among them

Task<void> UITreasuryBase::DoFlightLockbox(FlightRewards& box) {
  const auto at_take_off = [this, &box] {
    if (box.slots.empty()) Hide();  // or else it is hidden already
  };
  co_await OpenLockbox(box, at_take_off, [this] { Show(); });
}

// Turns the callbacks of the lockbox window into something that can be awaited: on_end sets a
// shared flag, and the coroutine polls it. The flag is shared because the window holds copies of
// the callbacks, which may outlast this frame.
Task<void> UITreasuryBase::OpenLockbox(FlightRewards& box, std::function<void()> at_take_off,
                                       std::function<void()> at_the_end) {
  const auto is_over = std::make_shared<bool>(false);
  const Ref<FlightRewards> plate = &box;
  const auto on_start = [plate, at_take_off] {
    if (!plate) return;
    at_take_off();
    plate->lockbox_go->Parent()->SetActive(false);
    if (plate->lockbox_go_cln) plate->lockbox_go_cln->Destroy();
  };
  // The flag is set before the plate is tested, so the wait ends even if the plate has gone
  // meanwhile. Otherwise the parent that on_start switched off is switched on again.
  const auto on_end = [plate, at_the_end, is_over] {
    *is_over = true;
    if (!plate) return;
    plate->lockbox_go->Parent()->SetActive(true);
    at_the_end();
  };
  // Icons count from 1 and the window's index from 0, so icon 3 becomes index 2.
  UITreasuryLockbox::ShowReward(on_start, on_end, box.lockbox_go->transform.Position(), box.boxed_items,
                                int(box.lockbox->icon) - 1);
  const auto has_ended = [is_over] { return *is_over; };
  co_await Until{has_ended};
}

// The window steps aside, and comes back

void UITreasuryBase::Hide() {
  // Show has no counterpart for this line: gift_message_bonus stays hidden when the window comes
  // back.
  Part("gift_message_bonus").Hide();
  anims->HideUI();
  if (auto* active = UI::GetActiveWindow(*this)) active->meta.has_background_tint(false);
  UI::RollbackBackgroundTint();
}

void UITreasuryBase::Show() {
  if (auto* active = UI::GetActiveWindow(*this)) active->meta.has_background_tint(true);
  UI::RollbackBackgroundTint();
  anims->ScheduleOpenAnim();
}

// Waits a fixed time, not for the end of the opening animation.
Task<void> UITreasuryBase::DoShow(float seconds) {
  Show();
  co_await Seconds{seconds};
}

// Only events that come after the subscription count, and there is no time limit: if the named
// event never fires, the wait never ends. The subscription is held in this frame for as long as it
// waits.
Task<void> UITreasuryBase::WaitAnimatorEvent(Ref<Animator> animator, std::string event) {
  const auto has_come = std::make_shared<bool>(false);
  auto& listener = AddComponentOnce<AnimationEventListner>(animator->Owner());
  const Subscription listening = listener.on_event.Subscribe([has_come, event](const std::string& name) {
    if (name == event) *has_come = true;
  });
  const auto is_there = [has_come] { return *has_come; };
  co_await Until{is_there};
}

}  // namespace game
