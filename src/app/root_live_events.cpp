// The root makes here what live events are built from.
#include "analytics/ab_testing.h"
#include "app/root.h"
#include "common/partnership_features.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_burning_progress.h"
#include "events/progress/gvnt_special_progress.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/conditional_rewards.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "shop/offers.h"
#include "tutorials/tutorial.h"

namespace game {

// The schedules look at the present hub: they lay over their events what the player has made of them.
void Root::CreateGvntHub() {
  // One config serves both sides: min_sync_level goes to the production schedule, min_player_level
  // to the story lock.
  const auto& catalogue = SettingsOf<ConfGvnt>(*conf, "@gvnt");
  // The level is asked for at each call. The hub is made before LoadState picks the story, so a
  // number taken here would be too early.
  const auto get_level = [this] { return m3_levels->GetCurrentLevelNumber(); };
  // Both schedules are built whatever the mode is. The demo one gets its quests and the remote
  // switch through callbacks that read the root's members when called.
  auto schedule = std::make_unique<GvntSchedule>(
      std::make_unique<GvntScheduleProd>(CreateGateway<GvntAPI>(), catalogue.min_sync_level, get_level),
      std::make_unique<GvntScheduleDemo>(
          catalogue.demo_gvnts, [this] { return all_quests(); }, [this] { return remote_switch.Get(); }),
      PartnershipFeatures::IsGvntDemoMode);
  auto story_lock = std::make_unique<GvntStoryLock>(conf.Get(), player_inventory.Get(), catalogue.min_player_level,
                                                    get_level, *ab_testing);
  // The services are plain pointers, and the root remains the owner. Get() on a member not yet
  // made would store null for good, which is why CreateLiveEvents makes the progress, merge and
  // mahjong managers before calling this. The names must keep the order in which GvntServices
  // declares them, as C++ demands. The schedule and the lock, unlike the services, are moved into
  // the hub.
  gvnt_hub = std::make_unique<GvntHub>(GvntServices{.configs = conf.Get(),
                                                    .limits = limits.Get(),
                                                    .GetTime = GetTimeStamp,
                                                    .inventory = player_inventory.Get(),
                                                    .manufactory = manufactory.Get(),
                                                    .progress = gvnt_progress.Get(),
                                                    .special_progress = gvnt_special_progress.Get(),
                                                    .burning_progress = gvnt_burning_progress.Get(),
                                                    .ab_testing = ab_testing.Get(),
                                                    .tutorial = tutorial.Get(),
                                                    .m3_levels = m3_levels.Get(),
                                                    .conditional_rewards = conditional_rewards.Get(),
                                                    .merge_fields = merge_fields_manager.Get(),
                                                    .mahjong_level_sequences = mahjong_level_sequence_manager.Get(),
                                                    .events = in_game_events.Get(),
                                                    .global_quests = global_quests.Get(),
                                                    .special_offers = special_offers.Get()},
                                       std::move(schedule), std::move(story_lock));
}

}  // namespace game
