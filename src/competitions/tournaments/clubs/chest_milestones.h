// ChestMilestones is a club's way to its tea party: a bar up to the present milestone, and a present for each of them.
// The club's progress since the player last looked is shown step by step.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "records/competitions/tournaments.h"
#include "records/net/tournaments.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"

namespace game {

class ChestMilestones final : public Component {
 public:
  void Init(std::uint32_t its_tmnt_id);
  void ShowSeen(const TmntRatingsChest& its_ratings);  // where the player left it
  Task<void> PlayNew();                                // ends at the present milestone

  std::function<void(const SceneObject& present, const SettledItems& items)> on_tap;

 private:
  using Milestone = ConfTmntChestMilestone;
  static const std::vector<Milestone>& All();
  static const Milestone* Find(std::uint32_t id);
  bool IsNew(const Milestone& milestone) const;
  SceneObject& Present(const Milestone& milestone);
  void SetupPresent(const Milestone& milestone);

  void ShowAtRest(const Milestone& milestone, bool with_present);
  void UpdateProgress(const Milestone& milestone, float seconds);  // 0: at once
  void SetMilestonePos(const Milestone& milestone, std::uint32_t cups_of_bar, float seconds);
  Task<void> LeaveBehind(const Milestone& reached, std::uint32_t cups_of_bar);
  Task<void> HideMilestone(Ref<SceneObject> present);

  std::uint32_t tmnt_id = 0;
  TmntRatingsChest ratings;
  Ref<LinearSmoothProgressBar> bar;
  Ref<SmoothProgressText> text;
};

}  // namespace game
