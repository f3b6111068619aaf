/*
 * Opens the windows of a jigsaw under the names its theme gives, and passes them the jigsaw
 * through init callbacks where they need it. The main window can open at once, as a reminder whose
 * end a routine waits for, or from a queue when a change of progress waits to be shown. Gifts,
 * losses and victories have their own windows, and the callback they are given carries control on
 * after them. The failed bubbles share one check, whether progress is at stake, and one text about
 * the step the player falls back to.
 */
#include "minievents/jigsaw/mesa_ui_jigsaw.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "match3/mode/result/failed_bubble.h"
#include "match3/mode/start/level_start_window.h"
#include "minievents/jigsaw/failed_bubble_progress.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_base.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"
#include "minievents/mesa_extensions.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/events/kinds_enums.h"
#include "records/match3/failed_bubble.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_queue.h"

namespace game {
namespace {

constexpr std::uint32_t FIRST_REMINDER_SECONDS = 1200;  // after the start
constexpr std::uint32_t LAST_REMINDER_SECONDS = 5;      // before the end
constexpr const char* BUBBLE_NAME = "failed_bubble_puzzle_pillow";
constexpr const char* OWN_BUBBLE = "ui/m3_failed_bubble/failed_bubble_puzzle_pillow";

}  // namespace

// The initialisers read the parameter jigsaw, not the member of that name, which is declared after
// theme and is still unset when the theme is looked up.
MesaUIJigsaw::MesaUIJigsaw(MesaJigsaw& jigsaw)
    : MesaUIBase(jigsaw),
      theme(FindJigsawTheme(jigsaw.conf_jigsaw.theme, jigsaw.gameplay->GetProgressMax())),
      jigsaw(jigsaw) {}

const WindowClass* MesaUIJigsaw::GetMainUIType() const {
  return &WindowClass::Named(theme.main.name);
}

// ShowMainUI lets the window take the place of the level's start window or the HUD, and give it back.
bool MesaUIJigsaw::ShowMainUI(const Action& and_then) {
  // On false nothing opens and and_then is not called, so the caller has to carry on by itself.
  if (!HasEssentials()) return false;
  CountReminder();
  // An opening that gets this far counts as the reminder of the session; after it,
  // ShouldShowPlayReminder says yes only for progress that waits to be shown.
  has_shown_reminder_this_session = true;
  const auto init = [shown = &jigsaw, and_then](UIMesaJigsawBase& window) {
    window.AddCloseCb(and_then);
    window.Init(*shown);
  };
  UIWindowBase* below = UI::Find<LevelStartWindow>();
  if (!below) below = UI::Find(WindowClass::Named("UIIdleHud"));
  if (below)
    UIExtensions::YieldTempTo(*below, *GetMainUIType(), UI::Untyped<UIMesaJigsawBase>(init));
  else
    UI::OpenAsync<UIMesaJigsawBase>(*GetMainUIType(), {.init = init}).Forget();
  return true;
}

void MesaUIJigsaw::ShowIntroUI() {
  if (!theme.intro.name.empty()) UI::OpenAsync(WindowClass::Named(theme.intro.name)).Forget();
}

// An avatar has a window of its own, after the others, unless the player has it from an earlier jigsaw. It lies in the
// box when nothing else does.
void MesaUIJigsaw::ShowMilestoneUI(std::int32_t milestone_index, std::optional<Vec3> src, Action and_then) {
  const auto [avatars, other] = SeparateAvatarItem(jigsaw.RewardOfMilestone(milestone_index), jigsaw.hub.configs);
  // Only the first avatar is looked up in the inventory. If a gift is just an avatar the player
  // already has, the box shows it and and_then follows without a second window.
  const bool has_new_avatar = !avatars.empty() && !jigsaw.hub.inventory.Has(avatars.front());
  const Action on_close =
      has_new_avatar ? [avatars, and_then] { UIMesaAvatarReward::Open(avatars, and_then); } : and_then;
  const auto init = [=, in_the_box = other.empty() ? avatars : other, shown = &jigsaw](UIMesaJigsawMilestone& window) {
    window.rewards = in_the_box;
    window.milestone_index = milestone_index;
    window.start_position = src;
    window.jigsaw = shown;
  };
  UI::OpenAsync<UIMesaJigsawMilestone>(WindowClass::Named(theme.milestone.name), {.init = init, .and_then = on_close})
      .Forget();
}

void MesaUIJigsaw::ShowFinishConfirmation(bool success, Action done) {
  if (success) return ShowVictory(std::move(done));
  UI::OpenAsync(WindowClass::Named(theme.loss.name), {.and_then = std::move(done)}).Forget();
}

void MesaUIJigsaw::ShowVictory(Action done) {
  const ConfMesaJigsaw& conf = jigsaw.conf_jigsaw;
  // A location object takes precedence: when it is set, conf.ending is not looked at.
  if (!conf.location_object.empty()) {
    UI::OpenAsync<UIMesaJigsawVictoryConfirmation>(
        {.init = [shown = &jigsaw](auto& window) { window.jigsaw = shown; }, .and_then = std::move(done)})
        .Forget();
    return;
  }
  // No window will open here to call done on closing, so it is called at once.
  if (!WindowClass::Find(conf.ending.ui_class)) return done();  // none, or one of a newer version
  // The house waits for its end: a HUD that opened meanwhile would lie on top and leave no way out.
  const auto init = [reward = conf.location_reward](UIMesaJigsawLocation& window) {
    window.location_reward_proto_id = reward;
  };
  UI::OpenAsync<UIMesaJigsawLocation>(conf.ending, {.init = init, .and_then = std::move(done)}).Forget();
}

bool MesaUIJigsaw::HasProgressToShow() const {
  return jigsaw.hub.ui_events.Has<MesaUIEventProgressChanged>(jigsaw);
}

// Progress that waits to be shown comes before every other consideration.
bool MesaUIJigsaw::ShouldShowPlayReminder() const {
  if (!IsContentHere()) return false;
  if (HasProgressToShow()) return true;
  // With no progress waiting, all of these must hold: 1199 seconds after the start is too early
  // and 1200 is enough, while 4 seconds before the end is too late.
  return !has_shown_reminder_this_session && jigsaw.IsTutored() && jigsaw.GetTimeLeft() >= LAST_REMINDER_SECONDS &&
         jigsaw.GetTimeSinceStart() >= FIRST_REMINDER_SECONDS && !UI::FindActiveWindow(*GetMainUIType(), UI::Any) &&
         jigsaw.gameplay->IsAvailable() && CanRemindAgain();
}

void MesaUIJigsaw::ShowPlayReminder(Action done) {
  // The window gets end as its close callback and the routine waits for the same end. If
  // ShowMainUI refuses, that end would not come, so done is called directly.
  const WindowEnd end;
  if (!ShowMainUI(end)) return done();
  G::self->StartRoutine(WaitForMainUI(end, *GetMainUIType(), std::move(done)));
}

// The routine keeps end and done in its own frame across the waits, but type is a reference and
// must outlive it. After the close it still checks frame by frame, so that done runs only when no
// window of this type is active.
Task<void> MesaUIJigsaw::WaitForMainUI(WindowEnd end, const WindowClass& type, Action done) {
  co_await end.Comes();
  while (UI::FindActiveWindow(type, UI::Any)) co_await NextFrame{};
  done();
}

void MesaUIJigsaw::EnqueueProgress(UIQueue& queue) {
  if (!IsContentHere() || !HasProgressToShow()) return;
  const auto init = [shown = &jigsaw](UIMesaJigsawBase& window) { window.Init(*shown); };
  queue.Add(*GetMainUIType(), UI::Untyped<UIMesaJigsawBase>(init));
}

// IsProgressAtStake is false on a milestone, where a loss takes nothing away.
bool MesaUIJigsaw::IsProgressAtStake() const {
  return jigsaw.m3_gameplay->GetProgressCurrent() != jigsaw.m3_gameplay->GetPrevMilestoneProgress();
}

std::string MesaUIJigsaw::FailedBubbleText() const {
  const std::int32_t rollback = jigsaw.m3_gameplay->GetPrevMilestoneProgress();
  // Falling back to 0 has a text without a step. Otherwise {0} is the step after the last
  // milestone: with that milestone at 4 wins, the text names step 5.
  if (rollback == 0) return L::T(theme.last_life_bubble);
  const bool is_first = !theme.first_part_bubble.empty() && MesaExtensions::IsFirstRewardPart(jigsaw);
  return Format(L::T(is_first ? theme.first_part_bubble : theme.step_bubble), {rollback + 1});
}

SceneObject* MesaUIJigsaw::TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                               const OnPullablePrefabUsed&) {
  const std::string layout = MesaExtensions::FindPrefabFailedBubble(conf, EnumMesaType(jigsaw.id));
  // Null stands for no bubble, either because a loss would cost nothing or because conf has no
  // layout for this type.
  if (!IsProgressAtStake() || layout.empty()) return nullptr;
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, layout, BUBBLE_NAME);
  SetGiveUpText(root, FailedBubbleText());
  // The look follows the next milestone, counted from 0: 0, 1 and 2 keep their number, 3 gives
  // look 1, and 4 or more give look 2.
  FailedBubbleProgress::Show(bubble, *jigsaw.m3_gameplay, MesaJigsaw::BoxLook(jigsaw.milestones.GetNextIndex()));
  return &bubble;
}

// Unlike TryShowFailedBubble, this one has a fixed layout and writes the text into the bubble
// itself.
SceneObject* MesaUIJigsaw::MakeOwnFailedBubble(SceneObject& root) {
  if (!IsProgressAtStake()) return nullptr;
  const Place bubble = UIM3FailedBubble::CreateBubble(root, OWN_BUBBLE, BUBBLE_NAME);
  const Place text = bubble["bubble/text"];
  text.Show();
  text.Write(FailedBubbleText());
  const Place container = bubble["bubble/puzzle_pillow_container"];
  container.Show();
  const Place icons = container["progress_plate/present/icons"];
  UIExtensions::SelectBoxSprite(icons, MesaJigsaw::BoxLook(jigsaw.milestones.GetNextIndex()));
  return bubble;
}

}  // namespace game
