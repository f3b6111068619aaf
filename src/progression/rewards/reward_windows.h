// The windows of rewards for advertisements.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AdsSurpriseBoxReward;
class AdsVideoChestReward;
class IInventory;

class UIAdsSurpriseBoxReward final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIAdsSurpriseBoxReward";

  void Init(AdsSurpriseBoxReward&, IInventory&) {}  // stub: the box that was filled on the board
};

class UIAdsChest final : public UIWindowBase {  // stub: a chest for some advertisements
 public:
  static constexpr const char* kName = "UIAdsChest";
};

class UIChestReward final : public UIWindowBase {  // stub: coins on the way to the chest
 public:
  static constexpr const char* kName = "UIChestReward";

  std::int64_t amount_money = 0;
};

class UIOpenChest final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIOpenChest";

  void Init(std::int64_t /*money*/, const ItemAmount& /*booster*/) {}  // stub: the chest opens
};

// The chest's button in the HUD.
class IconAdsChest {
 public:
  IconAdsChest(SceneObject& root, AdsVideoChestReward&) : root(&root) {}
  void Setup() { root->SetActive(false); }  // stub: its window, timer and mark
  void Refresh() {}                         // stub: the same

 private:
  Ref<SceneObject> root;
};

struct UICollectionGainCards {
  static void Open(const ItemAmount& /*cards*/, SceneObject& flying_icon) {
    flying_icon.Destroy();
  }  // stub: the window
};

}  // namespace game
