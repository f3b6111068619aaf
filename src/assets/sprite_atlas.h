// SpriteAtlas gives sprites by name from one sheet. Pictures lie in files of their own here; an atlas comes with content
// that is downloaded later.
#pragma once

#include <string>

#include "engine/engine_ns.h"
#include "engine/event.h"
#include "engine/sprite.h"

namespace game {

class SpriteAtlas {
 public:
  virtual ~SpriteAtlas() = default;
  virtual Sprite* GetSprite(const std::string& name) const = 0;  // none if it has none of this name
  virtual bool CanBindTo(const Sprite& sprite) const = 0;
};

// Raised when an atlas has come after pictures that need it were shown.
inline Event<const std::string&, const SpriteAtlas&> OnSpriteAtlasBound;

}  // namespace game
