/*
 * Builds a level's boosters from config ids, then applies, charges and recounts them against the
 * inventory. Init fills the list all, and callbacks declared per id carry out the effect on the
 * board. TryApply checks the booster, runs its callback, then charges at once or queues a starting
 * booster until SpendPendingList. Amounts in all are cached copies, so Spend and TryBuy end with
 * Update. Targets of starting boosters live in a static map shared by all instances, and taking
 * one removes it.
 */
#include "match3/sim/rules/boosters.h"

#include <algorithm>

#include "engine/base/error.h"
#include "match3/sim/rules/boosters_inventory.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/sim/sim.h"
#include "records/competitions/win_streak.h"
#include "records/shop/shop.h"

namespace game {

// Keyed by chip type, with room for one target per type. Being static, it outlives any single
// board, so leftovers stay until they are taken or reset.
std::unordered_map<std::uint32_t, M3Pos> M3Boosters::start_booster_targets;

// The repository is kept by reference and must outlive this object.
M3Boosters::M3Boosters(const M3IConfRepo& conf_repo, std::shared_ptr<M3IBoostersInventory> inventory)
    : bonuses(std::make_shared<std::vector<ItemAmount>>()), conf_repo(conf_repo), inventory(std::move(inventory)) {}

M3Boosters::~M3Boosters() = default;

// Appends to all without clearing it, so a second call would list the boosters twice.
void M3Boosters::Init(const Ids& start_conf_boosters, const Ids& instant_conf_boosters, const Ids& extra_moves,
                      std::uint32_t super_rainbow_id) {
  // An id without a record still gets an entry, with a null conf that the searches and loops below
  // step over.
  for (const Ids* ids : {&start_conf_boosters, &instant_conf_boosters, &extra_moves})
    for (std::uint32_t id : *ids) all.push_back(Create(id, false, false));
  // Walks by index because push_back may move the vector's storage. Counting down from the old
  // size also keeps the added entries out of the walk: with 11 and 12 listed and 13 as the burning
  // variant of 12, the list becomes 11, 12, 13.
  for (std::size_t i = all.size(); i-- > 0;)
    if (all[i].conf && all[i].conf->burning != 0) all.push_back(Create(all[i].conf->burning, true, false));

  if (const auto* win_streaks = conf_repo.FindConfig<ConfWinStreakList>("@winstreak/all"))
    for (std::uint32_t id : win_streaks->boosters) all.push_back(Create(id, false, true));

  // A record with no energy steps leaves super_rainbow empty, and its id is then treated like that
  // of any other booster.
  if (super_rainbow_id != 0)
    if (const auto* conf = conf_repo.FindConfig<M3ConfAccumulativeBooster>(super_rainbow_id);
        conf && !conf->max_energy.empty())
      super_rainbow.emplace(*conf);
}

M3Booster M3Boosters::Create(std::uint32_t id, bool is_burning, bool is_winstreak) const {
  return {conf_repo.FindConfig<M3ConfBooster>(id), inventory->GetTotalAmount(id), is_burning, is_winstreak};
}

// emplace keeps the first callback for an id, so a repeated declaration throws instead of silently
// replacing it.
void M3Boosters::DeclareUsing(std::uint32_t id, UsingCb cb) {
  if (!using_decls.emplace(id, std::move(cb)).second)
    throw Error("Booster " + std::to_string(id) + " has a using callback already");
}

void M3Boosters::DeclareActivation(std::uint32_t id, ActivationCb cb) {
  if (!activation_decls.emplace(id, std::move(cb)).second)
    throw Error("Booster " + std::to_string(id) + " has an activation callback already");
}

// Returns a copy, so changing the result does not touch the list. After Init ordinary entries
// stand before burning ones and those before win-streak ones, so an id listed twice yields the
// ordinary entry.
template <class Test>
static M3Booster FirstOf(const std::vector<M3Booster>& boosters, Test test) {
  for (const M3Booster& booster : boosters)
    if (booster.conf && test(*booster.conf)) return booster;
  return M3Booster::None;
}

M3Booster M3Boosters::Find(M3BoosterType type) const {
  return FirstOf(all, [&](const M3ConfBooster& conf) { return conf.type == type; });
}

M3Booster M3Boosters::Find(std::uint32_t id) const {
  return FirstOf(all, [&](const M3ConfBooster& conf) { return conf.id == id; });
}

// The id must not be 0: boosters without a burning variant hold 0 there and would match.
M3Booster M3Boosters::FindSimple(std::uint32_t id) const {
  return FirstOf(all, [&](const M3ConfBooster& conf) { return conf.burning == id; });
}

bool M3Boosters::IsActiveBooster(M3BoosterType type) const {
  return !FirstOf(active, [&](const M3ConfBooster& conf) { return conf.type == type; }).is_none();
}

// A missing booster counts as locked, which also keeps the null record from being read.
bool M3Boosters::IsLocked(const M3Booster& booster) const {
  return booster.is_none() || inventory->IsLocked(*booster.conf);
}

bool M3Boosters::IsTemporary(const M3Booster& booster) const {
  return !booster.is_none() && inventory->HasTemporary(booster.conf->id);
}

std::vector<M3Booster> M3Boosters::GetTemporaryBoosters() const {
  std::vector<M3Booster> temporary;
  for (const M3Booster& booster : all)
    if (IsTemporary(booster)) temporary.push_back(booster);
  return temporary;
}

bool M3Boosters::HasInfinityAtLevel(std::uint32_t proto_id, std::uint32_t level) const {
  return inventory->HasInfinityAtLevel(proto_id, level);
}
const ConfShopItemBooster* M3Boosters::GetOffer(std::uint32_t id) const {
  return inventory->GetOffer(id);
}
void M3Boosters::AddTemporary(const M3Booster& booster) {
  if (!booster.is_none()) inventory->AddTemporary(booster.conf->id);
}
void M3Boosters::RemoveTemporary(const M3Booster& booster) {
  if (!booster.is_none()) inventory->RemoveTemporary(booster.conf->id);
}
void M3Boosters::DelInfinityAtLevel(std::uint32_t level) {
  inventory->DelInfinityAtLevel(level);
}
// Only the inventory changes here; the amount cached in all stays as it was until Update, as with
// the two methods below.
void M3Boosters::AddVictorious(std::uint32_t id, std::int64_t amount) {
  inventory->AddVictorious(id, amount);
}
void M3Boosters::AddBurning(std::uint32_t id, std::int64_t amount) {
  inventory->AddBurning(id, amount);
}
void M3Boosters::AddWinstreak(std::uint32_t id, std::int64_t amount) {
  inventory->AddWinstreak(id, amount);
}

// Reports 0 while these boosters are not allowed but leaves the stock alone, so allowing them
// again brings the count back.
std::int64_t M3Boosters::GetAmountBurning(std::uint32_t id) const {
  return can_use_burning_boosters_ ? inventory->GetAmountBurning(id) : 0;
}

std::int64_t M3Boosters::GetAmountWinstreak(std::uint32_t id) const {
  return can_use_burning_boosters_ ? inventory->GetAmountWinstreak(id) : 0;
}

// The first entry with the id decides; amounts of repeated ids are not added up.
std::int64_t M3Boosters::GetAmountBonuses(std::uint32_t id) const {
  if (can_use_burning_boosters_)
    for (const ItemAmount& bonus : *bonuses)
      if (bonus.proto_id == id) return bonus.amount;
  return 0;
}

// Stores a copy, and a second call for the same type stores another. A type the level lacks is
// ignored.
void M3Boosters::ActivateStartBooster(M3BoosterType type) {
  if (const M3Booster booster = Find(type); !booster.is_none()) active.push_back(booster);
}

// Runs the activation callback without checking the amount or charging anything. An id with no
// callback is ignored.
void M3Boosters::ActivateInstantBooster(std::uint32_t id) {
  const M3Booster booster = Find(id);
  if (booster.is_none() || (booster.is_burning && !can_use_burning_boosters_)) return;
  if (auto decl = activation_decls.find(id); decl != activation_decls.end()) decl->second();
}

// All checks come before the callback, so a refused booster has no effect on the board. The
// callback comes before the charge, so one that returns false costs nothing.
bool M3Boosters::TryApply(std::uint32_t id, M3Pos pos1, M3Pos pos2, std::uint32_t level) {
  // The super rainbow skips the amount check and the charge here; SpendSuperRainbow charges it
  // separately.
  if (super_rainbow && super_rainbow->conf.id == id) return TryApplySuperRainbow();
  const M3Booster booster = Find(id);
  if (booster.is_none() || IsOff(booster) || IsAlreadySpent(id) || !HasAmount(booster, level)) return false;
  const auto decl = using_decls.find(id);
  if (decl == using_decls.end() || !decl->second(pos1, pos2)) return false;
  // For a booster charged at once the result is that of the charge, not only of the callback.
  if (!booster.is_starting()) return Spend(booster, level);
  // What is endless now is free, though its time may run out before the first move.
  if (!inventory->IsInfinity(id)) pending_save_list.push_back(booster);
  return true;
}

// The caller must rule out a missing booster first, since the record is read unchecked. Any single
// source is enough: a temporary booster can be used with an amount of 0.
bool M3Boosters::HasAmount(const M3Booster& booster, std::uint32_t level) const {
  const std::uint32_t id = booster.conf->id;
  return inventory->HasTemporary(id) || inventory->HasInfinityAtLevel(id, level) || GetAmountBurning(id) > 0 ||
         GetAmountWinstreak(id) > 0 || booster.amount > 0;
}

// Empties the bonuses vector in place, so whoever shares it sees it empty too. Charges waiting in
// pending_save_list are kept.
void M3Boosters::DeactivateBoosters() {
  active.clear();
  bonuses->clear();
}

// A starting booster is marked as spent only after the inventory accepted the charge, so a failed
// charge leaves it usable.
bool M3Boosters::Spend(const M3Booster& booster, std::uint32_t level) {
  if (booster.is_none() || IsOff(booster) || !inventory->Spend(booster.conf->id, 1, level)) return false;
  if (booster.is_starting()) MarkAsSpent(booster.conf->id);
  Update();
  return true;
}

// Each queued use costs one, even for the same id, because Spend does not look at the spent marks:
// two uses queued with 5 in stock leave 3. The list is emptied even if a charge fails.
void M3Boosters::SpendPendingList(std::uint32_t level) {
  for (const M3Booster& booster : pending_save_list) Spend(booster, level);
  pending_save_list.clear();
}

// Asks about each entry just before charging it. If a charge uses up the temporary booster, a
// second entry with that id stays queued as an ordinary one.
void M3Boosters::SpendTemporaryBoosters(std::uint32_t level) {
  std::vector<M3Booster> kept;
  for (const M3Booster& booster : pending_save_list) {
    if (IsTemporary(booster))
      Spend(booster, level);
    else
      kept.push_back(booster);
  }
  pending_save_list = std::move(kept);
}

void M3Boosters::SpendSuperRainbow(std::uint32_t level) {
  if (!super_rainbow) return;
  const M3ConfAccumulativeBooster& conf = super_rainbow->conf;
  inventory->Spend(conf.use_id, 1, level);
  // The booster itself is charged only when its last use is gone and no regeneration time is set.
  // With 5 uses, one charge leaves 4 and the booster stays.
  if (inventory->GetTotalAmount(conf.use_id) <= 0 && conf.regen_time == 0) inventory->Spend(conf.id, 1, level);
}

void M3Boosters::MoveToTemporaryStorageBurning() {
  if (!can_use_burning_boosters_) return;
  for (const M3Booster& booster : all) {
    if (!booster.is_burning || !booster.conf) continue;
    const M3Booster simple = FindSimple(booster.conf->id);
    // Passes 0 as the simple id when no ordinary booster names this one as its burning variant.
    inventory->MoveToTemporaryStorageBurning(booster.conf->id, simple.conf ? simple.conf->id : 0);
  }
}

void M3Boosters::RemoveTemporaryBoosters() {
  for (const M3Booster& booster : all)
    if (booster.conf) inventory->RemoveTemporary(booster.conf->id);
}

void M3Boosters::SaveVictoriousBoosters() {
  for (const M3Booster& booster : all)
    if (booster.conf) inventory->SaveVictorious(booster.conf->id);
}

// Only starting boosters are marked by Spend, and the marks last until ResetSpentBoosters.
bool M3Boosters::IsAlreadySpent(std::uint32_t booster_id) const {
  return std::find(spent_boosters.begin(), spent_boosters.end(), booster_id) != spent_boosters.end();
}

void M3Boosters::Update() {
  for (auto booster = all.rbegin(); booster != all.rend(); ++booster) {
    if (!booster->conf) continue;
    const std::uint32_t id = booster->conf->id;
    // The flags choose the source, so an id listed both as ordinary and as win-streak keeps
    // separate amounts. Disallowed burning and win-streak entries get 0.
    booster->amount = booster->is_burning     ? GetAmountBurning(id)
                      : booster->is_winstreak ? GetAmountWinstreak(id)
                                              : inventory->GetTotalAmount(id);
  }
}

// An offer for a booster outside this level is turned down before the inventory is asked to buy
// anything.
bool M3Boosters::TryBuy(const ConfShopItemBooster& offer) {
  if (Find(offer.item.proto_id).is_none() || !inventory->TryBuy(offer)) return false;
  Update();
  return true;
}

// A target still waiting for the same chip type is an error, since overwriting it would lose a
// position.
void M3Boosters::SaveStartBoosterTarget(std::uint32_t chip_type, M3Pos pos) {
  if (!start_booster_targets.emplace(chip_type, pos).second)
    throw Error("The target of starting chip " + std::to_string(chip_type) + " was saved and not taken yet");
}

// Taking a target erases it, so a second call returns false and sets pos to None.
bool M3Boosters::TryGetStartBoosterTarget(std::uint32_t chip_type, M3Pos& pos) {
  const auto target = start_booster_targets.find(chip_type);
  if (target == start_booster_targets.end()) {
    pos = M3Pos::None;
    return false;
  }
  pos = target->second;
  start_booster_targets.erase(target);
  return true;
}

bool M3Boosters::TryGetStartBoosterTarget(M3BoosterType type, M3Pos& pos1, M3Pos& pos2) {
  pos1 = pos2 = M3Pos::None;
  const auto take = [](M3Chips chip, M3Pos& pos) { return TryGetStartBoosterTarget(std::uint32_t(chip), pos); };
  switch (type) {
    case M3BoosterType::Rainbow: return take(M3Chips::rainbow, pos1);
    // The horizontal target is taken first. If only that one is saved, the result is false, yet
    // pos1 is filled and the target is gone.
    case M3BoosterType::HBBomb: return take(M3Chips::hbomb, pos1) && take(M3Chips::bbomb, pos2);
    case M3BoosterType::RocketOnField: return take(M3Chips::rocket, pos1);
    case M3BoosterType::HBomb:
    case M3BoosterType::HVBomb: return take(M3Chips::hbomb, pos1);
    case M3BoosterType::VBomb: return take(M3Chips::vbomb, pos1);
    case M3BoosterType::BBomb: return take(M3Chips::bbomb, pos1);
    case M3BoosterType::SuperRainbow: return take(M3Chips::super_rainbow, pos1);
    default: return false;
  }
}

// Agrees with the number of positions TryGetStartBoosterTarget fills: two for HBBomb, one for the
// other types listed, and 0 for an id the level lacks.
int M3Boosters::GetNeedAmountSlots(const M3Sim& m3, std::uint32_t id) {
  const M3Booster booster = m3.boosters->Find(id);
  if (booster.is_none()) return 0;
  switch (booster.conf->type) {
    case M3BoosterType::HBBomb: return 2;
    case M3BoosterType::Rainbow:
    case M3BoosterType::RocketOnField:
    case M3BoosterType::HBomb:
    case M3BoosterType::VBomb:
    case M3BoosterType::BBomb:
    case M3BoosterType::HVBomb:
    case M3BoosterType::SuperRainbow: return 1;
    default: return 0;
  }
}

bool M3Boosters::TryApplySuperRainbow() {
  if (!super_rainbow) return false;
  M3Pos pos1, pos2;
  // The result is ignored on purpose of the callback's contract: without a saved target it
  // receives None for both positions.
  TryGetStartBoosterTarget(M3BoosterType::SuperRainbow, pos1, pos2);
  const auto decl = using_decls.find(super_rainbow->conf.id);
  if (decl == using_decls.end() || !decl->second(pos1, pos2)) return false;
  // Use runs only after the callback accepted, so a refusal keeps the collected energy.
  super_rainbow->Use();
  return true;
}

}  // namespace game
