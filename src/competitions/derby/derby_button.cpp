/*
 * Shows the derby's button on the home screen, with the player's place, the time left and a mark
 * when something is to be done. TryShow drives it: it looks the derby up anew, builds the icon the
 * first time there is one, refreshes the parts and then changes the visibility. Tooltips start
 * only when the button goes from hidden to shown.
 */
#include "competitions/derby/derby_button.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/derby/race_displaying_info.h"
#include "competitions/derby/windows/ui_race_intro_screen.h"
#include "competitions/derby/windows/ui_race_main_screen.h"
#include "engine/motion/animator.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

bool IsToBeSettled(const Race* race) {
  return race && race->IsFinish();
}

}  // namespace

// A derby without an active race counts only while a new race can still be joined; otherwise the
// button has nothing to offer and hides.
const Derby* DerbyButton::FindDerby() {
  const Derby* const derby = G::self->derby_hub->FindActive();
  return derby && (derby->GetActiveRace() || derby->CanJoinRace()) ? derby : nullptr;
}

Place DerbyButton::Part(std::string_view path) const {
  return icon_anim["race_btn/" + std::string(path)];
}

// Both outputs are set in either case; without a derby the start time is 0.
bool DerbyButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  const Derby* const derby = FindDerby();
  is_active = derby != nullptr;
  start_time = derby ? derby->GetStartTime() : 0;
  return is_active;
}

// Must run before ShowTime and OnAppear, which use the timer that is set here.
void DerbyButton::InitIcon() {
  CreteIconAnim();
  icon_anim["race_btn"].OnPress([this] { OnClick(); });
  timer = &AddComponentOnce<TimerView>(Part("image/time_counter/image/text_counter"));
  timer->format = TimerView::Format::Interval;
  timer->end_time_text = L::T("Закончен");
  Part("image/assembly_results_deadline").Hide();
}

void DerbyButton::TryShow(bool show) {
  const Derby* const derby = FindDerby();
  if (!derby) return Owner().SetActive(false);
  if (!icon_anim) InitIcon();
  const Race* const race = derby->GetActiveRace();
  ShowPlace(*derby);
  ShowMark(*derby, race);
  ShowTime(race);
  // The parts above are refreshed on each call, but OnAppear runs only on a change, else its
  // tooltips would start again each time.
  if (IsVisible() == show) return;
  Owner().SetActive(show);
  if (show) OnAppear(race);
}

void DerbyButton::ShowPlace(const Derby& derby) {
  const Place plate = Part("image/place_counter");
  if (!derby.GetActiveRace()) {
    // Forgets the old place. Otherwise a new race in which the player has the same place would
    // return early below and leave the plates hidden.
    prev_place = 0;
    return SetActiveAllChildren(plate, false);
  }
  if (G::time_stamp() < timer_to_upgrade_place) return;
  timer_to_upgrade_place = G::time_stamp() + PLACE_REFRESH_SECONDS;
  const std::uint32_t place = RaceDisplayingInfoHelper::GetPlayerPlace(&derby);
  if (prev_place == place) return;
  prev_place = place;
  SetActiveAllChildren(plate, false);
  if (Platform::InternetIsTurnedOff()) return plate["place_no_internet"].Show();
  static constexpr const char* PLATES[] = {"place_other", "place_gold", "place_silver", "place_bronze"};
  // Places 1 to 3 have plates of their own: 2 gives place_silver. Place 4 and beyond fall back to
  // index 0, place_other, as does 0.
  const Place number = plate[PLATES[place < std::size(PLATES) ? place : 0]];
  number.Show();
  number["image/text"].Write(std::to_string(place));
}

// A race waits to be settled, or the next one to begin.
void DerbyButton::ShowMark(const Derby& derby, const Race* race) {
  auto& mark = icon_anim["club_icon_mark"].As<Animator>();
  const bool notify = race ? IsToBeSettled(race) : !derby.GetRaces().empty();
  // The mark moves only from a resting state, so a running animation isn't restarted; a change
  // that comes meanwhile is picked up by a later call.
  if (notify && mark.IsIn("closed")) mark.Play("open");
  if (!notify && mark.IsIn("opened")) mark.Play("close");
}

void DerbyButton::ShowTime(const Race* race) {
  // Without a race the timer runs, since IsToBeSettled is false for null.
  timer->SetEnabled(!IsToBeSettled(race));
  if (!timer->IsEnabled()) Place(timer->Owner()).Write(L::T("Завершено"));
}

void DerbyButton::OnAppear(const Race* race) {
  // The derby is looked up at each reading instead of being captured, so the timer holds no
  // pointer to a derby that may be gone.
  timer->Init([] {
    const Derby* const derby = FindDerby();
    return derby ? derby->SecondsLeft() : 0;
  });
  if (!race) return;
  const std::uint32_t target = race->GetTargetScore(), missing = target - race->GetCurrentScore();
  // With a target of 5, half is 2, so the tooltip needs 1 or 2 missing points, or fewer if
  // NEARLY_THROUGH is lower. A score above the target wraps the unsigned difference to a huge
  // number, which fails the comparison.
  if (!race->IsFinish() && missing != 0 && missing <= std::min(NEARLY_THROUGH, target / 2))
    StartRoutine(ShowTooltip(Part("image/assembly_results_deadline")));
  if (!G::self->derby_hub->FindActiveRace()->CheckSeenProgress()) StartRoutine(ShowNewPoint(Part("image/race_anchor")));
}

// The button may be destroyed during the waits, so the tooltip is tested after each. The last
// second leaves time for the closing animation before it is hidden.
Task<void> DerbyButton::ShowTooltip(Place tooltip) {
  tooltip.Show();
  tooltip["hide_message_anim/plate/text"].Write(L::T("Вы почти у цели. Поднажмите!"));
  tooltip.As<Animator>().SetTrigger("open");
  co_await Seconds{3};
  if (tooltip) tooltip.As<Animator>().SetTrigger("close");
  co_await Seconds{1};
  if (tooltip) tooltip.Hide();
}

Task<void> DerbyButton::ShowNewPoint(Ref<SceneObject> note) {
  co_await Seconds{0.7f};
  // Holds the animation back while the interface needs the player's attention, so that it isn't
  // missed.
  co_await Until{[] { return !UI::RequiresUserInteraction(); }};
  if (note) AsComponent<Animator>(*note).SetTrigger("open");
}

void DerbyButton::OnClick() {
  // Lifts the refresh limit, so the next TryShow works out the place at once if a race is active.
  timer_to_upgrade_place = 0;
  if (G::self->derby_hub->FindActiveRace())
    UI::OpenSync<UIRaceMainScreenWinter22>();
  else
    UI::OpenSync<UIRaceIntroScreenWinter22>();
}

}  // namespace game
