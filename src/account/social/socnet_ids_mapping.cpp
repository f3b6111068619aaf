/*
 * Gathers the requests of a frame, sends them as one batch and answers from the cache. The first
 * request to wake hands the batch to RequestBatch, RunBatches works the queue off one call after
 * another, and the waiting requests look into the cache frame by frame. A failed lookup is cached
 * as an empty id, or those requests would wait forever.
 */
#include "account/social/socnet_ids_mapping.h"

#include <utility>

#include "net/server_api.h"
#include "records/net/social_calls.h"

namespace game {

Task<void> SocNetIdsMapping::Request(std::uint32_t player_id, MappingDelegate callback) {
  if (!IsCached(player_id)) {
    // A repeated id moves to the end instead of taking a second of the 50 places, even when the
    // batch is full.
    std::erase(same_frame_batch, player_id);
    if (same_frame_batch.size() >= MAX_IN_BATCH) co_return callback(player_id, "");
    same_frame_batch.push_back(player_id);
    const Ref self(this);
    co_await NextFrame{};
    // The exchange leaves an empty batch, so the frame's other requests pass on nothing when they
    // wake, and RequestBatch returns.
    if (self) RequestBatch(std::exchange(same_frame_batch, {}));
    while (self && !IsCached(player_id)) co_await NextFrame{};
    if (!self) co_return;
  }
  callback(player_id, cache.at(player_id));
}

void SocNetIdsMapping::RequestBatch(PlayerIds player_ids) {
  std::erase_if(player_ids, [this](std::uint32_t id) { return IsCached(id); });
  if (player_ids.empty()) return;
  scheduled_batches.push_back(std::move(player_ids));
  if (!request_is_running) RunBatches().Forget();
}

Task<void> SocNetIdsMapping::RunBatches() {
  const Ref self(this);
  request_is_running = true;
  while (!scheduled_batches.empty()) {
    const PlayerIds batch = std::move(scheduled_batches.front());
    scheduled_batches.pop_front();
    const std::vector<std::string> social_ids = co_await MapSocialIds(batch);
    if (!self) co_return;
    for (std::size_t i = 0; i < batch.size(); ++i) cache[batch[i]] = social_ids.at(i);
  }
  request_is_running = false;
}

Task<std::vector<std::string>> FacebookIdsMapping::MapSocialIds(PlayerIds player_ids) {
  constexpr double TIMEOUT = 3;
  RPC_GET_SOC_IDS call;
  call.req.player_ids = player_ids;
  if (!co_await api.Call(call, TIMEOUT)) call.rsp.soc_ids.clear();
  // Pads a failed or short reply with empty ids: RunBatches reads one for each player, and at()
  // would throw.
  call.rsp.soc_ids.resize(player_ids.size());
  co_return call.rsp.soc_ids;
}

}  // namespace game
