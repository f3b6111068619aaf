/*
 * Shows one task of a quest as a card and keeps track of what the player has already seen of it.
 * Events of the quest system change only the card's quest, task and flags and call on_change;
 * nothing is drawn then. The owner later asks the predicates what is new and runs the matching
 * animation, and the flip redraws the card when its animation reports "middle". The picture may
 * therefore lag behind the quest on purpose. The task can be null when the quest has none with the
 * card's id, so the predicates test it first.
 */
#include "battlepass/quests/ui_quest_card_behaviour.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "progression/global_quests/global_quest_system.h"
#include "records/battlepass/battle_pass.h"
#include "ui/motion/ui_routines.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"

namespace game {

using engine::Animator;
using engine::NextFrame;
using engine::Ref;
using engine::Seconds;
using engine::Task;

namespace {

Task<void> PlayState(SceneObject& object, const char* state) {
  return UIRoutines::WaitAnimation(&AsComponent<Animator>(object), state);
}

// The next quest of a sequence may number its tasks anew. Then the card goes on with the one in the same place.
std::uint32_t FindSameTask(const ConfGlobalQuest& from, std::uint32_t task, const ConfGlobalQuest& to) {
  const auto find = [task](const ConfGlobalQuest& quest) {
    return std::ranges::find(quest.tasks, task, &ConfGlobalQuestTask::id);
  };
  const std::ptrdiff_t place = find(from) - from.tasks.begin();
  // An id that the next quest also has is kept. Otherwise the place decides: with tasks 1, 2, 3
  // before and 11, 12, 13 now, task 2 stands at place 1 and becomes 12. If the next quest is too
  // short for that place the old id stays, and the card finds no task.
  return find(to) == to.tasks.end() && place < std::ssize(to.tasks) ? to.tasks[std::size_t(place)].id : task;
}

}  // namespace

// Takes a Ref and tests it after each wait, since the object may be destroyed between two frames.
// The height is read anew each time, so only the width changes: from 0 to 200, half the time gives
// 100.
Task<void> ChangeWidth(Ref<SceneObject> object, float duration, float from, float to) {
  const auto set = [object](float part, float begin, float end) {
    auto& rect = AsComponent<engine::RectTransform>(*object);
    rect.SetSize({begin + (end - begin) * part, rect.Size().y});
  };
  for (float time = 0; time < duration; time += engine::Scenes::Get().clock.delta) {
    if (!object) co_return;
    set(Ease(engine::Easing::QuadraticEaseInOut, time / duration), from, to);
    co_await NextFrame{};
  }
  // The loop stops without having drawn the end. With 0.2 seconds and frames of 0.15 it draws at 0
  // and 0.15, and this line sets the exact final width, as it does for a duration of 0.
  if (object) set(1, from, to);
}

Place UIQuestCardBehaviour::Part(std::string_view path) const {
  return Place(Owner())[path];
}

void UIQuestCardBehaviour::Init(const BattlePass& season, GlobalQuest& of, std::uint32_t task_conf_id,
                                GlobalQuestSystem& quests, QuestCardType card_type,
                                std::function<void()> when_changed) {
  pass = &season;
  quest = &of;
  task_id = task_conf_id;
  type = card_type;
  on_change = std::move(when_changed);
  // Read before the card is ever folded, because PlayOpenAnim needs the full width to unfold to.
  width = AsComponent<engine::RectTransform>(Owner()).Size().x;
  progressbar = &LinearSmoothProgressBar::Setup(Part("face/progressbar"));
  bonus_progressbar = &LinearSmoothProgressBar::Setup(Part("face/bonus_progressbar"));
  text_progress = &SmoothProgressText::Setup(Part("face/text_progress"));
  UpdateTask();
  Listen(quests);
}

// Listen compares quests by their records, so that the card goes on with what takes the place of its quest or task.
void UIQuestCardBehaviour::Listen(GlobalQuestSystem& quests) {
  const auto is_mine = [this](const GlobalQuest& other) { return other.conf.id == quest->conf.id; };
  const auto on_started = [this](GlobalQuest& started) { OnQuestReactivated(started); };
  const auto on_spoiled = [this, is_mine](const GlobalQuest& spoiled) {
    if (!is_mine(spoiled)) return;
    is_seen_spoiled = false;
    // The end of the quest overrides a new task not yet shown; otherwise ShowNewState would open
    // that task instead of closing the card.
    is_seen_reactivated_task = true;
    on_change();
  };
  const auto on_regenerated = [this, is_mine](const GlobalQuest& regenerated) {
    if (!is_mine(regenerated)) return;
    // Holding the old task keeps it alive, so its address can't be reused and the comparison below
    // is reliable. Cards whose task was not replaced stay quiet.
    const auto before = task;
    UpdateTask();
    if (task == before) return;
    is_seen_reactivated_task = false;
    on_change();
  };
  const auto on_progress = [this](const GlobalQuest&, const GlobalQuestTask& changed) {
    if (&changed == task.get()) on_change();
  };
  events = {quests.OnQuestActivated.Subscribe(on_started), quests.OnQuestReactivated.Subscribe(on_started),
            quests.OnQuestSpoiled.Subscribe(on_spoiled), quests.OnQuestRegenerated.Subscribe(on_regenerated),
            quests.OnQuestTaskProgressChanged.Subscribe(on_progress)};
}

// OnAnimationEvent changes the card in the middle of a flip, when its face can't be seen.
void UIQuestCardBehaviour::OnAnimationEvent(const std::string& name) {
  if (name != "middle") return;
  // Turning the card open is what marks the restart as seen. While PlayCloseAnim runs, skip_seen
  // prevents that, so a restart arriving during the flip is still shown later.
  if (quest->IsActive() && !skip_seen) SetSeenReactivated();
  UpdateContent();
}

// Accepts the card's own quest starting again, or another one of the same sequence. Sequence 0
// means none; without that test any two quests outside a sequence would be taken for each other.
void UIQuestCardBehaviour::OnQuestReactivated(GlobalQuest& started) {
  const bool follows = quest->conf.quest_sequence != 0 && started.conf.quest_sequence == quest->conf.quest_sequence;
  if (&started != quest && !follows) return;
  // Needs the record of the old quest, so it runs before the pointer is replaced.
  if (&started != quest) task_id = FindSameTask(quest->conf, task_id, started.conf);
  quest = &started;
  UpdateTask();
  is_seen_activated = false;
  is_seen_reactivated_task = true;
  on_change();
}

void UIQuestCardBehaviour::UpdateTask() {
  GlobalQuestTask* found = GlobalQuestExtensions::GetQuestTaskById(*quest, task_id);
  // Shares ownership, so the card can still show a task that its quest has dropped.
  task = found ? found->shared_from_this() : nullptr;
}

// True only once the player has seen the end. A quest that ended unseen is not over here, so its
// last progress and reward can still be shown.
bool UIQuestCardBehaviour::IsOver() const {
  return quest->IsSeenFinished() || quest->IsSeenSpoiled();
}

bool UIQuestCardBehaviour::IsComplete() const {
  return task && !IsOver() && !quest->IsInactive() && task->IsComplete();
}

bool UIQuestCardBehaviour::IsSeenComplete() const {
  return task && !IsOver() && task->IsSeenComplete();
}

bool UIQuestCardBehaviour::HasNotSeenProgress() const {
  // Compares with the total including the bonus: one first-try win gives a total of 2, which is
  // news against a last seen 0.
  return task && !IsOver() && !quest->IsInactive() && task->GetLastSeenProgress() < task->GetCumulativeProgress();
}

bool UIQuestCardBehaviour::IsFolded() const {
  // The exact comparison works because both ways of folding, UpdateContent and ChangeWidth, finish
  // by setting the width to exactly 0.
  return AsComponent<engine::RectTransform>(Owner()).Size().x == 0;
}

// The mark on the quest is shared by all its cards, while the flag tells whether this card has
// shown the restart itself.
void UIQuestCardBehaviour::SetSeenReactivated() {
  quest->SetSeenReactivated();
  is_seen_activated = true;
}

void UIQuestCardBehaviour::SetSeenSpoiled() {
  quest->SetSeenSpoiled();
  is_seen_spoiled = true;
}

void UIQuestCardBehaviour::SetClosed(bool closed) {
  if (task) task->SetCardClosed(closed);
}

void UIQuestCardBehaviour::UpdateLastSeenProgress() {
  if (task && !IsOver()) task->SetLastSeenProgress(task->GetCumulativeProgress());
}

// Looks of the card

void UIQuestCardBehaviour::UpdateContent() {
  // An active quest whose restart is unseen also waits, so that its tasks appear by turning the
  // card over and not at once.
  const bool waits_for_start = IsOver() || quest->IsInactive() || (quest->IsActive() && !quest->IsSeenReactivated());
  is_seen_spoiled = quest->IsSeenSpoiled();
  is_seen_activated = quest->IsSeenReactivated();
  if (waits_for_start || !task) return ShowPlaceholder(true);
  const bool is_done = task->IsSeenComplete();
  // The card that counts down to the next tasks takes its place.
  if (is_done && type == QuestCardType::Permanent && !quest->regen_immediately) {
    AsComponent<Animator>(Owner()).Play("closed");
    auto& rect = AsComponent<engine::RectTransform>(Owner());
    rect.SetSize({0, rect.Size().y});
    return;
  }
  // A finished daily card, or a permanent one replaced at once, keeps its width and shows the
  // placeholder until the next task.
  ShowPlaceholder(is_done);
  if (!is_done) FillTask();
}

void UIQuestCardBehaviour::ShowPlaceholder(bool is_shown) {
  Part("face").Show(!is_shown);
  Part("done_mark").Hide();
  Part("text").Show(is_shown);
  const bool has_next = quest->WillBringTasks(pass->SecondsLeft());
  Part("text").Write(L::T(has_next ? "Новое задание скоро!" : "Новых заданий больше не будет"));
  // With nothing to follow, the tick stays for a finished quest but is hidden for one the player
  // has seen spoiled.
  Part("text/picture").Show(has_next || !quest->IsSeenSpoiled());
  Part("text/picture").Draw(has_next ? "offers/hourglass" : "rewards/tick", SpriteFit::PreserveHeight);
}

void UIQuestCardBehaviour::FillTask() {
  const Place face = Part("face");
  face["title"].Write(task->conf.title());
  face["icon"].Draw(GlobalQuestExtensions::GetTaskTargetIcon(*task), SpriteFit::PreserveHeight);
  const Place reward = face["reward_root"];
  // PlayCompleteAnim hides the reward and its flight hides the icon, so both have to be brought
  // back for the next task.
  reward.Show();
  reward.As<Animator>().Play("opened");
  reward["title"].Write(L::T("Награда"));
  reward["amount"].Write(std::to_string(task->conf.reward));
  reward["icon"].Show();
  reward["icon"].Draw(pass->GetProto()->medal_path, SpriteFit::PreserveHeight);
  face["progress_x2"].Hide();
  bonus_progressbar->SetProgress(0, false);
  // Drawn at the last seen progress, not the current one, to leave UpdateProgress a distance to
  // animate.
  const float seen = float(task->GetLastSeenProgress()), target = float(task->GetMaxProgress());
  progressbar->SetProgress(seen / target, false);
  text_progress->SetProgress(seen, target, false);
}

// Animations of the card

Task<void> UIQuestCardBehaviour::UpdateProgress() {
  if (!HasNotSeenProgress()) co_return;
  // Only the plain progress moves here. The last seen mark is left alone, because
  // UpdateBonusProgress asks HasNotSeenProgress again and would otherwise skip the bonus.
  const float progress = float(task->GetProgress()), target = float(task->GetMaxProgress());
  progressbar->SetProgress(progress / target, true, PROGRESS_TWEEN_TIME);
  text_progress->SetProgress(progress, target, true, PROGRESS_TWEEN_TIME);
  co_await Seconds{PROGRESS_TWEEN_TIME};
}

Task<void> UIQuestCardBehaviour::UpdateBonusProgress() {
  // If the plain progress already reaches the target, the bar is full and a bonus has nothing to
  // add.
  if (!HasNotSeenProgress() || task->GetBonusProgress() == 0 || task->GetProgress() >= task->GetMaxProgress())
    co_return;
  const float target = float(task->GetMaxProgress()), total = float(task->GetCumulativeProgress());
  const Place badge = Part("face/progress_x2");
  badge.Show();
  badge.As<Animator>().Play("open");
  // The bonus bar starts where the main one ends and grows ahead of it. With progress 1, bonus 1
  // and target 3 it runs from 1/3 to 2/3, then the main bar catches up and the bonus bar is
  // emptied.
  bonus_progressbar->SetProgress(float(task->GetProgress()) / target, false);
  bonus_progressbar->SetProgress(total / target, true, PROGRESS_TWEEN_TIME);
  co_await Seconds{PROGRESS_TWEEN_TIME};
  co_await PlayState(badge, "close");
  progressbar->SetProgress(total / target, true, PROGRESS_TWEEN_TIME);
  text_progress->SetProgress(total, target, true, PROGRESS_TWEEN_TIME);
  co_await Seconds{PROGRESS_TWEEN_TIME};
  bonus_progressbar->SetProgress(0, false);
}

Task<void> UIQuestCardBehaviour::PlayFlipAnim() {
  return PlayState(Owner(), "flip_short");
}

Task<void> UIQuestCardBehaviour::PlayOpenAnim() {
  if (type == QuestCardType::Daily) {
    co_await PlayFlipAnim();
  } else if (!IsComplete()) {
    // Filled while still folded, since unfolding has no middle in which to change the face unseen.
    // A task that is already complete doesn't unfold.
    UpdateContent();
    co_await ChangeWidth(&Owner(), OPEN_TIME, 0, width);
    co_await PlayState(Owner(), "open");
  }
}

Task<void> UIQuestCardBehaviour::PlayCloseAnim() {
  skip_seen = true;
  if (type == QuestCardType::Daily) {
    co_await PlayFlipAnim();
  } else if (quest->regen_immediately) {
    // Fetches the replacement first, so that the middle of the flip draws the new task.
    UpdateTask();
    co_await PlayFlipAnim();
  } else {
    // Started without waiting, so the animation plays while the card narrows.
    AsComponent<Animator>(Owner()).Play("close");
    co_await ChangeWidth(&Owner(), CLOSE_TIME, width, 0);
  }
  skip_seen = false;
}

Task<void> UIQuestCardBehaviour::PlayCompleteAnim() {
  co_await PlayState(Part("face/reward_root"), "close");
  Part("face/reward_root").Hide();
  Part("done_mark").Show();
  co_await PlayState(Part("done_mark"), "open");
}

}  // namespace game
