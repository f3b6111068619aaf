/*
 * Gathers what a level counts for from its session, so that the failed bubble can ask those
 * features what the player would lose.
 */
#include "match3/mode/result/ui_m3_failed_bubble.h"

#include "match3/session/game_session.h"

namespace game {

UIM3FailedBubble::Features UIM3FailedBubble::Features::Of(const M3GameSession& session, ITmnt* tmnt,
                                                          SpecialOffersManager* offers) {
  // The tournament and the offers come from the caller, the rest from the session. Designated
  // initialisers must follow the order in which the members are declared.
  return {.active_tmnt = tmnt,
          .active_rush = session.FindLastAttachedRainbowRush(),
          .active_regatta = session.FindLastAttachedRegatta(),
          .active_gvnt = session.FindLastAttachedGvnt(),
          .active_battle_pass = session.FindLastAttachedBattlePass(),
          .active_win_streak = session.FindLastAttachedWinStreak(),
          .special_offers = offers,
          .active_river_rumble = session.FindLastAttachedRiverRumble()};
}

}  // namespace game
