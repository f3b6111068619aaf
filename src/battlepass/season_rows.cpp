/*
 * Connects seasons to announcements, local notifications, surveys and the rolling of quest tasks.
 * The SeasonRows functions at the end each check whether a row or reason concerns seasons, and
 * return null if it does not. The objects they make look the season up anew whenever they are
 * asked instead of keeping a pointer, so they notice when it ends or is gone. What they hold by
 * reference, such as the hub and a survey's row, must outlive them.
 */
#include "battlepass/season_rows.h"

#include <utility>

#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "core/text/format.h"
#include "progression/global_quests/task_generator.h"
#include "records/battlepass/battle_pass.h"
#include "records/progression/story_extras.h"
#include "records/settings/surveys.h"
#include "save/settings_of.h"
#include "services/announcements/announcement_subjects.h"
#include "services/notifications/notification_scheduler.h"
#include "services/notifications/notifications_utility.h"
#include "services/surveys/survey.h"

namespace game {
namespace {

class AnnouncementSubjectBattlePass final : public IAnnouncementSubject {
 public:
  // Takes the proto id that Announcement reads from conf.proto, not the Info.id of a season.
  explicit AnnouncementSubjectBattlePass(std::uint32_t battle_pass_id) : battle_pass_id(battle_pass_id) {}

  bool IsAllowed() const override {
    const BattlePass* const pass = FindActive();
    if (!pass || !pass->IsAllowed() || pass->is_story_lock) return false;
    return pass->GetProgress().HasSeenIntro() && pass->IsTutorialComplete();  // maybe taught by an earlier season
  }

  void Show() const override {
    // Looked up again, as the season may have ended since IsAllowed was asked; then nothing opens.
    if (BattlePass* pass = FindActive()) pass->OpenMainUI();
  }

  // Turns the time left into a moment: at 1000 with 600 seconds left it gives 1600. Without an
  // active season it gives 0.
  std::uint32_t GetEndStamp() const override {
    const BattlePass* const pass = FindActive();
    return pass ? G::GetTimeStamp() + pass->SecondsLeft() : 0;
  }

  std::int32_t CountTasksToCompleteStory() const override { return CountTasksThatHoldBack<ProtoBattlePass>(); }

  // Comes from the settings shared by all seasons, so it has an answer even when no season is
  // active.
  std::uint32_t GetMinLevel() const override {
    return SettingsOf<ConfSeasons>(*G::self->conf, "@seasons").remote_min_player_level;
  }

  bool HasOwnLockWindow() const override { return true; }

 private:
  // Gives null both for a season that is not found and for one that is found but not active, so
  // callers need a single check.
  BattlePass* FindActive() const {
    BattlePass* const pass = G::self->battle_pass_hub->FindAvailableByProtoId(battle_pass_id);
    return pass && pass->IsActive() ? pass : nullptr;
  }

  const std::uint32_t battle_pass_id;
};

// NotificationSchedulerBattlePassRewards reminds of the next reward when its time has come, if the season still runs.
class NotificationSchedulerBattlePassRewards final : public NotificationScheduler {
 public:
  NotificationSchedulerBattlePassRewards(LocalTimeSource time, const BattlePassHub& hub)
      : NotificationScheduler(std::move(time), 0), hub(hub) {}

  // An empty DateTime means no reminder. With a reward due in one hour and min_time two hours
  // away, the reminder is set for two hours, provided the season has more than that left; an exact
  // tie gives none.
  DateTime SuggestNotificationTime(DateTime min_time) const override {
    const BattlePass* season = hub.FindActive();
    // Zero stands both for no active season and for no reward to wait for, and one check below
    // covers the two.
    const std::uint32_t seconds = season ? season->GetProgress().rewards.GetTimeToUnlockNextReward(hub.GetTime()) : 0;
    if (seconds == 0) return {};
    const DateTime time = Max(FromNow(seconds), min_time);
    return time < FromNow(season->SecondsLeft()) ? time : DateTime();
  }

 private:
  const BattlePassHub& hub;
};

// SurveyBattlePass asks about a season that has ended.
class SurveyBattlePass final : public Survey {
 public:
  SurveyBattlePass(const ConfFeedbackSurveyBattlePass& conf, const SurveyContext& context, BattlePassHub& hub)
      : Survey(conf, context), own(conf), hub(hub) {}

