// MahjongLevelSequenceManager owns the level sequences of all mahjong events and what the save keeps of them.
#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "records/events/mahjong_field_enums.h"
#include "save/persistent.h"

namespace game {

class Configs;
class MahjongLevelSequence;
class MahjongLevelSequenceStorage;

class MahjongLevelSequenceManager final : public IPersistent {
 public:
  explicit MahjongLevelSequenceManager(Configs& conf);
  ~MahjongLevelSequenceManager() override;

  // GetLevelSequence takes the id of a ConfMahjongFieldSequence. The sequence is made when it is first asked for, with
  // its first level.
  MahjongLevelSequence& GetLevelSequence(std::uint32_t sequence_id);
  MahjongLevelSequence* FindLevelSequence(std::uint32_t sequence_id);  // none unless it was made
  MahjongLevelSequenceStorage& GetOrCreateLevelSequenceState(EnumMahjongFieldTag tag);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  Configs& conf;
  std::map<EnumMahjongFieldTag, std::unique_ptr<MahjongLevelSequenceStorage>> tag_2_level_sequence_state_map;
  std::map<EnumMahjongFieldTag, std::unique_ptr<MahjongLevelSequence>> tag_2_level_sequence_map;
};

}  // namespace game
