// The player's races against others, level by level.
#pragma once

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"
#include "records/local/feature_states.h"
#include "save/local_persistent.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class IDerby : public ICompetitiveActivity {  // stub: the derby itself
 public:
  virtual bool HasActiveRace() const { return false; }  // stub: its races
};

class DerbyHub : public IM3Attachment, public IM3MetaAttachment, public ILocalPersistent<DerbyHubLocalData> {
 public:
  static constexpr const char* LOCAL_STORAGE_KEY = "race_hub";

  void AttachToM3(M3Sim*) override {}             // stub: follows the board
  void DetachFromM3(M3Sim*) override {}           // stub: the same
  void AttachToM3Meta(GameModeM3&) override {}    // stub: follows level results
  void DetachFromM3Meta(GameModeM3&) override {}  // stub: the same

  Task<bool> Sync() { co_return false; }          // stub: asks the servers
  void Resume() {}                                // stub: asks again soon
  bool HasActive() const { return false; }        // stub: whether one runs
  IDerby* FindActive() const { return nullptr; }  // stub: the same

  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  DerbyHubLocalData GetDataToSave() override { return known; }
  void OnLoad(DerbyHubLocalData& data) override { known = std::move(data); }
  void Reset() override {
    known = {};
    ILocalPersistent::Reset();
  }
  IDerby* available = nullptr;                      // stub: as the servers say
  Event<ICompetitiveActivity&> OnAdded, OnRemoved;  // stub: raised as they come and go

 private:
  DerbyHubLocalData known;  // stub: what the servers last said; the derby that is offered comes from it
};

struct UIDerbyHelper {
  static bool CheckShowFullscreenDialog(IDerby&) { return false; }  // stub: its intro, races and results
};

}  // namespace game
