/*
 * Runs the icon's two animations in turn: first the points gained, then the change of place.
 * ShowChanges compares the place with the one kept in the limits, stores the new one and starts a
 * routine, which the icon reports as its animation while it runs. Each animation first waits until
 * no window needs the player, then follows the animator's states frame by frame. Subclasses supply
 * the objects, texts and sounds through the virtual methods.
 */
#include "competitions/shared/rated_icon.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char* REPLACE_NUMBER = "replace number";

// The idle state goes by several names. AnimateChangePlace waits for the plate to leave them and
// then to come back to one.
bool IsAtRest(const Animator& plate) {
  return plate.IsIn("idle_anim") || plate.IsIn("idle_any") || plate.IsIn("idle_1");
}

bool CardMustWait() {
  return UI::RequiresUserInteraction() || UI::Exists<UITmntRewardCongrats>();
}

LimitId LastSeenPlaceId(std::uint32_t competition_id) {
  // The competition's id is part of the key, so each competition keeps a place of its own.
  return {EnumLimit::tmnt_last_seen_place_icon, competition_id};
}

}  // namespace

std::int32_t RatedIcon::LastSeenPlace(std::uint32_t competition_id) {
  return std::int32_t(G::self->limits->TryGetValue(LastSeenPlaceId(competition_id)));
}

void RatedIcon::SetLastSeenPlace(std::uint32_t competition_id, std::int32_t place) {
  G::self->limits->Set(LastSeenPlaceId(competition_id), place, G::time_stamp());
}

bool RatedIcon::ShowChanges(std::uint32_t score, std::uint32_t competition_id, std::int32_t place) {
  const std::int32_t old_place = LastSeenPlace(competition_id);
  // With no points, a move from 5 to 3 still animates the place; with 12 points and an unchanged
  // place only the score is played.
  if (score == 0 && old_place == place) return false;
  // Stored before the routine starts, so an animation that is cut short is not repeated next time.
  SetLastSeenPlace(competition_id, place);
  changes = StartRoutine(AnimateChanges(score, old_place, place));
  return true;
}

bool RatedIcon::ShowScore(std::uint32_t score) {
  if (score != 0) changes = StartRoutine(AnimateLastAddedScore(score));
  return score != 0;
}

// The animator chooses the look.
void RatedIcon::WriteRacePlace(std::int32_t place) {
  // PlacePlate is null by default, so only an icon that overrides it may call this or
  // ShowRacePlate.
  const Place plate = *PlacePlate();
  for (const char* text : {"place_01/image/text", "place_other/image/text"}) plate[text].Write(std::to_string(place));
  plate.As<Animator>().SetInteger("place", place);
}

void RatedIcon::ShowRacePlate(bool is_racing) {
  const Place plate = *PlacePlate();
  const bool is_offline = Platform::InternetIsTurnedOff();
  plate.Show(is_racing);
  for (const char* place : {"place_01", "place_other"}) plate[place].Show(!is_offline);
  plate["place_no_internet"].Show(is_offline);
}

void RatedIcon::SayThatOffline(SceneObject& icon) {
  constexpr Vec3 BESIDE{2.7f, 0, 0};
  UIExtensions::ShowInfoFText(icon, L::T("Нет подключения к интернету"), true, 800, 320, BESIDE);
}

Task<void> RatedIcon::AnimateChanges(std::uint32_t score, std::int32_t old_place, std::int32_t place) {
  if (score != 0) {
    co_await AnimateLastAddedScore(score);
    co_await AfterScoreAdditionAnim();
  }
  // Icons without a plate stop after the score.
  if (old_place != place && PlacePlate()) co_await AnimateChangePlace(old_place, place);
}

Task<void> RatedIcon::AnimateLastAddedScore(std::uint32_t score) {
  co_await Seconds{score_anim_delay};
  while (CardMustWait()) co_await NextFrame{};
  const Place anchor = ScoreAnchor();
  anchor.Show();
  // A score of 12 is written as "+12".
  if (const std::string text = ScoreTextPath(); !text.empty()) anchor[text].Write(Format("+{0}", {score}));
  if (const std::string sound = ScoreSound(); !sound.empty()) Sound::PlayOnceAt(sound);
  auto& animator = anchor.As<Animator>();
  // The trigger need not take effect in this frame, and the animator may still be in "closed" from
  // the last time. Waiting for "open" first keeps the second loop from ending at once.
  animator.SetTrigger("open");
  while (!animator.IsIn("open")) co_await NextFrame{};
  while (!animator.IsIn("closed")) co_await NextFrame{};
}

// A smaller number is a better place. The animation is skipped when the plate is hidden, as after the end.
Task<void> RatedIcon::AnimateChangePlace(std::int32_t old_place, std::int32_t place) {
  while (CardMustWait()) co_await NextFrame{};
  SceneObject& plate = *PlacePlate();
  // A hidden plate gets its number directly, with no animation to wait for.
  if (!plate.IsActive()) co_return SetTextPlace(place);
  const auto on_event =
      AddComponentOnce<AnimationEventListner>(plate).on_event.Subscribe([this, place](const std::string& event) {
        // The number changes when the animation says so, not when it starts.
        if (event == REPLACE_NUMBER) SetTextPlace(place);
      });
  auto& animator = AsComponent<Animator>(plate);
  // From 3 to 5 is a loss and plays "reduce"; from 5 to 3 plays "add". Both waits below also end
  // when the plate is hidden, or the routine could hang on an animator that no longer moves.
  animator.SetTrigger(place > old_place ? "reduce" : "add");
  while (plate.IsActive() && IsAtRest(animator)) co_await NextFrame{};
  while (plate.IsActive() && !IsAtRest(animator)) co_await NextFrame{};
}

}  // namespace game
