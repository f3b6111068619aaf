/*
 * Draws a quest card from what the player has last seen, and moves it on to how the task stands
 * now. Init finds the parts and subscribes to the quest system; Update then picks the quest and
 * draws either its task or the coming-soon text. The motions start from that drawn state, so
 * UpdateLastSeenProgress must follow the progress bars, not precede them. PlayFlipAnim draws
 * nothing itself: the "middle" event of the animation calls Update, which changes the face of the
 * card during the turn.
 */
#include "events/boards/slot_view.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "progression/global_quests/global_quest_system.h"
#include "script/nodes/animation_event_listener.h"
#include "shop/stock_counter.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"

namespace game {
namespace {

constexpr auto FIT = SpriteFit::PreserveHeight;
constexpr const char* FLIP = "flip";

// A quest that is spoiled or finished but not yet seen so is not over, which leaves its card free
// to play the last motions.
bool IsOver(const GlobalQuest& quest) {
  return quest.IsSeenSpoiled() || quest.IsSeenFinished();
}

bool IsAway(const GlobalQuest& quest) {
  return quest.IsInactive() || IsOver(quest);
}

Task<void> UntilIn(Ref<Animator> animator, NameHash state) {
  // An animator that is gone ends the wait, so the routine can't hang on a destroyed card.
  const auto is_there = [=] { return !animator || animator->IsIn(state); };
  co_await Until(is_there);
}

Task<void> UntilLeft(Ref<Animator> animator, NameHash state) {
  const auto has_left = [=] { return !animator || !animator->IsIn(state); };
  co_await Until(has_left);
}

// Not capped: 3 of 4 gives 0.75 and 6 of 4 gives 1.5. A target of 0 gives 0 instead of a division
// by zero.
float Share(std::uint32_t progress, std::uint32_t target) {
  return target == 0 ? 0 : float(progress) / float(target);
}

}  // namespace

SlotView::SlotView(const GvntWithQuestRewards& gvnt, const ConfGvntQuestTaskSlot& spec, SceneObject& slot_root)
    : task_id(spec.task_id), slot_root(&slot_root), gvnt(gvnt), quests(*gvnt.hub.global_quests), spec(spec) {
  Init();
  Update();
}

Place SlotView::Plate(const char* path) const {
  return slot_root[std::string("card/plate/") + path];
}

void SlotView::Init() {
  if (spec.quest_sequence != 0) quest_sequence = &quests.GetQuestSequenceById(spec.quest_sequence);
  const Place card = slot_root["card"];
  animator = &card.As<Animator>();
  progressbar = &LinearSmoothProgressBar::Setup(Plate("progressbar"));
  text_progress = &SmoothProgressText::Setup(Plate("text_progress"));
  // The bonus bar and the x2 animator are set together or not at all, so UpdateBonusProgress needs
  // to test only the bar.
  if (SceneObject* bonus = slot_root->Find("card/plate/progressbar_bonus")) {
    bonus->SetSiblingIndex(progressbar->Owner().SiblingIndex() + 1);  // else it covers the number
    bonus_progressbar = &LinearSmoothProgressBar::Setup(*bonus);
    progress_x2_animator = &Plate("progress_x2").As<Animator>();
  }
  done_mark = &Plate("done_mark").As<Animator>();
  reward_root = &Plate("counter").As<Animator>();
  reward_icon = Plate("counter/icon");

  handlers.push_back(AddComponentOnce<AnimationEventListner>(card).on_event.Subscribe(
      [this](const std::string& name) { OnAnimEvent(name); }));
  // Compares with quest_id, the quest on the card, since a sequence may already have moved on to
  // another. Only the flag is cleared; the card keeps its look until a spoil motion is played.
  handlers.push_back(quests.OnQuestSpoiled.Subscribe([this](GlobalQuest& quest) {
    if (quest.conf.id == quest_id) is_seen_spoiled = false;
  }));
  for (auto* event : {&quests.OnQuestActivated, &quests.OnQuestReactivated, &quests.OnQuestRegenerated})
    handlers.push_back(event->Subscribe([this](GlobalQuest& quest) { ConsiderNewTask(quest); }));
  handlers.push_back(quests.OnQuestTaskProgressChanged.Subscribe([this](GlobalQuest& quest, GlobalQuestTask& task) {
    if (quest.conf.id == quest_id && task.conf.id == task_id) OnProgressChanged(*this);
  }));
  slot_root.OnPress([this] { OnClick(*this); });
}

std::uint32_t SlotView::GetCurrentQuestId() const {
  return quest_sequence ? quest_sequence->GetCurrentQuestId() : spec.quest_id;
}

// The new task may be that of the next quest in the sequence. A card that still shows its last task turns by itself.
void SlotView::ConsiderNewTask(const GlobalQuest& quest) {
  // The title is active only while the card shows a task, because SetTaskPartsActive(false) hides
  // it.
  if (quest.conf.id != GetCurrentQuestId() || Plate("text_title")->IsActive()) return;
  quest_id = quest.conf.id;
  is_seen_activated = false;
  OnReactivated(*this);
}

GlobalQuest& SlotView::GetQuest() const {
  return quests.GetQuestById(quest_id);
}

GlobalQuestTask* SlotView::FindTask() const {
  return GlobalQuestExtensions::GetQuestTaskById(GetQuest(), task_id);
}

// Looks of the card

void SlotView::Update() {
  quest_id = GetCurrentQuestId();
  const GlobalQuest& quest = GetQuest();
  GlobalQuestTask* const task = FindTask();
  // This return leaves both seen flags as they are, which is why ConsiderNewTask clears
  // is_seen_activated itself: Play then turns the card before anything else.
  if (!task || IsAway(quest) || (quest.IsActive() && !quest.IsSeenReactivated())) return ShowComingSoon();
  ShowTask(*task);
  is_seen_spoiled = quest.IsSeenSpoiled();
  is_seen_activated = quest.IsSeenReactivated();
}

void SlotView::SetTaskPartsActive(bool active) const {
  for (const char* part : {"text_title", "icon", "counter", "progressbar", "text_progress"}) Plate(part).Show(active);
  // The mark is off in both looks; PlayCompleteAnim is what switches it on.
  done_mark->Owner().SetActive(false);
  if (const Place soon = slot_root->Find("card/plate/text")) {
    soon.Show(!active);
    // The time left in the event decides between the two texts: a quest that will bring no tasks
    // within it gets the second one.
    const bool has_next = GetQuest().WillBringTasks(gvnt.SecondsLeft());
    soon.Write(L::T(has_next ? "Новое задание скоро!" : "Новых заданий больше не будет"));
  }
}

void SlotView::ShowComingSoon() {
  SetTaskPartsActive(false);
}

void SlotView::ShowTask(GlobalQuestTask& task) {
  // A task already seen complete gets the coming-soon look. Its title, numbers and icon are still
  // written, but stay hidden.
  const bool is_over = task.IsSeenComplete();
  SetTaskPartsActive(!is_over);
  Plate("text_title").Write(task.conf.title());
  Plate("counter/txt_01").Write(L::T("Награда"));
  Plate("counter/txt_02").Write(std::to_string(task.conf.reward));
  // PlayCompleteAnim leaves the mark open and the counter closed, so both are put back for the
  // next task.
  done_mark->Play("closed");
  reward_root->Play("opened");
  reward_icon.Draw(UIRewardUtils::GetIcon(std::uint32_t(gvnt.shop.currency), true), FIT);
  Plate("icon").Draw(GlobalQuestExtensions::GetTaskTargetIcon(task), FIT);
  // Draws the progress last seen and not the present one. With 2 of 8 seen the bar stands at 0.25,
  // without motion, and UpdateProgress starts from there.
  const std::uint32_t seen = task.GetLastSeenProgress(), target = task.GetMaxProgress();
  progressbar->SetProgress(Share(seen, target), false);
  text_progress->SetProgress(float(seen), float(target), false);
}

void SlotView::OnAnimEvent(const std::string& name) {
  if (name != "middle") return;
  // The mark must come before Update, which would otherwise show an active quest as coming soon.
  if (GetQuest().IsActive()) SetSeenReactivated();
  Update();
}

// State of the quest

bool SlotView::IsActivated() const {
  return GetQuest().IsActive();
}

bool SlotView::IsSpoiled() const {
  return GetQuest().IsSpoiled();
}

bool SlotView::IsComplete() const {
  const GlobalQuestTask* const task = FindTask();
  return task && !IsAway(GetQuest()) && task->IsComplete();
}

bool SlotView::IsSeenComplete() const {
  const GlobalQuestTask* const task = FindTask();
  return task && !IsOver(GetQuest()) && task->IsSeenComplete();
}

bool SlotView::HasNotSeenProgress() const {
  const GlobalQuestTask* const task = FindTask();
  // Compared with the cumulative progress, so a gain that comes from the bonus alone counts as
  // unseen too.
  return task && !IsAway(GetQuest()) && task->GetLastSeenProgress() < task->GetCumulativeProgress();
}

// Written in both places: the quest's own mark decides what Update draws, while the flag is what
// Plan reads through IsSeenSpoiled.
void SlotView::SetSeenSpoiled() {
  GetQuest().SetSeenSpoiled();
  is_seen_spoiled = true;
}

void SlotView::SetSeenReactivated() {
  GetQuest().SetSeenReactivated();
  is_seen_activated = true;
}

// The quest may let go of the task while it tells of this.
void SlotView::UpdateLastSeenProgress() {
  // Does nothing once the quest is seen spoiled or seen finished, so a caller has to record
  // progress before it sets such a mark.
  if (IsOver(GetQuest()) || !FindTask()) return;
  const auto task = FindTask()->shared_from_this();
  task->SetLastSeenProgress(task->GetCumulativeProgress());
}

// Animations of the card

Task<void> SlotView::UpdateProgress() {
  if (IsOver(GetQuest()) || !HasNotSeenProgress()) co_return;
  const GlobalQuestTask& task = *FindTask();
  // With a bonus bar the main bar stops at the task's own progress and UpdateBonusProgress does
  // the rest. For progress 4, cumulative 6 and target 8, the main bar goes to 0.5, the bonus bar
  // grows from 0.5 to 0.75, and then the main bar follows to 0.75. Without a bonus bar the main
  // one goes straight to 0.75.
  const std::uint32_t progress = bonus_progressbar ? task.GetProgress() : task.GetCumulativeProgress();
  progressbar->SetProgress(Share(progress, task.GetMaxProgress()), true, PROGRESS_TWEEN_TIME);
  text_progress->SetProgress(float(progress), float(task.GetMaxProgress()), true, PROGRESS_TWEEN_TIME);
  co_await Seconds{PROGRESS_TWEEN_TIME};
}

Task<void> SlotView::UpdateBonusProgress() {
  if (!bonus_progressbar || IsOver(GetQuest()) || !HasNotSeenProgress()) co_return;
  const GlobalQuestTask& task = *FindTask();
  // All the numbers are read before the first wait, so nothing after it depends on the task still
  // being there.
  const std::uint32_t progress = task.GetProgress(), all = task.GetCumulativeProgress(), target = task.GetMaxProgress();
  // When the task's own progress has reached the target the main bar is already full, and a bonus
  // would have no room to show.
  if (task.GetBonusProgress() == 0 || progress >= target) co_return;
  progress_x2_animator->SetTrigger("open");
  // Set without motion to where the main bar ends, so that the bonus grows out of it.
  bonus_progressbar->SetProgress(Share(progress, target), false);
  bonus_progressbar->SetProgress(Share(all, target), true, PROGRESS_TWEEN_TIME);
  co_await Seconds{PROGRESS_TWEEN_TIME};
  progress_x2_animator->SetTrigger("close");
  // The trigger doesn't take effect at once. Without waiting for the state to begin, UntilLeft
  // would find the animator outside it and end immediately.
  co_await UntilIn(progress_x2_animator, "close");
  co_await UntilLeft(progress_x2_animator, "close");
  progressbar->SetProgress(Share(all, target), true, PROGRESS_TWEEN_TIME);
  text_progress->SetProgress(float(all), float(target), true, PROGRESS_TWEEN_TIME);
  co_await Seconds{PROGRESS_TWEEN_TIME};
  // The main bar now covers the same stretch, so the bonus bar is emptied for the next time.
  bonus_progressbar->SetProgress(0, false);
}

Task<void> SlotView::PlayCompleteAnim() {
  reward_root->SetTrigger("close");
  co_await NextFrame{};
  co_await UntilIn(reward_root, "closed");
  reward_root->Owner().SetActive(false);
  // SetTaskPartsActive left the mark switched off, so it is switched on before it gets its
  // trigger.
  done_mark->Owner().SetActive(true);
  done_mark->SetTrigger("open");
  co_await NextFrame{};
  co_await UntilIn(done_mark, "opened");
}

Task<void> SlotView::PlayFlipAnim() {
  animator->SetTrigger(FLIP);
  // Waits for the turn to begin and then to end. The "middle" event falls in between, so the card
  // has its new face when this routine returns.
  co_await UntilIn(animator, FLIP);
  co_await NextFrame{};
  co_await UntilLeft(animator, FLIP);
}

Task<void> SlotView::PlaySpoilAnim() {
  // Sets only the mark. The turn that PlaySpoiled plays next then finds the quest over, and Update
  // draws the coming-soon text.
  SetSeenSpoiled();
  co_await NextFrame{};
}

ResourceCounter::ResourceCounter(Place icon, SceneObject& text, std::uint32_t currency)
    : icon(icon), counter(&UIExtensions::MakeStockCounter(text, currency)) {
  icon.Draw(UIRewardUtils::GetIcon(currency, true), FIT);
}

ResourceCounter::ResourceCounter(Place root, std::uint32_t currency)
    : ResourceCounter(root["image/icon"], root["image/text_counter"], currency) {}

void ResourceCounter::Hold(bool hold) const {
  counter->SetEnabled(!hold);
}

}  // namespace game
