// Events that the line statistics count, and how each becomes one line of text.
#pragma once

#include <cstdint>
#include <string>

#include "analytics/entries.h"

namespace game::oakstats {

using Fields = Entries<std::string, std::string>;

std::int64_t unixstamp();
// "key=value&key=value", escaped so that no space is left: spaces part the lines.
std::string encode(const Fields& fields);

class IStatsEvent {
 public:
  virtual ~IStatsEvent() = default;
  virtual Fields getFields() const = 0;
};

struct PlayerInfo final : IStatsEvent {
  Fields getFields() const override;

  std::string player_id;
  std::int64_t ctime = 0;
  std::string referral;
  std::int32_t level = 0;
  std::string ad_player_id, user_os_id, user_device_id, user_mac;
  std::uint64_t fb_id = 0, twitter_id = 0;
};

// Feature tells that something happened so many times.
struct Feature final : IStatsEvent {
  Fields getFields() const override;

  std::string player_id;
  std::string name;  // its path
  std::int64_t count = 0;
  Fields resources_in, resources_out, data_filters;
};

struct Payment final : IStatsEvent {
  Fields getFields() const override;

  std::string id;  // the store's
  std::string player_id;
  std::string currency;
  double money = 0;
  std::string game_currency;
  double game_amount = 0;
  std::int64_t time = 0;  // Unix seconds; 0 or less: now
};

}  // namespace game::oakstats
