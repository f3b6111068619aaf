/*
 * Binds the window classes of tournaments to the prefabs they use, after registering the
 * tournaments' events. Most classes have a single entry and are known by their type. Two classes
 * come in three variants, each entered under a name of its own with its own prefab. At the end
 * some window types are handed to NeedsOpener as a group.
 */
#include "competitions/tournaments/register_tournaments.h"

#include <string>

#include "competitions/tournaments/tmnt_events.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "competitions/tournaments/windows/ui_tmnt_table.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterTournaments() {
  RegisterTournamentEvents();
  // The compiler checks the class, but the prefab path is a plain string, so a mistyped one still
  // builds. An entry without .type keeps the default of the options.
  WindowClass::Register<UITmntBakeryMarathon>({.prefab = "ui/event/bakery_marathon/bakery_marathon_main_screen"});
  WindowClass::Register<UITmntBakeryMarathonWelcome>({.prefab = "ui/event/bakery_marathon/bakery_marathon_welcome"});
  WindowClass::Register<UITmntBugz>({.prefab = "ui/garden_walk_list"});
  WindowClass::Register<UITmntBugzWelcome>({.prefab = "ui/garden_walk_presentation", .type = UIType::DIALOG});
  WindowClass::Register<UITmntChamps>({.prefab = "ui/high_society_list"});
  WindowClass::Register<UITmntChampsWelcome>({.prefab = "ui/high_society_welcome_info"});
  WindowClass::Register<UITmntChest>({.prefab = "ui/club_cache_list"});
  WindowClass::Register<UITmntChestCongrats>({.prefab = "ui/club_cache_congratulations_present"});
  // UITmntClubsWelcome below uses the same prefab, so a change to that prefab shows in both
  // windows.
  WindowClass::Register<UITmntChestWelcome>({.prefab = "ui/club_tournament_presentation"});
  WindowClass::Register<UITmntClubs>({.prefab = "ui/club_tournament_list"});
  WindowClass::Register<UITmntClubsWelcome>({.prefab = "ui/club_tournament_presentation"});
  WindowClass::Register<UITmntIncomingAnnouncement>({.prefab = "ui/club_announcement"});
  WindowClass::Register<UITmntIndividual>({.prefab = "ui/assembly_list"});
  WindowClass::Register<UITmntIndividualLeagues>({.prefab = "ui/assembly_leagues", .type = UIType::DIALOG});
  WindowClass::Register<UITmntIndividualWelcome>({.prefab = "ui/assembly_welcome_info", .type = UIType::DIALOG});
  WindowClass::Register<UITmntNewLeagueCongrats>({.prefab = "ui/assembly_congratulation"});
  WindowClass::Register<UITmntRainbowRush>({.prefab = "ui/event/rainbow_rush/rainbow_rush_main_screen"});
  WindowClass::Register<UITmntRainbowRushStartEvent>({.prefab = "ui/event/rainbow_rush/rainbow_rush_start_event"});
  WindowClass::Register<UITmntRainbowRushWelcome>({.prefab = "ui/event/rainbow_rush/rainbow_rush_welcome"});
  WindowClass::Register<UITmntRewardCongrats>({.prefab = "ui/assembly_present"});
  WindowClass::Register<UITmntRewardsOnlyCongrats>({.prefab = "ui/booster_reward", .type = UIType::DIALOG});
  // The rows of UITmntInfo are registered by that class itself and do not appear in this list.
  UITmntInfo::RegisterRows();
  // One class with three prefabs needs a name for each entry, since the type alone could not tell
  // them apart. Renaming a variant means changing the text wherever it is looked up as well.
  WindowClass::Register<UITmntClubsWinCup>("UITmntClubsWinCupNormal",
                                           {.prefab = "ui/m3_club_tournament_reward", .type = UIType::DIALOG});
  WindowClass::Register<UITmntClubsWinCup>("UITmntClubsWinCupHard",
                                           {.prefab = "ui/m3_club_tournament_reward_hard", .type = UIType::DIALOG});
  WindowClass::Register<UITmntClubsWinCup>("UITmntClubsWinCupVeryHard",
                                           {.prefab = "ui/m3_club_tournament_reward_veryhard", .type = UIType::DIALOG});
  // Again three names for one class, but these entries leave .type at its default, while the cup
  // windows above are dialogs.
  WindowClass::Register<UITmntIndividualMedalAndScore>("UITmntIndividualMedalAndScoreNormal",
                                                       {.prefab = "ui/assembly_gift_medals"});
  WindowClass::Register<UITmntIndividualMedalAndScore>("UITmntIndividualMedalAndScoreHard",
                                                       {.prefab = "ui/assembly_gift_medals_hard"});
  WindowClass::Register<UITmntIndividualMedalAndScore>("UITmntIndividualMedalAndScoreVeryHard",
                                                       {.prefab = "ui/assembly_gift_medals_veryhard"});
  // UITmntTable and UITmntWelcome have no entry of their own above. UITmntIndividualWelcome has
  // one and is still named here beside them.
  NeedsOpener::Add<UITmntTable, UITmntWelcome, UITmntIndividualWelcome>();
}

}  // namespace game
