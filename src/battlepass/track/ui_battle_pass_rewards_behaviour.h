// UIBattlePassRewardsBehaviour is the track of a season in its main window: a row of columns that scrolls sideways, a
// lock before the first step that the medals have not reached, and the bubbles that tell about a reward.
//
// It claims what needs no tap, one reward at a time, and shows how new steps open. Its work stands in the window's
// queue, so that nothing of it runs beside a claim.
#pragma once

#include <optional>
#include <vector>

#include "battlepass/track/ui_battle_pass_reward_cards.h"
#include "engine/base/task.h"
#include "engine/canvas/scroll_view.h"
#include "ui/place.h"

namespace game {

class ScriptTaskManager;

class UIBattlePassRewardsBehaviour final : public engine::Component {
 public:
  static constexpr std::size_t INDEX_ALLOW_FOCUS = 2;  // earlier steps are in view anyway

  struct Actions : BattlePassCardActions {
    std::function<void(const BattlePassReward&)> Preview, Replay;  // of a decor's scene
    std::function<void(const ItemAmount&)> WaitingCard;            // none: only the clock on such a card answers
  };

  void Init(BattlePass& pass, ScriptTaskManager& script, Actions actions, std::optional<float> init_scroll_position);

  void CheckNewRewards();           // shows which steps have opened
  void CheckNewRewardsAfterOpen();  // the same, or claims
  void OpenGoldenRow();             // for the player who has just got the ticket
  void PrepareClaimAuto(float time = 0.5f);
  void ScrollTo(std::size_t index, float time);

  engine::ScrollView& GetScroll() const { return *scroll; }
  UIBattlePassRewardSuperBox* GetSuperBox() const { return super_box; }
  const std::vector<UIBattlePassRewardCardsBase*>& GetColumns() const { return rewards; }

 private:
  // The track
  void FillRewards();
  SceneObject& MakeClone(const BattlePassReward& vip, std::size_t& decor_counter) const;
  void UpdateContent();
  engine::Task<void> UpdateScrollPosition(float time);
  UIBattlePassRewardCardsBase* FindFocus() const;
  bool IsHeldBack(const BattlePassReward& reward) const;
  void SetVipUnlockAnimationState();

  // Rewards that open and are claimed
  bool HasChange() const;
  engine::Task<void> ClaimAutoAfter(float time);
  void ClaimAuto();
  bool IsDue(const BattlePassReward& reward) const;
  engine::Task<void> OpenNewRewards();
  engine::Task<void> RemoveLockLine();
  void ShowNewLockLine(int move_to);
  void ScrollToLastOpen(float time_per_column);

  void OnTooltip(const BattlePassReward& reward, SceneObject& card);
  Place Part(std::string_view path) const;

  BattlePass* pass = nullptr;
  ScriptTaskManager* script = nullptr;
  Actions actions;
  engine::Ref<engine::ScrollView> scroll;
  Place lock_line;  // none when every step is reached
  std::vector<UIBattlePassRewardCardsBase*> rewards;
  UIBattlePassRewardSuperBox* super_box = nullptr;
  UIBattlePassRewardCardsBase* current_focus = nullptr;
  bool wait_claim_auto = false;  // a claim or an opening stands in the queue
};

}  // namespace game
