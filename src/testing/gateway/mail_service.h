// The servers' part in the player's mail: pendings, which they send again and again, and promo codes, each good once.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "records/progression/stock_enums.h"
#include "records/save/player.h"
#include "records/save/shop.h"

namespace game {

class Gateway;

class MailService {
 public:
  explicit MailService(Gateway& gateway);

  DataPending& Post(EnumPendingPurpose purpose, std::string payload_json = {});
  DataPending& PostGift(EnumStock item, std::int64_t amount, std::uint32_t tag = 0);
  void IssueCode(const std::string& code, std::uint32_t reward_id, std::int64_t amount, std::uint32_t message_id = 0);

  std::vector<DataPending> pendings;

 private:
  DataPromoCodeResponse Redeem(const std::string& code);

  Gateway& gateway;
  std::map<std::string, DataPromoCodeResponse> next_answers;  // by code
};

}  // namespace game
