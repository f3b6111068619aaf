#include "progression/daily_quests/daily_quest_activity.h"

#include <memory>

#include "analytics/lines/nstats_reporter.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "net/content/dlc_dependencies.h"
#include "progression/daily_quests/daily_quest_progress.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/daily_quests/windows/ui_daily_quest_rewards.h"
#include "progression/daily_quests/windows/ui_daily_quest_start.h"
#include "progression/inventory/limits.h"
#include "progression/record_names.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"
#include "world/idle/game_mode_idle.h"

namespace game {

class DailyQuestActivity::GameModeIsStoryManagedGuard final : public BehaviorTreeTerminalNode {
 public:
  BHS execute() override {
    return G::self->game_loop->current_mode() == GameMode::StoryManaged ? BHS::RUNNING : BHS::FAILURE;
  }
};

class DailyQuestActivity::ActivityRoutine final : public SysScript::IEnumeratorNode {
 protected:
  using NodeSteps = SysScript::NodeSteps;

  NodeSteps Routine() override {
    const bool is_free = GameModeIdle::IdleHUDExists() && !UI::RequiresUserInteraction();
    if (!is_free || G::self->dlc_dependencies->SyncIsInProgress()) co_return;
    while (UI::Exists<UIDailyQuestStartOrange>()) co_yield BHS::RUNNING;
    if (!UI::input_enabled()) co_return;
    if (StartWindowIsDue()) {
      co_yield ShowStartWindow();
      co_yield RunQuestTutorial();
      while (UI::Exists<UIDailyQuestStartOrange>()) co_yield BHS::RUNNING;
    }
    co_yield ShowProgress();
  }

 private:
  enum class Progress { Playing, Done, Failed };

  static constexpr EnumLimit NEXT_TO_ANNOUNCE = EnumLimit::daily_quest_start_window_quest_id;

  static DailyQuestSystem& daily_quests() { return *G::self->daily_quests; }

  static bool StartWindowIsDue() {
    return daily_quests().HasCurrentQuest() &&
           daily_quests().current_quest->id >= G::self->limits->TryGetValue(NEXT_TO_ANNOUNCE);
  }

  static NodeSteps ShowStartWindow() {
    const DailyQuest& quest = *daily_quests().current_quest;
    G::self->limits->Set(NEXT_TO_ANNOUNCE, std::int32_t(quest.id + 1), G::GetTimeStamp());
    G::self->nstats->CustomEvent("/daily_tasks/start/" + ShortAlias(quest.conf));
    UI::NeedSendStats();
    co_yield Await(UI::OpenAsync<UIDailyQuestStartOrange>());
  }

  static NodeSteps RunQuestTutorial() {
    const auto* const proto = G::self->conf->Find<ProtoTutorial>("@tutorial/idle/daily_quest");
    if (!proto) co_return;
    const EnumTutorialState state = G::self->tutorial->GetTutorialState(proto->id);
    if (state == EnumTutorialState::Active || state == EnumTutorialState::Complete) co_return;
    G::self->tutorial->RunTutorial(*proto, {.force_run = true});
    while (G::self->tutorial->IsBusy()) co_yield BHS::RUNNING;
    while (UI::Exists<UIDailyQuestRewards>()) co_yield BHS::RUNNING;
  }

  // The bar goes with its HUD, which may close at any time.
  static NodeSteps ShowProgress() {
    const UIHudElements* const hud = UI::Find<UIHudElements>();
    const Ref<UIDailyQuestProgress> bar = hud ? hud->GetDailyQuestProgress() : nullptr;
    while (bar && bar->in_animation()) co_yield BHS::RUNNING;
    if (!bar) co_return;
    daily_quests().TryPickCurrentQuest(G::GetTimeStamp());
    if (!daily_quests().HasCurrentQuest() || !bar->data) co_return;

    if (daily_quests().HasProgressToShow() || daily_quests().current_quest->HasRewardToCollect()) {
      const auto progress = PlayProgress(*bar);
      while (bar && bar->in_animation()) {
        UI::Close<UIDailyQuestStartOrange>({.state_mask = UI::Open});
        UI::Close<UIDailyQuestRewards>({.state_mask = UI::Open});
        co_yield BHS::RUNNING;
      }
      if (*progress != Progress::Done) co_return;
    }
    co_yield BHS::SUCCESS;
  }

  static std::shared_ptr<Progress> PlayProgress(UIDailyQuestProgress& bar) {
    const auto progress = std::make_shared<Progress>(Progress::Playing);
    bar.PlayProgress([progress] { *progress = Progress::Done; }, [progress] { *progress = Progress::Failed; });
    return progress;
  }
};

DailyQuestActivity::DailyQuestActivity() : ScriptGameActivity("DailyQuestActivity") {
  Add(Script::Paral(MakeNode<GameModeIsStoryManagedGuard>(), MakeNode<ActivityRoutine>()));
}

}  // namespace game
