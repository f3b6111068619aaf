// Pets keeps the names that the player gave to the animals of the story, and puts them into its texts.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/save/player.h"
#include "save/persistent.h"

namespace game {

class Configs;

class Pets final : public IPersistent {
 public:
  bool IsOpen(std::uint32_t proto_id) const;
  std::string GetName(std::uint32_t proto_id) const;  // empty for one that was never named
  void AddPet(std::uint32_t proto_id, std::string name);
  void ChangeName(std::uint32_t proto_id, const std::string& name);

  // Texts call a pet by its dialog name; that gives way to the player's name for it, or else to its default one.
  static std::string ApplyPetNames(Configs* configs, std::string text);
  static std::string ApplyPetNames(Configs& configs, std::string text) {
    return ApplyPetNames(&configs, std::move(text));
  }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  std::vector<DataPet> list;
};

}  // namespace game
