/*
 * Chooses how to present an announcement and runs its windows. A Show starts a routine that loads
 * the picture, checks that the screen still suits a window, opens it and hands over the data; the
 * window's Start then fills the common parts and leaves the rest to OnStart. Windows that count
 * down close themselves at the end. The window about the story lock can also wait for a quiet
 * moment, and StoryLockHelper::is_wnd_active keeps a second one from opening meanwhile.
 */
#include "services/announcements/ui_announcements.h"

#include <algorithm>

#include "analytics/lines/nstats_reporter.h"
#include "assets/resource_sprites.h"
#include "assets/web/image_download.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/month_and_day.h"
#include "engine/scene/scene_object.h"
#include "progression/inventory/inventory.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/activities/script_game_activity.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/story_lock.h"

namespace game {
namespace {

// Yields 0 for a stamp that has passed, where a plain unsigned subtraction would wrap around: for
// stamp 100, a time of 90 gives 10 and a time of 130 gives 100 - 100 = 0.
std::uint32_t SecondsLeftUntil(std::uint32_t stamp) {
  return stamp - std::min(stamp, G::GetTimeStamp());
}

bool StoryHoldsNothingBack() {
  const StoryLock<ConfBase> lock(G::self->conf.Get(), G::self->player_inventory.Get());
  return lock.CountTasksToCompleteStory() == 0;
}

}  // namespace

void UIAnnouncementHelper::TryShow(const Announcement& announcement) {
  // The order matters: a feature that is open to the player wins over any window about it. The 0
  // passed to the timer window leaves the announcement's own end in force.
  if (announcement.subject->IsAllowed())
    announcement.subject->Show();
  else if (announcement.ForActive())
    UIAnnouncementWithTimer::Show(announcement, 0);
  else if (announcement.ForComingSoon())
    UIAnnouncementWithStartDate::Show(announcement);
}

// All announcements

void UIAnnouncementBase::Start() {
  root = Part("pivot/anim");
  PanelPart("green_btn").OnPress([this] { CloseSelf(); });
  root["green_btn/image/text"].Write(L::T("Отлично"));
  PanelPart("close_btn").OnPress([this] { CloseSelf(); });
  root["title/text"].Write(announcement->title);
  StartRoutine(SetupIllustration());
  SetupPlannedStartConditions();
  // Comes last so that a window can still change what was set up above, as the one about the story
  // lock does with green_btn.
  OnStart();
}

void UIAnnouncementBase::SetupPlannedStartConditions() {
  root["bottom_message_container/text_enter"].Write(announcement->GetFirstDescription());
}

// Tries the download first and the built-in sprite second; with neither, the result is null. The
// record is taken by value because the coroutine goes on after its caller has moved on, when a
// reference could dangle.
Task<Sprite*> UIAnnouncementBase::LoadIllustration(ConfAnnouncementIllustration conf) {
  if (!conf.url_path.empty()) {
    if (Sprite* const downloaded = co_await ImageDownload::LoadSpriteFromURL(conf.url_path).ToItsEnd())
      co_return downloaded;
  }
  if (conf.prefab_path.empty()) co_return nullptr;
  co_return FindSpriteFromResource(conf.prefab_path);
}

Task<void> UIAnnouncementBase::SetupIllustration() {
  PanelPart("illustration").Hide();
  // OpenWith normally brings a picture that is already loaded. If that attempt gave none, it is
  // made once more here, while the window is open and the part stays hidden.
  if (!illustration) {
    illustration = co_await LoadIllustration(announcement->illustration).ToItsEnd();
  }
  if (!illustration) co_return;
  PanelPart("illustration").Draw(*illustration, SpriteFit::PreserveHeight);
  PanelPart("illustration").Show();
}

bool UIAnnouncementBase::HudIsThere() {
  return GameModeIdle::IdleHUDExists() || UI::Find(WindowClass::Named("UIGvntLocationHud")) != nullptr;
}

template <class Window>
Window& UIAnnouncementBase::OpenWith(Announcement announcement, Sprite* illustration) {
  // The data is handed over after OpenSync returns, and callers set their own fields later still.
  // Start and OnStart read all of it, so they must not run before that: the announcement would
  // still be an empty optional.
  Window& window = UI::OpenSync<Window>();
  UIAnnouncementBase& base = window;
  base.announcement = std::move(announcement);
  base.illustration = illustration;
  return window;
}

void UIAnnouncementBase::ReportOpening() const {
  G::self->nstats->CustomEvent("live_ops/window_open/" + announcement->stats_alias);
}

void UIAnnouncementBase::CountDownTo(std::uint32_t end_stamp) {
  PanelPart("time_counter").Show();
  auto& timer = PanelPart("time_counter/text")->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Interval;
  // The stamp is captured by value, as the timer goes on asking after this method has returned.
  timer.Init([end_stamp] { return SecondsLeftUntil(end_stamp); });
  timer.on_time_run_out = [this] { StartRoutine(CloseWhenStill()); };
}

// Lets a running animation end before closing; a window without anims closes at once.
Task<void> UIAnnouncementBase::CloseWhenStill() {
  while (anims && anims->helper->IsPlayingAnything()) co_await NextFrame{};
  CloseSelf();
}

// Announcements of what runs

void UIAnnouncementWithTimer::Show(Announcement announcement, std::uint32_t seconds_left) {
  G::self->StartRoutine(ShowAsync(std::move(announcement), seconds_left));
}

Task<void> UIAnnouncementWithTimer::ShowAsync(Announcement announcement, std::uint32_t seconds_left) {
  Sprite* const picture = co_await LoadIllustration(announcement.illustration).ToItsEnd();
  // Checked after the loading and not before, since the player may have left for a level in the
  // meantime. The announcement is then dropped.
  if (HudIsThere()) OpenWith<UIAnnouncementWithTimer>(std::move(announcement), picture).seconds_left = seconds_left;
}

void UIAnnouncementWithTimer::OnStart() {
  ReportOpening();
  const std::uint32_t now = G::GetTimeStamp();
  std::uint32_t timer_end_stamp = announcement->GetPlannedEndStamp();
  // Applies if the announcement's own end has passed but the caller knows of time left: at 1000,
  // with an end of 990 and 30 seconds left, the timer runs to 1031.
  if (seconds_left != 0 && timer_end_stamp < now) timer_end_stamp = now + seconds_left + 1;
  PanelPart("bottom_message_container/text_start").Show();
  root["bottom_message_container/text_start"].Write(L::T("Событие началось!"));
  CountDownTo(timer_end_stamp);
}

// Announcements of what begins later

void UIAnnouncementWithStartDate::Show(Announcement announcement) {
  G::self->StartRoutine(ShowAsync(std::move(announcement)));
}

Task<void> UIAnnouncementWithStartDate::ShowAsync(Announcement announcement) {
  Sprite* const picture = co_await LoadIllustration(announcement.illustration).ToItsEnd();
  if (HudIsThere()) OpenWith<UIAnnouncementWithStartDate>(std::move(announcement), picture);
}

void UIAnnouncementWithStartDate::OnStart() {
  ReportOpening();
  const std::uint32_t seconds_left = SecondsLeftUntil(announcement->GetPlannedStartStamp());
  // For a start that has passed, seconds_left is 0 and this would give today's date, so the line
  // is hidden below.
  const std::string date = MonthAndDay(DateTime::Now().AddSeconds(seconds_left));
  PanelPart("time_counter").Hide();
  root["bottom_message_container/text_start"].Write(L::T("Запустится") + " " + date);
  PanelPart("bottom_message_container/text_start").Show(seconds_left > 0);
}

// Announcements of what the story holds back

void UIAnnouncementAboutStoryLock::Show(Announcement announcement, std::uint32_t timer_end_stamp,
                                        bool check_ui_attention) {
  if (StoryLockHelper::is_wnd_active) return;
  G::self->StartRoutine(ShowAsync(std::move(announcement), timer_end_stamp, check_ui_attention));
}

Task<void> UIAnnouncementAboutStoryLock::ShowAsync(Announcement announcement, std::uint32_t timer_end_stamp,
                                                   bool check_ui_attention) {
  Sprite* picture = nullptr;
  {
    // Claims the window for the time of loading. The claim ends with this block, before the wait,
    // because MayTakeTheScreen refuses while is_wnd_active is set.
    const StoryLockHelper::WndClaim claim;
    picture = co_await LoadIllustration(announcement.illustration).ToItsEnd();
  }
  if (check_ui_attention) {
    // A stamp of 0 means no known end; without this check, is_over would be true in the first
    // round and nothing would be shown.
    const bool has_end = SecondsLeftUntil(timer_end_stamp) > 0;
    do {
      co_await Seconds{1};
      const bool is_over = has_end && SecondsLeftUntil(timer_end_stamp) == 0;
      if (is_over || StoryHoldsNothingBack()) co_return;  // the player has done those tasks meanwhile
    } while (!MayTakeTheScreen());
    // Reached only after Allow has agreed within MayTakeTheScreen, so the attention is charged
    // once, right before the window opens. The path without the check charges nothing.
    G::self->ui_attention->Paid(EnumUIAttentionGroup::ANNOUNCEMENT);
  } else if (!HudIsThere()) {
    co_return;  // the picture took so long that a level runs by now
  }
  // Raised here for the life of the window and lowered in OnDestroyed.
  StoryLockHelper::is_wnd_active = true;
  OpenWith<UIAnnouncementAboutStoryLock>(std::move(announcement), picture).timer_end_stamp = timer_end_stamp;
}

bool UIAnnouncementAboutStoryLock::MayTakeTheScreen() {
  return IdleReadyForActivity::Success() && !StoryLockHelper::is_wnd_active &&
         G::self->ui_attention->Allow(EnumUIAttentionGroup::ANNOUNCEMENT);
}

// Replaces the base version because OnStart hides bottom_message_container, where that one writes
// its text.
void UIAnnouncementAboutStoryLock::SetupPlannedStartConditions() {
  root["text_container/text"].Write(L::T("Событие началось!") + " " + announcement->GetFirstDescription());
}

void UIAnnouncementAboutStoryLock::OnStart() {
  PanelPart("bottom_message_container").Hide();
  PanelPart("text_container").Show();
  if (SecondsLeftUntil(timer_end_stamp) > 0)
    CountDownTo(timer_end_stamp);
  else
    PanelPart("time_counter").Hide();
  PanelPart("green_btn").OnPress([this] {
    CloseSelf();
    G::self->idle_mode->ShowQuestList();
  });
}

// Lowers the flag however the window went away; if it stayed up, every later Show would return at
// once.
void UIAnnouncementAboutStoryLock::OnDestroyed() {
  UIAnnouncementBase::OnDestroyed();
  StoryLockHelper::is_wnd_active = false;
}

}  // namespace game
