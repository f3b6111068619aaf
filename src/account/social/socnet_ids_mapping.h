// SocNetIdsMapping asks the servers who players are in a social network. All that is asked in one frame goes into one
// call, one call is under way at a time, and no player is asked for twice.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"

namespace game {

class ServerAPI;

class SocNetIdsMapping : public Object {
 public:
  using PlayerIds = std::vector<std::uint32_t>;
  using MappingDelegate = std::function<void(std::uint32_t player_id, const std::string& social_id)>;  // empty: none

  static constexpr std::size_t MAX_IN_BATCH = 50;

  // Request calls back once, unless the game restarts meanwhile.
  Task<void> Request(std::uint32_t player_id, MappingDelegate callback);
  void RequestBatch(PlayerIds player_ids);
  bool IsCached(std::uint32_t player_id) const { return cache.contains(player_id); }

 protected:
  virtual Task<std::vector<std::string>> MapSocialIds(PlayerIds player_ids) = 0;  // one for each

 private:
  Task<void> RunBatches();

  std::map<std::uint32_t, std::string> cache;
  std::deque<PlayerIds> scheduled_batches;
  PlayerIds same_frame_batch;
  bool request_is_running = false;
};

class FacebookIdsMapping final : public SocNetIdsMapping {
 public:
  explicit FacebookIdsMapping(ServerAPI& api) : api(api) {}

 private:
  Task<std::vector<std::string>> MapSocialIds(PlayerIds player_ids) override;

  ServerAPI& api;
};

}  // namespace game
