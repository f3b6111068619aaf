// A story lock holds a side feature back until the player has done the story's opening, and tells how much is left.
// Each feature's hub makes its own: StoryLock<ConfMesa>(configs, inventory).
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <unordered_map>

#include "engine/base/task.h"
#include "save/configs.h"
#include "world/quests/quest_pack.h"

namespace game {

class IInventory;
class Story;
class UIWindowBase;
struct Announcement;

class StoryLockBase {
 public:
  struct QuestReq {
    QuestReq operator+(const QuestReq& other) const { return {tasks + other.tasks, stars + other.stars}; }

    std::int32_t tasks = 0;
    std::int64_t stars = 0;
  };

  virtual ~StoryLockBase() = default;

  virtual bool IsLockEnabled() const;
  virtual StoryLockState CheckState(std::uint32_t feature_id) const;
  std::int64_t CountStarsToCompleteStory() const { return GetRequirementsToCompleteStory().stars; }
  std::int32_t CountTasksToCompleteStory() const { return GetRequirementsToCompleteStory().tasks; }

  // TryShowStoryLockAnnouncement waits, with `through_manager`, for a quiet moment, and shows once in a run of the game
  // at most.
  void TryShowStoryLockAnnouncement(std::uint32_t feature_id, std::uint32_t seconds_left, bool through_manager);
  virtual void ShowEarlyAnnouncement(std::uint32_t /*feature_id*/, const ConfUI&) {}

 protected:
  using IsFeature = bool (*)(Configs&, std::uint32_t id);
  StoryLockBase(Configs* configs, IInventory* inventory, IsFeature is_feature);

  virtual void ShowAnnouncement(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end, bool use_attention);
  const ConfAnnouncementStoryLock* FindOwnAnnouncement(std::uint32_t feature_id) const;
  bool IsHeldByStory() const { return player_inventory && CountStarsToCompleteStory() != 0; }

 private:
  static Story* story();
  void SetupConfToAnnouncement(IsFeature is_feature);
  QuestReq GetRequirementsToCompleteStory() const;
  QuestReq CountRequirementsToCompleteQuest(std::string_view chapter, std::string_view quest) const;
  QuestReq GetQuestReq(const QuestPack::Node& node, bool others_wait) const;

  void AddToWndManager(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end);
  static void ShowCustomWnd(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end, bool use_attention);
  static void SetupCustomWnd(UIWindowBase& window, const Announcement& announcement, std::uint32_t timer_end);
  static std::uint32_t GetSubjectTimeLeft(std::uint32_t timer_end);

  Configs* configs;
  IInventory* player_inventory;
  std::unordered_map<std::uint32_t, const ConfAnnouncementStoryLock*> conf_to_announcement;
  const ConfStoryLockSettings* settings = nullptr;
  std::shared_ptr<StoryLockBase*> alive_ = std::make_shared<StoryLockBase*>(this);  // for what waits
};

// T is the kind of record that describes the feature.
template <class T>
class StoryLock : public StoryLockBase {
 public:
  StoryLock(Configs* configs, IInventory* inventory)
      : StoryLockBase(configs, inventory,
                      [](Configs& store, std::uint32_t id) { return store.Find<T>(id) != nullptr; }) {}
};

// StoryLockHelper has what all locks share, for the whole run of the game.
struct StoryLockHelper {
  class StoryLockWndManager {
   public:
    void Add(std::function<void()> show);  // dropped while another waits, or after one was shown

   private:
    Task<void> TryShow(std::function<void()> show);

    bool only_one_time = true;  // that one time is still to come
  };

  // Keeps the other windows away while one is on its way, however that way ends.
  struct WndClaim {
    WndClaim() { is_wnd_active = true; }
    WndClaim(const WndClaim&) = delete;
    ~WndClaim() { is_wnd_active = false; }
  };

  static StoryLockWndManager wnd_manager;
  inline static bool is_wnd_active = false;  // a feature's own announcement is open
};

}  // namespace game
