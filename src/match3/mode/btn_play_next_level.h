// The play button: the number of the next level on a picture that tells how hard it is. A tap hands the level, or the
// bonus level that is due, to whoever shows the button.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "records/match3/rules_enums.h"
#include "ui/place.h"

namespace game {

class BonusLevels;
class IRewardsFlightTarget;
class LevelSequence;
class LevelSequenceManager;
class TmntChamps;

class BtnPlayNextLevel {
 public:
  using Click = std::function<void(LevelSequence*, BonusLevels*)>;  // one of the two

  BtnPlayNextLevel(Place root, LevelSequenceManager& levels_manager, Click OnClick, bool can_show);
  BtnPlayNextLevel(Place root, const TmntChamps& champs_tmnt,
                   Click OnClick);  // hidden when the tournament is over

  void RefreshPlayButtons();
  void UpdatePlayTestButton();  // once a frame
  void OnPlay();
  void OnPlayTest();
  IRewardsFlightTarget* GetFlightTargetForM3Boosters() const;  // they wait behind the button
  static std::string GetIconPlayBtn(M3LevelOfDifficulty difficulty);

 private:
  class RewardsFlightTargetPlayButton;

  bool IsBonusLevel(std::uint32_t number) const;
  void SetPlayButtonText(Place button, LevelSequence* sequence, bool is_main);

  Click OnClick;
  Place play_button, playtest_button;
  LevelSequenceManager* levels_manager = nullptr;  // none for a tournament's levels
  LevelSequence* main_sequence;
  LevelSequence* test_sequence = nullptr;
  BonusLevels* bonus_levels = nullptr;
};

}  // namespace game
