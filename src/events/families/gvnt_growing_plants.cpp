/*
 * Grows plants in pots whose status, plant kind and stage start time are held by hub.manufactory,
 * so the class has no copy of them to keep in step. PlantSeed spends seeds and starts a plant,
 * Tick moves it through its stages by the clock, and PickFlower pays out and frees the pot. Seeds,
 * the picked resource and decor go through hub.inventory, and the waiting times for videos through
 * hub.limits. At the end TryGetFinalRewards must bring growth up to date first, then empty the
 * pots, and convert what is left to money last.
 */
#include "events/families/gvnt_growing_plants.h"

#include <algorithm>
#include <cmath>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "core/random_sources.h"
#include "engine/base/error.h"
#include "events/families/currency_offers.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "progression/manufactory.h"
#include "progression/rewards/random_reward_generator.h"
#include "records/analytics/ab_tests.h"
#include "records/analytics/live_event_events.h"
#include "records/enum_names.h"
#include "records/progression/items.h"
#include "save/configs.h"

namespace game {
namespace {

// The values are unsigned, so a plain subtraction would wrap: 5 - 8 would give 4294967293. Here it
// gives 0.
std::uint32_t DiffTime(std::uint32_t total, std::uint32_t elapsed) {
  return total > elapsed ? total - elapsed : 0;
}

// The cooldown belongs to the place in the garden and not to the event, which is why PotRemove has
// to clear it.
LimitId AdCooldown(PotId pot) {
  return {EnumLimit::gvnt_ad_boost_pot_cooldown, pot};
}

// This one is keyed by the event's id and shared by its pots, so it outlasts RemovePots and
// DoRemoteRemove clears it separately.
LimitId AdFirstTime(const GvntBase& gvnt) {
  return {EnumLimit::gvnt_ad_boost_pot_first_time, gvnt.info.id};
}

}  // namespace

GvntGrowingPlantsBase::GvntGrowingPlantsBase(GvntHub& hub, const GvntInfo& info, const ConfGvntGrowingPlants& config)
    : GvntCollectingM3MarkerBase(hub, info, config), config(config) {
  // The pots come before the subscription, so adding them here raises no OnPotStatusChanged on
  // this object.
  AddInitialPots();
  on_machine = hub.manufactory->OnMachineStatusChanged.Subscribe([this](std::uint32_t machine) {
    OnPotStatusChanged({std::int32_t(machine & 0x0FFFFFFF), this->config.machine_tag});
  });
}

// The garden

void GvntGrowingPlantsBase::AddInitialPots() {
  // A pot that is already registered is left alone: DoPotAdd would set it to Empty and lose the
  // plant in it.
  for (std::uint32_t i = 0; i < config.start_planted_pots; ++i)
    if (const PotId pot = GetPotIdByIndex(std::int32_t(i)); !PotExists(pot)) DoPotAdd(pot);
}

void GvntGrowingPlantsBase::DoPotAdd(PotId pot) {
  // The machine is registered first, so that there is something to hold the status.
  hub.manufactory->RegisterMachine(pot);
  SetPotStatus(pot, EnumGvntPotStatus::Empty);
}

void GvntGrowingPlantsBase::PotRemove(PotId pot) {
  hub.manufactory->UnregisterMachine(pot);
  hub.limits->Remove(AdCooldown(pot));
}

// Goes over the places up to max_pots, not just the initial ones, so that pots the player has
// bought go too.
void GvntGrowingPlantsBase::RemovePots() {
  for (std::uint32_t i = 0; i < config.max_pots; ++i) PotRemove(GetPotIdByIndex(std::int32_t(i)));
}

// What the last garden has left goes now, if it was taken off the servers' list before its end.
void GvntGrowingPlantsBase::OnStart() {
  RemovePots();
  AddInitialPots();
}

// One answer of the servers may leave out an event that goes on.
void GvntGrowingPlantsBase::DoRemoteRemove() {
  const bool goes_on = !GvntExtensions::IsFinished(*this) && info.ftime > hub.GetServerTime();
  // Pots are known by place and machine_tag, not by event. With a successor that has the same tag,
  // RemovePots would take that event's garden away.
  if (goes_on || GvntExtensions::HasSuccessor(*this)) return;
  RemovePots();
  hub.limits->Remove(AdFirstTime(*this));
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntForceRemoved>(*this));
  hub.inventory->SetTotalAmount(config.plant_resource, 0);
  hub.inventory->SetTotalAmount(config.collection_currency, 0);
  GameAnalytics::EventCommit();
}

