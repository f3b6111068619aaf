// Win streaks: levels won in a row give boosters at the start of each following level. The streak runs on the device
// alone. Its count lives in the hub's records; during a level it is the one that the level began with.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "match3/sim/board/attachment.h"
#include "records/competitions/win_streak.h"
#include "records/events/kinds_enums.h"
#include "records/save/competitions.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class GameModeM3;
class WinStreakHub;
enum class M3Event : std::int32_t;

class IWinStreak : public IM3Attachment, public IM3MetaAttachment, public ICompetitiveActivity {
 public:
  virtual const DataPersonalWinStreak& data() const = 0;
  virtual void set_data(DataPersonalWinStreak row) = 0;
  virtual const ConfWinStreak& conf() const = 0;
  virtual bool IsActive() const = 0;
  virtual bool IsUnlocked() const = 0;
  virtual bool IsAttachable() const = 0;  // takes part in levels
  virtual std::uint32_t SecondsLeft(std::uint32_t local_time) const = 0;
  virtual void TryShowWinStreakMainUI(bool wait_other_ui) = 0;
  virtual bool HasWelcomed() const = 0;
  virtual void MarkWelcomed() = 0;
};

class WinStreakBase : public IWinStreak {
 public:
  WinStreakBase(WinStreakHub& hub, DataPersonalWinStreak row) : hub(hub), data_(row) {}

  const DataPersonalWinStreak& data() const override { return data_; }
  void set_data(DataPersonalWinStreak row) override { data_ = row; }
  const ConfWinStreak& conf() const override;
  bool IsActive() const override { return data_.status == EnumWinStreakStatus::Active; }
  bool IsUnlocked() const override;
  bool IsAttachable() const override { return IsActive() && IsUnlocked() && HasWelcomed(); }
  std::uint32_t SecondsLeft(std::uint32_t local_time) const override;  // 1 for ever when it is endless
  bool HasWelcomed() const override;
  void MarkWelcomed() override;

  void AttachToM3(M3Sim* sim) override { m3 = sim; }
  void DetachFromM3(M3Sim*) override { m3 = nullptr; }
  void AttachToM3Meta(GameModeM3& meta) override;
  void DetachFromM3Meta(GameModeM3&) override;

  EnumActivityType GetActivityType() const override { return EnumActivityType::WinStreak; }
  std::uint32_t GetActivityId() const override { return data_.id; }
  std::uint64_t GetPriority() const override;

  bool IsPersonal() const { return conf().autoplay; }

 protected:
  virtual void OnAttachToM3Meta() = 0;
  virtual void OnLevelFinished(bool is_won) = 0;

  WinStreakHub& hub;
  M3Sim* m3 = nullptr;  // none while a level that was interrupted is settled
  GameModeM3* m3_meta = nullptr;

 private:
  DataPersonalWinStreak data_;
  Subscription on_meta_event;
};

// A streak with steps, each of which starts levels with more.
class WinStreakExt final : public WinStreakBase {
 public:
  WinStreakExt(WinStreakHub& its_hub, DataPersonalWinStreak row);  // a new one begins with one win

  std::uint32_t GetAmountWins() const;
  std::uint32_t GetStep(std::int64_t wins) const;  // how many steps so many wins complete
  std::uint32_t GetCurStep() const { return GetStep(GetAmountWins()); }
  std::uint32_t GetProgressMax() const { return std::uint32_t(conf().progress.size()); }

  // GetIcon and GetNewStepVfx give steps behind the last what the last one has.
  std::string GetIcon(std::uint32_t step) const { return OfStep(conf().icons, step); }
  std::string GetNewStepVfx(std::uint32_t step) const { return OfStep(conf().vfxs, step); }
  std::string GetM3FailedBubble() const { return conf().m3_failed_bubble; }
  std::string GetM3FailedBubbleText() const { return conf().m3_failed_bubble_txt(); }

  bool IsBee() const;
  bool IsBeeInSheepsClothing() const;
  bool IsInfinite() const { return conf().duration == 0; }
  void TryShowWinStreakMainUI(bool wait_other_ui) override;

  std::uint32_t last_showed_win = 0;  // what windows have shown; they go on from there

 private:
  static std::string OfStep(const std::vector<std::string>& list, std::uint32_t step);
  void OnAttachToM3Meta() override;
  void OnLevelFinished(bool is_won) override;
  void OnEvent(M3Event event);
  void ResetWin();
  void AddRecord(std::uint32_t wins);

  std::uint32_t cur_wins = 0;     // as the level began; 0 between levels
  bool need_catch_event = false;  // the level has not seen a turn yet
  Subscription on_board_event;
};

namespace WinStreakExtensions {
bool IsWinStreakBee(EnumWinStreakType type);
bool IsWinStreakSheep(EnumWinStreakType type);
bool IsWinStreakBeeInSheepsClothing(EnumWinStreakType type);
inline bool IsWinStreakBee(std::uint32_t id) {
  return IsWinStreakBee(EnumWinStreakType(id));
}
inline bool IsWinStreakSheep(std::uint32_t id) {
  return IsWinStreakSheep(EnumWinStreakType(id));
}
inline bool IsWinStreakBeeInSheepsClothing(std::uint32_t id) {
  return IsWinStreakBeeInSheepsClothing(EnumWinStreakType(id));
}
bool IsInfinite(const IWinStreak* streak);
}  // namespace WinStreakExtensions

}  // namespace game
