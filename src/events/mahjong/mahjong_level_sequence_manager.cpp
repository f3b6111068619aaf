/*
 * Keeps two maps by tag: the saved states, and the running sequences that write into them. A
 * sequence holds a reference to its state, so a state must outlive its sequence. Load fills only
 * the states; sequences are built over them on request, and Save reads the states alone.
 */
#include "events/mahjong/mahjong_level_sequence_manager.h"

#include "core/collections.h"
#include "events/mahjong/mahjong_level_sequence.h"
#include "events/mahjong/mahjong_level_storage.h"
#include "records/events/mahjong_field.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

MahjongLevelSequenceManager::MahjongLevelSequenceManager(Configs& conf) : conf(conf) {}
// Defined here because the header only declares the classes that the maps own, and deleting them
// needs the full types.
MahjongLevelSequenceManager::~MahjongLevelSequenceManager() = default;

MahjongLevelSequence& MahjongLevelSequenceManager::GetLevelSequence(std::uint32_t sequence_id) {
  const auto& config = conf.Get<ConfMahjongFieldSequence>(sequence_id);
  // Sequence ids with the same tag share one sequence, which keeps the config of the id that was
  // asked for first.
  auto& sequence = tag_2_level_sequence_map[config.tag];
  if (!sequence)
    sequence = std::make_unique<MahjongLevelSequence>(config, conf, GetOrCreateLevelSequenceState(config.tag));
  return *sequence;
}

MahjongLevelSequence* MahjongLevelSequenceManager::FindLevelSequence(std::uint32_t sequence_id) {
  const auto* const config = conf.Find<ConfMahjongFieldSequence>(sequence_id);
  const auto found = config ? tag_2_level_sequence_map.find(config->tag) : tag_2_level_sequence_map.end();
  return found == tag_2_level_sequence_map.end() ? nullptr : found->second.get();
}

MahjongLevelSequenceStorage& MahjongLevelSequenceManager::GetOrCreateLevelSequenceState(EnumMahjongFieldTag tag) {
  auto& state = tag_2_level_sequence_state_map[tag];
  if (!state) state = std::make_unique<MahjongLevelSequenceStorage>(tag);
  return *state;
}

void MahjongLevelSequenceManager::Load(DataGame& state) {
  // Sequences go before the states they refer to. References and pointers handed out earlier end
  // here, so callers ask again after a load.
  tag_2_level_sequence_map.clear();
  tag_2_level_sequence_state_map.clear();
  for (const DataMahjongLevelSequence& row : state.mahjong_level_sequences)
    GetOrCreateLevelSequenceState(EnumMahjongFieldTag(row.id)).Load(row);
  for (const DataMahjongFieldTile& row : state.mahjong_field_tile) {
    const auto id = MahjongLevelSequenceStorage::TileId::Unpack(row.id);
    // LoadTile appends without looking for the index, which suits the fresh states made above.
    GetOrCreateLevelSequenceState(id.mahjong_field_tag).LoadTile(id.index, row.suit_id);
  }
}

void MahjongLevelSequenceManager::Save(DataGame& state) {
  state.mahjong_level_sequences.clear();
  state.mahjong_field_tile.clear();
  // Walks the states, not the sequences, so progress of an event that was not opened since the
  // load is written back too.
  for (const auto& [tag, sequence_state] : tag_2_level_sequence_state_map) {
    state.mahjong_level_sequences.push_back(sequence_state->Save());
    AddRange(state.mahjong_field_tile, sequence_state->GetTiles());
  }
}

}  // namespace game
