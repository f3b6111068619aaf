// LocationObjectManager keeps what has become of location objects in the save. Rows are never removed: those of
// objects that the content no longer has do no harm, and serve again should the objects come back.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/base/event.h"
#include "records/save/world.h"
#include "save/persistent.h"

namespace game {

class LocationObject;

class LocationObjectManager final : public IPersistent {
 public:
  using StateUpdate = Event<std::uint32_t /*uuid*/, bool /*is_enabled*/, std::int32_t /*state*/>;

  void Load(DataGame& data) override;
  void Save(DataGame& data) override;

  void SetupLocationObject(LocationObject& object) const;  // one without a row keeps its own values
  void SaveLocationObjectState(const LocationObject& object);
  void SaveLocationObjectState(std::uint32_t uuid, bool is_enabled, std::int32_t state);

  const DataLocationObject* Find(std::uint32_t uuid) const;
  const DataLocationObject& DataByUUID(std::uint32_t uuid) const;  // throws where Find answers none
  std::int32_t StateByUUID(std::uint32_t uuid) const { return DataByUUID(uuid).state; }

  StateUpdate OnStateUpdated;

 private:
  std::vector<DataLocationObject> data_location;
  std::unordered_map<std::uint32_t, std::size_t> uuid2data;
};

}  // namespace game
