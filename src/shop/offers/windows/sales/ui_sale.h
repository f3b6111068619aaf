// The windows that tell of a sale in the bank, and lead there.
#pragma once

#include <memory>

#include "common/settled_items.h"
#include "shop/offers/offer_window.h"
#include "shop/offers/windows/dress/dress_show.h"

namespace game {

struct ConfSpecialOfferBlackFriday;

class UISale : public UIOfferWindow {
 protected:
  const ConfSpecialOfferBlackFriday& conf() const;
  static void PauseReminder();  // for long: the player has seen it
};

class UIBlackFriday final : public UISale {
 public:
  static constexpr const char* NAME = "UIBlackFriday";
  void Start() override;
};

class UIChristmasSale final : public UISale {
 public:
  static constexpr const char* NAME = "UIChristmasSale";
  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("win", "win_reward_idle"); }

 private:
  static void SendStats();
  void ToBankWithStats();
};

// A dress comes with every pack.
class UIBlackFridayWithGiftDress final : public UISale {
 public:
  static constexpr const char* NAME = "UIBlackFridayWithGiftDress";
  void Start() override;
  void OnClose() override;

 private:
  OfferPtr GetCheapestPack() const;
  SettledItems GetUniqueRewardsFromPackRefs() const;
  void InitDress();

  std::unique_ptr<DressShow> character_view;
};

}  // namespace game
