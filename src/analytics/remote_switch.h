// IRemoteSwitch has values that the maker can change while the game is out there.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

class IRemoteConfig;

class IRemoteSwitch {
 public:
  virtual ~IRemoteSwitch() = default;

  virtual std::int32_t GetInt(std::string_view key) const = 0;    // 0 when the key has no value
  virtual std::string GetString(std::string_view key) const = 0;  // empty then
  virtual bool IsSet(std::string_view key) const = 0;
  virtual void Sync() = 0;

  Event<> OnSynced;  // new values are in force
};

// MockRemoteSwitch answers from the preferences, where there is no mobile backend.
class MockRemoteSwitch final : public IRemoteSwitch {
 public:
  static std::string MakeKey(std::string_view key) { return "MockRemoteSwitch_" + std::string(key); }

  std::int32_t GetInt(std::string_view key) const override;
  std::string GetString(std::string_view key) const override;
  bool IsSet(std::string_view key) const override;
  void Sync() override { OnSynced(); }
};

// CloudRemoteSwitchFirebase answers with what the mobile backend activated last.
class CloudRemoteSwitchFirebase final : public IRemoteSwitch {
 public:
  explicit CloudRemoteSwitchFirebase(IRemoteConfig& config) : FRC(config) {}

  std::int32_t GetInt(std::string_view key) const override;
  std::string GetString(std::string_view key) const override;
  bool IsSet(std::string_view key) const override;
  void Sync() override;

 private:
  IRemoteConfig& FRC;
  const std::shared_ptr<IRemoteSwitch*> self = std::make_shared<IRemoteSwitch*>(this);  // answers may come too late
};

}  // namespace game
