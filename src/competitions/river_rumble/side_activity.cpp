#include "common/side_activities.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "records/competitions/river_rumble.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"

namespace game {

SideActivity MakeSideActivity(RiverRumbleHub& hub) {
  const auto CheckRiverRumble = [&hub](const SideActivityFrame&) { hub.Tick(); };
  return {.name = "river rumbles",
          .saved = {{&hub, {Rows<&DataGame::rumble_rivers, kNames<ProtoRiverRumble, &DataRiverRumble::proto_id>>()}}},
          .on_device = &hub,
          .needs_story = true,
          .sync = [&hub] { return hub.Sync(); },
          .check = CheckRiverRumble,
          .followers = [&hub](const M3GameSession&) -> LevelFollowers {
            RiverRumble* const rumble = hub.FindFirstActive();
            if (!rumble || rumble->lose) return {};
            return {rumble};
          },
          .type = EnumActivityType::RiverRumble};
}

}  // namespace game
