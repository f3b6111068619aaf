// The rewards that the servers have granted for tournaments. They lie in the save until the player has been
// congratulated, and then until the servers know that, too.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/save/competitions.h"

namespace game {

struct DataGame;

class TmntRewards {
 public:
  // Walks over the unclaimed ones.
  struct Iterator {
    bool Next();

    const std::vector<DataTmntReward>& all;
    std::int32_t idx = 0;
    DataTmntReward reward;
  };
  Iterator GetIterator() const { return {rewards}; }

  void SyncWithRemote(const std::vector<DataTmntReward>& rows);
  bool ClaimOne(const DataTmntReward& row);  // only marks it: its items are the caller's to grant
  std::int32_t CountForTmnt(std::uint32_t tmnt_id) const;
  bool HasForTmnt(std::uint32_t tmnt_id) const { return CountForTmnt(tmnt_id) > 0; }

  void Load(const DataGame& state);
  void Save(DataGame& state) const;

  std::vector<DataTmntReward> rewards;
  Event<std::int32_t> OnReceived;  // so many at once
};

}  // namespace game
