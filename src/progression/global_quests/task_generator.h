// A GlobalQuestTaskGenerator rolls one task from a pool by weight. The pool's rules keep tags apart between quests, and
// may tie each task to a band of the player's progress in something that runs beside the story.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "records/progression/global_quests.h"

namespace game {

class Configs;
class GlobalQuestSystem;
class GvntHub;

class GlobalQuestTaskGenerator {
 public:
  using Specs = std::vector<const ConfGlobalQuestTaskSpec*>;

  // A pool has no bands when the feature that its rules ask for is missing.
  static std::unique_ptr<GlobalQuestTaskGenerator> Create(const ConfGlobalQuestTaskPool& pool, Configs& configs,
                                                          GlobalQuestSystem& quests, GvntHub* gvnt_hub);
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
  static Specs WithinBand(Specs specs, std::int64_t progress);

  const ConfGlobalQuestTaskPool& task_pool;
  const ConfGlobalQuestTaskGeneratorRules* const rules;  // may be absent

 private:
  Specs FilterOutTasksAsUniqueInQuests(Specs specs, const std::vector<std::uint32_t>& quest_ids) const;
  bool QuestTaskWithTagsExistsInQuests(const std::vector<EnumGlobalQuestTaskTag>& tags,
                                       const std::vector<std::uint32_t>& quest_ids) const;

  GlobalQuestSystem& quests;
};

}  // namespace game
