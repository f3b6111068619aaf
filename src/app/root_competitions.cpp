/*
 * Creates the hubs for tournaments and regattas and links them with the rest of the game. Both get
 * plain pointers to services that the root owns, so these must exist before and outlive the hubs.
 * What changes during play, such as the player's level or club, is passed as a function and looked
 * up when needed. Gains in the inventory flow on to the tournaments through a subscription.
 */
#include "analytics/ab_testing.h"
#include "analytics/stats_util.h"
#include "app/root.h"
#include "clubs/clubs_hub.h"
#include "common/feature_list.h"
#include "common/settings.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_schedule_demo.h"
#include "events/gvnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "net/feature_gateways.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "save/settings_of.h"

namespace game {

// The two hubs need each other: this one gets gvnt_hub when it is built, and gvnt_hub hears of it
// afterwards. So gvnt_hub has to be created first.
void Root::CreateTmntHub() {
  // The hub receives this as a function together with the gateway, because the schedule needs a
  // reference to a gateway that the hub is given.
  const auto make_schedule = [this](TmntAPI& gateway) -> std::unique_ptr<ITmntSchedule> {
    auto& settings = SettingsOf<ConfTmnt>(*conf, "@tmnt");
    // The real schedule and the demo are both built, and TmntSchedule owns them. The demo works
    // with the club's id, or with 0 as long as there is no last club.
    return std::make_unique<TmntSchedule>(
        std::make_unique<TmntScheduleProd>(gateway, settings.min_player_level,
                                           [this] { return m3_levels->GetCurrentLevelNumber(); }),
        std::make_unique<TmntScheduleDemo>(
            settings, [this] { return game_data->PLAYER_ID(); },
            [this] { return clubs_hub->last_club ? clubs_hub->last_club->id : 0; }));
  };
  tmnt_hub = std::make_unique<TmntHub>(TmntServices{.configs = conf.Get(),
                                                    .limits = limits.Get(),
                                                    .GetTime = GetTimeStamp,
                                                    .m3_levels = m3_levels.Get(),
                                                    .clubs_hub = clubs_hub.Get(),
                                                    .gvnt_hub = gvnt_hub.Get(),
                                                    .feature_list = feature_list.Get(),
                                                    .ab_testing = ab_testing.Get()},
                                       CreateGateway<TmntAPI>(), make_schedule);
  gvnt_hub->SetTmntHub(*tmnt_hub);
  // The handle is kept in meta_handlers, and the handler reads tmnt_hub at each event, so the
  // subscription must not outlast the hub.
  meta_handlers.push_back(player_inventory->events.OnEvent.Subscribe([this](const auto& event) {
    // Other operations, such as spending, don't count as collecting.
    if (event.e.op == InventoryOp::Added) tmnt_hub->OnItemCollect(event.e.proto_id, event.e.amount);
  }));
}

void Root::CreateRegattaHub() {
  // The id is asked for through a getter, so it is not fixed at the moment of creation. The
  // schedule owns its gateway here, unlike the tournament's, which borrows it.
  regatta_hub = std::make_unique<RegattaHub>(
      RegattaServices{.player_id_getter = [this] { return game_data->PLAYER_ID(); },
                      .player_profile = player_profile.Get(),
                      .configs = conf.Get(),
                      .inventory = player_inventory.Get(),
                      .limits = limits.Get(),
                      .GetTime = GetTimeStamp,
                      .ab_testing = ab_testing.Get(),
                      .conditional_rewards = conditional_rewards.Get()},
      std::make_unique<RegattaScheduleProd>(CreateGateway<RegattaAPI>(),
                                            SettingsOf<ConfRoyalRegatta>(*conf, "@royal_regatta").min_player_level,
                                            StatsUtil::GetMainPlaythroughM3LevelNumber));
}

}  // namespace game
