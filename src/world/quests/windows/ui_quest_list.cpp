#include "world/quests/windows/ui_quest_list.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/layout_group.h"
#include "engine/motion/animator.h"
#include "progression/pets.h"
#include "records/progression/stock.h"
#include "script/nodes/flow_nodes.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/quests/windows/ui_widget_quest_progress_bar.h"
#include "world/quests/world_ui_marker.h"
#include "world/story/story.h"

namespace game {
namespace {

constexpr NameHash AnimStateOpenChapterRead{"open_chapter_read"};
constexpr NameHash AnimStateCloseChapterRead{"close_chapter_read"};

void FillFooterFragment(SceneObject& fragment, const std::string& text) {
  UIExtensions::ChildText(fragment, "text", text);
  GetChild(fragment, "counter").SetActive(false);
}

}  // namespace

void UIQuestList::Start() {
  Story& story = *G::self->main_story;
  QuestPack& pack = *story.GetCurrentQuestPack();
  ChildText("ui_safe_area/title", L::T("Глава прочитана"));
  SetupTabs("task_btn");
  SetupTopPanel();
  SetupSlots(story);
  SetupFooter(story);
  if (story.IsAtChapterBeginning()) {
    anims->AnimationOpen = AnimStateOpenChapterRead;
    anims->AnimationClose = AnimStateCloseChapterRead;
  } else {
    SetupChapterBar(pack);
  }
  story.quests->MarkAllQuestsAsSeen();
  if (!pack.rewards->HasPendingRewards()) story.quests->MarkPackProgressAsSeen(pack);
}

void UIQuestList::SetupTopPanel() {
  SceneObject& counters = game::GetChild(GetChild(kTopPanel), "pivot");
  UIExtensions::SetupDefaultMoneyCounter(*this, game::GetChild(counters, "coins_counter/plate"));
  UIExtensions::MakeStockCounter(game::GetChild(counters, "star_counter/plate/text_counter"), EnumStock::M3_STAR);
}

void UIQuestList::SetupSlots(Story& story) {
  std::vector<SceneObject*> slots;
  for (std::int32_t i = 0; i < UI_MAX_SlOTS; ++i) {
    SceneObject& slot = GetChild(Format("ui_safe_area/quest{0}_anchor/quest{0}_anim/quest{0}", {i + 1}));
    slot.SetActive(i < story.GetActiveQuestsCount());
    if (i < story.GetActiveQuestsCount()) FillSlot(slot, story.GetActiveQuestAt(i));
    slots.push_back(&slot);
  }
  UIExtensions::AlignUISlots(slots);
}

void UIQuestList::FillSlot(SceneObject& slot, Quest& quest) {
  UIExtensions::ChildText(slot, "plate/task_txt", Pets::ApplyPetNames(*G::self->conf, quest.conf->name()));
  UIExtensions::SetQuestIcon(game::GetChild(slot, "slot/icon"), quest.conf->preview_image);
  FillProgressBar(game::GetChild(slot, "scrollbar"), &quest);
  FillButton(slot, quest);
  for (const char* part : {"slot", "plate"})
    UIExtensions::ChildButton(slot, part,
                              [this, &quest] { G::self->script_tasks->Add(RunnableNode(ShowQuestMarker(quest))); });
}

void UIQuestList::FillProgressBar(SceneObject& bar, std::uint32_t quest_id) {
  FillProgressBar(bar, G::InGame() ? G::self->all_quests()->GetById(quest_id) : nullptr);
}

void UIQuestList::FillProgressBar(SceneObject& bar, const Quest* quest) {
  const bool has_several_tasks = quest && quest->GetTasksCount() >= 2;
  bar.SetActive(has_several_tasks);
  if (!has_several_tasks) return;
  const std::int32_t done = quest->GetCompleteTasksCount(), all = quest->GetTasksCount();
  UIExtensions::ChildText(bar, "text", Format("{0}/{1}", {done, all}));
  LinearSmoothProgressBar::Setup(bar).SetProgress(float(done) / float(all), true, BAR_TWEEN_TIME, true);
}

void UIQuestList::FillButton(SceneObject& slot, Quest& quest) {
  const ConfQuestTask& task = *quest.GetCurrentTask().conf;
  const ItemAmount cost = QuestExtensions::GetMainCost(task);
  const bool is_free = cost.amount == 0;
  game::GetChild(slot, "btn").SetActive(!is_free);
  game::GetChild(slot, "btn_details").SetActive(is_free);
  SceneObject& button = game::GetChild(slot, is_free ? "btn_details" : "btn");
  MakeButton(button, [this, &quest] { AchieveTask(quest); });
  if (is_free) {
    const std::string own_text = task.custom_action_text();
    return UIExtensions::ChildText(button, "image/text", own_text.empty() ? L::T("Сделать") : own_text);
  }
  const bool costs_stars = cost.proto_id == std::uint32_t(EnumStock::M3_STAR);
  game::GetChild(button, "image/icon_container_02/icon2").SetActive(costs_stars);
  game::GetChild(button, "image/icon_container_01/icon1").SetActive(!costs_stars);
  UIExtensions::ChildText(button, "image/counter", Format("{0:N0}", {cost.amount}));
}

void UIQuestList::SetupChapterBar(QuestPack& pack) {
  auto& bottom_bar =
      GetChild("ui_safe_area/progressbar_anchor/progressbar_anim/progressbar").Add<UIWidgetQuestProgressBar>();
  bottom_bar.Init(pack, {}, &GetChild("gift_message_bonus"));
  bottom_bar.ChildText("counter", L::T("{0}%", {std::int32_t(pack.rewards->GetCurrentProgress() * 100)}));
  bottom_bar.ShowMilestonesImmediately();
}

void UIQuestList::SetupFooter(const Story& story) {
  SceneObject& footer = GetChild("ui_safe_area/part_counter_anchor/part_counter_anim");
  SceneObject& section = game::GetChild(footer, "chapter");
  const std::string chapter_name = story.current_chapter()->name();
  FillFooterFragment(section, story.current_section()->name());
  FillFooterFragment(game::GetChild(footer, "part"), chapter_name);
  if (!chapter_name.empty()) return;
  game::GetChild(footer, "dot").SetActive(false);
  game::GetChild(footer, "part").SetActive(false);
  UIExtensions::SetX(section, 0);
  AsComponent<HorizontalGroup>(section).align = Corner::Center;
}

void UIQuestList::AchieveTask(Quest& quest) {
  if (G::self->quests()->task_context.StartTask(quest)) CloseSelf();
}

// The camera sets off at once; when it is there, the mark presses itself.
NodePtr UIQuestList::ShowQuestMarker(const Quest& quest) {
  using namespace SysScript;
  const Ref<UIQuestMarker> marker = UIQuestMarker::FindFor(quest);
  if (!marker) return Script::Seq();
  const auto& anchor = AsComponent<WorldUIMarker>(marker->Owner());
  const float flight_time =
      anchor.IsWorking() ? G::self->idle_mode->camera_control->FocusCameraOn(anchor.GetWorldPosition(), 0) : 0.1f;

  const auto with_marker = [marker](void (*action)(UIQuestMarker&)) {
    return MakeNode<DelegateExec>([marker, action] {
      if (marker) action(*marker);
    });
  };
  const auto close = [self = Ref(this)] {
    if (self) self->CloseSelf();
  };
  return Script::Seq(MakeNode<DelegateExec>(close), MakeNode<WaitForSec>(flight_time), MakeNode<WaitForSec>(0.2f),
                     with_marker([](UIQuestMarker& mark) { mark.ButtonAnimator().SetTrigger("Pressed"); }),
                     MakeNode<WaitForSec>(0.3f),
                     with_marker([](UIQuestMarker& mark) { mark.ButtonAnimator().SetTrigger("Normal"); }),
                     with_marker([](UIQuestMarker& mark) { mark.ShowQuestObjective(); }));
}

}  // namespace game
