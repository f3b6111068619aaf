#include "competitions/tournaments/golden_medals_bar.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "progression/inventory/inventory.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float STEP = 0.5f, BETWEEN_GOALS = 0.2f, BETWEEN_HIDDEN = 0.1f;
constexpr float ICON_Y = 2.8f;

// PlayState lasts from the trigger to the end of the state that it leads to.
Task<void> PlayState(Ref<Animator> animator, const char* state) {
  animator->SetTrigger(state);
  while (animator && !animator->IsIn(state)) co_await NextFrame{};
  while (animator && animator->IsIn(state)) co_await NextFrame{};
}

}  // namespace

void GoldenMedalsBar::Init(const TmntIndividual& its_tmnt, EnumTmntIndividualLeague its_league) {
  tmnt = its_tmnt;
  league = its_league;
  Place(Owner())["tmpl"].Hide();
  bar = &LinearSmoothProgressBar::Setup(Place(Owner())["progressbar"]);
  bar->SetProgress(float(Seen()) / float(Last()), false);
}

std::size_t GoldenMedalsBar::CountClaimed() const {
  return std::size_t(std::ranges::count_if(Goals(), [this](const auto& goal) { return goal.medals <= Seen(); }));
}

// LookOf lets the first goals share the first picture when there are fewer pictures than goals.
std::int32_t GoldenMedalsBar::LookOf(std::size_t goal) const {
  const std::int32_t offset = UITmntHelper::GetGoldenRewardIconIndexOffset(Place(Owner())["tmpl"], Goals().size());
  return std::max(0, offset + std::int32_t(goal));
}

Place GoldenMedalsBar::Icon(std::size_t goal) {
  const std::string name = Format("reward_{0:00}", {std::int32_t(goal) + 1});
  if (const Place known = Place(Owner()).Find(name)) return known;
  SceneObject& icon = CloneTpl(Place(Owner())["tmpl"]);
  icon.SetName(name);
  const auto& track = Place(Owner())["progressbar/sliding_area"].As<RectTransform>();
  const float share = std::min(1.0f, float(Goals()[goal].medals) / float(Last()));
  const Rect room = track.LocalRect();
  const Vec3 place = track.Owner().transform.PointToWorld({room.x + room.width * share, 0, 0});
  icon.transform.SetLocalPosition({Owner().transform.PointToLocal(place).x, ICON_Y, 0});
  UITmntHelper::SetupGoldenRewardIcon(icon, LookOf(goal));
  return icon;
}

Task<void> GoldenMedalsBar::ShowGoals() {
  for (std::size_t i = 0; i < Goals().size(); ++i) {
    const Place icon = Icon(i);
    icon.Show(Seen() < Goals()[i].medals);
    if (!icon->IsActiveSelf()) continue;
    if (on_tap) icon.OnPress([this, i, icon] { on_tap(*icon, Goals()[i]); });
    icon.As<Animator>().SetTrigger("open");
    co_await Seconds{BETWEEN_GOALS};
  }
}

Task<void> GoldenMedalsBar::PlayNewGoldProgress() {
  while (true) {
    const TmntIndividual::GoldenGoal goal = tmnt->GetUnclaimedGoldenMedalsReward(league);
    if (!goal.reward) break;
    co_await MoveTo(goal.reward->medals);
    co_await HandOut(std::size_t(goal.index));
  }
  LeaveReached();
  // The servers may have forgotten the tournament for a while, and its medals with it. What was paid stays paid.
  const std::uint32_t current = std::max(Seen(), std::min(std::uint32_t(tmnt->GetGoldenMedalsCount()), Last()));
  co_await MoveTo(current);
  tmnt->SetGoldenMedalsLastSeenCount(current);
}

Task<void> GoldenMedalsBar::MoveTo(std::uint32_t medals) {
  bar->SetProgress(float(medals) / float(Last()), true, STEP);
  co_await Seconds{STEP};
}

Task<void> GoldenMedalsBar::HandOut(std::size_t goal) {
  const Ref<Animator> icon = &Icon(goal).As<Animator>();
  co_await PlayState(icon, "shake");
  while (is_covered && is_covered()) co_await NextFrame{};
  SettledItems items;  // none if the tournament's window has given them meanwhile
  if (Seen() < Goals()[goal].medals) items = tmnt->ClaimGoldenMedalsReward(league, *G::self->player_inventory);
  if (!items.empty()) {
    co_await UITmntRewardCongrats::Open(L::T("Цель за золотые медали достигнута!"), items,
                                        UITmntRewardCongrats::LockboxMode::MEDAL_REWARD, {}, LookOf(goal));
    while (UI::Exists<UITmntRewardCongrats>()) co_await NextFrame{};
  }
  co_await PlayState(icon, "close");
  LeaveReached();
}

// LeaveReached also counts a goal that the icon has handed out while the window was opening, or the other way round.
void GoldenMedalsBar::LeaveReached() {
  for (std::size_t i = 0; i < CountClaimed(); ++i) Icon(i).Hide();
  if (on_claimed) on_claimed();
}

Task<void> GoldenMedalsBar::HideGoals() {
  for (std::size_t i = Goals().size(); i-- > 0;) {
    if (Seen() >= Goals()[i].medals) continue;
    Icon(i).As<Animator>().SetTrigger("close");
    co_await Seconds{BETWEEN_HIDDEN};
  }
}

}  // namespace game
