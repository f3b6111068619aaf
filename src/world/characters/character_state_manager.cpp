/*
 * Holds one row per character in a vector, with a map from character id to the row's index. Rows
 * are overwritten but not removed, which keeps the indexes valid. Cutscene id 0 means no cutscene,
 * and such rows are neither loaded nor saved. Characters hidden for a while are kept in a separate
 * list that Load and Save do not touch.
 */
#include "world/characters/character_state_manager.h"

#include <algorithm>

#include "records/save/state.h"
#include "save/configs.h"
#include "world/characters/character.h"
#include "world/cutscenes/lasting_props.h"

namespace game {

void CharacterStateManager::Load(DataGame& state) {
  for (const DataCharacterState& row : state.character_states) {
    if (row.cutscene_id == 0) continue;
    // The size before the push is the index that the row is about to get.
    character_id2data[row.character_id] = data_character_states.size();
    data_character_states.push_back(row);
  }
}

void CharacterStateManager::Save(DataGame& state) {
  state.character_states.clear();
  for (const DataCharacterState& row : data_character_states)
    if (row.cutscene_id != 0) state.character_states.push_back(row);
}

const DataCharacterState* CharacterStateManager::Find(std::uint32_t character_id) const {
  const auto found = character_id2data.find(character_id);
  // The pointer leads into the vector, so it must not be kept across SaveCharacterState, which may
  // make the vector grow.
  return found == character_id2data.end() ? nullptr : &data_character_states[found->second];
}

std::uint32_t CharacterStateManager::GetCutsceneId(std::uint32_t character_id) const {
  const DataCharacterState* row = Find(character_id);
  return row ? row->cutscene_id : 0;
}

std::uint32_t CharacterStateManager::GetCutsceneId(const Character& character) const {
  return GetCutsceneId(character.proto->id);
}

bool CharacterStateManager::IsActive(const Character& character) const {
  const DataCharacterState* row = Find(character.proto->id);
  return row && row->is_active != 0;
}

void CharacterStateManager::SaveCharacterState(std::uint32_t character_id, std::uint32_t cutscene_id, bool is_active) {
  // A new character gets the index of the row added next; for a known one the old index stays and
  // its row is overwritten.
  const auto [place, is_new] = character_id2data.try_emplace(character_id, data_character_states.size());
  if (is_new) data_character_states.emplace_back();
  DataCharacterState& row = data_character_states[place->second];
  row.character_id = character_id;
  row.is_active = is_active;
  row.cutscene_id = cutscene_id;
}

void CharacterStateManager::ClearCharacterStates(Configs& configs) {
  for (DataCharacterState& row : data_character_states) {
    const auto* character = configs.Find<ProtoCharacter>(row.character_id);
    // The cutscene id stays, so the last placement is still known. A character without a prototype
    // is marked as gone too.
    if (!character || !OutlivesItsScene(*character)) row.is_active = 0;
  }
}

void CharacterStateManager::SaveCharacterStateTemp(std::uint32_t character_id, bool is_active) {
  if (is_active)
    std::erase(hided_characters, character_id);
  else if (!IsHided(character_id))
    hided_characters.push_back(character_id);
}

bool CharacterStateManager::IsHided(std::uint32_t character_id) const {
  return std::ranges::count(hided_characters, character_id) > 0;
}

}  // namespace game
