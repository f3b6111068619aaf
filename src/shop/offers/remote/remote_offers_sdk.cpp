/*
 * Holds the player's remote offers and the waiting statistics in memory, both read from
 * preferences at the start. Sync sends the held offers to the service, Refresh works the reply in
 * with the help of Passed, and SaveState writes the result back. SendStats goes the other way: it
 * adds an event to the log and saves the log before SendLog tries the network, so a failed request
 * loses nothing. The offers stay sorted by id, which the binary search in Refresh needs.
 */
#include "shop/offers/remote/remote_offers_sdk.h"

#include <algorithm>

#include "core/text/format.h"
#include "engine/device/preferences.h"
#include "shop/offers/remote/loom_log.h"

namespace game::loom {

namespace {

std::string NameOf(EnumFilterType type) {
  static constexpr const char* NAMES[] = {"ltv", "level", "country", "billing_table", "for_qa", "version"};
  const auto index = std::size_t(type);
  return index < std::size(NAMES) ? NAMES[index] : std::to_string(int(type));
}

// One item that ToInteger can't read fails the whole filter, while an empty list lets the player
// through. The order of the values doesn't matter: [40, 20] with IR means 20 to 40, so 30 passes,
// but GE then asks for 40 or more and LE for 20 or less.
bool PassesNumbers(const ApiDataEntryFilter& filter, std::int64_t value) {
  std::vector<std::int64_t> wanted;
  for (const Data& item : filter.value) {
    const auto number = ToInteger(item);
    if (!number) return false;
    wanted.push_back(*number);
  }
  // Must stay before minmax, whose behaviour is undefined for an empty range.
  if (wanted.empty()) return true;
  const auto [min, max] = std::ranges::minmax(wanted);
  const bool is_listed = std::ranges::count(wanted, value) != 0;
  switch (filter.op_code) {
    case EnumFilterOpCode::IR: return min <= value && value <= max;
    case EnumFilterOpCode::GE: return value >= max;
    case EnumFilterOpCode::GT: return value > max;
    case EnumFilterOpCode::LE: return value <= min;
    case EnumFilterOpCode::LT: return value < min;
    case EnumFilterOpCode::EQ: return is_listed;
    case EnumFilterOpCode::NE: return !is_listed;
  }
  return true;
}

// An empty value passes before the list is looked at. Texts have no order here, so IR means the
// same as EQ, and the comparing codes let the player through.
bool PassesTexts(const ApiDataEntryFilter& filter, const std::string& value) {
  if (value.empty()) return true;
  if (!std::ranges::all_of(filter.value, &Data::IsText)) return false;
  const bool is_listed = std::ranges::count(filter.value, value, &Data::Text) != 0;
  switch (filter.op_code) {
    case EnumFilterOpCode::IR:
    case EnumFilterOpCode::EQ: return is_listed;
    case EnumFilterOpCode::NE: return !is_listed;
    default: return true;
  }
}

}  // namespace

bool PassesFilter(const ApiDataEntryFilter& filter, const FilterValue& value) {
  if (const auto* const number = std::get_if<std::int64_t>(&value)) return PassesNumbers(filter, *number);
  if (const auto* const text = std::get_if<std::string>(&value)) return PassesTexts(filter, *text);
  return true;
}

Sdk::Sdk(Http& http, SdkConfig config)
    : conf(std::move(config)),
      api(http, conf.api),
      offers(Serializer::StateFromJson(Preferences::Get().GetString(SdkKeychain::PREFS_KEY_REMOTE_OFFERS_STATE))),
      log(Serializer::LogFromJson(Preferences::Get().GetString(SdkKeychain::PREFS_KEY_REMOTE_OFFERS_STATS))) {
  // Stored offers are judged again by the present is_sane, then sorted, since Refresh relies on
  // the order.
  std::erase_if(offers, [this](const RemoteOffer& offer) { return !conf.is_sane(offer); });
  std::ranges::sort(offers, {}, &RemoteOffer::id);
}

// Timetable

Task<void> Sdk::Sync() {
  const ApiDataSyncResult result = co_await api.Sync(Serializer::SyncToJson(offers)).ToItsEnd();
  Refresh(result);
  SaveState();
}

bool Sdk::Passed(const ApiDataOffer& entry) const {
  for (const ApiDataEntryFilter& filter : entry.filters) {
    const auto known = conf.filters.find(filter.type);
    // A filter type that the config doesn't know refuses nobody.
    if (known == conf.filters.end() || PassesFilter(filter, known->second())) continue;
    Log::Debug(Format("Offer {0} was skipped by filter: {1}. filter value: {2}",
                      {entry.offer.id, NameOf(filter.type), PrintData(Data::List(filter.value))}));
    return false;
  }
  return conf.is_sane(entry.offer);
}

// Refresh keeps an offer that is no longer meant for the player until the service takes it back.
void Sdk::Refresh(const ApiDataSyncResult& result) {
  Log::Debug(Format("Filter active offers: {0}", {result.active.size()}));
  std::size_t passed = 0;
  for (const ApiDataOffer& entry : result.active) {
    if (!Passed(entry)) continue;
    ++passed;
    // Dropping the held copy first keeps one offer per id, and of two entries with the same id the
    // later one stays.
    std::erase_if(offers, [&](const RemoteOffer& held) { return held.id == entry.offer.id; });
    offers.insert(std::ranges::upper_bound(offers, entry.offer.id, {}, &RemoteOffer::id), entry.offer);
  }
  Log::Debug(Format("Passed offers: {0}", {passed}));
  // Removal comes last, so an id that is in both lists ends up removed.
  for (const std::uint32_t id : result.inactive)
    if (std::erase_if(offers, [id](const RemoteOffer& held) { return held.id == id; }) != 0)
      Log::Debug(Format("Removed offer: {0}", {id}));
  Log::Debug(Format("Offers left: {0}", {offers.size()}));
}

void Sdk::SaveState() const {
  Preferences::Get().SetString(SdkKeychain::PREFS_KEY_REMOTE_OFFERS_STATE, Serializer::StateToJson(offers));
}

// Statistics

void Sdk::SendStats(StatsEvent event) {
  // Ids count on from the newest waiting event: after 5 comes 6, and an emptied log begins at 0
  // again.
  event.id = log.empty() ? 0 : log.back().id + 1;
  event.stamp = Time::UtcNow();
  log.push_back(event);
  SaveStats();
  if (sending.IsDone()) sending = SendLog();
}

// SendLog sends what comes meanwhile with the next request; after a failure, with the next event.
Task<void> Sdk::SendLog() {
  for (bool is_taken = true; is_taken && !log.empty() && conf.client_id() != 0;) {
    // Counted before the wait, because SendStats may add events during it. If 3 were sent and 2
    // came meanwhile, the first 3 are erased and the 2 go with the next round.
    const std::size_t count = log.size();
    is_taken = co_await api.SendStats(Serializer::StatsToJson(conf.client_id(), log)).ToItsEnd();
    if (!is_taken) continue;
    log.erase(log.begin(), log.begin() + std::ptrdiff_t(count));
    SaveStats();
  }
}

void Sdk::SaveStats() const {
  Preferences::Get().SetString(SdkKeychain::PREFS_KEY_REMOTE_OFFERS_STATS, Serializer::LogToJson(log));
}

}  // namespace game::loom
