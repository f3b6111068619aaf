/*
 * Turns progress into a place along a row of cards and moves the bar and its counter there.
 * PositionOf and PositionAtCard give a share from 0 to 1, which the caller passes to ShowNow or
 * Fill. During a Fill, the bar's callbacks drive the counter through OnFill and finish in OnStop.
 * Setup must run before positions are asked for, and with at least one card.
 */
#include "events/shop/reward_bar.h"

#include <utility>

#include "common/object_tree.h"
#include "engine/base/math.h"
#include "engine/canvas/rect_transform.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

void RewardBar::Setup(Place content, std::vector<SceneObject*> track_cards,
                      std::function<void(std::int32_t)> when_filled) {
  cards = std::move(track_cards);
  on_filled = std::move(when_filled);
  // The callbacks keep this object's address, so it must not be moved or copied elsewhere while
  // the bar can still call them.
  if (const Place root = content.Find("progressbar"))
    bar = &LinearSmoothProgressBar::Setup(
        root["progressbar"], {}, [this] { OnStop(); }, [this](float position) { OnFill(position); });
  if (const Place pin = content.Find("pin")) counter = pin["pin_currency_counter"];
}

float RewardBar::CenterOf(const SceneObject& card) const {
  const Rect box = card.Get<RectTransform>()->LocalRect();
  return card.transform.LocalPosition().x + box.x + box.width / 2;
}

float RewardBar::LeftEnd() const {
  const SceneObject& first = *cards.front();
  return first.transform.LocalPosition().x + first.Get<RectTransform>()->LocalRect().x;
}

float RewardBar::Share(float x) const {
  const float left = LeftEnd(), right = CenterOf(*cards.back());
  // A row without length would divide by zero, so it counts as empty.
  return left == right ? 0 : Clamp01((x - left) / (right - left));
}

float RewardBar::PositionAtCard(std::int32_t index) const {
  return Share(index < 0 ? LeftEnd() : CenterOf(*cards.at(std::size_t(index))));
}

float RewardBar::PositionOf(float progress, const Progress& place) const {
  // Past the last card there is nothing to lead to, and the bar is full.
  if (place.next_card >= std::ssize(cards)) return 1;
  const float from = place.next_card == 0 ? LeftEnd() : CenterOf(*cards[std::size_t(place.next_card - 1)]);
  const float to = CenterOf(*cards[std::size_t(place.next_card)]);
  // With rewards at 10 and 30, a progress of 20 gives 0.5, halfway between the middles of their
  // cards. Equal bounds give 0 instead of a division by zero.
  const float share = place.from == place.to ? 0 : Clamp01((progress - place.from) / (place.to - place.from));
  return Share(from + (to - from) * share);
}

void RewardBar::ShowProgress(std::int32_t progress) const {
  if (counter) counter.Write(std::to_string(progress));
}

void RewardBar::ShowNow(float position) {
  if (bar) bar->SetProgress(position, false);
}

void RewardBar::ShowNow(float position, std::int32_t progress) {
  // Both ends of the count get the same number, so the next Fill counts up from it.
  last_seen_progress = new_progress = progress;
  ShowProgress(progress);
  ShowNow(position);
}

void RewardBar::Fill(float position, std::int32_t progress, float seconds) {
  if (!bar) return;
  // Must be set before the early return below, because OnStop does nothing without it and
  // on_filled would not be called.
  counts = true;
  new_progress = progress;
  start_progress_percent = bar->GetProgress();
  finish_progress_percent = position;
  if (Approximately(start_progress_percent, position)) return OnStop();  // a bar that need not move tells of no end
  bar->SetProgress(position, true, seconds);
}

void RewardBar::OnFill(float position) {
  if (!counts) return;
  const float way = finish_progress_percent - start_progress_percent;
  const float share = way == 0 ? 0 : Clamp01((position - start_progress_percent) / way);
  // The fraction is cut off: from 10 to 20 at a share of 0.55 the counter shows 15. OnStop writes
  // the exact end.
  ShowProgress(last_seen_progress + std::int32_t(share * float(new_progress - last_seen_progress)));
}

void RewardBar::OnStop() {
  // Clearing the flag while testing it lets each Fill report once, and keeps a stop that follows
  // ShowNow silent.
  if (!std::exchange(counts, false)) return;
  last_seen_progress = new_progress;
  ShowProgress(new_progress);
  if (on_filled) on_filled(new_progress);
}

}  // namespace game
