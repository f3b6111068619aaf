#include "ui/register_ui.h"

#include "common/object_tree.h"
#include "engine/scene/component_class.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/motion/bezier_path.h"
#include "ui/motion/fades.h"
#include "ui/motion/indicator_animation.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/sound/sound_components.h"
#include "ui/widgets/camera_orthographic_size_monitor.h"
#include "ui/widgets/tech_support_indicator.h"
#include "ui/widgets/translated_label.h"
#include "ui/widgets/ui_standalone_f_text.h"
#include "ui/widgets/ui_tooltip.h"
#include "ui/windows/ui_background_tint.h"
#include "ui/windows/ui_components_window.h"
#include "ui/windows/ui_render_order.h"
#include "ui/windows/window_class.h"
#include "ui/widgets/ui_safe_area.h"

namespace game {

void RegisterUI() {
  RegisterCommonComponents();
  ComponentClass::Register<AnimationEventListner>();
  ComponentClass::Register<BezierPath>();
  ComponentClass::Register<BezierPathPoint>();
  ComponentClass::Register<CameraOrthographicSizeMonitor>();
  ComponentClass::Register<CoinsFlightAnimation>();
  ComponentClass::Register<UIBackgroundClickHandler>();
  ComponentClass::Register<UIFadeIn>();
  ComponentClass::Register<UIFadeOut>();
  ComponentClass::Register<UIFadeOutAndDestroy>();
  ComponentClass::Register<IndicatorAnimation>();
  ComponentClass::Register<UICloseButtonComponent>();
  ComponentClass::Register<UIRenderOrder>();
  ComponentClass::Register<UISafeArea>();
  ComponentClass::Register<UISound>();
  ComponentClass::Register<UITooltip>();
  ComponentClass::Register<UITooltipBackground>();
  ComponentClass::Register<ClickSound>();
  ComponentClass::Register<PlaySoundOnEnable>();
  ComponentClass::Register<AudioSourceLoadingMute>();
  ComponentClass::Register<BackgroundMusicPlaylist>();
  ComponentClass::Register<TechSupportIndicator>();
  ComponentClass::Register<TranslatedLabel>();

  WindowClass::Register<UIMaintenance>();
  WindowClass::Register<UIStandaloneFText>();
  WindowClass::Register<UITutorialBubble>();
}

}  // namespace game
