// The book's first page: the quests that wait, each with the button that does its task, above the chapter's progress.
#pragma once

#include <cstdint>

#include "script/runtime/behavior_tree.h"
#include "ui/place.h"
#include "world/story/book_page.h"

namespace game {

class Quest;
class QuestPack;
class Story;
struct ProtoQuest;

class UIQuestList final : public UIBookPage {
 public:
  static constexpr const char* NAME = "UIQuestList";
  static constexpr std::int32_t UI_MAX_SlOTS = 3;
  static constexpr float BAR_TWEEN_TIME = 0.5f;

  // FillProgressBar shows how many of a quest's tasks are done. It hides the bar for a quest of one task, and for a
  // quest that the player doesn't have.
  static void FillProgressBar(Place bar, std::uint32_t quest_id);
  static void FillProgressBar(Place bar, const Quest* quest);

  void Start() override;

 private:
  void SetupTopPanel();
  void SetupSlots(Story& story);
  void FillSlot(Place slot, Quest& quest);
  void FillButton(Place slot, Quest& quest);
  void SetupChapterBar(QuestPack& pack);
  void SetupFooter(const Story& story);

  void AchieveTask(Quest& quest);
  NodePtr ShowQuestMarker(const Quest& quest);
};

}  // namespace game
