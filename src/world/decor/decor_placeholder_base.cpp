/*
 * Puts one decor object at a time under its owner, either at once through Display(bool) or in the
 * background through DisplayAsync, which OnActiveAreaEnter and OnEnabled start. Both ask
 * GetSelectedDecorPrefab what to load and end in the private Display, which parents the instance,
 * makes it tappable, orders its depth and raises OnDisplay. What stands there is held in
 * runtime_displayed_go: real decor, a tagged dummy, or null. Until is_in_active_area is set, the
 * direct way yields only the dummy.
 */
#include "world/decor/decor_placeholder_base.h"

#include <exception>

#include "assets/asset_loading.h"
#include "assets/sprite_atlas_cellar.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/drawing/particle_system.h"
#include "engine/input/collider_2d.h"
#include "engine/scene/scene.h"
#include "world/decor/decor_camera_viewport_settings.h"
#include "world/decor/decor_state.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location_object.h"
#include "world/locations/slot_registries.h"
#include "world/rendering/iso.h"
#include "world/scene/world_scene.h"

namespace game {
namespace {

constexpr float PLACEHOLDER_DRAG_PIXELS = 50;
constexpr const char* EMPTY_DUMMY_OBJECT_TAG = "DecorPlaceholderBase_EmptyDummy";

// Loads go faster while any placeholder waits for one.
struct BackgroundDecorLoad {
  BackgroundDecorLoad() {
    // The count is shared by all placeholders: of several overlapping loads, the first raises the
    // hint and the last to end lowers it.
    if (DecorPlaceholderBase::concurrent_loadings_count++ == 0) AssetLoadingPerformance::HintElevated();
  }
  ~BackgroundDecorLoad() {
    if (--DecorPlaceholderBase::concurrent_loadings_count == 0) AssetLoadingPerformance::HintForeground();
  }
};

}  // namespace

void DecorPlaceholderBase::SetStrid(std::string strid) {
  strid_ = std::move(strid);
  // The id is derived from the path, and DecorState knows the placeholder by it, so the two must
  // change together.
  id = DecorState::Strid2Id(strid_);
}

void DecorPlaceholderBase::OnCreated() {
  // The registry sits on the topmost ancestor, so the placeholder must already hang in its tree
  // here.
  FindRootParent().GetOrAdd<SpatialDecorRegistry>().placeholders.emplace_back(this);
}

SceneObject& DecorPlaceholderBase::FindRootParent() const {
  SceneObject* top = &Owner();
  while (top->Parent()) top = top->Parent();
  return *top;
}

Rect DecorPlaceholderBase::GetAABB(const ISpace2D&) {
  return Owner().GetOrAdd<SpatialDataHolder>().camera_space_aabb;
}

void DecorPlaceholderBase::OnActiveAreaEnter() {
  // The flag is set even if the owner is inactive; OnEnabled then does the load that is skipped
  // here.
  if (!std::exchange(is_in_active_area, true) && Owner().IsActive()) DisplayAsync(this).Forget();
}

// The camera may have come near while the house was hidden or the decor's bundle missing, and does so only once.
void DecorPlaceholderBase::OnEnabled() {
  // A null runtime_displayed_go means that nothing was displayed yet or that nothing belongs here,
  // so only a dummy is replaced.
  if (is_in_active_area && runtime_displayed_go && IsEmpty(runtime_displayed_go.Get())) DisplayAsync(this).Forget();
}

void DecorPlaceholderBase::Display(bool animated) {
  RemoveExisting();
  Display(ResolveDecorInstance(), animated);
}

void DecorPlaceholderBase::RemoveExisting() {
  Assets::Destroy(runtime_displayed_go.Get());
  if (runtime_displayed_go) runtime_displayed_go->Destroy();  // the dummy, which the pool doesn't know
  runtime_displayed_go = nullptr;
}

bool DecorPlaceholderBase::IsEmpty(const SceneObject* decor) {
  const auto* tag = decor ? decor->Get<StringDataComponent>() : nullptr;
  return !decor || (tag && tag->data == EMPTY_DUMMY_OBJECT_TAG);
}

SceneObject& DecorPlaceholderBase::CreateEmpty() {
  SceneObject& dummy = SceneObject::Create("dummy");
  dummy.Add<StringDataComponent>().data = EMPTY_DUMMY_OBJECT_TAG;
  return dummy;
}

Assets::Params DecorPlaceholderBase::GetAssetParams() {
  return {.can_be_null = true, .preprocess_asset = MissingSpriteRecovery::RecoverMissingSprites};
}

// The dummy also stands for decor whose bundle is missing, until the house is shown again.
SceneObject* DecorPlaceholderBase::ResolveDecorInstance() {
  // The choice is not lost: the derived class remembers it, and DisplayAsync loads it once the
  // area becomes active.
  if (!is_in_active_area) return &CreateEmpty();
  const std::string prefab = GetSelectedDecorPrefab();
  // Null differs from the dummy: Display then shows nothing, and OnEnabled does not try again.
  if (prefab.empty()) return nullptr;
  try {
    SceneObject* const decor = Assets::Request(prefab, GetAssetParams());
    return decor ? decor : &CreateEmpty();
  } catch (const std::exception&) {
    std::throw_with_nested(Error(Owner().Name()));
  }
}

// The placeholder may be destroyed during the wait, so it comes as a Ref that is tested after
// co_await, and its path is copied beforehand for the error report.
Task<void> DecorPlaceholderBase::DisplayAsync(Ref<DecorPlaceholderBase> placeholder) {
  const double start_time = Scenes::Get().clock.real_time;
  // Lives as long as the coroutine, so each way out, by co_return or exception, lowers the count
  // again.
  const BackgroundDecorLoad load;
  const std::string where = placeholder->Owner().Path();
  try {
    const std::string prefab = placeholder->GetSelectedDecorPrefab();
    SceneObject* decor = nullptr;
    if (!prefab.empty()) decor = co_await Assets::RequestAsync(prefab, GetAssetParams());
    // The dummy is left standing, which lets OnEnabled ask again.
    if (!decor && !prefab.empty()) co_return;  // its bundle is missing
    // Decor that the player or a cutscene has put there meanwhile stays, and goes on with its animation.
    const bool is_wanted = placeholder && IsEmpty(placeholder->runtime_displayed_go.Get()) &&
                           placeholder->GetSelectedDecorPrefab() == prefab;
    // If option 1 is selected while option 0 is loading, Select has displayed option 1 itself, and
    // the late instance is given back.
    if (!is_wanted) co_return Assets::Release(decor);
    // Display overwrites runtime_displayed_go without destroying what it held, so the dummy has to
    // go first.
    placeholder->RemoveExisting();
    placeholder->Display(decor, false);
    // Loads that were dropped or failed are not measured.
    stopwatch.Stop(start_time);
  } catch (const std::exception&) {
    ReportException(std::current_exception(), "Loading the decor of " + where);
  }
}

void DecorPlaceholderBase::Display(SceneObject* decor, bool animated) {
  if (!decor) return;
  runtime_displayed_go = &SetupDecorInstance(*decor);
  if (auto* animation = runtime_displayed_go->GetInChildren<AnimatedLocationObject>()) {
    if (animated)
      animation->Spawn(true);
    else
      animation->Idle();
  }
  ApplyDepthOrder();
  // Listeners are told of the dummy too; IsEmpty tells it apart from real decor.
  OnDisplay(*decor);
}

// The decor sorted itself when it was made, before it came here.
void DecorPlaceholderBase::ApplyDepthOrder() {
  for (IsoDepth* iso : GetComponentsRecursive<IsoDepth>(Owner())) {
    // Only what belongs to the new decor gets an order from its position; the placeholder's other
    // parts have their present order applied again.
    if (iso->Owner().IsBelow(*runtime_displayed_go))
      iso->curr_order = Iso::CalcOrder(iso->Placement().Position()) + iso->offset_order;
    Iso::Apply(*iso, iso->curr_order);
  }
}

SceneObject& DecorPlaceholderBase::SetupDecorInstance(SceneObject& decor) {
  decor.SetParent(&Owner(), Keep::World);
  decor.SetName(Owner().Name());
  // Clears the local placement that Keep::World has just worked out, so the decor stands exactly
  // at the placeholder.
  decor.transform.ResetLocal();
  PrepareLocationObjects(decor);
  SetupTapArea(decor);
  return decor;
}

void DecorPlaceholderBase::PrepareLocationObjects(SceneObject& decor) {
  if (!G::InGame()) return;
  // Starts at the children: a LocationObject on the decor's root is not prepared here.
  for (int i = 0; i < decor.ChildCount(); ++i)
    for (LocationObject* object : GetComponentsRecursive<LocationObject>(decor.Child(i)))
      WorldScene::PrepareLocationObject(object);
}

void DecorPlaceholderBase::SetupTapArea(SceneObject& decor) {
  // A collider that the decor brings along is enough. Otherwise each renderer except particles
  // gets a box, and the check below keeps an object with two renderers from getting two.
  if (auto* collider = decor.GetInChildren<Collider2D>()) return collider->SetEnabled(true);
  for (Renderer* renderer : GetComponentsRecursive<Renderer>(decor))
    if (!dynamic_cast<ParticleSystem*>(renderer) && !renderer->Owner().Get<Collider2D>())
      renderer->Owner().Add<BoxCollider2D>();
}

CameraFocusData DecorPlaceholderBase::GetFocusViewport() {
  // Settings on the placeholder or above it win. The shared defaults know no place, so they are
  // given the placeholder's position.
  if (auto* settings = Owner().GetInParents<DecorCameraViewportSettings>()) return settings->GetFocusData();
  SceneObject* defaults = Assets::Request("locations/default_decor_focus_settings", {.activate = false});
  const CameraFocusData focus =
      AsComponent<DecorCameraViewportSettings>(*defaults).GetFocusData(Placement().Position());
  Assets::Release(defaults);
  return focus;
}

// In location "house", "house/room/sofa" becomes "room(Clone)/sofa", since a first part with
// something below it is taken for an instantiated room. "house/sofa" becomes "sofa", and "house/"
// an empty text, which callers must expect.
std::optional<std::string> DecorPlaceholderBase::ToLocationChildPath(std::string_view path,
                                                                     std::string_view current_location_name) {
  const std::size_t slash = path.find('/');
  if (slash == path.npos) {
    if (G::InGame()) Log::Error("Suspicious placeholder path: " + std::string(path));
    return std::nullopt;
  }
  if (path.substr(0, slash) != current_location_name) return std::nullopt;
  std::string rest(path.substr(slash + 1));
  const std::size_t part_end = rest.find('/');
  if (part_end != rest.npos && rest.find("(Clone)/") == rest.npos) rest.insert(part_end, "(Clone)");
  return rest;
}

std::string DecorPlaceholderBase::BadPrefabMessage(std::size_t index) const {
  // Slots are counted from 1 in the message, so index 0 is slot 1.
  return Format("INVALID EMPTY PREFAB PATH AT {0} SLOT {1}", {Owner().Path(), index + 1});
}

void DecorPlaceholderBase::OnPointerDown(PointerEvent& event) {
  if (event.pointer <= 0) GetTapDelegate()(Owner(), EnumTap::DOWN, event.hit.Get());
}

void DecorPlaceholderBase::OnPointerUp(PointerEvent& event) {
  if (event.pointer <= 0) CancelTap(EnumTap::UP);
}

// No press is remembered here: past the limit every further drag event reports DRAG, and the
// release still reports UP.
void DecorPlaceholderBase::OnDrag(PointerEvent& event) {
  if (event.pointer <= 0 && (event.position - event.press_position).Length() > PLACEHOLDER_DRAG_PIXELS)
    CancelTap(EnumTap::DRAG);
}

}  // namespace game
