/*
 * Makes the river rumble's components and windows known by class, so that they can be created by
 * name, and connects its reward event to analytics. It also gives the tournament champions a way
 * to reach the rumble's levels.
 */
#include "competitions/river_rumble/register_river_rumble.h"

#include "analytics/event_paths.h"
#include "analytics/resource_log/resource_actions.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"
#include "competitions/river_rumble/windows/ui_river_rumble_content.h"
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "competitions/river_rumble/windows/ui_river_rumble_win.h"
#include "competitions/tournaments/tmnt_champs.h"
#include "engine/scene/component_class.h"
#include "progression/record_names.h"
#include "records/analytics/competition_events.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterRiverRumble() {
  ComponentClass::Register<UIRiverRumblePlayer>();
  ComponentClass::Register<UIRiverRumbleContent>();
  WindowClass::Register<UIRiverRumbleMainScreen>({.type = UIType::HUD, .has_tint = false});
  WindowClass::Register<UIRiverRumbleMainProgress>(WindowLook());
  WindowClass::Register<UIRiverRumbleChooseOpponent>(WindowLook());
  WindowClass::Register<UIRiverRumbleWin>(WindowLook());
  // One class serves several layouts, so each is registered under its own name instead of the
  // class's.
  for (const char* notice : {"UIRiverRumbleWelcome", "UIRiverRumbleRestart", "UIRiverRumbleGuide", "UIRiverRumbleEnd"})
    WindowClass::Register<UIRiverRumbleNotice>(notice, WindowLook());
  // Kept out of the loop because it needs the "System" sorting layer.
  WindowClass::Register<UIRiverRumbleNotice>("UIRiverRumbleWarning", {.sorting_layer = "System"});
  // The path is a slash and the alias of the config found by the event's proto_id.
  EventPaths::Add(
      {On<EventRiverRumbleReward>([](auto& e) { return "/" + StatsAlias(StatsUtil::ConfFind(e.proto_id)); })});
  AddResourceActions({On<EventRiverRumbleReward>(EnumResourceGameAction::RiverRumbleReward)});
  // The hub is looked up when the function is called, so it need not exist yet at registration.
  TmntChamps::levels_of_contest = [](const TmntChamps& tmnt) {
    return G::self->river_rumble_hub->TryCreateTmntChampsLevelsIterator(tmnt);
  };
  NeedsOpener::Add<UIRiverRumbleChooseOpponent>();
}

}  // namespace game
