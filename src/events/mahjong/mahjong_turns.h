// Each pair of a mahjong level costs a turn. Turns are won in match-3 levels.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

class IInventory;

class IMahjongFieldTurnsLogic {
 public:
  virtual ~IMahjongFieldTurnsLogic() = default;
  virtual bool CanMakeTurn() const = 0;
  virtual void MakeTurn() = 0;

  Event<> BeforeTurn, AfterTurn;
};

class MahjongFieldTurnsLogic final : public IMahjongFieldTurnsLogic {
 public:
  MahjongFieldTurnsLogic(IInventory& inventory, std::uint32_t turn_currency)
      : inventory(inventory), turn_currency(turn_currency) {}

  bool CanMakeTurn() const override;
  void MakeTurn() override;

 private:
  IInventory& inventory;
  const std::uint32_t turn_currency;  // an item
};

}  // namespace game
