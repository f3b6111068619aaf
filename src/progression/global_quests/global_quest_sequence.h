// GlobalQuestSequence is the player's place in a chain of quests. The last one stays the current one, and those whose
// records are gone are passed over.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "records/progression/global_quests.h"
#include "records/save/progress.h"

namespace game {

class Configs;
struct DataGame;

class GlobalQuestSequence {
 public:
  GlobalQuestSequence(Configs& configs, const ConfGlobalQuestSequence& conf, std::size_t current_quest_index);

  std::uint32_t GetCurrentQuestId() const { return conf.quests[places[current]]; }
  std::vector<std::uint32_t> GetQuestIds() const;
  bool IsOnFirstQuest() const { return current == 0; }
  void MoveToNext();
  void Reset() { current = 0; }

  void Save(DataGame& data_game) const;
  DataGlobalQuestSequence ToData() const;

  const ConfGlobalQuestSequence& conf;

 private:
  std::vector<std::size_t> places;  // of the quests that exist, in the chain
  std::size_t current = 0;          // of these
};

}  // namespace game
