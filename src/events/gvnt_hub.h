// The running live events.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "records/events/kinds_enums.h"
#include "records/offers/base_enums.h"
#include "records/shared/contextual_tutorials.h"
#include "records/shared/shared.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class Configs;
class GvntProgressTracker;
class GvntProgressTracker;
class M3GameSession;
class SpecialOffer;
struct ConfGvntBase;

// A live event, of whatever kind.
class IGvnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now

  EnumGvntType type{};  // stub: set from the schedule
};

enum class GvntLocationMode : std::int32_t { Idle = 0 };

// Opens an event's windows.
class GvntUIActions {
 public:
  void Location(GvntLocationMode) {}            // stub: the window
  void LocationHud(bool /*with_animation*/) {}  // stub: the same
  void Main(bool /*tutorial_mode*/) {}          // stub: the same
  void SpecialShop() {}                         // stub: the same
  void Remind() {}                              // stub: the same
};

// The base of all live events that have something to show around levels.
class GvntBase : public IGvnt, public ICompetitiveActivity {  // stub: the events themselves
 public:
  virtual bool IsReady() const = 0;  // the player may take part, and knows how

  virtual bool ShouldRemind() const { return false; }      // stub: each kind knows
  virtual std::uint32_t SecondsLeft() const { return 0; }  // stub: by the schedule
  virtual std::string GetTitle() const { return {}; }      // stub: of its texts
  void SetUISeen() {}                                      // stub: kept in the save

  EnumActivityType GetActivityType() const override { return EnumActivityType::Gvnt; }
  std::uint32_t GetActivityId() const override { return id; }
  std::uint64_t GetPriority() const override { return 0; }  // stub: by the time that is left

  EnumGvntType type{};
  std::uint32_t id = 0;        // stub: set from the schedule
  std::uint32_t ftime = 0;     // stub: the same; when it is planned to end
  std::uint32_t frtime = 0;    // stub: the same; when it has ended
  bool is_finished = false;    // stub: its status at the servers
  bool is_story_lock = false;  // stub: the story holds it back
  GvntUIActions ui_actions;
};

// An event with a place of its own.
class IGvntWithLocation {  // stub: the way there
 protected:
  ~IGvntWithLocation() = default;
};

// An event that sells more time when it ends.
class IGvntWithSpecialOffer {
 public:
  virtual const SpecialOffer* GetProlongSpecialOffer() const = 0;  // may be none

 protected:
  ~IGvntWithSpecialOffer() = default;
};

// An event whose currency is won in levels.
class IGvntCollectingCurrency {
 public:
  virtual std::uint32_t GetCollectionCurrency() const = 0;
  virtual std::int64_t GetClaimedCurrencyAmount() const = 0;                                 // by the last level
  virtual std::int64_t GetGuaranteedCurrencyAmount(const M3GameSession& session) const = 0;  // for winning it
  virtual EnumSpecialOfferGroup GetSpecialOfferGroupXMultiply() const = 0;  // of the offer that multiplies it

 protected:
  ~IGvntCollectingCurrency() = default;
};

// An event that explains itself when its time has come.
class IGvntWithContextualTutorials {
 public:
  virtual const std::vector<ConfContextualTutorial>& GetContextualTutorials() const = 0;

 protected:
  ~IGvntWithContextualTutorials() = default;
};

// Quests that count for more when levels are won at the first attempts.
class GvntWithQuestRewards : public GvntBase {  // stub: the event itself
 public:
  virtual bool QuestProgressWillChangeOnNextAttemptAfterLevelStart() const = 0;
  virtual std::string GetQuestProgressMultiplierText() const = 0;
  virtual float PickCurrentQuestProgressMultiplier() const = 0;
  virtual std::uint32_t GetCollectionCurrency() const = 0;
};

// Each attempt at a level may win something else.
class GvntAttemptsRewards : public GvntBase {  // stub: the event itself
 public:
  virtual std::vector<ItemAmount> PickNextAttemptReward() const = 0;  // may be nothing
};

