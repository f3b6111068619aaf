// The root makes competitions here, and the list of all that runs beside the story.
#include "analytics/ab_testing.h"
#include "analytics/stats_util.h"
#include "app/make.h"
#include "app/root.h"
#include "battlepass/battle_pass_hub.h"
#include "clubs/club_gifts_manager.h"
#include "clubs/clubs_hub.h"
#include "common/feature_list.h"
#include "common/settings.h"
#include "common/side_activities.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_schedule_demo.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "events/gvnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/flow/level_testing_system.h"
#include "minievents/mesa_manager.h"
#include "progression/collections/collections_manager.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/mail/promo_code_manager.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "save/settings_of.h"
#include "shop/offers.h"
#include "shop/offers/remote/remote_offers_bridge.h"
#include "shop/offers/update/update_offer_hub.h"
#include "world/festival/festival_zone_registry.h"

namespace game {

void Root::CreateCompetitions() {
  Make(battle_pass_progress, *conf, *player_inventory);
  battle_pass_hub = MakeBattlePassHub();
  Make(
      derby_hub, GetTimeStamp, *limits, std::make_unique<DerbyAPI>(*server_api, GetEngineTime, Settings::USE_SERVER),
      [this] { return game_data->PLAYER_ID(); }, ab_testing.Get());
  tmnt_hub = std::make_unique<TmntHub>(TmntServices{.configs = conf.Get(),
                                                    .limits = limits.Get(),
                                                    .GetTime = GetTimeStamp,
                                                    .m3_levels = m3_levels.Get(),
                                                    .clubs_hub = clubs_hub.Get(),
                                                    .gvnt_hub = gvnt_hub.Get(),
                                                    .feature_list = feature_list.Get(),
                                                    .ab_testing = ab_testing.Get()},
                                       CreateGateway<TmntAPI>(), MakeTmntSchedule);
  gvnt_hub->SetTmntHub(*tmnt_hub);
  meta_handlers.push_back(player_inventory->events.OnEvent.Subscribe([this](const auto& event) {
    if (event.e.op == InventoryOp::Added) tmnt_hub->OnItemCollect(event.e.proto_id, event.e.amount);
  }));
  Make(rainbow_rush_hub, *conf, CreateGateway<RainbowRushAPI>());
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
  Make(river_rumble_hub, *conf, RiverRumbleAPI::Create(*server_api));
  Make(win_streak_hub, *conf, GetTimeStamp, *limits);
  Make(collections, *conf, *player_inventory);
}

// Side activities are asked in the order of this list.
void Root::ListSideActivities() {
  Make(side_activities);
  const auto list = [this](auto&... features) { (side_activities->Add(MakeSideActivity(features)), ...); };
  list(*tmnt_hub, *rainbow_rush_hub, *regatta_hub, *win_streak_hub, *m3_level_testing_system, *gvnt_hub,
       *battle_pass_hub, *update_offer_hub, *remote_offers, *derby_hub, *mesa_manager, *promo_codes,
       *club_gifts_manager, *river_rumble_hub, *global_quests, *daily_quests, *collections, *special_offers,
       *festival_zones);
}

// Servers of side activities may still answer while the game connects, when all that these build on is made anew.
void Root::DestroySideActivities() {
  remote_offers.Reset();
  update_offer_hub.Reset();
  regatta_hub.Reset();
  river_rumble_hub.Reset();
  rainbow_rush_hub.Reset();
  derby_hub.Reset();
  battle_pass_hub.Reset();
  gvnt_hub.Reset();
  daily_quests.Reset();
}

}  // namespace game
