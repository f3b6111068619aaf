// BattlePassButton is the season's icon in the HUD: with the time left, a note of what the last level has brought, and
// now and then a word about rewards that wait. It opens the season's window.
#pragma once

#include <cstdint>
#include <map>

#include "engine/base/task.h"
#include "ui/place.h"
#include "world/hud/icons/activity_icon_button.h"

namespace game {

class BattlePass;
class GlobalQuestTask;
class TimerView;

class BattlePassButton final : public ActivityIconButton {
 public:
  static constexpr std::uint32_t TUTORIAL_TIME_BOOST = 60 * 24 * 3600;  // until the player knows the season

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override;
  bool TryClaimPendingDisplayedScore() override;

 private:
  void CheckBattlePass();
  void InitBattlePass(BattlePass& season);
  SceneObject& CreateLeftIcon(const BattlePass& season);
  void OnTimerRunOut();
  void OnIconClick();

  void ShowRewardTooltipIfNecessary();
  Task<void> HideRewardTooltip();
  std::shared_ptr<GlobalQuestTask> FindTaskWithNews() const;
  Task<void> ShowScore(std::int64_t score);
  Task<void> ShowTaskProgress(std::shared_ptr<GlobalQuestTask> task);
  Task<void> ShowNote(std::int64_t number);
  Place IconPart(const std::string& path) const;

  BattlePass* battle_pass = nullptr;
  std::map<std::uint32_t, Ref<SceneObject>> id2icon;  // by season
  Place icon;
  Ref<TimerView> timer;
  bool is_story_lock = false;  // when it was last shown
};

}  // namespace game
