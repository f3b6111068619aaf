// Windows that show what a bought day of the advent calendar was worth.
#pragma once

#include <functional>
#include <optional>

#include "common/settled_items.h"
#include "core/held_flag.h"
#include "engine/base/task.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "ui/place.h"
#include "world/wardrobe/clothes_reward.h"

namespace game {

// UIMesaAdventReward shows a reward, whose picture flies to where it belongs when the window closes.
class UIMesaAdventReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaAdventReward";
  static void Open(const ItemAmount& reward, IRewardsFlightTarget* flight_target, std::function<void()> on_flight);

  void Start() override;
  bool OnAndroidBack() override;

  ItemAmount item_amount;
  IRewardsFlightTarget* flight_target = nullptr;  // may be none

 private:
  void SetRewardIconAndTitle();
  Task<void> FlyReward();
  float FlightScale() const;

  Place item_icon;
  std::optional<HeldFlag> others_wait;
};

class UIMesaAdventAvatarReward final : public UIMesaAvatarRewardBase {
 public:
  static constexpr const char* NAME = "UIMesaAdventAvatarReward";
  static void Open(const SettledItems& rewards, std::function<void()> and_then);

 private:
  void Init() override;
};

class UIMesaAdventClothesReward final : public UIClothesReward {
 public:
  static constexpr const char* NAME = "UIMesaAdventClothesReward";
  static void Open(const ProtoDress& dress, std::function<void()> on_close);
};

}  // namespace game
