/*
 * Turns a path and a type into an asset from the content, or into null where there is none.
 * LoadFromContent chooses the source by the type. A layout is only checked for there: LayoutAsset
 * keeps its path and builds a new instance at each call of Instantiate.
 */
#include "assets/asset.h"

#include "assets/bundles/sprite_atlas.h"
#include "engine/content/layout.h"
#include "engine/drawing/material.h"
#include "engine/drawing/tile_map.h"
#include "engine/motion/animation.h"

namespace game {

std::string_view NameOf(AssetType type) {
  switch (type) {
    case AssetType::Layout: return "Layout";
    case AssetType::SpriteAtlas: return "SpriteAtlas";
    case AssetType::TileSet: return "TileSet";
    case AssetType::Material: return "Material";
    case AssetType::AnimationClip: return "AnimationClip";
  }
  return "?";
}

SceneObject& LayoutAsset::Instantiate() const {
  return MakeLayout(path, nullptr, false);
}

Asset LoadFromContent(const std::string& path, AssetType type) {
  switch (type) {
    case AssetType::Layout: return HasLayout(path) ? std::make_shared<LayoutAsset>(path) : nullptr;
    case AssetType::SpriteAtlas: return SpriteAtlas::Load(path);
    // The sprite is looked for first, so a missing one gives null without a call to TileSet::Load.
    case AssetType::TileSet: return Sprite::Find(path) ? TileSet::Load(path) : nullptr;
    case AssetType::Material: return Material::Find(path);
    case AssetType::AnimationClip: return std::const_pointer_cast<AnimationClip>(AnimationClip::Load(path));
  }
  return nullptr;
}

}  // namespace game
