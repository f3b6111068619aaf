/*
 * Keeps a position in a configured chain of quest ids, moves it forward or to a given id, and
 * writes it out as an index for the save.
 */
#include "progression/global_quests/global_quest_sequence.h"

#include <algorithm>

#include "records/save/state.h"

namespace game {

// The chain may have become shorter since the place was saved.
GlobalQuestSequence::GlobalQuestSequence(const ConfGlobalQuestSequence& conf, std::size_t current_quest_index)
    : conf(conf), current(std::min(current_quest_index, conf.quests.size() - 1)) {}

// In a chain of three the place goes 0, 1, 2 and then stays at 2.
void GlobalQuestSequence::MoveToNext() {
  current = std::min(current + 1, conf.quests.size() - 1);
}

void GlobalQuestSequence::MoveTo(std::uint32_t quest_id) {
  const auto quest = std::ranges::find(conf.quests, quest_id);
  if (quest != conf.quests.end()) current = std::size_t(quest - conf.quests.begin());
}

void GlobalQuestSequence::Save(DataGame& data_game) const {
  data_game.global_quest_sequences.push_back(ToData());
}

// The place is saved as an index, so reordering the chain changes which quest it means.
DataGlobalQuestSequence GlobalQuestSequence::ToData() const {
  DataGlobalQuestSequence row;
  row.proto_id = conf.id;
  row.current_quest_index = std::uint32_t(current);
  return row;
}

}  // namespace game
