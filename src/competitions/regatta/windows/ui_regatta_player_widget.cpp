/*
 * Moves one participant's boat along its course and keeps the score plate, the reward bubble and
 * the effects in step with it. Scores become x positions between the boat's place in the layout
 * and the finish, and last_seen_score tells each animation where to begin. SetScore jumps straight
 * to a score, while PlayScoreChangedAnim and PlayWinAnim run Sail and CountScore side by side with
 * the same delay and course. StartPosition has to be taken before the first move, since later
 * positions keep its y and z.
 */
#include "competitions/regatta/windows/ui_regatta_player_widget.h"

#include <algorithm>
#include <cmath>

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/regatta/regatta_helper.h"
#include "engine/base/easing.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/scene.h"
#include "ui/players/avatar_layouts.h"
#include "ui/players/ui_helper.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

float SmoothCourse(float t) {
  return Ease(Easing::QuadraticEaseInOut, t);
}

// The winner's boat is slow at first, and fast past the finish.
float WinningCourse(float t) {
  // Goes from 0 to 1 and passes about 0.41 at half time. Its slope at the end is 0.75 and not 0,
  // so the boat is still moving when it gets there.
  return 2.25f * t * t * (1 - t) + t * t * t;
}

// The longer the race, the less time is taken for each of its levels. Nobody sails past the finish.
float SailingTime(std::uint32_t from, std::uint32_t to, std::uint32_t score_max) {
  // Both ends are capped, so a change beyond score_max takes no time. With score_max 3 the whole
  // race takes one UNIT_DURATION, and with 12 it takes two: four times the levels in twice the
  // time. score_max has to be above 0.
  const float distance = std::abs(float(std::min(to, score_max)) - float(std::min(from, score_max)));
  return UIRegattaPlayerWidget::UNIT_DURATION * distance / (std::sqrt(float(score_max)) * std::sqrt(3.0f));
}

void PlayEffect(SceneObject& effect) {
  // Switching off first restarts an effect that is still active from its last use.
  effect.SetActive(false);
  effect.SetActive(true);
}

}  // namespace

// Stages

void UIRegattaStageVariants::SetAllBelow(SceneObject& object, std::uint32_t stage_id) {
  for (auto* variants : GetComponentsRecursive<UIRegattaStageVariants>(object))
    UIRegattaHelper::ShowStagePicture(variants->parent, "stage_{0:00}", stage_id);
}

// The boat

void UIRegattaBoatBehaviour::Rebind(const CloneMap& copy) {
  // Points the references at the parts of the copy. A new reference field needs its line here, or
  // a cloned boat would go on driving the parts of its source.
  no_internet_icon = copy(no_internet_icon);
  progress_vfx = copy(progress_vfx);
  regress_vfx = copy(regress_vfx);
  score_txt = copy(score_txt);
  score_animator = copy(score_animator);
}

void UIRegattaBoatBehaviour::SetScore(float score, std::uint32_t score_max) {
  const float max = float(score_max);
  // The capped score keeps the plate from showing more than the maximum.
  SmoothProgressText::Setup(score_txt->Owner()).SetProgress(std::min(score, max), max, false, 0, true);
}

void UIRegattaBoatBehaviour::ShowScorePlate(bool show) {
  UIExtensions::SetActiveWithAnimation(score_animator->Owner(), show);
}

// The reward

void UIRegattaRewardBubble::Rebind(const CloneMap& copy) {
  reward_box = copy(reward_box);
  reward_vfx = copy(reward_vfx);
  gift_btn = copy(gift_btn);
  first_place_flag_animator = copy(first_place_flag_animator);
  reward_claim_animator = copy(reward_claim_animator);
  reward_claim_btn = copy(reward_claim_btn);
}

void UIRegattaRewardBubble::SetClickHandler(std::function<void(Vec3)> action) {
  // The position is worked out at the press, not when the handler is set, so the tooltip appears
  // where the button is by then.
  Place(gift_btn->Owner()).OnQuietPress([this, action = std::move(action)] { action(GetTopCenter()); });
}

