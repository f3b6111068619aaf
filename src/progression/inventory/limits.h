// Limits is the shared memory of small counters, flags and cool-downs: videos watched today, windows already shown,
// pauses between reminders. The configuration bounds each kind of entry in height and in time.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/hlist.h"
#include "core/time/time_utils.h"
#include "records/save/player.h"
#include "records/shared/limits.h"
#include "save/persistent.h"

namespace game {

struct LimitId {
  LimitId(EnumLimit limit = EnumLimit::none, std::uint32_t arg = 0) : limit(limit), arg(arg) {}

  std::uint64_t Pack() const { return std::uint64_t{arg} << 32 | std::uint32_t(limit); }
  static LimitId Unpack(std::uint64_t packed) {
    return {EnumLimit(std::uint32_t(packed)), std::uint32_t(packed >> 32)};
  }
  bool IsEqual(const LimitId& other) const { return *this == other; }
  bool operator==(const LimitId&) const = default;
  bool IsEmpty() const { return limit == EnumLimit::none; }
  std::string ToString() const;

  EnumLimit limit;
  std::uint32_t arg;
};

struct Limit {
  bool IsEmpty() const { return id.IsEmpty(); }
  void SetData(const DataLimit& row);
  DataLimit GetData() const;

  LimitId id;
  std::uint32_t value = 0;
  std::uint32_t mtime = 0;  // when it was made
};

class Limits : public IPersistent {
 public:
  Limits() = default;
  explicit Limits(const ConfLimits& configuration) { Init(configuration); }
  Limits(const Limits&) = delete;
  void Init(const ConfLimits& configuration);  // drops every entry

  const ConfLimit* TryGetConf(LimitId id) const;
  const ConfLimit& EnsureConf(LimitId id) const;
  std::uint32_t GetMaxValue(LimitId id) const { return EnsureConf(id).max; }

  bool TryGetLimit(LimitId id, Limit& limit) const;
  std::uint32_t TryGetValue(LimitId id) const;  // 0 where there is none
  std::uint32_t GetCreationTime(LimitId id) const;
  bool IsMax(LimitId id) const;
  std::uint32_t GetSecondsBeforeExpired(LimitId id, std::uint32_t stamp);

  // The Related functions look at all entries of one kind, whatever their argument, the newest first. An entry that is
  // exactly as old as it may get is neither active nor expired.
  bool HasAnyRelated(LimitId id) const;
  HList<Limit> GetAllActiveRelated(LimitId id, std::uint32_t stamp) const;
  HList<Limit> GetAllExpiredRelated(LimitId id, std::uint32_t stamp, bool with_remove);

  // Values stay within 0 and the kind's maximum; what they answer is the new one.
  std::uint32_t Add(LimitId id, std::int32_t delta, std::uint32_t stamp);
  std::uint32_t Set(LimitId id, std::int32_t value, std::uint32_t stamp);
  std::uint32_t Inc(LimitId id, std::uint32_t stamp) { return Add(id, 1, stamp); }
  bool IncIfNotMax(LimitId id, std::uint32_t stamp);
  void Replace(const Limit& limit);

  void Remove(LimitId id);
  void RemoveFirstFromTail(LimitId id);  // the newest of its entries
  void RemoveAllRelated(LimitId id);
  void RemoveAllExpired(std::uint32_t stamp);  // of the kinds that say so

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  const Limit* Find(LimitId id) const;

  std::vector<Limit> limits;  // the oldest first
  ConfLimits conf;
  std::map<EnumLimit, const ConfLimit*> conf_to_map;
};

// LimitProgressAdapter uses one limit as a progress counter.
class LimitProgressAdapter {
 public:
  LimitProgressAdapter(Limits& limits, LimitId id, std::function<std::uint32_t()> now = nullptr);

  std::uint32_t GetTotalAmount() const { return limits.GetMaxValue(id); }
  std::uint32_t GetAmount() const { return limits.TryGetValue(id); }
  std::uint32_t Inc(std::int32_t value) { return limits.Add(id, value, now()); }
  void Reset() { limits.Remove(id); }

 private:
  Limits& limits;
  const LimitId id;
  const std::function<std::uint32_t()> now;
};

// LimitSwitchAdapter uses one limit as a switch that is never turned off.
class LimitSwitchAdapter {
 public:
  LimitSwitchAdapter(Limits& limits, LimitId id, std::function<std::uint32_t()> now = nullptr);

  void Set() { limits.Add(id, 1, now()); }
  bool IsOn() const { return limits.TryGetValue(id) != 0; }

 private:
  Limits& limits;
  const LimitId id;
  const std::function<std::uint32_t()> now;
};

// LimitBitSwitchAdapter uses one limit as 32 switches. The limit's maximum must have room for them.
class LimitBitSwitchAdapter {
 public:
  LimitBitSwitchAdapter(Limits& limits, LimitId id, std::function<std::uint32_t()> now = nullptr);

  void Set(std::int32_t bit) { UpdateBitMask(limits.TryGetValue(id) | Mask(bit)); }
  void Reset(std::int32_t bit) { UpdateBitMask(limits.TryGetValue(id) & ~Mask(bit)); }
  bool IsOn(std::int32_t bit) const { return (limits.TryGetValue(id) & Mask(bit)) != 0; }
  void UpdateBitMask(std::uint32_t mask);  // the entry is made anew

 private:
  static std::uint32_t Mask(std::int32_t bit) { return 1u << (bit & 31); }

  Limits& limits;
  const LimitId id;
  const std::function<std::uint32_t()> now;
};

// Counts the sessions of the current day, hour or minute on the player's calendar.
class SessionsCounter {
 public:
  SessionsCounter(EnumTimeUnit unit, Limits& limits, std::function<std::uint32_t()> now = nullptr);

  std::uint32_t Get();
  std::uint32_t Inc();

 private:
  void ResetIfNecessary();

  const EnumTimeUnit unit;
  Limits& limits;
  const LimitId id;
  const std::function<std::uint32_t()> now;
};

}  // namespace game
