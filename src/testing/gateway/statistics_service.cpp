/*
 * Takes the game's reports over the web and keeps them in the order they came, for Events to
 * search. A report must pass the status that a test has set, then the token, then the loading of
 * its body. AskForReports gives a game the matching address and token.
 */
#include "testing/gateway/statistics_service.h"

#include <algorithm>

#include "common/settings.h"
#include "records/analytics/report_ops.h"
#include "records/meta_data.h"
#include "records/net/account_calls.h"
#include "records/net/service_calls.h"
#include "testing/game/running_game.h"
#include "testing/gateway/gateway.h"

namespace game {

StatisticsService::StatisticsService(Gateway& gateway) {
  gateway.On<RPC_ANALYTICS_SET_USER_PROPS>([](RPC_ANALYTICS_SET_USER_PROPS&) {});
  gateway.On<RPC_GET_UA_ATTRIBUTION>([this](RPC_GET_UA_ATTRIBUTION& call) { call.rsp.campaign_name = campaign; });
  gateway.OnWeb("/stats", [this](const engine::HttpRequest& request) -> engine::HttpResponse {
    if (status != 200) return {.status = status};
    const std::pair<std::string, std::string> token{"TOKEN", TOKEN};
    if (std::ranges::count(request.headers, token) == 0) return {.status = 403};
    AnalyticsReport report;
    // A body that fails to load is answered with 400 and leaves no report behind.
    if (MetaData::Load(report, statgen::AutogenBundle::createById, request.body) != MetaIoError::NONE)
      return {.status = 400};
    reports.push_back(std::move(report));
    return {.status = 200};
  });
}

void StatisticsService::AskForReports(RunningGame& game) {
  game.Set(Settings::STATS_URL, Gateway::Url("/stats"));
  game.Set(Settings::STATS_TOKEN, TOKEN);
}

}  // namespace game
