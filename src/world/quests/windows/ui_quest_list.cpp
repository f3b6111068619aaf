/*
 * Fills the quest list window: a slot for each active quest that fits, the chapter's progress bar
 * and the footer. Start does all the filling in one pass and then marks what was shown as seen.
 * From there the player's presses lead on: a slot's button tries to start the quest's current
 * task, while its icon or plate runs a script that closes the window and takes the camera to the
 * quest's marker. At the beginning of a chapter the window uses other animations and has no
 * progress bar.
 */
#include "world/quests/windows/ui_quest_list.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/layout_group.h"
#include "engine/motion/animator.h"
#include "progression/pets.h"
#include "script/nodes/flow_nodes.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/item_pictures.h"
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

// Start puts this pair in place of the window's usual animations when the story is at the
// beginning of a chapter.
constexpr NameHash AnimStateOpenChapterRead{"open_chapter_read"};
constexpr NameHash AnimStateCloseChapterRead{"close_chapter_read"};

void FillFooterFragment(Place fragment, const std::string& text) {
  fragment["text"].Write(text);
  fragment["counter"].Hide();
}

}  // namespace

void UIQuestList::Start() {
  Story& story = *G::self->main_story;
  // The window needs a story with a current quest pack, since both are dereferenced unchecked from
  // here on.
  QuestPack& pack = *story.GetCurrentQuestPack();
  Part("ui_safe_area/title").Write(L::T("Глава прочитана"));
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
  // While rewards are still pending, the progress stays unseen, so it is left for a later opening
  // to mark.
  if (!pack.rewards->HasPendingRewards()) story.quests->MarkPackProgressAsSeen(pack);
}

void UIQuestList::SetupTopPanel() {
  const Place counters = Part(TOP_PANEL)["pivot"];
  UIExtensions::SetupDefaultMoneyCounter(*this, counters["coins_counter/plate"]);
  UIExtensions::MakeStockCounter(counters["star_counter/plate/text_counter"], EnumStock::M3_STAR);
}

void UIQuestList::SetupSlots(Story& story) {
  std::vector<SceneObject*> slots;
  // The scene numbers its slots from 1, so i = 0 fills quest1_anchor/quest1_anim/quest1. Active
  // quests beyond UI_MAX_SlOTS get no slot. Unused slots are hidden but still go into the list, so
  // AlignUISlots receives them all.
  for (std::int32_t i = 0; i < UI_MAX_SlOTS; ++i) {
    const Place slot = Part(Format("ui_safe_area/quest{0}_anchor/quest{0}_anim/quest{0}", {i + 1}));
    slot.Show(i < story.GetActiveQuestsCount());
    if (i < story.GetActiveQuestsCount()) FillSlot(slot, story.GetActiveQuestAt(i));
    slots.push_back(slot);
  }
  UIExtensions::AlignUISlots(slots);
}

void UIQuestList::FillSlot(Place slot, Quest& quest) {
  slot["plate/task_txt"].Write(Pets::ApplyPetNames(*G::self->conf, quest.conf->name()));
  UIExtensions::SetQuestIcon(slot["slot/icon"], quest.conf->preview_image);
  FillProgressBar(slot["scrollbar"], &quest);
  FillButton(slot, quest);
  // Both parts do the same, so a press beside the button shows where the quest is. The handlers
  // keep a reference to the quest, which therefore has to outlive them.
  for (const char* part : {"slot", "plate"})
    slot[part].OnQuietPress([this, &quest] { G::self->script_tasks->Add(RunnableNode(ShowQuestMarker(quest))); });
}

// Outside a game there are no quests to look in, and the null passed on hides the bar.
void UIQuestList::FillProgressBar(Place bar, std::uint32_t quest_id) {
  FillProgressBar(bar, G::InGame() ? G::self->all_quests()->GetById(quest_id) : nullptr);
}

void UIQuestList::FillProgressBar(Place bar, const Quest* quest) {
  // A quest with a single task has no steps worth showing. The early return also keeps a count of
  // zero away from the division below.
  const bool has_several_tasks = quest && quest->GetTasksCount() >= 2;
  bar.Show(has_several_tasks);
  if (!has_several_tasks) return;
  const std::int32_t done = quest->GetCompleteTasksCount(), all = quest->GetTasksCount();
  bar["text"].Write(Format("{0}/{1}", {done, all}));
  // The casts keep the fraction: 1 of 4 tasks gives 0.25, where integer division would give 0.
  LinearSmoothProgressBar::Setup(bar).SetProgress(float(done) / float(all), true, BAR_TWEEN_TIME, true);
}

