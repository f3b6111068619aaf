// UIDailyRewards shows seven days of the calendar as envelopes, and the monthly bar that every claimed one moves on.
//
// A claim is told in steps: the day is counted, a milestone pays, the envelope pays. Nothing is saved from the first to
// the last, and a window that is closed in between takes the remaining steps at once.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "progression/daily_rewards/windows/reward_mail.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class LinearSmoothProgressBar;

class UIDailyRewards final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIDailyRewards";
  static constexpr std::size_t DAYS_COUNT = 7;  // that it shows; the calendar may have more or fewer

  static void Show(std::function<void()> on_claim);  // calls back at once when nothing is due
  static void ClaimUnseen();                         // pays what is still due, for when the window could not open
  void Claim();

  void Start() override;
  void OnClose() override;
  void OnBackgroundClick() override { Claim(); }
  bool OnAndroidBack() override;

 private:
  using Milestone = DailyRewardsBase::Day;

  void SetupRewardMails();
  void Open();
  Task<void> WaitAndMonthlyReward();
  void AfterClaim(float pause);
  Task<void> WaitAndClose(float pause, std::vector<SceneObject*> slots, SettledItems items);
  void FinishClaim();
  static void CountDay(const DailyRewardsBase::Day& day);
  static void PayCountedDays();

  // The monthly bar
  void SetupProgressBar();
  void MonthlyReward();
  void UpdateProgressBar();
  void UpdateXPosition(SceneObject& part, const Milestone& milestone, float end_x);
  void SetupMilestones();
  Place MilestonePart(const char* path, const Milestone& milestone);
  Task<void> ShowReward(Milestone milestone);
  void StartMonthlyReward();
  void HideMonthlyReward();

  void ShowTooltip(const Milestone& milestone);
  void HideTooltip();
  Task<void> HideDelayed();

  std::function<void()> on_claim;
  Place claim_btn, tooltip;
  Ref<LinearSmoothProgressBar> progress_bar;
  std::vector<RewardMail> reward_mails;
  Routine hiding_tooltip;
  bool is_claiming = false;
  Subscription saves_lock;
};

}  // namespace game
