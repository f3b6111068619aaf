// These limits ration the invitations to a survey.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "progression/inventory/limits.h"

namespace game {

class IRemoteSwitch;

class ILimit {
 public:
  virtual ~ILimit() = default;
  virtual bool IsReached() const = 0;
  virtual std::int64_t GetMaxValue() const = 0;
  virtual void Inc() = 0;
};

// LimitClassic is an entry of the player's limits.
class LimitClassic : public ILimit {
 public:
  LimitClassic(Limits& limits, LimitId limit_id, std::function<std::uint32_t()> now)
      : limits(limits), limit_id(limit_id), now(std::move(now)) {}

  bool IsReached() const override { return limits.IsMax(limit_id); }
  std::int64_t GetMaxValue() const override { return limits.GetMaxValue(limit_id); }
  void Inc() override { limits.Inc(limit_id, now()); }

 protected:
  Limits& limits;
  const LimitId limit_id;

 private:
  const std::function<std::uint32_t()> now;
};

// LimitRemote is such an entry with the maximum that a remote switch says: 0 until it does. It can't go further than
// the entry counts.
class LimitRemote final : public LimitClassic {
 public:
  using RemoteSwitchGetter = std::function<const IRemoteSwitch*()>;

  LimitRemote(const LimitClassic& counter, RemoteSwitchGetter GetRemoteSwitch, std::string remote_switch_key)
      : LimitClassic(counter),
        GetRemoteSwitch(std::move(GetRemoteSwitch)),
        remote_switch_key(std::move(remote_switch_key)) {}

  bool IsReached() const override { return LimitClassic::IsReached() || limits.TryGetValue(limit_id) >= GetMaxValue(); }
  std::int64_t GetMaxValue() const override;

 private:
  const RemoteSwitchGetter GetRemoteSwitch;
  const std::string remote_switch_key;
};

class LimitOnceEachSession final : public ILimit {
 public:
  bool IsReached() const override { return reached; }
  std::int64_t GetMaxValue() const override { return 1; }
  void Inc() override { reached = true; }

 private:
  bool reached = false;
};

}  // namespace game
