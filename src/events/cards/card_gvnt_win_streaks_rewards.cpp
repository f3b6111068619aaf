/*
 * Plays the change of a win streak on a card. Init reads the streak before and after the level,
 * draws the old state and starts Fill, which waits and then moves the bar within the old tier. If
 * the streak has entered another tier, Upgrade flies the small box into the place of the large
 * one, or Downgrade swaps the pictures at once. The old and new streaks and last_tier stay fixed
 * after Init, and the callbacks rely on that.
 */
#include "events/cards/card_gvnt_win_streaks_rewards.h"

#include <algorithm>
#include <cmath>

#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"
#include "ui/motion/tween.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/item_pictures.h"
#include "ui/ui.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr float WAIT_BEFORE_FILL = 1.8f, FILL_TIME = 0.5f, FLIGHT_TIME = 0.75f;
constexpr std::int64_t BIGGEST_PICTURE = 3;
constexpr const char *OLD_ICON = "image/event_icon/last_reward", *NEW_ICON = "image/event_icon/new_reward",
                     *OLD_NEXT = "image/reward/last_reward", *NEW_NEXT = "image/reward/new_reward";

std::string GetPicture(Configs& configs, const ItemAmount& reward) {
  // Amounts above 3 use the picture for 3, so a reward of 5 looks like a reward of 3.
  return GetRewardIcon(configs, IInventory::MakeItem(reward.proto_id, std::min(reward.amount, BIGGEST_PICTURE)));
}

}  // namespace

float CardGvntWinStreaksRewards::Tier::ShareOf(std::uint32_t streak) const {
  // For a tier from 3 to 7, a streak of 5 gives 2 / 4 = 0.5, and 9 is clamped to 1. The values
  // become floats before the subtraction, as a streak below from would wrap around in unsigned
  // arithmetic. A tier of no length gives 0 instead of dividing by zero.
  return from == to ? 0 : Clamp01((float(streak) - float(from)) / (float(to) - float(from)));
}

CardGvntWinStreaksRewards::Tier CardGvntWinStreaksRewards::TierOf(std::uint32_t streak) const {
  return {gvnt->GetRewardProgress(difficulty, streak), gvnt->GetNextRewardProgress(difficulty, streak)};
}

ItemAmount CardGvntWinStreaksRewards::RewardOf(std::uint32_t streak) const {
  // Streaks past the maximum keep the last reward: with max_progress 10, a streak of 12 is looked
  // up as 10.
  return gvnt->PickMainReward(difficulty, std::min(streak, max_progress));
}

bool CardGvntWinStreaksRewards::IsShown(std::uint32_t streak) const {
  const Tier tier = TierOf(streak);
  return tier.to > tier.from;
}

Place CardGvntWinStreaksRewards::Icon(const char* path) {
  return face[path];
}

// The order matters: TierOf needs the event and the difficulty, RewardOf needs max_progress, and
// SetupTimer looks for the plate that ShowDifficulty has left visible.
void CardGvntWinStreaksRewards::Init(GvntWinStreaksRewards& event, M3LevelOfDifficulty level_difficulty) {
  gvnt = &event;
  difficulty = level_difficulty;
  face = Place(Owner())["card_anim/card02"];
  max_progress = event.GetMaxProgress();
  last_progress = event.GetLastProgress();
  next_progress = event.GetCurrentProgress();
  last_tier = TierOf(last_progress);
  ShowDifficulty();
  SetupTimer();
  progressbar = &LinearSmoothProgressBar::Setup(face["image/progressbar"]);
  face.OnPress([this] {
    gvnt->ui_actions.WinStreaksInfo(next_progress, max_progress, RewardOf(next_progress), RewardOf(max_progress));
  });
  DrawBar(last_progress, last_tier);
  DrawText(last_progress, last_tier);
  SetupIcons();
  StartRoutine(Fill());
}

void CardGvntWinStreaksRewards::ShowDifficulty() {
  const int number = difficulty == M3LevelOfDifficulty::VeryHard ? 3 : difficulty == M3LevelOfDifficulty::Hard ? 2 : 1;
  const auto select = [number](Place parent, const char* name) {
    for (int i = 1; i <= 3; ++i) parent[Format("{0}_0{1}", {name, i})].Show(i == number);
  };
  select(Place(Owner())["card_anim/ribbons"], "ribbon");
  select(face["plates"], "plate");
  select(face["time_counter"], "plate");
}

void CardGvntWinStreaksRewards::SetupTimer() {
  const SceneObject& plates = face["time_counter"];
  for (int i = 0; i < plates.ChildCount(); ++i) {
    // Only the plate of the current difficulty is active, so the others get no timer.
    if (!plates.Child(i).IsActiveSelf()) continue;
    TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(Place(plates.Child(i))["text_timer"]);
    timer.end_time_text = L::T("Закончен");
    timer.Init([event = gvnt] { return event->SecondsLeft(); });
  }
}

