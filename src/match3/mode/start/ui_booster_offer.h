// Offers a booster to a player who keeps losing: to use the one that is there, or to buy some.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "match3/sim/rules/booster.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class M3Boosters;

class UIBoosterOffer final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIBoosterOffer";
  static constexpr const char* UI_NAME = "booster_offer";
  using UseBooster = std::function<void()>;
  using BuyBooster = std::function<void(const SettledItems& purchases)>;

  static void Show(const M3Booster& booster, M3Boosters& boosters, UseBooster OnUseBooster, BuyBooster OnBuyBooster);

  void OnUse();
  void OnBuy();

  void Start() override;
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("joy"); }

 private:
  UseBooster OnUseBooster;
  BuyBooster OnBuyBooster;
  M3Booster booster;
  Ref<M3Boosters> boosters;
};

}  // namespace game
