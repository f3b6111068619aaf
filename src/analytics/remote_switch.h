// Values that the maker can change while the game is out there.
#pragma once

#include <cstdint>
#include <cstdlib>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

class IMobileBackend;

class IRemoteSwitch {
 public:
  virtual ~IRemoteSwitch() = default;
  virtual std::string GetString(std::string_view key) const = 0;  // empty when the key has no value
  virtual void Sync() = 0;

  bool IsSet(std::string_view key) const { return !GetString(key).empty(); }
  std::int32_t GetInt(std::string_view key) const {
    return std::int32_t(std::strtol(GetString(key).c_str(), nullptr, 10));
  }

  engine::Event<> OnSync;  // new values have come
};

// Every switch has its default.
class MockRemoteSwitch final : public IRemoteSwitch {
 public:
  std::string GetString(std::string_view) const override { return {}; }
  void Sync() override {}
};

class CloudRemoteSwitchFirebase final : public IRemoteSwitch {
 public:
  explicit CloudRemoteSwitchFirebase(IMobileBackend&) {}
  std::string GetString(std::string_view) const override { return {}; }  // stub: asks the mobile backend
  void Sync() override {}                                                // stub: the same
};

}  // namespace game
