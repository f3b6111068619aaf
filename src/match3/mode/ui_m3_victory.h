// The window after a won level: what it earned, on its way to what the player has, and the button to the next level.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/pointer_events.h"
#include "match3/mode/btn_play_next_level.h"
#include "match3/mode/stock_counter.h"
#include "ui/ui_anim_helper.h"
#include "ui/ui_avatar_spec.h"
#include "ui/ui_window_base.h"

namespace game {

class M3GameSession;

class UIM3VictorySummaryBase : public UIWindowBase, public UIWindowWithAvatar, public PointerClickHandler {
 public:
  static constexpr const char* kName = "UIM3VictorySummaryBase";

  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("win", "win_reward_idle"); }
  void OnPointerClick(PointerEvent&) override {}

  std::function<void()> finish;  // once, when the window has had its say
  M3GameSession* game = nullptr;
  std::int64_t earned_gold = 0;
  std::int64_t earned_stars = 0;
};

class UIM3SimpleVictorySummary : public UIM3VictorySummaryBase {
 public:
  static constexpr const char* kName = "UIM3SimpleVictorySummary";
  static constexpr float SHOW_TIME = 13;

  static void Open(M3GameSession& game, std::function<void()> finish);  // stub: mini-events have windows of their own

  void OnEvent(const std::string& event);
  void Remove();  // sends the rewards on their way and closes
  void AutoCloseEnable() { timer = 0; }
  void AutoCloseDisable() { timer = -1; }

  void Start() override;
  void Update() override;
  void OnPointerClick(PointerEvent&) override { Remove(); }
  void OnBackgroundClick() override { Remove(); }
  bool OnAndroidBack() override;
  void OnRelease() override;

 protected:
  virtual std::string GetMoneyCounterPath() const = 0;

 private:
  void SetupAnimations();
  void SetupCongratulation();
  void SetupEarnedCoins();
  void SetupTopPanel();
  void SetupNextLevelButton();
  void Finish();
  static Task<void> CountUp(Ref<AnimatedStockCounterLabel> counter);
  static Task<void> FlyCoins(Ref<SceneObject> from, Ref<SceneObject> to);

  bool is_removed_ = false;
  float timer = -1;  // below 0: off
  UIAnimHelper::Clip closing_;
  Ref<AnimatedStockCounterLabel> stars, money;
  Ref<AnimatedCounterLabel> money_counter;
  std::unique_ptr<BtnPlayNextLevel> play_next_;
};

class UIM3VictorySummary final : public UIM3SimpleVictorySummary {
 public:
  static constexpr const char* kName = "UIM3VictorySummary";

 protected:
  std::string GetMoneyCounterPath() const override { return "counters_conteiner/coin_counter_anchor"; }
};

class UIM3VictorySummaryBonus final : public UIM3SimpleVictorySummary {
 public:
  static constexpr const char* kName = "UIM3VictorySummaryBonus";

 protected:
  std::string GetMoneyCounterPath() const override { return "coin_counter_anchor"; }
};

}  // namespace game
