/*
 * Sends one promo code to the servers in a coroutine and turns the answer, or the lack of one,
 * into a response for the callback.
 */
#include "progression/mail/promo_code_api.h"

#include <utility>

#include "net/server_api.h"
#include "records/net/service_calls.h"
#include "records/save/shop.h"

namespace game {
namespace {

constexpr double REDEEM_TIMEOUT = 3;

bool IsAnAnswer(EnumPromoCodeStatus status) {
  return status != EnumPromoCodeStatus::NONE && status != EnumPromoCodeStatus::PENDING;
}

}  // namespace

void UAPromoCodeAPIServer::Redeem(std::string code, Callback callback) {
  DoRedeem(std::move(code), std::move(callback)).Forget();
}

Task<void> UAPromoCodeAPIServer::DoRedeem(std::string code, Callback callback) {
  // The object may be destroyed during the wait, and the callback may point into its owner, so
  // neither is used once this has expired.
  const std::weak_ptr<bool> alive = lifetime;
  RPC_PROMO_CODE_REDEEM call;
  call.req.code = code;
  const bool has_come = co_await server.Call(call, REDEEM_TIMEOUT);
  if (alive.expired()) co_return;

  DataPromoCodeResponse response;
  // A timeout and a status of NONE or PENDING all end as ERR_SYSTEM.
  response.status = EnumPromoCodeStatus::ERR_SYSTEM;
  if (has_come && IsAnAnswer(call.rsp.result.status)) response = call.rsp.result;
  response.code = code;  // were it spelt differently, the code would stay queued and be sent again at once
  callback(response);
}

}  // namespace game
