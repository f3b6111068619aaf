// The windows that get the screen without having been asked for, and their order.
#include <algorithm>

#include "account/deletion/account_deleting_manager.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "common/side_activities.h"
#include "events/gvnt_hub.h"
#include "minievents/mesa_idle_ui_helper.h"
#include "progression/daily_quests/daily_quest_activity.h"
#include "progression/daily_quests/daily_quest_progress.h"
#include "records/settings/attention.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "services/announcements/announcements_manager.h"
#include "services/haptics.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"
#include "shop/billing/billing.h"
#include "shop/offers.h"
#include "shop/shop_windows.h"
#include "tutorials/contextual_tutorials.h"
#include "tutorials/tutorial.h"
#include "ui/loading/loading_tasks.h"
#include "ui/ui.h"
#include "world/decor/decor_replacement_monitor.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/activities/special_offers_activity.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/tasks/feature_reminders.h"
#include "world/idle/tasks/hud_reminders.h"
#include "world/idle/tasks/shop_tasks.h"
#include "world/idle/tasks/tutorial_tasks.h"
#include "world/next_level.h"
#include "world/quests/quest_reward_milestones.h"
#include "world/quests/quest_system.h"

namespace game {
namespace {

// Two separate systems run tutorials, and either one is enough to keep windows away.
bool AnyTutorialRuns() {
  return G::self->tutorial->IsBusy() || G::self->contextual_tutorial->IsRunningAny();
}

// An event is explained after a level, so nothing waits for that when there is none left.
bool AnEventIsNotExplainedYet() {
  // Without a next level the answer is false, whatever the events say. Otherwise an event whose
  // tutorial can no longer be reached would hold back special offers for good.
  return UIM3Helper::HasNextLevel() && std::ranges::any_of(G::self->gvnt_hub->available, [](const GvntBase* gvnt) {
           // An event counts if it is active, not locked by the story, and its tutorial is either
           // running or not complete. One that is locked by the story blocks nothing.
           return GvntExtensions::IsActive(*gvnt) && !gvnt->is_story_lock &&
                  (GvntExtensions::IsTutorialActive(*gvnt) || !GvntExtensions::IsTutorialComplete(*gvnt));
         });
}

bool IsStoryManaged() {
  return G::self->game_loop->current_mode() == GameMode::StoryManaged;
}

}  // namespace

// Only adds to the list, so it must meet an empty one: InitAfterGameLoad calls it once for a load,
// and Reset empties the list for the next.
void GameModeIdle::AddActivities() {
  const G& g = *G::self;
  // The flag changes two things: special offers get no showing limiter, and the HUD reminders
  // become a plain ScriptActivity in place of a ScriptIdleOnceActivity.
  const bool only_attention = g.feature_list->IsEnable(EnumFeature::USE_ONLY_UI_ATTENTION);
  if (!only_attention) g.special_offers->SetUIShowingLimiter(*g.uis_showing_limiter);
  const auto& settings = SettingsOf<ConfGameActivitiesSettings>(*g.conf, "@global/game_activities_settings");
  // Makes a new node on each call, so that no two activities share one and its running state.
  const auto ready = [] { return MakeNode<IdleReadyForActivity>(); };

  game_activities.Add<DailyQuestActivity>();
  for (auto& activity : SideActivities::AllAnswers(&SideActivity::activity_at_home, "the house"))
    game_activities.Add(std::move(activity));
  game_activities.Add<ScriptActivity>("CheckShowCompetitiveActivityDialogs", MakeNode<SysScript::DelegateExec>([this] {
                                        CheckShowCompetitiveActivityDialogs();
                                      }));
  game_activities.Add<SpecialOffersActivity>(settings.special_offers_activity);
  if (only_attention)
    game_activities.Add<ScriptActivity>("HUDRemindersSequence", ready(), HUDRemindersSequence());
  else
    game_activities.Add<ScriptIdleOnceActivity>("HUDRemindersSequence", ready(), HUDRemindersSequence());
  game_activities.Add<ScriptActivity>("RemindFeedbackSurvey", ready(), MakeNode<RemindFeedbackSurvey>());
  game_activities.Add<ScriptActivity>("RunContextualTutorial", ready(), MakeNode<RunContextualTutorial>());
}

void GameModeIdle::TickFullscreenActivities() {
  // From here on each step may end the tick, so the order is the priority: account deletion and
  // running sequences, pending purchases, the activities, offerwall rewards, side activity
  // dialogs, and announcements last.
  if (G::self->account_deleting->CheckFirstUI() || UIScriptIsRunning()) return;
  if (HandlePendingPromotedIAP::Poll()) return ScheduleUIScript(MakeNode<HandlePendingPromotedIAP>());
  if (SomethingElseHasTheScreen()) return;
  game_activities.Tick();
  if (game_activities.IsBusy()) return;
  // Goes down only on a tick that gets this far with no activity busy, so the mark outlasts
  // windows that hold the screen for long.
  if (has_new_quest_progress()) --has_new_quest_progress_counter;

  if (TickOfferwallRewards(NewSpecialOffersAreAllowed())) return;
  // The dialogs of side activities need a HUD that has been opened, while the offerwall reward
  // above can bring one itself.
  if (ui && G::self->side_activities->CheckFullscreenDialogs()) return;
  CheckPendingAnnouncements();
}

bool GameModeIdle::SomethingElseHasTheScreen() const {
  if (UI::Exists<UIIdleHudBase>(UI::Loading)) return true;  // it would cover the window that comes before it
  if (AnyTutorialRuns() || G::self->loader->IsBusy() || Haptics::CheckTutorial() || IsEventCutsceneActive())
    return true;
  const auto* const hud = UI::Find<UIIdleHudExt>();
  return hud && hud->IsPlayingActivities();
}

void GameModeIdle::MarkNewQuestProgress() {
  // One count for each activity: with 8 in the list, has_new_quest_progress holds for 8 ticks that
  // find no activity busy, which is at least 80 frames at one tick in ten.
  has_new_quest_progress_counter = std::int32_t(game_activities.activities.size());
}

// The story keeps others silent while it teaches something or has progress to show.
bool GameModeIdle::StoryLetsOthersSpeak() const {
  if (current_story_node && current_story_node->idle_tutorial_id != 0) return false;
  // A missing pack, or one without rewards, has nothing to show and so silences nobody. The method
  // needs quests to be set, which Update checks before it ticks the activities.
  const QuestPack* const pack = quests->GetCurrentPack();
  return !pack || !pack->rewards || !pack->rewards->HasNewProgress();
}

bool GameModeIdle::NewSpecialOffersAreAllowed() const {
  const UIIdleHud* const hud = UI::Find<UIIdleHud>();
  // Needs a HUD that is there and not held back by HoldSpecialOffers. The cheap tests come first,
  // and the daily quest bar can be asked only once hud is known not to be null.
  if (!hud || !new_special_offers_are_allowed || AnEventIsNotExplainedYet() || AnyTutorialRuns()) return false;
  if (const UIDailyQuestProgress* bar = hud->GetDailyQuestProgress(); bar && bar->in_animation()) return false;
  const Billing& billing = *G::self->billing;
  // An offer is of use only if it can be bought right away, so billing has to be ready and not
  // occupied by another purchase.
  return StoryLetsOthersSpeak() && !PurchaseIsShown() && !UI::RequiresUserInteraction() && !mesa_ui_helper->busy &&
         billing.IsReady() && !billing.IsBusy();
}

// The reward is given on the way to a new HUD.
bool GameModeIdle::TickOfferwallRewards(bool marketing_allowed) {
  if (!G::self->offerwall_rewards->HasPendingReward()) return false;
  // Closing the bank takes up this tick. The reward is still pending, so a later tick comes back
  // and goes on from here.
  if (CloseBankOnTop()) return true;
  // The reward stays pending, and false lets the other windows have their turn.
  if (!marketing_allowed) return false;
  CloseHud();
  OpenHud();
  return true;
}

bool GameModeIdle::CheckPendingAnnouncements() {
  if (!IdleReadyForActivity::Success() || !IsStoryManaged()) return false;
  G::self->annoucements->Tick();
  // Tells that the announcements were ticked, not that one was shown.
  return true;
}

// Side activities

bool GameModeIdle::CheckShowCompetitiveActivityDialogs() {
  // The loop goes by index: a check may begin or end an activity.
  for (std::size_t i = 0; i < competitive_activities.list.size(); ++i) {
    ICompetitiveActivity& activity = *competitive_activities.list[i];
    // The first activity that shows a dialog ends the round, so two of them can't open windows in
    // the same tick.
    if (G::self->side_activities->CheckDialogOf(activity.GetActivityType(), activity)) return true;
  }
  return false;
}

bool GameModeIdle::MesaUITicksAllowed() const {
  // The decor monitor stands for the house being open to changes: Leave and the way into a level
  // switch the monitors off, and mesa windows rest with them.
  if (!new_special_offers_are_allowed || !redecorate->enabled()) return false;
  // Who visits the mansion would lose the way back to a scene, or get the HUD there.
  if (UI::FindActiveWindow(WindowClass::Named("UITransitionMansionTheater"), UI::Any)) return false;
  // Stricter than NewSpecialOffersAreAllowed in asking for the default mode, so no mesa window
  // comes up over the screen of another side activity. A HUD is not asked for.
  return IsStoryManaged() && IsUIModeDefault() && StoryLetsOthersSpeak() && !PurchaseIsShown() &&
         !UI::RequiresUserInteraction();
}

}  // namespace game
