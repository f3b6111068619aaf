/*
 * Picks one event for a HUD icon and keeps the button in step with it. Check() drives everything:
 * it asks FindEvent() for an event, builds or reuses that event's icon, then shows or hides the
 * button and updates the mark and the bonus plate. The event, its icon and its controller change
 * together, and whatever depends on the event's family goes through the controller. Init() has to
 * come first, since the choice of an event reads the hub. ProlongedGvntButton replaces only the
 * choice and the start time it reports.
 */
#include "events/hud/gvnt_button.h"

#include <ranges>

#include "assets/assets.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "events/gvnt_hub.h"
#include "net/content/dlc_dependencies.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

constexpr const char* SCORE_TEXT = "help_reward_anim/text";

// The part after the last slash: "a/b/c" gives "c". Without a slash rfind returns npos, which
// wraps to 0 when 1 is added, so the whole string stays.
std::string ShortAlias(const std::string& strid) {
  return strid.substr(strid.rfind('/') + 1);
}

}  // namespace

void GvntButton::Init(GvntHub& hub, Place counter) {
  gvnt_hub = &hub;
  top_counter = counter;
  Check();
}

// Choice of the event

bool GvntButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  const GvntBase* const newest = gvnt_hub->FindAllowed<GvntBase>();
  is_active = newest && GvntExtensions::IsActive(*newest);
  start_time = newest ? newest->info.stime : 0;
  // An unfinished tutorial earns the same boost that a prolonged event gets below.
  if (newest && !GvntExtensions::IsTutorialComplete(*newest)) start_time += ActivityIcons::PRIORITY_TIME_BOOST;
  return newest != nullptr;
}

GvntBase* GvntButton::FindEvent() const {
  // With UI_ATTENTION on, an event that hasn't ended goes first and an allowed one is the
  // fallback; with it off only the allowed one counts.
  GvntBase* const taken_part =
      G::self->feature_list->IsEnable(EnumFeature::UI_ATTENTION) ? gvnt_hub->FindNotEnded<GvntBase>() : nullptr;
  return taken_part ? taken_part : gvnt_hub->FindAllowed<GvntBase>();
}

// What was paid for isn't crowded out of the column.
bool ProlongedGvntButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  const GvntBase* const prolonged = FindEvent();
  is_active = prolonged && GvntExtensions::IsActive(*prolonged);
  start_time = prolonged ? prolonged->info.stime + ActivityIcons::PRIORITY_TIME_BOOST : 0;
  return prolonged != nullptr;
}

GvntBase* ProlongedGvntButton::FindEvent() const {
  const GvntBase* const shown = GvntButton::FindEvent();
  // Goes from the back, so the last match in the list wins. The event that the ordinary button
  // would choose is passed over, or both buttons would compete for it.
  for (GvntBase* const each : std::views::reverse(gvnt_hub->available)) {
    const GvntProgress& progress = each->progress();
    if (each != shown && progress.GetProlongTime() != 0 && !progress.HasBeenFinished() && each->IsAllowed())
      return each;
  }
  return nullptr;
}

// Needs an event; Check() tests for one before it asks. A confirmed ending takes the button away
// unless time was added to the event.
bool GvntButton::IsAvailable() const {
  const GvntProgress& progress = gvnt->progress();
  const bool is_taught = GvntExtensions::IsTutorialComplete(*gvnt) || GvntExtensions::IsTutorialActive(*gvnt);
  return progress.HasSeenIntro() && is_taught && (!progress.is_ending_confirmed || progress.GetProlongTime() != 0);
}

bool GvntButton::IsStoryLock() {
  return gvnt->is_story_lock && CheckIconDLC();
}

// An event that is announced early must have its picture on the device.
bool GvntButton::CheckIconDLC() {
  // A good result is kept for the life of the button, so the sync status is queried only until it
  // first comes out OK.
  if (last_dlc_check_was_ok || !gvnt_hub->story_lock->IsEarlyAnnouncementAvailable(gvnt->base_config.id)) return true;
  const auto status = G::self->dlc_dependencies->CheckEssentials(DLCDependencies::Activity::Gvnt);
  last_dlc_check_was_ok = status == DLCDependencies::SyncStatus::SyncedOK;
  return last_dlc_check_was_ok;
}

// Timers of icons kept from earlier events ask here too, at a moment when there may be no event.
std::uint32_t GvntButton::TimerSecondsLeft() const {
  return gvnt ? gvnt->SecondsLeft() : 0;
}

void GvntButton::Check() {
  GvntBase* found = FindEvent();
  if (found && !HasIcon(*found)) found = nullptr;
  if (found != gvnt) {
    // Hiding comes before the switch, while the old controller is still there to be told and can
    // take its counter off the top panel.
    TryShow(false);
    DeInitIcon();
    gvnt = found;
    if (gvnt) InitIcon();
  }
  // Comes after InitIcon(), so that the new controller is the one that hears of the showing.
  TryShow(gvnt && (IsAvailable() || IsStoryLock()));
  if (controller && IsVisible()) controller->Refresh();
  UpdateMark();
  UpdateBonus();
}

// Icon of the event

