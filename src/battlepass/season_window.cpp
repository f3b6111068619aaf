#include "battlepass/season_window.h"

#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "core/log.h"

namespace game {

bool UIBattlePassBase::FindSeason() {
  if (!battle_pass) battle_pass = G::self->battle_pass_hub->FindActive();
  if (battle_pass)
    conf = battle_pass->GetProto();
  else
    Log::Error("No season runs that a window could show");
  return battle_pass != nullptr;
}

}  // namespace game
