/*
 * Pays one unit of the turn currency for each turn, with BeforeTurn raised ahead of the spending
 * and AfterTurn behind it.
 */
#include "events/mahjong/mahjong_turns.h"

#include "progression/inventory/inventory.h"

namespace game {

bool MahjongFieldTurnsLogic::CanMakeTurn() const {
  return inventory.Has(turn_currency, 1);
}

void MahjongFieldTurnsLogic::MakeTurn() {
  BeforeTurn();
  inventory.Spend(turn_currency, 1);
  AfterTurn();
}

}  // namespace game
