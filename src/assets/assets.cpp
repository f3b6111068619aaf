/*
 * Lends instances of layouts by path and takes them back, so that a released object serves the
 * next request with the state it had. Request looks for a free item first and makes an instance
 * only when there is none; AddToPool enters it and ActivateWithParams moves it between lent and
 * parked. Init comes before these, since it settles the two scenes between which objects move. The
 * pool is shared by the whole program in two maps that must change together, which AddToPool and
 * RemoveFromPool do.
 */
#include "assets/assets.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

#include "assets/asset_loading.h"
#include "common/missing_asset.h"
#include "engine/base/error.h"
#include "engine/drawing/mesh_renderer.h"
#include "engine/drawing/particle_system.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/scene/scene.h"

namespace game {

// PoolItem is the record of one instance, lent or parked. Its Ref turns false once the object is
// destroyed, even by others, so it is tested before an item is handed out.
struct Assets::PoolItem {
  std::string prefab;
  Ref<SceneObject> asset;
  // Kept apart from the object, so that the item can still be found in by_instance when the object
  // is gone.
  std::int32_t asset_instance_id = 0;
  std::uint32_t mark = 0;  // 0: none
  bool used = false;
};

// by_instance owns the items and by_prefab only points at them. Each item has its own allocation,
// so those pointers hold when the maps grow.
struct Assets::PoolItems {
  std::unordered_map<std::int32_t, std::unique_ptr<PoolItem>> by_instance;
  std::unordered_map<std::string, std::vector<PoolItem*>> by_prefab;  // as they were added
};

namespace {

constexpr const char* PARKING_SCENE = "Assets Pool";
std::string main_scene;

// Draws each picture once at its own size, ahead of the frame that shows it; renderers without a
// sprite are passed over.
template <class Kind>
void DrawPictures(SceneObject& object) {
  std::vector<Kind*> renderers;
  object.CollectInChildren(renderers);
  for (Kind* renderer : renderers)
    if (renderer->sprite) renderer->sprite->Drawn(renderer->sprite->Size());
}

}  // namespace

Assets::PoolItems& Assets::Items() {
  static auto& items = *new PoolItems;  // lives as long as the program
  return items;
}

// A repeated call takes the active scene anew as the main one but makes no second parking scene.
void Assets::Init() {
  Scenes& scenes = Scenes::Get();
  main_scene = scenes.Active().Name();
  if (!scenes.FindScene(PARKING_SCENE)) scenes.Create(PARKING_SCENE);
}

AssetLoading& Assets::loader() {
  static auto& loader = *new AssetLoading;  // as long as the pool
  return loader;
}

SceneObject* Assets::Request(const std::string& path, const Params& params) {
  PoolItem* item = FindInPool(path);
  if (!item) {
    const Asset loaded = LoadTemplate(path, params.can_be_null);
    if (!loaded) return nullptr;
    SceneObject& made = static_cast<LayoutAsset&>(*loaded).Instantiate();
    // Runs before the instance is pooled and shown. A reused instance is not passed through again,
    // nor is one that PreloadAsync made.
    if (params.preprocess_asset) params.preprocess_asset(made);
    // The forced mark goes to new instances only; a reused one keeps the mark it was made with.
    item = &AddToPool(path, made, params.force_asset_mark);
  }
  ActivateWithParams(*item, params);
  return item->asset.Get();
}

Asset Assets::LoadTemplate(const std::string& path, bool can_be_null) {
  // A layout that was made before need not be looked for again.
  if (Items().by_prefab.contains(path) && loader().IsFromResources(path, AssetType::Layout))
    return std::make_shared<LayoutAsset>(path);
  try {
    Asset loaded = LoadRawAsset(path, AssetType::Layout);
    if (loaded || can_be_null) return loaded;
    // This is caught just below and becomes the nested cause: the caller sees MissingAsset with
    // this error inside.
    if (!loader().IsFromResources(path, AssetType::Layout)) throw Error("Asset " + path + " not found");
    return std::make_shared<LayoutAsset>(path);  // of which a stand-in is made
  } catch (const std::exception&) {
    const std::string problem = "Failed to load asset: " + path;
    if (!loader().IsFromResources(path, AssetType::Layout)) std::throw_with_nested(MissingAsset(problem));
    std::throw_with_nested(Error(problem));
  }
}

Asset Assets::LoadRawAsset(const std::string& path, AssetType type) {
  return loader().LoadAsset(path, type);
}

Task<SceneObject*> Assets::RequestAsync(std::string path, Params params) {
  if (!FindInPool(path)) {
    // The preload swallows its failure, so Request tries again and throws to the caller, or gives
    // null if can_be_null allows it.
    co_await PreloadAsync(path, AssetType::Layout, 1, params.force_asset_mark).ToItsEnd();
  }
  co_return Request(path, params);
}

Task<std::int32_t> Assets::PreloadAsync(std::string path, AssetType type, std::int32_t amount, std::uint32_t mark) {
  if (type == AssetType::SpriteAtlas) co_return co_await loader().PreloadAtlas(path);
  // With an amount of 3 and one free instance, 2 are made. The number is settled before the wait,
  // so loads of one path that begin together don't count each other's instances.
  const std::int32_t missing = amount - CountFreeInPool(path);
  if (type == AssetType::Layout && missing <= 0) co_return 0;
  // Read before the wait, because another mark may be on top of the stack when the load ends.
  if (mark == 0) mark = CurrentMark();
  // Declared outside the try, so that instances made before a failure are still counted.
  std::int32_t made = 0;
  try {
    const Asset loaded = co_await loader().LoadAssetAsync(path, type);
    if (!loaded || type != AssetType::Layout) co_return loaded ? 1 : 0;
    for (; made < missing; ++made) {
      SceneObject& object = static_cast<LayoutAsset&>(*loaded).Instantiate();
      ActivateWithParams(AddToPool(path, object, mark), {.activate = false});
      if (made == 0) PreloadTextures(object);
    }
  } catch (const std::exception&) {
    // Whoever requests the asset gets the failure; the others of a list are loaded all the same.
  }
  co_return made;
}

Task<std::int32_t> Assets::PreloadAsync(std::vector<PreloadRequest> requests) {
  std::vector<Task<std::int32_t>> loads;
  // All loads are started before the first is awaited, so they run side by side and not one after
  // another.
  for (const PreloadRequest& request : requests)
    loads.push_back(PreloadAsync(request.prefab, request.type, request.amount));
  std::int32_t made = 0;
  for (auto& load : loads) made += co_await load.ToItsEnd();
  co_return made;
}

void Assets::PreloadTextures(SceneObject& object) {
  if (!Scenes::Get().draw) return;  // nobody looks, as in tests
  DrawPictures<SpriteRenderer>(object);
  DrawPictures<MeshRenderer>(object);
  DrawPictures<ParticleSystem>(object);
}

Assets::PoolItem& Assets::AddToPool(const std::string& path, SceneObject& object, std::uint32_t mark) {
  auto item = std::make_unique<PoolItem>();
  item->prefab = path;
  item->asset = &object;
  item->asset_instance_id = object.InstanceId();
  // Mark 0 stands for the current mark, which is itself 0 when the stack is empty.
  item->mark = mark ? mark : CurrentMark();
  auto& pool = Items();
  pool.by_prefab[path].push_back(item.get());
  return *(pool.by_instance[object.InstanceId()] = std::move(item));
}

// FindInPool takes the latest first; objects that others have destroyed are forgotten on the way.
Assets::PoolItem* Assets::FindInPool(const std::string& path) {
  auto& pool = Items();
  const auto found = pool.by_prefab.find(path);
  if (found == pool.by_prefab.end()) return nullptr;
  const auto& items = found->second;
  // Going backwards keeps the index right while items are removed: an erase shifts only those
  // behind it, which were seen already.
  for (std::size_t left = items.size(); left > 0; --left) {
    PoolItem& item = *items[left - 1];
    // A lent item is skipped even if its object was destroyed; UnloadUnused collects those.
    if (item.used) continue;
    if (item.asset) return &item;
    // Asked before the removal, since taking the last item erases the list that `items` refers to.
    const bool was_the_last = items.size() == 1;
    RemoveFromPool(item);
    if (was_the_last) break;  // and took the list along
  }
  return nullptr;
}

std::int32_t Assets::CountFreeInPool(const std::string& path) {
  auto& pool = Items();
  const auto found = pool.by_prefab.find(path);
  if (found == pool.by_prefab.end()) return 0;
  return std::int32_t(std::count_if(found->second.begin(), found->second.end(),
                                    [](const PoolItem* item) { return !item->used && item->asset; }));
}

// The item must be in the pool, for its list is used without a check. Erasing from by_instance
// comes last because that destroys the item.
void Assets::RemoveFromPool(PoolItem& item) {
  auto& pool = Items();
  const auto found = pool.by_prefab.find(item.prefab);
  std::erase(found->second, &item);
  if (found->second.empty()) pool.by_prefab.erase(found);
  pool.by_instance.erase(item.asset_instance_id);
}

// The object must be alive. When parking, it is switched off first, then loses its parent and
// moves to the parking scene; params.parent is ignored. When lending, it gets its place first and
// is switched on last, so it never becomes active in the parking scene.
void Assets::ActivateWithParams(PoolItem& item, const Params& params) {
  item.used = params.activate;
  SceneObject& object = *item.asset;
  if (!params.activate) object.SetActive(false);
  const Keep keep = params.world_position_stays ? Keep::World : Keep::Local;
  SceneObject* parent = params.activate ? params.parent : nullptr;
  if (parent || !params.activate) object.SetParent(parent, keep);
  if (!parent) {
    Scenes& scenes = Scenes::Get();
    Scene* scene = scenes.FindScene(params.activate ? main_scene : PARKING_SCENE);
    // Only an object without a parent is moved by itself.
    if (scene && !object.Parent()) scenes.Move(object, *scene);
  }
  if (params.activate) object.SetActive(true);
}

void Assets::Release(SceneObject* object) {
  if (!object) return;
  auto& pool = Items();
  const auto found = pool.by_instance.find(object->InstanceId());
  // Releasing twice does no harm, as the object is just parked again. One that is gone is left to
  // later clearing.
  if (found != pool.by_instance.end() && !object->IsGone()) ActivateWithParams(*found->second, {.activate = false});
}

void Assets::Destroy(SceneObject* object) {
  if (!object) return;
  auto& pool = Items();
  const auto found = pool.by_instance.find(object->InstanceId());
  if (found == pool.by_instance.end()) return;
  RemoveFromPool(*found->second);
  object->Destroy();
}

// Items whose objects were destroyed by others go too, even if they were lent. Everything is -1,
// with all bits set, so it passes both tests of the mode.
void Assets::UnloadUnused(std::uint32_t mark, AssetUnloadMode mode) {
  // Collected first, because RemoveFromPool erases from the map that the loop walks.
  std::vector<PoolItem*> unused;
  if (mode & AssetUnloadMode::Pool)
    for (const auto& [id, item] : Items().by_instance)
      if ((mark == 0 || item->mark == mark) && (!item->used || !item->asset)) unused.push_back(item.get());
  for (PoolItem* item : unused) {
    // Copied out, since the item no longer exists after the removal.
    const Ref<SceneObject> object = item->asset;
    RemoveFromPool(*item);
    if (object) object->Destroy();
  }
  if (mode & AssetUnloadMode::Bundles) loader().UnloadUnusedBundles();
}

void Assets::PopMark() {
  if (marks.empty()) throw Error("No asset mark was pushed");
  marks.pop_back();
}

}  // namespace game
