/*
 * Keeps an idle-screen icon in step with the regatta that RegattaHub::FindAllowed picks. Check is
 * the driver: it stores that regatta in last_regatta, decides whether the icon shows, and only
 * then refreshes place, mark and background. The click handler, the timer and the score claim read
 * last_regatta rather than asking the hub again, so they act on what the last check saw. The
 * icon's parts are built lazily, on the first showing.
 */
#include "competitions/regatta/regatta_button.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "engine/motion/animator.h"
#include "net/content/dlc_dependencies.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"

namespace game {

bool RegattaButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  const Regatta* const regatta = G::self->regatta_hub->FindAllowed();
  is_active = regatta && regatta->IsActive();
  start_time = regatta ? regatta->Info().srtime : 0;
  return regatta != nullptr;
}

// A new regatta shows from the second look on.
void RegattaButton::Check() {
  // When nothing is found, the && skips the exchange, so the plain assignment below is what clears
  // last_regatta. A switch from one regatta to another hides the icon for one check, since the new
  // pointer differs from the stored one.
  Regatta* const found = G::self->regatta_hub->FindAllowed();
  const bool is_known = found && found == std::exchange(last_regatta, found);
  last_regatta = found;
  const bool show = is_known && (found->IsJoinedRound() || (found->IsActive() && found->CanJoinRound()));
  TryShow(show);
  if (!show) return;
  UpdatePlace();
  UpdateMark();
  UpdateStage();
}

// InitIcon has to come first because the timer is set up by it. The early return keeps repeated
// checks from restarting the timer or stopping running changes. The timer's callback reads
// last_regatta at each call and gives 0 once it is null.
void RegattaButton::TryShow(bool show) {
  if (show && !icon_anim) InitIcon();
  if (IsVisible() == show) return;
  if (show) {
    timer->Init([this] { return last_regatta ? last_regatta->SecondsLeft() : 0; });
    timer->SetEnabled(true);
  }
  StopChanges();
  Owner().SetActive(show);
}

void RegattaButton::InitIcon() {
  CreteIconAnim();
  icon_anim["royal_regatta_btn"].OnPress([this] { OnClick(); });
  timer = &UIHelper::AddTimerViewWithLeadingMinutes(*Part("time_counter/image/text_counter"));
  timer->end_time_text = L::T("Завершено");
}

void RegattaButton::ShowTimeIsOver() {
  if (!timer) return;
  timer->end_time_text = L::T("Завершено");
  timer->ForceRefresh();
}

Place RegattaButton::Part(const std::string& path) const {
  return icon_anim.Find("royal_regatta_btn/image/" + path);
}

// Offline, the no-internet plate replaces both place plates, even if the place is still 0. Online,
// a place of 0 hides the whole counter. The texts are left alone while an animation runs.
void RegattaButton::UpdatePlace() {
  const Place plate = Part("place_counter");
  if (!plate) return;
  const bool is_online = !Platform::InternetIsTurnedOff();
  const std::int32_t place = last_regatta->my_place;
  plate.Show(last_regatta->IsJoinedRound() && (place > 0 || !is_online));
  plate["place_gold"].Show(is_online && place == 1);
  plate["place_other"].Show(is_online && place != 1);
  plate["place_no_internet"].Show(!is_online);
  if (IsInAnimation()) return;
  for (const char* label : {"place_gold/image/text", "place_other/image/text"})
    plate[label].Write(std::to_string(place));
}

// Before joining, an active regatta is news in itself; after joining, only a winner or changed
// scores are. Returning on an unchanged state makes "open" play once per appearance, not at each
// check.
void RegattaButton::UpdateMark() {
  const Place mark = icon_anim.Find("club_icon_mark");
  if (!mark) return;
  const bool has_news = last_regatta->IsJoinedRound() ? UIRegattaHelper::SomeoneTookFirstPlace(*last_regatta) ||
                                                            UIRegattaHelper::ParticipantsScoreChanged(*last_regatta)
                                                      : last_regatta->IsActive();
  if (mark->IsActiveSelf() == has_news) return;
  mark.Show(has_news);
  if (has_news) GetFirstComponent<Animator>(mark)->Play("open");
}

// The background is tested before the exchange, so a layout without one does not record the stage
// as shown.
void RegattaButton::UpdateStage() {
  const Place background = Part("background");
  const std::uint32_t stage = last_regatta->GetCurrentStage().id;
  if (background && std::exchange(last_stage, stage) != stage)
    UIRegattaHelper::ShowStagePicture(background, "image_{0:00}", stage);
}

// A joined round opens the race even if the regatta is no longer active. The reminder pause is set
// before that test, so it also applies when the click opens nothing.
void RegattaButton::OnClick() {
  if (!last_regatta || !G::self->dlc_dependencies->CheckEssentialsWithUI(DLCDependencies::Activity::Regatta)) return;
  RegattaHub::MakeRemindPause();
  if (!last_regatta->IsActive() && !last_regatta->IsJoinedRound()) return;
  if (Platform::InternetIsTurnedOff())
    SayThatOffline(Owner());
  else if (last_regatta->IsJoinedRound())
    UIRegattaBase::OpenFromIdleMode(*last_regatta);
  else
    UIRegattaStartRound::Open(*last_regatta, true);
}

// Score of the last level

bool RegattaButton::TryClaimPendingDisplayedScore() {
  // The score is claimed last, so a hidden icon leaves it unclaimed.
  return last_regatta && IsVisible() && ShowScore(last_regatta->ClaimPendingDisplayedScore());
}

SceneObject& RegattaButton::ScoreAnchor() {
  return *Part("royal_regatta_anchor");
}

}  // namespace game