// Places without a pot are skipped before the test runs, so a test may read the status without
// asking whether the pot exists. A garden with no pots gives false.
template <class Test>
bool GvntGrowingPlantsBase::AnyPot(Test test) const {
  for (std::uint32_t i = 0; i < config.max_pots; ++i)
    if (const PotId pot = GetPotIdByIndex(std::int32_t(i)); PotExists(pot) && test(pot)) return true;
  return false;
}

bool GvntGrowingPlantsBase::PotExists(PotId pot) const {
  return hub.manufactory->MachineRegistered(pot);
}

// A ripe flower that nobody has picked counts as pending too, since just Empty is left out.
bool GvntGrowingPlantsBase::HasPendingProduction() const {
  return AnyPot([this](PotId pot) { return GetPotStatus(pot) != EnumGvntPotStatus::Empty; });
}

bool GvntGrowingPlantsBase::HasEmptyPots() const {
  return AnyPot([this](PotId pot) { return GetPotStatus(pot) == EnumGvntPotStatus::Empty; });
}

bool GvntGrowingPlantsBase::CanPlantSeed() const {
  return HasEmptyPots() && hub.inventory->Has(config.collection_currency, config.plant_seed_cost);
}

// The comparison is strict: a pot whose stage began exactly at `since` is not new.
bool GvntGrowingPlantsBase::NewPotsExistsWithStatus(EnumGvntPotStatus status, std::uint32_t since) const {
  return AnyPot([=, this](PotId pot) { return GetPotStatus(pot) == status && GetPotTimeStamp(pot) > since; });
}

// One unit is enough, even if a seed costs more, because TryGetFinalRewards can still turn it into
// money.
bool GvntGrowingPlantsBase::HasResourcesToSpend() const {
  return hub.inventory->Has(config.collection_currency, 1) || hub.inventory->Has(config.plant_resource, 1);
}

// What is ripe when the event is over is picked for the player, who may have stayed away.
bool GvntGrowingPlantsBase::TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) {
  // Growth is settled before anything is dug up. Otherwise a plant that ripened since the last
  // Tick would be given back as seeds instead of being picked.
  Tick();
  for (std::uint32_t i = 0; i < config.max_pots; ++i) {
    const PotId pot = GetPotIdByIndex(std::int32_t(i));
    // The two calls exclude each other: DigUp acts on Planted and Bud and leaves the pot Empty,
    // PickFlower acts on Flower. An empty place passes through both unchanged.
    DigUp(pot);
    PickFlower(pot);
  }
  GvntBase::TryGetFinalRewards(rewards, converted);
  // Comes after the loop, because DigUp adds seeds and PickFlower adds the plant resource, and
  // both are to be converted here.
  ConvertToMoney(
      hub, {{config.plant_resource, config.plant_to_money_k}, {config.collection_currency, config.currency_to_money_k}},
      rewards, converted);
  return !rewards.empty();
}

// Growing

void GvntGrowingPlantsBase::Tick() {
  // The time is read once, so that the pots are all judged by the same moment.
  const std::uint32_t now = hub.GetTime();
  for (std::uint32_t i = 0; i < config.max_pots; ++i) TickPot(GetPotIdByIndex(std::int32_t(i)), now);
}

