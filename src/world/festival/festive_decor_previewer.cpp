/*
 * Shows festive decor in the placeholders of a location while a previewer object is enabled,
 * whether or not the player owns it. One component gathers its pieces from the cards, milestones
 * and exchange steps of a configured shop; the other has a slot and a prefab of its own. Both
 * reach the placeholder through the registry found among their parents, so they must stand below
 * it.
 */
#include "world/festival/festive_decor_previewer.h"

#include "common/g.h"
#include "engine/scene/scene_object.h"
#include "progression/inventory/inventory.h"
#include "records/events/rewards.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/locations/slot_registries.h"

namespace game {
namespace {

// Preview does nothing in a part of a location that is not in its place yet.
void Preview(const Component& previewer, EnumFestiveDecorSlot slot, const std::string& prefab) {
  const auto* registry = previewer.Owner().GetInParents<FestiveDecorSlotRegistry>();
  if (auto* placeholder = registry ? registry->FindPlaceholder(slot) : nullptr) placeholder->SelectPreview(prefab);
}

}  // namespace

void FestiveDecorPreviewer::SetPreviewOn(bool is_on) {
  // The configuration is read through G::self, so outside the game both switching on and switching
  // off end here.
  if (!G::InGame()) return;
  Configs& configs = *G::self->conf;
  const auto* offered = configs.Find<ConfGvntDecorShop>(shop_id);
  if (!offered) return;
  // A reward may hold items of other kinds, too: the lookup by type returns null for them, and
  // they are skipped.
  const auto set_rewards = [&](const std::vector<ItemAmount>& reward) {
    for (const ItemAmount& item : reward)
      if (const auto* decor = configs.Find<ProtoFestiveDecor>(item.proto_id)) SetPlaceholderDecor(is_on, *decor);
  };
  for (const ConfGvntShopCard& card : offered->shop_cards) set_rewards({IInventory::MakeItem(card.decor_id, 1)});
  for (const ConfGvntDecorMilestone& milestone : offered->milestones) set_rewards(milestone.reward);
  for (const ConfGvntExchangeSpec& step : offered->exchange_sequence) set_rewards(step.reward);
}

void FestiveDecorPreviewer::SetPlaceholderDecor(bool is_on, const ProtoFestiveDecor& decor) {
  Preview(*this, decor.slot, is_on ? decor.prefab : "");
}

void FestiveDecorPreviewerSingle::SetPreviewOn(bool is_on) {
  Preview(*this, slot, is_on ? preview_prefab : "");
}

}  // namespace game
