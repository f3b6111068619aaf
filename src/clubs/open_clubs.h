// The way to the clubs from elsewhere.
#pragma once

namespace game {

void OpenClubsIfOnline(bool wait_other_ui);
void TellClubsNeedConnection();

}  // namespace game
