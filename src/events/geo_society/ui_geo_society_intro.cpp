#include "events/geo_society/ui_geo_society_intro.h"

#include "common/g.h"
#include "common/l.h"
#include "core/held_flag.h"
#include "events/ui/gvnt_helper.h"
#include "ui/ui_extensions.h"
#include "world/camera/idle_camera_control.h"
#include "world/festival/festival_zone_registry.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// The player can't move the camera meanwhile.
class CameraHold {
 public:
  CameraHold() { Set(false); }
  CameraHold(const CameraHold&) = delete;
  ~CameraHold() { Set(true); }

 private:
  static void Set(bool is_interactive) {
    if (!G::InGame() || !G::self->idle_mode) return;
    GameModeIdle& idle = *G::self->idle_mode;
    idle.camera_is_interactive = is_interactive;
    idle.camera_control->SetEnabled(is_interactive && idle.entered);  // the game may have restarted
  }
};

}  // namespace

Task<void> UIGeoSocietyIntro::Open(std::uint32_t theme_or_preview_spec_id, bool rollback_preview_on_close,
                                   std::function<void()> on_close, std::string description) {
  UIMarkersUtil::Hide();
  const CameraHold hold;
  // No window is open on the way there, and that of an event that is over would come in between.
  const HeldFlag no_others{UIGvntHelper::hold_check_fullscreen_dialog};
  co_await ShowPreviewTheme(theme_or_preview_spec_id);
  co_await Seconds(0.2f);
  if (!G::self || !G::self->gvnt_hub) co_return;  // the game restarts
  UIGvntHelper::AnalyticsLogActionCurGvnt("location_opened");
  const auto end = [on_close] {
    UIMarkersUtil::Show();
    if (on_close) on_close();
  };
  const UI::UIWindowInitializer<UIGeoSocietyIntro> init = [=](UIGeoSocietyIntro& window) {
    window.rollback_preview_on_close = rollback_preview_on_close;
    window.description = description;
    window.AddCloseCb(end);
  };
  co_await UI::OpenAsync<UIGeoSocietyIntro>({.init = init});
}

Task<void> UIGeoSocietyIntro::ShowPreviewTheme(std::uint32_t theme_or_preview_spec_id) {
  return G::self->festival_zones->Preview(theme_or_preview_spec_id, *G::self->location_context->world);
}

void UIGeoSocietyIntro::Start() {
  if (description.empty()) description = L::T("Воссоздай отважное морское путешествие на Пиратский остров!");
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_text").Write(description);
  const Place button = Part("continue_btn_anchor/continue_btn_anim/continue_btn");
  UIExtensions::SetupContinueButton(button);
  button.OnPress([this] {
    GoToBack();
    CloseSelf();
  });
}

void UIGeoSocietyIntro::GoToBack() {
  if (rollback_preview_on_close && G::InGame() && G::self->festival_zones->IsInPreview())
    G::self->festival_zones->PreviewRollback();
}

}  // namespace game
