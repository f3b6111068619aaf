// LocationScaler lets a picture cover the whole screen, even from within a safe area.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene_object.h"

namespace game {

class LocationScaler final : public Component {
 public:
  static constexpr const char* NAME = "location_scaler";
  static void Fields(auto& field) { field("scaler", &LocationScaler::RootCanvasScaler); }

  void Fit();

  void OnCreated() override;
  void BeforeDraw() override { Fit(); }
  void Rebind(const CloneMap& copy) override { RootCanvasScaler = copy(RootCanvasScaler); }

  float ScaleFactor = 1;
  Ref<CanvasScaler> RootCanvasScaler;  // the nearest one above, unless set

 private:
  struct State {
    Vec2 ReferenceResolution, ScreenSize;
    bool operator==(const State&) const = default;
  };
  State _prevState;
};

}  // namespace game