namespace GvntExtensions {
inline bool IsActive(const IGvnt& event) {
  return event.IsActive();
}
inline bool IsFinished(const GvntBase& event) {
  return event.is_finished;
}
inline std::uint32_t GetId(const GvntBase& event) {
  return event.id;
}
inline bool IsSpecialShopMode(const GvntBase&) {
  return false;  // stub: only its shop is left
}
inline bool IsTutorialActive(const GvntBase&) {
  return false;  // stub: the event's tutorial
}
inline bool IsTutorialComplete(const GvntBase&) {
  return true;  // stub: the same
}
inline bool IsReadyForM3(const GvntBase& event) {
  return event.IsReady();
}
inline bool HasSpecialOfferGroupXMyltiply(const IGvntCollectingCurrency& event) {
  return event.GetSpecialOfferGroupXMultiply() != EnumSpecialOfferGroup::None;
}
}  // namespace GvntExtensions

class ItemsAdditionStack {};  // stub: what events have given and not shown yet

// stub: the script functions UIShowCurrentGvnt*, UIShowGvnt* and UIWaitMerge
class GvntHub {
 public:
  // The newest of this kind, or none.
  GvntBase* FindAvailable(EnumGvntType type) const {
    for (auto event = available.rbegin(); event != available.rend(); ++event)
      if (auto* found = dynamic_cast<GvntBase*>(*event); found && found->type == type) return found;
    return nullptr;
  }
  GvntBase* FindAvailableByProtoId(std::uint32_t) const { return nullptr; }  // stub: by the record of its kind
  // The first of this kind that this player may take part in now, or none.
  GvntBase* FindAllowed(EnumGvntType type) const {
    for (IGvnt* event : available)
      if (auto* found = dynamic_cast<GvntBase*>(event);
          found && found->type == type && found->IsActive() && found->IsAllowed())
        return found;
    return nullptr;
  }
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void Tick() {}                                                      // stub: ticks every running event
  void AfterGameLoaded() {}                                           // stub: takes the player's state over
  void LoadFromLocal() {}                                             // stub: kept in the preferences
  void SaveToLocal() {}                                               // stub: the same

  GvntProgressTracker* progress = nullptr;
  ItemsAdditionStack items_addition_stack;
  std::vector<IGvnt*> available;                    // stub: filled from the server's schedule
  Event<ICompetitiveActivity&> OnAdded, OnRemoved;  // stub: raised as they come and go
};

class GvntProgress {
 public:
  enum class Kind { Other, DecorShop, Debug, Currency, SpecialCurrency, Exchange };  // stub: the class of its record

  bool HasSeenIntro() const { return false; }  // stub: kept in the save
  std::uint32_t GetCurrentProgress() const { return current; }
  bool IsProgressCompleted() const { return false; }  // stub: the same

  Kind kind = Kind::Other;
  std::uint32_t current = 0, rewards_claimed = 0;  // stub: kept in the save
};

class GvntProgressTracker {
 public:
  virtual ~GvntProgressTracker() = default;
  virtual GvntProgress GetProgress(const GvntBase&) { return {}; }  // stub: the player's progress in events
};

enum class EnumCharacter : std::int32_t;

struct UIGvntHelper {
  static const ConfGvntBase* GetGvntConfByType(EnumGvntType type, Configs& configs);  // none for a kind without one
  static bool IsMale(EnumCharacter character);
  static bool IsAnimal(EnumCharacter character);
  static void AnalyticsLogAction(const IGvnt&, const std::string& /*action*/) {}  // stub: sends an EventGvntAction
  static bool CheckShowFullscreenDialog(GvntBase&) { return false; }  // stub: its intro, tutorial and ending
};

namespace GvntExtensions {
inline bool HasSoonFinishingGvnt(const GvntHub& hub) {
  constexpr std::uint32_t kFiveDays = 432000;
  for (IGvnt* event : hub.available)
    if (const auto* base = dynamic_cast<GvntBase*>(event); base && base->IsActive() && base->SecondsLeft() <= kFiveDays)
      return true;
  return false;
}
}  // namespace GvntExtensions

class GvntSpecialProgressTracker {};  // stub: the same, in special ones
class GvntBurningProgressTracker {};  // stub: progress that runs out

}  // namespace game
