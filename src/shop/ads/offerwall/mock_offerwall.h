// Stand in for the services of offerwalls where there are none. The offerwall never opens; a reward comes when the
// preference store names a time for it.
#pragma once

#include <cstdint>
#include <string>

#include "shop/ads/offerwall/offerwall_callbacks.h"
#include "shop/ads/owned_tasks.h"

namespace game {

class MockOfferwallSDK final : public IRewardedOfferwallSDK {
 public:
  bool OfferwallHasPromo(const std::string&) override { return promo; }
  void PreparePlacement(const std::string&) override {}
  void Initialize(AdInitDelegate) override {}  // it never gets ready
  void Dispose() override { shows.CancelAll(); }
  bool IsAdAvailable(const std::string&) override { return available; }
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;
  void LifecyclePause(bool) override {}
  std::string ToString() const override { return "MockOfferwallSDK"; }

  bool available = true;
  bool promo = false;
  bool simulate_display_error = false;

 private:
  Task<void> FailLater(AdSDKImpressionDelegate on_end);

  OwnedTasks shows;
};

class MockOfferwallCallbacks final : public OfferwallClientSideCallbacks {
 public:
  static constexpr const char* PREF_KEY = "MockOfferwallCallbacks_Entry";
  struct Entry {
    bool success = false;
    std::uint32_t time_stamp = 0;  // 0: none
  };

  void Initialize() override;
  void Dispose() override;

  Entry pending;

 private:
  static Entry LoadEntry();
  Task<void> FireWhenDue();

  OwnedTasks watch;
};

}  // namespace game
