/*
 * Places a won piece in its zone of the festival square and plays its appearance before the window
 * closes. DoStart finds the zone and points camera and highlight at the piece, Apply marks it as
 * seen, and ShowPlacement waits for the spawn animation and then closes the window. OnClose
 * refreshes the zone and passes control to return_action.
 */
#include "events/decor/ui_geo_society_decor_auto_apply.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "records/world/locations.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "world/festival/festival_zone_registry.h"

namespace game {
namespace {

constexpr const char* BUTTON = "ui_safe_area/buy_btn_anchor/buy_btn_anim/buy_btn";

}  // namespace

void UIGeoSocietyDecorAutoApply::Open(GvntBase& gvnt, const ProtoGeoSocietyDecor& decor, GvntProgress& progress,
                                      std::int32_t index, Action return_action) {
  // Pointers are captured because the window is set up later; event, decor and progress must still
  // exist by then.
  const auto init = [=, gvnt = &gvnt, decor = &decor, progress = &progress](UIGeoSocietyDecorAutoApply& window) {
    window.base_gvnt = gvnt;
    window.decor_proto = decor;
    window.progress = progress;
    window.progress_index = index;
    window.return_action = return_action;
  };
  UI::OpenAsync<UIGeoSocietyDecorAutoApply>({.init = init}).Forget();
}

void UIGeoSocietyDecorAutoApply::DoStart() {
  stage.BlockTaps();
  // Read once, so the piece must be in the inventory before the window starts; otherwise Apply
  // just closes.
  already_owned = base_gvnt->hub.inventory->Has(decor_proto->id, 1);  // whichever way it was won
  GeoSocietyLocationManager* const zone = G::self->festival_zones->GetForItem(decor_proto->id);
  if (!zone || !zone->IsAttachedToLocation()) return CloseSelf();  // the player may be in the other house
  // Shared ownership keeps the zone alive for the window and for the running animation.
  mgr = zone->shared_from_this();
  mgr->RefreshActiveDecor();
  mgr->FocusCameraOnDecor(decor_proto->id).Forget();
  mgr->HighlightDecorSelection(decor_proto->id);
  stage.LightUp();
  for (const char* part :
       {"ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn",
        "ui_safe_area/top_panel_anchor/top_panel_anim/flower_counter_anchor", "ui_safe_area/remove_decor_btn_anchor",
        "shop_plate_anchor/shop_plate_anim/shop_plate_01", "shop_plate_anchor/shop_plate_anim/shop_plate_02"})
    Part(part).Hide();
  Part(BUTTON)["image/buy_txt"].Write(L::T("Поставить"));
  Part(BUTTON).OnPress([this] { Apply(); });
}

void UIGeoSocietyDecorAutoApply::Apply() {
  // A press or Android back during the animation is swallowed here, so the piece is not spawned
  // twice.
  if (decor_application_anim_in_progress) return;
  if (!already_owned || !mgr) return CloseSelf();
  if (!progress->IsItemSeen(progress_index)) base_gvnt->TrackAppliedReward(decor_proto->id);
  progress->SetItemSeen(progress_index, true);
  ShowPlacement(this, mgr, decor_proto->id).Forget();
}

// A static coroutine that takes its arguments by value: they live in its own frame, so it can go
// on after the window is gone.
Task<void> UIGeoSocietyDecorAutoApply::ShowPlacement(Ref<UIGeoSocietyDecorAutoApply> window,
                                                     std::shared_ptr<GeoSocietyLocationManager> zone,
                                                     std::uint32_t decor_id) {
  // The destructor resets the flag when the block is left, also by an exception; a flag left set
  // would make Apply ignore every later press.
  struct InProgress {
    InProgress() { decor_application_anim_in_progress = true; }
    ~InProgress() { decor_application_anim_in_progress = false; }
  };
  {
    const InProgress in_progress;
    zone->HighlightReset();
    Sound::PlayOnceAt("sound/ui/furniture_place");
    UIExtensions::EnableUIInput(window->Part(BUTTON).As<Button>(), false);
    co_await zone->AnimateDecorSpawn(decor_id);
  }
  // The window may have closed during the wait, so it is tested before its button is touched.
  if (!window) co_return;
  UIExtensions::EnableUIInput(window->Part(BUTTON).As<Button>(), true);
  window->CloseSelf();
}

void UIGeoSocietyDecorAutoApply::OnClose() {
  stage.Close();
  if (mgr) mgr->RefreshActiveDecor();  // the pieces that come after it in the theme have made room for its show
  UIGvntCompetitiveWithMarkers::OnClose();
  // Comes after the base class has closed, so whatever the action opens does not meet this window
  // half open.
  if (const Action go_on = std::exchange(return_action, nullptr)) go_on();
}

bool UIGeoSocietyDecorAutoApply::OnAndroidBack() {
  Apply();
  return true;
}

}  // namespace game
