// ClubSettingsPanel is where a club's type, level and flag are chosen, for a new club and for one that is changed.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/net/clubs.h"

namespace game {

class ClubSettingsPanel final : public Component {
 public:
  // Setup begins with the given club; the player's choices go into `club`. `show_message` gets the texts for the
  // player.
  void Setup(const ClubInfo& initial, std::function<void(std::string message)> show_message);

  ClubInfo club;

 private:
  void SetupDescription();
  void SetupType();
  void SetupMinLevel();
  void SetupFlag();

  void ChangeClubType(ClubType type);
  void StepClubType(int step);
  void ChangeClubMinLevel(std::int32_t level);
  void SetPrevClubMinLevel();
  void SetNextClubMinLevel();
  void ChangeClubFlag(ClubFlag flag);
  void ShowUIClubFlag();

  std::int32_t GetNextClubMinLevel() const;
  bool IsNextLevelTooHigh() const;
  void UpdateLockBtn(const std::string& button, bool is_lock, bool enabled_if_lock);

  std::function<void(std::string)> show_message;
};

}  // namespace game
