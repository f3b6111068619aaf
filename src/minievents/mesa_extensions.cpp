/*
 * Looks up mini-events by match-3 session or by kind, and answers small questions about one
 * already found. The session lookups share FindBySession, which relies on IsLevelSequenceRelevant,
 * and the jigsaw tests split its way at FIRST_PART_WINS.
 */
#include "minievents/mesa_extensions.h"

#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "minievents/foster_kid/mesa_foster_kid.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/nestling/mesa_nestling.h"
#include "minievents/serial/mesa_serial.h"
#include "records/match3/failed_bubble.h"
#include "tutorials/tutorial.h"

namespace game::MesaExtensions {
namespace {

// Gives the first match in the manager's order, or null if there is no manager or no match.
template <class T>
const T* FindBySession(const M3GameSession& session) {
  const MesaManager* const manager = G::self->mesa_manager.Get();
  if (!manager) return nullptr;
  for (const T* mesa : manager->GetAll<T>())
    if (IsLevelSequenceRelevant(*mesa, session.GetLevelSequence())) return mesa;
  return nullptr;
}

}  // namespace

const MesaFosterKid* FindFosterKid(const M3GameSession& session) {
  return FindBySession<MesaFosterKid>(session);
}
bool IsFosterKidSession(const M3GameSession& session) {
  return FindFosterKid(session) != nullptr;
}
bool IsNestlingSession(const M3GameSession& session) {
  return FindBySession<MesaNestling>(session) != nullptr;
}
bool IsHoroscopeSession(const M3GameSession& session) {
  return FindBySession<MesaHoroscope>(session) != nullptr;
}

bool IsLevelSequenceRelevant(const MesaBase& mesa, const LevelSequence* sequence) {
  // The cast gives null for a gameplay of another kind, which then matches no sequence.
  const auto* const gameplay = dynamic_cast<const IMesaGameplayM3Attachable*>(mesa.gameplay.get());
  return gameplay && sequence && gameplay->IsLevelSequenceRelevant(sequence->id);
}

MesaJigsaw* FindJigsaw() {
  return FindActive<MesaJigsaw>();
}
MesaHoroscope* FindHoroscope() {
  return FindActive<MesaHoroscope>();
}
MesaSerial* FindSerial() {
  return FindActive<MesaSerial>();
}

bool IsTutorialActive(const MesaBase& mesa) {
  // A tutorial of 0 counts as not active and is never looked up.
  return mesa.conf.tutorial != 0 &&
         G::self->tutorial->GetTutorialState(mesa.conf.tutorial) == EnumTutorialState::Active;
}

bool IsFirstRewardPart(const MesaJigsaw& jigsaw) {
  return jigsaw.gameplay->GetProgressCurrent() < FIRST_PART_WINS;
}

bool IsTransition(const MesaUIEventProgressChanged& uie) {
  // Only the single step onto the boundary counts: were it 9, a change from 8 to 9 would pass, but
  // not 7 to 9 or 8 to 10.
  return uie.progress_was() == FIRST_PART_WINS - 1 && uie.progress_now() == FIRST_PART_WINS;
}

std::string FindPrefabFailedBubble(const ConfUIM3FailedBubble& conf, EnumMesaType type) {
  // The first item that lists the type wins, so their order matters if several do.
  for (const ConfUIM3FailedBubbleMesaItem& item : conf.bubble_s1.items)
    if (std::ranges::count(item.types, type) > 0) return item.icon;
  return {};
}

}  // namespace game::MesaExtensions
