/*
 * Fills the cards at the right of the level description. Setup hides both places, lets the
 * mini-event go first and then looks for a streak event that is ready and fits the level's
 * sequence. SetupWinStreaks turns that event's progress into the reward in hand, the way to the
 * next one and a countdown, with the help of the small functions below it.
 */
#include "match3/mode/start/event_cards.h"

#include <algorithm>
#include <ranges>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/gvnt_hub.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

// FindReadyEvent passes over a newer one that the player has yet to meet.
GvntWinStreaksRewards* FindReadyEvent() {
  for (GvntBase* const gvnt : std::views::reverse(G::self->gvnt_hub->available)) {
    auto* const event = dynamic_cast<GvntWinStreaksRewards*>(gvnt);
    if (event && GvntExtensions::IsActive(*event) && event->IsAllowed() && event->IsReadyToReward()) return event;
  }
  return nullptr;
}

}  // namespace

EventCards::EventCards(UIM3LevelDescription& window) : window(window) {}

Place EventCards::Card(std::string_view name) const {
  return window.Part("cards_right_layout/" + std::string(name));
}

void EventCards::Setup() {
  for (const char* card : {"card_anchor", "card_event_anchor"}) Card(card).Hide();
  const bool has_mesa = SetupMesa();
  auto* const event = FindReadyEvent();
  if (event && GvntBase::IsApplicableLevelSequence(window.game->GetLevelSequence()))
    SetupWinStreaks(*event, Card(has_mesa ? "card_anchor" : "card_event_anchor"));
}

// The live event

void EventCards::SetupWinStreaks(GvntWinStreaksRewards& event, Place root) {
  const Place card = root["card_anim"];
  const Place own_face = card.Find("card01");
  const Place face = own_face ? own_face : card["card02"], image = face["image"];
  UIExtensions::SetActiveWithAnimation(root, true);
  // This has to come before face.Show(): where there is no card01, the face is card02 itself and
  // would otherwise end up hidden.
  HideParts(card, {"card02", "card04"});
  face.Show();
  image.Show();
  HideParts(image, {"event_icon", "reward_icon", "lockbox_reward", "reward"});
  HideParts(face, {"text", "starfall_text", "crown_icon", "icon_02", "icon_03"});

  const M3LevelOfDifficulty difficulty = window.game->GetDifficulty();
  const std::uint32_t streak = event.GetCurrentProgress(), max = event.GetMaxProgress();
  const std::uint32_t from = event.GetRewardProgress(difficulty, streak);
  const std::uint32_t next = event.GetNextRewardProgress(difficulty, streak);
  const ItemAmount reward = event.PickMainReward(difficulty, from);
  ShowReward(reward, image["event_icon_spot"], false);
  // It also guards the unsigned subtraction below. With a streak of 4 between rewards at 3 and 6,
  // the bar shows 1 of 3. When next equals from there is no further step, and the progress parts
  // are hidden.
  const bool can_grow = next > from;  // levels of other difficulties may have more steps
  // The leading space in " reward_icon_spot" belongs to the name that is looked up, here and in
  // the ShowReward call below; the two must stay the same.
  for (const char* part : {"progressbar", "text_progress", " reward_icon_spot"}) image[part].Show(can_grow);
  if (can_grow) {
    ShowProgress(image, std::int32_t(streak - from), std::int32_t(next - from));
    ShowReward(event.PickMainReward(difficulty, next), image[" reward_icon_spot"], true);
  }
  const Place timer = face.Find("text_timer");
  // Both this callback and the press handler below hold the event by reference, so it must outlive
  // the card. The streak and the rewards are copied, so a press shows them as they were when the
  // card was built.
  SetupTimer(root, timer ? timer : image["text_timer"], [&event] { return event.SecondsLeft(); });
  face.OnPress([&event, streak, max, reward, best = event.PickMainReward(difficulty, max)] {
    event.ui_actions.WinStreaksInfo(streak, max, reward, best);
  });
}

// The cards' parts

void EventCards::HideParts(Place parent, std::initializer_list<const char*> names) {
  // Names that the parent lacks are passed over, so one list can serve cards of different make.
  for (const char* name : names)
    if (const Place child = parent.Find(name)) child.Hide();
}

void EventCards::SetupTimer(SceneObject& root, SceneObject& label, std::function<std::uint32_t()> get_time) {
  label.SetActive(true);
  TimerView& timer = AddComponentOnce<TimerView>(label);
  timer.format = TimerView::Format::Interval;
  // The timer holds the card through a Ref, as the card may go first. Running out hides the whole
  // card and not just the label.
  timer.on_time_run_out = [card = Ref(&root)] {
    if (card) card->SetActive(false);
  };
  timer.Init(std::move(get_time));
}

void EventCards::ShowProgress(Place image, std::int32_t done, std::int32_t size) {
  // The inner max keeps the upper bound from falling below 0, which std::clamp requires. A size of
  // 0 gives "0/0" and an empty bar without dividing by zero; 7 of 3 is cut to "3/3".
  done = std::clamp(done, 0, std::max(size, 0));
  image["text_progress"].Write(Format("{0}/{1}", {done, size}));
  LinearSmoothProgressBar::Setup(image["progressbar"]).SetProgress(size > 0 ? float(done) / float(size) : 0, false);
}

void EventCards::ShowReward(const ItemAmount& reward, SceneObject& spot, bool small) const {
  // An amount of 0 means there is no reward to draw, and the spot stays empty.
  if (reward.amount == 0) return;
  SceneObject& picture = UIM3LevelDescription::CreateRewardPicture(reward, small, spot);
  AsComponent<RectTransform>(picture).SetSize(AsComponent<RectTransform>(spot).Size());
}

}  // namespace game
