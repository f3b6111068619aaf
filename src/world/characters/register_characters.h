// Makes known the windows and components of characters, their wardrobe and the decor.
#pragma once

namespace game {

void RegisterCharactersAndDecor();

}  // namespace game
