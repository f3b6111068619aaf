// GvntGrowingPlantsBase has a garden: the currency won in levels is seed for its pots, plants grow while time passes,
// and a picked flower gives decor and a second resource. The pots are machines of the manufactory.
#pragma once

#include <cstdint>
#include <optional>

#include "common/settled_items.h"
#include "events/families/gvnt_collecting_m3_marker.h"
#include "records/events/rewards.h"

namespace game {

enum class PotAddError : std::int32_t { None = 0, NotEnoughMoney = 1, InvalidState = 2 };
enum class PlantError : std::int32_t { None = 0, NotEnoughSeeds = 1, InvalidState = 2 };
enum class InstantToFlowerError : std::int32_t { None = 0, InvalidState = 2, NotEnoughMoney = 3 };
enum class PickError : std::int32_t { None = 0, InvalidState = 2 };

struct PickReward {
  ConfGvntShopCard card;
  std::uint32_t total_flowers = 0;
};
struct PickResult {
  PickError err = PickError::None;
  std::optional<PickReward> reward;
};

// PotId is a place in the garden. It converts to the number of the place's machine.
struct PotId {
  operator std::uint32_t() const { return (std::uint32_t(machine_tag) & 0xFF) << 24 | std::uint32_t(idx); }
  bool operator==(const PotId&) const = default;
  std::string ToString() const { return "IDX " + std::to_string(idx); }

  std::int32_t idx = 0;
  EnumMachineTag machine_tag{};
};

class GvntGrowingPlantsBase final : public GvntCollectingM3MarkerBase {
 public:
  GvntGrowingPlantsBase(GvntHub& hub, const GvntInfo& info, const ConfGvntGrowingPlants& config);

  // Actions of the player
  PotAddError PotAdd(PotId pot);
  PlantError PlantSeed(PotId pot);
  InstantToFlowerError InstantToFlower(PotId pot);
  PickResult PickFlower(PotId pot);
  void AdTimeBoost(PotId pot);  // has watched a video

  // The garden
  PotId GetPotIdByIndex(std::int32_t index) const { return {index, config.machine_tag}; }
  bool PotExists(PotId pot) const;
  bool PreviousPotExists(PotId pot) const { return pot.idx > 0 && PotExists(GetPotIdByIndex(pot.idx - 1)); }
  bool IsPotForSale(PotId pot) const;  // the first that the player lacks, while the event runs
  bool HasPendingProduction() const;
  bool HasEmptyPots() const;
  bool CanPlantSeed() const;
  bool NewPotsExistsWithStatus(EnumGvntPotStatus status, std::uint32_t since) const;

  // State of a single pot
  EnumGvntPotStatus GetPotStatus(PotId pot) const;
  EnumGvntFlower GetPotFlower(PotId pot) const;
  const ConfGvntGrowingPlantsFlower* GetPotFlowerConfig(PotId pot) const { return GetFlowerConfig(GetPotFlower(pot)); }
  std::uint32_t GetPotTimeStamp(PotId pot) const;  // when its stage began
  std::uint32_t GetPotMoneyCost(PotId pot) const;
  std::uint32_t GetToFlowerInstantCost(PotId pot) const;  // the less, the more it has grown
  std::uint32_t GetPotTotalGrowSeconds(PotId pot) const;
  std::uint32_t GetPotTotalElapsedSeconds(PotId pot) const;
  std::uint32_t GetPotGrowLeftSeconds(PotId pot) const;
  std::uint32_t GetPotStatusGrowSeconds(EnumGvntPotStatus status, EnumGvntFlower flower) const;
  std::uint32_t GetPotStatusElapsedSeconds(PotId pot, std::uint32_t now) const;
  bool HasAdTimeBoostEverUsed() const;
  bool AdTimeBoostIsAvailable(PotId pot) const;
  std::uint32_t GetAdRemainigTimeForTimeBoost(PotId pot) const;

  EnumStock GetPlantResource() const { return config.plant_resource; }
  EnumStock GetSeedResource() const { return config.collection_currency; }
  EnumStock GetScoreCurrency() const override { return config.plant_resource; }

  void Tick() override;
  bool NeedConfirmEnding() const override { return HasResourcesToSpend() || HasPendingProduction(); }
  bool HasResourcesToSpend() const override;
  bool TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) override;

  const ConfGvntGrowingPlants& config;
  Event<PotId> OnPotStatusChanged;

 private:
  void OnRemoteSync(const GvntInfo&) override { Tick(); }  // what has grown while the player was away
  void DoRemoteRemove() override;

  template <class Test>
  bool AnyPot(Test test) const;  // of those that exist
  void OnStart() override;
  void AddInitialPots();
  void RemovePots();
  void DoPotAdd(PotId pot);
  void PotRemove(PotId pot);
  void TickPot(PotId pot, std::uint32_t now);
  void DigUp(PotId pot);
  void SetPotStatus(PotId pot, EnumGvntPotStatus status, std::uint32_t stamp);
  void SetPotStatus(PotId pot, EnumGvntPotStatus status);  // as of now
  void NextPotStatus(PotId pot) { SetPotStatus(pot, GetStageAfter(GetPotStatus(pot))); }
  std::optional<PickReward> TryGeneratePickReward(PotId pot) const;
  EnumGvntFlower PickRandomFlower() const;

  const ConfGvntGrowingPlantsFlower* GetFlowerConfig(EnumGvntFlower flower) const;
  EnumGvntPotStatus GetStageAfter(EnumGvntPotStatus status) const;
  std::uint32_t ApplyABTestMultiplier(std::uint32_t cost) const;

  Subscription on_machine;
};

}  // namespace game
