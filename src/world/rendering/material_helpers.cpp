/*
 * Passes colours and atlas places from components to the renderers around them. ColorForMaterial
 * keeps a list of renderers and writes to their materials when its colour differs from the one
 * last applied; the others work on the sprite renderer beside them.
 */
#include "world/rendering/material_helpers.h"

#include <cmath>

#include "common/object_tree.h"
#include "core/log.h"
#include "engine/base/random.h"
#include "engine/drawing/sprite_renderer.h"

namespace game {
namespace {

// Each channel is a clamped wave over the hue, shifted by its turn. Hue 0 gives red: the channels
// come to 2, 0 and 0 before clamping, so to 1, 0 and 0.
Color SaturatedColor(float hue, float value, float alpha) {
  const auto channel = [&](float turn) { return value * Clamp01(std::abs(std::fmod(hue * 6 + turn, 6.0f) - 3) - 1); };
  return {channel(0), channel(4), channel(2), alpha};
}

}  // namespace

void ColorForMaterial::Refresh() {
  const auto renderers = GetComponentsRecursive<Renderer>(Owner());
  skinned.assign(renderers.begin(), renderers.end());
  // Forces the next Update to write even an unchanged colour, or newly found renderers would stay
  // untinted.
  applied.reset();
}

void ColorForMaterial::Update() {
  if (applied == color) return;
  for (const Ref<Renderer>& renderer : skinned) {
    if (!renderer) continue;
    // The plain material is everybody's.
    Material& material = renderer->MaterialPath().empty() ? renderer->OwnMaterial() : renderer->SharedMaterial();
    material.SetColor("_Color", color);
  }
  applied = color;
}

void SetSpitePositionInAtlasToShader::Start() {
  auto& renderer = AsComponent<SpriteRenderer>(Owner());
  const Rect place = renderer.sprite->PixelRect();
  renderer.OwnMaterial().SetColor("_AtlasPosition", {place.x, place.y, place.width, place.height});
}

void MaterialPropertyBlockHandler::Update() {
  auto& renderer = AsComponent<SpriteRenderer>(Owner());
  Log::Info(renderer.SharedMaterial().name);
  Random& random = Random::Shared();
  const float hue = random.Value();
  const float value = Lerp(0.5f, 1, random.Value());
  renderer.color = SaturatedColor(hue, value, random.Value());
}

}  // namespace game
