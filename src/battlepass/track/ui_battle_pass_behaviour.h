// UIBattlePassBehaviour is what stands around the track of a season's main window: its name, the time left, the medals
// and the next step, the golden ticket and the podium.
//
// What the player has earned since the window last showed it is played: the bar fills step by step, and the medals are
// spent on the steps that they open.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class BattlePass;
class BattlePassPartRewards;
class LinearSmoothProgressBar;
class ScriptTaskManager;
class SmoothProgressText;
class UIBattlePassPodium;
class UIBattlePassRewardSuperBox;
struct BattlePassReward;

class UIBattlePassBehaviour final : public engine::Component {
 public:
  struct Actions {
    std::function<void()> Close, Info, EarnMedalsInfo, OpenInfoGoldenTicket;
    std::function<void()> OnNewRewards;  // steps have opened
    std::function<void()> OnTicket;      // it was paid while the window is open
  };

  void Init(BattlePass& pass, ScriptTaskManager& script, Actions actions, UIBattlePassRewardSuperBox* super_box,
            bool fills_box_without_ticket);
  void CheckNewRewards();  // plays what the player has earned
  void UnlockReached();    // without playing it
  engine::Task<void> UpdateProgressRoutine();
  void UpdateVipCard();

 private:
  void InitTimer();
  void CheckLessons();
  void AddLesson(std::function<void()> run);

  // Values of the bar
  void FillProgress(std::int64_t medals, bool smooth);
  void FillProgressFull(bool smooth);
  void SetBar(float progress, float medals, float price, bool smooth);
  bool FillsSuperBox() const;
  void UpdateColorIndex(std::uint32_t index);
  float GetPriceToNextReward() const;
  bool IsMaxProgress() const;

  // The medals that the window has shown are an item of their own.
  std::int64_t GetUIMedalAmount() const;
  void SetUIMedalAmount() const;

  engine::Task<void> DoUpdateProgressRoutine();
  engine::Task<void> OpenSuperChest();
  void ReportOpenReward(std::uint32_t index) const;
  std::uint32_t GetUnlockProgress() const;
  bool HasRewardsReadyToUnlock() const;
  BattlePassPartRewards& track() const;
  Place Part(std::string_view path) const;

  BattlePass* pass = nullptr;
  ScriptTaskManager* script = nullptr;
  Actions actions;
  UIBattlePassRewardSuperBox* super_box = nullptr;
  bool fills_box_without_ticket = false;
  engine::Ref<LinearSmoothProgressBar> progressbar;
  engine::Ref<SmoothProgressText> progressbar_text;
  engine::Ref<UIBattlePassPodium> podium;
  Subscription purchases;
};

}  // namespace game
