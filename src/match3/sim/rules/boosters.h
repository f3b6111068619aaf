// The boosters of one level: which there are, how many of each the player holds, what applying one does, and when
// it is charged.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/object.h"
#include "match3/sim/board/pos.h"
#include "match3/sim/rules/booster.h"
#include "match3/sim/rules/super_rainbow.h"

namespace game {

class M3IBoostersInventory;
class M3IConfRepo;
class M3Sim;
struct ConfShopItemBooster;
struct ItemAmount;

class M3Boosters : public Object {
 public:
  using UsingCb = std::function<bool(M3Pos, M3Pos)>;
  using ActivationCb = std::function<void()>;
  using Ids = std::vector<std::uint32_t>;

  M3Boosters(const M3IConfRepo& conf_repo, std::shared_ptr<M3IBoostersInventory> inventory);
  ~M3Boosters() override;

  void Init(const Ids& start_conf_boosters, const Ids& instant_conf_boosters, const Ids& extra_moves,
            std::uint32_t super_rainbow_id);
  M3Booster Create(std::uint32_t id, bool is_burning, bool is_winstreak) const;
  void DeclareUsing(std::uint32_t id, UsingCb cb);
  void DeclareActivation(std::uint32_t id, ActivationCb cb);

  // The first that fits, or M3Booster::None.
  M3Booster Find(M3BoosterType type) const;
  M3Booster Find(std::uint32_t id) const;
  M3Booster FindSimple(std::uint32_t id) const;  // the ordinary booster whose burning variant is id
  bool IsActiveBooster(M3BoosterType type) const;
  bool IsLocked(const M3Booster& booster) const;
  bool IsTemporary(const M3Booster& booster) const;
  std::vector<M3Booster> GetTemporaryBoosters() const;

  bool HasInfinityAtLevel(std::uint32_t proto_id, std::uint32_t level) const;
  const ConfShopItemBooster* GetOffer(std::uint32_t id) const;
  void AddTemporary(const M3Booster& booster);
  void RemoveTemporary(const M3Booster& booster);
  void DelInfinityAtLevel(std::uint32_t level);
  void AddVictorious(std::uint32_t id, std::int64_t amount);
  void AddBurning(std::uint32_t id, std::int64_t amount);
  void AddWinstreak(std::uint32_t id, std::int64_t amount);
  std::int64_t GetAmountBurning(std::uint32_t id) const;
  std::int64_t GetAmountWinstreak(std::uint32_t id) const;
  std::int64_t GetAmountBonuses(std::uint32_t id) const;

  void ActivateStartBooster(M3BoosterType type);
  void ActivateInstantBooster(std::uint32_t id);
  bool TryApply(std::uint32_t id, M3Pos pos1, M3Pos pos2, std::uint32_t level);
  void DeactivateBoosters();

  // A starting booster waits in the pending list and is charged when the next turn begins; others at once.
  bool Spend(const M3Booster& booster, std::uint32_t level);
  void SpendPendingList(std::uint32_t level);
  void SpendTemporaryBoosters(std::uint32_t level);
  void SpendSuperRainbow(std::uint32_t level);
  void MoveToTemporaryStorageBurning();
  void RemoveTemporaryBoosters();
  void SaveVictoriousBoosters();
  void MarkAsSpent(std::uint32_t booster_id) { spent_boosters.push_back(booster_id); }
  bool IsAlreadySpent(std::uint32_t booster_id) const;
  void ResetSpentBoosters() { spent_boosters.clear(); }
  void Update();  // asks for every amount again
  bool TryBuy(const ConfShopItemBooster& offer);

  // Start booster targets are where the level start put its boosters: kept between boards until somebody takes them.
  static void SaveStartBoosterTarget(std::uint32_t chip_type, M3Pos pos);
  static bool TryGetStartBoosterTarget(std::uint32_t chip_type, M3Pos& pos);
  static bool TryGetStartBoosterTarget(M3BoosterType type, M3Pos& pos1, M3Pos& pos2);
  static void ResetStartBoosterTargets() { start_booster_targets.clear(); }
  static int GetNeedAmountSlots(const M3Sim& m3, std::uint32_t id);

  bool TryApplySuperRainbow();

  // While false, burning and win-streak boosters count for nothing.
  bool can_use_burning_boosters() const { return can_use_burning_boosters_; }
  void set_can_use_burning_boosters(bool can) { can_use_burning_boosters_ = can; }

  // Shared with the level start that brought them.
  std::shared_ptr<Ids> start_boosters = std::make_shared<Ids>();
  std::shared_ptr<std::vector<ItemAmount>> bonuses;

  std::vector<M3Booster> all;
  std::vector<M3Booster> active;
  std::optional<M3BoosterSuperRainbow> super_rainbow;

 private:
  bool HasAmount(const M3Booster& booster, std::uint32_t level) const;
  bool IsOff(const M3Booster& booster) const {
    return (booster.is_burning || booster.is_winstreak) && !can_use_burning_boosters_;
  }

  static std::unordered_map<std::uint32_t, M3Pos> start_booster_targets;

  const M3IConfRepo& conf_repo;
  std::shared_ptr<M3IBoostersInventory> inventory;
  std::unordered_map<std::uint32_t, UsingCb> using_decls;
  std::unordered_map<std::uint32_t, ActivationCb> activation_decls;
  std::vector<M3Booster> pending_save_list;
  Ids spent_boosters;  // starting boosters already charged in this level
  bool can_use_burning_boosters_ = true;
};

}  // namespace game
