/*
 * Keeps a shop's preview reversible. The constructor finds the placeholders and whatever would
 * stand in their way, records the present state, and hides the obstacles. Show passes options to
 * the placeholders through DecorState. The preview ends either with Rollback, which restores from
 * the records, or with LeaveToScene, which leaves the chosen decor in place and keeps the hidden
 * objects disabled. Both bring the characters back.
 */
#include "world/decor/decor_preview.h"

#include <algorithm>

#include "common/g.h"
#include "progression/record_names.h"
#include "records/shop/shop.h"
#include "records/world/locations.h"
#include "save/known_records.h"
#include "world/camera/idle_camera_control.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/decor/decor_placeholder.h"
#include "world/decor/decor_state.h"
#include "world/idle/cutscenes/idle_cutscene_manager.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/quests/quest_pending_task_environment.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// Appends the T found at each path in the current location. Paths of another location and objects
// that are missing or have no T are passed over, so out_list can be shorter than paths and its
// indices need not match.
template <class T>
void FillListByPaths(const std::vector<std::string>& paths, std::vector<Ref<T>>& out_list) {
  Location* location = G::self->location_context->current_location();
  if (!location) return;
  for (const std::string& path : paths) {
    // Comes before the search, which can only find objects in rooms that exist.
    location->EnsureRequiredRooms(path);
    const auto below = DecorPlaceholderBase::ToLocationChildPath(path, location->Owner().Name());
    const SceneObject* object = below && !below->empty() ? location->Owner().Find(*below) : nullptr;
    if (T* component = object ? object->Get<T>() : nullptr) out_list.emplace_back(component);
  }
}

}  // namespace

DecorPreview::DecorPreview(const ConfShopDecor& shop, Configs& configs, CutsceneDecorManager& cutscene_decor)
    : configs(configs), cutscene_decor(cutscene_decor) {
  ResolveAffectedPlaceholders(shop);
  SavePlaceholdersInitialState();
  HideConflictingObjects();
}

void DecorPreview::ResolveAffectedPlaceholders(const ConfShopDecor& shop) {
  FillListByPaths(shop.affected_placeholders, placeholders);
  // Show speaks to DecorState and not to the placeholders, so they must be subscribed before the
  // first option is shown.
  for (const Ref<DecorPlaceholder>& placeholder : placeholders) placeholder->WakeUp();
  FillListByPaths(shop.hides_objects, objects_to_hide);
  FillListById(shop.hides_cutscene_decors);
}

void DecorPreview::FillListById(const std::vector<std::uint32_t>& ids) {
  for (const ProtoCutsceneDecor* proto : KnownRecords<ProtoCutsceneDecor>(configs, ids)) {
    const SceneObject* object = CutsceneUtils::FindGameObject(GetSceneName(*proto));
    if (auto* decor = object ? object->Get<CutsceneDecor>() : nullptr) cutscene_decor_to_hide.emplace_back(decor);
  }
}

void DecorPreview::SavePlaceholdersInitialState() {
  // Entry i belongs to placeholders[i], which Rollback relies on. The id is stored as well, so
  // that the choice can be restored even if the placeholder is gone by then.
  for (const Ref<DecorPlaceholder>& placeholder : placeholders)
    saved_placeholder_states.push_back(
        {placeholder->id, placeholder->Owner().IsActiveSelf(), placeholder->GetSavedItemId()});
}

void DecorPreview::HideConflictingObjects() {
  for (const Ref<LocationObject>& object : objects_to_hide) {
    // Each flag is read just before its object is hidden, and one is pushed for every object to
    // keep the indices in step.
    saved_hidden_states.push_back(object->Owner().IsActiveSelf());
    object->Owner().SetActive(false);
  }
  for (const Ref<CutsceneDecor>& decor : cutscene_decor_to_hide) decor->Owner().SetActive(false);
  ShowCharacters(false);
}

std::int32_t DecorPreview::GetSavedChoiceIndex() const {
  // The first placeholder speaks for all. A saved id of 2 gives 2; a negative one, meaning no
  // choice, gives 0.
  return saved_placeholder_states.empty() ? 0 : std::max(saved_placeholder_states.front().attached_decor_id, 0);
}

void DecorPreview::Show(std::int32_t decor_id) {
  for (const Ref<DecorPlaceholder>& placeholder : placeholders) {
    if (!placeholder) continue;
    // A placeholder that was hidden is shown for the preview; Rollback hides it again from
    // is_active.
    placeholder->Owner().SetActive(true);
    DecorState::PreviewItemId(placeholder->id, decor_id);
  }
}

void DecorPreview::FocusCamera(const DecorPlaceholder* placeholder) const {
  if (placeholders.empty()) return;
  const auto found = std::find(placeholders.begin(), placeholders.end(), placeholder);
  // A placeholder that is null or foreign to this shop falls back to the first.
  const Ref<DecorPlaceholder>& target = found == placeholders.end() ? placeholders.front() : *found;
  G::self->idle_mode->camera_control->FocusCamera(target->GetFocusViewport());
}

// OnlyActiveState restores what was visible but leaves the selected options in DecorState alone;
// Full also puts back the saved ones. Objects destroyed since the preview began are skipped.
void DecorPreview::Rollback(RollbackMode mode, WorldScene& scene) {
  for (std::size_t i = 0; i < placeholders.size(); ++i) {
    const PlaceholderState& saved = saved_placeholder_states[i];
    // The choice first: a placeholder that is hidden again no longer follows it.
    if (mode == RollbackMode::Full) DecorState::SetSelectedItemId(saved.id, saved.attached_decor_id, false);
    if (placeholders[i]) placeholders[i]->Owner().SetActive(saved.is_active);
  }
  for (std::size_t i = 0; i < objects_to_hide.size(); ++i)
    if (objects_to_hide[i]) objects_to_hide[i]->Owner().SetActive(saved_hidden_states[i]);
  // No flag was saved for these: their state is worked out again from the cutscene they belong to.
  for (const Ref<CutsceneDecor>& decor : cutscene_decor_to_hide)
    if (decor) decor->StateFromCutscene(configs, cutscene_decor.GetCutsceneId(*decor), scene);
  ShowCharacters(true);
}

// Nothing is reactivated here except the characters, and the placeholders keep the option they
// show.
void DecorPreview::LeaveToScene() const {
  for (const Ref<LocationObject>& object : objects_to_hide)
    if (object) object->is_enabled = false;  // or it would come back when the scene loads
  ShowCharacters(true);
}

void DecorPreview::ShowCharacters(bool show) {
  if (G::self->quests()->task_context.InProgress()) return;  // then the idle mode sees to them
  if (WorldScene* world = G::self->location_context->world.get()) world->CharactersShow(show);
  // Idle cutscenes are paused while the characters are hidden, and this happens even if there is
  // no world.
  G::self->idle_mode->idle_cutscenes->SetPause(!show);
}

}  // namespace game
