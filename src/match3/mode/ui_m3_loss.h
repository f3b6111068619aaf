// What follows when the moves run out: the offer of more moves, and the note after an advertisement has paid for them.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "match3/flow/level_economics.h"
#include "match3/mode/ui_horizontal_goals.h"
#include "script/task_manager.h"
#include "ui/ui_avatar_spec.h"
#include "ui/ui_meta.h"
#include "ui/ui_window_base.h"

namespace game {

class M3ConfRepo;
class M3GameSession;
class M3Sim;
class SpecialOffersManager;

// The player's choice is all that it gives: nothing is paid here.
class UIM3LossBuyMoves : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* kName = "UIM3LossBuyMoves";
  using Complete = std::function<void(bool use_bonus_moves, bool purchase_moves, bool free_move)>;  // all false: given up

  static void Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers);

  UIM3LossBuyMoves();
  ~UIM3LossBuyMoves() override;

  void PlayOn();
  void TryLeave();

  void Start() override;
  void Update() override { script.Tick(); }
  void OnClose() override;
  bool OnAndroidBack() override;
  void OnBackgroundClick() override { TryLeave(); }
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("lose", "lose_idle"); }

 private:
  static bool HasFreeMoves();
  void SetupButtonState();
  static Task<void> ShowButtonsWhenOpened(Ref<UIM3LossBuyMoves> window);
  void ShowButtons();
  void ShowGiftBoosters();

  std::unique_ptr<M3ConfRepo> configs;
  std::unique_ptr<UIHorizontalGoals> goals;
  bool purchase_moves = false, use_bonus_moves = false, free_move = false;
  M3GameSession* game = nullptr;
  Complete OnComplete;
  M3ContinueOffer continue_offer;
  const M3Sim* m3 = nullptr;
  SpecialOffersManager* special_offers = nullptr;
  ScriptTaskManager script;  // the buttons come one after the other
};

class UIM3LossBuyMovesNormal final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* kName = "UIM3LossBuyMovesNormal";
};
class UIM3LossBuyMovesHard final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* kName = "UIM3LossBuyMovesHard";
};
class UIM3LossBuyMovesVeryHard final : public UIM3LossBuyMoves {
 public:
  static constexpr const char* kName = "UIM3LossBuyMovesVeryHard";
};

class UIMovesReward final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIMovesReward";
  static constexpr float CLOSE_DELAY_SEC = 1.5f;
  void Start() override;
};

}  // namespace game
