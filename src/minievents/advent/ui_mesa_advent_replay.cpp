// Replay of the advent calendar's events since the last look: days that came, gifts that were bought, the dress.
#include "common/g.h"
#include "common/object_tree.h"
#include "minievents/advent/ui_mesa_advent.h"
#include "minievents/advent/ui_mesa_advent_rewards.h"
#include "progression/inventory/item_lists.h"
#include "records/events/base.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/window_end.h"

namespace game {

// Holds each event until the window is fully open, no lesson holds events back, no Motion is alive
// and nothing covers the window. All of this is asked anew every frame, since one may begin as
// another ends.
Task<void> UIMesaAdvent::HandleEvent(EventPtr uie, UIMesaEventHandler::LoopStatus& loop_status) {
  co_await WaitFullOpen(this);
  while (handling_holds > 0 || !motion_.expired() || IsCovered()) co_await NextFrame{};
  // Looked at after the wait, because skipping may be asked for meanwhile.
  if (loop_status.should_skip)
    loop_status.MarkSkipped();
  else
    co_await UIMesaReplayWindow::HandleEvent(uie, loop_status);
}

Task<void> UIMesaAdvent::AnimateUIEvent(EventPtr uie) {
  if (auto unlocked = std::dynamic_pointer_cast<MesaUIEventRewardUnlocked>(uie)) {
    co_await AnimateRewardUnlocked(unlocked);
  } else if (auto locked = std::dynamic_pointer_cast<MesaUIEventRewardLocked>(uie)) {
    Item(locked->reward_index()).UpdateState();  // it may be open again
    // The day after is refreshed as well, since its look may depend on this one.
    UpdateNextShopItem(locked->reward_index());
  } else if (auto bought = std::dynamic_pointer_cast<MesaUIEventMilestoneReached>(uie)) {
    co_await AnimateRewardApplied(bought->milestone_index());
  } else if (uie->type == EnumMesaUIEvent::DummyReward) {
    // Isn't awaited: the Motion taken inside holds later events back until the dress has been
    // shown.
    AnimateDummyReward();
  }
}

// AnimateRewardUnlocked opens all days that have come meanwhile, one after the other.
Task<void> UIMesaAdvent::AnimateRewardUnlocked(std::shared_ptr<MesaUIEventRewardUnlocked> uie) {
  constexpr float STEP = 0.1f;
  const InputLock lock;
  // The event being replayed is expected among these, as back() below needs at least one.
  const auto all = mesa->hub.ui_events.SelectAll<MesaUIEventRewardUnlocked>(*mesa);
  // Scrolls while the days open, 0.1 seconds for each: three days take 0.3.
  StartRoutine(ScrollToItem(all.back()->reward_index(), float(all.size()) * STEP));
  // A single day waits 0.2 seconds, twice its scroll time, so that it is in view before it opens.
  if (all.size() == 1) co_await Seconds{2 * STEP};
  for (const auto& one : all) {
    co_await Item(one->reward_index()).PlayUnlockAnim();
    // The others are shown here and must be completed here, or they would be replayed again. The
    // event passed in is left to the caller.
    if (one != uie) mesa->hub.ui_events.Complete(*one);
  }
  UpdateNextShopItem(all.back()->reward_index());
}

// Chooses by the reward: an empty one just marks the day, an avatar gets its own window, and
// anything else goes through the reward window and a flight.
Task<void> UIMesaAdvent::AnimateRewardApplied(std::int32_t index) {
  Motion motion = BeginAnimation();
  const auto [avatars, others] = SeparateAvatarItem(Item(index).reward(), mesa->hub.configs);
  if (Item(index).reward().empty()) {
    StartRoutine(Item(index).PlayApplyAnim());
  } else if (avatars.empty()) {
    co_await AnimateSimpleRewardApplied(index, motion);
  } else {
    const WindowEnd end;
    UIMesaAdventAvatarReward::Open(avatars, end);
    co_await end.Comes();
    StartRoutine(Item(index).PlayApplyAnim());
  }
  // The Motion is kept for this short pause, which lets the mark on the day begin before the next
  // event.
  co_await Seconds{0.25f};
}

// Parts of the dress fly to the dummy, everything else to where its kind is counted.
Task<void> UIMesaAdvent::AnimateSimpleRewardApplied(std::int32_t index, Motion motion) {
  // The caller has ruled out an empty reward, so there is a first item.
  const ItemAmount& reward = Item(index).reward().front();
  const bool is_clothes = dynamic_cast<const ProtoClothesItem*>(UIRewardUtils::GetConf(reward)) != nullptr;
  IRewardsFlightTarget* const target = GetRewardFlightDestination(reward);
  if (is_clothes) co_await podium->AnimateDummyAppearance();
  const WindowEnd end;
  UIMesaAdventReward::Open(reward, target, end);
  co_await end.Comes();
  Sound::PlayOnceAt("sound/ui/winstreak_bee_ribbon");
  StartRoutine(Item(index).PlayApplyAnim());
  // Runs on after this coroutine and takes the Motion along, so the next event also waits for the
  // flight.
  StartRoutine(WaitClothesItemFlight(is_clothes, std::move(motion)));
}

Task<void> UIMesaAdvent::WaitClothesItemFlight(bool is_clothes, Motion) {
  while (UI::Exists<UIMesaAdventReward>()) co_await NextFrame{};
  // The character comes after the reward window is gone, when the part has reached the dummy.
  if (is_clothes) co_await podium->AnimateCharacterAppearance();
}

// The dress is shown alone, and then the calendar again, if there is still something to do.
void UIMesaAdvent::AnimateDummyReward() {
  const auto& dress = G::self->conf->Get<ProtoDress>(mesa->m3_gameplay->GetDummyConf().dress);
  // Every copy of this callback shares the Motion, so events wait until the last copy is dropped.
  // The window is held by a Ref as it may close meanwhile.
  const auto come_back = [window = Ref(this), motion = BeginAnimation()] {
    if (!window) return;
    // A calendar whose time is over still comes back if bought gifts are waiting to be shown.
    if (window->mesa->IsActive() || window->mesa->hub.ui_events.Has<MesaUIEventMilestoneReached>(*window->mesa))
      window->anims->PlayOpenAnim();
    else
      window->CloseSelfImmediately();
  };
  anims->HideUI([&dress, come_back] { UIMesaAdventClothesReward::Open(dress, come_back); });
}

}  // namespace game
