// PromoCodeRewardGenerator turns what the servers say of a code into items: a booster box is opened.
#pragma once

#include <cstdint>

#include "common/settled_items.h"

namespace game {

class Configs;
struct ProtoBoosterBox;

class PromoCodeRewardGenerator {
 public:
  static constexpr std::int64_t MAX_BOXES = 10'000;  // each is rolled, and the number comes from outside

  explicit PromoCodeRewardGenerator(Configs& configs) : configs(configs) {}

  SettledItems Roll(std::uint32_t reward_id, std::int64_t reward_amount) const;
  static SettledItems RollDynamic(const ProtoBoosterBox& box, std::int64_t reward_amount);

 private:
  Configs& configs;
};

}  // namespace game
