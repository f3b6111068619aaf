// Sources of the groups of A/B tests: the player's id, the same on every device, or a remote switch.
#pragma once

#include "analytics/ab_testing.h"

namespace game {

class IRemoteSwitch;

class ABTestingDefaultEnvironment : public ABTesting::IEnvironment {
 public:
  explicit ABTestingDefaultEnvironment(std::function<bool()> has_attempted_login)
      : has_attempted_login(std::move(has_attempted_login)) {}

  std::uint32_t GetCurrentTimeStamp() const override;
  virtual std::uint32_t GetPlayerId() const;  // 0 until the servers have given one
  std::int32_t CalcGroupIndex(const ABTesting::ABTest& test) override;
  bool IsReady() const override { return has_attempted_login(); }

 private:
  static std::uint32_t FallbackDice();  // stands in for the id; thrown once for this device

  const std::function<bool()> has_attempted_login;
};

class ABTestingRemoteSwitchEnvironment final : public ABTesting::IEnvironment {
 public:
  explicit ABTestingRemoteSwitchEnvironment(std::function<bool()> has_attempted_login)
      : fallback(std::move(has_attempted_login)) {}
  void SetSwitch(const IRemoteSwitch& remote) { remote_switch = &remote; }

  std::uint32_t GetCurrentTimeStamp() const override { return fallback.GetCurrentTimeStamp(); }
  std::int32_t CalcGroupIndex(const ABTesting::ABTest& test) override;
  bool IsReady() const override { return remote_switch && fallback.IsReady(); }

  const IRemoteSwitch* remote_switch = nullptr;  // none until the player's consents are known

 private:
  ABTestingDefaultEnvironment fallback;
};

}  // namespace game
