// Questions about the game's mini-events: which one runs, and whether a level belongs to it.
#pragma once

#include "common/g.h"
#include "minievents/mesa_manager.h"

namespace game {

class M3GameSession;
class MesaFosterKid;
class MesaHoroscope;
class MesaJigsaw;
class MesaSerial;
enum class EnumMesaType : std::int32_t;
struct ConfUIM3FailedBubble;

namespace MesaExtensions {

// Whose level this is. A mini-event is over as soon as its last level is won, and others of its kind may come before
// it.
const MesaFosterKid* FindFosterKid(const M3GameSession& session);
bool IsFosterKidSession(const M3GameSession& session);
bool IsNestlingSession(const M3GameSession& session);
bool IsHoroscopeSession(const M3GameSession& session);

// The first that is active, or none.
template <class T>
T* FindActive() {
  for (T* mesa : G::self->mesa_manager->GetAll<T>())
    if (mesa->IsActive()) return mesa;
  return nullptr;
}
MesaJigsaw* FindJigsaw();
MesaHoroscope* FindHoroscope();
MesaSerial* FindSerial();

bool IsTutorialActive(const MesaBase& mesa);

// FindPrefabFailedBubble returns the icon of what a lost level costs; empty for a mini-event without one.
std::string FindPrefabFailedBubble(const ConfUIM3FailedBubble& conf, EnumMesaType type);

// A jigsaw of two pictures goes on to the second after nine wins.
constexpr std::int32_t FIRST_PART_WINS = 9;
bool IsFirstRewardPart(const MesaJigsaw& jigsaw);
bool IsTransition(const MesaUIEventProgressChanged& uie);

}  // namespace MesaExtensions
}  // namespace game
