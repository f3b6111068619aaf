#pragma once

namespace game {

void RegisterDailyQuests();  // their windows and their bar

}  // namespace game
