// Who is where.
#pragma once

namespace game {

class CharacterStateManager {};  // stub: who is where

}  // namespace game
