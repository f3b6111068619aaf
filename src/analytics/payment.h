// One purchase, as the statistics tell of it.
#pragma once

#include <cstdint>
#include <string>

#include "core/text/format.h"
#include "engine/base/numbers.h"

namespace game {

struct Payment {
  std::string id;  // the store's
  std::string player_id;
  std::string currency;
  double money = 0;
  std::string game_currency;
  double game_amount = 0;
  std::int64_t time = 0;  // Unix seconds; 0 or less: now
};

inline std::string Print(const Payment& payment) {
  return Format("PAYMENT {0}: {1} {2} -> {3} {4}", {payment.id, engine::ToInt64(payment.money), payment.currency,
                                                    engine::ToInt64(payment.game_amount), payment.game_currency});
}

}  // namespace game
