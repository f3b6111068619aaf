// CharacterFacts remembers which numbered facts the player has learned of each character.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "records/save/world.h"
#include "save/auto_increment_id_factory.h"
#include "save/persistent.h"

namespace game {

class Configs;
struct CutsceneProtoScene;

class CharacterFacts final : public IPersistent {
 public:
  explicit CharacterFacts(Configs& configs) : configs(configs) {}

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  bool IsKnowed(std::uint32_t character_id, std::uint32_t number) const;
  void AddFact(std::uint32_t character_id, std::uint32_t number);
  void AddFactsOf(const CutsceneProtoScene& scene);  // for who doesn't watch it
  // GetFacts keeps the order of the character's prototype; numbers that it does not list come last.
  std::vector<std::uint32_t> GetFacts(std::uint32_t character_id);

 private:
  void Reorder(std::uint32_t character_id, std::vector<std::uint32_t>& facts) const;
  void RefreshMap();
  void AddFactToMap(std::uint32_t character_id, std::uint32_t number) { fact_map[character_id].push_back(number); }

  Configs& configs;
  AutoIncrementIdFactory ids;
  std::vector<DataCharacterFact> list;
  std::unordered_map<std::uint32_t, std::vector<std::uint32_t>> fact_map;
};

}  // namespace game
