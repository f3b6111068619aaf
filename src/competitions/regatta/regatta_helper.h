// UIRegattaHelper decides when the regatta takes the screen by itself: to explain itself, to show how the race goes, to
// offer the next round. It also warns of what a lost level costs.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "common/settled_items.h"
#include "competitions/regatta/regatta_schedule.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"
#include "ui/place.h"

namespace game {

class Regatta;
class RegattaHub;
struct ConfUIM3FailedBubble;

class UIRegattaHelper {
 public:
  inline static bool hold_check_fullscreen_dialog = false;
  // True when nothing else should come now.
  static bool CheckFullscreenDialog();

  static bool SomeoneTookFirstPlace(const Regatta& regatta);     // with all the levels that it takes
  static bool ParticipantsScoreChanged(const Regatta& regatta);  // since the player last looked
  static bool NeedShowMainUI(const Regatta& regatta);
  static bool NeedShowJoinRoundUI(const Regatta& regatta);

  static Task<RegattaJoinRoundStatus> JoinRound(Regatta& regatta);  // behind a spinner

  // TryAddConditionalRewards returns what a stage's winner gets, with what a campaign adds.
  static SettledItems TryAddConditionalRewards(const std::vector<ItemAmount>& reward, std::uint32_t stage);

  // ShowStagePicture shows the child with the stage's number, or else with the next lower one, and returns it: a stage
  // may have no picture of its own.
  static SceneObject* ShowStagePicture(Place parent, std::string_view name, std::uint32_t stage);

  // FillBar shows `count` of the numbered places along a bar that has so many parts: each stands where its part ends.
  static std::vector<SceneObject*> FillBar(Place bar, Place parent, std::string_view name, std::size_t count,
                                           std::size_t parts);

  // TryShowFailedBubbleRegatta returns a bubble that fills itself in the next frame, or null if the player has nothing
  // to lose.
  static SceneObject* TryShowFailedBubbleRegatta(const ConfUIM3FailedBubble& conf, SceneObject& root, Regatta* regatta);

 private:
  static bool CheckIntroTutorial(RegattaHub& hub);
  static bool TryRemindMainUI(RegattaHub& hub);
  static bool TryRemindJoinRound(RegattaHub& hub);
};

}  // namespace game