// TickPot may pass both growing stages at once: time that the first doesn't need counts for the next. A plant whose
// kind an update has removed turns into another one. One that was planted while the clock was ahead grows from now on.
void GvntGrowingPlantsBase::TickPot(PotId pot, std::uint32_t now) {
  const EnumGvntPotStatus before = GetPotStatus(pot);
  if (!PotExists(pot) || before == EnumGvntPotStatus::Empty) return;
  // Must come before the durations are read: an unknown kind has a duration of 0 and would ripen
  // at once. The plant keeps its stage.
  if (!GetPotFlowerConfig(pot)) hub.manufactory->SetResultType(pot, std::uint32_t(PickRandomFlower()));
  // Without this the elapsed time would stay 0 until the clock caught up with the stamp, and the
  // plant would stand still.
  if (GetPotTimeStamp(pot) > now) SetPotStatus(pot, before, now);
  EnumGvntPotStatus status = before;
  std::uint32_t elapsed = GetPotStatusElapsedSeconds(pot, now);
  // Two rounds cover Planted to Bud and Bud to Flower. With 60 s to bud and 100 s to flower, a
  // seed planted at 1000 and looked at at 1200 has 200 s elapsed, 140 left after the first round
  // and 40 after the second.
  for (int stage = 0; stage < 2; ++stage) {
    // The status is tested on its own because a stage that doesn't grow has duration 0, which any
    // elapsed time reaches. A Flower would otherwise move on by itself.
    const bool grows = status == EnumGvntPotStatus::Planted || status == EnumGvntPotStatus::Bud;
    const std::uint32_t duration = GetPotStatusGrowSeconds(status, GetPotFlower(pot));
    if (!grows || elapsed < duration) break;
    status = GetStageAfter(status);
    elapsed -= duration;
  }
  // The stamp is when the stage really began, not when it was noticed: 1200 - 40 = 1160 in the
  // example above, which is 1000 + 60 + 100. Stamping `now` would lose the time carried over.
  if (status != before) SetPotStatus(pot, status, now - elapsed);
}

EnumGvntPotStatus GvntGrowingPlantsBase::GetPotStatus(PotId pot) const {
  return EnumGvntPotStatus(hub.manufactory->GetStatus(pot));
}

EnumGvntFlower GvntGrowingPlantsBase::GetPotFlower(PotId pot) const {
  return EnumGvntFlower(hub.manufactory->GetResultType(pot));
}

std::uint32_t GvntGrowingPlantsBase::GetPotTimeStamp(PotId pot) const {
  return hub.manufactory->GetStartTime(pot);
}

void GvntGrowingPlantsBase::SetPotStatus(PotId pot, EnumGvntPotStatus status, std::uint32_t stamp) {
  hub.manufactory->SetStatus(pot, std::uint8_t(status), stamp);
}

void GvntGrowingPlantsBase::SetPotStatus(PotId pot, EnumGvntPotStatus status) {
  SetPotStatus(pot, status, hub.GetTime());
}

// The result points into config.plants and is null for a kind that is not listed. Of several rows
// for one kind it is the first, so that row's times and price count.
const ConfGvntGrowingPlantsFlower* GvntGrowingPlantsBase::GetFlowerConfig(EnumGvntFlower flower) const {
  const auto found = std::ranges::find(config.plants, flower, &ConfGvntGrowingPlantsFlower::type);
  return found == config.plants.end() ? nullptr : &*found;
}

// The order of stages comes from config.pot_stages and not from the enum's numbers. A status
// without a row there throws.
EnumGvntPotStatus GvntGrowingPlantsBase::GetStageAfter(EnumGvntPotStatus status) const {
  const auto found = std::ranges::find(config.pot_stages, status, &ConfGvntGrowingPlantsPotStage::status);
  if (found == config.pot_stages.end())
    throw Error("Unknown stage for status: " + std::string(ToEnumName<EnumGvntPotStatus>(std::int32_t(status))));
  return found->next;
}

