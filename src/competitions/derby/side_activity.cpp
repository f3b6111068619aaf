#include "common/g.h"
#include "common/side_activities.h"
#include "competitions/derby/derby_hub.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "net/server_api.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"

namespace game {
namespace {

void CheckDerby(const SideActivityFrame& frame) {
  if (frame.is_online && G::self->server_api->use_server) frame.SyncEvery(10);
}

}  // namespace

SideActivity MakeSideActivity(DerbyHub& hub) {
  return {.name = "derbies",
          .saved = {{&hub, {Rows<&DataGame::race_score>(), Rows<&DataGame::race_ui_score>()}}},
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(); },
          .check = CheckDerby,
          .followers = [&hub](const M3GameSession& session) -> LevelFollowers {
            const LevelSequence* const levels = session.GetLevelSequence();
            if (!levels || !levels->CanBeUsedInDerby()) return {};
            return {&hub};
          },
          .type = EnumActivityType::Derby};
}

}  // namespace game
