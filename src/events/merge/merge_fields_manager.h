// MergeFieldsManager owns the boards of all merge events and what the save keeps of them. Events whose boards have the
// same tag share one.
#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "records/events/merge_field_enums.h"
#include "save/persistent.h"

namespace game {

class Configs;
class IActivityWithMergeField;
class IInventory;
class MergeField;
class MergeFieldStorage;

class MergeFieldsManager final : public IPersistent {
 public:
  MergeFieldsManager(Configs& conf, IInventory& inventory);
  ~MergeFieldsManager() override;

  // GetField takes the id of a ConfMergeField. The field is made when it is first asked for.
  MergeField& GetField(std::uint32_t field_id);
  MergeField& GetField(const IActivityWithMergeField& activity);
  MergeFieldStorage& GetOrCreateFieldState(EnumMergeFieldTag tag);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  Configs& conf;
  IInventory& inventory;
  std::map<EnumMergeFieldTag, std::unique_ptr<MergeFieldStorage>> tag_2_field_state_map;
  std::map<EnumMergeFieldTag, std::unique_ptr<MergeField>> tag_2_field_map;
};

}  // namespace game
