// The mobile backend: push messages, and values that the maker changes while the game is out there. A desktop has none;
// a build that has one puts it here.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

class IMobileBackend {
 public:
  virtual ~IMobileBackend() = default;
  // Answers once, on any thread: what the device lacks, or nothing when the backend can be used.
  virtual void CheckAndFixDependencies(std::function<void(const std::string& missing)> done) = 0;

  // On the main thread.
  Event<const std::string&> OnTokenReceived;  // the device's address for push messages
  Event<const std::string&> OnMessageReceived;
};

struct MobileBackend {
  inline static std::unique_ptr<IMobileBackend> sdk;
};

}  // namespace game
