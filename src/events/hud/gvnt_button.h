// GvntButton is the icon of the live event in the HUD's left column: its time, a mark while something waits in it, and
// what the last level gave. An event brings its own picture along.
#pragma once

#include <map>
#include <memory>

#include "events/hud/gvnt_hud_icon_controllers.h"
#include "ui/place.h"
#include "world/hud/icons/activity_icon_button.h"

namespace game {

class GvntHub;

class GvntButton final : public ActivityIconButton {
 public:
  void Init(GvntHub& hub, SceneObject& counter);  // the counter is on the HUD's top panel

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override;
  bool TryClaimPendingDisplayedScore() override;
  bool IsInAnimation() const override { return score_note.IsRunning(); }

 private:
  GvntBase* FindEvent() const;
  bool IsAvailable() const;
  bool IsStoryLock();
  bool CheckIconDLC();
  std::uint32_t TimerSecondsLeft() const;

  bool HasIcon(const GvntBase& event);
  void InitIcon();
  SceneObject* CreateLeftIcon(const GvntBase& event);  // none while its pictures are on their way
  void DeInitIcon();
  void UpdateMark();
  void UpdateBonus();
  void ClickHandler();
  Task<void> AnimateLastAddedScore(std::uint32_t score);

  TimeIntervalFlag click_rate_limit{1};
  GvntHub* gvnt_hub = nullptr;
  GvntBase* gvnt = nullptr;  // may be none
  Place top_counter, icon, score_text_obj;
  std::map<std::uint32_t, Ref<SceneObject>> id_2_icon_map;  // by the event's record
  std::unique_ptr<IGvntHudIconController> controller;
  Routine score_note;
  TimeIntervalFlag icon_attempts{30};
  bool last_dlc_check_was_ok = false;
};

}  // namespace game
