// The story lock of live events: they also ask for a level, and one group of players is told of them before that.
#pragma once

#include "records/events/base.h"
#include "world/quests/story_lock.h"

namespace game {

class ABTesting;

// A window that tells what is missing until an event opens.
class IUIEarlyAnnouncement {
 public:
  virtual void Init(std::int32_t levels_needed, std::int32_t tasks_needed, std::uint32_t feature_id) = 0;

 protected:
  ~IUIEarlyAnnouncement() = default;
};

class GvntStoryLock final : public StoryLock<ConfGvntBase> {
 public:
  static constexpr const char* AB_TEST_ID_EARLY_ANNOUNCEMENT = "@ab_tests/gvnt_early_announcement_2022_08";
  static constexpr std::int32_t AB_GROUP_ID_ENABLE_EARLY_ANNOUNCEMENT = 1;
  static constexpr std::uint32_t EARLY_ANNOUNCEMENT_TIME_MARGIN_SECONDS = 86400;

  GvntStoryLock(Configs* configs, IInventory* inventory, std::uint32_t min_player_level,
                std::function<std::uint32_t()> get_level, ABTesting& ab_testing)
      : StoryLock(configs, inventory),
        min_player_level(min_player_level),
        GetCurrentPlayerLevel(std::move(get_level)),
        ab_testing(ab_testing) {}

  StoryLockState CheckState(std::uint32_t feature_id) const override;
  bool IsEarlyAnnouncementAvailable(std::uint32_t feature_id) const;
  bool IsEarlyAnnouncementAvailable(const ConfAnnouncementStoryLock& conf) const;
  StoryLockState CheckEarlyAnnouncementConditions() const;
  static std::uint32_t GetEarlyAnnouncementTimeMargin() { return EARLY_ANNOUNCEMENT_TIME_MARGIN_SECONDS; }
  void ShowEarlyAnnouncement(std::uint32_t feature_id, const ConfUI& ui) override;

  bool debug_skip_level_check = false;

 private:
  void ShowAnnouncement(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end, bool use_attention) override;
  std::int32_t LevelsNeeded() const;

  const std::uint32_t min_player_level;
  const std::function<std::uint32_t()> GetCurrentPlayerLevel;
  ABTesting& ab_testing;
};

}  // namespace game
