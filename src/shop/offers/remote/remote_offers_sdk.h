// Sdk keeps a copy of those remote offers that are meant for this player, also between runs, and reports statistics
// until the service has taken them.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "shop/offers/remote/remote_offers_api.h"

namespace game::loom {

// FilterValue is what a filter wants to know of the player; `monostate` when it doesn't apply to them.
using FilterValue = std::variant<std::monostate, std::int64_t, std::string>;

struct SdkConfig {
  Api::Config api;
  std::map<EnumFilterType, std::function<FilterValue()>> filters;
  std::function<std::uint32_t()> client_id;         // 0: not known yet, and statistics wait
  std::function<bool(const RemoteOffer&)> is_sane;  // what the game can't use is refused
};

class Sdk {
 public:
  Sdk(Http& http, SdkConfig config);
  Sdk(const Sdk&) = delete;
  ~Sdk() { sending.Cancel(); }

  Task<void> Sync();
  void SendStats(StatsEvent event);
  const std::vector<RemoteOffer>& GetCachedOffers() const { return offers; }  // by their ids

 private:
  bool Passed(const ApiDataOffer& entry) const;
  void Refresh(const ApiDataSyncResult& result);
  void SaveState() const;
  void SaveStats() const;
  Task<void> SendLog();

  const SdkConfig conf;
  Api api;
  std::vector<RemoteOffer> offers;
  std::vector<StatsEvent> log;  // not taken yet, the oldest first
  Task<void> sending;
};

// PassesFilter tells whether the player's value fits what a filter asks.
bool PassesFilter(const ApiDataEntryFilter& filter, const FilterValue& value);

}  // namespace game::loom
