// The windows of competitions that other features open.
#pragma once

#include <functional>

namespace game {

class M3GameSession;
class RiverRumble;
class TmntBakeryMarathon;
class TmntChamps;
class UIQueue;

void OpenTmntChamps(TmntChamps& champs);                            // in place of the HUD
void OpenTmntBakeryMarathon(TmntBakeryMarathon& marathon);          // over whatever is there
void OpenTmntBakeryMarathonFromHome(TmntBakeryMarathon& marathon);  // in place of the HUD

void QueueTmntMedals(UIQueue& queue, const M3GameSession& session);  // what a won level has brought

// The next level will not count for the contest. The player goes on all the same, or cancels.
void WarnOfRiverRumble(const RiverRumble& rumble, std::function<void()> play, std::function<void()> cancel);

}  // namespace game
