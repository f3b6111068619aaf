/*
 * Makes the regatta known to the shared registries: its component types, its windows with the
 * prefab of each, and the analytics paths and resource action that its round events feed.
 * RegisterRegatta opens no window and sends no event itself.
 */
#include "competitions/regatta/register_regatta.h"

#include "analytics/event_paths.h"
#include "analytics/lines/line_paths.h"
#include "analytics/resource_log/resource_actions.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_guide.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "competitions/regatta/windows/ui_regatta_sync_spinner.h"
#include "engine/scene/component_class.h"
#include "records/analytics/competition_events.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterRegatta() {
  using EventPaths::Path;
  ComponentClass::Register<UIRegattaBehaviour>();
  ComponentClass::Register<UIRegattaBoatBehaviour>();
  ComponentClass::Register<UIRegattaPlayerWidget>();
  ComponentClass::Register<UIRegattaRewardBubble>();
  ComponentClass::Register<UIRegattaStageVariants>();
  WindowClass::Register<UIRegatta>({.prefab = "ui/event/royal_regatta/royal_regatta_main_screen"});
  // The help button of UIRegattaBase finds this window by the name UIRegattaGuide and not by its
  // type, so a rename has to be made in both places.
  WindowClass::Register<UIRegattaGuide>(
      {.prefab = "ui/event/royal_regatta/royal_regatta_guide", .type = UIType::DIALOG});
  WindowClass::Register<UIRegattaStartRound>({.prefab = "ui/event/royal_regatta/royal_regatta_welcome"});
  WindowClass::Register<UIRegattaSyncSpinner>(
      {.prefab = "ui/club_loading_indicator", .sorting_layer = "Loading", .has_tint = false});
  // For stage 2 the path is /regatta/stage_2/round_won. The same event also feeds the resource
  // action below, so a change in when it is sent moves both records.
  LinePath::Add({On<EventRegattaRoundWon>([](auto& e) { return Path("/regatta/stage_{0}/round_won", e.stage_id); })});
  LinePath::Add({On<EventRegattaRoundStart>([](auto& e) { return Path("/regatta/round_start/{0}", e.stage_id); })},
                false);
  AddResourceActions({On<EventRegattaRoundWon>(EnumResourceGameAction::RegattaRoundWon)});
  NeedsOpener::Add<UIRegattaBase, UIRegattaStartRound>();
}

}  // namespace game
