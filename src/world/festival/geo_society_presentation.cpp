// Presentation of a festival zone: the camera, the highlight, and a new piece that appears.
#include <algorithm>

#include "common/object_tree.h"
#include "engine/scene/scene_object.h"
#include "records/progression/rewards.h"
#include "world/camera/idle_camera_control.h"
#include "world/decor/decor_camera_viewport_settings.h"
#include "world/decor/highlighting_decor.h"
#include "world/festival/geo_society_location_manager.h"
#include "world/locations/animated_location_object.h"

namespace game {
namespace {

// FocusCameraOnCenter and FocusCameraOn use this size, but a piece with
// DecorCameraViewportSettings brings its own.
constexpr float FOCUS_SIZE = 3.5f;
constexpr float SPAWN_SECONDS = 1;

// A null object returns before SetTarget, so whatever was highlighted earlier stays highlighted;
// HighlightReset is what clears it.
void Highlight(SceneObject* object) {
  if (!object) return;
  const std::vector<Renderer*> pictures = GetComponentsRecursive<Renderer>(*object);
  HighlightingDecor::Instance().SetTarget(std::vector<Component*>(pictures.begin(), pictures.end()));
}

}  // namespace

// Takes the first entry of the theme that requires the item, then looks for its child by name in
// the visuals now shown, whichever theme was passed. Null means there is no theme, no visuals, no
// such entry or no such child.
SceneObject* GeoSocietyLocationManager::GetThemeChildForItem(Theme of_theme, std::uint32_t item_proto_id) const {
  if (!of_theme || !current_theme_visuals) return nullptr;
  const auto found = std::ranges::find(of_theme->decor, item_proto_id, &ConfGeoSocietyThemeChild::required_item);
  return found == of_theme->decor.end() ? nullptr : current_theme_visuals->Find(found->child);
}

void GeoSocietyLocationManager::HighlightDecorSelection(std::uint32_t item_proto_id) const {
  Highlight(GetThemeChildForItem(theme, item_proto_id));
}

void GeoSocietyLocationManager::HighlightThemeSelection() const {
  Highlight(current_theme_visuals.Get());
}

void GeoSocietyLocationManager::HighlightReset() const {
  HighlightingDecor::Instance().ResetTarget();
}

// The checks come first because GetThemeVisualsRoot loads a room, which would be wasted without a
// location or a camera.
void GeoSocietyLocationManager::FocusCameraOnCenter() const {
  if (!IsAttachedToLocation() || !camera_control) return;
  camera_control->FocusCamera({FOCUS_SIZE, GetThemeVisualsRoot().transform.Position() + Vec3{0, 1, 0}, {}});
}

// Returns the length of the flight in seconds, which ShowDecor waits out. Without a camera it is
// 0, so the piece appears with no flight.
float GeoSocietyLocationManager::FocusCameraOn(const SceneObject& decor) const {
  if (!camera_control) return 0;
  if (const auto* settings = decor.Get<DecorCameraViewportSettings>())
    return camera_control->FocusCamera(settings->GetFocusData());
  return camera_control->FocusCamera({FOCUS_SIZE, decor.transform.Position() + Vec3{0.7f, 0, 0.7f}, {}});
}

// HideDecorFrom hides a piece and those that come after it in the theme, until the decor is refreshed. What isn't a
// piece stays: nothing would show it again.
void GeoSocietyLocationManager::HideDecorFrom(std::uint32_t item_proto_id) const {
  // With pieces A, B, C and D, showing B hides B, C and D and leaves A. An item that the theme
  // lacks gives end() and hides nothing. The theme and its visuals must exist; ShowDecor makes
  // sure of that by finding the child first.
  const auto first = std::ranges::find(theme->decor, item_proto_id, &ConfGeoSocietyThemeChild::required_item);
  for (auto piece = first; piece != theme->decor.end(); ++piece)
    if (SceneObject* const child = current_theme_visuals->Find(piece->child)) child->SetActive(false);
}

// A theme of one piece may be animated as a whole.
void GeoSocietyLocationManager::SpawnDecor(SceneObject& decor) const {
  // The piece's own animation is preferred. Falling back to the whole theme is limited to a single
  // piece, since otherwise the spawn would play on something that other pieces share.
  auto* animated = decor.GetInChildren<AnimatedLocationObject>();
  if (!animated && GetThemeDecorCount() == 1) animated = current_theme_visuals->GetInChildren<AnimatedLocationObject>();
  if (animated) animated->Spawn(true);
}

Task<void> GeoSocietyLocationManager::AnimateDecorShow(std::uint32_t item_proto_id, bool play_spawn_anim) {
  return ShowDecor(weak_from_this(), item_proto_id, play_spawn_anim);
}

// Static and given a weak pointer, so that the flight and the spawn don't keep the manager alive:
// the strong one is dropped before each of these waits and taken again after the flight.
Task<void> GeoSocietyLocationManager::ShowDecor(Self weak, std::uint32_t item_proto_id, bool play_spawn_anim) {
  co_await weak.lock()->SelectThemeAsync(weak.lock()->GetThemeForItem(item_proto_id));
  auto self = weak.lock();
  // The theme is read anew, since the selection may have changed during the wait. An item without
  // a theme also ends here, as no child is found.
  const Ref<SceneObject> child = self ? self->GetThemeChildForItem(self->theme, item_proto_id) : nullptr;
  if (!child) co_return;
  // Hiding comes before the flight, so the camera arrives at an empty spot and the piece appears
  // there. Later pieces stay hidden after this returns.
  self->HideDecorFrom(item_proto_id);
  const float flight = self->FocusCameraOn(*child);
  self.reset();
  co_await Seconds{flight};
  self = weak.lock();
  // The manager and the child are checked separately: the zone may still exist while its visuals
  // were released during the flight.
  if (!self || !child) co_return;
  child->SetActive(true);
  if (!play_spawn_anim) co_return;
  self->SpawnDecor(*child);
  self.reset();
  co_await Seconds{SPAWN_SECONDS};
}

}  // namespace game
