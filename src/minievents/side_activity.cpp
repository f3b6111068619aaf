#include "common/side_activities.h"
#include "minievents/mesa_manager.h"
#include "records/minievents/mini_events.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"

namespace game {
namespace {

void CheckMesas(const SideActivityFrame& frame) {
  if (frame.is_online) frame.SyncEvery(20);
}

LevelFollowers FollowersOf(const MesaManager& manager) {
  LevelFollowers followers;
  for (int i = 0; i < manager.Count(); ++i) {
    const MesaBase& mesa = *manager.GetAt(i);
    auto* const gameplay = dynamic_cast<IMesaGameplayM3Attachable*>(mesa.gameplay.get());
    if (mesa.IsActive() && gameplay) followers.push_back(gameplay);
  }
  return followers;
}

}  // namespace

SideActivity MakeSideActivity(MesaManager& manager) {
  return {.name = "mini-events",
          .saved = {{&manager,
                     {Rows<&DataGame::mesa_state, kNames<ConfMesa, &DataMesaState::proto_id>>(),
                      Rows<&DataGame::mesa_ui_events, kNames<ConfMesa, &DataMesaUIEvent::mesa_id>>()}}},
          .on_device = &manager,
          .sync = [&manager] { return manager.Sync(); },
          .check = CheckMesas,
          .followers = [&manager](const M3GameSession&) { return FollowersOf(manager); },
          .follows_interrupted_levels = true,
          .type = EnumActivityType::Mesa};
}

}  // namespace game
