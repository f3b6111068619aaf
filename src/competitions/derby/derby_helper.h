// UIDerbyHelper decides when the derby shows itself in the house: for its welcome, and at the end of a race. It also
// has the way into a race that several windows share.
#pragma once

#include <cstdint>
#include <functional>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class Derby;

class UIDerbyHelper {
 public:
  // True when nothing else should come now.
  static bool CheckShowFullscreenDialog(const Derby& derby);

  // Joins a race, unless the player runs one, and opens its window.
  static Task<void> StartRace(std::function<void()> on_answer = {});  // of the servers, whatever it is

  static bool NeedShowGuide(const Derby* derby);
  static void MarkGuideShown(const Derby* derby);
  // TryAddConditionalRewards puts what a campaign adds for this place before the rewards.
  static SettledItems TryAddConditionalRewards(SettledItems rewards, std::uint32_t place);

  inline static bool hold_check_fullscreen_dialog = false;  // set by windows that let no other come

 private:
  static bool TryWelcome(const Derby& derby);
  static bool TryVictory(const Derby& derby);
  static bool TryFinish(const Derby& derby);
};

}  // namespace game
