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

class GvntButton : public ActivityIconButton {
 public:
  void Init(GvntHub& hub, Place counter);  // on the HUD's top panel, which may have none for it

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override;
  bool TryClaimPendingDisplayedScore() override;
  bool IsInAnimation() const override { return score_note.IsRunning(); }

 protected:
  virtual GvntBase* FindEvent() const;

  GvntHub* gvnt_hub = nullptr;

 private:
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
  GvntBase* gvnt = nullptr;  // may be none
  Place top_counter, icon, score_text_obj;
  std::map<std::uint32_t, Ref<SceneObject>> id_2_icon_map;  // by the event's record
  std::unique_ptr<IGvntHudIconController> controller;
  Routine score_note;
  TimeIntervalFlag icon_attempts{30};
  bool last_dlc_check_was_ok = false;
};

// ProlongedGvntButton is for an event whose time the player has bought, while a newer one has the other icon.
class ProlongedGvntButton final : public GvntButton {
 public:
  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;

 private:
  GvntBase* FindEvent() const override;
};

}  // namespace game
