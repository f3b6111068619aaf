/*
 * Ties the periodic refill to items of the inventory: amounts are read from and written to the
 * inventory, while the stamps and a held change stay in the regenerator. Update starts the clock
 * when a stock is low and leaves the counting to PeriodicRegenerator, which passes the new amount
 * to OnNewValue. Boosters take their maximum and period from what the player owns, and fill up
 * when the booster or an upgrade is added.
 */
#include "progression/inventory/stock_regenerators.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

StockRegenerator::StockRegenerator(std::uint32_t stock_proto_id, IInventory& inventory, std::uint32_t period,
                                   std::int64_t max_value, std::function<std::uint32_t()> GetTimeStamp,
                                   std::uint32_t stock_temp_max_proto_id)
    : PeriodicRegenerator(period, max_value, std::move(GetTimeStamp)),
      stock_proto_id(stock_proto_id),
      inventory(inventory),
      stock_temp_max_proto_id(stock_temp_max_proto_id) {}

// Read anew by each max_value(), so a base of 5 and a total of 2 make 7 at once. The id 0 stands
// for no such item.
std::int64_t StockRegenerator::GetTempMaxValue() const {
  return stock_temp_max_proto_id != 0 ? inventory.GetTotalAmount(stock_temp_max_proto_id) : 0;
}

bool StockRegenerator::Update() {
  // Neither Add nor a direct write to the inventory starts the clock. The first Update that finds
  // the stock low does, and the time before it doesn't count.
  if (!IsMax() && !IsRegenerating()) TriggerRegeneration();
  return PeriodicRegenerator::Update();
}

void StockRegenerator::Load(DataGame& state) {
  const auto row = std::ranges::find(state.stock_generators, stock_proto_id, &DataStockGenerator::stock_proto_id);
  if (row != state.stock_generators.end()) {
    last_regen_stamp = row->last_regen_stamp;
    hold_stamp = row->hold_stamp;
    hold_amount = row->hold_amount;
    unlimited_until_stamp = row->unlimited_stamp;
  }
  // Credits what fell due while the game was closed, so the inventory must have been loaded
  // before.
  Update();
}

// The inventory is in the save by now, so the row goes in as it is before what is due has been credited.
void StockRegenerator::Save(DataGame& state) {
  if (!IsMax()) TriggerRegeneration();
  // Load takes the first row with this id, so the state must not hold one for this stock yet.
  DataStockGenerator& row = state.stock_generators.emplace_back();
  row.stock_proto_id = stock_proto_id;
  row.last_regen_stamp = last_regen_stamp;
  row.hold_stamp = hold_stamp;
  row.hold_amount = hold_amount;
  row.unlimited_stamp = unlimited_until_stamp;
  Update();
}

LivesRegenerator::LivesRegenerator(IInventory& inventory, std::uint32_t period, std::int64_t max_value,
                                   std::function<std::uint32_t()> GetTimeStamp)
    : StockRegenerator(std::uint32_t(EnumStock::M3_LIFE), inventory, period, max_value, std::move(GetTimeStamp),
                       std::uint32_t(EnumStock::M3_LIFE_MAX)) {}

void LivesRegenerator::OnNewValue(std::int64_t value) {
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEvent<EventLivesRegenPeriodic>(),
                                   [&] { StockRegenerator::OnNewValue(value); });
}

// Period and maximum are 0 because the overrides below supply both. The configuration is kept by
// reference and must outlive this object.
BoosterRegenerator::BoosterRegenerator(const M3ConfAccumulativeBooster& conf, IInventory& inventory,
                                       std::function<std::uint32_t()> GetTimeStamp)
    : StockRegenerator(conf.use_id, inventory, 0, 0, std::move(GetTimeStamp)),
      booster_conf(conf),
      on_inventory(inventory.GetEventsHandler().OnEvent.Subscribe(
          [this](const auto& change) { OnInventoryHandler(change.e); })) {}

std::int64_t BoosterRegenerator::GetTempMaxValue() const {
  if (!inventory.Has(booster_conf.id, 1)) return 0;
  std::int64_t uses = booster_conf.def_uses;
  for (const std::uint32_t upgrade : booster_conf.upgrades) uses += inventory.GetTotalAmount(upgrade);
  return uses;
}

// Spreads regen_time over the uses: 3600 seconds and 5 uses give 720 for each. Without uses the
// result is 0, as is the default, and IsRegenerating then keeps Update from dividing by it.
std::uint32_t BoosterRegenerator::GetOverrideRegenPeriodValue() const {
  const std::int64_t uses = GetTempMaxValue();
  return uses < 1 ? 0 : std::uint32_t(booster_conf.regen_time / uses);
}

void BoosterRegenerator::OnNewValue(std::int64_t value) {
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEvent<EventBoostersRegenPeriodic>(),
                                   [&] { StockRegenerator::OnNewValue(value); });
}

bool BoosterRegenerator::IsUpgrade(std::uint32_t id) const {
  return std::ranges::find(booster_conf.upgrades, id) != booster_conf.upgrades.end();
}

// A player who owns the booster needs no sample of it.
void BoosterRegenerator::OnInventoryHandler(const InventoryEvent& event) {
  if (event.proto_id != booster_conf.id && !IsUpgrade(event.proto_id)) return;
  // Add clamps to the maximum: when an upgrade lifts it from 3 to 5 with 3 uses left, there are 5
  // afterwards, not 8.
  if (event.op == InventoryOp::Added) Maximize();
  if (booster_conf.sampler == 0 || inventory.GetTotalAmount(booster_conf.sampler) <= 0) return;
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEvent<EventBoostersRegenPeriodic>(),
                                   [&] { inventory.SetTotalAmount(booster_conf.sampler, 0); });
}

BoostersRegenerator::BoostersRegenerator(Configs& configs, IInventory& inventory,
                                         const std::function<std::uint32_t()>& GetTimeStamp) {
  configs.Foreach<M3ConfAccumulativeBooster>([&](const M3ConfAccumulativeBooster& conf) {
    // Held by pointer, since the inventory handler has captured the address and a growing list
    // must not change it.
    list.push_back(std::make_unique<BoosterRegenerator>(conf, inventory, GetTimeStamp));
  });
}

BoosterRegenerator* BoostersRegenerator::GetBoosterRegenerator(std::uint32_t proto_id) const {
  for (const auto& regenerator : list)
    if (regenerator->booster_conf.id == proto_id) return regenerator.get();
  return nullptr;
}

void BoostersRegenerator::Update() {
  for (const auto& regenerator : list) regenerator->Update();
}

void BoostersRegenerator::Load(DataGame& state) {
  for (const auto& regenerator : list) regenerator->Load(state);
}

void BoostersRegenerator::Save(DataGame& state) {
  for (const auto& regenerator : list) regenerator->Save(state);
}

}  // namespace game
