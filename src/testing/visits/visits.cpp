/*
 * Gathers every feature's named states into one list and finds a state by its name.
 */
#include "testing/visits/visits.h"

#include <algorithm>

#include "engine/base/error.h"

namespace game {

// The list is built at the first call and kept, so references and positions in it stay valid. A
// new feature needs its line here, or its visits can't be found or tested.
const Visits& AllVisits() {
  static const Visits all = [] {
    Visits visits;
    AddStartVisits(visits);
    AddStoryVisits(visits);
    AddBoardVisits(visits);
    AddCompetitionVisits(visits);
    AddTournamentVisits(visits);
    AddClubVisits(visits);
    AddDerbyVisits(visits);
    AddRainbowRushVisits(visits);
    AddRiverRumbleVisits(visits);
    AddCollectionVisits(visits);
    AddFieldVisits(visits);
    AddHouseVisits(visits);
    AddAccountVisits(visits);
    AddWidgetVisits(visits);
    AddRewardVisits(visits);
    AddCutsceneVisits(visits);
    AddIdleVisits(visits);
    AddEventBoardVisits(visits);
    AddEventShopVisits(visits);
    AddAdsVisits(visits);
    AddServiceVisits(visits);
    AddReplacementVisits(visits);
    AddMiniEventVisits(visits);
    AddBankVisits(visits);
    AddOfferVisits(visits);
    AddTreasuryVisits(visits);
    AddSeasonVisits(visits);
    AddRegattaVisits(visits);
    return visits;
  }();
  return all;
}

// Names with '@' go to VisitRecord and needn't be listed. Otherwise the first match wins, and the
// caller gets a copy to change freely.
GameState FindVisit(std::string_view name) {
  if (name.starts_with('@')) return VisitRecord(name);
  const auto found = std::ranges::find(AllVisits(), name, &GameState::name);
  if (found == AllVisits().end()) throw Error("No state is named " + std::string(name));
  return *found;
}

}  // namespace game
