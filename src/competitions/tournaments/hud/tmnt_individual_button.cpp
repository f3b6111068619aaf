#include "competitions/tournaments/hud/tmnt_individual_button.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "competitions/tournaments/golden_medals_bar.h"
#include "competitions/tournaments/tmnt_ref.h"
#include "competitions/tournaments/windows/ui_tmnt_individual.h"
#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "progression/inventory/inventory.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {
namespace {

LimitId ResultsViewed(const ITmnt& tmnt) {
  return {EnumLimit::tmnt_results_viewed, tmnt.Info().id};
}

}  // namespace

void TmntIndividualButton::OnAfterCheck(ITmnt& tmnt) {
  if (!highlight_interval.Passed(Scenes::Get().clock.real_time)) return;
  if (!G::self->limits->IsMax(ResultsViewed(tmnt)) && dynamic_cast<TmntIndividual&>(tmnt).HasAnyPendingReward())
    Button()["image"].As<Animator>().SetTrigger("Highlight");
}

void TmntIndividualButton::OnClick(ITmnt& any) {
  auto& tmnt = dynamic_cast<TmntIndividual&>(any);
  const SettledItems reward = tmnt.ParticipationRewardClaim(*G::self->player_inventory);
  if (reward.empty()) return ShowUI(tmnt);
  UIIdleHudBase::Hide();
  UITmntRewardCongrats::OpenForParticipation(reward, [tmnt = TmntRef(tmnt)] { ShowUI(*tmnt); });
}

void TmntIndividualButton::ShowUI(TmntIndividual& tmnt) {
  UIIdleHudBase::Show();
  if (!G::self->IsInLocation()) return;
  TmntHub::MakeRemindPause();
  if (TmntExtensions::IsActive(tmnt) && !TmntExtensions::IsBeingCounted(tmnt) && !tmnt.Hub().HasMetrics(tmnt))
    return UITmntIndividualWelcome::Open(tmnt, UITmntIndividualWelcome::Mode::WELCOME);
  if (TmntExtensions::IsFinishedAndHasPlace(tmnt, tmnt.Hub()))
    G::self->limits->Inc(ResultsViewed(tmnt), G::time_stamp());
  UITmntIndividual::OpenFromIdleMode(tmnt);
}

// The servers may have to tell the league first.
Task<void> TmntIndividualButton::AfterScoreAdditionAnim() {
  const auto* const tmnt = dynamic_cast<const TmntIndividual*>(last_tmnt);
  if (!tmnt || std::uint32_t(tmnt->GetGoldenMedalsCount()) <= tmnt->GetGoldenMedalsLastSeenCount()) co_return;
  const TmntRef<TmntIndividual> held(*tmnt);
  TmntHub& hub = *G::self->tmnt_hub;
  if (!hub.FindPlace(*held)) co_await hub.Sync(false);
  const auto* const place = dynamic_cast<const TmntPlaceIndividual*>(hub.FindPlace(*held));
  const auto* const goals = place ? held->GetGoldenMedalsRewards(place->league) : nullptr;
  if (!goals || goals->empty() || goals->back().medals <= held->GetGoldenMedalsLastSeenCount()) co_return;

  const Place root = Button()["progressbar_assembly_list"];
  root.Show();
  GoldenMedalsBar& bar = AddComponentOnce<GoldenMedalsBar>(root["progressbar_anim/progressbar"]);
  bar.Init(*held, place->league);
  bar.is_covered = UI::RequiresUserInteraction;
  auto& animator = root.As<Animator>();
  animator.SetTrigger("open");
  while (!animator.IsIn("opened")) co_await NextFrame{};
  co_await bar.ShowGoals();
  co_await bar.PlayNewGoldProgress();
  animator.SetTrigger("close");
  co_await bar.HideGoals();
}

}  // namespace game
