// RatedIcon is the HUD's icon of a competition in which the player has a place. After a level the points fly up from
// it, and then the place changes. While that goes on, nothing opens by itself.
#pragma once

#include <cstdint>
#include <string>

#include "progression/inventory/limits.h"
#include "world/hud/icons/activity_icon_button.h"

namespace game {

class RatedIcon : public ActivityIconButton {
 public:
  bool IsInAnimation() const override { return changes.IsRunning(); }

 protected:
  // Parts of the icon
  virtual SceneObject& ScoreAnchor() = 0;                   // plays "open" to "closed"
  virtual std::string ScoreTextPath() const { return {}; }  // below it; empty: it shows no number
  virtual std::string ScoreSound() const { return {}; }
  virtual SceneObject* PlacePlate() { return nullptr; }  // plays "add" or "reduce", with an event "replace number"
  virtual void SetTextPlace(std::int32_t /*place*/) {}
  virtual Task<void> AfterScoreAdditionAnim() { co_return; }

  // Places count from 1; 0: none. The last that the icon has shown is kept for each competition.
  static std::int32_t LastSeenPlace(std::uint32_t competition_id);
  static void SetLastSeenPlace(std::uint32_t competition_id, std::int32_t place);
  bool ShowChanges(std::uint32_t score, std::uint32_t competition_id, std::int32_t place);  // false: nothing is new
  bool ShowScore(std::uint32_t score);                                                      // without the place
  void StopChanges() { changes.Stop(); }

  // WriteRacePlace and ShowRacePlate are for a place plate that shows the first place in a look of its own, and when
  // there is no connection.
  void WriteRacePlace(std::int32_t place);
  void ShowRacePlate(bool is_racing);
  static void SayThatOffline(SceneObject& icon);  // beside it

 private:
  Task<void> AnimateChanges(std::uint32_t score, std::int32_t old_place, std::int32_t place);
  Task<void> AnimateLastAddedScore(std::uint32_t score);
  Task<void> AnimateChangePlace(std::int32_t old_place, std::int32_t place);

  Routine changes;
};

}  // namespace game
