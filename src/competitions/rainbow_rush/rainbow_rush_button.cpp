#include "competitions/rainbow_rush/rainbow_rush_button.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"
#include "competitions/shared/reminder_gate.h"
#include "engine/motion/animator.h"
#include "net/content/dlc_dependencies.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

// The last places that icons have shown lie together, but races and tournaments are numbered apart.
std::uint32_t PlaceKey(const RainbowRush& rush) {
  return rush.info.id | 1u << 31;
}

}  // namespace

bool RainbowRushButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  const RainbowRush* const rush = G::self->rainbow_rush_hub->FindAllowed();
  is_active = rush && rush->IsActive();
  start_time = rush ? rush->info.srtime : 0;
  return rush != nullptr;
}

// Check shows the button from the second look at the same rush on.
void RainbowRushButton::Check() {
  RainbowRush* const found = G::self->rainbow_rush_hub->FindAllowed();
  const bool is_same = found && found == last_rush;
  last_rush = found;
  TryShow(is_same);
  if (!is_same) return;
  if (found->WasStarted() && found->rating.empty()) found->UpdateRating();
  const std::uint32_t key = PlaceKey(*found);
  if (LastSeenPlace(key) == 0) SetLastSeenPlace(key, std::int32_t(found->my_place));
  if (!IsInAnimation()) SetTextPlace(LastSeenPlace(key));
  ShowRacePlate(last_rush->WasStarted());
  UpdateMark();
}

void RainbowRushButton::TryShow(bool show) {
  if (show) InitIcon();
  if (IsVisible() == show) return;
  if (show) timer->Init([this] { return last_rush ? last_rush->RainbowRushSecondsLeft() : 0; });
  StopChanges();
  Owner().SetActive(show);
}

void RainbowRushButton::InitIcon() {
  if (timer) return;
  CreteIconAnim();
  icon_anim["rainbow_rush_btn"].OnPress([this] { OnClick(); });
  timer = &UIHelper::AddTimerViewWithLeadingMinutes(Image("time_counter/image/text_counter"));
  timer->end_time_text = L::T("Завершено");
}

void RainbowRushButton::HandleLanguageChange() {
  if (!timer) return;
  timer->end_time_text = L::T("Завершено");
  timer->ForceRefresh();
}

SceneObject& RainbowRushButton::Image(const std::string& path) const {
  return icon_anim["rainbow_rush_btn/image/" + path];
}

void RainbowRushButton::UpdateMark() {
  const Place mark = icon_anim["club_icon_mark"];
  const bool has_news = !last_rush->WasStarted() || last_rush->data.status == EnumRushStatus::Finished ||
                        last_rush->last_place != last_rush->my_place;
  if (mark->IsActiveSelf() == has_news) return;
  mark.Show(has_news);
  if (has_news) GetFirstComponent<Animator>(mark)->Play("open");
}

void RainbowRushButton::OnClick() {
  if (!last_rush || !G::self->dlc_dependencies->CheckEssentialsWithUI(DLCDependencies::Activity::RainbowRush)) return;
  ReminderGate::MakeRemindPause();
  const bool has_table = !last_rush->IsActive() || last_rush->WasStarted();
  if (Platform::InternetIsTurnedOff() && (!has_table || last_rush->IsCompleted()))
    SayThatOffline(Owner());
  else if (has_table)
    UIRainbowRush::OpenFromIdleMode(*last_rush);
  else
    UIRainbowRushWelcome::Open(*last_rush, true);
}

bool RainbowRushButton::TryClaimPendingDisplayedScore() {
  return last_rush && IsVisible() &&
         ShowChanges(last_rush->ClaimPendingDisplayedScore(), PlaceKey(*last_rush), std::int32_t(last_rush->my_place));
}

}  // namespace game
