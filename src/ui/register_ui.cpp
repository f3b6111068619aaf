#include "ui/register_ui.h"

#include "common/object_tree.h"
#include "engine/component_class.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/bezier_path.h"
#include "ui/camera_orthographic_size_monitor.h"
#include "ui/coins_flight_animation.h"
#include "ui/fades.h"
#include "ui/indicator_animation.h"
#include "ui/sound_components.h"
#include "ui/tech_support_indicator.h"
#include "ui/translated_label.h"
#include "ui/ui_appear_animations.h"
#include "ui/ui_background_tint.h"
#include "ui/ui_components_window.h"
#include "ui/ui_maintenance.h"
#include "ui/ui_render_order.h"
#include "ui/ui_standalone_f_text.h"
#include "ui/ui_tooltip.h"
#include "ui/ui_tutorial_bubble.h"
#include "ui/window_class.h"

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
