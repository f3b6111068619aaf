// SpriteAtlas is a named set of pictures that are loaded together, so that a window shows all of them from its first
// frame. Its file, below content/atlases/, lists their paths.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/drawing/sprite.h"

namespace game {

class SpriteAtlas final : public Object {
 public:
  // `Load` takes a single picture for an atlas, too, of the name of its path. It gives none if there is neither; one
  // that is broken is reported.
  static std::shared_ptr<SpriteAtlas> Load(const std::string& path);
  SpriteAtlas(std::string name, const std::vector<std::string>& pictures);

  const std::string& Name() const { return name; }  // the last part of its file's path
  Sprite* GetSprite(std::string_view name) const;   // none if it has none of this name
  bool CanBindTo(const Sprite& sprite) const { return GetSprite(sprite.Name()) != nullptr; }

 private:
  std::string name;
  std::vector<Ref<Sprite>> sprites;
};

}  // namespace game
