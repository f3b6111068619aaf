// A GlobalQuestTaskGenerator rolls one task from a pool by weight. The pool's rules keep tags apart between quests, and
// may tie each task to a band of the player's progress in a live event or the battle pass.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "records/progression/global_quests.h"

namespace game {

class BattlePassHub;
class Configs;
class GlobalQuestSystem;
class GvntHub;

class GlobalQuestTaskGenerator {
 public:
  using Specs = std::vector<const ConfGlobalQuestTaskSpec*>;

  // A pool has no bands when the hub that its rules ask for is missing.
  static std::unique_ptr<GlobalQuestTaskGenerator> Create(const ConfGlobalQuestTaskPool& pool, Configs& configs,
                                                          GlobalQuestSystem& quests, GvntHub* gvnt_hub,
                                                          BattlePassHub* battle_pass_hub);
  virtual ~GlobalQuestTaskGenerator() = default;

  const ConfGlobalQuestTaskSpec* Generate() const { return RollTask(FilterOutTasks(GetGenerableTasks())); }  // or none
  Specs GetGenerableTasks() const;
  Specs FilterOutTasks(Specs specs) const;
  static const ConfGlobalQuestTaskSpec* RollTask(const Specs& specs);

 protected:
  GlobalQuestTaskGenerator(const ConfGlobalQuestTaskPool& pool, GlobalQuestSystem& quests,
                           const ConfGlobalQuestTaskGeneratorRules* rules)
      : task_pool(pool), rules(rules), quests(quests) {}

  virtual Specs DoFilterOutTasks(Specs specs) const { return specs; }

  const ConfGlobalQuestTaskPool& task_pool;
  const ConfGlobalQuestTaskGeneratorRules* const rules;  // may be absent

 private:
  Specs FilterOutTasksAsUniqueInQuests(Specs specs, const std::vector<std::uint32_t>& quest_ids) const;
  bool QuestTaskWithTagsExistsInQuests(const std::vector<EnumGlobalQuestTaskTag>& tags,
                                       const std::vector<std::uint32_t>& quest_ids) const;

  GlobalQuestSystem& quests;
};

}  // namespace game
