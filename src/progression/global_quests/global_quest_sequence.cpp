#include "progression/global_quests/global_quest_sequence.h"

#include <algorithm>

#include "engine/base/error.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

// The chain may have become shorter since the place was saved.
GlobalQuestSequence::GlobalQuestSequence(Configs& configs, const ConfGlobalQuestSequence& conf,
                                         std::size_t current_quest_index)
    : conf(conf) {
  for (std::size_t i = 0; i < conf.quests.size(); ++i) {
    if (!GlobalQuestExtensions::QuestExists(configs, conf.quests[i])) continue;
    if (i < current_quest_index) ++current;
    places.push_back(i);
  }
  if (places.empty()) throw Error("The quest sequence " + conf.strid + " has no quests");
  current = std::min(current, places.size() - 1);
}

std::vector<std::uint32_t> GlobalQuestSequence::GetQuestIds() const {
  std::vector<std::uint32_t> ids;
  for (const std::size_t place : places) ids.push_back(conf.quests[place]);
  return ids;
}

void GlobalQuestSequence::MoveToNext() {
  current = std::min(current + 1, places.size() - 1);
}

void GlobalQuestSequence::Save(DataGame& data_game) const {
  data_game.global_quest_sequences.push_back(ToData());
}

DataGlobalQuestSequence GlobalQuestSequence::ToData() const {
  DataGlobalQuestSequence row;
  row.proto_id = conf.id;
  row.current_quest_index = std::uint32_t(places[current]);
  return row;
}

}  // namespace game
