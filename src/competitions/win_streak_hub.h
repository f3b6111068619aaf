// The player's win streaks.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "match3/sim/board/attachment.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

// A run of won levels, of whatever kind.
class IWinStreak : public IM3Attachment, public IM3MetaAttachment, public ICompetitiveActivity {
 public:
  EnumActivityType GetActivityType() const override { return EnumActivityType::WinStreak; }
  std::uint32_t GetActivityId() const override { return win_streak_id; }
  std::uint64_t GetPriority() const override { return 0; }  // stub: by the time that is left
  virtual bool IsActive() const { return false; }           // stub: between its start and its end

  std::uint32_t win_streak_id = 0;  // stub: of its record; kept in the save
};

// A streak with steps, each of which starts levels with more.
class WinStreakExt : public IWinStreak {  // stub: the streak itself
 public:
  virtual std::uint32_t GetProgressMax() const = 0;
  virtual std::uint32_t GetAmountWins() const = 0;
  virtual std::int32_t GetStep(std::int64_t wins) const = 0;
  virtual std::string GetIcon(std::int32_t step) const = 0;
  virtual std::string GetNewStepVfx(std::int32_t step) const = 0;  // may be empty
  virtual bool IsBee() const = 0;       // its icons are pictures, those of other streaks small layouts
  virtual bool IsInfinite() const = 0;  // it never ends by itself
  virtual std::uint32_t SecondsLeft(std::uint32_t stamp) const = 0;
  virtual void TryShowWinStreakMainUI(bool force) = 0;

  std::uint32_t last_showed_win = 0;
};

namespace WinStreakExtensions {
inline bool IsInfinite(const IWinStreak& streak) {
  const auto* stepped = dynamic_cast<const WinStreakExt*>(&streak);
  return stepped && stepped->IsInfinite();
}
}  // namespace WinStreakExtensions

class WinStreakHub {
 public:
  virtual ~WinStreakHub() = default;
  void Tick() {}                                                          // stub: begins streaks anew
  virtual std::vector<IWinStreak*> GetAttachables() const { return {}; }  // stub: those that count levels now

  std::vector<IWinStreak*> all;                     // stub: made from the configuration
  std::vector<std::uint32_t> all_proto_ids;         // stub: the same
  Event<ICompetitiveActivity&> OnAdded, OnRemoved;  // stub: raised as they come and go
};

struct UIWinStreakHelper {
  static bool CheckShowFullscreenDialog(IWinStreak&) { return false; }  // stub: its welcome and its steps
};

}  // namespace game
