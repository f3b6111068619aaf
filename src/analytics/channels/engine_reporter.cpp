/*
 * Tells the engine's analytics of finished onboarding, diagnostic messages and rewarded ads, and
 * ignores other events. Each becomes at most one call, and nothing is kept between events.
 */
#include "analytics/channels/engine_reporter.h"

#include "analytics/analytics_extensions.h"
#include "analytics/channels/service_parameters.h"

namespace game {
namespace {

void TellEngine(std::string name, ServiceParameters parameters = {}) {
  OutsideServices::Send(OutsideService::EngineAnalytics, {"event", std::move(name), std::move(parameters)});
}

// A cancelled ad is not told at all. A failed one sends its status message and returns before the
// header numbers are added, so those go only with an ad that neither failed nor was cancelled.
void TellEngineOfAd(const EventRewardedAdImpression& event) {
  if (AnalyticsExtensions::IsCancelled(event)) return;
  ServiceParameters parameters{{"placement", AnalyticsExtensions::GetPlacementName(event)}};
  if (AnalyticsExtensions::IsError(event)) {
    parameters["error"] = AnalyticsExtensions::GetStatusMessage(event);
    return TellEngine("RewardedAdError", std::move(parameters));
  }
  AddHeaderNumbers(parameters, event);
  TellEngine("RewardedAdImpression", std::move(parameters));
}

}  // namespace

void EngineAnalyticsReporter::ReportEvent(AnalyticsEvent& event) {
  if (EventAs<EventOnboardingComplete>(event))
    TellEngine("TutorialComplete");
  else if (const auto* const diagnostic = EventAs<EventDiagnosticMessage>(event))
    TellEngine("diagnostic_message", {{"message", diagnostic->message}});
  else if (const auto* const ad = EventAs<EventRewardedAdImpression>(event))
    TellEngineOfAd(*ad);
}

}  // namespace game
