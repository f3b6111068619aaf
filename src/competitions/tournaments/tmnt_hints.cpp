// What winning a level may bring in a tournament, as its start tells.
#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "match3/session/game_session.h"

namespace game {

// The first tournament that counts the level decides, so the order of the tests is the order of
// importance, and only one icon is shown. The text is returned for the caller to write. In the
// individual tournament the expected medal picks both icon and text, and a value other than the
// three named medals falls to the general hint with medal_04.
std::optional<std::string> UITmntHelper::ShowHint(Place plate, const M3GameSession& session) {
  const auto hint = [plate](const char* icon, std::string text) {
    plate[icon].Show();
    return text;
  };
  if (const auto* tmnt = session.FindAttachableTmnt<TmntIndividual>()) {
    switch (tmnt->GetExpectedNextMedal()) {
      case EnumTmntMedal::Golden:
        return hint("medal_01", L::T("Победите с первого раза, чтобы получить золотую медаль!"));
      case EnumTmntMedal::Silver:
        return hint("medal_02", L::T("Победите на уровне, чтобы получить серебряную медаль!"));
      case EnumTmntMedal::Bronze: return hint("medal_03", L::T("Победите на уровне, чтобы получить бронзовую медаль!"));
      default: return hint("medal_04", L::T("Пройдите уровень, чтобы получить медаль в конкурсе!"));
    }
  }
  if (session.FindAttachableTmnt<TmntClubs>())
    return hint("cup_icon", L::T("Одержи победу и получи кубок в первенстве клубов!"));
  if (session.FindAttachableTmnt<TmntBakeryMarathon>())
    return hint("bakery_marathon_icon", L::T("Одержи победу и получи капкейк!"));
  const auto* chest = session.FindAttachableTmnt<TmntChest>();
  // Once the last milestone's reward was shown, cups bring nothing more to tell of. The level may
  // still count for a tournament tested below, so the search goes on instead of ending without a
  // hint.
  if (chest && !IsTeaPartyHeld(chest->Info().id))
    return hint("cup_of_tea_icon", L::T("Одержи победу и получи чашку к чаепитию!"));
  if (session.FindAttachableTmnt<TmntBugz>())
    return hint("bug_icon", L::T("Собирай жуков для конкурса \"Прогулка по саду\"."));
  if (session.FindAttachableTmnt<TmntChamps>())
    return hint("crown_icon", L::T("Одержи победу, чтобы получить корону!"));
  return {};
}

}  // namespace game
