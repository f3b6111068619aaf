/*
 * Turns an announcement's condition records into checks that can also put themselves into words.
 * The builder picks the variant by the record's type, and the list keeps one entry per record, in
 * the same order. The subject is not looked up here: its minimum level or the tasks left come in
 * as arguments.
 */
#include "services/announcements/announcement_conditions.h"

#include "analytics/stats_util.h"
#include "common/l.h"
#include "core/text/format.h"

namespace game {

// The record's own level overrides min_level: with a value of 21 and a min_level of 5, level 20
// fails and 21 passes; with a value of 0, level 5 is enough.
bool AnnouncementPlannedConditionM3LevelComplete::IsAllowed(std::uint32_t min_level) const {
  return StatsUtil::GetMainPlaythroughM3LevelNumber() >= GetValueToCheck(min_level);
}

std::string AnnouncementPlannedConditionM3LevelComplete::GetDescription(std::uint32_t min_level) const {
  const std::uint32_t level = GetValueToCheck(min_level);
  if (const std::string own = conf.description(); !own.empty()) return Format(own, {level});
  return L::T("Чтобы поучаствовать, пройдите уровень {0}/note {0} - completed m3 level", {level});
}

std::string AnnouncementPlannedConditionStoryComplete::GetDescription(std::int32_t tasks_left) const {
  if (const std::string own = conf.description(); !own.empty()) return Format(own, {tasks_left});
  // The count serves twice: L::P picks the plural form by it, then Format puts it in place of {0}.
  return Format(L::P("Чтобы поучаствовать, пройдите еще {0} задание./note {0} - number of quests",
                     "Чтобы поучаствовать, пройдите еще {0} задания./note {0} - number of quests", tasks_left),
                {tasks_left});
}

AnnouncementPlannedCondition AnnouncementPlannedConditionBuilder::Build(const ConfAnnouncementCondition& conf) {
  switch (conf.type) {
    case EnumAnnoucementConditionType::M3LevelsComplete: return AnnouncementPlannedConditionM3LevelComplete{conf};
    case EnumAnnoucementConditionType::StoryComplete: return AnnouncementPlannedConditionStoryComplete{conf};
    default: return AnnouncementPlannedConditionStub{};
  }
}

AnnouncementPlannedConditions::AnnouncementPlannedConditions(const std::vector<ConfAnnouncementCondition>& confs) {
  for (const ConfAnnouncementCondition& conf : confs)
    conditions.push_back(AnnouncementPlannedConditionBuilder::Build(conf));
}

}  // namespace game
