// UIGvntQuestTasksV2 is the second kind of quest board. Its cards earn the event's currency, and a panel beside them
// turns that into rewards by itself. The special shop of the event is the same board on the other reward track.
#pragma once

#include <memory>

#include "common/settled_items.h"
#include "events/boards/bonus_tooltip.h"
#include "events/boards/exchange_sequence_panel.h"
#include "events/boards/quest_task_panel.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

class UIGvntQuestTasksV2 final : public UIGvntBase, public IQuestBoard {
 public:
  struct Row {
    bool is_bonus_mode = false;
  };

  void SafeStart() override;
  void SafeUpdate() override;
  void OnClose() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 private:
  void Play();
  void GoToShop();
  void OnInfo();
  void OnExit();
  void OnTimeRunOut();
  void InitTexts();
  void ApplyReward(const SettledItems& reward);

  Task<void> BeforeCards() override;
  Task<void> PlayRewardFlightAnim(SlotView& slot) override;
  Task<void> AfterCards() override;
  void OnQuestSlotClick() override { Play(); }

  GvntWithQuestRewards* gvnt_qr = nullptr;
  std::unique_ptr<RewardTrack> track;
  std::unique_ptr<BonusTooltip> bonus_tooltip;
  std::unique_ptr<ExchangeSequencePanel> exchange_panel;
  std::unique_ptr<QuestTaskPanel> quest_task_panel;
  bool full_opened = false;
  int frames = 0;
};

}  // namespace game
