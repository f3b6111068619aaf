// The game's code uses the engine layer's names as its own.
#pragma once

namespace engine {}
namespace game {
using namespace engine;
}
