// GoldenMedalsBar is the way to an individual tournament's goals for golden medals. It moves on over the medals that
// the player has won since the last look, and hands out each goal that it passes.
//
// It is on the parent of the bar "progressbar", which has the room for the goals, "sliding_area", and of their
// template, "tmpl". Both the tournament's window and its icon in the HUD have one; what waits here ends with it.
#pragma once

#include <cstdint>
#include <functional>

#include "competitions/tournaments/tmnt_ref.h"
#include "engine/base/task.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

class GoldenMedalsBar final : public Component {
 public:
  void Init(const TmntIndividual& its_tmnt, EnumTmntIndividualLeague its_league);  // a league with goals
  std::size_t CountGoals() const { return Goals().size(); }
  std::size_t CountClaimed() const;

  Task<void> ShowGoals();            // those that are still ahead
  Task<void> PlayNewGoldProgress();  // to where the player is now
  Task<void> HideGoals();

  std::function<void()> on_claimed;  // goals may have been handed out
  std::function<bool()> is_covered;  // a goal waits for as long
  std::function<void(SceneObject& icon, const ConfTmntMedalsReward& goal)> on_tap;

 private:
  const std::vector<ConfTmntMedalsReward>& Goals() const { return *tmnt->GetGoldenMedalsRewards(league); }
  std::uint32_t Seen() const { return tmnt->GetGoldenMedalsLastSeenCount(); }
  std::uint32_t Last() const { return Goals().back().medals; }
  std::int32_t LookOf(std::size_t goal) const;
  Place Icon(std::size_t goal);
  Task<void> MoveTo(std::uint32_t medals);
  Task<void> HandOut(std::size_t goal);
  void LeaveReached();

  TmntRef<TmntIndividual> tmnt;
  EnumTmntIndividualLeague league{};
  Ref<LinearSmoothProgressBar> bar;
};

}  // namespace game
