// Special offers, remote and local, and what is paid for watching advertisements.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/engine_ns.h"
#include "records/offers/base_enums.h"
#include "records/save/shop_enums.h"

namespace game {

class M3GameSession;
class UIQueue;

class SpecialOfferReminder {};  // stub: reminds of offers that run
class SpecialOffer {
 public:
  EnumSpecialOfferState state = EnumSpecialOfferState::None;
  std::uint32_t finish_stamp = 0;
};
class SpecialOffersManager {
 public:
  void OnM3Win(UIQueue&, M3GameSession&) {}                        // stub: windows of offers that a victory moves on
  void Destroy() {}                                                // stub: the offers of the plan
  SpecialOffer* OfferByProtoId(std::uint32_t) { return nullptr; }  // stub: the same
  bool OfferByGroupCheckState(EnumSpecialOfferGroup, EnumSpecialOfferState) const { return false; }  // stub: the same
};

class RemoteOffersBridge {
 public:
  void Sync() {}  // stub: the remote offers service
};

class UpdateOfferHub {
 public:
  void Tick() {}           // stub: offers to players who update the game
  void Sync() {}           // stub: the same
  void LoadFromLocal() {}  // stub: the same
  void SaveToLocal() {}    // stub: the same
};

class RewardedAdsProvider {
 public:
  using SegmentListener =
      std::function<void(const std::string& segment, const std::string& old_segment, double revenue, bool promotion_up)>;

  void Initialize(const std::function<void()>& /*done*/, const SegmentListener&) {}  // stub: advertisements that pay the player
  void Pause(bool) {}                                                                // stub: the same
};
struct AdQualityBridge {
  static void Initialize() {}  // stub: watches what is advertised
};
class RewardedAdsDebugInfo {};       // stub: the same
class RewardedOfferwallProvider {
 public:
  void Initialize(const std::function<void()>& /*done*/) {}  // stub: the offerwall
};
class OfferwallRewardsStorage {};    // stub: the same
class AdImpressionLog {};            // stub: advertisements shown

}  // namespace game
