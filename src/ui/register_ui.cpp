#include "ui/register_ui.h"

#include "common/object_tree.h"
#include "engine/component_class.h"
#include "ui/camera_orthographic_size_monitor.h"
#include "ui/ui_appear_animations.h"
#include "ui/ui_background_tint.h"

namespace game {

void RegisterUI() {
  RegisterCommonComponents();
  ComponentClass::Register<CameraOrthographicSizeMonitor>();
  ComponentClass::Register<UIBackgroundClickHandler>();
  ComponentClass::Register<UISound>();
}

}  // namespace game
