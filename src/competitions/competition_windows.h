// The windows of competitions that other features open.
#pragma once

namespace game {

class M3GameSession;
class TmntBakeryMarathon;
class TmntChamps;
class UIQueue;

void OpenTmntChamps(TmntChamps& champs);                            // in place of the HUD
void OpenTmntBakeryMarathon(TmntBakeryMarathon& marathon);          // over whatever is there
void OpenTmntBakeryMarathonFromHome(TmntBakeryMarathon& marathon);  // in place of the HUD

void QueueTmntMedals(UIQueue& queue, const M3GameSession& session);  // what a won level has brought

}  // namespace game
