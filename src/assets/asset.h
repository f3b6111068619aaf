// Asset is anything that loaders bring by path: a layout of which instances are made, an atlas, a tile set, a material
// or an animation.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/scene/object.h"

namespace engine {
class AnimationClip;
class Material;
class SceneObject;
class TileSet;
}  // namespace engine

namespace game {

class SpriteAtlas;

enum class AssetType : std::int32_t { Layout, SpriteAtlas, TileSet, Material, AnimationClip };
std::string_view NameOf(AssetType type);

// An Asset is null where there is no such asset.
using Asset = std::shared_ptr<Object>;

class LayoutAsset final : public Object {
 public:
  explicit LayoutAsset(std::string path) : path(std::move(path)) {}
  SceneObject& Instantiate() const;  // inactive

  const std::string path;
};

constexpr AssetType TypeOf(const SceneObject*) {
  return AssetType::Layout;
}
constexpr AssetType TypeOf(const LayoutAsset*) {
  return AssetType::Layout;
}
constexpr AssetType TypeOf(const SpriteAtlas*) {
  return AssetType::SpriteAtlas;
}
constexpr AssetType TypeOf(const TileSet*) {
  return AssetType::TileSet;
}
constexpr AssetType TypeOf(const Material*) {
  return AssetType::Material;
}
constexpr AssetType TypeOf(const AnimationClip*) {
  return AssetType::AnimationClip;
}

// LoadFromContent makes the asset of the content's file, wherever that lies now; it gives none if there is none.
Asset LoadFromContent(const std::string& path, AssetType type);

}  // namespace game
