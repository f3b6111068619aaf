#include "world/quests/windows/ui_widget_quest_progress_bar.h"

#include <algorithm>

#include "common/g.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "world/quests/quest_pack.h"

namespace game {
namespace {

constexpr NameHash CHEST_OPEN{"open"};
constexpr NameHash CHEST_OPENED{"opened"};

bool IsChestShown(const Ref<SceneObject>& icon) {
  return icon->IsActiveSelf();
}

bool HoldsSomething(const QuestRewardMilestones::Milestone& chest) {
  return !SeparateAvailableItems(chest.rewards).empty();
}

}  // namespace

void UIWidgetQuestProgressBar::Init(QuestPack& pack, const Sequences& sequences, SceneObject* hint_layout) {
  rewards = pack.rewards.get();
  reward_hint_layout = hint_layout;
  SetupProgressBar();
  TellOwnerWhatToPlay(sequences);
}

void UIWidgetQuestProgressBar::SetupProgressBar() {
  bar = &LinearSmoothProgressBar::Setup(Part("progressbar"));
  const std::int32_t last = rewards->GetMilestonesCount() - 1;
  for (std::int32_t index = 1; index < last; ++index) SetupMilestones(index);
  Part("icon3").Hide();
  final_icon = Part("icon2");
  final_icon->SetActive(HoldsSomething(rewards->GetMilestoneAt(last)));
  if (reward_hint_layout) {
    UIExtensions::SetIndex(*final_icon, std::uint32_t(last));
    SetupRewardHint(*final_icon);
  }
  SetProgress(rewards->GetLastSeenProgress(), false, 0, true);
}

void UIWidgetQuestProgressBar::SetupMilestones(std::int32_t index) {
  const QuestRewardMilestones::Milestone& milestone = rewards->GetMilestoneAt(index);
  if (!HoldsSomething(milestone)) return;

  float place = milestone.ui_progress;
  if (place > 0 && place < 1) place *= SmoothProgressBar::CLAMPED_VALUE_MAX - SmoothProgressBar::CLAMPED_VALUE_MIN;
  const float width = AsComponent<RectTransform>(bar->Owner()).LocalRect().width;
  const float left = UIExtensions::GetX(bar->Owner()) - width / 2;

  SceneObject& icon = CloneTpl(Part("icon3"));
  UIExtensions::SetX(icon, left + width * std::clamp(place + MILESTONE_OFFSET, 0.0f, 1.0f));
  icon.SetActive(!rewards->IsMilestoneDepleted(index));
  UIExtensions::SetIndex(icon, std::uint32_t(index));
  milestones.emplace_back(&icon);
  if (reward_hint_layout) SetupRewardHint(icon);
}

void UIWidgetQuestProgressBar::SetupRewardHint(Place icon) {
  const auto index = std::int32_t(UIExtensions::GetIndex(icon));
  const SettledItems items = Inventory::OpenBoosterBoxIfExists(rewards->GetMilestoneAt(index).rewards, *G::self->conf);
  icon.OnPress([this, icon, items] { UIExtensions::DisplayRewardsHint(*reward_hint_layout, icon, items, true); });
}

void UIWidgetQuestProgressBar::TellOwnerWhatToPlay(const Sequences& sequences) const {
  const bool is_at_start = rewards->GetCurrentProgress() == 0;
  if (rewards->HasPendingRewards()) {
    if (sequences.on_pending_rewards) sequences.on_pending_rewards();
  } else if (is_at_start || !rewards->HasNewProgress()) {
    if (sequences.on_no_progress_sequence) sequences.on_no_progress_sequence(is_at_start);
  } else if (sequences.on_simple_progress_sequence) {
    sequences.on_simple_progress_sequence();
  }
}

void UIWidgetQuestProgressBar::SetProgress(float progress, bool smooth, float tween_time, bool clamped) {
  bar->SetProgress(progress, smooth, tween_time, clamped);
}

SceneObject* UIWidgetQuestProgressBar::FindMilestoneSlot(std::int32_t index) const {
  if (index == rewards->GetMilestonesCount() - 1) return final_icon.Get();
  for (const Ref<SceneObject>& icon : milestones)
    if (UIExtensions::GetIndex(*icon) == std::uint32_t(index)) return icon.Get();
  return nullptr;
}

SceneObject* UIWidgetQuestProgressBar::GetReachedMilestone() const {
  return FindMilestoneSlot(rewards->GetPendingMilestoneIndex());
}

void UIWidgetQuestProgressBar::ShowMilestones(bool smooth, float duration) {
  if (smooth)
    StartRoutine(MilestonesShowing(duration));
  else
    ShowMilestonesImmediately();
}

void UIWidgetQuestProgressBar::ShowMilestonesImmediately() {
  const auto show = [](SceneObject& icon) {
    if (auto* animator = icon.Get<Animator>(); animator && icon.IsActiveSelf()) animator->SetTrigger(CHEST_OPENED);
  };
  for (const Ref<SceneObject>& icon : milestones) show(*icon);
  show(*final_icon);
}

Task<void> UIWidgetQuestProgressBar::MilestonesShowing(float total_duration) {
  const auto chests = float(1 + std::ranges::count_if(milestones, IsChestShown));
  const float unit = std::max(total_duration, 0.0f) / (chests * (chests + 1) / 2);
  for (std::size_t i = 0; i < milestones.size(); ++i) {
    const float interval = unit * float(milestones.size() - i);
    if (IsChestShown(milestones[i])) co_await MilestoneShowing(milestones[i], 2 * interval, interval);
  }
  if (IsChestShown(final_icon)) co_await MilestoneShowing(final_icon, 0.75f * total_duration, 0);
}

Task<void> UIWidgetQuestProgressBar::MilestoneShowing(Ref<SceneObject> icon, float duration, float interval) {
  const Ref<Animator> animator = icon->Get<Animator>();
  if (!animator) co_return;
  animator->SetTrigger(CHEST_OPEN);
  while (!animator->IsIn(CHEST_OPEN)) co_await NextFrame{};
  if (duration > 0)
    animator->speed = animator->CurrentLength() / duration;
  else
    duration = animator->CurrentLength();
  co_await Seconds{interval > 0 ? interval : duration};
}

}  // namespace game
