// A column of a season's track: UIBattlePassRewardCards for a step, with its free and its golden reward, and
// UIBattlePassRewardSuperBox for what can be won again and again after the last one.
#pragma once

#include <vector>

#include "battlepass/track/ui_battle_pass_reward_card.h"
#include "engine/base/task.h"
#include "ui/place.h"

namespace game {

class LinearSmoothProgressBar;
class SmoothProgressText;

class UIBattlePassRewardCardsBase : public engine::Component {
 public:
  virtual void Init(BattlePass& pass, std::size_t index, const BattlePassCardActions& actions) = 0;

  virtual std::vector<BattlePassReward*> GetAuto() const = 0;  // what is claimed without a tap
  virtual bool HaveAuto() const = 0;                           // some of it is due
  virtual bool NeedFocus() const = 0;                          // the track wants to show it
  virtual bool HaveChange() const = 0;                         // its rewards are not as shown
  virtual bool HaveNewChange() const { return false; }         // medals have reached it
  virtual void Refresh() = 0;
  virtual void ShowWhatIsLeft() {}
  virtual engine::Task<void> Animation() { co_return; }

  std::size_t index = 0;
};

class UIBattlePassRewardCards final : public UIBattlePassRewardCardsBase {
 public:
  void Init(BattlePass& pass, std::size_t index, const BattlePassCardActions& actions) override;

  std::vector<BattlePassReward*> GetAuto() const override;
  bool HaveAuto() const override;
  bool NeedFocus() const override;
  bool HaveChange() const override { return regular_card->IsStateChange() || vip_card->IsStateChange(); }
  bool HaveNewChange() const override { return regular_card->IsStateChange(); }
  void Refresh() override;
  void ShowWhatIsLeft() override;

 private:
  BattlePass* pass = nullptr;
  BattlePassReward *regular = nullptr, *vip = nullptr;
  UIBattlePassRewardCard *regular_card = nullptr, *vip_card = nullptr;
};

class UIBattlePassRewardSuperBox final : public UIBattlePassRewardCardsBase {
 public:
  void Init(BattlePass& pass, std::size_t index, const BattlePassCardActions& actions) override;
  void FillProgress(std::int64_t amount, bool smooth);
  std::int64_t GetMaxAmount() const { return super_box->price.amount; }

  std::vector<BattlePassReward*> GetAuto() const override { return {super_box}; }
  bool HaveAuto() const override { return super_box->IsUnlocked() && super_box->is_auto; }
  bool NeedFocus() const override { return true; }
  bool HaveChange() const override { return state != super_box->GetState(); }
  void Refresh() override;
  engine::Task<void> Animation() override;
  void OnEnabled() override;
  void Update() override;

 private:
  void DoFillProgress(std::int64_t amount, bool smooth);
  std::string GetDescription() const;

  BattlePass* pass = nullptr;
  BattlePassReward* super_box = nullptr;
  EnumBattlePassRewardState state = EnumBattlePassRewardState::LOCKED;
  std::int64_t amount = 0;
  bool smooth = false;
  engine::Ref<LinearSmoothProgressBar> bar;
  engine::Ref<SmoothProgressText> bar_text;
};

// The number of a step, or of all that are reached, on a plate in the colour of its stretch of the track.
void ShowStepNumber(Place plates, std::size_t color, std::size_t number);

}  // namespace game
