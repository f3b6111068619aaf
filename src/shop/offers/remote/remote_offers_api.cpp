#include "shop/offers/remote/remote_offers_api.h"

#include "core/text/format.h"
#include "engine/online/http.h"
#include "shop/offers/remote/loom_log.h"

namespace game::loom {

Task<Api::ResponseResult> Api::CallAsync(std::string path, std::string body) {
  HttpRequest request{
      .method = "POST", .url = config.url + (config.url.ends_with('/') ? "" : "/") + path, .body = std::move(body)};
  request.headers = {{"Authorization", "Bearer " + config.token},
                     {"Accept", "application/json"},
                     {"Content-Type", "application/json; charset=utf-8"}};
  request.connect_timeout = request.timeout = config.timeout;
  request.largest_body = ApiDataProvider::LARGEST_BODY;
  const auto call = http.Send(std::move(request));
  while (!call->IsDone()) co_await NextFrame{};
  if (!call->IsError() && call->response.IsSuccess())
    co_return ResponseResult{call->response.status, call->response.body};
  const std::string reason = call->error.empty() ? Format("status {0}", {call->response.status}) : call->error;
  Log::Debug("Http async call's got an exception: " + reason);
  co_return ResponseResult{};
}

Task<ApiDataSyncResult> Api::Sync(std::string held_offers) {
  const ResponseResult result = co_await CallAsync(SdkKeychain::WEB_API_METHOD_SYNC, std::move(held_offers)).ToItsEnd();
  Log::Debug(Format("Sync result: {0} data: {1}", {result.code, result.resp}));
  co_return ApiDataProvider::GetSyncData(result.resp);
}

Task<bool> Api::SendStats(std::string events) {
  const ResponseResult result = co_await CallAsync(SdkKeychain::WEB_API_METHOD_STATS, std::move(events)).ToItsEnd();
  co_return result.code == 200;
}

}  // namespace game::loom