// Gives the length of one stage, and 0 for a status that doesn't grow as well as for an unknown
// kind. TickPot has to tell these cases apart itself.
std::uint32_t GvntGrowingPlantsBase::GetPotStatusGrowSeconds(EnumGvntPotStatus status, EnumGvntFlower flower) const {
  const ConfGvntGrowingPlantsFlower* const conf = GetFlowerConfig(flower);
  if (!conf) return 0;
  if (status == EnumGvntPotStatus::Bud) return conf->to_flower_time;
  return status == EnumGvntPotStatus::Planted ? conf->to_bud_time : 0;
}

std::uint32_t GvntGrowingPlantsBase::GetPotStatusElapsedSeconds(PotId pot, std::uint32_t now) const {
  return DiffTime(now, GetPotTimeStamp(pot));
}

std::uint32_t GvntGrowingPlantsBase::GetPotTotalGrowSeconds(PotId pot) const {
  const ConfGvntGrowingPlantsFlower* const flower = GetPotFlowerConfig(pot);
  return flower ? flower->to_bud_time + flower->to_flower_time : 0;
}

// The stamp covers the current stage alone, so a Bud adds the whole first stage. With 60 s to bud
// and 100 s to flower, a Bud that is 30 s old has 90 s behind it, and GetPotGrowLeftSeconds gives
// 160 - 90 = 70.
std::uint32_t GvntGrowingPlantsBase::GetPotTotalElapsedSeconds(PotId pot) const {
  const ConfGvntGrowingPlantsFlower* const flower = GetPotFlowerConfig(pot);
  const EnumGvntPotStatus status = GetPotStatus(pot);
  if (!flower || (status != EnumGvntPotStatus::Bud && status != EnumGvntPotStatus::Planted)) return 0;
  const std::uint32_t before = status == EnumGvntPotStatus::Bud ? flower->to_bud_time : 0;
  return before + GetPotStatusElapsedSeconds(pot, hub.GetTime());
}

// Between two Ticks a plant may be past its total time. DiffTime then gives 0.
std::uint32_t GvntGrowingPlantsBase::GetPotGrowLeftSeconds(PotId pot) const {
  return DiffTime(GetPotTotalGrowSeconds(pot), GetPotTotalElapsedSeconds(pot));
}

// Actions of the player

PotAddError GvntGrowingPlantsBase::PotAdd(PotId pot) {
  if (PotExists(pot)) return PotAddError::InvalidState;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntPotAdd>(*this);
  event.slot_index = pot.idx;
  GameAnalytics::EventBegin(event);
  const bool is_paid = hub.inventory->Spend(EnumStock::MONEY, GetPotMoneyCost(pot));
  if (is_paid) DoPotAdd(pot);
  GameAnalytics::EventCommit();
  return is_paid ? PotAddError::None : PotAddError::NotEnoughMoney;
}

PlantError GvntGrowingPlantsBase::PlantSeed(PotId pot) {
  if (GetPotStatus(pot) != EnumGvntPotStatus::Empty) return PlantError::InvalidState;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntStartGrowth>(*this));
  if (!hub.inventory->Spend(config.collection_currency, config.plant_seed_cost)) {
    // The event was begun before the payment so that the spending falls inside it. A planting that
    // is refused must not leave it pending.
    GameAnalytics::DiscardPendingEvent();
    return PlantError::NotEnoughSeeds;
  }
  GameAnalytics::EventCommit();
  // The kind is set before the status, so the pot is not Planted while it still has the kind of
  // its last plant.
  hub.manufactory->SetResultType(pot, std::uint32_t(PickRandomFlower()));
  NextPotStatus(pot);
  return PlantError::None;
}

EnumGvntFlower GvntGrowingPlantsBase::PickRandomFlower() const {
  return config.plants.at(std::size_t(EngineRandom().GetRandomRange(0, std::int32_t(config.plants.size())))).type;
}

