// Whether a level belongs to the levels of a running mini-event.
#pragma once

#include "common/g.h"
#include "match3/session/game_session.h"
#include "minievents/mesa_horoscope.h"

namespace game::MesaExtensions {

// Without a manager, or without a mini-event of this kind in it, mesa is null and the answer is
// false.
template <class Kind>
bool IsSessionOf(const M3GameSession& session) {
  const MesaManager* manager = G::self->mesa_manager.Get();
  const Kind* mesa = manager ? manager->Get<Kind>() : nullptr;
  // Order matters here: a session without a level sequence is turned away before
  // IsLevelSequenceRelevant is asked about it.
  return mesa && session.GetLevelSequence() && IsLevelSequenceRelevant(*mesa, session.GetLevelSequence());
}

inline bool IsFosterKidSession(const M3GameSession& session) {
  return IsSessionOf<MesaFosterKid>(session);
}
inline bool IsNestlingSession(const M3GameSession& session) {
  return IsSessionOf<MesaNestling>(session);
}
inline bool IsHoroscopeSession(const M3GameSession& session) {
  return IsSessionOf<MesaHoroscope>(session);
}

}  // namespace game::MesaExtensions
