// Lets layouts name the components of locations and of the world's camera.
#pragma once

namespace game {

void RegisterWorldScene();

}  // namespace game
