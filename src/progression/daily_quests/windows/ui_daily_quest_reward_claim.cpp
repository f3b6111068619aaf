/*
 * Lays out the rewards in a single slot or in rows, then grants them and lets them fly off. Start
 * picks the layout and fills slots with the objects that CollectRewards later sends flying, so
 * slot i has to show reward i. Button, tap and back key all end in CollectRewards, which works
 * once and closes the window.
 */
#include "progression/daily_quests/windows/ui_daily_quest_reward_claim.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "progression/inventory/item_lists.h"
#include "progression/rewards/reward_icons.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/cards_apart.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

constexpr const char* CLAIM_ROWS = "plate_anchor/plate_anim/reward_layouts";
constexpr const char* CLAIM_BUTTON = "continue_btn_anchor/continue_btn_anim/continue_btn";
constexpr std::size_t CLAIM_SLOTS_IN_ROW = 5, CLAIM_SLOTS = 14;

}  // namespace

void UIDailyQuestRewardClaim::Start() {
  Part("title").Write(L::T("Ваша награда!"));
  // Boxes go before the count is taken, so one item beside a box still gets the layout for a
  // single reward.
  std::erase_if(rewards, [](const ItemAmount& item) { return G::self->conf->Find<ProtoBoosterBox>(item.proto_id); });
  rewards = Collapse(rewards);

  const bool is_single = rewards.size() == 1;
  Part(CLAIM_ROWS).Show(!is_single);
  Part("reward_icons").Show(is_single);
  Part("text_counter").Show(is_single);
  if (is_single)
    FillSingleSlot();
  else
    FillSlots();
  anims->AnimationOpen = is_single ? NameHash("open_one_reward") : NameHash("open_many_rewards");
  anims->AnimationClose = StateClose;
  MakeContinueButton(Part(CLAIM_BUTTON), [this] { CollectRewards(); });
}

void UIDailyQuestRewardClaim::FillSingleSlot() {
  target_scale = 0.5f;
  StateClose = NameHash("close_one_reward");
  slots = {&RewardIcons::Show(Part("reward_icons"), rewards.front())};
  Part("text_counter").Write(UIRewardUtils::GetRewardName(rewards.front(), false));
}

// Rewards for which there is no slot are given unseen.
void UIDailyQuestRewardClaim::FillSlots() {
  for (std::size_t i = 0; i < CLAIM_SLOTS; ++i) {
    const Place row = Part(CLAIM_ROWS)[Format("layout_{0:00}", {i / CLAIM_SLOTS_IN_ROW + 1})];
    const Place place = row[Format("reward_{0:00}", {i + 1})];
    // A row is decided at its first slot: with 6 rewards row 2 shows, as 5 < 6, and row 3 doesn't,
    // as 10 is not below 6. The first row stays even without rewards.
    if (i % CLAIM_SLOTS_IN_ROW == 0) row.Show(i == 0 || i < rewards.size());
    place.Show(i < rewards.size());
    if (i >= rewards.size()) continue;
    slots.push_back(place["reward_01"]);
    RewardSlots::Fill(*slots.back(), rewards[i]);
  }
}

bool UIDailyQuestRewardClaim::OnAndroidBack() {
  OnTap();
  return true;
}

void UIDailyQuestRewardClaim::OnTap() {
  // A tap while an animation plays is dropped, so it can't cut the opening short.
  if (!anims->helper->IsPlayingAnything()) CollectRewards();
}

void UIDailyQuestRewardClaim::CollectRewards() {
  if (std::exchange(is_collected, true)) return;
  Part(CLAIM_BUTTON).Hide();
  const CardsApart apart(slots, rewards, and_then);
  const RunnableNode follow_up(MakeNode<SysScript::DelegateExecOnce>(apart.then));
  // The grant comes before the closing animation, so it stands even if that is cut off.
  on_collect();

  UIRewardUtils::Flight looks;
  looks.target_scale = target_scale;
  const RunnableNode flight(UIRewardUtils::BuildRewardsFlightScript(apart.slots, apart.rewards, looks));
  UIAnimHelper::Clip fade(StateClose);
  fade.fire_and_forget = fade.returns_tint = true;
  // The follow-up is last in the sequence, so whatever comes next waits for the flight.
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight, follow_up});
  CloseSelf();
}

}  // namespace game
