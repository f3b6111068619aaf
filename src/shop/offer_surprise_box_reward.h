// A box that fills on the board with the bombs that the player makes, and starts its special offer when it is full.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "progression/inventory/limits.h"

namespace game {

class Configs;
class M3Chip;
class SpecialOffersManager;
struct ConfSpecialOffer;
struct ConfSpecialOffersSurpriseBox;
struct ProtoTutorial;
enum class M3SourceSpawn : std::int32_t;

class OfferSurpriseBoxReward {
 public:
  static std::unique_ptr<OfferSurpriseBoxReward> Create(Configs& conf, Limits& limits,
                                                        std::function<std::uint32_t()> time_getter,
                                                        const ConfSpecialOffersSurpriseBox& surprise_conf,
                                                        SpecialOffersManager& offer_manager);

  bool IsChipMatch(const M3Chip& chip) const;
  static bool IsSpawnSourceMatch(M3SourceSpawn source);
  bool TryConsiderNewChip(const M3Chip& chip, M3SourceSpawn source);  // whether it has counted

  std::uint32_t IncProgress(std::uint32_t value) { return progress.Inc(std::int32_t(value)); }
  std::uint32_t GetAmount() const { return progress.GetAmount(); }
  std::uint32_t GetTotalAmount() const { return progress.GetTotalAmount(); }
  float GetProgress() const { return GetTotalAmount() == 0 ? 0 : float(GetAmount()) / float(GetTotalAmount()); }
  bool ProgressIsReached() const { return GetProgress() == 1; }

  bool IsEnd() const;  // its offer is over, or unknown
  bool IsAvailable() const;
  bool IsUnlocked() const { return IsAvailable(); }

  const ConfSpecialOffer& GetOffer() const;
  const std::string& GetWidgetPath() const;
  const ProtoTutorial* GetTutorialProto() const { return tutorial_conf; }

  const ProtoTutorial* const tutorial_conf;

 private:
  OfferSurpriseBoxReward(Configs& conf, LimitProgressAdapter progress,
                         const ConfSpecialOffersSurpriseBox& surprise_conf, SpecialOffersManager& offer_manager);

  const ConfSpecialOffersSurpriseBox& surprise_conf;
  Configs& conf;
  LimitProgressAdapter progress;
  SpecialOffersManager& offer_manager;
};

}  // namespace game
