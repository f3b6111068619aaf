// UIGvntQuestTasks is the first kind of quest board: the cards of quests on one page, and on another a track on which
// the player buys the event's rewards. The event's main window, its shop and its special shop are this board, each with
// its own first page.
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "common/settled_items.h"
#include "events/boards/bonus_tooltip.h"
#include "events/boards/exchange_track_page.h"
#include "events/boards/quest_task_panel.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/place.h"

namespace engine {
class Toggle;
}

namespace game {

class UIGvntQuestTasks final : public UIGvntShopBase, public IQuestBoard {
 public:
  static constexpr const char* NAME = "UIGvntQuestTasks";
  enum class PageKind { Rewards = 0, Quests = 1, BonusRewards = 2 };
  struct Row {
    PageKind initial_page;
    PageKind track;  // on the left tab
  };

  void SetPage(PageKind kind);  // with its tab, and remembered; nothing for one without a tab
  void ShowQuests() { SetPage(PageKind::Quests); }
  void ShowRewards() { SetPage(PageKind::Rewards); }

  void SafeStart() override;
  void SafeUpdate() override;
  void OnClose() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 private:
  static void TryOpen(GvntWithQuestRewards& event, PageKind initial_page);
  std::function<void()> WayBack() const;  // to the same page, for what opens in the window's place

  void InitMarks();
  void InitMark(PageKind kind, const char* tab, std::string caption);
  void UpdateMark(bool immediately);
  void InitTexts();
  void SetPageByClick(PageKind kind);
  void ShowPage(PageKind kind);
  void ForceRewardsPage(PageKind kind);
  Place PageRoot(PageKind kind);
  void CreatePage(PageKind kind);
  ExchangeTrackPage* Track(PageKind kind) { return tracks.contains(kind) ? tracks.at(kind).get() : nullptr; }

  void Play();
  void OnInfo();
  void OnExit();
  void LeaveQuestsForGood();
  void OnNotEnoughResources();
  void ApplyReward(const SettledItems& rewards);
  void ApplyGeoSocietyDecor(std::uint32_t decor_id);
  bool CheckRewardTutorial() const;

  void BeforeQuestTaskSlotsUpdate() override;
  Task<void> PlayRewardFlightAnim(SlotView& slot) override;
  void AfterQuestTaskSlotsUpdate() override;
  void OnQuestSlotClick() override { Play(); }

  inline static bool need_show_last_page = false;
  inline static PageKind last_page_kind = PageKind::Rewards;

  GvntWithQuestRewards* gvnt_qr = nullptr;
  std::map<PageKind, Ref<Toggle>> marks_map;  // tabs
  std::unique_ptr<ResourceCounter> resource_counter;
  std::unique_ptr<BonusTooltip> bonus_tooltip;
  std::unique_ptr<QuestTaskPanel> quests;
  std::map<PageKind, std::unique_ptr<ExchangeTrackPage>> tracks;
  std::optional<PageKind> current_page;
  bool full_opened = false;
  bool is_time_over = false;    // and the tasks' page is open still
  bool mark_is_on = false;      // the left tab says that something can be bought
  bool could_exchange = false;  // before the cards moved
};

}  // namespace game
