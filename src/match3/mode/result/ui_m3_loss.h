// These windows follow when the moves run out: one offers more moves, the other tells that an advertisement has paid
// for them.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "assets/lent_layouts.h"
#include "engine/base/event.h"
#include "match3/flow/level_economics.h"
#include "match3/mode/result/failed_bubble.h"
#include "match3/mode/start/ui_horizontal_goals.h"
#include "script/runtime/task_manager.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class M3ConfRepo;
class M3GameSession;
class M3Sim;
class RewardedAdsProvider;
class SpecialOffer;
struct AdShowResult;

// The player's choice is all that it gives: nothing is paid here.
class UIM3LossBuyMoves : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIM3LossBuyMoves";
  using Complete =
      std::function<void(bool use_bonus_moves, bool purchase_moves, bool free_move)>;  // all false: given up

  static void Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers);

  UIM3LossBuyMoves();
  ~UIM3LossBuyMoves() override;
  void Init(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers);

  void PlayOn();
  void TryLeave();  // warns first of what would be lost
  // FindFreeMoves gives the booster for more moves that the player has and the board can use, or 0.
  static std::uint32_t FindFreeMoves(const M3Sim& m3);

  void Start() override;
  void Update() override { script.Tick(); }
  void OnClose() override;
  void OnRelease() override;
  bool OnAndroidBack() override;
  void OnBackgroundClick() override { TryLeave(); }
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("lose", "lose_idle"); }

 private:
  bool HasFreeMoves() const { return FindFreeMoves(*m3) != 0; }
  void SetupButtonState();
  void FollowFreeMoves();
  void SetupAdsButton();
  void SetupLook();
  void SetupWarnings();
  static Task<void> ShowButtonsWhenOpened(Ref<UIM3LossBuyMoves> window);
  void ShowButtons();
  void AddGiftBoosters(SequentialNode& appearance);
  void AnimatePurchase();
  static void OnAdsComplete(const AdShowResult& result);
  bool SetupProtractedFailOffer();  // whether it runs
  void SetupOfferIcon();
  bool TryShowOfferIcon(SpecialOffer& offer);

  std::unique_ptr<M3ConfRepo> configs;
  std::unique_ptr<UIHorizontalGoals> goals;
  bool purchase_moves = false, use_bonus_moves = false, free_move = false;
  bool has_said_last_word = false;  // the next attempt to leave is meant
  M3GameSession* game = nullptr;
  Complete OnComplete;
  M3ContinueOffer continue_offer;
  const M3Sim* m3 = nullptr;
  UIM3FailedBubble::Features active;
  Place replay_btn, adv_btn;
  ScriptTaskManager script;  // the buttons come one after the other
  RewardedAdsProvider* ads = nullptr;
  std::unique_ptr<UIM3FailedBubble> failed_bubble;
  std::shared_ptr<void> offer;  // of what runs beside the story
  Subscription on_offers_refreshed, on_inventory;
  LentLayouts lent_layouts;
};

class UIM3LossBuyMovesNormal final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* NAME = "UIM3LossBuyMovesNormal";
};
class UIM3LossBuyMovesHard final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* NAME = "UIM3LossBuyMovesHard";
};
class UIM3LossBuyMovesVeryHard final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* NAME = "UIM3LossBuyMovesVeryHard";
};
class UIM3LossBuyMovesFosterKid final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* NAME = "UIM3LossBuyMovesFosterKid";
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Veraz("asking"); }
};
class UIM3LossBuyMovesNestling final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* NAME = "UIM3LossBuyMovesNestling";
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::RireWithBird("bird_lose"); }
};

class UIMovesReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMovesReward";
  static constexpr float CLOSE_DELAY_SEC = 1.5f;
  void Start() override;
};

}  // namespace game
