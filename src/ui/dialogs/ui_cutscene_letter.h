// UICutsceneLetter is what the letters of the story have in common.
#pragma once

namespace game {

class UICutsceneLetter {  // stub: the letter itself
 public:
  static bool ShouldUseBackgroundTint() { return use_background_tint; }
  inline static bool use_background_tint = false;  // while a story item is being looked at
};

}  // namespace game
