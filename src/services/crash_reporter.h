// Crash reporters collect what led to a crash. A desktop has none; a build that has one puts it here.
#pragma once

#include <memory>
#include <string>

#include "engine/base/engine_ns.h"

namespace game {

class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetValue(const std::string& key, const std::string& value) = 0;  // goes along with the next report
  virtual void Log(const std::string& text) = 0;                                // from any thread
};

struct CrashReporters {
  inline static std::unique_ptr<ICrashReporter> engine;
  inline static std::unique_ptr<ICrashReporter> mobile_backend;  // there once its services are ready
};

}  // namespace game
