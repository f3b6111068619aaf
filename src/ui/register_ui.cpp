/*
 * Registers the component types that layouts may use, and the window types with their prefabs and
 * options. RegisterUI takes the common components first, then its own, then the windows; those
 * beside the story are grouped in RegisterNotices. Components are registered by type alone, so a
 * component's name and fields come from its class, as NAME and Fields do in LongClickHandler.
 */
#include "ui/register_ui.h"

#include "common/object_tree.h"
#include "engine/scene/component_class.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/dialogs/ui_blocking_overlay.h"
#include "ui/dialogs/ui_hint_core_loop.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/dialogs/ui_tutorial_mask.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/graphs/animation_ex.h"
#include "ui/lists/scroll_rect_verbose.h"
#include "ui/lists/ui_accordion_widget.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/loading/ui_spinner.h"
#include "ui/motion/bezier_path.h"
#include "ui/motion/fades.h"
#include "ui/motion/indicator_animation.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/pointer/long_click_handler.h"
#include "ui/pointer/outside_click_handler.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/rewards/flight_animation.h"
#include "ui/sound/solo_sound.h"
#include "ui/sound/sound_components.h"
#include "ui/sound/sound_takes.h"
#include "ui/texts/text_field_validate_i18n.h"
#include "ui/texts/ui_tap_to_continue_btn.h"
#include "ui/texts/ui_url_click_listener.h"
#include "ui/widgets/call_ui_trigger.h"
#include "ui/widgets/camera_orthographic_size_monitor.h"
#include "ui/widgets/centers_few.h"
#include "ui/widgets/crowds_out.h"
#include "ui/widgets/fitting_group.h"
#include "ui/widgets/location_scaler.h"
#include "ui/widgets/sprite_variants.h"
#include "ui/widgets/stays_in_view.h"
#include "ui/widgets/tech_support_indicator.h"
#include "ui/widgets/translated_label.h"
#include "ui/widgets/ui_min_max_counter.h"
#include "ui/widgets/ui_safe_area.h"
#include "ui/widgets/ui_standalone_f_text.h"
#include "ui/widgets/ui_tooltip.h"
#include "ui/windows/ui_background_tint.h"
#include "ui/windows/ui_components_window.h"
#include "ui/windows/ui_render_order.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// The game goes on without what it only tells the player.
void RegisterNotices() {
  // The guard has a name so that it lives to the end of the function and covers the registrations
  // below; an unnamed temporary would be gone at its semicolon.
  const WindowClass::BesideTheStory here;
  // Options are designated initializers: C++ wants them in the order in which the struct declares
  // them, and those left out keep their defaults. Here is_exclusive is switched off, for this
  // window alone.
  WindowClass::Register<UIBlockingOverlay>({.prefab = "ui/backplate", .has_tint = false, .is_exclusive = false});
  WindowClass::Register<UIHintCoreLoop>({.prefab = "ui/help_tutorial"});
  WindowClass::Register<UIMaintenance>({.prefab = "ui/technical_maintenance", .sorting_layer = "System"});
  // UIMessage and UIYesNoDialog are the two windows here of type DIALOG, and both lie in the
  // System layer.
  WindowClass::Register<UIMessage>({.prefab = "ui/message_screen", .sorting_layer = "System", .type = UIType::DIALOG});
  // Shares the Loading layer with the loading screens but, unlike them, leaves its type at the
  // default.
  WindowClass::Register<UISpinner>(
      {.prefab = "ui/club_loading_indicator", .sorting_layer = "Loading", .has_tint = false});
  WindowClass::Register<UIStandaloneFText>({.prefab = "ui/club_dialog_pivot_standalone",
                                            .sorting_layer = "System",
                                            .has_tint = false,
                                            .main_animator_path = "wrapper"});
  WindowClass::Register<UIYesNoDialog>(
      {.prefab = "ui/yes_no_dialog", .sorting_layer = "System", .type = UIType::DIALOG});
  // The title screen and the sign-in window, which wait under it, lie in this layer, too.
  WindowClass::Register<UILongLoadingIndicator>(
      "UILongLoadingIndicatorNoTint", {.has_tint = false},
      {.prefab = "ui/long_loding_indicator", .sorting_layer = "Loading", .type = UIType::NONE, .has_tint = false});
  // The same class and prefab under a second name; the first pair of braces tells the two apart.
  // Layer and tint are left at the registration's defaults here, where the NoTint one sets both.
  WindowClass::Register<UILongLoadingIndicator>("UILongLoadingIndicatorWithTint", {.has_tint = true},
                                                {.prefab = "ui/long_loding_indicator", .type = UIType::NONE});
}

}  // namespace

