// The newer window after a won level: beside coins and stars it shows a small counter for everything that the level
// fed, and the card of a streak of wins. It is used where the feature NEW_UI_M3_WIN is on.
#pragma once

#include <cstdint>
#include <functional>

#include "match3/mode/result/ui_m3_victory.h"
#include "ui/place.h"

namespace game {

class UIM3VictorySummaryWithRewards final : public UIM3VictorySummaryBase {
 public:
  static constexpr const char* NAME = "UIM3VictorySummaryWithRewards";

  static void Open(M3GameSession& game, std::function<void()> finish);

  void Start() override;

 private:
  std::string GetMoneyCounterPath() const override { return "counters_conteiner/coin_counter_anchor"; }

  void SetupCards();
  void SetupEventCard(Place cards);

  void OnAdsButton();
  void OnAdsComplete(const AdShowResult& result);

  std::int64_t pending_ads_reward = 0;  // lost with the window
};

}  // namespace game
