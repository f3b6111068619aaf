#pragma once

namespace game {

void RegisterBattlePass();     // its windows, by season
void RegisterTicketResults();  // those of a purchase, which stand behind no fence
void DescribeSeasonWindows();  // season_layouts.cpp

}  // namespace game
