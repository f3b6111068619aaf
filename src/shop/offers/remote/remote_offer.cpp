#include "shop/offers/remote/remote_offer.h"

#include <cmath>
#include <limits>

#include "core/text/format.h"
#include "core/time/date_time.h"
#include "engine/base/error.h"
#include "engine/base/numbers.h"
#include "shop/offers/remote/loom_log.h"

namespace game::loom {

namespace {

template <class Range, class Print>
std::string Joined(const Range& range, Print print) {
  std::string text;
  for (const auto& item : range) text += (text.empty() ? "" : ",") + print(item);
  return text;
}

std::uint32_t UIntOr(const Data& value, std::uint32_t otherwise) {
  return value.IsNone() ? otherwise : ToUInt(value).value();  // a wrong one is thrown out with its record
}

// An offer whose filters can't be read would be for everybody.
const std::vector<Data>& ListOf(const Data& value) {
  if (!value.IsNone() && !value.IsList()) throw std::bad_optional_access();
  return value.Items();
}

ApiDataEntryFilter ToFilter(const Data& data) {
  if (!data.IsRecord()) throw std::bad_optional_access();
  ApiDataEntryFilter filter;
  filter.type = EnumFilterType(UIntOr(data["type"], std::uint32_t(filter.type)));
  filter.op_code = EnumFilterOpCode(UIntOr(data["op_code"], std::uint32_t(filter.op_code)));
  filter.value = ListOf(data["value"]);
  return filter;
}

RemoteOffer ToOffer(const Data& data, const Data& spec) {
  RemoteOffer offer;
  offer.id = UIntOr(data["id"], 0);
  offer.type = EnumRemoteOfferType(UIntOr(data["type"], std::uint32_t(offer.type)));
  offer.from = UIntOr(data["timespan"]["from"], 0);
  offer.until = UIntOr(data["timespan"]["until"], 0);
  if (spec.IsRecord()) offer.spec = spec;
  return offer;
}

std::optional<ApiDataOffer> TryToObject(const Data& data) {
  if (!data.IsRecord()) return std::nullopt;
  try {
    ApiDataOffer entry{.offer = ToOffer(data, data["spec"]), .filters = {}};
    for (const Data& filter : ListOf(data["filters"])) entry.filters.push_back(ToFilter(filter));
    return entry;
  } catch (const std::bad_optional_access&) {
    return std::nullopt;
  }
}

std::string PrintEvent(const StatsEvent& event) {
  const std::string ctx =
      event.type == StatsEventType::PURCHASE ? "{\"gross\":" + std::to_string(event.gross) + "}" : "{}";
  return "{\"offer_id\":" + std::to_string(event.offer_id) + ",\"type\":" + std::to_string(int(event.type)) +
         ",\"ctx\":" + ctx + ",\"id\":" + std::to_string(event.id) + ",\"stamp\":" + std::to_string(event.stamp) + "}";
}

std::string PrintOffer(const RemoteOffer& offer) {
  return "{\"id\":" + std::to_string(offer.id) + ",\"type\":" + std::to_string(int(offer.type)) +
         ",\"spec\":{\"spec\":" + PrintData(offer.spec) + "},\"timespan\":{\"from\":" + std::to_string(offer.from) +
         ",\"until\":" + std::to_string(offer.until) + "}}";
}

Data ParseOrNone(const std::string& json) {
  try {
    return json.empty() ? Data() : Data::Parse(json);
  } catch (const Error&) {
    return {};
  }
}

}  // namespace

// A number, or a text that is one, without fractions.
std::optional<std::int64_t> ToInteger(const Data& value) {
  const std::optional<double> number = value.IsNumber() ? std::optional(value.Number())
                                       : value.IsText() ? ParseNumber(value.Text())
                                                        : std::nullopt;
  constexpr double LARGEST = 9007199254740992;  // up to here a double is exact
  if (!number || std::abs(*number) > LARGEST || *number != std::floor(*number)) return std::nullopt;
  return std::int64_t(*number);
}

std::optional<std::uint32_t> ToUInt(const Data& value) {
  const std::optional<std::int64_t> number = ToInteger(value);
  if (!number || *number < 0 || *number > std::numeric_limits<std::uint32_t>::max()) return std::nullopt;
  return std::uint32_t(*number);
}

std::string PrintData(const Data& value) {
  switch (value.GetKind()) {
    case Data::Kind::Number:
      if (const auto whole = ToInteger(value)) return std::to_string(*whole);
      return value.Print();
    case Data::Kind::List: return "[" + Joined(value.Items(), PrintData) + "]";
    case Data::Kind::Record:
      return "{" +
             Joined(value.Members(),
                    [](const auto& member) { return Data(member.first).Print() + ":" + PrintData(member.second); }) +
             "}";
    default: return value.Print();
  }
}

std::int64_t Time::UtcNow() {
  return ToInt64(ToStamp(DateTime::UtcNow()));
}

bool RemoteOffer::HasEnded() const {
  return until < Time::UtcNow();
}

ApiDataSyncResult ApiDataProvider::GetSyncData(const std::string& body) {
  const Data payload = ParseOrNone(body)["payload"];
  if (payload.IsNone()) {
    Log::Debug("Can't find payload in response");
    return {};
  }
  if (payload["offers"].Items().size() > MOST_OFFERS) {
    Log::Debug("Can not resolve ApiDataOffers from received json");
    return {};
  }
  ApiDataSyncResult result;
  for (const Data& element : payload["offers"].Items()) {
    if (auto offer = TryToObject(element))
      result.active.push_back(std::move(*offer));
    else
      Log::Debug(Format("Can't resolve valid offer from data: {0}", {PrintData(element)}));
  }
  for (const Data& id : payload["remove_offer_ids"].Items()) result.inactive.push_back(ToUInt(id).value_or(0));
  return result;
}

std::string Serializer::SyncToJson(const std::vector<RemoteOffer>& held) {
  if (held.empty()) return {};
  return "{\"check_offer_ids\":[" + Joined(held, [](const RemoteOffer& offer) { return std::to_string(offer.id); }) +
         "]}";
}

std::string Serializer::StatsToJson(std::uint32_t client_id, const std::vector<StatsEvent>& events) {
  return "{\"client_id\":" + std::to_string(client_id) + ",\"time\":" + std::to_string(Time::UtcNow()) +
         ",\"events\":[" + Joined(events, PrintEvent) + "]}";
}

std::string Serializer::StateToJson(const std::vector<RemoteOffer>& offers) {
  return "{\"offers\":[" + Joined(offers, PrintOffer) + "]}";
}

std::string Serializer::LogToJson(const std::vector<StatsEvent>& log) {
  return "{\"log\":[" + Joined(log, PrintEvent) + "]}";
}

std::vector<RemoteOffer> Serializer::StateFromJson(const std::string& json) {
  std::vector<RemoteOffer> offers;
  try {
    const Data state = ParseOrNone(json);
    for (const Data& offer : state["offers"].Items()) offers.push_back(ToOffer(offer, offer["spec"]["spec"]));
  } catch (const std::bad_optional_access&) {
    return {};
  }
  return offers;
}

std::vector<StatsEvent> Serializer::LogFromJson(const std::string& json) {
  std::vector<StatsEvent> log;
  const Data state = ParseOrNone(json);
  for (const Data& event : state["log"].Items())
    log.push_back({.offer_id = ToUInt(event["offer_id"]).value_or(0),
                   .type = StatsEventType(ToUInt(event["type"]).value_or(0)),
                   .gross = ToInteger(event["ctx"]["gross"]).value_or(0),
                   .id = ToUInt(event["id"]).value_or(0),
                   .stamp = ToInteger(event["stamp"]).value_or(0)});
  return log;
}

}  // namespace game::loom
