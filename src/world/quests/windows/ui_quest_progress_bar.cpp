#include "world/quests/windows/ui_quest_progress_bar.h"

#include "engine/motion/animator.h"
#include "progression/inventory/available_items.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_reward.h"
#include "world/quests/windows/ui_widget_quest_progress_bar.h"

namespace game {

void UIQuestProgressBar::Start() {
  const Place progressbar = Part("ui_safe_area/progressbar_anchor/progressbar_anim/progressbar");
  bar = &AddComponentOnce<UIWidgetQuestProgressBar>(progressbar);
  const auto progress = [this] { script = StartRoutine(Progress()); };
  const auto no_progress = [this](bool smooth) { script = StartRoutine(NoProgress(smooth)); };
  bar->Init(*pack, {progress, progress, no_progress}, nullptr);
  if (!pack->rewards->HasPendingRewards()) quests->MarkPackProgressAsSeen(*pack);
}

Task<void> UIQuestProgressBar::Progress() {
  bar->ShowMilestonesImmediately();
  co_await Seconds{DELAY};
  bar->SetProgress(pack->rewards->GetCurrentProgress(), true, BAR_TWEEN_TIME, true);
  co_await Seconds{BAR_TWEEN_TIME};
  if (HasChestToOpen()) {
    co_await BouncePendingMilestone();
    OpenUIQuestReward();
  } else {
    pack->rewards->CheckPendingRewards(1);  // one with nothing for this player
    co_await Seconds{HOLDING_TIME};
    CloseSelf();
  }
}

bool UIQuestProgressBar::HasChestToOpen() const {
  return pack->rewards->HasPendingRewards() &&
         !SeparateAvailableItems(pack->rewards->GetPendingMilestone().rewards).empty();
}

Task<void> UIQuestProgressBar::NoProgress(bool smooth) {
  if (smooth) {
    co_await Seconds{DELAY};
    co_await bar->MilestonesShowing(MILESTONES_SHOWING_TIME);
  } else {
    bar->ShowMilestonesImmediately();
    co_await Seconds{DELAY + HOLDING_TIME};
  }
  CloseSelf();
}

Task<void> UIQuestProgressBar::BouncePendingMilestone() {
  SceneObject* chest = bar->GetReachedMilestone();
  if (!chest) co_return;
  bool has_landed = false;
  const Subscription listening = AddComponentOnce<AnimationEventListner>(*chest).on_event.Subscribe(
      [&](const std::string&) { has_landed = true; });
  AsComponent<Animator>(*chest).SetTrigger("reaction");
  while (!has_landed) co_await NextFrame{};
}

void UIQuestProgressBar::OpenUIQuestReward() {
  const Ref<SceneObject> chest = bar->GetReachedMilestone();
  const auto give_way = [self = Ref(this), chest] {
    if (!self) return;
    if (chest) chest->SetActive(false);
    self->anims->helper->block_input = false;
    self->anims->HideUI();
  };
  UIQuestReward::ShowForPendingReward(*pack, give_way, (chest ? *chest : bar->Owner()).transform.Position());
}

bool UIQuestProgressBar::OnAndroidBack() {
  UserTryClose();
  return true;
}

void UIQuestProgressBar::UserTryClose() {
  if (!script.IsRunning()) CloseSelf();
}

}  // namespace game
