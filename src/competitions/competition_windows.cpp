/*
 * Forwards to the tournament windows, so that other features can open or queue them without
 * including their headers.
 */
#include "competitions/competition_windows.h"

#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "match3/session/game_session.h"
#include "ui/windows/ui_queue.h"

namespace game {

void OpenTmntChamps(TmntChamps& champs) {
  TmntHub::MakeRemindPause();  // else a reminder may open the table once more
  UITmntChamps::OpenFromIdleMode(champs);
}

void OpenTmntBakeryMarathon(TmntBakeryMarathon& marathon) {
  UITmntBakeryMarathon::Open(marathon);
}

void OpenTmntBakeryMarathonFromHome(TmntBakeryMarathon& marathon) {
  UITmntBakeryMarathon::OpenFromIdleMode(marathon);
}

// A level may count for both tournaments; the individual window is then queued before the clubs'
// one. SelectType may give null for a level, and nothing is queued for it.
void QueueTmntMedals(UIQueue& queue, const M3GameSession& session) {
  if (const auto* tmnt = TmntExtensions::FindCounting<TmntIndividual>(session))
    if (const WindowClass* window = UITmntIndividualMedalAndScore::SelectType(*session.level))
      queue.Add(*window, [medal = tmnt->last_medal, score = tmnt->last_score](UIWindowBase& opened) {
        // Medal and score are captured when the window is queued, since it opens later. The cast
        // throws if SelectType has named a window of another class.
        dynamic_cast<UITmntIndividualMedalAndScore&>(opened).Init(medal, score);
      });
  if (TmntExtensions::FindCounting<TmntClubs>(session))
    if (const WindowClass* window = UITmntClubsWinCup::SelectType(*session.level)) queue.Add(*window, {});
}

}  // namespace game
