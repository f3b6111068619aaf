/*
 * Ties win streaks to the window, analytics and resource registries. One step event is registered
 * twice: StepPath turns it into an analytics path, and a resource action is attached to it.
 */
#include "competitions/win_streak/register_win_streaks.h"

#include "analytics/analytics_extensions.h"
#include "analytics/event_paths.h"
#include "analytics/resource_log/resource_actions.h"
#include "competitions/win_streak/windows/ui_win_streak_bee.h"
#include "competitions/win_streak/windows/ui_win_streak_sheep.h"
#include "core/text/text.h"
#include "records/analytics/competition_events.h"
#include "records/events/kinds_enums.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

namespace {

// Variants of one kind share a name, so Bee_autoplay and Bee_infinite are counted under the path
// of Bee. A type without a case here falls back to its stats name in small letters.
std::string KindName(EnumWinStreakType type) {
  using enum EnumWinStreakType;
  switch (type) {
    case Bee:
    case Bee_autoplay:
    case Bee_infinite: return "bee";
    case BeeInSheepsClothing:
    case BeeInSheepsClothing_autoplay:
    case BeeInSheepsClothing_infinite: return "bee_in_sheeps_clothing";
    case Sheep:
    case Sheep_test: return "sheep";
    default: return InSmallLetters(StatsName(type));
  }
}

// An event with type Bee_autoplay and step 2 becomes "/winstreak/bee/step2".
std::string StepPath(const EventWinStreakStep& event) {
  return EventPaths::Path("/winstreak/{0}/step{1}", KindName(EnumWinStreakType(event.ws_type)), event.step);
}

}  // namespace

void RegisterWinStreaks() {
  WindowClass::Register<UIWinStreakBee>({.prefab = "ui/event/win_streak/ws_bee/ws_bee_main_screen_new"});
  UIWinStreakSheep::RegisterRows();
  EventPaths::Add({On<EventWinStreakStep>(StepPath)});
  AddResourceActions({On<EventWinStreakStep>(EnumResourceGameAction::WinStreakChangeStep)});
  NeedsOpener::Add<UIWinStreakMainBase>();
}

}  // namespace game
