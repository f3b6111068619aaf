// Rewards that fill up step by step, and are paid for an advertisement or with an offer.
#pragma once

#include <cstdint>
#include <memory>

namespace game {

class M3Chip;
struct ProtoTutorial;
enum class M3SourceSpawn : std::int32_t;

// Fills on the board.
class AdsSurpriseBoxReward {
 public:
  static std::unique_ptr<AdsSurpriseBoxReward> Create() {
    return std::make_unique<AdsSurpriseBoxReward>();
  }                                                                        // stub: its record
  bool IsAvailable() const { return false; }                               // stub: an advertisement can be shown
  bool ProgressIsReached() const { return false; }                         // stub: kept in the limits
  void Destroy() {}                                                        // stub: the same
  bool IsUnlocked() const { return false; }                                // stub: its placement's limits
  float GetProgress() const { return 0; }                                  // stub: kept in the limits
  bool TryConsiderNewChip(const M3Chip&, M3SourceSpawn) { return false; }  // stub: the same

  const ProtoTutorial* tutorial_conf = nullptr;  // stub: from its record
};

// Fills with every advertisement.
class AdsVideoChestReward {
 public:
  static std::unique_ptr<AdsVideoChestReward> Create() {
    return std::make_unique<AdsVideoChestReward>();
  }                                           // stub: its record
  void Init() {}                              // stub: kept in the limits
  bool IsUnlocked() const { return false; }   // stub: its condition
  bool IsAvailable() const { return false; }  // stub: an advertisement can be shown
};

}  // namespace game
