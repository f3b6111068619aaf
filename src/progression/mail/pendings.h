// Pendings are the grants and orders that the servers have left for the player. The servers are never told of an
// outcome by a call: it is in the save. Rows that share a purpose and a tag are a group, and are shown and completed
// together.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/net/remote_error.h"
#include "records/save/player.h"
#include "records/shared/shared.h"
#include "save/persistent.h"

namespace game {

class ServerAPI;

class Pendings final : public IPersistent {
 public:
  static constexpr std::size_t MAX_GROUP_SIZE = 3;

  struct LoadPendingResult {
    bool IsOk() const { return !rpc_error && list; }
    std::string ToString() const { return rpc_error ? rpc_error->ToString() : ""; }

    std::optional<RemoteError> rpc_error;
    std::optional<std::vector<DataPending>> list;
  };

  Task<void> Sync(ServerAPI& server);
  static Task<LoadPendingResult> CheckLoadPending(ServerAPI& server);
  void Update(const std::vector<DataPending>& rows);  // what was settled here stays settled

  // The groups that wait.
  std::uint32_t CountPendings() const;
  std::uint32_t CountPendings(EnumPendingPurpose purpose) const;
  bool TryFindFirstPendings(EnumPendingPurpose purpose, std::vector<DataPending>& group) const;
  // ReceivePendings settles the rows of the group that still wait. Complete ones bring their items.
  void ReceivePendings(const std::vector<DataPending>& group, EnumPendingStatus status);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Event<const std::vector<ItemAmount>&> OnGetPendingReward;
  Event<> OnChangedPending;  // their number, by what has come

 private:
  static bool IsEqual(const DataPending& a, const DataPending& b) { return a.id == b.id && a.player_id == b.player_id; }
  bool IsFirstPending(const DataPending& row) const;  // of those that wait in its group
  void CompletePending(const DataPending& row, std::vector<ItemAmount>& rewards, EnumPendingStatus status);

  std::vector<DataPending> list;                                    // as they came; none is ever removed
  const std::shared_ptr<bool> lifetime = std::make_shared<bool>();  // an answer may come after a restart
};

}  // namespace game
