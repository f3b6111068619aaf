// The mapmaker cheers at the reward of a completed collection. It has been granted already.
#pragma once

#include <functional>

#include "progression/collections/windows/ui_collection_dialog.h"
#include "records/shared/shared.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UICollectionReward final : public UICollectionDialog, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UI\u0421ollectionReward";  // with a Cyrillic letter, as the configuration has it

  static void Open(const ItemAmount& reward, std::function<void()> and_then);

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("win", "win_reward_idle"); }

 private:
  void ShowAmount();
  void ShowBoosterLevel();

  ItemAmount reward;
};

}  // namespace game
