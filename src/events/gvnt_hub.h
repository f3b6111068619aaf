// The running live events.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "records/events/kinds_enums.h"
#include "records/offers/base_enums.h"
#include "records/shared/contextual_tutorials.h"
#include "records/shared/shared.h"

namespace game {

class Configs;
class M3GameSession;
struct ConfGvntBase;

// A live event, of whatever kind.
class IGvnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now

  EnumGvntType type{};  // stub: set from the schedule
};

// The base of all live events that have something to show around levels.
class GvntBase : public IGvnt {  // stub: the events themselves
 public:
  virtual bool IsReady() const = 0;  // the player may take part, and knows how

  EnumGvntType type{};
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
inline bool IsReadyForM3(const GvntBase& event) {
  return event.IsReady();
}
inline bool HasSpecialOfferGroupXMyltiply(const IGvntCollectingCurrency& event) {
  return event.GetSpecialOfferGroupXMultiply() != EnumSpecialOfferGroup::None;
}
}  // namespace GvntExtensions

class ItemsAdditionStack {};  // stub: what events have given and not shown yet

class GvntHub {
 public:
  // The newest of this kind, or none.
  GvntBase* FindAvailable(EnumGvntType type) const {
    for (auto event = available.rbegin(); event != available.rend(); ++event)
      if (auto* found = dynamic_cast<GvntBase*>(*event); found && found->type == type) return found;
    return nullptr;
  }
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

  ItemsAdditionStack items_addition_stack;
  std::vector<IGvnt*> available;  // stub: filled from the server's schedule
};

class GvntProgressTracker {};  // stub: the player's progress in events

enum class EnumCharacter : std::int32_t;

struct UIGvntHelper {
  static const ConfGvntBase* GetGvntConfByType(EnumGvntType type, Configs& configs);  // none for a kind without one
  static bool IsMale(EnumCharacter character);
  static bool IsAnimal(EnumCharacter character);
  static void AnalyticsLogAction(const IGvnt&, const std::string& /*action*/) {}  // stub: sends an EventGvntAction
};

class GvntSpecialProgressTracker {};   // stub: the same, in special ones
class GvntBurningProgressTracker {};   // stub: progress that runs out
class MergeFieldsManager {};           // stub: the fields on which things are merged
class MahjongLevelSequenceManager {};  // stub: the levels of mahjong

}  // namespace game
