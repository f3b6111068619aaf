#include "world/locations/location_object_manager.h"

#include "engine/base/error.h"
#include "engine/scene/scene_object.h"
#include "records/save/state.h"
#include "world/decor/decor_placeholder.h"
#include "world/locations/location_object.h"

namespace game {

void LocationObjectManager::Load(DataGame& data) {
  data_location = data.location_objects;
  uuid2data.clear();
  for (std::size_t i = 0; i < data_location.size(); ++i) uuid2data[data_location[i].uuid] = i;
}

void LocationObjectManager::Save(DataGame& data) {
  data.location_objects = data_location;
}

void LocationObjectManager::SetupLocationObject(LocationObject& object) const {
  if (const DataLocationObject* row = Find(object.GetUUID())) object.SetState(row->state, row->is_enabled != 0);
  object.Owner().SetActive(object.is_enabled);
  if (!object.is_enabled) return;
  if (auto* placeholder = object.Owner().Get<DecorPlaceholder>()) placeholder->WakeUp();
}

void LocationObjectManager::SaveLocationObjectState(const LocationObject& object) {
  SaveLocationObjectState(object.GetUUID(), object.is_enabled, object.state);
}

void LocationObjectManager::SaveLocationObjectState(std::uint32_t uuid, bool is_enabled, std::int32_t state) {
  const auto [entry, is_new] = uuid2data.try_emplace(uuid, data_location.size());
  if (is_new) data_location.emplace_back();
  DataLocationObject& row = data_location[entry->second];
  row.uuid = uuid;
  row.is_enabled = is_enabled ? 1 : 0;
  row.state = state;
  OnStateUpdated(uuid, is_enabled, state);
}

const DataLocationObject* LocationObjectManager::Find(std::uint32_t uuid) const {
  const auto found = uuid2data.find(uuid);
  return found == uuid2data.end() ? nullptr : &data_location[found->second];
}

const DataLocationObject& LocationObjectManager::DataByUUID(std::uint32_t uuid) const {
  if (const DataLocationObject* row = Find(uuid)) return *row;
  throw Error("No state is saved for the location object " + std::to_string(uuid));
}

}  // namespace game
