// Mini-events don't open windows. Everything that the player is to see of them is queued as MesaUIEvents; windows and
// the house replay these one by one and complete each once it was shown. The queue is saved.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/save/events_enums.h"
#include "save/auto_increment_id_factory.h"

namespace game {

class MesaBase;
struct DataGame;

struct MesaUIEvent {
  MesaUIEvent(EnumMesaUIEvent type, std::uint32_t mesa_id, std::int64_t arg1, std::int64_t arg2)
      : type(type), mesa_id(mesa_id), arg1(arg1), arg2(arg2) {}
  virtual ~MesaUIEvent() = default;

  static std::shared_ptr<MesaUIEvent> CreateEvent(EnumMesaUIEvent event_type);  // none for an unknown kind

  std::uint32_t id = 0;  // given by the queue
  EnumMesaUIEvent type;
  std::uint32_t mesa_id;
  std::int64_t arg1, arg2;
};

std::uint32_t IdOf(const MesaBase& mesa);

template <EnumMesaUIEvent Type>
struct MesaUIEventOf : MesaUIEvent {
  static constexpr EnumMesaUIEvent TYPE = Type;
  MesaUIEventOf() : MesaUIEvent(Type, 0, 0, 0) {}
  explicit MesaUIEventOf(const MesaBase& mesa, std::int64_t arg1 = 0, std::int64_t arg2 = 0)
      : MesaUIEvent(Type, IdOf(mesa), arg1, arg2) {}
};

struct MesaUIEventStarted : MesaUIEventOf<EnumMesaUIEvent::Started> {
  using MesaUIEventOf::MesaUIEventOf;
};
struct MesaUIEventFinished : MesaUIEventOf<EnumMesaUIEvent::Finished> {
  using MesaUIEventOf::MesaUIEventOf;
  bool success() const { return arg1 > 0; }
};
struct MesaUIEventProgressChanged : MesaUIEventOf<EnumMesaUIEvent::ProgressChanged> {
  using MesaUIEventOf::MesaUIEventOf;
  std::int32_t progress_was() const { return std::int32_t(arg1); }
  std::int32_t progress_now() const { return std::int32_t(arg2); }
};
struct MesaUIEventMilestoneReached : MesaUIEventOf<EnumMesaUIEvent::MilestoneReached> {
  using MesaUIEventOf::MesaUIEventOf;
  std::int32_t milestone_index() const { return std::int32_t(arg1); }
  std::int32_t progress_was() const { return std::int32_t(arg2); }
};
struct MesaUIEventTutorial : MesaUIEventOf<EnumMesaUIEvent::Tutorial> {
  using MesaUIEventOf::MesaUIEventOf;
};
struct MesaUIEventRemindRestart : MesaUIEventOf<EnumMesaUIEvent::RemindRestart> {
  using MesaUIEventOf::MesaUIEventOf;
};
struct MesaUIEventApplyCumulativeRewards : MesaUIEventOf<EnumMesaUIEvent::ApplyCumulativeRewards> {
  using MesaUIEventOf::MesaUIEventOf;
  std::int32_t start_reward_index() const { return std::int32_t(arg1); }
  std::int32_t end_reward_index() const { return std::int32_t(arg2); }
};
struct MesaUIEventStepFailed : MesaUIEventOf<EnumMesaUIEvent::StepFailed> {
  using MesaUIEventOf::MesaUIEventOf;
  std::int32_t step_index() const { return std::int32_t(arg1); }
  std::int32_t progress_was() const { return std::int32_t(arg2); }
};
struct MesaUIEventRewardUnlocked : MesaUIEventOf<EnumMesaUIEvent::RewardUnlocked> {
  using MesaUIEventOf::MesaUIEventOf;
  std::int32_t reward_index() const { return std::int32_t(arg1); }
};
struct MesaUIEventDummyReward : MesaUIEventOf<EnumMesaUIEvent::DummyReward> {
  using MesaUIEventOf::MesaUIEventOf;
};
struct MesaUIEventRewardLocked : MesaUIEventOf<EnumMesaUIEvent::RewardLocked> {
  using MesaUIEventOf::MesaUIEventOf;
  std::int32_t reward_index() const { return std::int32_t(arg1); }
};
struct MesaUIEventM3LivesChanged : MesaUIEventOf<EnumMesaUIEvent::M3LivesChanged> {
  using MesaUIEventOf::MesaUIEventOf;
  std::int64_t lives_was() const { return arg1; }
  std::int64_t lives_now() const { return arg2; }
};
struct MesaUIEventM3RewardIntroMain : MesaUIEventOf<EnumMesaUIEvent::M3RewardsIntroMain> {
  using MesaUIEventOf::MesaUIEventOf;
};
struct MesaUIEventM3RewardIntroLevelDesc : MesaUIEventOf<EnumMesaUIEvent::M3RewardsIntroLevelDesc> {
  using MesaUIEventOf::MesaUIEventOf;
};
struct MesaUIEventCompletedM3Level : MesaUIEventOf<EnumMesaUIEvent::CompletedM3Level> {
  using MesaUIEventOf::MesaUIEventOf;
};

class MesaUIEventQueue {
 public:
  using EventPtr = std::shared_ptr<MesaUIEvent>;  // shared with whoever replays it
  using Events = std::vector<EventPtr>;
  using Types = std::vector<EnumMesaUIEvent>;

  void Add(EventPtr uie);
  template <class T, class... Args>
  void Add(const MesaBase& mesa, Args... args) {
    Add(std::make_shared<T>(mesa, args...));
  }
  void Insert(std::size_t index, EventPtr uie);
  void AddStacking(EventPtr uie);  // the last event takes it in if it is of the same kind
  void Complete(const MesaUIEvent& uie);

  // SelectAll keeps the queue's order. Null stands for all mini-events, or for all kinds.
  Events SelectAll(const MesaBase* mesa, const Types* types = nullptr) const;
  template <class T>
  std::vector<std::shared_ptr<T>> SelectAll(const MesaBase& mesa) const {
    std::vector<std::shared_ptr<T>> found;
    for (const EventPtr& uie : SelectAll(&mesa))
      if (auto one = std::dynamic_pointer_cast<T>(uie)) found.push_back(std::move(one));
    return found;
  }
  std::size_t Count(const MesaBase* mesa, const Types* types = nullptr) const { return SelectAll(mesa, types).size(); }
  template <class T>
  bool Has(const MesaBase& mesa) const {
    return !SelectAll<T>(mesa).empty();
  }
  static bool HasType(const Types& types, EnumMesaUIEvent t);
  void RemoveAllRelated(const MesaBase& mesa);  // but the offer to play again, which belongs to the next run
  void RemoveAllRelated(const MesaBase& mesa, EnumMesaUIEvent type);
  bool IsValidEvent(const MesaUIEvent& uie) const;  // whether this very event still waits

  void Load(const DataGame& data_game);
  void Save(DataGame& data_game) const;

  // The event was queued; the second one was the last before it, if it was inserted.
  Event<const EventPtr&, const MesaUIEvent*> OnNewEvent;
  bool enabled = true;

 private:
  Events events;
  AutoIncrementIdFactory ids;
};

// Enqueue is what a listener of OnNewEvent does to its own list. It returns whether the new event came before the one
// named.
bool Enqueue(MesaUIEventQueue::Events& list, const MesaUIEventQueue::EventPtr& uie, const MesaUIEvent* before_uie);

}  // namespace game
