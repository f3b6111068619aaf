// Parameters that several outside services are given alike.
#pragma once

#include "analytics/channels/outside_service.h"

namespace game {

struct AnalyticsEvent;
struct EventM3LevelFinished;

// AddHeaderNumbers and AddHeaderParameters tell what the player has paid, when, and how far the player is: as numbers,
// and as the labels of their cohorts.
void AddHeaderNumbers(ServiceParameters& parameters, const AnalyticsEvent& event);
void AddHeaderParameters(ServiceParameters& parameters, const AnalyticsEvent& event);

void AddSpentBoosters(ServiceParameters& parameters, const EventM3LevelFinished& event);
void AddLevelOutcome(ServiceParameters& parameters, const EventM3LevelFinished& event);

}  // namespace game
