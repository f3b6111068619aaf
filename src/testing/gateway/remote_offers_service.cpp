/*
 * Serves two web paths behind a bearer token. Both answer 401 to a request without it before
 * anything is recorded; after that, one keeps the request and hands out the timetable, the other
 * takes statistics.
 */
#include "testing/gateway/remote_offers_service.h"

#include <algorithm>

#include "testing/gateway/gateway.h"

namespace game {

RemoteOffersService::RemoteOffersService(Gateway& gateway) {
  gateway.OnWeb(std::string(PATH) + "api/timetable", [this](const HttpRequest& request) -> HttpResponse {
    if (!IsLetIn(request)) return {.status = 401};
    syncs.push_back(request.body);
    return {.status = 200, .body = timetable};
  });
  gateway.OnWeb(std::string(PATH) + "api/send_stats", [this](const HttpRequest& request) -> HttpResponse {
    if (!IsLetIn(request)) return {.status = 401};
    // Statistics are kept only when the answer is 200, so a test that sets 500 finds none.
    if (statistics_status == 200) statistics.push_back(request.body);
    return {.status = statistics_status};
  });
}

bool RemoteOffersService::IsLetIn(const HttpRequest& request) {
  return std::ranges::any_of(request.headers, [](const auto& header) {
    return header.first == "Authorization" && header.second == std::string("Bearer ") + TOKEN;
  });
}

}  // namespace game
