// SellsForMoney marks windows with a button that costs money. They take no tap in their first moment: whoever taps
// through a dialogue would buy what comes after it.
#pragma once

namespace game {

class SellsForMoney {
 public:
  static constexpr float FIRST_MOMENT = 1;  // seconds

  virtual ~SellsForMoney() = default;
};

}  // namespace game
