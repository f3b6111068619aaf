// The windows of a jigsaw, by its theme.
#pragma once

#include "engine/base/task.h"
#include "match3/mode/result/result_ui_hook.h"
#include "minievents/jigsaw/jigsaw_themes.h"
#include "minievents/mesa_ui.h"
#include "ui/windows/window_end.h"

namespace game {

class MesaJigsaw;

class MesaUIJigsaw final : public MesaUIBase, public IM3ResultUIHook {
 public:
  // The jigsaw needs its gameplay before this call and must outlive this object, which keeps a
  // reference to it.
  explicit MesaUIJigsaw(MesaJigsaw& jigsaw);

  // The empty Action means that nothing has to follow the window; ShowPlayReminder passes a real
  // one.
  bool ShowMainUI() override { return ShowMainUI(Action()); }
  void ShowIntroUI() override;
  void ShowMilestoneUI(std::int32_t milestone_index, std::optional<Vec3> src, Action and_then) override;
  SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                   const OnPullablePrefabUsed& on_prefab_used) override;
  void ShowFinishConfirmation(bool success, Action done) override;
  // Calls done in either case: once the main window is gone, or immediately when it cannot open.
  void ShowPlayReminder(Action done) override;
  MesaUIPlayReminderType GetPlayReminderType() const override { return MesaUIPlayReminderType::BeforeIdleHUD; }
  bool ShouldShowPlayReminder() const override;
  const WindowClass* GetMainUIType() const override;

  // A win and a loss are treated alike: the main window joins the queue only while a change of
  // progress waits to be shown.
  void EnqueueUIM3Victory(UIQueue& queue, M3GameSession&) override { EnqueueProgress(queue); }
  void EnqueueUIM3Loss(UIQueue& queue, M3GameSession&) override { EnqueueProgress(queue); }

  // Refers to the row itself, so the row must stay in place as long as this object.
  const MesaJigsawTheme& theme;

 private:
  SceneObject* MakeOwnFailedBubble(SceneObject& root) override;
  bool IsProgressAtStake() const;
  std::string FailedBubbleText() const;
  bool HasProgressToShow() const;
  void EnqueueProgress(UIQueue& queue);
  bool ShowMainUI(const Action& and_then);
  static Task<void> WaitForMainUI(WindowEnd end, const WindowClass& type, Action done);
  void ShowVictory(Action done);

  MesaJigsaw& jigsaw;
};

}  // namespace game
