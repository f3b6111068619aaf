// Assets hands out what the game shows by its path and keeps every instance for the next request: what was released is
// parked and serves again, with the values that it had.
//
// Whatever is made while a mark is on the stack carries it, so that all that was loaded for a level, a screen or a
// window goes in one call when that ends.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "assets/asset.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"

namespace game {

class AssetLoading;

struct AssetParams {
  bool activate = true;  // or it stays parked
  SceneObject* parent = nullptr;
  bool world_position_stays = true;
  bool can_be_null = false;                          // what does not exist is none, and no stand-in is made
  void (*preprocess_asset)(SceneObject&) = nullptr;  // called once for each new instance that a Request makes
  std::uint32_t force_asset_mark = 0;
};

enum AssetUnloadMode : std::int32_t { Pool = 1, Bundles = 2, Everything = -1 };

static_assert(std::is_trivially_destructible_v<AssetParams>,
              "they are written into co_await expressions: see SafeInAwait");

class Assets {
 public:
  using Params = AssetParams;
  struct PreloadRequest {
    std::string prefab;
    AssetType type = AssetType::Layout;
    std::int32_t amount = 1;
  };

  static void Init();  // parked objects lie in a scene of their own from now on
  static AssetLoading& loader();

  // Request gives an instance of a layout. One that comes with the program and isn't made yet is shown as a stand-in;
  // anything else that is absent throws.
  static SceneObject* Request(const std::string& path, const Params& params = {});
  // RequestAsync loses no frame when a parked instance is there.
  static Task<SceneObject*> RequestAsync(std::string path, Params params = {});
  // The asset itself, which the pool doesn't know; none if there is none.
  template <class T>
  static std::shared_ptr<T> LoadRawAsset(const std::string& path) {
    return std::static_pointer_cast<T>(LoadRawAsset(path, TypeOf(static_cast<const T*>(nullptr))));
  }
  // PreloadAsync makes parked instances until there are so many, and loads what has no instances. It answers how many
  // it made or loaded.
  static Task<std::int32_t> PreloadAsync(std::string path, AssetType type, std::int32_t amount, std::uint32_t mark = 0);
  static Task<std::int32_t> PreloadAsync(std::vector<PreloadRequest> requests);
  static void PreloadTextures(SceneObject& object);  // so that its first frame doesn't wait for them

  // Release and Destroy ignore what was not handed out here.
  static void Release(SceneObject* object);
  static void Destroy(SceneObject* object);
  // UnloadUnused destroys parked objects of the mark; of any mark for 0. What is in use stays.
  static void UnloadUnused(std::uint32_t mark, AssetUnloadMode mode);

  static void PushMark(std::uint32_t mark) { marks.push_back(mark); }
  static void PopMark();
  static std::uint32_t CurrentMark() { return marks.empty() ? 0 : marks.back(); }
  static std::int32_t CountFreeInPool(const std::string& path);

 private:
  struct PoolItem;
  struct PoolItems;

  static PoolItems& Items();
  static Asset LoadRawAsset(const std::string& path, AssetType type);
  static Asset LoadTemplate(const std::string& path, bool can_be_null);
  static PoolItem& AddToPool(const std::string& path, SceneObject& object, std::uint32_t mark);
  static PoolItem* FindInPool(const std::string& path);
  static void RemoveFromPool(PoolItem& item);
  static void ActivateWithParams(PoolItem& item, const Params& params);

  inline static std::vector<std::uint32_t> marks;
};

}  // namespace game
