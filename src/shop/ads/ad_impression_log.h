// Keeps in the save how the player's latest advertisements have ended, for the support.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "records/save/tracking.h"
#include "save/persistent.h"
#include "save/recent_rows.h"
#include "shop/ads/ad_results.h"

namespace game {

// AdImpressionCombo tells how far a placement is whose advertisements add up to something.
class AdImpressionCombo {
 public:
  struct Progress {
    std::uint32_t current = 0, max = 0;
  };

  explicit AdImpressionCombo(EnumAdPlacement placement) : placement(placement) {}
  virtual ~AdImpressionCombo() = default;
  virtual Progress GetProgress(const AdShowResult&) const { return {}; }

  const EnumAdPlacement placement;
};

class AdImpressionLog final : public IPersistent {
 public:
  AdImpressionLog(std::uint32_t ttl, std::function<std::uint32_t()> GetTimeStamp) : log(ttl, std::move(GetTimeStamp)) {}

  void AddEntry(const AdShowResult& result);
  void RegisterComboInfo(std::unique_ptr<AdImpressionCombo> combo) { combos.push_back(std::move(combo)); }
  const AdImpressionCombo& GetComboInfo(EnumAdPlacement placement) const;
  AdImpressionCombo::Progress GetComboProgress(const AdShowResult& result) const;

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  static constexpr std::size_t MAX_ERROR_LENGTH = 255;

  RecentRows<DataAdsLogItem> log;
  const AdImpressionCombo None{EnumAdPlacement::None};
  std::vector<std::unique_ptr<AdImpressionCombo>> combos;
};

}  // namespace game