// The slot has two buttons and shows one of them: btn_details for a free task, btn for one with a
// price. Both lead to AchieveTask, which works with the task that is current when the button is
// pressed.
void UIQuestList::FillButton(Place slot, Quest& quest) {
  const ConfQuestTask& task = *quest.GetCurrentTask().conf;
  const ItemAmount cost = QuestExtensions::GetMainCost(task);
  const bool is_free = cost.amount == 0;
  slot["btn"].Show(!is_free);
  slot["btn_details"].Show(is_free);
  const Place button = slot[is_free ? "btn_details" : "btn"];
  button.OnPress([this, &quest] { AchieveTask(quest); });
  if (is_free) {
    // A free task has no price to print, so the button carries the task's own text or, if that is
    // empty, a common one.
    const std::string own_text = task.custom_action_text();
    return button["image/text"].Write(own_text.empty() ? L::T("Сделать") : own_text);
  }
  // Stars have an icon of their own in the scene; any other item shares icon1, which has to be
  // drawn to match the cost.
  const bool costs_stars = cost.proto_id == std::uint32_t(EnumStock::M3_STAR);
  button["image/icon_container_02/icon2"].Show(costs_stars);
  button["image/icon_container_01/icon1"].Show(!costs_stars);
  if (!costs_stars) button["image/icon_container_01/icon1"].Draw(GetRewardIcon(*G::self->conf, cost));
  button["image/counter"].Write(Format("{0:N0}", {cost.amount}));
}

void UIQuestList::SetupChapterBar(QuestPack& pack) {
  auto& bottom_bar =
      Part("ui_safe_area/progressbar_anchor/progressbar_anim/progressbar")->Add<UIWidgetQuestProgressBar>();
  bottom_bar.Init(pack, {}, Part("gift_message_bonus"));
  // The cast cuts the fraction off, so 0.996 reads as 99% and the bar doesn't claim the full
  // hundred early.
  bottom_bar.Part("counter").Write(L::T("{0}%", {std::int32_t(pack.rewards->GetCurrentProgress() * 100)}));
  bottom_bar.ShowMilestonesImmediately();
}

// Between two chapters the page speaks of the one that is finished.
void UIQuestList::SetupFooter(const Story& story) {
  // In the story's first chapter there is no previous one, so the footer names the current chapter
  // even at its beginning.
  const bool is_finished = story.IsAtChapterBeginning() && story.previous_chapter();
  const Place footer = Part("ui_safe_area/part_counter_anchor/part_counter_anim");
  const Place section = footer["chapter"];
  const std::string chapter_name = (is_finished ? story.previous_chapter() : story.current_chapter())->name();
  // The places are named differently from what they hold: "chapter" takes the section's name and
  // "part" the chapter's.
  FillFooterFragment(section, (is_finished ? story.previous_section() : story.current_section())->name());
  FillFooterFragment(footer["part"], chapter_name);
  // A chapter without a name leaves the section alone in the footer, so the dot and the empty part
  // are hidden and the section is centred.
  if (!chapter_name.empty()) return;
  footer["dot"].Hide();
  footer["part"].Hide();
  UIExtensions::SetX(section, 0);
  section.As<HorizontalGroup>().align = Corner::Center;
}

void UIQuestList::AchieveTask(Quest& quest) {
  // If the task can't be started, the window stays open.
  if (G::self->quests()->task_context.StartTask(quest)) CloseSelf();
}

// The camera sets off at once; when it is there, the mark presses itself.
NodePtr UIQuestList::ShowQuestMarker(const Quest& quest) {
  using namespace SysScript;
  const Ref<UIQuestMarker> marker = UIQuestMarker::FindFor(quest);
  // Without a marker the script is empty, so the press does nothing and the window stays open.
  if (!marker) return Script::Seq();
  const auto& anchor = AsComponent<WorldUIMarker>(marker->Owner());
  // FocusCameraOn is called while the script is being built, not as one of its steps, and its
  // result sets how long the script waits. If the anchor isn't working, the camera stays put and a
  // short pause takes its place.
  const float flight_time =
      anchor.IsWorking() ? G::self->idle_mode->camera_control->FocusCameraOn(anchor.GetWorldPosition(), 0) : 0.1f;

  // The marker can vanish during the waits, so each step checks it again before acting. The action
  // is a plain function pointer, so the lambdas passed in can't capture anything.
  const auto with_marker = [marker](void (*action)(UIQuestMarker&)) {
    return MakeNode<DelegateExec>([marker, action] {
      if (marker) action(*marker);
    });
  };
  // The window may be gone by the time the script runs, hence the Ref instead of a bare this.
  const auto close = [self = Ref(this)] {
    if (self) self->CloseSelf();
  };
  // With a flight of 0.1 seconds the mark goes down at about 0.3 and comes up at about 0.6, and
  // then the objective appears. The window closes first so that it doesn't cover the flight.
  return Script::Seq(MakeNode<DelegateExec>(close), MakeNode<WaitForSec>(flight_time), MakeNode<WaitForSec>(0.2f),
                     with_marker([](UIQuestMarker& mark) { mark.ButtonAnimator().SetTrigger("Pressed"); }),
                     MakeNode<WaitForSec>(0.3f),
                     with_marker([](UIQuestMarker& mark) { mark.ButtonAnimator().SetTrigger("Normal"); }),
                     with_marker([](UIQuestMarker& mark) { mark.ShowQuestObjective(); }));
}

}  // namespace game
