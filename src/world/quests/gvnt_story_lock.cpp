/*
 * Decides whether a live event is open and which announcement it gets. CheckState asks in order: a
 * disabled lock opens everything, events with an early announcement follow their own rule, then
 * the level is checked, and the base StoryLock has the last word.
 */
#include "world/quests/gvnt_story_lock.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "progression/record_names.h"
#include "ui/ui.h"

namespace game {

StoryLockState GvntStoryLock::CheckState(std::uint32_t feature_id) const {
  if (!IsLockEnabled()) return StoryLockState::Open;
  if (IsEarlyAnnouncementAvailable(feature_id)) return CheckEarlyAnnouncementConditions();
  if (!debug_skip_level_check && LevelsNeeded() > 0) return StoryLockState::Close;
  return StoryLock::CheckState(feature_id);
}

// Close is never the answer here: an event held by the story or by the level is CanOpen.
StoryLockState GvntStoryLock::CheckEarlyAnnouncementConditions() const {
  return IsHeldByStory() || LevelsNeeded() > 0 ? StoryLockState::CanOpen : StoryLockState::Open;
}

// Taking the smaller value first keeps the unsigned difference from wrapping: for a minimum of 20,
// level 15 gives 5 and level 25 gives 20 - 20 = 0.
std::int32_t GvntStoryLock::LevelsNeeded() const {
  return std::int32_t(min_player_level - std::min(min_player_level, GetCurrentPlayerLevel()));
}

bool GvntStoryLock::IsEarlyAnnouncementAvailable(std::uint32_t feature_id) const {
  const ConfAnnouncementStoryLock* conf = FindOwnAnnouncement(feature_id);
  return conf && IsEarlyAnnouncementAvailable(*conf);
}

bool GvntStoryLock::IsEarlyAnnouncementAvailable(const ConfAnnouncementStoryLock& conf) const {
  return ab_testing.GetGroupFromConf(AB_TEST_ID_EARLY_ANNOUNCEMENT) == AB_GROUP_ID_ENABLE_EARLY_ANNOUNCEMENT &&
         IsValid(&conf.early_announcement_ui);
}

void GvntStoryLock::ShowAnnouncement(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end,
                                     bool use_attention) {
  if (IsEarlyAnnouncementAvailable(conf))
    ShowEarlyAnnouncement(conf.subject.proto, conf.early_announcement_ui);
  else
    StoryLock::ShowAnnouncement(conf, timer_end, use_attention);
}

void GvntStoryLock::ShowEarlyAnnouncement(std::uint32_t feature_id, const ConfUI& ui) {
  // The counts are copied into the callback, since the window opens asynchronously.
  const auto init = [levels = LevelsNeeded(), tasks = CountTasksToCompleteStory(), feature_id](UIWindowBase& window) {
    if (auto* early = dynamic_cast<IUIEarlyAnnouncement*>(&window)) early->Init(levels, tasks, feature_id);
  };
  UI::OpenAsync(ui, {.init = init}).Forget();
}

}  // namespace game
