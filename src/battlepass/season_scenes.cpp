#include "battlepass/season_scenes.h"

#include <utility>

#include "common/g.h"
#include "world/idle/cutscenes/side_activity_cutscene_manager.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void LoadBattlePassCutscene(std::uint32_t cutscene_id, std::function<void()> on_complete) {
  G::self->idle_mode->side_cutscenes->Play(cutscene_id, SideActivityCutsceneManager::Mode::Season,
                                           std::move(on_complete));
}

void WaitAndLoadBattlePassCutscene(std::function<bool()> wait_until, std::uint32_t cutscene_id,
                                   std::function<void()> on_complete) {
  G::self->idle_mode->side_cutscenes->WaitAndPlay(std::move(wait_until), cutscene_id,
                                                  SideActivityCutsceneManager::Mode::Season, std::move(on_complete));
}

}  // namespace game
