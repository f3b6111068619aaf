/*
 * Turns a label into a counter of one stock item, showing the player's total plus an offset, and
 * can set up a plate as the coin counter whose plus opens the bank.
 */
#include "match3/mode/stock_counter.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "progression/inventory.h"
#include "shop/ui_bank.h"
#include "ui/ui.h"

namespace game {

AnimatedStockCounterLabel& AnimatedStockCounterLabel::Setup(SceneObject& label, std::uint32_t item) {
  // A second Setup on the same label reuses its counter and swaps the item.
  auto& counter = label.GetOrAdd<AnimatedStockCounterLabel>();
  counter.item = item;
  counter.RefreshValue();
  return counter;
}

AnimatedStockCounterLabel& AnimatedStockCounterLabel::SetupDefaultMoneyCounter(SceneObject& plate) {
  if (SceneObject* plus = FindChild(plate, "plus")) UI::MakeButton(*plus, [] { UIBank::Open({}, {}, EnumWndType::None); });
  return Setup(GetChild(plate, "text_counter"), std::uint32_t(EnumStock::MONEY));
}

double AnimatedStockCounterLabel::GetValue() const {
  return double(G::self->player_inventory->GetTotalAmount(item) + offset);
}

}  // namespace game
