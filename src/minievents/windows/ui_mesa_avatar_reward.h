// A player avatar that a mini-event gives, and one that it promises.
#pragma once

#include <functional>

#include "assets/lent_layouts.h"
#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/image.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class IRewardsFlightTarget;

// Offers to put it on at once.
class UIMesaAvatarRewardBase : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaAvatarRewardBase";

  void Start() override;
  void OnRelease() override;

  ItemAmount reward;

 protected:
  virtual void Init() {}  // a kind's own looks

 private:
  void SetAvatar();

  LentLayouts lent_layouts;
};

class UIMesaAvatarReward final : public UIMesaAvatarRewardBase {
 public:
  static constexpr const char* NAME = "UIMesaAvatarReward";
  // Open shows the first of the rewards.
  static void Open(const SettledItems& rewards, std::function<void()> and_then = {});
};

// UIMesaAvatarPreview shows an avatar, whose picture flies away when the window closes.
class UIMesaAvatarPreview final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaAvatarPreview";
  using FindTarget = std::function<IRewardsFlightTarget*()>;  // none once the window below has gone
  static void Open(const ItemAmount& reward, FindTarget find_target);

  void Start() override;

  ItemAmount reward;
  FindTarget find_target;

 private:
  Task<void> FlyReward();

  Ref<Image> icon;
};

}  // namespace game
