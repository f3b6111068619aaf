// Makes known what layouts and the window table name of characters, their wardrobe and the decor.
#pragma once

namespace game {

void RegisterCharactersAndDecor();

}  // namespace game
