// LocationScaler lets a picture cover the whole screen, even from within a safe area. A picture that
// names its size grows only on screens whose edges it would not reach.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene_object.h"

namespace game {

class LocationScaler final : public Component {
 public:
  static constexpr const char* NAME = "location_scaler";
  static void Fields(auto& field) {
    field("scaler", &LocationScaler::RootCanvasScaler);
    field("picture", &LocationScaler::picture);
  }

  void Fit();

  void OnCreated() override;
  void BeforeDraw() override { Fit(); }
  void Rebind(const CloneMap& copy) override { RootCanvasScaler = copy(RootCanvasScaler); }

  float ScaleFactor = 1;
  Vec2 picture;                        // its size, if that is more than the screen of reference
  Ref<CanvasScaler> RootCanvasScaler;  // the nearest one above, unless set

 private:
  struct State {
    Vec2 ReferenceResolution, ScreenSize;
    bool operator==(const State&) const = default;
  };
  State _prevState;
};

}  // namespace game
