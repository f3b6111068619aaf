// Keeps the pictures of a room's later states, its atlas "..._progress", from loading while the room is locked.
#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "assets/asset_loading.h"

namespace game {

class LocationObjectManager;
struct ConfLockPartUUIDs;

class SpriteAtlasLateBindingFilterBasedOnLockedRooms {
 public:
  static constexpr const char* progress_marker = "_progress";
  static constexpr std::uint32_t UUID_INVALID = 0;

  SpriteAtlasLateBindingFilterBasedOnLockedRooms(std::function<LocationObjectManager*()> get_manager,
                                                 const ConfLockPartUUIDs& conf);

  AssetLoading::AssetFilterStatus CheckStatusForAtlas(const std::string& atlas_name);

 private:
  struct LockPartUUID {
    std::string name;
    std::uint32_t uuid;
  };

  std::uint32_t GetLockPartUUIDForAtlas(const std::string& atlas_name) const;
  void OnLocationObjectStateUpdate(std::uint32_t uuid, std::int32_t state) const;

  std::vector<LockPartUUID> lock_part2uuid;  // in the record's order: of two names that fit, the first counts
  std::set<std::uint32_t> lock_part_uuids;
  std::function<LocationObjectManager*()> GetLOManager;
  Subscription state_updates;
};

}  // namespace game
