// What comes to the player from outside of levels: news, pending grants, rewards for coming back, stocks that refill.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/shared/shared.h"

namespace game {

class ILetter;
class Configs;
class Inventory;
class LevelSequenceManager;
class ServerAPI;
enum class EnumLanguage : std::int32_t;
enum class EnumPlatform : std::int32_t;
struct ConfDailyRewards;
struct ConfNews;

class News {  // stub: the maker's news
 public:
  std::uint32_t CountUnreadNews() const { return 0; }  // stub: those that are available
  using Number = std::function<std::uint32_t()>;
  News(Number /*clock*/, const ConfNews&, Number /*reg_stamp*/, bool /*always_current*/,
       std::function<EnumPlatform()> /*platform*/, std::function<EnumLanguage()> /*language*/) {}

  Event<const std::vector<ItemAmount>&> OnGetNewsReward;  // the player has read one that pays
};

class Pendings {
 public:
  std::uint32_t CountPendings() const { return 0; }  // stub: those that wait, of any purpose

  Event<> OnChangedPending;  // stub: raised when their number has changed
  Event<const std::vector<ItemAmount>&> OnGetPendingReward;
  Task<void> Sync(ServerAPI&) { co_return; }  // stub: asks the servers for grants
};
struct PendingsHandling {
  static void ReceiveAutomatic() {}                                  // stub: gives what needs no window
  static void GrantPendingReward(const std::vector<ItemAmount>&) {}  // stub: gives it, with its window
};

class Manufactory {};     // stub: production machines
class EnterRewards;       // stub: the days of a week
class GoldenTreeRewards;  // stub: the days of a bought tree

class DailyRewards {  // stub: the calendar of rewards
 public:
  DailyRewards(Configs&, const ConfDailyRewards&, LevelSequenceManager&, Inventory&) {}
  template <class System>
  bool HaveUnlockedRewards(std::uint32_t /*stamp*/) {
    return false;  // stub: checks the player in
  }
};
class AbsenceRewards {
 public:
  bool TryClaimReward(std::vector<ItemAmount>& /*rewards*/) { return false; }  // stub: the same
  void UpdateLastAbsenceTime(std::uint32_t) {}                                 // stub: rewards for coming back
  void LoadFromLocal() {}                                                      // stub: the same
  void SaveToLocal() {}                                                        // stub: the same
};
class UAPromoCodeManager {
 public:
  void Tick() {}  // stub: codes that players enter
};

// The player's mailbox.
class LettersManager {
 public:
  virtual ~LettersManager() = default;
  // stub: news, grants, invitations and promo codes
  virtual std::uint32_t GetLettersCount() const { return 0; }
  virtual std::uint32_t GetLettersForVipCount() const { return 0; }
  virtual std::shared_ptr<ILetter> FindFirstLetter() { return nullptr; }
  virtual std::shared_ptr<ILetter> FindFirstLetterForVip() { return nullptr; }
};

class CollectionGroup {
 public:
  bool IsLocked() const { return true; }  // stub: until the one before is complete

  std::uint32_t id = 0;
};
class CollectionsManager {
 public:
  void Tick() {}                                 // stub: starts collections
  bool CanStart() const { return false; }        // stub: the configuration's condition
  bool IsEnabled() const { return false; }       // stub: the same
  bool NeedToShowMark() const { return false; }  // stub: something in them is new

  std::vector<const CollectionGroup*> groups;  // stub: made from the configuration
};

struct SamsungInstallReward {
  // Whether a reward window opened; it calls back when it is gone.
  static bool TryGrantInstallRewardWithWindow(const std::function<void()>&) { return false; }  // stub: one store's gift
};

struct UICollectionsHelper {
  static bool CheckFullscreenDialog() { return false; }  // stub: their tutorial, when it is due
};

}  // namespace game