// Asking for an icon that isn't on the device yet has it downloaded. What an icon lacks costs the event no more than
// that: its button is the way in.
bool GvntButton::HasIcon(const GvntBase& event) {
  Ref<SceneObject>& known = id_2_icon_map[event.base_config.id];
  if (known || event.ui_paths.hud_icon_prefab.empty()) return bool(known);
  // All events share this limit on attempts. A success sets the stamp back to 0, so that the next
  // event's icon needn't wait for this one's interval.
  if (icon_attempts.Passed(Scenes::Get().clock.real_time)) known = CreateLeftIcon(event);
  if (known) icon_attempts.last_stamp = 0;
  return bool(known);
}

void GvntButton::InitIcon() {
  const ConfGvntUIPaths& paths = gvnt->ui_paths;
  // at() throws for an unknown id; Check() gets here only after HasIcon() has filled the entry.
  icon = id_2_icon_map.at(gvnt->base_config.id);
  icon.Show();
  score_text_obj = icon->Find(paths.hud_icon_score_anim_anchor);
  controller = GvntHudIconController::Create(*gvnt, {top_counter, score_text_obj, click_rate_limit});
}

SceneObject* GvntButton::CreateLeftIcon(const GvntBase& event) {
  const ConfGvntUIPaths& paths = event.ui_paths;
  if (!Assets::Request(paths.hud_icon_prefab, {.activate = false, .can_be_null = true})) return nullptr;
  // The instance is looked up by this name right after it is made.
  const std::string name = paths.hud_icon_name.empty() ? ShortAlias(event.base_config.strid) : paths.hud_icon_name;
  UIExtensions::InstanceChild(Owner(), paths.hud_icon_prefab, name);
  const Place made = Place(Owner())[name];
  made[paths.hud_icon_button].OnPress([this] { ClickHandler(); });
  if (const Place picture = made.Find(paths.hud_icon_image))
    IconReminder::Setup(picture, IconReminder::Priority::GVNT, *icon_reminders);
  if (const Place label = made.Find(paths.hud_icon_timer)) {
    TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(label);
    timer.end_time_text = L::T("Закончен");
    timer.Init([this] { return TimerSecondsLeft(); });
    label->Parent()->SetActive(true);
  }
  return made;
}

// The icon is only hidden. It stays in id_2_icon_map and is used again if its event comes back.
void GvntButton::DeInitIcon() {
  if (icon) icon.Hide();
  icon = nullptr;
  controller = nullptr;
}

void GvntButton::TryShow(bool show) {
  if (IsVisible() == show) return;
  score_note.Stop();  // hidden, it would never end
  Owner().SetActive(show);
  // While the story lock holds, the controller isn't told, so it leaves the top counter alone.
  if (!gvnt || IsStoryLock()) return;
  if (controller) controller->OnActivate(show);
}

void GvntButton::UpdateMark() {
  if (!gvnt || !icon) return;
  const Place mark = icon.Find(gvnt->ui_paths.hud_icon_mark);
  const bool show = IsVisible() && controller && controller->NeedToShowMark();
  // Stops when nothing changes; otherwise each Check() would play the opening animation again.
  if (!mark || mark->IsActiveSelf() == show) return;
  mark.Show(show);
  if (show) GetFirstComponent<Animator>(mark)->Play("open");
}

void GvntButton::UpdateBonus() {
  // An icon is set only while there is an event, so testing it covers gvnt as well.
  const Place plate = icon ? icon->Find(gvnt->ui_paths.hud_icon_image + "/bonus_plate") : nullptr;
  if (!plate) return;
  plate.Show(IsVisible() && GvntExtensions::IsSpecialShopMode(*gvnt));
  plate["image/text"].Write(L::T("Бонус"));
}

void GvntButton::ClickHandler() {
  if (!gvnt || !click_rate_limit.Passed(Scenes::Get().clock.real_time)) return;
  if (gvnt->is_story_lock)
    return gvnt_hub->story_lock->TryShowStoryLockAnnouncement(gvnt->base_config.id, gvnt->SecondsLeft(), false);
  if (controller) controller->OnClick();
}

// Score of the last level

bool GvntButton::TryClaimPendingDisplayedScore() {
  // Claiming uses the score up, so a hidden button leaves it pending.
  if (!IsVisible() || !controller) return false;
  const std::uint32_t score = controller->ClaimPendingDisplayedScore();
  if (score == 0) return false;
  score_note = StartRoutine(AnimateLastAddedScore(score));
  return true;
}

Task<void> GvntButton::AnimateLastAddedScore(std::uint32_t score) {
  // A copy, because score_text_obj may point into another event's icon by the time the waiting is
  // over.
  const Place anchor = score_text_obj;
  co_await Seconds{score_anim_delay};
  while (UI::RequiresUserInteraction()) co_await NextFrame{};
  if (!anchor) co_return;
  anchor.Show();
  anchor[SCORE_TEXT].Write(Format("+{0}", {score}));
  const Ref<Animator> animator = GetFirstComponent<Animator>(anchor);
  // The trigger doesn't take effect at once. Without the wait for "open", an animator still
  // resting in "closed" would end the second wait immediately.
  animator->SetTrigger("open");
  while (animator && !animator->IsIn("open")) co_await NextFrame{};
  while (animator && !animator->IsIn("closed")) co_await NextFrame{};
}

}  // namespace game
