/*
 * Sorts settled rewards into those that fly and collection cards, and chains the opening of the
 * cards in front of what follows the flight.
 */
#include "ui/rewards/cards_apart.h"

#include <utility>

#include "common/object_tree.h"
#include "records/progression/stock_enums.h"
#include "ui/ui.h"

namespace game {

CardsApart::CardsApart(const std::vector<SceneObject*>& all_slots, const SettledItems& all_rewards,
                       std::function<void()> and_then)
    : then(std::move(and_then)) {
  for (std::size_t i = 0; i < all_slots.size() && i < all_rewards.size(); ++i) {
    if (all_rewards[i].proto_id != std::uint32_t(EnumStock::COLLECTION_CARD)) {
      slots.push_back(all_slots[i]);
      rewards.push_back(all_rewards[i]);
      continue;
    }
    const Ref<SceneObject> icon = &CloneTpl(*FindRecursive(*all_slots[i], "icon_placeholder"));  // outlives the window
    icon->SetParent(UI::flight_reward.Get());
    // Each card wraps the chain so far: with cards at 0 and 2, card 2 opens first, then card 0,
    // and and_then comes last.
    then = [cards = all_rewards[i], icon, next = std::move(then)] { open(cards, icon.Get(), next); };
  }
}

}  // namespace game
