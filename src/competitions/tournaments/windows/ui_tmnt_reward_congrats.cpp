/*
 * Shows rewards in one of two windows and lets them fly off when they are collected. The first
 * builds on the gift box and chooses its look by lockbox mode and index; the second shows the
 * rewards without a box and makes their flight a part of its closing animation. Both cut the list
 * to MAX_SLOTS before it is laid out, and both put slots, rewards and the final callback through
 * CardsApart, using what it gives back from then on.
 */
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"

#include <utility>

#include "common/l.h"
#include "core/log.h"
#include "core/text/format.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/cards_apart.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

constexpr const char* CONTINUE = "continue_btn_anchor/continue_btn";

void ShowOneOf(UIWindowBase& window, bool first, const char* one, const char* other) {
  window.Part(one).Show(first);
  window.Part(other).Show(!first);
}

}  // namespace

Task<void> UITmntRewardCongrats::Open(std::string message, SettledItems rewards, LockboxMode mode, Action on_collect,
                                      std::int32_t lockbox_index) {
  // The arguments are captured by copy, because the window is filled later, when this function may
  // have returned.
  const auto init = [=](UITmntRewardCongrats& window) {
    window.message = message;
    window.rewards = rewards;
    window.lockbox_mode = mode;
    window.lockbox_index = lockbox_index;
    window.end = on_collect;
  };
  return UI::OpenAsync<UITmntRewardCongrats>({.init = init, .wait_other_ui = false});
}

void UITmntRewardCongrats::OpenForParticipation(SettledItems rewards, Action on_collect) {
  Open(L::T("Приветствуем вас на конкурсе \"Светский Раут\"!"), std::move(rewards), LockboxMode::PARTICIPATION,
       std::move(on_collect))
      .Forget();
}

void UITmntRewardCongrats::Start() {
  // The cut comes before the base's Start, so that the base begins with no more rewards than the
  // layout has slots. Of 10 rewards the last 2 are dropped and an error is logged.
  if (rewards.size() > MAX_SLOTS) {
    Log::Error(Format("Layout slots count mismatch: {0} slots vs. {1} rewards", {MAX_SLOTS, rewards.size()}));
    rewards.resize(MAX_SLOTS);
  }
  UIGiftBox::Start();
  const bool is_blue = lockbox_mode == LockboxMode::SILVER || lockbox_mode == LockboxMode::BRONZE;
  Part("ui_safe_area/title_pink_txt").Write(L::T("Поздравляем!"));
  Part("message_text").Write(message);
  ShowOneOf(*this, is_blue, "ui_safe_area/title_txt", "ui_safe_area/title_pink_txt");
  ShowOneOf(*this, is_blue, "vfx_shining_pivot/reward_blue_box_loop_shining_vfx",
            "vfx_shining_pivot/reward_box_loop_shining_vfx");
  ShowOneOf(*this, is_blue, "vfx_change_pivot/reward_blue_box_charge_vfx", "vfx_change_pivot/reward_box_charge_vfx");
  // Modes count from 1 and boxes from 0: GOLD with index 0 gives box 0, and MILESTONE_REWARD with
  // index 2 gives 7 + 2 - 1 = 8. PARTICIPATION is 255, which is no position, so it is given box 0
  // directly.
  SelectBox(lockbox_mode == LockboxMode::PARTICIPATION ? 0 : std::int32_t(lockbox_mode) + lockbox_index - 1);
}

void UITmntRewardCongrats::CollectRewards() {
  // The flight takes the callback along, and its own slots, rewards and callback are passed on in
  // place of the window's.
  CardsApart flight(slots, rewards, end);
  CloseWithFlight(flight.slots, flight.rewards, std::move(flight.then));
}

void UITmntRewardsOnlyCongrats::Open(std::string message, SettledItems rewards, std::function<void()> on_close) {
  UI::OpenAsync<UITmntRewardsOnlyCongrats>({.init = [=](UITmntRewardsOnlyCongrats& window) {
    window.message = message;
    window.rewards = rewards;
    window.on_close = on_close;
  }}).Forget();
}

// The layout has a box for others, which opens here by itself and unseen.
void UITmntRewardsOnlyCongrats::Start() {
  Part("lockbox").Hide();
  Part("ui_safe_area/title_pink_txt").Write(message);
  ShowOneOf(*this, false, "ui_safe_area/title_txt", "ui_safe_area/title_pink_txt");
  if (rewards.size() > UITmntRewardCongrats::MAX_SLOTS) rewards.resize(UITmntRewardCongrats::MAX_SLOTS);
  slots = RewardSlots::Show(Part("reward_layouts"), rewards);
  MakeContinueButton(Part(CONTINUE), [this] { CollectRewards(); });
  anims->manual = true;
  EnsureComponent<Animator>().SetTrigger("reward");
}

void UITmntRewardsOnlyCongrats::CollectRewards() {
  // A tap on the window, on the background and on the button all lead here. The flag lets the
  // first one through; another would start a second flight and call on_close again.
  if (std::exchange(is_collected, true)) return;
  Part(CONTINUE).Hide();
  const CardsApart flight(slots, rewards, on_close);
  UIAnimHelper::Clip fade(UIAppearAnimations::StateClose);
  fade.fire_and_forget = fade.returns_tint = true;
  const RunnableNode rewards_fly(UIRewardUtils::BuildRewardsFlightScript(flight.slots, flight.rewards, {}));
  // The callback is a node of its own behind the flight, so it runs after the rewards have flown.
  const RunnableNode afterwards(MakeNode<SysScript::DelegateExecOnce>(flight.then));
  // The sequence replaces the closing animation and therefore has to be set before CloseSelf.
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, rewards_fly, afterwards});
  anims->can_block_other_uis = false;
  CloseSelf();
}

}  // namespace game
