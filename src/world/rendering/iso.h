// The world is flat pictures under a camera that never turns. Their places on the ground decide which of them covers
// another: Iso sorts what moves, IsoDepth what stands.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "ui/windows/entity.h"

namespace game {

// Sorts its object anew in every frame.
class Iso final : public EntityComponent, public IReusable {
 public:
  static constexpr const char* NAME = "iso";
  static void Fields(auto&) {}

  static constexpr Vec3 VIEW_ANGLES{30, 45, 0};  // of the world's camera, and of every picture that faces it
  static constexpr int ORIGIN_ORDER = 16000;

  static int CalcOrder(Vec3 position);                 // the farther away, the smaller; height plays no part
  static void Apply(Component& component, int order);  // to every renderer on and below its object
  void Apply() { Apply(*this, curr_order); }

  void Update() override;
  void OnReuse() override { curr_order = 0; }
  void OnRelease() override { curr_order = 0; }

  int curr_order = 0;
};

// Sorts its object when it appears, and when a cutscene has moved it.
class IsoDepth final : public Component {
 public:
  static constexpr const char* NAME = "iso_depth";
  static void Fields(auto& field) { field("offset", &IsoDepth::offset_order); }

  void UpdateOrder(int offset);

  void OnEnabled() override { UpdateOrder(offset_order); }

  int curr_order = 0;
  int offset_order = 0;
};

// Lets the sprite mask beside it cut a range of orders around that of the nearest IsoDepth.
class IsoMask final : public Component {
 public:
  static constexpr const char* NAME = "iso_mask";
  static void Fields(auto& field) {
    field("front", &IsoMask::front);
    field("back", &IsoMask::back);
  }

  void Start() override;

  int front = 0;
  int back = 0;
};

}  // namespace game
