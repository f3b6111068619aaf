/*
 * Holds the progress of one sequence in memory and turns it into save rows and back. Tiles are a
 * flat list searched by index, where suit 0 stands for no suit, whether the tile is unknown or was
 * cleared.
 */
#include "events/mahjong/mahjong_level_storage.h"

#include <algorithm>

namespace game {

std::uint16_t MahjongLevelSequenceStorage::GetTileSuit(std::int32_t index) const {
  const auto found = std::ranges::find(tiles, index, &TileData::index);
  return found == tiles.end() ? 0 : found->suit_id;
}

void MahjongLevelSequenceStorage::SetTileSuit(std::int32_t index, std::uint16_t suit_id) {
  const auto found = std::ranges::find(tiles, index, &TileData::index);
  if (found == tiles.end())
    LoadTile(index, suit_id);
  else
    found->suit_id = suit_id;
}

// Entries stay and only lose their suits, so SetTileSuit finds them again when the next level uses
// the same indexes.
void MahjongLevelSequenceStorage::ResetTiles() {
  for (TileData& tile : tiles) tile.suit_id = 0;
}

void MahjongLevelSequenceStorage::Load(const DataMahjongLevelSequence& row) {
  current_level_index = row.current_level_index;
  current_level_rseed = row.current_level_rseed;
  // Only the lowest bit counts: 1 and 3 read as true, 2 as false.
  current_level_has_suits = (row.current_level_has_suits & 1) != 0;
}

DataMahjongLevelSequence MahjongLevelSequenceStorage::Save() const {
  DataMahjongLevelSequence row;
  row.id = std::uint32_t(tag_);
  row.current_level_index = current_level_index;
  row.current_level_rseed = current_level_rseed;
  row.current_level_has_suits = current_level_has_suits ? 1 : 0;
  return row;
}

std::vector<DataMahjongFieldTile> MahjongLevelSequenceStorage::GetTiles() const {
  std::vector<DataMahjongFieldTile> rows;
  for (const TileData& tile : tiles) {
    DataMahjongFieldTile& row = rows.emplace_back();
    // The tag takes the upper 16 bits and the index the lower: tag 2 with index 5 gives 131077. An
    // index therefore has to fit into 16 bits.
    row.id = TileId{tile.index, tag_}.Pack();
    row.suit_id = tile.suit_id;
  }
  return rows;
}

}  // namespace game
