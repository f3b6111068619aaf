// GlobalQuestSequence is the player's place in a chain of quests. The last one stays the current one.
#pragma once

#include <cstddef>
#include <cstdint>

#include "records/progression/global_quests.h"
#include "records/save/progress.h"

namespace game {

struct DataGame;

class GlobalQuestSequence {
 public:
  explicit GlobalQuestSequence(const ConfGlobalQuestSequence& conf, std::size_t current_quest_index = 0);

  std::uint32_t GetCurrentQuestId() const { return conf.quests[current]; }
  bool IsOnFirstQuest() const { return current == 0; }
  void MoveToNext();
  void MoveTo(std::uint32_t quest_id);  // if it is part of the chain
  void Reset() { current = 0; }

  void Save(DataGame& data_game) const;
  DataGlobalQuestSequence ToData() const;

  const ConfGlobalQuestSequence& conf;

 private:
  std::size_t current;
};

}  // namespace game
