/*
 * Adds a way of golden medal goals to a league table. ShowRatings fills the table and starts
 * ShowGoldenGoals, a routine that binds a GoldenMedalsBar to the league, waits for the opening
 * animation, and then shows the goals and the new progress in turn. Start has to come before this,
 * since SetupLeague sets the panel where the parts are looked up.
 */
#include "competitions/tournaments/windows/ui_tmnt_individual.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/golden_medals_bar.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr const char *GOLD = "progressbar_anchor_01", *GOALS = "progressbar_anim/progressbar";

}  // namespace

void UITmntIndividual::Start() {
  SetupLeague("assembly_list_anchor/assembly_list_anim", L::T("Светский раут"));
  Panel()["title/title_right/close_btn"].OnPress([this] { CloseSelf(); });
  Panel()["title/title_left/info_btn"].OnPress(
      [this] { UITmntIndividualWelcome::Open(tmnt(), UITmntIndividualWelcome::Mode::INFO); });
  Panel()["medal_counter/gold_medals_txt"].Write(L::T("Собрано наград /note count of rewards goes after"));
}

void UITmntIndividual::ShowRatings(const TmntRatingsIndividual& ratings) {
  ShowLeague(ratings);
  StartRoutine(ShowGoldenGoals(ratings.league_id));
}

// The way opens with a flourish only the first time.
Task<void> UITmntIndividual::ShowGoldenGoals(EnumTmntIndividualLeague league) {
  const auto* const goals = tmnt().GetGoldenMedalsRewards(league);
  // A league without goals ends here, before the bar or the medal counter is shown.
  if (!goals || goals->empty()) co_return;
  const Place root = Panel()[GOLD];
  root.Show();
  GoldenMedalsBar& bar = AddComponentOnce<GoldenMedalsBar>(root[GOALS]);
  bar.Init(tmnt(), league);
  bar.on_claimed = [this, &bar] { ShowClaimed(bar); };
  bar.on_tap = [this](SceneObject& icon, const ConfTmntMedalsReward& goal) { ShowGoldenGifts(icon, goal); };
  // The callback covers later claims only, so the count is written once by hand for the start.
  ShowClaimed(bar);
  Panel()["medal_counter"].Show();

  LimitSwitchAdapter seen(*G::self->limits, {EnumLimit::tmnt_participation_seen, tournament->Info().id},
                          G::GetTimeStamp);
  auto& animator = root.As<Animator>();
  // Read before the flag is set below; it is kept for each tournament id, so a new tournament
  // opens with the flourish again.
  animator.SetTrigger(seen.IsOn() ? "opened" : "open");
  while (!animator.IsIn("opened")) co_await NextFrame{};
  co_await bar.ShowGoals();
  // Set only after the goals have been shown, so a routine that ends earlier leaves the flourish
  // for the next time.
  seen.Set();
  co_await bar.PlayNewGoldProgress();
}

void UITmntIndividual::ShowClaimed(const GoldenMedalsBar& bar) {
  Panel()["medal_counter/counter/plate/text"].Write(Format("{0}/{1}", {bar.CountClaimed(), bar.CountGoals()}));
}

void UITmntIndividual::ShowGoldenGifts(const SceneObject& icon, const ConfTmntMedalsReward& goal) {
  // For a goal of 10 medals with 7 collected, 3 are left; with 12 collected the signed difference
  // is -2, which max turns into 0.
  const std::int32_t left = std::max(0, std::int32_t(goal.medals) - tmnt().GetGoldenMedalsCount());
  UITmntHelper::ShowGoldenGiftsFor(*this, Part("gift_message_bonus_assembly_list"), icon, goal, left);
}

}  // namespace game
