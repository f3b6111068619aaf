// UIGvntNotEnoughResources says that the player lacks something of the event, and offers the way to more of it.
#pragma once

#include <cstdint>
#include <functional>

#include "events/windows/ui_gvnt_base.h"

namespace game {

class UIGvntNotEnoughResources : public UIGvntBase {
 public:
  std::function<void()> on_exit;
  std::int32_t mode = 0;  // what is missing, where an event has more than one resource
};

// UIGvntGrowingPlantsNotEnough serves a garden, and the shops that take the same looks.
class UIGvntGrowingPlantsNotEnough final : public UIGvntNotEnoughResources {
 public:
  static constexpr const char* NAME = "UIGvntGrowingPlantsNotEnough";
  enum Mode : std::int32_t { Seeds = 0, Plants = 1 };

  void SafeStart() override;
  bool OnAndroidBack() override;

 private:
  void OnPlay();
  void OnPlant();
};

class UIGvntNotEnoughCurrency final : public UIGvntNotEnoughResources {
 public:
  static constexpr const char* NAME = "UIGvntNotEnoughCurrency";

  void SafeStart() override;
  bool OnAndroidBack() override;
};

class UIGvntQuestTasksNotEnoughResources final : public UIGvntNotEnoughResources {
 public:
  static constexpr const char* NAME = "UIGvntQuestTasksNotEnoughResources";

  void SafeStart() override;
  void OnBackgroundClick() override;  // home
};

}  // namespace game
