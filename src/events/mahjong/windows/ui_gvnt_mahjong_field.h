// UIGvntMahjongField is the main window of a mahjong event. Its levels follow one another in the open window; those
// that have a reward claim the next one of the event. When the event has given all, bonus levels come again and again.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "events/fields/ui_gvnt_field_base.h"
#include "events/mahjong/mahjong_turns.h"
#include "ui/rewards/rewards_flight_target.h"

namespace game {

class BonusPanel;
class MahjongField;
class MahjongFieldView;
class MahjongLevelSequence;
class UIHintsPanel;
struct ConfShopMahjongHint;

class UIGvntMahjongField final : public UIGvntFieldBase, public IRewardsFlightTargetUI {
 public:
  static constexpr const char* NAME = "UIGvntMahjongField";

  UIGvntMahjongField();
  ~UIGvntMahjongField() override;

  void EnableHelps(bool value);
  MahjongFieldView* field_view() const { return mahjong_field_view; }  // none when all levels are done

  void OnClose() override;
  void OnRelease() override;
  void OnBackgroundClick() override {}

  // Rewards of a level fly to the window's own counters.
  IRewardsFlightTarget* GetFlightTargetForCoins() override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t) override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t proto_id) override;
  IRewardsFlightTarget* GetFlightTargetForStar() override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t proto_id) override {
    return GetFlightTargetForM3Boosters(proto_id);
  }
  bool IsReadyForRewardTargetFlight() override { return true; }
  std::uint32_t Priority() const override { return 1; }

 private:
  void InitField() override;
  void InitPodium();
  void InitTurnsPanel();
  void InitHintsPanel();
  void AfterFullOpen() override;
  Task<void> ShowLevel();
  bool TryRunSpecialShopTutorial();
  void OnDummyMessage(bool is_shown) override;

  // Levels
  MahjongLevelSequence& CurrentLevelSequence() const;  // of the event; the window may show the one before it
  void AttachLevel();
  void CreateNewLevel();
  void CheckLevelSequenceComplete();
  void OnLevelComplete(bool has_level_reward);
  Task<void> PlayLevelComplete(Items reward);
  Task<bool> ShowReward(Items reward);

  // Tiles that pay
  void HoldSaves();  // from the tile's end to its reward
  void ReleaseSaves();
  void OnTileReward(const char* window, std::int32_t index);
  Task<void> ShowTileReward(const char* window, Items reward);
  void ApplyBonuses(const Items& reward);

  // Turns and hints
  void OnNotEnoughTurns();
  void OpenTurnsDialog(const char* window);
  void OnNotEnoughHints();
  Task<void> AnimatePurchases(Items purchases);

  MahjongLevelSequence* mahjong_level_sequence = nullptr;
  std::shared_ptr<MahjongField> mahjong_field;  // none when all levels are done
  MahjongFieldView* mahjong_field_view = nullptr;
  std::unique_ptr<MahjongFieldTurnsLogic> turns_logic;
  const ConfShopMahjongHint* hint_shop = nullptr;
  std::unique_ptr<UIHintsPanel> ui_hints_panel;
  IRewardsFlightTarget* ui_turns_panel = nullptr;
  std::unique_ptr<BonusPanel> bonus_panel;  // none until the event has given all
  std::vector<Subscription> level_handlers, handlers;
  int saves_held = 0;
  bool dummy_message_shown = false, is_closing = false;
};

}  // namespace game
