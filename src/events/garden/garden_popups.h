// The small windows around the garden of a growing-plants event.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/event.h"
#include "engine/input/pointer_events.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/events/currency_events_enums.h"
#include "records/events/rewards.h"

namespace game {

class AnimatedStockCounterLabel;
class GvntGrowingPlantsBase;
struct ProtoFestiveDecor;

// The event begins.
class UIGvntGrowingPlantsWelcome final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntGrowingPlantsWelcome";

  void SafeStart() override;
  bool OnAndroidBack() override;
};

class UIGvntGrowingPlantsInfo final : public UIGvntBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIGvntGrowingPlantsInfo";

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;
};

// UIGvntGrowingPlantsGrownCongrats shows what a picked flower has given: first the flower, then its card, which leads
// on to the piece of decor in the house.
class UIGvntGrowingPlantsGrownCongrats final : public UIGvntBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIGvntGrowingPlantsGrownCongrats";

  void SafeStart() override;
  void SafeUpdate() override;
  void OnClose() override;
  void OnPointerClick(PointerEvent&) override { OnTap(); }
  void OnBackgroundClick() override { OnTap(); }
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  EnumGvntFlower flower{};
  ConfGvntShopCard card;
  std::uint32_t total_flowers = 0;  // of the flower and of the card
  bool is_new = false;

 private:
  void SetupCard();
  void OnTap();
  void OnAnimationEvent(const std::string& name);
  void CardPreview();

  const GvntGrowingPlantsBase* gvnt = nullptr;
  const ProtoFestiveDecor* decor = nullptr;
  Ref<AnimatedStockCounterLabel> flowers_counter;
  Subscription on_animation_event;
  bool reward_shown = false;
  bool preview_card = false;
};

class UIGvntGrowingPlantsNewPot final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntGrowingPlantsNewPot";

  void SafeStart() override;
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  std::uint32_t cost = 0;
  std::function<void()> on_ok;
};

// The time that a video has saved flies to its pot.
class UIGvntGrowingPlantsPotTimeBoost final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIGvntGrowingPlantsPotTimeBoost";

  static void Open(SceneObject* pot, std::uint32_t ad_seconds_boost);

  void Start() override;
  void OnPointerClick(PointerEvent&) override { Dismiss(); }
  void OnBackgroundClick() override { Dismiss(); }
  bool OnAndroidBack() override;

  Ref<SceneObject> pot;
  std::uint32_t ad_seconds_boost = 0;

 private:
  void Dismiss();

  bool is_dismissed = false;
};

}  // namespace game
