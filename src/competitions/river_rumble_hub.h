// The player's river rumbles.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "records/competitions/river_rumble.h"
#include "records/net/states_enums.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class M3GameSession;
class UIQueue;

// A contest that goes down the river with every level won.
class RiverRumble : public IM3MetaAttachment {  // stub: the contest itself
 public:
  virtual bool CanRetryM3() const { return true; }  // stub: whether a lost level may be tried again at once

  EnumRiverRumbleSequence sequence = EnumRiverRumbleSequence::MainSequence;  // the levels that it is played on
};

// Tells the player that the next level will not count for the contest.
struct UIRiverRumbleWarning {
  static void Show(RiverRumble&, const std::function<void()>& play, const std::function<void()>& /*cancel*/) {
    play();  // stub: the window
  }
};

class RiverRumbleHub : public ICompetitiveActivity {
 public:
  EnumActivityType GetActivityType() const override { return EnumActivityType::RiverRumble; }
  std::uint32_t GetActivityId() const override { return 0; }  // stub: of the contest
  std::uint64_t GetPriority() const override { return 0; }
  bool CheckIntroTutorial(bool /*skip*/) { return false; }  // stub: starts it when it is due
  bool CheckUI() { return false; }                          // stub: the windows that are due
  Task<bool> Sync() { co_return false; }                    // stub: asks the servers
  void Tick() {}                                            // stub: begins and ends contests
  void LoadFromLocal() {}                                   // stub: kept in the preferences
  void SaveToLocal() {}                                     // stub: the same
  virtual ~RiverRumbleHub() = default;
  virtual RiverRumble* FindFirstActive() const { return nullptr; }         // stub: the contest that runs now
  virtual void EnqueueUIM3Victory(UIQueue&, M3GameSession&) {}             // stub: how the level moved the player on
  virtual void EnqueueUIM3Loss(UIQueue&, M3GameSession&) {}                // stub: the same
  bool IsAvailableStartAB(const ProtoRiverRumble&) const { return true; }  // stub: the player's group in its test

  std::vector<RiverRumbleTimetableItem> timetable;  // stub: the servers' plan
};

}  // namespace game
