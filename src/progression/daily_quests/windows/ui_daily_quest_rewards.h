// UIDailyQuestRewards lists all steps of a daily quest as a row of cards: those earned, the next, and those to come.
#pragma once

#include <cstdint>
#include <memory>

#include "ui/windows/ui_window_base.h"

namespace game {

class DailyQuest;
class UITooltip;
struct ConfDailyQuestReward;

class UIDailyQuestRewards final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIDailyQuestRewards";

  static void Show(std::shared_ptr<DailyQuest> quest);

  void Start() override;
  bool OnAndroidBack() override;

 private:
  void FillCards(Place scroll_view);
  void FillCard(Place card, std::uint32_t index);
  void SetupBar(SceneObject& counter);
  void SetupTooltip();
  void ShowTooltip(Place card, const ConfDailyQuestReward& reward);
  void OnPlay();

  std::shared_ptr<DailyQuest> quest;
  Ref<UITooltip> tooltip;
};

}  // namespace game
