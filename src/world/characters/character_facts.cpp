/*
 * Keeps the learned facts twice: as a flat list of rows, which Load and Save exchange with the
 * game state, and as a map from character to fact numbers, which answers lookups. AddFact writes
 * to both, and Load rebuilds the map from the list. GetFacts sorts a character's numbers by its
 * prototype inside the map, then returns a copy.
 */
#include "world/characters/character_facts.h"

#include <algorithm>

#include "records/save/state.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"

namespace game {

void CharacterFacts::Load(DataGame& state) {
  list = state.character_facts;
  // The factory has to see the loaded ids, so that NextId does not give one of them to a new row.
  for (const DataCharacterFact& row : list) ids.Recognize(row.id);
  RefreshMap();
}

void CharacterFacts::Save(DataGame& state) {
  state.character_facts = list;
}

bool CharacterFacts::IsKnowed(std::uint32_t character_id, std::uint32_t number) const {
  const auto known = fact_map.find(character_id);
  return known != fact_map.end() && std::ranges::count(known->second, number) > 0;
}

void CharacterFacts::AddFact(std::uint32_t character_id, std::uint32_t number) {
  if (IsKnowed(character_id, number)) return;
  DataCharacterFact& row = list.emplace_back();
  row.id = ids.NextId();
  row.character_id = character_id;
  row.number = number;
  AddFactToMap(character_id, number);
}

void CharacterFacts::AddFactsOf(const CutsceneProtoScene& scene) {
  for (const CutsceneProtoDialog& dialog : scene.dialogs) {
    const bool tells_a_fact = dialog.type == CutsceneDialogType::FACT || dialog.type == CutsceneDialogType::FACT_FIRST;
    // A dialog may carry several facts; the last one counts.
    if (tells_a_fact && !dialog.fact.empty()) AddFact(dialog.fact.back().character_id, dialog.fact.back().number);
  }
}

std::vector<std::uint32_t> CharacterFacts::GetFacts(std::uint32_t character_id) {
  const auto known = fact_map.find(character_id);
  if (known == fact_map.end()) return {};
  Reorder(character_id, known->second);
  return known->second;
}

void CharacterFacts::Reorder(std::uint32_t character_id, std::vector<std::uint32_t>& facts) const {
  const auto* character = configs.Find<ProtoCharacter>(character_id);
  if (!character) return;
  // Everything before front is already in order. With facts 3, 9, 1, 2 and a prototype that lists
  // 1, 2, 3, the swaps give 1, 9, 3, 2 and then 1, 2, 3, 9.
  auto front = facts.begin();
  for (const ProtoCharacterFact& fact : character->facts)
    if (const auto found = std::find(front, facts.end(), fact.number); found != facts.end())
      std::iter_swap(front++, found);
}

void CharacterFacts::RefreshMap() {
  fact_map.clear();
  for (const DataCharacterFact& row : list) AddFactToMap(row.character_id, row.number);
}

}  // namespace game
