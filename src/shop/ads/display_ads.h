// The parts of a provider of advertisements: a service that shows them, the rules of when it may, and the names by
// which the service knows the game's placements.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "shop/ads/ad_results.h"

namespace game {

using AdInitDelegate = std::function<void()>;
// The segment, the one before it, the revenue that chose it, and whether it is a higher one.
using AdSegmentChangedEvent = Event<const std::string&, const std::string&, double, bool>;
using AdSegmentChangedDelegate = AdSegmentChangedEvent::Listener;

class IDisplayAdsSDK {
 public:
  virtual ~IDisplayAdsSDK() = default;
  virtual void Initialize(AdInitDelegate on_ready) = 0;
  virtual void Dispose() = 0;
  virtual bool IsAdAvailable(const std::string& sdk_placement) = 0;
  // Reports the end exactly once, on the main thread.
  virtual void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) = 0;
  virtual void LifecyclePause(bool paused) = 0;
  virtual std::string ToString() const = 0;
};

class IDisplayAdsLimitations {
 public:
  virtual ~IDisplayAdsLimitations() = default;
  virtual EnumAdPlacementStatus CheckLimitations(EnumAdPlacement placement) = 0;
  virtual std::uint32_t GetRemainingLimitsTime(EnumAdPlacement placement) = 0;  // seconds
  virtual void TrackImpression(EnumAdPlacement placement) = 0;                  // one that was rewarded
};

class IAdPlacementMapping {
 public:
  virtual ~IAdPlacementMapping() = default;
  virtual std::string GetSDKPlacement(EnumAdPlacement placement) = 0;  // empty when it is not configured
  virtual EnumAdPlacement GetInGamePlacement(const std::string& sdk_placement) = 0;
};

// A service that sorts players by what their advertisements earn.
class IAdSegmentProvider {
 public:
  virtual ~IAdSegmentProvider() = default;
  virtual std::string GetPlayerAdSegment() const = 0;

  AdSegmentChangedEvent OnAdSegmentChanged;
};

// A name for the logs, with those of its parts.
std::string DescribeCombinedSDK(std::string name, const auto& sdks) {
  name += " (combines: ";
  for (const auto& sdk : sdks) name += (&sdk == &sdks.front() ? "" : ", ") + sdk->ToString();
  return name + ")";
}

}  // namespace game
