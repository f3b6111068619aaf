// HighlightingDecor lets the decor pulse that the player is choosing. There is one, made when it is first needed.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/drawing/renderer.h"
#include "engine/scene/curve_field.h"

namespace game {

class HighlightingDecor final : public Component {
 public:
  static constexpr const char* NAME = "decor_highlighting";
  static void Fields(auto& field) {
    field("curve", &HighlightingDecor::highlighting);
    field("speed", &HighlightingDecor::highlighting_speed);
    field("length", &HighlightingDecor::length);
    field("default_material", &HighlightingDecor::default_material);
    field("material", &HighlightingDecor::highlighting_material);
  }

  HighlightingDecor() = default;
  HighlightingDecor(const HighlightingDecor&) = delete;
  static HighlightingDecor& Instance();

  void SetTarget(std::span<Component* const> components);
  void SetTarget(Component* component) { SetTarget({&component, 1}); }
  void AddTarget(Component* component);  // none is left out
  void ResetTarget();

  void OnEnabled() override { time = 0; }
  void Update() override;

  Curve highlighting = Curve::Linear();
  float highlighting_speed = 1;
  float length = 1;  // seconds, half a pulse
  std::string default_material, highlighting_material;

 private:
  void UpdateMaterial(SceneObject& object);
  void RefreshMaterialOnDisplay();
  void ResetCurrentTargetSprites();

  inline static Ref<HighlightingDecor> instance;

  std::vector<Ref<Component>> targets;
  std::vector<Subscription> displays;  // of the placeholders among them
  std::vector<Ref<Renderer>> sprites;
  float time = 0;
};

}  // namespace game
