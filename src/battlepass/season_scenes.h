// The scenes of a season in the house: what they bring stays there. One may begin at once, or when a condition holds.
#pragma once

#include <cstdint>
#include <functional>

namespace game {

void LoadBattlePassCutscene(std::uint32_t cutscene_id, std::function<void()> on_complete);
void WaitAndLoadBattlePassCutscene(std::function<bool()> wait_until, std::uint32_t cutscene_id,
                                   std::function<void()> on_complete);

}  // namespace game