Vec3 UIRegattaRewardBubble::GetTopCenter() const {
  const auto corners = AsComponent<RectTransform>(gift_btn->Owner()).WorldCorners();
  return (corners[1] + corners[2]) * 0.5f;
}

void UIRegattaRewardBubble::PlayWinVfx() {
  if (!reward_vfx) return;
  PlayEffect(*reward_vfx);
  Sound::PlayOnceAt("sound/cutscene/flower_fest_fireworks_sfx");
}

// The participant's widget

void UIRegattaPlayerWidget::Rebind(const CloneMap& copy) {
  player_bubble = copy(player_bubble);
  boat_behaviour = copy(boat_behaviour);
  reward_bubble = copy(reward_bubble);
  finish_point = copy(finish_point);
  win_point = copy(win_point);
}

void UIRegattaPlayerWidget::Show(bool show) {
  boat_behaviour->Owner().SetActive(show);
  player_bubble.Show(show);
  reward_bubble->Owner().SetActive(show);
}

void UIRegattaPlayerWidget::UpdatePlayerInfo(const RegattaRatingItem& new_item, bool me) {
  boat_behaviour->no_internet_icon->SetActive(me && Platform::InternetIsTurnedOff());
  player_bubble["name"].Write(me ? L::T("Я") : Label::Literal(UIHelper::PlayerName(new_item.name)));
  // Has to be compared before item is overwritten below.
  const bool looks_the_same = new_item.avatar == item.avatar && new_item.avatar_frame == item.avatar_frame;
  // The first call draws in any case, because the avatar may happen to equal the one in the still
  // unfilled item. The exchange stands first so that the flag is set even when the looks differ.
  if (!std::exchange(has_avatar, true) || !looks_the_same)
    AvatarLayouts::Of(*this).Draw(new_item.avatar, new_item.avatar_frame, player_bubble["avatar"]);
  item = new_item;
  is_me = me;
}

// The layout has the boat at its start.
Vec3 UIRegattaPlayerWidget::StartPosition() {
  // Taken once and then kept: after the first move the boat's own position no longer tells where
  // the course begins.
  if (!std::exchange(knows_start, true)) initial_pos = boat_behaviour->Placement().LocalPosition();
  return initial_pos;
}

float UIRegattaPlayerWidget::XOf(std::uint32_t score, std::uint32_t score_max) {
  // A score of 5 out of 10 lies halfway to the finish, and 12 out of 10 lies at the finish itself.
  const float share = std::min(float(score) / float(score_max), 1.0f);
  return std::lerp(StartPosition().x, finish_point->transform.LocalPosition().x, share);
}

void UIRegattaPlayerWidget::SetScore(std::uint32_t score, std::uint32_t score_max) {
  // Comes first because XOf fills initial_pos, whose y and z are used below.
  const float x = XOf(score, score_max);
  boat_behaviour->SetScore(float(score), score_max);
  boat_behaviour->Placement().SetLocalPosition({x, initial_pos.y, initial_pos.z});
  last_seen_score = score;
}

Task<void> UIRegattaPlayerWidget::Sail(float target_x, float seconds, float delay, Course course) {
  const float start_x = boat_behaviour->Placement().LocalPosition().x;
  co_await Seconds{delay};
  for (float elapsed = 0; elapsed < seconds;) {
    co_await NextFrame{};
    elapsed += Scenes::Get().clock.delta;
    // The time share is capped at 1, so a long last frame lands exactly on the target. With
    // seconds at 0 the loop doesn't run and the boat stays where it is.
    const float x = std::lerp(start_x, target_x, course(std::min(1.0f, elapsed / seconds)));
    boat_behaviour->Placement().SetLocalPosition({x, initial_pos.y, initial_pos.z});
  }
}

Task<void> UIRegattaPlayerWidget::CountScore(std::uint32_t score, std::uint32_t score_max, float seconds, float delay,
                                             Course course) {
  // The new score is recorded at the start and not at the end of the count. Callers therefore have
  // to read the old last_seen_score, for the direction and the duration, before they start this
  // routine.
  const float before = float(std::exchange(last_seen_score, score));
  co_await Seconds{delay};
  for (float elapsed = 0; elapsed < seconds;) {
    co_await NextFrame{};
    elapsed += Scenes::Get().clock.delta;
    boat_behaviour->SetScore(std::lerp(before, float(score), course(std::min(1.0f, elapsed / seconds))), score_max);
  }
}

