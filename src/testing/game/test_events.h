// A live event that is as a test says, for features that only look at it.
#pragma once

#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"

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

// EmptyGvntHub has no schedule, nor anything else.
struct EmptyGvntHub : GvntHub {
  explicit EmptyGvntHub(GvntServices services = {}) : GvntHub(Complete(std::move(services)), nullptr, nullptr) {}

  static GvntServices Complete(GvntServices services) {
    static Inventory nothing;
    if (!services.GetTime) services.GetTime = [] { return 0u; };
    if (!services.inventory) services.inventory = &nothing;
    return services;
  }
};

// Runs, and does nothing.
struct TestGvnt : GvntBase {
  explicit TestGvnt(GvntHub& hub = NoHub(), EnumGvntType type = EnumGvntType::FlowerFest)
      : GvntBase(hub, MakeInfo(type), NoConf()) {}
  bool HasResourcesToSpend() const override { return false; }
  bool IsIndividual() const override { return true; }  // so its end needs no progress, which may be missing

  static GvntInfo MakeInfo(EnumGvntType type) {
    GvntInfo info;
    info.id = 1;
    info.type = type;
    info.status = EnumGvntStatus::Active;
    info.ftime = info.frtime = 4'000'000'000;  // not while a test runs
    return info;
  }
  static GvntHub& NoHub() {
    static EmptyGvntHub hub;
    return hub;
  }
  static const ConfGvntBase& NoConf() {
    static const ConfGvntBase conf;
    return conf;
  }
};

}  // namespace game
