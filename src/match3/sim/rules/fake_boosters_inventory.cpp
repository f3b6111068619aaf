/*
 * Keeps booster counts in memory, giving each id the same starting number when its total is first
 * asked for. A charge tries a temporary booster, then the win-streak, burning and victorious
 * stores, and last the ordinary stock.
 */
#include "match3/sim/rules/fake_boosters_inventory.h"

#include <algorithm>

#include "records/shop/shop.h"

namespace game {

M3FakeBoostersInventory::M3FakeBoostersInventory(std::int64_t boosters_amount) : boosters_amount(boosters_amount) {}
M3FakeBoostersInventory::~M3FakeBoostersInventory() = default;

// Victorious boosters are included, burning and win-streak ones are not.
std::int64_t M3FakeBoostersInventory::GetTotalAmount(std::uint32_t id) {
  const std::int64_t amount = items.try_emplace(id, boosters_amount).first->second;
  return std::max<std::int64_t>(amount + GetAmountVictorious(id), 0);
}

bool M3FakeBoostersInventory::Spend(std::uint32_t id, std::int64_t amount, std::uint32_t) {
  if (HasTemporary(id)) {
    RemoveTemporary(id);
    return true;
  }
  // Each store is asked for the whole amount; a charge is not split between them.
  if (winstreak_storage.TrySpend(id, amount) || burning_storage.TrySpend(id, amount) || storage.TrySpend(id, amount))
    return true;
  // Equality is refused too, which keeps the last one. The call also seeds the entry that the next
  // line reduces.
  if (amount >= GetTotalAmount(id)) return false;
  items[id] -= amount;
  return true;
}

const ConfShopItemBooster* M3FakeBoostersInventory::GetOffer(std::uint32_t id) {
  // The offer is made on first request, and later calls return the same object.
  std::unique_ptr<ConfShopItemBooster>& offer = offers[id];
  if (!offer) {
    offer = std::make_unique<ConfShopItemBooster>();
    offer->item.proto_id = id;
    offer->item.amount = 1;
    offer->price = 1;
  }
  return offer.get();
}

bool M3FakeBoostersInventory::TryBuy(const ConfShopItemBooster& offer) {
  const std::uint32_t id = offer.item.proto_id;
  items[id] = GetTotalAmount(id) + offer.item.amount;
  return true;
}

void M3FakeBoostersInventory::SaveVictorious(std::uint32_t id) {
  // The amount must be read before the store is reset, or it would be lost.
  items[id] += GetAmountVictorious(id);
  ResetVictorious(id);
}

void M3FakeBoostersInventory::AddTemporary(std::uint32_t id) {
  // An id is held at most once, so adding it again gives no second free charge.
  if (!HasTemporary(id)) temporary_items.push_back(id);
}

bool M3FakeBoostersInventory::HasTemporary(std::uint32_t id) {
  return std::find(temporary_items.begin(), temporary_items.end(), id) != temporary_items.end();
}

}  // namespace game
