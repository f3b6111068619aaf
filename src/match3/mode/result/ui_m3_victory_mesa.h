// The windows after the levels of mini-events.
#pragma once

#include <functional>
#include <string>

#include "match3/mode/result/ui_m3_victory.h"

namespace game {

class MesaFosterKid;

// The coins of the level, which an advertisement doubles, and nothing else.
class UIM3VictoryMesaSequence : public UIM3VictorySummaryBase {
 public:
  static constexpr const char* NAME = "UIM3VictoryMesaSequence";

  void Start() override;
  void OnEvent(const std::string& event) override;
  void Remove() override;

 protected:
  static void OpenAs(const WindowClass& type, M3GameSession& game, std::function<void()> finish);

 private:
  std::string GetMoneyCounterPath() const override { return "text_counter"; }
  void ShowEarnedCoins();
  void OnAdsButton();
  static void OnAdsComplete(const Ref<GameModeM3>& mode, const AdShowResult& result);
  static Task<void> AnimateAdsReward(Ref<UIM3VictoryMesaSequence> window, std::int64_t amount);

  static inline std::int64_t pending_ads_reward = 0;  // the window may be gone when the advertisement ends
};

class UIM3VictoryNestling final : public UIM3VictoryMesaSequence {
 public:
  static constexpr const char* NAME = "UIM3VictoryNestling";
  static void Open(M3GameSession& game, std::function<void()> finish);
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::RireWithBird("bird_win"); }
};

class UIM3VictoryHoroscope final : public UIM3VictoryMesaSequence {
 public:
  static constexpr const char* NAME = "UIM3VictoryHoroscope";
  static void Open(M3GameSession& game, std::function<void()> finish);
};

// The neighbour is glad, and another picture of the foundling's way is there.
class UIM3VictoryFosterKid final : public UIWindowBase, public UIWindowWithAvatar, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIM3VictoryFosterKid";
  static constexpr float SHOW_TIME = 13;

  static void Open(M3GameSession& game, std::function<void()> finish);

  void Start() override;
  void Update() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Veraz("glad"); }

  const MesaFosterKid* foster_kid = nullptr;

 private:
  float timer = 0;
};

}  // namespace game
