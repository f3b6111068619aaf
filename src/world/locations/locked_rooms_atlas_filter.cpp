#include "world/locations/locked_rooms_atlas_filter.h"

#include <algorithm>

#include "assets/assets.h"
#include "records/progression/story_extras.h"
#include "world/locations/location_object_manager.h"

namespace game {

SpriteAtlasLateBindingFilterBasedOnLockedRooms::SpriteAtlasLateBindingFilterBasedOnLockedRooms(
    std::function<LocationObjectManager*()> get_manager, const ConfLockPartUUIDs& conf)
    : GetLOManager(std::move(get_manager)) {
  for (const ConfLockPartUUID& entry : conf.mapping) {
    const auto known = std::ranges::find(lock_part2uuid, entry.name, &LockPartUUID::name);
    if (known == lock_part2uuid.end())
      lock_part2uuid.push_back({entry.name, entry.uuid});
    else
      known->uuid = entry.uuid;
    lock_part_uuids.insert(entry.uuid);
  }
}

AssetLoading::AssetFilterStatus SpriteAtlasLateBindingFilterBasedOnLockedRooms::CheckStatusForAtlas(
    const std::string& atlas_name) {
  using enum AssetLoading::AssetFilterStatus;
  const std::uint32_t uuid = GetLockPartUUIDForAtlas(atlas_name);
  if (uuid == UUID_INVALID) return ShouldLoad;
  LocationObjectManager& manager = *GetLOManager();
  state_updates = manager.OnStateUpdated.Subscribe(
      [this](std::uint32_t changed, bool, std::int32_t state) { OnLocationObjectStateUpdate(changed, state); });
  const DataLocationObject* row = manager.Find(uuid);
  return row && row->state != 0 ? ShouldLoad : ShouldDeferLoading;
}

std::uint32_t SpriteAtlasLateBindingFilterBasedOnLockedRooms::GetLockPartUUIDForAtlas(
    const std::string& atlas_name) const {
  for (const LockPartUUID& part : lock_part2uuid)
    if (atlas_name.ends_with(part.name + progress_marker)) return part.uuid;
  return UUID_INVALID;
}

void SpriteAtlasLateBindingFilterBasedOnLockedRooms::OnLocationObjectStateUpdate(std::uint32_t uuid,
                                                                                 std::int32_t state) const {
  if (state == 1 && lock_part_uuids.contains(uuid)) Assets::loader().NotifyGameplayAssetRequirementsChanged();
}

}  // namespace game
