/*
 * Builds a row of cards for the daily and the permanent quest and plays what has changed since the
 * player last looked. Cards don't animate by themselves: they report a change, which only sets
 * unseen_card, and Update queues ShowChanges once the script queue is free and the tab is active.
 * One pass fills bars and claims rewards; closing and opening the claimed cards is left to a
 * further pass, which ClaimCard asks for by setting the flag again. Init has to come first, since
 * the quests, the cards and the queue are set there.
 */
#include "battlepass/quests/ui_battle_pass_quests_behaviour.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_progress.h"
#include "battlepass/quests/ui_quest_card_renew_timer_behaviour.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/button.h"
#include "engine/canvas/scroll_view.h"
#include "progression/global_quests/global_quest_system.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/tween.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/enabled_watcher.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/input_lock.h"

namespace game {

using engine::Ref;
using engine::Seconds;
using engine::Task;
using engine::Until;

namespace {

constexpr const char* QUESTS = "panel_anchor/panel_anim/quests";
constexpr const char* ROW = "scroll_view/viewport/content";
constexpr const char* COUNTER = "panel_anchor/panel_anim/panel_left/icon";
// The flight has a head start of 0.25 of its 0.5 seconds, so the medals are halfway when the card
// begins to play its completion.
constexpr float FLIGHT_TIME = 0.5f, FLIGHT_HEAD_START = 0.25f;

}  // namespace

Place UIBattlePassQuestsBehaviour::Part(std::string_view path) const {
  return Place(Owner())[QUESTS][path];
}

// The order matters. CheckAlarm looks at the cards, so both quests are set up before it. It may
// also switch the tab on before the watcher is attached, which is why the active state is asked
// for once more at the end; otherwise a tab that is already open would stay unfilled.
void UIBattlePassQuestsBehaviour::Init(BattlePass& of, ScriptTaskManager& queue, Actions on_events) {
  pass = &of;
  script = &queue;
  actions = std::move(on_events);
  const Place row = Part(ROW);
  row["daily_title/text"].Write(L::T("Ежедневные"));
  row["permanent_title/text"].Write(L::T("Постоянные"));
  row["daily_title/daily_timer_container/text"].Write(L::T("Обновится через"));
  row["card"].Hide();
  SetupDailyQuests();
  SetupPermanentQuests();
  CheckAlarm();
  const Place tab = Place(Owner())[QUESTS];
  AddComponentOnce<EnabledWatcher>(tab).Init([this] { UpdateContent(); });
  if (tab->IsActive()) UpdateContent();
}

GlobalQuest* UIBattlePassQuestsBehaviour::GetQuest(const ConfBattlePassQuestSlot& slot) const {
  return BattlePassExtensions::GetQuest(slot, *G::self->global_quests, true);
}

void UIBattlePassQuestsBehaviour::SetupDailyQuests() {
  daily = GetQuest(pass->GetQuests()->quest_daily);
  Part(ROW).Find("daily_title").Show(daily && !daily->conf.tasks.empty());
  if (!daily) return;
  // The cards follow the order of the quest's record, and each is put before the permanent title,
  // so the daily ones stay together on the left.
  for (const ConfGlobalQuestTask& task : daily->conf.tasks)
    AddCard(*daily, task.id, "permanent_title", QuestCardType::Daily);
  auto& timer = AddComponentOnce<TimerView>(Part(ROW)["daily_title/daily_timer_container/timer/text"]);
  timer.format = TimerView::Format::Interval;
  // Reads the member at each call, so the countdown follows when UpdateTimer puts the next quest
  // of a sequence in its place.
  timer.Init([this] { return std::uint32_t(daily->RemainingTimeForRestart()); });
}

// Without a permanent quest the title and the timer card are hidden and permanent_timer_card stays
// empty, so its other users have to test it first.
void UIBattlePassQuestsBehaviour::SetupPermanentQuests() {
  permanent = GetQuest(pass->GetQuests()->quest_permanent);
  const Place title = Part(ROW)["permanent_title"], timer = Part(ROW)["permanent_timer_card"];
  const bool has_tasks = permanent && !permanent->tasks.empty();
  title.Show(has_tasks);
  timer.Show(has_tasks);
  if (!permanent) return;
  // Done before the cards are made and drawn, because whether a finished card folds away or stays
  // in place depends on how its quest brings new tasks.
  if (pass->GetProgress().IsVip()) permanent->TurnOnImmediateRegen();
  permanent_timer_card = &AddComponentOnce<UIQuestCardRenewTimerBehaviour>(timer);
  permanent_timer_card->Init(*pass, *permanent, actions.OnPermanentTimerSkipTime);
  // This sorts the quest's own list, not a copy, so whoever reads the tasks by index afterwards
  // sees the new order: ids 7, 3, 5 become 3, 5, 7.
  std::ranges::sort(permanent->tasks, {}, &GlobalQuestTask::id);  // the oldest first
  for (const auto& task : permanent->tasks)
    AddCard(*permanent, task->conf.id, "permanent_timer_card", QuestCardType::Permanent);
}

void UIBattlePassQuestsBehaviour::EndWaiting() {
  if (permanent) permanent->TurnOnImmediateRegen();
}

// Clones the hidden template and puts it where the object named by before stands. If that one is
// at index 2, a clone from the end of the row takes 2 and pushes it to 3, so the next clone lands
// between them and the cards keep the order of the calls.
void UIBattlePassQuestsBehaviour::AddCard(GlobalQuest& quest, std::uint32_t task_id, const char* before,
                                          QuestCardType type) {
  const Place row = Part(ROW);
  SceneObject& object = CloneTpl(row["card"]);
  object.SetActive(true);
  object.SetSiblingIndex(row[before]->SiblingIndex());
  cards.push_back(&AddComponentOnce<UIQuestCardBehaviour>(object));
  cards.back()->Init(*pass, quest, task_id, *G::self->global_quests, type, [this] { unseen_card = true; });
}

// The window begins with its tasks when there is news of them.
void UIBattlePassQuestsBehaviour::CheckAlarm() {
  if (std::ranges::any_of(cards, &UIQuestCardBehaviour::HasNotSeenProgress))
    Place(Owner())["panel_anchor/panel_anim/tabs/quests"].As<engine::Toggle>().Set(true);
}

// Draws every card at the progress last seen and only then queues the animations, which start from
// that state.
void UIBattlePassQuestsBehaviour::UpdateContent() {
  for (UIQuestCardBehaviour* card : cards) card->UpdateContent();
  if (permanent_timer_card) permanent_timer_card->UpdateState();
  UpdateTimer();
  UpdateTaskProgress();
}

// News that come while something else plays are shown together afterwards.
void UIBattlePassQuestsBehaviour::Update() {
  // The flag stays set while any of this holds, so news are delayed but not lost. Before Init
  // there is no queue yet.
  if (!unseen_card || !script || script->IsBusy() || !Place(Owner())[QUESTS]->IsActiveSelf()) return;
  // Cleared before the pass is queued: a change that comes while it plays sets the flag again and
  // gets a pass of its own.
  unseen_card = false;
  UpdateTaskProgress();
}

void UIBattlePassQuestsBehaviour::UpdateTaskProgress() {
  script->Add(MakeNode<SysScript::PerformCoroutineTask>([this] { return ShowChanges(); }, this));
}

// ShowChanges fills all bars before the first reward is given; what opens or closes comes when nothing else is left.
// Only tasks that begin anew open first: the player may have come farther with them before looking.
Task<void> UIBattlePassQuestsBehaviour::ShowChanges() {
  // Held until the coroutine ends, through all its waits, so the player can't tap into a
  // half-finished change.
  const InputLock lock;
  const bool is_first = std::exchange(first_show, false);
  bool has_shown = false;
  if (std::ranges::any_of(cards, &UIQuestCardBehaviour::BeginsAnew)) has_shown = co_await OpenCards();
  for (UIQuestCardBehaviour* card : cards) {
    if (!card->HasNotSeenProgress()) continue;
    co_await ShowProgress(*card);
    has_shown = true;
  }
  // A second loop, so that a card filled above is claimed only after the other bars have moved
  // too.
  for (UIQuestCardBehaviour* card : cards) {
    if (!card->IsComplete() || card->IsSeenComplete()) continue;
    co_await ClaimCard(*card);
    has_shown = true;
  }
  // Left out when something was shown above. A card claimed in this pass is now marked closed and
  // has set unseen_card, so the next pass finds it here.
  if (!has_shown) has_shown = co_await OpenCards();
  // On the first pass with no news at all, the row moves to the first task the player can still
  // work on.
  if (!has_shown && is_first) {
    const auto open = std::ranges::find_if(cards, [](const auto* c) { return c->IsActivated() && !c->IsComplete(); });
    if (open != cards.end()) co_await ScrollTo((*open)->Owner());
  }
  actions.UpdateTaskComplete();
}

Task<void> UIBattlePassQuestsBehaviour::ShowProgress(UIQuestCardBehaviour& card) {
  co_await ScrollTo(card.Owner());
  co_await card.UpdateProgress();
  co_await card.UpdateBonusProgress();
  // A complete card keeps its old mark here, because ClaimTask has to set it together with the
  // reward.
  if (!card.IsComplete()) card.UpdateLastSeenProgress();
}

Task<void> UIBattlePassQuestsBehaviour::ClaimCard(UIQuestCardBehaviour& card) {
  co_await ScrollTo(card.Owner());
  const std::shared_ptr task = card.GetTask();  // its quest may replace it meanwhile
  // Granted before anything is animated, so the reward doesn't depend on the flight reaching its
  // end.
  BattlePassExtensions::ClaimTask(*pass, card.GetQuest(), *task);
  const engine::Routine flight = StartRoutine(FlyReward(card));
  co_await Seconds{FLIGHT_HEAD_START};
  co_await card.PlayCompleteAnim();
  co_await flight;
  // Marks the task that was claimed, not card.SetClosed, which would mark whatever task the card
  // holds by now.
  task->SetCardClosed(true);
  unseen_card = true;
  UpdateTimer();
}

// Sends a copy of the reward icon to the counter and waits for it and for the counter's own
// reaction. The copy is made before the icon is hidden and leaves the row for the window, keeping
// its place on the screen.
Task<void> UIBattlePassQuestsBehaviour::FlyReward(UIQuestCardBehaviour& card) {
  const Place icon = Place(card.Owner())["face/reward_root/icon"];
  const Ref flying = &CloneTpl(icon);
  icon.Hide();
  flying->SetParent(&Owner(), engine::Keep::World);
  flying->SetActive(true);
  // The callback holds its own share of the flag, so it can still write to it if this coroutine
  // has gone.
  const auto has_landed = std::make_shared<bool>(false);
  Tween::PickupReward(*flying, Place(Owner())[COUNTER]->transform.Position(), 2, FLIGHT_TIME, 1,
                      [has_landed](Ref<SceneObject>) { *has_landed = true; });
  const auto is_there = [landed = has_landed.get()] { return *landed; };
  co_await Until{is_there};
  if (flying) flying->Destroy();
  co_await actions.RewardFlightCompleteRoutine();
}

// Tasks that are new, done with or over. Answers whether there were any.
Task<bool> UIBattlePassQuestsBehaviour::OpenCards() {
  // The changed cards are all found first: that one was seen is news for the others of its quest.
  std::vector<UIQuestCardBehaviour*> changed = cards;
  // Keeps cards with a new or restarted task, those marked closed after a claim, and those whose
  // quest was spoiled without the player having seen it.
  std::erase_if(changed, [](const UIQuestCardBehaviour* card) {
    const bool is_new = !card->IsSeenReactivatedTask() || card->BeginsAnew();
    return !is_new && !card->IsClosed() && !(card->GetQuest().IsSpoiled() && !card->IsSeenSpoiled());
  });
  UIQuestCardBehaviour* const first = changed.empty() ? nullptr : changed.front();
  const bool unfolds = first && first->IsFolded();  // until then there is nothing to scroll to
  if (first && !unfolds) co_await ScrollTo(first->Owner());
  std::vector<Task<void>> shows;
  for (UIQuestCardBehaviour* card : changed) shows.push_back(ShowNewState(*card));
  if (permanent_timer_card && permanent_timer_card->CanPlayOpenAnimation())
    shows.push_back(
        permanent_timer_card->PlayOpenAnimation([this] { return ScrollTo(permanent_timer_card->Owner()); }));
  if (shows.empty()) co_return false;
  // All changed cards move at the same time, and the pass goes on when the last one is done.
  co_await engine::All(std::move(shows));
  if (unfolds) co_await ScrollTo(first->Owner());
  UpdateTimer();
  co_await Seconds{0.5f};
  co_return true;
}

// The first matching case wins, so a card with a new task opens it even if it is also marked
// closed. The marks are set before the animation is awaited, so the same change isn't picked up
// twice.
Task<void> UIBattlePassQuestsBehaviour::ShowNewState(UIQuestCardBehaviour& card) {
  if (!card.IsSeenReactivatedTask()) {
    card.SetClosed(false);
    card.SetSeenReactivatedTask();
    if (permanent_timer_card) co_await permanent_timer_card->PlayCloseAnimation();
    if (card.GetQuest().regen_immediately && !card.IsFolded())
      co_await card.PlayCloseAnim();  // it has never gone, and turns over
    else
      co_await card.PlayOpenAnim();
  } else if (card.BeginsAnew()) {
    card.SetClosed(false);
    card.SetSeenReactivated();
    co_await card.PlayOpenAnim();
  } else if (card.IsClosed()) {
    card.SetClosed(false);
    co_await card.PlayCloseAnim();
  } else {
    // Has to come before SetSeenSpoiled: once the end counts as seen the quest is over, and
    // UpdateLastSeenProgress does nothing.
    card.UpdateLastSeenProgress();
    card.SetSeenSpoiled();
    co_await card.PlayCloseAnim();
  }
}

Task<void> UIBattlePassQuestsBehaviour::ScrollTo(SceneObject& card) {
  auto& scroll = Place(Owner())[QUESTS]["scroll_view"].As<engine::ScrollView>();
  return UIExtensions::DoScrollTo(&scroll, &AsComponent<engine::RectTransform>(card), UIExtensions::Axis::Horizontal,
                                  SCROLL_TWEEN_TIME);
}

// Counts down to the next tasks of the day once there are none.
void UIBattlePassQuestsBehaviour::UpdateTimer() {
  if (daily) daily = GetQuest(pass->GetQuests()->quest_daily);  // the next one of a sequence may have begun
  const bool is_over = daily && (daily->IsSeenFinished() || daily->IsSeenSpoiled());
  // The countdown shows only when the player has seen the daily quest end and the rest of the
  // season is long enough to bring tasks again.
  Part(ROW)["daily_title/daily_timer_container"].Show(is_over && daily->WillBringTasks(pass->SecondsLeft()));
}

}  // namespace game
