// UIBattlePassMainBase is the base of the seasons' main windows: a track of reward cards that scrolls sideways. Lessons
// lead the player along it.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battlepass/windows/ui_battle_pass_base.h"
#include "engine/motion/animator.h"

namespace engine {
class ScrollView;
}

namespace game {

class UIBattlePassMainBase : public UIBattlePassBase {
 public:
  static constexpr NameHash StateOpenWithoutPodium{"open_without_podium"};
  static constexpr NameHash StateOpenedWithoutPodium{"opened_without_podium"};
  static constexpr const char* StateOpenPodium = "open_podium";
  static constexpr float SCROLL_TIME = 0.5f;
  inline static bool tutorial_mode = false;  // the next one that opens waits with its podium

  void ScrollToDecor(std::uint32_t index, float time);   // the card of the track's decor of this number
  void ScrollToReward(std::uint32_t index, float time);  // or the last one
  void ScrollToBegin();
  void ScrollToEnd();
  void ScrollToEndUnlock();  // where the rewards begin that are still locked
  void ScrollActivate(bool state);
  virtual void SwitchTab() {}
  void ShowPodium();

  // Set by who opens it.
  bool all_auto = false;                      // every reward is claimed by itself
  std::optional<float> init_scroll_position;  // 0 to 1; none: where there is something to do

 protected:
  virtual ScrollView& GetScroll() = 0;
  virtual std::vector<SceneObject*> GetCards() = 0;  // by reward; a super box comes last
  virtual bool IsLockedCard(std::size_t index) = 0;

  void ContentScrollTo(SceneObject& card, float time);
  NameHash GetStateAnimationOpen() const;
};

}  // namespace game
