// A walk in the garden: a league for making the most bugs of chips.
#pragma once

#include "competitions/tournaments/windows/ui_tmnt_league_table.h"

namespace game {

class UITmntBugz final : public UITmntTableOf<UITmntBugz, TmntBugz, TmntRatingsIndividual, UITmntLeagueTable> {
 public:
  static constexpr const char* NAME = "UITmntBugz";

  void Start() override;

 private:
  void ShowRatings(const TmntRatingsIndividual& ratings) override { ShowLeague(ratings); }
};

}  // namespace game
