// The data that the remote offers service publishes and is told: a timetable of offers with filters that say whom each
// is for, and statistics of them. On the wire it is JSON; what doesn't fit is skipped.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/data.h"
#include "engine/base/engine_ns.h"

namespace game::loom {

enum class EnumRemoteOfferType : std::int32_t { gift_for_payment = 1 };
enum class EnumFilterType : std::int32_t {
  ltv = 0,
  level = 1,
  country = 2,
  billing_table = 3,
  for_qa = 4,
  version = 5
};
enum class EnumFilterOpCode : std::int32_t { IR = 0, GE = 1, GT = 2, LE = 3, LT = 4, EQ = 5, NE = 6 };
enum class StatsEventType : std::int32_t { START = 0, VIEWED = 1, PURCHASE = 2 };

struct RemoteOffer {
  bool HasEnded() const;
  bool IsActive() const { return !HasEnded(); }  // its beginning is the service's matter
  const Data& GetSpec(std::string_view key) const { return spec[key]; }

  std::uint32_t id = 0;
  EnumRemoteOfferType type = EnumRemoteOfferType::gift_for_payment;
  Data spec = Data::Record();
  std::uint32_t from = 0, until = 0;  // Unix seconds
};

struct ApiDataEntryFilter {
  EnumFilterType type = EnumFilterType::for_qa;
  EnumFilterOpCode op_code = EnumFilterOpCode::EQ;
  std::vector<Data> value;
};

struct ApiDataOffer {
  RemoteOffer offer;
  std::vector<ApiDataEntryFilter> filters;
};

struct ApiDataSyncResult {
  std::vector<ApiDataOffer> active;
  std::vector<std::uint32_t> inactive;
};

struct StatsEvent {
  std::uint32_t offer_id = 0;
  StatsEventType type = StatsEventType::START;
  std::int64_t gross = 0;  // of a purchase
  std::uint32_t id = 0;
  std::int64_t stamp = 0;
};

struct Time {
  static std::int64_t UtcNow();
};

struct ApiDataProvider {
  static constexpr std::size_t LARGEST_BODY = std::size_t{1} << 20;
  static constexpr std::size_t MOST_OFFERS = 200;

  static ApiDataSyncResult GetSyncData(const std::string& body);
};

// The forms of the requests and of what is kept on the device.
struct Serializer {
  static std::string SyncToJson(const std::vector<RemoteOffer>& held);
  static std::string StatsToJson(std::uint32_t client_id, const std::vector<StatsEvent>& events);
  static std::string StateToJson(const std::vector<RemoteOffer>& offers);
  static std::string LogToJson(const std::vector<StatsEvent>& log);
  static std::vector<RemoteOffer> StateFromJson(const std::string& json);  // empty for a text that is none
  static std::vector<StatsEvent> LogFromJson(const std::string& json);
};

std::optional<std::int64_t> ToInteger(const Data& value);
std::optional<std::uint32_t> ToUInt(const Data& value);
std::string PrintData(const Data& value);  // as JSON, whole numbers exactly

}  // namespace game::loom