InstantToFlowerError GvntGrowingPlantsBase::InstantToFlower(PotId pot) {
  const EnumGvntPotStatus status = GetPotStatus(pot);
  if (status != EnumGvntPotStatus::Planted && status != EnumGvntPotStatus::Bud)
    return InstantToFlowerError::InvalidState;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntInstantGrowth>(*this));
  const bool is_paid = hub.inventory->Spend(EnumStock::MONEY, GetToFlowerInstantCost(pot));
  // Goes straight to Flower and skips Bud, with a new stamp. The price is worked out before this,
  // while the status still tells how far the plant has grown.
  if (is_paid) SetPotStatus(pot, EnumGvntPotStatus::Flower);
  GameAnalytics::EventCommit();
  return is_paid ? InstantToFlowerError::None : InstantToFlowerError::NotEnoughMoney;
}

PickResult GvntGrowingPlantsBase::PickFlower(PotId pot) {
  if (GetPotStatus(pot) != EnumGvntPotStatus::Flower) return {PickError::InvalidState, {}};
  // The reward depends on the kind of plant and must be generated while the pot still holds it,
  // before NextPotStatus.
  PickResult result{PickError::None, TryGeneratePickReward(pot)};
  if (result.reward) {
    const std::uint32_t decor = result.reward->card.decor_id;
    // Asked before Add: afterwards the player would own the decor and it would not count as new.
    if (!hub.inventory->Has(decor, 1)) TrackNewReward(decor);
    GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntClaimGrowth>(*this));
    hub.inventory->Add(decor, 1);
    hub.inventory->Add(config.plant_resource, result.reward->total_flowers);
    GameAnalytics::EventCommit();
  }
  // The pot moves on even when there was no reward, so a flower that gives nothing can't block its
  // place. The result then has PickError::None and an empty reward.
  NextPotStatus(pot);
  return result;
}

// DigUp gives the seeds of a plant back that has no time left to grow.
void GvntGrowingPlantsBase::DigUp(PotId pot) {
  const EnumGvntPotStatus status = GetPotStatus(pot);
  if (status != EnumGvntPotStatus::Planted && status != EnumGvntPotStatus::Bud) return;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntClaimGrowth>(*this));
  hub.inventory->Add(config.collection_currency, config.plant_seed_cost);
  GameAnalytics::EventCommit();
  // Sets Empty directly. NextPotStatus would take the stage that follows in config.pot_stages,
  // which is the way to grow on.
  SetPotStatus(pot, EnumGvntPotStatus::Empty);
}

// The first kind of this flower that gives anything decides. It gives a card of the event's shop, and the first one if
// an update has taken its own away.
std::optional<PickReward> GvntGrowingPlantsBase::TryGeneratePickReward(PotId pot) const {
  for (const ConfGvntGrowingPlantsFlower& flower : config.plants) {
    if (flower.type != GetPotFlower(pot)) continue;
    const SettledItems items = RandomRewardGenerator::Generate(flower.reward);
    if (items.empty()) continue;
    const auto& cards = hub.configs->Get<ConfGvntDecorShop>(config.rewards).shop_cards;
    const auto is_there = [this](const ConfGvntShopCard& card) {
      return hub.configs->Find<ProtoFestiveDecor>(card.decor_id) != nullptr;
    };
    // Just the first generated item chooses the card, and its amount is not used. The reward is
    // one decor plus flowers: a card of level 3 with a flowers_reward of 5 gives 8.
    auto card = std::ranges::find(cards, items.front().proto_id, &ConfGvntShopCard::decor_id);
    if (card == cards.end() || !is_there(*card)) card = std::ranges::find_if(cards, is_there);
    if (card == cards.end()) return {};
    return PickReward{*card, card->level + flower.flowers_reward};
  }
  return {};
}

// Prices

std::uint32_t GvntGrowingPlantsBase::GetPotMoneyCost(PotId pot) const {
  // Rows count pots from 1 and places from 0, so place 2 looks for n = 3. A row with n = 0 or -1
  // is the price for places without a row of their own. If that is missing too, it throws.
  const auto& costs = config.pot_money_costs;
  auto row = std::ranges::find(costs, pot.idx + 1, &ConfGvntGrowingPlantsPotCost::n);
  if (row == costs.end())
    row = std::ranges::find_if(costs, [](const auto& cost) { return cost.n == 0 || cost.n == -1; });
  if (row == costs.end()) throw Error("Pot cost not found for idx " + std::to_string(pot.idx));
  return ApplyABTestMultiplier(row->cost);
}

