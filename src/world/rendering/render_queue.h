// Render queues slot a renderer between others of the same sorting order.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/drawing/renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

// Holds the renderer beside it in a queue, on a copy of its material that goes with the renderer.
class SetRenderQueue : public Component {
 public:
  static constexpr const char* NAME = "set_render_queue";
  static void Fields(auto& field) { field("queue", &SetRenderQueue::renderQueue); }

  void Start() override;
  void BeforeDraw() override;

  int renderQueue = 3000;

 protected:
  Ref<Renderer> mRen;
};

// Holds it just behind another renderer: by queue among the interface's objects, by sorting order elsewhere.
class ObjectRenderQueue final : public SetRenderQueue {
 public:
  enum class Mode { None = 0, SortingOrder = 1, RenderQueue = 2 };

  static constexpr const char* NAME = "object_render_queue";
  static void Fields(auto& field) {
    field("target", &ObjectRenderQueue::target);
    field("offset", &ObjectRenderQueue::offset);
  }

  void Start() override;
  void OnEnabled() override;
  void BeforeDraw() override;
  void Rebind(const CloneMap& copy) override { target = copy(target); }

  Ref<SceneObject> target;
  int offset = -1;
  Mode mode = Mode::None;

 private:
  Ref<Renderer> target_renderer;
};

}  // namespace game
