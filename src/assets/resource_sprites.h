// Pictures by the path of a layout that shows them.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"

namespace engine {
class Sprite;
}

namespace game {

// GetSpriteFromPrefab gives what the layout shows first; none for an empty path, or where there is no such layout or no
// picture in it.
Sprite* GetSpriteFromPrefab(const std::string& resource_path);
// FindSpriteFromResource gives the same, or else the picture of that path.
Sprite* FindSpriteFromResource(const std::string& resource_path);

}  // namespace game