Task<void> UIRegattaPlayerWidget::PlayScoreChangedAnim(std::uint32_t score, std::uint32_t score_max) {
  boat_behaviour->ShowScorePlate(true);
  if (score == last_seen_score) co_return;
  const bool is_forward = score > last_seen_score;
  PlayEffect(is_forward ? *boat_behaviour->progress_vfx : *boat_behaviour->regress_vfx);
  Sound::PlayOnceAt(is_forward ? "sound/ui/nestling/wings_flapping" : "sound/ui/royal_regata/yacht_rowing");
  const float seconds = SailingTime(last_seen_score, score, score_max), x = XOf(score, score_max);
  StartRoutine(CountScore(score, score_max, seconds, MOVEMENT_DELAY, SmoothCourse));
  co_await Sail(x, seconds, MOVEMENT_DELAY, SmoothCourse);
  // After a fall back to 0 the plate goes away, but only once the boat has arrived.
  boat_behaviour->ShowScorePlate(score != 0);
}

// The winner sails on past the finish.
Task<void> UIRegattaPlayerWidget::PlayWinAnim(std::uint32_t score, std::uint32_t score_max) {
  const float win_x = win_point->transform.LocalPosition().x;
  // The score has been seen already, so there is nothing to count: the boat is put in its place,
  // the fireworks start at once, and only the stretch past the finish is sailed.
  if (score == last_seen_score) {
    SetScore(score, score_max);
    reward_bubble->PlayWinVfx();
    co_await Sail(win_x, VANISHING_TIME, 0, WinningCourse);
  } else {
    // Called only for its effect on initial_pos. Nothing else in this branch calls it, and Sail
    // needs the y and z.
    StartPosition();
    Sound::PlayOnceAt("sound/ui/nestling/wings_flapping");
    boat_behaviour->ShowScorePlate(true);
    if (last_seen_score < score) PlayEffect(*boat_behaviour->progress_vfx);
    const float seconds = SailingTime(last_seen_score, score, score_max);
    StartRoutine(CountScore(score, score_max, seconds, MOVEMENT_DELAY, WinningCourse));
    // Timed to the end of the count, while the boat sails on for another VANISHING_TIME. It runs
    // as a routine of its own so that the sailing doesn't wait for it.
    StartRoutine(PlayWinVfxDelayed(seconds + MOVEMENT_DELAY));
    co_await Sail(win_x, seconds + VANISHING_TIME, MOVEMENT_DELAY, WinningCourse);
  }
  // The player's own win opens the claim animation if the layout has one. Other winners, and
  // layouts without it, get the first place flag together with the reward box.
  const bool claims = is_me && reward_bubble->reward_claim_animator;
  Animator& prize = claims ? *reward_bubble->reward_claim_animator : *reward_bubble->first_place_flag_animator;
  prize.Owner().SetActive(true);
  prize.SetTrigger("open");
  if (!claims) reward_bubble->reward_box->SetActive(true);
}

Task<void> UIRegattaPlayerWidget::PlayWinVfxDelayed(float delay) {
  co_await Seconds{delay};
  reward_bubble->PlayWinVfx();
}

Task<void> UIRegattaPlayerWidget::UpdateFirstPlaceFlag(bool force_hide) {
  const bool show = item.place == 1 && !force_hide;
  // The Ref is tested again on each frame of the wait below, since the flag can be destroyed or
  // hidden before it has opened, and the wait would then never end.
  const Ref<Animator> flag = reward_bubble->first_place_flag_animator;
  flag->Owner().SetActive(show);
  reward_bubble->reward_box->SetActive(show);
  if (!show) co_return;
  flag->SetTrigger("open");
  while (flag && flag->Owner().IsActive() && !flag->IsIn("opened")) co_await NextFrame{};
}

}  // namespace game
