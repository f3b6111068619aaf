/*
 * Keeps counters as a flat list of entries, each with a packed kind and argument, a value and the
 * time it was made. Init sets the bounds for each kind and has to come before other use, since a
 * change to an unconfigured kind throws. Add is the usual way to change a value: it sweeps out
 * expired entries, then clamps the sum and writes it. New entries go to the end, and the functions
 * that list or remove the newest rely on that order. The adapters at the end hold a reference to
 * the shared Limits and bring their own clock.
 */
#include "progression/inventory/limits.h"

#include <algorithm>
#include <bit>

#include "common/latest_stamp.h"
#include "core/verify.h"
#include "records/save/state.h"

namespace game {
namespace {

// The difference is taken as signed, so an entry stamped 100 is -10 seconds old at 90. It counts
// as young instead of immensely old.
std::int32_t Age(const Limit& limit, std::uint32_t stamp) {
  return std::int32_t(stamp - limit.mtime);
}
// A ttl of -1 lasts for ever, and 0 makes an entry neither active nor expired.
bool HasLifetime(const ConfLimit& conf) {
  return conf.ttl != -1 && conf.ttl != 0;
}

// An adapter without a clock stamps its entries with 0.
std::function<std::uint32_t()> OrZero(std::function<std::uint32_t()> now) {
  return now ? std::move(now) : [] { return 0u; };
}

}  // namespace

std::string LimitId::ToString() const {
  const EnumItem* item = TableOf(limit).find(std::int32_t(limit));
  return (item ? std::string(item->name) : std::to_string(std::int32_t(limit))) + ", arg:" + std::to_string(arg);
}

void Limit::SetData(const DataLimit& row) {
  id = LimitId::Unpack(row.packed_id);
  value = row.value;
  mtime = row.mtime;
}

DataLimit Limit::GetData() const {
  DataLimit row;
  row.packed_id = id.Pack();
  row.value = value;
  row.mtime = mtime;
  return row;
}

void Limits::Init(const ConfLimits& configuration) {
  limits.clear();
  conf_to_map.clear();
  // The map below points into this copy, so the copy must be made first and the items must not
  // change afterwards. This is also why a Limits object cannot be copied.
  conf = configuration;
  for (const ConfLimit& item : conf.items)
    Verify(conf_to_map.try_emplace(item.id, &item).second, "The limit {0} is configured twice",
           {LimitId(item.id).ToString()});
}

// What names no kind of limit is counted all the same: else its counter would begin anew with the next change to any.
const ConfLimit* Limits::TryGetConf(LimitId id) const {
  static const ConfLimit endless;
  if (id.limit == EnumLimit::none) return &endless;
  const auto found = conf_to_map.find(id.limit);
  return found == conf_to_map.end() ? nullptr : found->second;
}

const ConfLimit& Limits::EnsureConf(LimitId id) const {
  const ConfLimit* found = TryGetConf(id);
  if (!found) throw Error("Bad conf: " + id.ToString());
  return *found;
}

// Nobody finds entries of a kind that only a later version knows. They wait for it in the save.
const Limit* Limits::Find(LimitId id) const {
  if (!TryGetConf(id)) return nullptr;
  // The pointer leads into the vector, so adding or erasing an entry makes it invalid.
  const auto found = std::ranges::find(limits, id, &Limit::id);
  return found == limits.end() ? nullptr : &*found;
}

bool Limits::TryGetLimit(LimitId id, Limit& limit) const {
  const Limit* found = Find(id);
  // The caller's object is overwritten also when nothing is found.
  limit = found ? *found : Limit{};
  return found != nullptr;
}

// An entry with value 0 looks the same as none here. TryGetLimit tells them apart.
std::uint32_t Limits::TryGetValue(LimitId id) const {
  const Limit* found = Find(id);
  return found ? found->value : 0;
}

std::uint32_t Limits::GetCreationTime(LimitId id) const {
  const Limit* found = Find(id);
  return found ? found->mtime : 0;
}

bool Limits::IsMax(LimitId id) const {
  // Reading the maximum first makes an unconfigured kind throw even when it has no entry.
  const std::uint32_t max = GetMaxValue(id);
  const Limit* found = Find(id);
  return found && found->value >= max;
}

std::uint32_t Limits::GetSecondsBeforeExpired(LimitId id, std::uint32_t stamp) {
  RemoveAllExpired(stamp);
  const std::int32_t ttl = EnsureConf(id).ttl;
  const Limit* found = Find(id);
  if (!found || found->value == 0) return 0;
  // With a ttl of 100, an entry made at 1000 has 1 second left at 1099 and 0 from 1100 on. A kind
  // that lasts for ever, with -1, also gives 0, so 0 does not prove that an entry is over.
  return std::uint32_t(std::max(std::int32_t(found->mtime + std::uint32_t(ttl) - stamp), 0));
}

bool Limits::HasAnyRelated(LimitId id) const {
  return TryGetConf(id) && std::ranges::any_of(limits, [&](const Limit& limit) { return limit.id.limit == id.limit; });
}

HList<Limit> Limits::GetAllActiveRelated(LimitId id, std::uint32_t stamp) const {
  HList<Limit> active;
  const ConfLimit* kind = TryGetConf(id);
  if (!kind) return active;
  for (auto limit = limits.rbegin(); limit != limits.rend(); ++limit)
    if (limit->id.limit == id.limit && (kind->ttl == -1 || (kind->ttl != 0 && Age(*limit, stamp) < kind->ttl)))
      active.Add(*limit);
  return active;
}

HList<Limit> Limits::GetAllExpiredRelated(LimitId id, std::uint32_t stamp, bool with_remove) {
  HList<Limit> expired;
  const ConfLimit* kind = TryGetConf(id);
  if (!kind || !HasLifetime(*kind)) return expired;
  // Unlike RemoveAllExpired this ignores auto_removed, so it is the way to collect entries of
  // kinds that are not swept out by themselves.
  const auto is_expired = [&](const Limit& limit) {
    return limit.id.limit == id.limit && Age(limit, stamp) > kind->ttl;
  };
  for (auto limit = limits.rbegin(); limit != limits.rend(); ++limit)
    if (is_expired(*limit)) expired.Add(*limit);
  // The result holds copies made before this line, so the caller still gets what is erased here.
  if (with_remove) std::erase_if(limits, is_expired);
  return expired;
}

std::uint32_t Limits::Add(LimitId id, std::int32_t delta, std::uint32_t stamp) {
  // The sweep comes before the search: an expired counter then begins anew, and erasing cannot
  // move the entry that was found.
  RemoveAllExpired(stamp);
  const ConfLimit& kind = EnsureConf(id);
  const Limit* known = Find(id);
  // The sum is made in 64 bits, because the value may fill all 32 bits and the delta may be
  // negative. With a maximum of 3, adding 7 to 0 gives 3, and adding -5 to nothing makes an entry
  // with 0.
  const std::int64_t sum = std::int64_t{known ? known->value : 0} + delta;
  const auto value = std::uint32_t(std::clamp<std::int64_t>(sum, 0, kind.max));
  // A known entry keeps its creation time, so its lifetime runs from the first addition and not
  // from the last.
  if (known)
    limits[std::size_t(known - limits.data())].value = value;
  else
    limits.push_back({id, value, stamp});
  return value;
}

std::uint32_t Limits::Set(LimitId id, std::int32_t value, std::uint32_t stamp) {
  RemoveAllExpired(stamp);  // an entry that goes with this addition must not count
  // If an expired 1 were still counted, setting 2 would add only 1, and Add would then begin from
  // nothing and end at 1.
  return Add(id, value - std::int32_t(TryGetValue(id)), stamp);
}

bool Limits::IncIfNotMax(LimitId id, std::uint32_t stamp) {
  if (IsMax(id)) return false;
  Inc(id, stamp);
  return true;
}

// The entry is overwritten where it stands, with its time and without a check against the maximum.
// If there is none, nothing happens.
void Limits::Replace(const Limit& limit) {
  std::ranges::replace_if(
      limits, [id = limit.id](const Limit& l) { return l.id == id; }, limit);
}

void Limits::Remove(LimitId id) {
  std::erase_if(limits, [&](const Limit& limit) { return limit.id == id; });
}

void Limits::RemoveFirstFromTail(LimitId id) {
  const auto newest = std::find_if(limits.rbegin(), limits.rend(), [&](const Limit& limit) { return limit.id == id; });
  // A reverse iterator's base lies one element further on, so the step by one is needed to erase
  // the entry that was found.
  if (newest != limits.rend()) limits.erase(std::next(newest).base());
}

void Limits::RemoveAllRelated(LimitId id) {
  std::erase_if(limits, [&](const Limit& limit) { return limit.id.limit == id.limit; });
}

void Limits::RemoveAllExpired(std::uint32_t stamp) {
  std::erase_if(limits, [&](const Limit& limit) {
    // Kinds without configuration are kept, and so is an entry exactly as old as its ttl: with 100
    // it goes at age 101.
    const ConfLimit* kind = TryGetConf(limit.id);
    return kind && kind->auto_removed && HasLifetime(*kind) && Age(limit, stamp) > kind->ttl;
  });
}

// Load follows back a clock that was ahead when an entry was made: else a pause of minutes would last until the clock
// is there again.
void Limits::Load(DataGame& state) {
  const std::uint32_t latest = LatestStamp();
  limits.clear();
  for (const DataLimit& row : state.limits) {
    Limit limit;
    limit.SetData(row);
    limit.mtime = std::min(limit.mtime, latest);
    limits.push_back(limit);
  }
  // The newest last, whatever order the rows had: the servers give them back by their ids.
  std::ranges::stable_sort(limits, {}, &Limit::mtime);
}

void Limits::Save(DataGame& state) {
  state.limits.clear();
  // Nothing is swept out before saving, so expired entries are written as well.
  for (const Limit& limit : limits) state.limits.push_back(limit.GetData());
}

LimitProgressAdapter::LimitProgressAdapter(Limits& limits, LimitId id, std::function<std::uint32_t()> now)
    : limits(limits), id(id), now(OrZero(std::move(now))) {}

LimitSwitchAdapter::LimitSwitchAdapter(Limits& limits, LimitId id, std::function<std::uint32_t()> now)
    : limits(limits), id(id), now(OrZero(std::move(now))) {}

LimitBitSwitchAdapter::LimitBitSwitchAdapter(Limits& limits, LimitId id, std::function<std::uint32_t()> now)
    : limits(limits), id(id), now(OrZero(std::move(now))) {}

// A switch for which the maximum has no room stays off, and the others as they are.
void LimitBitSwitchAdapter::UpdateBitMask(std::uint32_t mask) {
  // In 64 bits the addition of 1 below cannot wrap round to 0 when the maximum is 0xFFFFFFFF.
  const std::uint64_t max = limits.GetMaxValue(id);
  // With a maximum of 1000, bit_floor(1001) is 512, so a mask above 1000 is cut to its lowest nine
  // bits.
  if (mask > max) mask &= std::uint32_t(std::bit_floor(max + 1) - 1);
  // Removing the entry first gives it a new time and the last place in the list. Replace only
  // writes over an entry that exists, hence the addition of 0. The mask cannot go through Add,
  // whose signed delta has no room for bit 31 as a positive number.
  limits.Remove(id);
  limits.Add(id, 0, now());
  limits.Replace({id, mask, now()});
}

SessionsCounter::SessionsCounter(EnumTimeUnit unit, Limits& limits, std::function<std::uint32_t()> now)
    : unit(unit), limits(limits), id(EnumLimit::sessions_counter, std::uint32_t(unit)), now(OrZero(std::move(now))) {}

void SessionsCounter::ResetIfNecessary() {
  const std::uint32_t created = limits.GetCreationTime(id);
  // The calendar decides, not the age: a counter made at 23:50 is stale ten minutes later. A
  // creation time of 0 means that there is no counter yet.
  if (created != 0 && !TimeUtils::IsSameTimeUnit(ToDateTime(created), ToDateTime(now()), unit)) limits.Remove(id);
}

std::uint32_t SessionsCounter::Get() {
  ResetIfNecessary();
  return limits.TryGetValue(id);
}

std::uint32_t SessionsCounter::Inc() {
  // Add would keep the old creation time and count on, so a counter of an earlier day has to go
  // first.
  ResetIfNecessary();
  return limits.Inc(id, now());
}

}  // namespace game
