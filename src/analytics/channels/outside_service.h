// IServiceSink is the one way out to the services of others: attribution, statistics, the performance tuner. A desktop
// has none of them, and sends nothing; a build that has them puts its sink here.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <variant>

#include "analytics/entries.h"

namespace game {

enum class OutsideService { AppsFlyer, DevToDev, Firebase, EngineAnalytics, PerformanceTuner, Facebook };

using ServiceValue = std::variant<std::string, std::int64_t, double>;
using ServiceParameters = Entries<std::string, ServiceValue>;

struct ServiceCall {
  std::string operation;  // of the service: "event", "user_property", "start_session", ...
  std::string name;       // of the event or the property
  ServiceParameters parameters;
};

class IServiceSink {
 public:
  virtual ~IServiceSink() = default;
  virtual void Send(OutsideService service, const ServiceCall& call) = 0;  // on the main thread; calls may carry keys
};

struct OutsideServices {
  static bool AreThere() { return sink != nullptr; }
  static void Send(OutsideService service, const ServiceCall& call) {
    if (sink) sink->Send(service, call);
  }

  inline static std::unique_ptr<IServiceSink> sink;
};

}  // namespace game
