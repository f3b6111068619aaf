#include "world/decor/highlighting_decor.h"

#include <cmath>

#include "common/object_tree.h"
#include "engine/scene/scene.h"
#include "world/decor/decor_placeholder_base.h"

namespace game {

HighlightingDecor& HighlightingDecor::Instance() {
  if (!instance) {
    SceneObject& object = *Assets::Request("locations/mansion/highlighting");
    object.SetName("HighlightingDecor (Singleton)");
    instance = &AsComponent<HighlightingDecor>(object);
  }
  return *instance;
}

void HighlightingDecor::SetTarget(std::span<Component* const> components) {
  ResetTarget();
  for (Component* component : components) AddTarget(component);
  if (!targets.empty()) time = 0;
}

void HighlightingDecor::AddTarget(Component* component) {
  if (!component) return;
  targets.emplace_back(component);
  UpdateMaterial(component->Owner());
  if (auto* placeholder = component->Owner().Get<DecorPlaceholderBase>())
    displays.push_back(placeholder->OnDisplay.Subscribe([this](SceneObject&) { RefreshMaterialOnDisplay(); }));
}

void HighlightingDecor::UpdateMaterial(SceneObject& object) {
  for (Renderer* renderer : GetComponentsRecursive<Renderer>(object)) {
    if (SkipRenderer(renderer)) continue;
    renderer->LoadMaterial(highlighting_material);
    sprites.emplace_back(renderer);
  }
}

// RefreshMaterialOnDisplay updates all targets, so that the others go on pulsing when one of them shows something new.
void HighlightingDecor::RefreshMaterialOnDisplay() {
  ResetCurrentTargetSprites();
  for (const Ref<Component>& target : targets)
    if (target) UpdateMaterial(target->Owner());
}

void HighlightingDecor::ResetTarget() {
  ResetCurrentTargetSprites();
  displays.clear();
  targets.clear();
}

void HighlightingDecor::ResetCurrentTargetSprites() {
  for (const Ref<Renderer>& sprite : sprites)
    if (sprite) sprite->LoadMaterial(default_material);
  sprites.clear();
}

void HighlightingDecor::Update() {
  if (targets.empty()) return;
  time += Scenes::Get().clock.delta;
  const float pulse = (length - std::abs(std::fmod(time, 2 * length) - length)) / length;
  const Color color = Color{}.WithAlpha(highlighting.At(pulse) * length * highlighting_speed);
  for (const Ref<Renderer>& sprite : sprites)
    if (sprite) SetSpriteMaterialColor(*sprite, color);
}

}  // namespace game
