// CharacterStateManager remembers for each character which cutscene placed it last, and whether that left it shown.
#pragma once

#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "records/save/world.h"
#include "save/persistent.h"

namespace game {

class Character;
class Configs;
class CutsceneScene;
struct CutsceneObjectTimeline;

class CharacterStateManager final : public IPersistent {
 public:
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  std::uint32_t GetCutsceneId(std::uint32_t character_id) const;  // 0 for none
  std::uint32_t GetCutsceneId(const Character& character) const;
  bool IsActive(const Character& character) const;
  const std::vector<DataCharacterState>& states() const { return data_character_states; }

  void SaveCharacterState(std::uint32_t character_id, std::uint32_t cutscene_id, bool is_active);
  void SaveCharacterState(const Character& character, const CutsceneScene& cutscene,
                          const CutsceneObjectTimeline& timeline);
  // A new chapter begins with an empty stage: all leave but those of the battle pass.
  void ClearCharacterStates(Configs& configs);

  // SaveCharacterStateTemp holds for the current scene only; it is never saved.
  void SaveCharacterStateTemp(std::uint32_t character_id, bool is_active);
  bool IsHided(std::uint32_t character_id) const;

 private:
  const DataCharacterState* Find(std::uint32_t character_id) const;

  std::vector<DataCharacterState> data_character_states;
  std::unordered_map<std::uint32_t, std::size_t> character_id2data;
  std::vector<std::uint32_t> hided_characters;
};

}  // namespace game
