// Windows that present one reward of a live event and then go on.
#pragma once

#include <functional>
#include <optional>

#include "common/settled_items.h"
#include "core/held_flag.h"
#include "engine/motion/animator.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/place.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "world/wardrobe/clothes_reward.h"

namespace game {

struct ProtoClothesItem;

// A picture for the player's profile, which may be chosen at once.
class UIGvntAvatarReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIGvntAvatarReward";

  static void Open(const ItemAmount& avatar_reward, std::function<void()> on_close);

  void Start() override;

  ItemAmount reward;

 private:
  void SetNewAvatar();
};

// A dress. Once it has been shown, it counts as seen.
class UIGvntClothesReward final : public UIClothesReward {
 public:
  static constexpr const char* NAME = "UIGvntClothesReward";

  static void Open(const ProtoDress& dress_proto, GvntBase& gvnt, std::function<void()> on_close);

  void OnClose() override;

  GvntBase* gvnt = nullptr;
};

// UIGvntClothesItemReward shows a piece of clothing, which flies to its place on the dummy.
class UIGvntClothesItemReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIGvntClothesItemReward";

  static Task<void> Open(const ProtoClothesItem& item_proto, SceneObject* destination_tfm);

  void Start() override;
  bool OnAndroidBack() override;

  const ProtoClothesItem* item_proto = nullptr;
  Ref<SceneObject> destination_tfm;  // may be none

 private:
  static Task<void> FlyToDummy(Ref<UIGvntClothesItemReward> window);

  Place item_icon;
  std::optional<HeldFlag> others_wait;
};

// The congratulations on an event's last piece of decor.
class UIGvntFinalDecorReward final : public UIGvntBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIGvntFinalDecorReward";

  void SafeStart() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("win"); }
};

// UIGvntFinalRewardDressWithAvatar shows the reward that waits at the end: a dress and an avatar.
class UIGvntFinalRewardDressWithAvatar final : public UIGvntBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIGvntFinalRewardDressWithAvatar";

  void SafeStart() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("wonder"); }

  SettledItems dresses, avatars;
};

}  // namespace game
