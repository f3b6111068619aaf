// A chapter's progress bar, with a chest for each of its milestones.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "ui/windows/ui_window_base.h"

namespace game {

class LinearSmoothProgressBar;
class QuestPack;
class QuestRewardMilestones;

class UIWidgetQuestProgressBar final : public UIWidgetBase {
 public:
  static constexpr float MILESTONE_OFFSET = 0.05f;  // of the bar's width

  // The bar's owner plays these sequences. Init ends by calling the one that fits, if it is given.
  struct Sequences {
    std::function<void()> on_pending_rewards;
    std::function<void()> on_simple_progress_sequence;
    std::function<void(bool is_at_start)> on_no_progress_sequence;
  };

  // Init shows the progress that the player saw last. If there is a layout for hints, a tap on a chest shows what it
  // holds.
  void Init(QuestPack& pack, const Sequences& sequences, SceneObject* hint_layout);
  void SetProgress(float progress, bool smooth, float tween_time, bool clamped);

  SceneObject* FindMilestoneSlot(std::int32_t index) const;
  SceneObject* GetReachedMilestone() const;  // the chest that is to be opened next

  void ShowMilestones(bool smooth, float duration);
  void ShowMilestonesImmediately();
  Task<void> MilestonesShowing(float total_duration);  // one after the other, ever faster

 private:
  void SetupProgressBar();
  void SetupMilestones(std::int32_t index);
  void SetupRewardHint(Place icon);
  void TellOwnerWhatToPlay(const Sequences& sequences) const;
  static Task<void> MilestoneShowing(Ref<SceneObject> icon, float duration, float interval);

  Ref<LinearSmoothProgressBar> bar;
  std::vector<Ref<SceneObject>> milestones;  // those between the start and the end that have rewards
  Ref<SceneObject> final_icon;
  const QuestRewardMilestones* rewards = nullptr;
  Ref<SceneObject> reward_hint_layout;
};

}  // namespace game