void RegisterUI() {
  RegisterCommonComponents();
  ComponentClass::Register<AnimationEventListner>();
  ComponentClass::Register<AnimationGraphs>();
  ComponentClass::Register<AudioSourceLoadingMute>();
  ComponentClass::Register<BackgroundMusicPlaylist>();
  ComponentClass::Register<BezierPath>();
  ComponentClass::Register<BezierPathPoint>();
  ComponentClass::Register<CallUITrigger>();
  ComponentClass::Register<CameraOrthographicSizeMonitor>();
  ComponentClass::Register<ClickSound>();
  // Looks for a BezierPath on its own object when it is created; in a layout without one its burst
  // is empty.
  ComponentClass::Register<CoinsFlightAnimation>();
  ComponentClass::Register<FittingColumn>();
  ComponentClass::Register<FittingRow>();
  // A flight reads its positions and tangents from FlightAnimationPoint components, so the two
  // registrations belong together.
  ComponentClass::Register<FlightAnimation>();
  ComponentClass::Register<FlightAnimationPoint>();
  ComponentClass::Register<IndicatorAnimation>();
  ComponentClass::Register<LocationScaler>();
  // A layout can set hold_time, which is 1 second otherwise. OnLongClick is a function and not
  // among the fields, so it has to be set in code.
  ComponentClass::Register<LongClickHandler>();
  // Has no fields for a layout, and does nothing until code sets OnClickOutside.
  ComponentClass::Register<OutsideClickHandler>();
  ComponentClass::Register<PlaySoundOnEnable>();
  ComponentClass::Register<SoloSound>();
  ComponentClass::Register<SoundTakes>();
  ComponentClass::Register<RawImageVariants>();
  ComponentClass::Register<ScrollRectVerbose>();
  ComponentClass::Register<SpriteVariants>();
  ComponentClass::Register<CentersFew>();
  ComponentClass::Register<CrowdsOut>();
  ComponentClass::Register<StaysInView>();
  ComponentClass::Register<TechSupportIndicator>();
  ComponentClass::Register<TranslatedLabel>();
  ComponentClass::Register<UIAccordionWidget>();
  ComponentClass::Register<UIBackgroundClickHandler>();
  ComponentClass::Register<UICloseButtonComponent>();
  ComponentClass::Register<UIFadeIn>();
  ComponentClass::Register<UIFadeOut>();
  ComponentClass::Register<UIFadeOutAndDestroy>();
  ComponentClass::Register<UIMinMaxCounter>();
  ComponentClass::Register<UIRenderOrder>();
  ComponentClass::Register<UISafeArea>();
  ComponentClass::Register<UISound>();
  ComponentClass::Register<UITapToContinueBtn>();
  ComponentClass::Register<UITextFieldValidate>();
  ComponentClass::Register<UITooltip>();
  ComponentClass::Register<UITooltipBackground>();
  // Focus is a component nested in the window class; the mask itself is registered with the
  // windows below.
  ComponentClass::Register<UITutorialMask::Focus>();
  ComponentClass::Register<UIUrlClickListener>();

  // The three fans have the same options and differ in class and prefab, so a change to one has to
  // be made three times to keep them alike. They share one animator path, which ties the three
  // prefabs to the same node names.
  WindowClass::Register<UILoadingFan>({.prefab = "ui/loading_screen",
                                       .sorting_layer = "Loading",
                                       .type = UIType::NONE,
                                       .has_tint = false,
                                       .unloads_at_once = true,
                                       .main_animator_path = "pattern/fan"});
  WindowClass::Register<UILoadingFanHard>({.prefab = "ui/loading_screen_hard",
                                           .sorting_layer = "Loading",
                                           .type = UIType::NONE,
                                           .has_tint = false,
                                           .unloads_at_once = true,
                                           .main_animator_path = "pattern/fan"});
  WindowClass::Register<UILoadingFanVeryHard>({.prefab = "ui/loading_screen_superhard",
                                               .sorting_layer = "Loading",
                                               .type = UIType::NONE,
                                               .has_tint = false,
                                               .unloads_at_once = true,
                                               .main_animator_path = "pattern/fan"});
  // The bubble and the mask are the two windows here that set is_modal, and both go without a
  // tint. The bubble has type NONE, while the mask keeps the default type.
  WindowClass::Register<UITutorialBubble>(
      {.prefab = "ui/tutorial_screen", .type = UIType::NONE, .has_tint = false, .is_modal = true});
  WindowClass::Register<UITutorialMask>({.prefab = "ui/tutorial_mask_ui", .has_tint = false, .is_modal = true});
  // The guard in RegisterNotices ends with this call, so the windows above, and whatever is added
  // below, stay outside it.
  RegisterNotices();
}

}  // namespace game
