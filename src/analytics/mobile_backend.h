// The mobile backend: push messages, and values that the maker changes while the game is out there. A desktop has none;
// a build that has one puts it here.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

// Fetched values come into force when they are activated. Its answers come on the main thread.
class IRemoteConfig {
 public:
  enum class FetchStatus { Success, Failure, Pending };
  struct FetchResult {
    FetchStatus status = FetchStatus::Success;
    std::string failure_reason;
  };

  virtual ~IRemoteConfig() = default;
  virtual void Fetch(double cache_expiration_sec, std::function<void(const FetchResult&)> done) = 0;
  virtual void Activate(std::function<void()> done) = 0;
  virtual bool Has(std::string_view key) const = 0;
  virtual std::int64_t GetInteger(std::string_view key) const = 0;
  virtual std::string GetText(std::string_view key) const = 0;
};

class IMobileBackend {
 public:
  virtual ~IMobileBackend() = default;
  // CheckAndFixDependencies answers once, on any thread: what the device lacks, or nothing when the backend can be
  // used.
  virtual void CheckAndFixDependencies(std::function<void(const std::string& missing)> done) = 0;
  virtual IRemoteConfig& RemoteConfig() = 0;

  // OnTokenReceived and OnMessageReceived come on the main thread.
  Event<const std::string&> OnTokenReceived;  // the device's address for push messages
  Event<const std::string&> OnMessageReceived;
};

struct MobileBackend {
  inline static std::unique_ptr<IMobileBackend> sdk;
};

}  // namespace game
