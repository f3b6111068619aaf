#include "competitions/competition_windows.h"

#include <utility>

#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "competitions/tmnt_windows.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "match3/session/game_session.h"
#include "ui/windows/ui_queue.h"

namespace game {

void OpenTmntChamps(TmntChamps& champs) {
  UITmntChamps::OpenFromIdleMode(champs);
}

void OpenTmntBakeryMarathon(TmntBakeryMarathon& marathon) {
  UITmntBakeryMarathon::Open(marathon);
}

void OpenTmntBakeryMarathonFromHome(TmntBakeryMarathon& marathon) {
  UITmntBakeryMarathon::OpenFromIdleMode(marathon);
}

void QueueTmntMedals(UIQueue& queue, const M3GameSession& session) {
  if (const auto* tmnt = session.FindLastAttachedTmnt<TmntIndividual>())
    if (const WindowClass* window = UITmntIndividualMedalAndScore::SelectType(*session.level))
      queue.Add(*window, [medal = tmnt->last_medal, score = tmnt->last_score](UIWindowBase& opened) {
        dynamic_cast<UITmntIndividualMedalAndScore&>(opened).Init(medal, score);
      });
  if (session.FindLastAttachedTmnt<TmntClubs>())
    if (const WindowClass* window = UITmntClubsWinCup::SelectType(*session.level)) queue.Add(*window, {});
}

void WarnOfRiverRumble(const RiverRumble& rumble, std::function<void()> play, std::function<void()> cancel) {
  UIRiverRumbleWarning::Show(rumble, std::move(play), std::move(cancel));
}

}  // namespace game
