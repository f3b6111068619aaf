// CardGvntWinStreaksRewards shows after a won level how far the streak has come towards the event's next box. The
// window that has the card's object adds it.
#pragma once

#include <cstdint>

#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "records/match3/rules_enums.h"
#include "records/shared/shared.h"
#include "ui/place.h"

namespace game {

class GvntWinStreaksRewards;
class LinearSmoothProgressBar;

class CardGvntWinStreaksRewards final : public Component {
 public:
  void Init(GvntWinStreaksRewards& event, M3LevelOfDifficulty level_difficulty);

 private:
  struct Tier {
    std::uint32_t from = 0, to = 0;  // the streaks at which its reward and the next one begin

    float ShareOf(std::uint32_t streak) const;
  };

  Tier TierOf(std::uint32_t streak) const;
  ItemAmount RewardOf(std::uint32_t streak) const;
  bool IsShown(std::uint32_t streak) const;  // there is a better reward still

  void ShowDifficulty();
  void SetupTimer();
  void SetupIcons();
  void DrawBar(std::uint32_t streak, Tier tier);
  void DrawText(std::uint32_t streak, Tier tier);
  Task<void> Fill();
  Task<void> FillTo(std::uint32_t streak);
  void Upgrade();
  void Downgrade();
  Place Icon(const char* path);

  GvntWinStreaksRewards* gvnt = nullptr;
  M3LevelOfDifficulty difficulty{};
  Place face;
  Ref<LinearSmoothProgressBar> progressbar;
  std::uint32_t max_progress = 0, last_progress = 0, next_progress = 0;
  Tier last_tier;
};

}  // namespace game
