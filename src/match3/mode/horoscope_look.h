// Levels that may be tried once only look different: their windows have pink parts beside the usual ones.
#pragma once

#include <string>

#include "common/object_tree.h"
#include "match3/session/game_session.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "ui/place.h"

namespace game {

// FindHoroscopeGameplay returns the gameplay of the horoscope whose level is played, or null.
inline const MesaGameplayM3Accumulation* FindHoroscopeGameplay(const M3GameSession* session) {
  const auto* horoscope = session ? session->FindRelatedMesa<MesaHoroscope>() : nullptr;
  return horoscope ? horoscope->m3_gameplay : nullptr;
}

inline void UseHoroscopeLook(Place root, const std::string& decor, const std::string& backplate) {
  for (const std::string& part : {decor, backplate}) {
    if (const Place usual = root.Find(part)) usual.Hide();
    if (const Place pink = root.Find(part + "_pink")) pink.Show();
  }
}

}  // namespace game
