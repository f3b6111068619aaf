#include "competitions/derby/windows/race_main_screen_controller.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/platform.h"
#include "competitions/derby/derby_helper.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/derby/race_reports.h"

namespace game {

bool RaceMainScreenController::RetrieveInfo() {
  const RaceDisplayingInfo info = RaceDisplayingInfoHelper::GetRaceDisplayingInfo(PLAYER_ID, derby_hub.FindActive());
  if (info.IsValid()) race_info = info;
  return info.IsValid();
}

void RaceMainScreenController::UpdateParticipantScore(std::uint32_t participant_id, std::uint32_t shown_score) {
  RaceDisplayingInfoParticipant row = race_info.FindParticipantInfo(participant_id);
  if (!row.IsValid()) return;
  if (row.score.shown_score != shown_score) row.score.show_time = G::time_stamp();
  row.score.shown_score = shown_score;
  race_info.UpdateParticipant(row);
  derby_hub.UpdateParticipantScore(row.score);
  G::self->SaveStateAsync().Forget();
}

std::uint32_t RaceMainScreenController::GetDerbyTimeLeft() const {
  const Derby* const derby = derby_hub.FindActive();
  return derby ? derby->SecondsLeft() : 0;
}

bool RaceMainScreenController::HasInternet() {
  return !Platform::InternetIsTurnedOff();
}

bool RaceMainScreenController::NeedShowGuide() const {
  return UIDerbyHelper::NeedShowGuide(derby_hub.FindActive());
}

void RaceMainScreenController::MarkGuideShown() const {
  UIDerbyHelper::MarkGuideShown(derby_hub.FindActive());
}

Race* RaceMainScreenController::FindRace() const {
  return derby_hub.available ? derby_hub.available->FindRace(race_info.race_id) : nullptr;
}

SettledItems RaceMainScreenController::FinishRace() {
  Race* const race = FindRace();
  if (!race || race->IsSeenFinish()) return {};
  const SettledItems paid = derby_hub.FinishRace(*race, race_info.FindPlayerInfo().place);
  derby_hub.UpdateRace(race->Info.race_id).Forget();
  GameAnalytics::Event(MakeRaceFinishEvent(*derby_hub.available, *race));
  G::self->SaveStateAsync().Forget();
  return paid;
}

}  // namespace game
