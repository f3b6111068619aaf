// Small questions about global quests and their records.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/progression/global_quests.h"

namespace game {

class GlobalQuest;
class GlobalQuestTask;

namespace GlobalQuestExtensions {

GlobalQuestTask* GetQuestTaskById(const GlobalQuest& quest, std::uint32_t task_id);  // by its record's id, or none
std::string GetTaskTargetIcon(const GlobalQuestTask& task);                          // empty for a kind that has none
inline bool HasSequence(const ConfGlobalQuest& conf) {
  return conf.quest_sequence != 0;
}
bool CheckStart(const ConfGlobalQuest& conf);
ConfGlobalQuestTask ImportTaskSpec(const ConfGlobalQuestTask& task_conf, const ConfGlobalQuestTaskSpec& spec);

}  // namespace GlobalQuestExtensions

namespace GlobalQuestTaskIcons {

constexpr const char* M3WinLevel = "icons/events/pirate21/play";
std::string M3KillChip(const std::vector<std::string>& args);  // the layout of the first chip

}  // namespace GlobalQuestTaskIcons

}  // namespace game
