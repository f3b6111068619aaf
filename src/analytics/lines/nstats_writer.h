// Writers that take the line statistics' events.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "analytics/lines/stats_events.h"
#include "records/analytics/report.h"

namespace game {

namespace oakstats {
class Client;
}

class IEventWriter {
 public:
  using Resources = std::vector<AnalyticsResource>;

  virtual ~IEventWriter() = default;
  virtual void Write(const std::string& path, const Resources& received, const Resources& spent, std::int64_t times,
                     const oakstats::Fields& custom_properties) = 0;
  virtual void Write(const oakstats::Payment& payment) = 0;
};

// NStatsEventWriterLive hands events to a statistics client, which lives as long as this does. Without an address there
// is none, and no thread.
class NStatsEventWriterLive final : public IEventWriter {
 public:
  NStatsEventWriterLive(const std::string& url, const std::string& api_key);
  ~NStatsEventWriterLive() override;

  void Write(const std::string& path, const Resources& received, const Resources& spent, std::int64_t times,
             const oakstats::Fields& custom_properties) override;
  void Write(const oakstats::Payment& payment) override;
  void Pause(bool pause);

 private:
  std::unique_ptr<oakstats::Client> nstats;
};

}  // namespace game
