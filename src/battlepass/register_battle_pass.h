#pragma once

namespace game {

void RegisterBattlePass();     // its windows, by season
void DescribeSeasonWindows();  // season_layouts.cpp

}  // namespace game
