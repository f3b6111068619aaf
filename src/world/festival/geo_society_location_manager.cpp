// The themes of a zone, and how they are shown. geo_society_presentation.cpp has what leads the player's eye.
#include "world/festival/geo_society_location_manager.h"

#include <algorithm>
#include <utility>

#include "assets/assets.h"
#include "assets/sprite_atlas_cellar.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "ui/place.h"
#include "world/camera/idle_camera_control.h"
#include "world/festival/geo_society_hideable.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location.h"
#include "world/rendering/iso.h"
#include "world/scene/world_scene.h"

namespace game {

using Manager = GeoSocietyLocationManager;

namespace {

// A location may have been rebuilt without it.
template <class Attached>
bool HasPlaceForThemes(const Attached& attached) {
  const Place location = attached.location->Owner();
  // The rooms on the path are requested before the search, since the place for themes may lie in
  // one of them. The room path starts with the location's name, while Find starts below the
  // location.
  attached.location->EnsureRequiredRooms(location->Name() + "/" + attached.theme_visuals_root_path);
  if (location.Find(attached.theme_visuals_root_path)) return true;
  Log::Error(location->Name() + " has no place for themes at " + attached.theme_visuals_root_path);
  return false;
}

}  // namespace

Manager::GeoSocietyLocationManager(Configs& configs, Ref<IdleCameraControl> camera_control, EnumFestivalZone zone_id)
    : zone_id(zone_id), configs(configs), camera_control(camera_control) {}

// The pieces

void Manager::ProvideDecorStorageForPreview(std::shared_ptr<IGeoSocietyDecorStorage> storage) {
  // Only the first storage is shelved. If a second preview follows without a rollback, the shelved
  // one is still the storage from before both.
  if (!shelved_decor_storage) shelved_decor_storage = decor_storage;
  decor_storage = std::move(storage);
  RefreshActiveDecor();
}

void Manager::RollbackDecorStorageForPreview() {
  if (!shelved_decor_storage) return;
  decor_storage = shelved_decor_storage;
  RefreshActiveDecor();
}

bool Manager::HasAnyDecorForTheme(const ProtoGeoSocietyLocationTheme& proto) const {
  // Without a storage no theme has any decor, so callers need not check for it.
  return decor_storage && decor_storage->HasAnyDecor(proto);
}

bool Manager::HasAnyDecorForTheme(std::uint32_t theme_id) const {
  return HasAnyDecorForTheme(configs.Get<ProtoGeoSocietyLocationTheme>(theme_id));
}

bool Manager::HasAnyDecorCollected() const {
  return std::ranges::any_of(GetAvailableThemes(), [this](Theme each) { return HasAnyDecorForTheme(*each); });
}

std::int32_t Manager::GetThemeDecorCount() const {
  return theme ? std::int32_t(theme->decor.size()) : 0;
}

// The player's themes

bool Manager::ThemeIsUnlocked(const DataLocationTheme& dt) {
  return dt.status == EnumLocationThemeStatus::Active || dt.status == EnumLocationThemeStatus::Opened;
}

Manager::Theme Manager::FindTheme(std::uint32_t theme_id) const {
  return configs.Find<ProtoGeoSocietyLocationTheme>(theme_id);
}

// Gives -1 for a theme that is not in the list, which ChangeStatus ignores.
std::int32_t Manager::GetIndexTheme(std::uint32_t theme_id) const {
  const auto found = std::ranges::find(themes, theme_id, &DataLocationTheme::theme_id);
  return found == themes.end() ? -1 : std::int32_t(found - themes.begin());
}

// The list holds one active row at most: Load, AddTheme and SetActiveTheme turn the former one
// into an opened one.
std::int32_t Manager::GetIndexActiveTheme() const {
  const auto found = std::ranges::find(themes, EnumLocationThemeStatus::Active, &DataLocationTheme::status);
  return found == themes.end() ? -1 : std::int32_t(found - themes.begin());
}

// An index out of range does nothing, so the -1 of the two index methods can be passed straight
// in.
void Manager::ChangeStatus(std::int32_t index, EnumLocationThemeStatus status) {
  if (index >= 0 && index < std::ssize(themes)) themes[std::size_t(index)].status = status;
}

// AddTheme adds a theme anew that was taken back, which stays in the list until the next load. An event's theme takes
// the place of the player's choice only when a piece of it is won.
void Manager::AddTheme(std::uint32_t theme_id) {
  // The closed row has to go first, or the check below would find it and the theme would stay
  // closed.
  std::erase_if(themes, [&](const DataLocationTheme& row) {
    return row.theme_id == theme_id && row.status == EnumLocationThemeStatus::Closed;
  });
  if (GetIndexTheme(theme_id) >= 0) return;
  // Say A is active and B is added. Without a piece of B, A stays active and B is only opened;
  // with one, A becomes opened and B active. This changes the list alone: showing the theme is a
  // separate call.
  const bool is_chosen = !FindActiveTheme() || HasAnyDecorForTheme(theme_id);
  if (is_chosen) ChangeStatus(GetIndexActiveTheme(), EnumLocationThemeStatus::Opened);
  DataLocationTheme& row = themes.emplace_back();
  row.theme_id = theme_id;
  row.status = is_chosen ? EnumLocationThemeStatus::Active : EnumLocationThemeStatus::Opened;
}

// CloseThemeIfEmpty shows the player's choice again: the event had cleared the zone.
void Manager::CloseThemeIfEmpty(std::uint32_t theme_id) {
  if (HasAnyDecorForTheme(theme_id)) return;
  // Closing comes before the search for the active theme. If the closed theme was itself the
  // active one, the search now finds none and the zone is cleared.
  ChangeStatus(GetIndexTheme(theme_id), EnumLocationThemeStatus::Closed);
  SelectThemeAsync(FindActiveTheme()).Forget();
}

// Changes the shown theme and the list together. Null means that no theme is active: the former
// one stays in the list as opened.
void Manager::SetActiveTheme(Theme selected) {
  theme = selected;
  if (selected)
    SetActiveTheme(selected->id);
  else
    ChangeStatus(GetIndexActiveTheme(), EnumLocationThemeStatus::Opened);
}

void Manager::SetActiveTheme(std::uint32_t theme_id) {
  const std::int32_t index = GetIndexTheme(theme_id);
  // A theme that is not in the list can be shown, but it does not replace the player's saved
  // choice.
  if (index < 0) return;
  // If the theme is active already, it is opened here and made active again by the next line. The
  // rows do not move, so the index stays valid.
  ChangeStatus(GetIndexActiveTheme(), EnumLocationThemeStatus::Opened);
  ChangeStatus(index, EnumLocationThemeStatus::Active);
}

// Null has two causes: no row is active, or the configuration no longer has the active row's
// theme.
Manager::Theme Manager::FindActiveTheme() const {
  const std::int32_t index = GetIndexActiveTheme();
  return index < 0 ? nullptr : FindTheme(themes[std::size_t(index)].theme_id);
}

std::vector<Manager::Theme> Manager::GetAvailableThemes() const {
  std::vector<Theme> available;
  for (const DataLocationTheme& row : themes)
    if (Theme each = ThemeIsUnlocked(row) ? FindTheme(row.theme_id) : nullptr) available.push_back(each);
  return available;
}

std::vector<Manager::Theme> Manager::GetOpenedThemes() const {
  std::vector<Theme> opened;
  for (const DataLocationTheme& row : themes)
    if (Theme each = row.status == EnumLocationThemeStatus::Opened ? FindTheme(row.theme_id) : nullptr)
      opened.push_back(each);
  return opened;
}

// Leaves out the active theme, and those of which no piece is there.
std::vector<Manager::Theme> Manager::GetOpenedThemesToChoose() const {
  std::vector<Theme> opened = GetOpenedThemes();
  std::erase_if(opened, [this](Theme each) { return !HasAnyDecorForTheme(*each); });
  return opened;
}

// Closed rows are searched as well, and the first theme in list order that asks for the item wins.
Manager::Theme Manager::GetThemeForItem(std::uint32_t item_proto_id) const {
  for (const DataLocationTheme& row : themes) {
    Theme each = FindTheme(row.theme_id);
    if (each && std::ranges::count(each->decor, item_proto_id, &ConfGeoSocietyThemeChild::required_item) > 0)
      return each;
  }
  return nullptr;
}

void Manager::Load(const DataGame& data_game) {
  themes.clear();
  for (const DataLocationTheme& row : data_game.location_themes) {
    // Rows that are closed, unknown to the configuration or of another zone are dropped here.
    Theme known = ThemeIsUnlocked(row) ? FindTheme(row.theme_id) : nullptr;
    if (!known || known->zone != zone_id) continue;
    // Must be read before the row is added, or the row would count itself. Of two active rows the
    // first stays active and the second becomes opened.
    const bool has_active = GetIndexActiveTheme() >= 0;  // a theme that an update has brought back was active, too
    themes.push_back(row);
    if (has_active) themes.back().status = EnumLocationThemeStatus::Opened;
  }
  // A theme that is already set, by a selection or a preview, is not replaced by the loaded one.
  if (theme) return;
  if (Theme active = FindActiveTheme()) SelectThemeAsync(active).Forget();
}

void Manager::Save(DataGame& data_game) const {
  // Appends without clearing, because a manager holds the rows of its own zone only and those of
  // others must survive. The list has to be emptied before the first zone saves.
  data_game.location_themes.insert(data_game.location_themes.end(), themes.begin(), themes.end());
}

// The location

Manager::AttachedLocation::AttachedLocation(Ref<Location> location, std::string theme_visuals_root_path)
    : location(location), theme_visuals_root_path(std::move(theme_visuals_root_path)) {
  // Several objects may share one slot, so each slot keeps a list, and they are all hidden or
  // shown together.
  for (auto* hideable : GetComponentsRecursive<GeoSocietyHideable>(location->Owner()))
    hideables[hideable->slot].emplace_back(&hideable->Owner());
}

void Manager::AttachedLocation::SetHidden(EnumGeoSocietyHideableObject slot, bool hidden) const {
  const auto found = hideables.find(slot);
  if (found == hideables.end()) return;
  for (const Ref<SceneObject>& object : found->second)
    if (object) object->SetActive(!hidden);
}

Task<void> Manager::AttachToLocation(Ref<Location> location, bool wait_theme) {
  const auto& zones = location->proto->festival_zones;
  const auto found = std::ranges::find(zones, zone_id, &ConfLocationFestivalZone::zone);
  // A location without this zone leaves the manager as it was.
  if (found == zones.end()) co_return;
  attached_location = AttachedLocation(location, found->theme_visuals_root);
  // Without wait_theme the location is attached but nothing is displayed yet; that is left to a
  // later call.
  if (wait_theme) co_await DisplaySelectedThemeAsync();
}

void Manager::DetachFromLocation() {
  // The visuals go first: releasing them shows the hidden objects again, and that needs the list
  // in attached_location.
  ReleaseCurrentVisuals();
  attached_location = {};
}

void Manager::OnRoomLoaded() {
  if (!IsAttachedToLocation()) return;
  // The new room may hold hideable objects that were not there at the last search, so the list is
  // built anew. The refresh then hides those whose place a piece has taken.
  attached_location = AttachedLocation(attached_location.location, attached_location.theme_visuals_root_path);
  RefreshActiveDecor();
}

// Expects the path to exist; both display methods ask HasPlaceForThemes first.
SceneObject& Manager::GetThemeVisualsRoot() const {
  const std::string& path = attached_location.theme_visuals_root_path;
  const Place location = attached_location.location->Owner();
  attached_location.location->EnsureRequiredRooms(location->Name() + "/" + path);
  return location[path];
}

// Display of the chosen theme

Task<void> Manager::SelectThemeAsync(Theme selected) {
  if (selected == theme) co_return;
  SetActiveTheme(selected);
  // When not attached, only the choice is recorded; it is displayed once a location is attached
  // and asked to show it.
  if (IsAttachedToLocation()) co_await DisplaySelectedThemeAsync();
}

void Manager::SelectThemeSync(Theme selected) {
  if (selected == theme) return;
  SetActiveTheme(selected);
  if (IsAttachedToLocation()) DisplaySelectedThemeSync();
}

// Sets the shown theme but leaves the list alone, so the saved choice outlives the preview. The
// exchange comes first in the condition and therefore takes effect even without a location.
void Manager::PreviewThemeSync(Theme shown) {
  if (std::exchange(theme, shown) != shown && IsAttachedToLocation()) DisplaySelectedThemeSync();
}

Task<void> Manager::DisplaySelectedThemeAsync() {
  // Passes a weak pointer, so that a slow load does not keep the manager alive.
  return DisplayWhenLoaded(weak_from_this());
}

void Manager::DisplaySelectedThemeSync() {
  // Releasing before the checks means that a null theme, or one without a place, still clears the
  // zone.
  ReleaseCurrentVisuals();
  if (!theme || !HasPlaceForThemes(attached_location)) return;
  const Assets::Params params{.parent = &GetThemeVisualsRoot(),
                              .world_position_stays = false,
                              .can_be_null = true,
                              .preprocess_asset = PreprocessAsset};
  if (SceneObject* const visuals = Assets::Request(theme->root_prefab, params)) SetupVisuals(*visuals);
}

// Without the theme's bundle, which may have yet to come to the device, the zone stays bare and the house opens.
Task<void> Manager::DisplayWhenLoaded(Self weak) {
  auto self = weak.lock();
  self->ReleaseCurrentVisuals();
  // Taken after the release, which has just raised the counter. If displays goes from 4 to 5, this
  // call remembers 5; another selection during the load makes it 6, and the late visuals are
  // dropped below.
  const std::int32_t display = self->displays;
  if (!self->theme || !HasPlaceForThemes(self->attached_location)) co_return;
  const Ref<SceneObject> parent = &self->GetThemeVisualsRoot();
  const std::string prefab = self->theme->root_prefab;
  // Parent and prefab name were copied above because the manager may be destroyed during the wait.
  self.reset();
  SceneObject* visuals =
      co_await Assets::RequestAsync(prefab, {.can_be_null = true, .preprocess_asset = PreprocessAsset});
  if (!visuals) co_return;
  self = weak.lock();
  // The loaded object has no owner yet, so it must be released here if the manager is gone, a
  // newer display or a detach has come between, or the parent no longer exists.
  if (!self || display != self->displays || !parent) co_return Assets::Release(visuals);
  visuals->SetParent(parent.Get(), Keep::Local);
  self->SetupVisuals(*visuals);
}

void Manager::ReleaseCurrentVisuals() {
  // Raised even when nothing is shown: this is what cancels a load still under way.
  ++displays;
  // The list is emptied as it is read, so objects hidden for the old theme are not carried over to
  // the next.
  for (const EnumGeoSocietyHideableObject kind : std::exchange(hidden, {})) attached_location.SetHidden(kind, false);
  Assets::Release(std::exchange(current_theme_visuals, nullptr).Get());
}

void Manager::SetupVisuals(SceneObject& visuals) {
  // Set before anything else, since RefreshActiveDecor at the end does nothing without it.
  current_theme_visuals = &visuals;
  std::string name = visuals.Name();
  constexpr std::string_view CLONE = "(Clone)";
  // Removes each occurrence: "Oak(Clone)(Clone)" becomes "Oak". Every pass shortens the name, so
  // the loop ends.
  for (std::size_t at; (at = name.find(CLONE)) != name.npos;) name.erase(at, CLONE.size());
  visuals.SetName(name);
  // The transform is reset before the depth loop, because the drawing order is computed from the
  // position.
  visuals.transform.ResetLocal();
  for (IsoDepth* iso : GetComponentsRecursive<IsoDepth>(visuals)) {
    iso->curr_order = Iso::CalcOrder(iso->Placement().Position()) + iso->offset_order;
    Iso::Apply(*iso, iso->curr_order);
  }
  WorldScene::PrepareLocationObjects(visuals);
  for (AnimatedLocationObject* animated : GetComponentsRecursive<AnimatedLocationObject>(visuals)) animated->Idle();
  RecoverMissingSprites(visuals, "DisplaySelectedThemeEx", name);
  RefreshActiveDecor();
}

// Works in two passes. The first switches each piece on or off and collects what the present ones
// hide; the second applies that list. If A and B both hide the same object and only A is there,
// the object stays hidden, whichever piece comes later.
void Manager::RefreshActiveDecor() {
  if (!theme || !IsAttachedToLocation() || !current_theme_visuals) return;
  hidden.clear();
  for (const ConfGeoSocietyThemeChild& piece : theme->decor) {
    SceneObject* child = current_theme_visuals->Find(piece.child);
    if (!child) {
      Log::Error("not found " + piece.child);
      // A piece without its child is skipped, and what it would hide is not collected, so the
      // original object stays in view.
      continue;
    }
    const bool has = decor_storage && decor_storage->HasDecor(piece, *child);
    child->SetActive(has);
    if (has) hidden.insert(hidden.end(), piece.hides.begin(), piece.hides.end());
  }
  // Several pieces may take the place of the same object: one of them is enough.
  for (const ConfGeoSocietyThemeChild& piece : theme->decor)
    for (const EnumGeoSocietyHideableObject kind : piece.hides)
      attached_location.SetHidden(kind, std::ranges::count(hidden, kind) > 0);
}

// Runs on the asset without a manager at hand, so it has no name of visuals to report.
// SetupVisuals repeats the recovery on the placed object.
void Manager::PreprocessAsset(SceneObject& asset) {
  RecoverMissingSprites(asset, "PreprocessAsset", "");
}

// A picture that stays away must not keep the others from the player.
void Manager::RecoverMissingSprites(SceneObject& decor_go, std::string_view caller_context,
                                    const std::string& current_visuals) {
  try {
    MissingSpriteRecovery::RecoverMissingSprites(decor_go);
  } catch (const std::exception& e) {
    // The report tells which of the two callers failed, the type and text of the exception, the
    // visuals and the game mode. It is sent without waiting, and the display goes on.
    const std::string error = Format("Failed to recover missing sprites ({0}), {1}: '{2}', ",
                                     {std::string(caller_context), BareName(typeid(e)), e.what()});
    Log::ErrorRemote(error + Format("current visuals: '{0}', game mode: '{1}'",
                                    {current_visuals, std::int32_t(G::self->game_loop->current_mode())}))
        .Forget();
  }
}

}  // namespace game
