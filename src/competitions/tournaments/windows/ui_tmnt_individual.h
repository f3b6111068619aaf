// The individual tournament's window: the player's league, and the way to the goals for golden medals.
#pragma once

#include "competitions/tournaments/windows/ui_tmnt_league_table.h"

namespace game {

class GoldenMedalsBar;

class UITmntIndividual final
    : public UITmntTableOf<UITmntIndividual, TmntIndividual, TmntRatingsIndividual, UITmntLeagueTable> {
 public:
  static constexpr const char* NAME = "UITmntIndividual";

  void Start() override;

 private:
  void ShowRatings(const TmntRatingsIndividual& ratings) override;
  Task<void> ShowGoldenGoals(EnumTmntIndividualLeague league);
  void ShowClaimed(const GoldenMedalsBar& bar);
  void ShowGoldenGifts(const SceneObject& icon, const ConfTmntMedalsReward& goal);
};

}  // namespace game
