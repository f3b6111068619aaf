#include "progression/global_quests/global_quest_sequence.h"

#include <algorithm>

#include "engine/base/error.h"
#include "records/save/state.h"

namespace game {

// The chain may have become shorter since the place was saved.
GlobalQuestSequence::GlobalQuestSequence(const ConfGlobalQuestSequence& conf, std::size_t current_quest_index)
    : conf(conf), current_quest_index(std::min(current_quest_index, conf.quests.size() - 1)) {
  if (conf.quests.empty()) throw Error("The quest sequence " + conf.strid + " has no quests");
}

void GlobalQuestSequence::MoveToNext() {
  current_quest_index = std::min(current_quest_index + 1, conf.quests.size() - 1);
}

void GlobalQuestSequence::Save(DataGame& data_game) const {
  data_game.global_quest_sequences.push_back(ToData());
}

DataGlobalQuestSequence GlobalQuestSequence::ToData() const {
  DataGlobalQuestSequence row;
  row.proto_id = conf.id;
  row.current_quest_index = std::uint32_t(current_quest_index);
  return row;
}

}  // namespace game
