// The sheep's win streak: it walks across a meadow, a place for each won level, and back again after a lost one.
#pragma once

#include <cstddef>
#include <span>

#include "competitions/win_streak/windows/ui_win_streak_main_base.h"
#include "engine/base/math.h"
#include "engine/base/task.h"
#include "ui/place.h"

namespace engine {
class Animator;
class ScrollView;
}  // namespace engine

namespace game {

class UIWinStreakSheep final : public UIWinStreakMainBase {
 public:
  struct Row {
    std::span<const Vec2> nice_looking_pos_sheep;         // by place
    std::span<const float> nice_looking_progress_scroll;  // by place; none: the meadow fits the window
    std::size_t clouds = 0;
    float clouds_come_from = 0;
  };
  static constexpr std::string_view SHEEP = "UIWinStreakSheep", BEE = "UIWinStreakBeeInSheepsClothing";
  static void RegisterRows();

  void Start() override;

  const Row* row = nullptr;

 private:
  std::uint32_t LastPlace() const { return std::uint32_t(row->nice_looking_pos_sheep.size()) - 1; }
  bool Scrolls() const { return !row->nice_looking_progress_scroll.empty(); }
  Vec3 TargetPositionSheepForProgress(std::uint32_t progress) const;
  float ScrollTargetPositionForProgress(std::uint32_t progress) const;

  void ShowRewards();
  void CreateSheep();
  static Task<void> AnimSheep(Ref<UIWinStreakSheep> window);
  static Task<void> Jump(Ref<UIWinStreakSheep> window, bool is_back);
  static Task<void> ScrollFocusOnProgress(Ref<UIWinStreakSheep> window, std::uint32_t new_progress, float duration);
  static Task<void> AnimClouds(Ref<UIWinStreakSheep> window);
  void MoveSheepOnProgress(std::uint32_t new_progress, float duration);
  void ShowWindBack();

  Place sheep, content;
  Ref<ScrollView> scroll;
  std::uint32_t cur_step = 0;  // the place on which it stands
};

}  // namespace game