 private:
  // The order of the checks matters. MarkComplete is reached only when the season is over and the
  // time since its end fits, so a low count cannot retire the survey while the season still runs.
  bool CheckCondition(FeedbackSurveyArgs& args) override {
    const BattlePass* const pass = hub.FindAvailableByProtoId(own.battle_pass_proto_id);
    if (!pass) return Refuse("BP not found");
    if (!pass->IsFinishedOrTimedOut()) return Refuse("BP not yet finished");
    if (!CheckTimeSinceFinish(pass->Info.frtime, own.min_time_after_finish, own.max_time_after_finish)) return false;

    const BattlePassProgress& progress = pass->GetProgress();
    const std::uint32_t unlocked = progress.rewards.GetUnlockProgress(context.GetTimeStamp(), false);
    // With a minimum of 5, five unlocked rewards pass and four do not.
    const bool is_too_low = unlocked < own.min_unlocked_rewards;
    if (is_too_low) MarkComplete();  // but the same form may also ask players with the ticket, or those without it
    if (is_too_low || progress.IsVip() != own.vip_required) return Refuse("BP progress too low or VIP flag mismatch");
    // Refuses without marking the survey complete, so it can still be asked once the outro has
    // been seen.
    if (!progress.HasSeenOutro()) return Refuse("BP outro not seen yet");
    // Filled only when all checks have passed; a refusal leaves the caller's args as they were.
    args = {{EnumFeedbackSurveyArg::BattlePassRewardsCollected, unlocked}};
    return true;
  }

  std::string GetPromptText() const override {
    return L::T("Поделись своими впечатлениями о прошедшем событии {0}!/note {0} - event name", {conf.prompt()});
  }

  const ConfFeedbackSurveyBattlePass& own;
  BattlePassHub& hub;
};

// BattlePassProgressGlobalQuestTaskGenerator rolls tasks that suit how far the player has come on the season's track.
class BattlePassProgressGlobalQuestTaskGenerator final : public GlobalQuestTaskGenerator {
 public:
  BattlePassProgressGlobalQuestTaskGenerator(const ConfGlobalQuestTaskPool& pool, GlobalQuestSystem& quests,
                                             const ConfGlobalQuestTaskGeneratorRules& rules,
                                             BattlePassHub& battle_pass_hub)
      : GlobalQuestTaskGenerator(pool, quests, &rules), battle_pass_hub(battle_pass_hub) {}

 private:
  // Narrows the pool to the tasks whose band fits the player's progress. Without an active season
  // there is no progress to compare, and the list is returned whole.
  Specs DoFilterOutTasks(Specs specs) const override {
    const BattlePass* const pass = battle_pass_hub.FindActive();
    if (!pass) return specs;
    const std::uint32_t progress = pass->GetProgress().rewards.GetUnlockProgress(0, true);
    // The list is passed on without a move because the fallback below still returns it.
    if (Specs fitting = WithinBand(specs, progress); !fitting.empty()) return fitting;
    // When nothing fits, the mismatch is reported without waiting for the report to go out, and
    // the whole list is used, so the filter does not leave the generator without tasks.
    Log::ErrorRemote(Format("No found tasks in pool with strid {0} for active battle pass progress {1}. Battle pass is "
                            "{2}, battle pass id is {3}",
                            {task_pool.strid, progress, pass->GetProto()->strid, pass->Info.id}))
        .Forget();
    return specs;
  }

  BattlePassHub& battle_pass_hub;
};

}  // namespace

// Only rows of the BattlePass type get a subject, and conf.proto is copied into it, so the subject
// does not depend on the row afterwards.
std::shared_ptr<const IAnnouncementSubject> SeasonRows::Announcement(const ConfAnnouncementSubject& conf) {
  if (conf.type != EnumAnnouncementSubjectType::BattlePass) return nullptr;
  return std::make_shared<AnnouncementSubjectBattlePass>(conf.proto);
}

std::unique_ptr<NotificationScheduler> SeasonRows::Notification(EnumLocalNotification reason,
                                                                const BattlePassHub& hub) {
  if (reason != EnumLocalNotification::BattlePassUnlockReward) return nullptr;
  return std::make_unique<NotificationSchedulerBattlePassRewards>(NotificationsUtility::LocalTime, hub);
}

std::unique_ptr<Survey> SeasonRows::SurveyOf(const ConfFeedbackSurvey& conf, const SurveyContext& context,
                                             BattlePassHub& hub) {
  // The kind is told by the class of the row, not by a field. The pointer form of the cast gives
  // null for other surveys instead of throwing. SurveyBattlePass keeps a reference to this row.
  const auto* const own = dynamic_cast<const ConfFeedbackSurveyBattlePass*>(&conf);
  return own ? std::make_unique<SurveyBattlePass>(*own, context, hub) : nullptr;
}

std::unique_ptr<GlobalQuestTaskGenerator> SeasonRows::QuestTasks(const ConfGlobalQuestTaskPool& pool,
                                                                 GlobalQuestSystem& quests,
                                                                 const ConfGlobalQuestTaskGeneratorRules& rules,
                                                                 BattlePassHub& hub) {
  // Rules of another kind are left alone. The check comes first because the generator made below
  // filters by season progress whatever the kind in its rules.
  if (rules.kind != EnumGlobalQuestTaskGeneratorKind::BattlePassProgress) return nullptr;
  return std::make_unique<BattlePassProgressGlobalQuestTaskGenerator>(pool, quests, rules, hub);
}

}  // namespace game
