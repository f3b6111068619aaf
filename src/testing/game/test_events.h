// A live event and a season that are as a test says, for features that only look at them.
#pragma once

#include "battlepass/battle_pass_hub.h"
#include "events/gvnt_hub.h"

namespace game {

template <class Base>
struct AwayFromLevels : Base {
  void AttachToM3(M3Sim*) override {}
  void DetachFromM3(M3Sim*) override {}
  void AttachToM3Meta(GameModeM3&) override {}
  void DetachFromM3Meta(GameModeM3&) override {}
  bool IsActive() const override { return true; }
  bool IsAllowed() const override { return true; }
};

struct TestGvnt : AwayFromLevels<GvntBase>, GvntProgressTracker {
  bool IsReady() const override { return true; }
  GvntProgress GetProgress(const GvntBase&) override { return progress; }

  GvntProgress progress;
};

// A hub with one season, whatever id is asked for.
struct TestSeason : BattlePassHub {
  struct Pass : AwayFromLevels<IBattlePass> {
    bool IsFinishedOrTimedOut() const override { return frtime != 0; }
    const ProtoBattlePass* GetProto() const override { return nullptr; }
    void OpenMainUI() override { ++windows_opened; }

    int windows_opened = 0;
  };
  struct Progress : BattlePassProgressTracker, BattlePassProgress, BattlePassPartRewardsBase {
    Progress() { rewards = this; }
    const BattlePassProgress* GetProgress(const IBattlePass&) const override { return this; }
    std::uint32_t GetUnlockProgress(std::uint32_t, bool) const override { return unlocked; }
    bool HasSeenOutro() const override { return has_seen_outro; }
    bool IsVip() const override { return is_vip; }

    std::uint32_t unlocked = 0;
    bool has_seen_outro = false, is_vip = false;
  };

  TestSeason() { progress = &player; }
  IBattlePass* FindAvailableByProtoId(std::uint32_t) const override { return &pass; }

  mutable Pass pass;
  Progress player;
};

}  // namespace game
