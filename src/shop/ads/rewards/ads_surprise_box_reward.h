// A box on the board that fills with the bombs that the player makes, and opens for a video.
#pragma once

#include <memory>

#include "common/settled_items.h"
#include "records/match3/board_enums.h"
#include "shop/ads/rewards/ads_progressive_reward.h"

namespace game {

class M3Chip;
struct ConfAdSurpriseBoxSettings;
struct ProtoTutorial;

class AdsSurpriseBoxReward final : public AdsProgressiveReward {
 public:
  static std::unique_ptr<AdsSurpriseBoxReward> Create(Environment environment);
  explicit AdsSurpriseBoxReward(Environment environment);

  EnumAdPlacement GetAdsPlacement() const override { return EnumAdPlacement::AdSurpriseBox; }
  SettledItems GenerateReward() override;
  bool IsDisabledByABTest() const override { return GetABGroupIndex() > 0; }
  bool HasReward() const override;

  bool TryConsiderNewChip(const M3Chip& chip, M3SourceSpawn source);  // whether it counts
  bool IsChipMatch(const M3Chip& chip) const;
  static bool IsSpawnSourceMatch(M3SourceSpawn source);
  const ProtoTutorial* GetTutorialProto() const { return tutorial_conf; }

  const ConfAdSurpriseBoxSettings& ad_conf;
  const ProtoTutorial* const tutorial_conf;

 private:
  static constexpr M3SourceSpawn ALLOWED_M3_CHIPS_SPAWN_SOURCES[] = {M3SourceSpawn::from_replace};
};

}  // namespace game
