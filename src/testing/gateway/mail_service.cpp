/*
 * Answers the player's mail calls from memory. Posted pendings stay in a list that goes out whole
 * with each request, and nothing here takes one away once it was sent. Promo codes live in a map
 * from the code to its next answer, which a redemption swaps for a refusal.
 */
#include "testing/gateway/mail_service.h"

#include <utility>

#include "records/net/account_calls.h"
#include "records/net/service_calls.h"
#include "testing/gateway/gateway.h"

namespace game {

MailService::MailService(Gateway& gateway) : gateway(gateway) {
  gateway.On<RPC_GET_PENDINGS>([this](RPC_GET_PENDINGS& call) { call.rsp.pendings = pendings; });
  gateway.On<RPC_PROMO_CODE_REDEEM>([this](RPC_PROMO_CODE_REDEEM& call) { call.rsp.result = Redeem(call.req.code); });
}

DataPending& MailService::Post(EnumPendingPurpose purpose, std::string payload_json) {
  DataPending& pending = pendings.emplace_back();
  // Counted after the row is added, so the first pending gets 1.
  pending.id = std::uint32_t(pendings.size());
  pending.ctime = gateway.now();
  pending.purpose = purpose;
  pending.payload_json = std::move(payload_json);
  return pending;
}

DataPending& MailService::PostGift(EnumStock item, std::int64_t amount, std::uint32_t tag) {
  DataPending& pending = Post(EnumPendingPurpose::RewardLetter);
  pending.proto_id = std::uint32_t(item);
  pending.amount = amount;
  pending.tag = tag;
  return pending;
}

void MailService::IssueCode(const std::string& code, std::uint32_t reward_id, std::int64_t amount,
                            std::uint32_t message_id) {
  DataPromoCodeResponse& answer = next_answers[code];
  answer.status = EnumPromoCodeStatus::OK_REDEEMED;
  answer.reward_id = reward_id;
  answer.reward_amount = amount;
  answer.message_id = message_id;
}

DataPromoCodeResponse MailService::Redeem(const std::string& code) {
  DataPromoCodeResponse answer;
  answer.status = EnumPromoCodeStatus::ERR_INVALID_CODE;
  if (const auto issued = next_answers.find(code); issued != next_answers.end()) {
    answer.status = EnumPromoCodeStatus::ERR_ALREADY_REDEEMED_YOU;
    // The reward goes out and the refusal stays in the map: a code issued with amount 5 gives 5
    // once, then ERR_ALREADY_REDEEMED_YOU until IssueCode writes it anew.
    std::swap(answer, issued->second);
  }
  answer.code = code;
  return answer;
}

}  // namespace game
