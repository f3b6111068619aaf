// Stand-ins for the features that follow levels, for the windows around a level to show something of.
#pragma once

#include "battlepass/battle_pass_hub.h"
#include "records/battlepass/battle_pass.h"
#include "records/progression/stock_enums.h"

namespace game {

template <class Base>
struct Silent : Base {
  void AttachToM3(M3Sim*) override {}
  void DetachFromM3(M3Sim*) override {}
  void AttachToM3Meta(GameModeM3&) override {}
  void DetachFromM3Meta(GameModeM3&) override {}
};

template <class Base>
struct Running : Silent<Base> {
  bool IsActive() const override { return true; }
  bool IsAllowed() const override { return true; }
};

// A season in which the first attempt at a level counts for more.
struct Season : BattlePassHub {
  struct Pass : Running<IBattlePass> {
    bool IsFinishedOrTimedOut() const override { return false; }
    const ProtoBattlePass* GetProto() const override { return &proto; }
    bool IsM3FirstAttemptIncreaser(bool) const override { return true; }

    ProtoBattlePass proto;
  };
  struct Known : BattlePassProgressTracker, BattlePassProgress {
    const BattlePassProgress* GetProgress(const IBattlePass&) const override { return this; }
    bool HasSeenIntro() const override { return true; }
  };

  explicit Season(EnumStock main_reward = {}) {
    progress = &known;
    pass.proto.podium.main_reward = std::uint32_t(main_reward);
  }
  IBattlePass* FindActive() const override { return const_cast<Pass*>(&pass); }

  Pass pass;
  Known known;
};

}  // namespace game
