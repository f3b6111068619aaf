// The results of a dress sale. None of them puts the dress on in the house.
#pragma once

#include <memory>
#include <string>

#include "engine/base/task.h"
#include "shop/offers/windows/dress/dress_show.h"
#include "shop/results/billing_result_base.h"

namespace game {

class SpecialOfferDressSale;
struct ProtoDressFestive;

class UIBillingResultDressSaleBase : public UIBillingResultBase {
 public:
  const SpecialOfferDressSale* special_offer = nullptr;  // set by whoever opens it
};

// The dress on one plate, the rest on another.
class UIBillingResultDressSale final : public UIBillingResultDressSaleBase {
 public:
  struct Row {
    bool shows_veraz = false;
    bool lists_boosters = false;
  };

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override;

  const Row* row = nullptr;

 private:
  void FillRewards();
};

// UIBillingResultDressSaleSpeechBubbles shows how the heroine tries the dress on and likes it; a plain result with the
// rest follows.
class UIBillingResultDressSaleSpeechBubbles final : public UIBillingResultDressSaleBase {
 public:
  static constexpr const char* NAME = "UIBillingResultDressSaleSpeechBubbles";
  static constexpr const char* TRIGGER_ATTRACTION = "Attraction";

  void Start() override;
  void OnClose() override;

 private:
  Task<void> PlayDressing();
  Task<void> PlayTooltip(std::string text);

  std::unique_ptr<DressShow> show;
};

// The dress that came as a gift with a pack.
class UISpecialOfferGiftDress final : public UIAdditionalBillingResult {
 public:
  static constexpr const char* NAME = "UISpecialOfferGiftDress";

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;

 private:
  void ShowDress(const ProtoDressFestive& dress);

  std::unique_ptr<DressShow> character_view;
};

}  // namespace game
