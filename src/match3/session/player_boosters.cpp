/*
 * Counts and spends a player's boosters, which may lie in several places: the inventory, the
 * temporary boosters, the win streak's storage and a store for burning ones. Spend asks these
 * sources in a fixed order, and endless boosters come before any that are used up.
 * MoveToTemporaryStorageBurning shifts burning boosters out of the inventory, after which
 * GetAmountBurning and Spend take both places together. The changes made here to the inventory's
 * amounts are wrapped in analytics events.
 */
#include "match3/session/player_boosters.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/temporary_boosters.h"
#include "match3/sim/setup/conf_repo.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/inventory.h"
#include "records/match3/boosters.h"
#include "script/runtime/conditions.h"

namespace game {

bool M3BoostersInventory::IsLocked(const M3ConfBooster& conf) {
  std::int32_t level_unlock = conf.level_unlock;
  if (conf.level_unlock_script.fn != 0) level_unlock = player.GetVEXAValue(conf.level_unlock_script);
  // This has to come before the cast below: a negative level locks the booster even where there is
  // no main sequence to compare with. Otherwise a level of 10 locks it up to level 9 and opens it
  // at 10.
  if (level_unlock < 0) return true;
  return player.m3_levels.HasMainSequence() && player.m3_levels.GetCurrentLevelNumber() < std::uint32_t(level_unlock);
}

std::int64_t M3BoostersInventory::GetTotalAmount(std::uint32_t id) {
  // Each part is cut off at 0 by itself, so that -1 in one and 2 in the other make 2, not 1.
  return std::max<std::int64_t>(player.inventory.GetTotalAmount(id), 0) +
         std::max<std::int64_t>(GetAmountVictorious(id), 0);
}

bool M3BoostersInventory::Spend(std::uint32_t id, std::int64_t amount, std::uint32_t level) {
  if (IsInfinity(id)) return true;
  // The answer of the temporary boosters is final: if it is no, no other source is tried.
  if (player.temporary_boosters.Has(id)) return player.temporary_boosters.Spend(id);
  // The order matters: an endless booster of this level leaves the win streak's storage untouched.
  if (HasInfinityAtLevel(id, level) || winstreak_storage.TrySpend(id, amount)) return true;
  // Ordinary boosters come this way too if the inventory has enough of them; stored is then 0 and
  // the inventory pays for everything.
  if (GetAmountBurning(id) >= amount) {
    std::int64_t stored = 0;
    for (const ItemAmount& entry : burning_instant_storage)
      if (entry.proto_id == id) stored += entry.amount;
    // The store pays first and the inventory the rest: with 2 stored and 3 to spend, 2 come from
    // the store and 1 from the inventory.
    const std::int64_t from_store = std::min(stored, amount);
    if (from_store > 0 && !SpendBurningInTemporaryStorage(id, from_store)) return false;
    return from_store == amount || SpendOfPlayer(id, amount - from_store);
  }
  // Reached only when the inventory and the burning store together hold less than the amount.
  return storage.TrySpend(id, amount) || SpendOfPlayer(id, amount);
}

bool M3BoostersInventory::SpendOfPlayer(std::uint32_t id, std::int64_t amount) {
  bool spent = false;
  // The result comes out through the captured variable and stays false if the inventory refuses.
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEventBooster<EventSpendBooster>(id),
                                   [&] { spent = player.inventory.Spend(id, amount); });
  return spent;
}

// The player's inventory knows nothing of this store, so the event has to be told what was spent.
bool M3BoostersInventory::SpendBurningInTemporaryStorage(std::uint32_t id, std::int64_t amount) {
  auto event = GameAnalytics::MakeEventBooster<EventSpendBooster>(id);
  for (ItemAmount& entry : burning_instant_storage) {
    if (entry.proto_id != id) continue;
    // Several entries may have the same id, as each move adds a new one. Entries of 1 and 2 with 2
    // to spend give 1 each.
    const std::int64_t taken = std::min(entry.amount, amount);
    entry.amount -= taken;
    amount -= taken;
    AnalyticsResource& spent = event.res_spent.emplace_back();
    spent.id = id;
    spent.amount = taken;
  }
  // The entries are already reduced, so there is nothing left to do inside the tracking.
  GameAnalytics::SafeguardTracking(std::move(event), [] {});
  return amount == 0;
}

