// What a season adds to lists of others: what an announcement is about, a notification, a survey, and tasks by the
// player's progress. Each answers with none where the record or reason isn't about a season.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/engine_ns.h"

namespace game {

class BattlePassHub;
class GlobalQuestSystem;
class GlobalQuestTaskGenerator;
class IAnnouncementSubject;
class NotificationScheduler;
class Survey;
enum class EnumLocalNotification : std::int32_t;
struct ConfAnnouncementSubject;
struct ConfFeedbackSurvey;
struct ConfGlobalQuestTaskGeneratorRules;
struct ConfGlobalQuestTaskPool;
struct SurveyContext;

namespace SeasonRows {

std::shared_ptr<const IAnnouncementSubject> Announcement(const ConfAnnouncementSubject& conf);
std::unique_ptr<NotificationScheduler> Notification(EnumLocalNotification reason, const BattlePassHub& hub);
std::unique_ptr<Survey> SurveyOf(const ConfFeedbackSurvey& conf, const SurveyContext& context, BattlePassHub& hub);
std::unique_ptr<GlobalQuestTaskGenerator> QuestTasks(const ConfGlobalQuestTaskPool& pool, GlobalQuestSystem& quests,
                                                     const ConfGlobalQuestTaskGeneratorRules& rules,
                                                     BattlePassHub& hub);

}  // namespace SeasonRows
}  // namespace game
