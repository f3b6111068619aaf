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
  GetChild(Owner(), "tmpl").SetActive(false);
  bar = &LinearSmoothProgressBar::Setup(GetChild(Owner(), "progressbar"));
  bar->SetProgress(float(Seen()) / float(Last()), false);
}

std::size_t GoldenMedalsBar::CountClaimed() const {
  return std::size_t(std::ranges::count_if(Goals(), [this](const auto& goal) { return goal.medals <= Seen(); }));
}

std::int32_t GoldenMedalsBar::LookOf(std::size_t goal) const {
  return UITmntHelper::GetGoldenRewardIconIndexOffset(GetChild(Owner(), "tmpl"), Goals().size()) + std::int32_t(goal);
}

SceneObject& GoldenMedalsBar::Icon(std::size_t goal) {
  const std::int32_t look = LookOf(goal);
  const std::string name = Format("reward_{0:00}", {look + 1});
  if (SceneObject* const known = FindChild(Owner(), name)) return *known;
  SceneObject& icon = CloneTpl(GetChild(Owner(), "tmpl"));
  icon.SetName(name);
  const auto& track = GetChild<RectTransform>(Owner(), "progressbar/sliding_area");
  const float share = std::min(1.0f, float(Goals()[goal].medals) / float(Last()));
  const Rect room = track.LocalRect();
  const Vec3 place = track.Owner().transform.PointToWorld({room.x + room.width * share, 0, 0});
  icon.transform.SetLocalPosition({Owner().transform.PointToLocal(place).x, ICON_Y, 0});
  UITmntHelper::SetupGoldenRewardIcon(icon, look);
  return icon;
}

Task<void> GoldenMedalsBar::ShowGoals() {
  for (std::size_t i = 0; i < Goals().size(); ++i) {
    SceneObject& icon = Icon(i);
    icon.SetActive(Seen() < Goals()[i].medals);
    if (!icon.IsActiveSelf()) continue;
    if (on_tap) UI::MakeButton(icon, [this, i, icon = &icon] { on_tap(*icon, Goals()[i]); });
    AsComponent<Animator>(icon).SetTrigger("open");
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
  const std::uint32_t current = std::min(std::uint32_t(tmnt->GetGoldenMedalsCount()), Last());
  if (current == Seen()) co_return;
  co_await MoveTo(current);
  tmnt->SetGoldenMedalsLastSeenCount(current);
}

Task<void> GoldenMedalsBar::MoveTo(std::uint32_t medals) {
  bar->SetProgress(float(medals) / float(Last()), true, STEP);
  co_await Seconds{STEP};
}

Task<void> GoldenMedalsBar::HandOut(std::size_t goal) {
  const Ref<Animator> icon = &AsComponent<Animator>(Icon(goal));
  co_await PlayState(icon, "shake");
  const std::vector<ItemAmount> items = tmnt->ClaimGoldenMedalsReward(league, *G::self->player_inventory);
  if (!items.empty()) {
    co_await UITmntRewardCongrats::Open(L::T("Цель за золотые медали достигнута!"), items,
                                        UITmntRewardCongrats::LockboxMode::MEDAL_REWARD, {}, LookOf(goal));
    while (UI::Exists<UITmntRewardCongrats>()) co_await NextFrame{};
  }
  co_await PlayState(icon, "close");
  if (icon) icon->Owner().SetActive(false);
  if (on_claimed) on_claimed();
}

Task<void> GoldenMedalsBar::HideGoals() {
  for (std::size_t i = Goals().size(); i-- > 0;) {
    if (Seen() >= Goals()[i].medals) continue;
    AsComponent<Animator>(Icon(i)).SetTrigger("close");
    co_await Seconds{BETWEEN_HIDDEN};
  }
}

}  // namespace game