// Pots are offered in order, each after the one before it. Place 0 has none before it, so it is
// never for sale.
bool GvntGrowingPlantsBase::IsPotForSale(PotId pot) const {
  return !PotExists(pot) && PreviousPotExists(pot) && !GvntExtensions::IsFinishedOrTimedOut(*this);
}

std::uint32_t GvntGrowingPlantsBase::ApplyABTestMultiplier(std::uint32_t cost) const {
  constexpr std::string_view TEST = "@ab_tests/gvnt_production_cost";
  const auto* const test = hub.configs->Find<ConfABTestGvntProductionCost>(TEST);
  const std::int32_t group = test ? hub.ab_testing->GetGroupFromConf(TEST) : -1;
  // `test` may be null, but then the group is -1 and the check stops before it is used. A group
  // beyond the list pays the plain cost.
  const bool is_in_group = group >= 0 && std::size_t(group) < test->multipliers.size();
  // Rounds up: a multiplier of 0.5 makes 13 of a cost of 25.
  return is_in_group ? std::uint32_t(std::ceil(test->multipliers[std::size_t(group)] * float(cost))) : cost;
}

// Falls step by step, to just above the share that is still to grow.
std::uint32_t GvntGrowingPlantsBase::GetToFlowerInstantCost(PotId pot) const {
  const ConfGvntGrowingPlantsFlower* const flower = GetPotFlowerConfig(pot);
  if (!flower) return 0;
  const std::uint32_t total = GetPotTotalGrowSeconds(pot), elapsed = GetPotTotalElapsedSeconds(pot);
  // Signed and 64 bits wide, because the last step may take the price below 0.
  const auto cost = std::int64_t{flower->to_flower_money_cost}, step = std::int64_t{config.to_plant_time_discount_step};
  // A total of 0 would divide by zero and a step of 0 would never end the loop. Both give the full
  // cost, as does a plant that has just been planted.
  if (total == 0 || elapsed == 0 || step == 0) return std::uint32_t(cost);
  const auto target = std::int64_t((1 - float(std::min(total, elapsed)) / float(total)) * float(cost));
  // Goes down to the target or below and then one step back up. With cost 100, step 10 and half
  // the time gone, the target is 50, the loop stops at 50 and the price is 60. When the time is up
  // the target is 0 and the price is 10.
  std::int64_t price = cost;
  while (price > 0 && target < price) price -= step;
  return std::uint32_t(price + step);
}

// Videos

bool GvntGrowingPlantsBase::HasAdTimeBoostEverUsed() const {
  return hub.limits->IsMax(AdFirstTime(*this));
}

// A full limit is no obstacle once its time has run out, so both are asked.
bool GvntGrowingPlantsBase::AdTimeBoostIsAvailable(PotId pot) const {
  return !hub.limits->IsMax(AdCooldown(pot)) || GetAdRemainigTimeForTimeBoost(pot) == 0;
}

std::uint32_t GvntGrowingPlantsBase::GetAdRemainigTimeForTimeBoost(PotId pot) const {
  return hub.limits->GetSecondsBeforeExpired(AdCooldown(pot), hub.GetTime());
}

// One `now` serves both limits. Stages are not worked out here: that is left to the next Tick.
void GvntGrowingPlantsBase::AdTimeBoost(PotId pot) {
  const std::uint32_t now = hub.GetTime();
  hub.manufactory->BoostProductionTime(pot, config.ad_seconds_boost);
  hub.limits->Inc(AdCooldown(pot), now);
  hub.limits->IncIfNotMax(AdFirstTime(*this), now);
}

}  // namespace game
