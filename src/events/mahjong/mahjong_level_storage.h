// The saved state of a sequence of mahjong levels: which level is played, and the suits of its tiles.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/events/mahjong_field_enums.h"
#include "records/save/events.h"

namespace game {

// IMahjongLevelStorage is the saved state as far as the level itself has to do with it.
class IMahjongLevelStorage {
 public:
  virtual ~IMahjongLevelStorage() = default;
  virtual std::uint16_t GetTileSuit(std::int32_t index) const = 0;  // 0 for none
  virtual void SetTileSuit(std::int32_t index, std::uint16_t suit_id) = 0;
  virtual EnumMahjongFieldTag tag() const = 0;
  virtual void ResetTiles() = 0;

  std::uint32_t current_level_rseed = 0;
  bool current_level_has_suits = false;  // it has been dealt
};

class MahjongLevelSequenceStorage final : public IMahjongLevelStorage {
 public:
  struct TileId {
    std::uint32_t Pack() const { return std::uint32_t(mahjong_field_tag) << 16 | (std::uint32_t(index) & 0xFFFF); }
    static TileId Unpack(std::uint32_t packed) {
      return {std::int32_t(packed & 0xFFFF), EnumMahjongFieldTag(packed >> 16)};
    }
    std::string ToString() const { return "IDX " + std::to_string(index); }

    std::int32_t index = 0;
    EnumMahjongFieldTag mahjong_field_tag{};
  };

  explicit MahjongLevelSequenceStorage(EnumMahjongFieldTag tag) : tag_(tag) {}

  std::uint16_t GetTileSuit(std::int32_t index) const override;
  void SetTileSuit(std::int32_t index, std::uint16_t suit_id) override;
  EnumMahjongFieldTag tag() const override { return tag_; }
  void ResetTiles() override;

  void Load(const DataMahjongLevelSequence& row);
  void LoadTile(std::int32_t index, std::uint16_t suit_id) { tiles.push_back({index, suit_id}); }
  DataMahjongLevelSequence Save() const;
  std::vector<DataMahjongFieldTile> GetTiles() const;

  std::uint32_t current_level_index = 0;  // the number of levels once all of them are done

 private:
  struct TileData {
    std::int32_t index;
    std::uint16_t suit_id;
  };
  std::vector<TileData> tiles;  // in the order in which they came
  const EnumMahjongFieldTag tag_;
};

}  // namespace game
