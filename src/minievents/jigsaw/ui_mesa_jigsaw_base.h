// The main window of a jigsaw: a picture that grows with every win, the way to the gifts, and a button to play. Wins
// and losses since the last look are shown first.
#pragma once

#include "minievents/jigsaw/jigsaw_themes.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/windows/mesa_reward_tooltip.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "ui/place.h"

namespace game {

class LinearSmoothProgressBar;

class UIMesaJigsawBase : public UIMesaReplayWindow {
 public:
  static constexpr const char* NAME = "UIMesaJigsawBase";
  using Row = MesaJigsawTheme;

  void Init(MesaJigsaw& shown) { jigsaw = &shown; }  // before it starts
  void Start() override;
  void OnPlay();

  const Row* row = nullptr;
  MesaJigsaw* jigsaw = nullptr;
  std::int32_t displayed_progress = 0;

 protected:
  // Parts of the picture, and their changes
  virtual void SetupPicture() = 0;
  virtual SceneObject& Circle(std::int32_t step) = 0;  // steps count from 1, milestones from 0
  virtual SceneObject& Box(std::int32_t milestone) = 0;
  virtual SceneObject& Label(std::int32_t milestone) = 0;
  virtual float ProgressRel(std::int32_t progress) const = 0;
  virtual void DisplayProgress(std::int32_t progress) = 0;
  virtual void DisplayOldProgress(std::int32_t progress) { DisplayProgress(progress); }  // just before it changes
  virtual void BreakFragments(std::int32_t was, std::int32_t now) = 0;
  virtual Task<void> AnimateFragmentsCollected(std::int32_t was, std::int32_t now) = 0;
  virtual Task<void> AnimateNextFragment(std::int32_t /*was*/, std::int32_t /*now*/) { co_return; }
  virtual bool WaitsForMilestone(const MesaUIEventProgressChanged& uie) const;  // which then shows the rest
  virtual Task<void> AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie) = 0;
  virtual std::string GetLossText() const;

  std::int32_t GetMax() const { return jigsaw->gameplay->GetProgressMax(); }
  void ShowMilestone(std::int32_t milestone);
  void RefreshBottomPromptText();
  static void PlayCollect(SceneObject& fragment);  // with its sound
  void RaiseImage(SceneObject& image);             // above the parts around it
  void ShowContinue(bool show) { continue_btn.Show(show); }

  // Bar has the places of its first and last circle. Between them the steps are spread evenly, however many there are.
  struct Bar {
    float from = 0, to = 0;
  };
  Bar BarBetween(std::int32_t first, std::int32_t last);
  void PutOnBar(SceneObject& part, std::int32_t step) const;  // at its own height

  Place fragments_root, loss_text;
  Ref<LinearSmoothProgressBar> progressbar;
  Bar bar;

 private:
  void SetupTopPanel();
  void SetupBottomPanel();
  void SetupButtons();
  void SetupCharacter();
  bool HasEnqueuedProgressEvents() const;
  std::string ResolveBottomPromptText() const;
  LevelSequence& PickLevelSequence() const;

  Task<void> HandleMesaFinished(EventPtr uie) override;
  Task<void> AnimateUIEvent(EventPtr uie) override;
  Task<void> AnimateProgressChange(std::shared_ptr<MesaUIEventProgressChanged> uie);
  Task<void> ShowLossFText();
  Task<void> AnimateProgressBarLost(std::int32_t was, std::int32_t now);
  Task<void> AnimateProgressBarCollected(std::int32_t was, std::int32_t now);
  Task<void> AnimateIntro();

  MesaRewardTooltip milestone_tooltip;
  Place continue_btn, play_btn, close_btn, bottom_panel;
};

}  // namespace game
