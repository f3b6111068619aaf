#include "assets/resource_sprites.h"

#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "common/object_tree.h"
#include "engine/content/layout.h"
#include "engine/drawing/sprite.h"

namespace game {

Sprite* GetSpriteFromPrefab(const std::string& resource_path) {
  // The contents of a bundle are known only once it is open, and the request opens it.
  if (Assets::loader().IsFromResources(resource_path, AssetType::Layout) && !HasLayout(resource_path)) return nullptr;
  SceneObject* shown = Assets::Request(resource_path, {.activate = false, .can_be_null = true});
  Sprite* sprite = GetSprite(shown);
  Assets::Release(shown);
  return sprite;
}

Sprite* FindSpriteFromResource(const std::string& resource_path) {
  if (Sprite* sprite = GetSpriteFromPrefab(resource_path)) return sprite;
  // A picture of a bundle shows itself as soon as the bundle is open.
  const bool is_at_hand = Assets::loader().IsFromResources(resource_path, AssetType::SpriteAtlas);
  return is_at_hand ? Sprite::Find(resource_path) : &Sprite::Load(resource_path);
}

}  // namespace game
