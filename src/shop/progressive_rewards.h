// Rewards that fill up step by step, and are paid for an advertisement or with an offer.
#pragma once

#include <cstdint>
#include <memory>

#include "records/offers/base.h"

namespace game {

// Fills on the board.
class AdsSurpriseBoxReward {
 public:
  static std::unique_ptr<AdsSurpriseBoxReward> Create() {
    return std::make_unique<AdsSurpriseBoxReward>();
  }                                                 // stub: its record
  bool IsAvailable() const { return false; }        // stub: an advertisement can be shown
  bool ProgressIsReached() const { return false; }  // stub: kept in the limits
  void Destroy() {}                                 // stub: the same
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

// Fills on the board, and starts an offer.
class OfferSurpriseBoxReward {
 public:
  static std::unique_ptr<OfferSurpriseBoxReward> Create(const ConfSpecialOffersSurpriseBox& conf) {
    return std::make_unique<OfferSurpriseBoxReward>(conf);
  }
  explicit OfferSurpriseBoxReward(const ConfSpecialOffersSurpriseBox& conf) : conf(conf) {}
  bool IsAvailable() const { return false; }        // stub: its condition
  bool ProgressIsReached() const { return false; }  // stub: kept in the limits
  std::uint32_t GetOffer() const { return conf.offer; }

 private:
  const ConfSpecialOffersSurpriseBox& conf;
};

}  // namespace game
