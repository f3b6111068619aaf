/*
 * Prepares the idle scene for showing a decor item: it finds the item's place, tells whether the
 * item belongs to another location, shuts off decor input, moves the camera and turns on a light.
 * Close gives back the input and puts out the light, but leaves the camera where it is.
 */
#include "events/decor/decor_stage.h"

#include <algorithm>
#include <utility>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/drawing/camera.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/camera/idle_camera_control.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/festival_zone_registry.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/locations/slot_registries.h"
#include "world/scene/world_scene_context.h"

namespace game {

DecorPlaceholderFestive* DecorStage::FindPlaceholder(EnumFestiveDecorSlot slot) {
  const Location* const location = G::self->location_context->current_location();
  // Null if there is no current location or it has no festive decor.
  return location && location->festive_decor ? location->festive_decor->FindPlaceholder(slot) : nullptr;
}

bool DecorStage::IsFromElsewhere(std::uint32_t item) {
  if (const auto* const decor = G::self->conf->Find<ProtoFestiveDecor>(item)) return !FindPlaceholder(decor->slot);
  bool has_zone = false, is_here = false;
  G::self->conf->Foreach<ProtoGeoSocietyLocationTheme>([&](const ProtoGeoSocietyLocationTheme& theme) {
    if (std::ranges::count(theme.decor, item, &ConfGeoSocietyThemeChild::required_item) == 0) return;
    const GeoSocietyLocationManager* const zone = G::self->festival_zones->Get(theme.zone);
    has_zone = true;
    is_here |= zone && zone->IsAttachedToLocation();
  });
  // An item that no theme lists is not from elsewhere. One that several themes list is here as
  // soon as one of their zones is attached; a zone that is not found counts as not attached.
  return has_zone && !is_here;
}

void DecorStage::BlockTaps() {
  // The flag lets repeated calls switch the input off once, and lets Close switch it on only if
  // this stage had switched it off.
  if (!std::exchange(blocks_taps, true)) UI::decor_input_enabled(false);
}

void DecorStage::FocusOn(DecorPlaceholderBase& placeholder) {
  G::self->idle_mode->camera_control->FocusCamera(placeholder.GetFocusViewport());
}

void DecorStage::LightUp() {
  light_go = Place(G::self->idle_mode->camera_control->cam->Owner())["camera_light_buffer/light"];
  light_go->SetActive(true);
}

void DecorStage::Close() {
  if (std::exchange(blocks_taps, false)) UI::decor_input_enabled(true);
  if (light_go) light_go->SetActive(false);
}

}  // namespace game
