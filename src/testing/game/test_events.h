// A live event that is as a test says, for features that only look at it.
#pragma once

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

}  // namespace game
