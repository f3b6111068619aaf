/*
 * Gives scripts their view of mini-events: functions that open windows, conditions on state and
 * schedule, and the members of some windows. The conditions find their mini-event by its type and
 * answer false when there is none, so a script may ask before the game has begun. MiniEventNatives
 * gathers all of it in one list under the names that scripts use.
 */
#include "minievents/minievents_natives.h"

#include <algorithm>

#include "minievents/advent/ui_mesa_advent.h"
#include "minievents/foster_kid/ui_mesa_foster_kid.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/horoscope/ui_mesa_horoscope.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_extensions.h"
#include "minievents/mesa_scheduler.h"
#include "minievents/nestling/ui_mesa_nestling.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/serial/ui_mesa_serial.h"

namespace game {
namespace {

// FindMesa returns null before the game has begun, or when the configuration lacks the mini-event.
const MesaBase* FindMesa(EnumMesaType type) {
  // The number of a type is also the id of its mini-event, hence the cast.
  return G::InGame() ? G::self->mesa_manager->FindById(std::uint32_t(type)) : nullptr;
}

// Like the three functions below, this does nothing when the mini-event can't be found; the script
// gets no sign of it.
void Script_UIMesaJigsawShow() {
  if (const MesaJigsaw* jigsaw = MesaExtensions::FindJigsaw()) jigsaw->ui->ShowMainUI();
}
void Script_UIMesaJigsawIntroShow() {
  if (const MesaJigsaw* jigsaw = MesaExtensions::FindJigsaw()) jigsaw->ui->ShowIntroUI();
}
void Script_UIMesaHoroscopeIntroShow() {
  if (const MesaHoroscope* horoscope = MesaExtensions::FindHoroscope()) horoscope->ui->ShowIntroUI();
}
void Script_UIMesaSerialIntroShow() {
  if (const MesaSerial* serial = MesaExtensions::FindSerial()) serial->ui->ShowIntroUI();
}

// A mini-event that isn't there is in no state, so the answer is false for whichever state is
// asked about.
bool Script_MesaCheckState(EnumMesaType type, EnumMesaState state) {
  const MesaBase* mesa = FindMesa(type);
  return mesa && mesa->state == state;
}

bool Script_MesaHasNewInSchedule(EnumMesaType type) {
  const MesaBase* mesa = FindMesa(type);
  if (!mesa) return false;
  const std::uint32_t entry = G::self->mesa_manager->scheduler->GetIdActiveAvailable(std::int32_t(type));
  // Zero means that no entry can be started. If the mini-event last took entry 7, a 7 is nothing
  // new, while a 9 is.
  return entry != 0 && entry != mesa->schedule_entry_id;
}

bool Script_MesaIsTutorialComplete(EnumMesaType type) {
  const MesaBase* mesa = FindMesa(type);
  return mesa && mesa->IsTutored();
}

// MesaCheckDelayAfterLastMesa takes the beginning of time for a mini-event that has never finished. A finish that lies
// in the future was noted before the clock was set back.
bool Script_MesaCheckDelayAfterLastMesa(std::uint32_t delay) {
  if (!G::InGame()) return false;
  std::uint32_t last = 0;
  for (const MesaBase* mesa : G::self->mesa_manager->GetAll<MesaBase>()) last = std::max(last, mesa->finish_stamp);
  const std::uint32_t now = G::GetTimeStamp();
  // Reaching the delay exactly is enough: with a finish at 1000 and a delay of 500, the answer
  // turns true at 1500. The comparison comes first because the unsigned difference would wrap for
  // a finish in the future.
  return last > now || now - last >= delay;
}
bool Script_MesaCheckDelayAfterMesa(EnumMesaType type, std::uint32_t delay) {
  const MesaBase* mesa = FindMesa(type);
  // A finish_stamp of zero makes the difference the whole current time, so a mini-event that has
  // never finished passes any delay up to that.
  return mesa && G::GetTimeStamp() - mesa->finish_stamp >= delay;
}

// A free function that takes the window as its first argument, so that it can be registered below
// with its return type spelled out.
std::vector<SceneObject*> UIMesaSerial_GetRewardTargets(UIMesaSerial& window) {
  return window.GetRewardTargets();
}

}  // namespace

const NativeList& MiniEventNatives() {
  // Built on the first call and kept from then on, so the returned reference stays valid. The
  // strings are a contract with the scripts: a C++ function can be renamed freely, its string
  // can't.
  static const NativeList natives{
      Cls<UIMesaFosterKid>("UIMesaFosterKid", "UIWindow")
          .ReadOnly<&UIMesaFosterKid::is_in_reward_intro_anim>("is_in_reward_intro_anim"),
      Cls<UIMesaNestling>("UIMesaNestling", "UIWindow")
          .ReadOnly<&UIMesaNestling::is_in_reward_intro_anim>("is_in_reward_intro_anim"),
      Cls<UIMesaHoroscope>("UIMesaHoroscope", "UIWindow"),
      Fn("UIMesaJigsawShow", Script_UIMesaJigsawShow),
      Fn("UIMesaJigsawIntroShow", Script_UIMesaJigsawIntroShow),
      Fn("UIMesaHoroscopeIntroShow", Script_UIMesaHoroscopeIntroShow),
      Fn("UIMesaSerialIntroShow", Script_UIMesaSerialIntroShow),
      Fn("MesaCheckState", Script_MesaCheckState, {"type", "state"}),
      Fn("MesaHasNewInSchedule", Script_MesaHasNewInSchedule, {"type"}),
      Fn("MesaIsTutorialComplete", Script_MesaIsTutorialComplete, {"type"}),
      Fn("MesaCheckDelayAfterLastMesa", Script_MesaCheckDelayAfterLastMesa, {"delay"}),
      Fn("MesaCheckDelayAfterMesa", Script_MesaCheckDelayAfterMesa, {"type", "delay"}),
      Cls<UIMesaSerial>("UIMesaSerial", "UIWindow")
          .Method<&UIMesaSerial::ShowIntro>("ShowIntro")
          .Method<&UIMesaSerial::ShowFinalRewardPreview>("ShowFinalRewardPreview")
          .Method<&UIMesaSerial::HideFinalRewardPreview>("HideFinalRewardPreview")
          .Method<&UIMesaSerial::ShowGuide>("ShowGuide")
          .Method("GetRewardTargets:Transform[]", UIMesaSerial_GetRewardTargets)
          .Method<&UIMesaSerial::GetTutorialText01>("GetTutorialText01")
          .Method<&UIMesaSerial::GetTutorialText02>("GetTutorialText02"),
      Cls<UIMesaAdvent>("UIMesaAdvent", "UIWindow")
          .Method<&UIMesaAdvent::ShowGuide>("ShowGuide")
          .Method<&UIMesaAdvent::EnableHandleEvents>("EnableHandleEvents", {"enable"}),
  };
  return natives;
}

}  // namespace game
