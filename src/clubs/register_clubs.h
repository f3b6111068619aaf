#pragma once

namespace game {

void RegisterClubs();

}  // namespace game
