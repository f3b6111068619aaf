// Values that the maker can change while the game is out there.
#pragma once

#include <string>
#include <string_view>

#include "engine/engine_ns.h"

namespace game {

class IRemoteSwitch {
 public:
  virtual ~IRemoteSwitch() = default;
  virtual std::string GetString(std::string_view key) const = 0;  // empty when the key has no value
  virtual void Sync() = 0;
};

// Every switch has its default.
class MockRemoteSwitch final : public IRemoteSwitch {
 public:
  std::string GetString(std::string_view) const override { return {}; }
  void Sync() override {}
};

}  // namespace game
