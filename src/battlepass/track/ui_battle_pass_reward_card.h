// UIBattlePassRewardCard shows one reward of a season: its picture, how many there are, whether it is locked, claimed
// or has to wait, and the button that claims it. It changes nothing itself: taps go to the actions that it is given.
#pragma once

#include <functional>

#include "battlepass/battle_pass_part_rewards.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class BattlePass;

// BattlePassCardActions are what taps on a season's rewards lead to. Windows that only show rewards have none.
struct BattlePassCardActions {
  std::function<void()> OpenInfoGoldenTicket;
  std::function<void(BattlePassReward&, SceneObject* source)> Claim;  // the source: from where the reward flies
  std::function<void(const ItemAmount&)> SkipTime;
  std::function<void(const BattlePassReward&, SceneObject& card)> Tooltip;
};

// ShowGoldenTicketLock shows the lock of the golden row, and returns whether it is visible. After the ticket was bought
// the lock opens once before the player's eyes.
bool ShowGoldenTicketLock(SceneObject* lock, const BattlePass& pass);

class UIBattlePassRewardCard final : public engine::Component {
 public:
  // The other reward is the regular one of the same step, for a card of the golden row.
  void Init(BattlePass& pass, BattlePassReward& reward, const BattlePassReward* other_reward,
            const BattlePassCardActions* actions);
  void Refresh();
  void ShowWhatIsLeft();  // of alternatives, after another reward was claimed

  bool IsUnlocked() const { return state == EnumBattlePassRewardState::UNLOCKED; }  // as it is shown
  bool IsLocked() const { return state == EnumBattlePassRewardState::LOCKED; }
  bool IsStateChange() const { return state != reward->GetState(); }

  void OnEnabled() override;

 private:
  void FillIcon();
  void FillConditionalReward();
  void Tag();
  void Button();
  engine::Task<void> CallForAttention();  // until the button has gone
  bool CanClaim() const;
  bool IsDue() const;
  void Timer(bool animation);
  void StartTimer(Place counter);
  void OnClaim();
  Place Part(std::string_view path) const;

  BattlePass* pass = nullptr;
  BattlePassReward* reward = nullptr;
  const BattlePassReward* other_reward = nullptr;
  const BattlePassCardActions* actions = nullptr;
  EnumBattlePassRewardState state = EnumBattlePassRewardState::LOCKED;
  engine::Routine attention;
};

}  // namespace game