BoosterShop& M3BoostersInventory::shop() {
  // The shop is made at the first call and then kept, so the configuration is looked up once.
  // Without its record the shop is built from an empty one.
  if (!_shop) {
    static const ConfShopBooster nothing_for_sale;
    const auto* conf = player.configs.FindConfig<ConfShopBooster>("@m3/boosters/shop");
    _shop.emplace(player.inventory, conf ? *conf : nothing_for_sale);
  }
  return *_shop;
}

void M3BoostersInventory::SaveVictorious(std::uint32_t id) {
  const std::int64_t amount = GetAmountVictorious(id);
  if (amount == 0) return;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventBooster<EventGrantTutorialBooster>(id));
  player.inventory.Add(id, amount);
  GameAnalytics::EventCommit();
  // Emptying the source is what keeps a second call from granting the same boosters again.
  ResetVictorious(id);
}

void M3BoostersInventory::AddBurning(std::uint32_t id, std::int64_t amount) {
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEventBooster<EventGrantTutorialBooster>(id),
                                   [&] { player.inventory.Add(id, amount); });
}

std::int64_t M3BoostersInventory::GetAmountBurning(std::uint32_t id) {
  std::int64_t amount = player.inventory.GetTotalAmount(id);
  for (const ItemAmount& entry : burning_instant_storage)
    if (entry.proto_id == id) amount += entry.amount;
  return amount;
}

void M3BoostersInventory::MoveToTemporaryStorageBurning(std::uint32_t id, std::uint32_t simple_id) {
  const std::int64_t amount = player.inventory.GetTotalAmount(id);
  // A simple_id of 0 skips the second check. If the simple booster is endless, the burning ones
  // stay in the inventory.
  if (amount < 1 || (simple_id != 0 && IsInfinity(simple_id))) return;
  GameAnalytics::EventBegin(GameAnalytics::MakeEvent<EventTookOnLevelBurningBooster>());
  player.inventory.SetTotalAmount(id, 0);
  GameAnalytics::EventCommit();
  // With 3 in the inventory, that drops to 0 and an entry of 3 appears here, so GetAmountBurning
  // gives the same sum as before.
  ItemAmount& taken = burning_instant_storage.emplace_back();
  taken.proto_id = id;
  taken.amount = amount;
}

void M3BoostersInventory::AddTemporary(std::uint32_t id) {
  player.temporary_boosters.Add(id);
}
void M3BoostersInventory::RemoveTemporary(std::uint32_t id) {
  player.temporary_boosters.Remove(id);
}
bool M3BoostersInventory::HasTemporary(std::uint32_t id) {
  return player.temporary_boosters.Has(id);
}

bool M3BoostersInventory::IsInfinity(std::uint32_t id) const {
  // The stock may be null, and then nothing is endless.
  return player.infinity_stock && player.infinity_stock->IsInfinity(id);
}

bool M3BoostersInventory::HasInfinityAtLevel(std::uint32_t proto_id, std::uint32_t level) {
  return player.infinity_stock && player.infinity_stock->IsInfinityAtLevel(proto_id, level);
}

void M3BoostersInventory::DelInfinityAtLevel(std::uint32_t level) {
  if (player.infinity_stock) player.infinity_stock->DelForLevel(level);
}

// G::self, the inventory, the temporary boosters and the levels have to exist before this is
// called. Only the infinity stock may be missing, since it is passed as a pointer that the methods
// test.
std::shared_ptr<M3BoostersInventory> MakePlayerBoosters(const M3IConfRepo& configs) {
  const G& g = *G::self;
  return std::make_shared<M3BoostersInventory>(
      M3BoostersInventory::Player{*g.player_inventory, *g.temporary_boosters, g.infinity_stock.Get(), *g.m3_levels,
                                  configs, [](const ConfVEXA& script) { return GetVEXAValue(script); }});
}

}  // namespace game
