#pragma once

namespace game {

void RegisterBattlePass();  // its windows, by season

}  // namespace game
