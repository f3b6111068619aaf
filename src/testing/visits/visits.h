// The rig's named states. Each feature lists its own in a file here; tools/visit shows them to a person, and a test
// begins from one with PlayedGame game("name").
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "testing/game/game_state.h"

namespace game {

using Visits = std::vector<GameState>;

const Visits& AllVisits();
GameState FindVisit(std::string_view name);                 // throws for a name that none has
GameState VisitRecord(std::string_view name);               // of any level, scene, quest or jigsaw: "@m3/levels/022"
void ShowHalfOfJigsaw(PlayedGame& game, std::uint32_t id);  // of its record

void AddBankVisits(Visits& visits);
void AddOfferVisits(Visits& visits);
void AddTreasuryVisits(Visits& visits);
void AddAccountVisits(Visits& visits);
void AddBoardVisits(Visits& visits);
void AddCompetitionVisits(Visits& visits);
void AddClubVisits(Visits& visits);
void AddDerbyVisits(Visits& visits);
void AddCollectionVisits(Visits& visits);
void AddFieldVisits(Visits& visits);
void AddHouseVisits(Visits& visits);
void AddRewardVisits(Visits& visits);
void AddStartVisits(Visits& visits);
void AddStoryVisits(Visits& visits);
void AddWidgetVisits(Visits& visits);
void AddCutsceneVisits(Visits& visits);
void AddEventBoardVisits(Visits& visits);
void AddEventShopVisits(Visits& visits);
void AddIdleVisits(Visits& visits);
void AddAdsVisits(Visits& visits);
void AddServiceVisits(Visits& visits);
void AddSeasonVisits(Visits& visits);
void AddRegattaVisits(Visits& visits);
void AddReplacementVisits(Visits& visits);
void AddMiniEventVisits(Visits& visits);
void AddRainbowRushVisits(Visits& visits);
void AddRiverRumbleVisits(Visits& visits);
void AddTournamentVisits(Visits& visits);

}  // namespace game
