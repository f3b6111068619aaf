// The window after a won level: what it earned, on its way to what the player has, and the button to the next level.
//
// The level's coins and stars are the player's already when it opens. It only gives the coins for an advertisement.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/input/pointer_events.h"
#include "match3/mode/btn_play_next_level.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class GameModeM3;
class M3GameSession;
class SpecialOfferGvntXMultiply;
struct AdShowResult;

class UIM3VictorySummaryBase : public UIWindowBase, public UIWindowWithAvatar, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIM3VictorySummaryBase";
  static constexpr NameHash StateOpenTwoStar{"open_two_stars"};
  static constexpr NameHash StateCloseTwoStar{"close_two_stars"};
  static constexpr NameHash StateOpenFourStar{"open_four_stars"};
  static constexpr NameHash StateCloseFourStar{"close_four_stars"};
  static constexpr float SHOW_TIME = 13;
  enum class StarLayout : std::int32_t { SingleStar = 0, TwoStars = 1, FourStars = 2 };

  virtual void OnEvent(const std::string& event);
  virtual void Remove();  // sends the rewards on their way and closes
  void OnNextLevel(LevelSequence* sequence, BonusLevels* bonus_levels);
  void AutoCloseEnable() { timer = 0; }
  void AutoCloseDisable() { timer = -1; }

  UIAvatarSpec GetAvatarSpec() const override;
  void Update() override;
  void OnPointerClick(PointerEvent&) override { Remove(); }
  void OnBackgroundClick() override { Remove(); }
  bool OnAndroidBack() override;
  void OnRelease() override;

  std::function<void()> finish;  // once, when the window has had its say
  M3GameSession* game = nullptr;
  std::int64_t earned_gold = 0;
  std::int64_t earned_stars = 0;

 protected:
  static constexpr float COUNT_TIME = 0.5f;

  // The usual window, unless the level is of a kind that has its own.
  static void OpenAs(const WindowClass& usual, M3GameSession& game, std::function<void()> finish);
  virtual std::string GetMoneyCounterPath() const = 0;
  virtual void FlyOtherRewards() {}
  static void CountAway(AnimatedCounterLabel& label, std::int64_t amount);

  // The steps of a start.
  void SetupStars();
  void SetupCongratulation();
  void SetupAvatarAndContinueButton();
  void SetupEarnedCoins();
  void SetupMoney();
  void SetupTopPanel();
  void SetupNextLevelButton();

  // An advertisement that doubles the coins.
  bool SetupAdsButton(const std::string& caption, std::function<void()> on_click);  // whether it is offered
  void ShowDoublingAd(std::function<void(const AdShowResult&)> on_complete);
  static bool GrantDoubling(GameModeM3* mode, const AdShowResult& result, std::int64_t amount);  // if it was watched
  static Task<void> AnimateAdsReward(Ref<UIM3VictorySummaryBase> window, std::int64_t amount);

  std::unique_ptr<BtnPlayNextLevel> play_button;
  Place ads_button_layout, ads_button, ads_result_layout;
  Ref<AnimatedStockCounterLabel> stars, money;  // what the player has
  Ref<AnimatedCounterLabel> money_counter;
  Ref<CoinsFlightAnimation> coins_flight_animation;

 private:
  void SaveCompetitionProgress();
  void ChooseStarLayout();
  void SetupAnimations();
  void Finish();

  bool champs_tmnt_active = false;
  float timer = -1;  // below 0: off
  std::int64_t shown_stars = 1;
  StarLayout star_layout = StarLayout::SingleStar;
  std::vector<UIAnimHelper::Clip> clips;  // in its last moments
  bool is_removed = false;
};

class UIM3SimpleVictorySummary : public UIM3VictorySummaryBase {
 public:
  static constexpr const char* NAME = "UIM3SimpleVictorySummary";

  static void Open(M3GameSession& game, std::function<void()> finish);

  void Start() override;
  void OnEvent(const std::string& event) override;

 private:
  void OnAdsButton();
  static void OnAdsComplete(const Ref<GameModeM3>& mode, const AdShowResult& result);

  // The currency of a live event.
  void SetupGvntCurrency();
  void FlyOtherRewards() override;

  SpecialOfferGvntXMultiply* gvnt_x_multiply_active_offer = nullptr;
  std::int64_t earned_seeds = 0;
  Ref<AnimatedStockCounterLabel> seeds;
  Ref<AnimatedCounterLabel> seeds_counter;
  Ref<CoinsFlightAnimation> seeds_flight_animation, seeds2_flight_animation;
  static inline std::int64_t pending_ads_reward = 0;  // the window may be gone when the advertisement ends
};

class UIM3VictorySummary final : public UIM3SimpleVictorySummary {
 public:
  static constexpr const char* NAME = "UIM3VictorySummary";

 protected:
  std::string GetMoneyCounterPath() const override { return "counters_conteiner/coin_counter_anchor"; }
};

class UIM3VictorySummaryBonus final : public UIM3SimpleVictorySummary {
 public:
  static constexpr const char* NAME = "UIM3VictorySummaryBonus";

 protected:
  std::string GetMoneyCounterPath() const override { return "coin_counter_anchor"; }
};

}  // namespace game