// The large icon shows what this streak gives, and the small one what the next tier will.
void CardGvntWinStreaksRewards::SetupIcons() {
  const auto show = [&](const char* path, std::uint32_t streak, bool visible) {
    Icon(path).Draw(GetPicture(*gvnt->hub.configs, RewardOf(streak)), SpriteFit::FitInto);
    Icon(path).Show(visible);
  };
  // The new pictures are loaded now but kept hidden, so that Upgrade and Downgrade only have to
  // switch visibility.
  show(OLD_ICON, last_progress, true);
  show(NEW_ICON, next_progress, false);
  show(OLD_NEXT, last_tier.to, IsShown(last_progress));
  show(NEW_NEXT, TierOf(next_progress).to, false);
}

void CardGvntWinStreaksRewards::DrawBar(std::uint32_t streak, Tier tier) {
  progressbar->SetProgress(tier.ShareOf(streak), false);
  progressbar->Owner().SetActive(IsShown(streak));
}

void CardGvntWinStreaksRewards::DrawText(std::uint32_t streak, Tier tier) {
  const std::uint32_t size = tier.to - tier.from;
  // The text counts from the start of the tier: a streak of 5 between 3 and 7 reads "2/4".
  // Rounding to the nearest number keeps a small float error in the share from showing one too
  // few.
  const auto shown = std::uint32_t(std::nearbyint(tier.ShareOf(streak) * float(size)));
  const Place text = face["image/text_progress"];
  text.Write(Format("{0}/{1}", {shown, size}));
  text.Show(IsShown(streak));
}

Task<void> CardGvntWinStreaksRewards::Fill() {
  co_await Seconds{WAIT_BEFORE_FILL};
  if (next_progress == last_progress) co_return;
  // Tiers are told apart by where they begin, so a change of streak within one tier leaves the
  // boxes alone.
  const bool is_new_reward = TierOf(next_progress).from != last_tier.from;
  if (next_progress > last_progress) {
    // The bar stays in the old tier here. From 5 to 8 with a tier of 3 to 7 it fills to "4/4", and
    // only then is it redrawn for the tier that holds 8.
    co_await FillTo(next_progress);
    if (!is_new_reward) co_return;
    DrawBar(next_progress, TierOf(next_progress));
    DrawText(next_progress, TierOf(next_progress));
    Upgrade();
    co_return;
  }
  if (is_new_reward) Downgrade();
  progressbar->Owner().SetActive(true);
  face["image/text_progress"].Show();
  co_await FillTo(last_tier.from);
}

Task<void> CardGvntWinStreaksRewards::FillTo(std::uint32_t streak) {
  const float start = progressbar->GetProgress(), finish = last_tier.ShareOf(streak);
  // Turns the bar's share back into a streak for the text. Going from 5 to 8 in a tier of 3 to 7,
  // the bar runs from 0.5 to 1; at 0.75 half is done, 6.5 is cut to 6, and the text reads "3/4".
  // If the bar has no way to go, done is 1, which avoids a division by zero.
  progressbar->on_fill = [=, this](float share) {
    const float done = start == finish ? 1 : Clamp01((share - start) / (finish - start));
    DrawText(std::uint32_t(float(last_progress) + (float(streak) - float(last_progress)) * done), last_tier);
  };
  // Writes the exact end value, whatever the last step of the fill showed.
  progressbar->on_stop_fill = [=, this] { DrawText(streak, last_tier); };
  progressbar->SetProgress(finish, true, FILL_TIME);
  co_await Seconds{FILL_TIME};
}

// The small box becomes the large one.
void CardGvntWinStreaksRewards::Upgrade() {
  const Place next = Icon(OLD_NEXT), large = Icon(NEW_ICON);
  // A copy makes the flight, so the small box itself stays in its place and is only hidden.
  SceneObject& flying = CloneTpl(next);
  flying.SetActive(true);
  flying.SetParent(face["image"]);
  next.Hide();
  // The card or the flying icon may be gone when the flight ends, so both are checked. The icon is
  // destroyed even without the card.
  const auto arrive = [card = Ref(this)](Ref<SceneObject> icon) {
    if (icon) icon->Destroy();
    if (!card) return;
    card->Icon(OLD_ICON).Hide();
    card->Icon(NEW_ICON).Show();
    card->Icon(NEW_NEXT).Show(card->IsShown(card->next_progress));
  };
  // The ratio of widths makes the copy land at the size of the large icon: 120 over 60 gives a
  // scale of 2.
  const float scale = large.As<RectTransform>().Size().x / next.As<RectTransform>().Size().x;
  Tween::SpawnChip(flying, large->transform.Position(), FLIGHT_TIME, scale, true, arrive);
}

void CardGvntWinStreaksRewards::Downgrade() {
  for (const char* icon : {OLD_ICON, OLD_NEXT}) Icon(icon).Hide();
  // The next box is shown without asking IsShown, since after a fall the tier that was lost lies
  // ahead again.
  for (const char* icon : {NEW_ICON, NEW_NEXT}) Icon(icon).Show();
}

}  // namespace game
