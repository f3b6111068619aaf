// UIThreeSteps sells two packs, and a good for coins. A player who has bought all three gets a gift, which a box
// brings.
#pragma once

#include "engine/base/event.h"
#include "shop/offers/windows/personal/ui_packs_once.h"

namespace game {

class SpecialOfferForYouThreeSteps;

class UIThreeSteps final : public UIPacksOnce {
 public:
  static constexpr const char* NAME = "UIThreeSteps";

  void OnBackgroundClick() override { OnClockClose(); }
  bool OnAndroidBack() override;

 private:
  void Fill() override;
  void FillPack(std::size_t pack);
  void FillGood();
  SceneObject& GetPlate(std::size_t pack) override;
  SceneObject& GetBadge(std::size_t pack) override;
  void OnCardOpened() override;

  void BuyGood();
  void YieldTempToBank();  // coins run short
  void OnClockClose();
  void OnGetFinalReward(const ItemAmount& reward);
  void ShowFinalReward();

  SpecialOfferForYouThreeSteps& offer() const;

  bool showed_anim = false;  // the gift has been handed over
  Subscription final_reward;
};

}  // namespace game
