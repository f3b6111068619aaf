// Which downloadable bundles the features need, and how they come here.
#pragma once

#include "engine/engine_ns.h"
#include "engine/task.h"

namespace game {

struct ConfDLCHotfix;

class DLCDependencies {
 public:
  // What a look at a feature's bundles gives.
  enum class SyncStatus { SyncedOK, MissingCanSyncNow, MissingNeedWiFi };

  bool CheckEssentialsAtGameStart() const { return true; }  // stub: all content comes with the program
  Task<void> SyncEssential() { co_return; }                 // stub: downloads what is missing
  void ProvideHotfixConfig(const ConfDLCHotfix&) {}         // stub: what is needed beyond what the features say
  void Reset() {}                                           // stub: forgets what the features need
};

constexpr bool IsOK(DLCDependencies::SyncStatus status) { return status == DLCDependencies::SyncStatus::SyncedOK; }

}  // namespace game
