// IReportsSender brings one report to the statistics endpoint, after the facts about the player have gone to the game
// server.
#pragma once

#include <functional>
#include <string>

#include "analytics/analytics_reporter.h"
#include "analytics/in_house/event_queue.h"
#include "engine/base/task.h"

namespace engine {
class Http;
}

namespace game {

class ServerAPI;

class IReportsSender {
 public:
  using ReportSentDelegate = std::function<void(bool delivered)>;

  virtual ~IReportsSender() = default;
  // The properties are read again for each attempt, so they must outlive the sender. One that goes calls nobody.
  virtual void SendReport(EventBatch events, const UserProperties& properties, ReportSentDelegate done) = 0;
  virtual bool IsSending() const = 0;
};

class ReportsSenderWebRequest final : public IReportsSender {
 public:
  ReportsSenderWebRequest(std::string url, std::string token, Http& http, ServerAPI& rpc_api)
      : URL(std::move(url)), TOKEN(std::move(token)), http(http), rpc_api(rpc_api) {}
  ~ReportsSenderWebRequest() override { sending.Cancel(); }

  void SendReport(EventBatch events, const UserProperties& properties, ReportSentDelegate done) override;
  bool IsSending() const override { return !sending.IsDone(); }

 private:
  static constexpr double timeout_sec = 10;
  static constexpr double PROPERTIES_TIMEOUT_SEC = 3;
  static constexpr int PROPERTIES_ATTEMPTS = 3;

  Task<void> Send(EventBatch events, const UserProperties* properties, ReportSentDelegate done);
  Task<void> SendUserProperties(const UserProperties* properties);
  Task<bool> Post(std::string body);

  const std::string URL, TOKEN;
  Http& http;
  ServerAPI& rpc_api;
  Task<void> sending;
};

}  // namespace game
