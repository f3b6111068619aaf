#include "progression/global_quests/task_generator.h"

#include <algorithm>
#include <utility>

#include "common/side_activities.h"
#include "engine/base/random.h"
#include "events/gvnt_hub.h"
#include "progression/global_quests/global_quest_system.h"
#include "save/configs.h"

namespace game {
namespace {

using TaskSpecs = GlobalQuestTaskGenerator::Specs;

class DefaultGlobalQuestTaskGenerator final : public GlobalQuestTaskGenerator {
 public:
  DefaultGlobalQuestTaskGenerator(const ConfGlobalQuestTaskPool& pool, GlobalQuestSystem& quests,
                                  const ConfGlobalQuestTaskGeneratorRules* rules)
      : GlobalQuestTaskGenerator(pool, quests, rules) {}
};

class GvntProgressGlobalQuestTaskGenerator final : public GlobalQuestTaskGenerator {
 public:
  GvntProgressGlobalQuestTaskGenerator(const ConfGlobalQuestTaskPool& pool, GlobalQuestSystem& quests,
                                       const ConfGlobalQuestTaskGeneratorRulesGvntProgress* rules, GvntHub& gvnt_hub)
      : GlobalQuestTaskGenerator(pool, quests, rules), gvnt_progress_rules(rules), gvnt_hub(gvnt_hub) {}

 private:
  Specs DoFilterOutTasks(Specs specs) const override {
    const GvntBase* const event = gvnt_hub.FindAvailable(gvnt_progress_rules->gvnt_type);
    if (!event || !GvntExtensions::IsActive(*event)) return specs;
    return WithinBand(std::move(specs), gvnt_hub.progress->GetProgress(*event).GetCurrentProgress());
  }

  const ConfGlobalQuestTaskGeneratorRulesGvntProgress* const gvnt_progress_rules;  // without them nothing is filtered
  GvntHub& gvnt_hub;
};

}  // namespace

TaskSpecs GlobalQuestTaskGenerator::WithinBand(Specs specs, std::int64_t progress) {
  std::erase_if(specs, [progress](const ConfGlobalQuestTaskSpec* spec) {
    return progress < spec->min_progress || (spec->max_progress >= 0 && progress > spec->max_progress);
  });
  return specs;
}

std::unique_ptr<GlobalQuestTaskGenerator> GlobalQuestTaskGenerator::Create(const ConfGlobalQuestTaskPool& pool,
                                                                           Configs& configs, GlobalQuestSystem& quests,
                                                                           GvntHub* gvnt_hub) {
  using Kind = EnumGlobalQuestTaskGeneratorKind;
  const auto* const rules = configs.Find<ConfGlobalQuestTaskGeneratorRules>(pool.generator_rules);
  const Kind kind = rules ? rules->kind : Kind::Default;
  if (kind == Kind::GvntProgress && gvnt_hub) {
    const auto* const gvnt_rules = dynamic_cast<const ConfGlobalQuestTaskGeneratorRulesGvntProgress*>(rules);
    return std::make_unique<GvntProgressGlobalQuestTaskGenerator>(pool, quests, gvnt_rules, *gvnt_hub);
  }
  if (rules)
    if (auto of_entry = SideActivities::FirstAnswer(&SideActivity::quest_tasks, "a quest", pool, quests, *rules))
      return of_entry;
  return std::make_unique<DefaultGlobalQuestTaskGenerator>(pool, quests, rules);
}

TaskSpecs GlobalQuestTaskGenerator::GetGenerableTasks() const {
  Specs specs;
  for (const ConfGlobalQuestTaskSpec& spec : task_pool.tasks)
    if (std::ranges::count(task_pool.exclude_task_ids, spec.id) == 0) specs.push_back(&spec);
  return specs;
}

TaskSpecs GlobalQuestTaskGenerator::FilterOutTasks(Specs specs) const {
  if (!rules) return specs;
  return DoFilterOutTasks(FilterOutTasksAsUniqueInQuests(std::move(specs), rules->unique_task_tags_in_quests));
}

TaskSpecs GlobalQuestTaskGenerator::FilterOutTasksAsUniqueInQuests(Specs specs,
                                                                   const std::vector<std::uint32_t>& quest_ids) const {
  std::erase_if(specs, [&](const ConfGlobalQuestTaskSpec* spec) {
    return QuestTaskWithTagsExistsInQuests(spec->tags, quest_ids);
  });
  return specs;
}

bool GlobalQuestTaskGenerator::QuestTaskWithTagsExistsInQuests(const std::vector<EnumGlobalQuestTaskTag>& tags,
                                                               const std::vector<std::uint32_t>& quest_ids) const {
  const auto has_tag = [&tags](const GlobalQuest::TaskPtr& task) {
    return std::ranges::find_first_of(tags, task->conf.tags) != tags.end();
  };
  return std::ranges::any_of(quest_ids, [&](std::uint32_t quest_id) {
    const GlobalQuest* const quest = quests.FindQuest(quest_id);
    return quest && std::ranges::any_of(quest->tasks, has_tag);
  });
}

const ConfGlobalQuestTaskSpec* GlobalQuestTaskGenerator::RollTask(const Specs& specs) {
  std::int32_t total = 0;
  for (const ConfGlobalQuestTaskSpec* spec : specs) total += std::int32_t(spec->p);
  if (total == 0) return nullptr;
  std::int32_t draw = Random::Shared().Range(0, total);
  for (const ConfGlobalQuestTaskSpec* spec : specs) {
    draw -= std::int32_t(spec->p);
    if (draw < 0) return spec;
  }
  return nullptr;
}

}  // namespace game
