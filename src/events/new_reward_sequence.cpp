/*
 * Builds a chain of callbacks that shows what a reward has brought, one part after another, and
 * ends by marking the reward as shown. Run wraps the steps from last to first, so they play as
 * decor, clothes, avatars, other items, the wait for their window, checkpoints, a conditional
 * reward and the closing step. A part with nothing to show passes straight on. The steps share one
 * busy marker, which is set when decor is placed and released in the closing step. They hold the
 * event by pointer or reference, so it must outlive the chain.
 */
#include "events/new_reward_sequence.h"

#include "common/g.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/role_windows.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "script/runtime/task_manager.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/characters/character.h"

namespace game {
namespace {

// Steps that need one kind of item call this for themselves and take their own group, so no sorted
// result has to travel along the chain.
SeparatedGvntItems Sort(const GvntBase& gvnt, const SettledItems& reward) {
  return GvntExtensions::SeparateAllGvntItems(reward, *gvnt.hub.configs);
}

// A cast to a reference throws if the event doesn't decorate the mansion. PresentNewDecor checks
// that beforehand, but PlaceFestiveDecor is public and leaves it to its caller.
std::int32_t PlaceOfSeenMark(const GvntBase& gvnt, std::uint32_t id) {
  return GvntExtensions::PlaceOfSeenMark(dynamic_cast<const IGvntDecorateMansion&>(gvnt), *gvnt.hub.configs, id);
}

void LogRewardProgress(const GvntBase& gvnt, std::int32_t number) {
  UIGvntHelper::AnalyticsLogAction(gvnt, Format("reward_progress/{0:00}", {number}));
}

}  // namespace

// The sequence is put together from its end, for each step is given the next one.
void NewRewardSequence::Run(GvntBase& gvnt, const Items& reward, Action on_close) {
  // The optional starts empty and is filled only if there is decor to place. Resetting it at the
  // end does no harm if it never was.
  const auto busy = std::make_shared<std::optional<PlayerIsBusy>>();
  // Much is decided while the chain is being built: the reward's index, whether it is the final
  // one and whether there are new checkpoints. Changes made while the windows are open don't alter
  // these.
  Action steps = DoneWithReward(gvnt, reward, busy, std::move(on_close));
  steps = ConditionalReward(gvnt, std::move(steps));
  steps = Checkpoints(gvnt, std::move(steps));
  steps = AwaitMilestoneReward(std::move(steps));
  steps = MilestoneReward(gvnt, reward, std::move(steps));
  steps = AvatarReward(gvnt, reward, std::move(steps));
  steps = ClothesReward(gvnt, reward, std::move(steps));
  steps = DecorReward(gvnt, reward, busy, std::move(steps));
  steps();
}

NewRewardSequence::Action NewRewardSequence::DecorReward(GvntBase& gvnt, const Items& reward, Busy busy, Action next) {
  return [gvnt = &gvnt, reward, busy = std::move(busy), next = std::move(next)] {
    PresentNewDecor(*gvnt, reward, busy, next);
  };
}

// Pieces for the square take precedence: if there are any, festive decor in the same reward is not
// placed here. Even then the event must decorate the mansion, because the place of the seen mark
// is found through that interface.
void NewRewardSequence::PresentNewDecor(GvntBase& gvnt, const Items& reward, const Busy& busy, const Action& next) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  const SeparatedGvntItems items = Sort(gvnt, reward);
  auto* const square = dynamic_cast<IGvntDecorateFestivalSquare*>(&gvnt);
  const bool is_for_square = square && !items.geo_society_decor.empty();
  if (!mansion || (!is_for_square && items.festive_decor.empty())) return next();

  // This comes after the early return, so a reward without decor never marks the player as busy.
  busy->emplace();
  if (!is_for_square) return PlaceFestiveDecor(gvnt, items.festive_decor, next)();
  UIGvntHelper::FestivalSquareThemesEnsure(square);
  PlaceGeoSocietyDecor(gvnt, items.geo_society_decor.front().proto_id, GeoSocietyFinalDecor(gvnt, reward, next))();
}

// Wrapping starts at the last piece. For A and B, B is wrapped around `next` and then A around B,
// so A opens first and `next` comes after B. An empty list gives back `next` itself.
NewRewardSequence::Action NewRewardSequence::PlaceFestiveDecor(GvntBase& gvnt, const Items& decor, Action next) {
  for (std::size_t i = decor.size(); i-- > 0;)
    next = [gvnt = &gvnt, id = decor[i].proto_id, go_on = std::move(next)] {
      UIFestiveDecorAutoApply::Open(*gvnt, gvnt->hub.configs->Get<ProtoFestiveDecor>(id), gvnt->progress(),
                                    PlaceOfSeenMark(*gvnt, id), go_on);
    };
  return next;
}

NewRewardSequence::Action NewRewardSequence::PlaceGeoSocietyDecor(GvntBase& gvnt, std::uint32_t id, Action next) {
  return [gvnt = &gvnt, id, next = std::move(next)] {
    UIGeoSocietyDecorAutoApply::Open(*gvnt, gvnt->hub.configs->Get<ProtoGeoSocietyDecor>(id), gvnt->progress(),
                                     PlaceOfSeenMark(*gvnt, id), next);
  };
}

// A second piece for the square is the event's last, and comes with a window of its own.
NewRewardSequence::Action NewRewardSequence::GeoSocietyFinalDecor(GvntBase& gvnt, const Items& reward, Action next) {
  // With one piece this adds nothing, as PresentNewDecor places the first. With two, the second is
  // placed here, after the final reward's window if one is set. Further pieces would not be shown.
  const Items decor = Sort(gvnt, reward).geo_society_decor;
  if (decor.size() < 2) return next;
  const Action apply = PlaceGeoSocietyDecor(gvnt, decor[1].proto_id, std::move(next));
  const GvntUIActions& actions = gvnt.ui_actions;
  // `actions` refers to the event's own member and not to a local object, so the capture by
  // reference holds as long as the event lives.
  return actions.Has(actions.conf.final_reward) ? [&actions, apply] { actions.FinalDecorReward(apply); } : apply;
}

// Built from the back like PlaceFestiveDecor, so the dresses appear in the order of the reward.
NewRewardSequence::Action NewRewardSequence::ClothesReward(GvntBase& gvnt, const Items& reward, Action next) {
  const Items dresses = Sort(gvnt, reward).dresses;
  for (std::size_t i = dresses.size(); i-- > 0;)
    next = [gvnt = &gvnt, id = dresses[i].proto_id, go_on = std::move(next)] {
      UIGvntClothesReward::Open(gvnt->hub.configs->Get<ProtoDress>(id), *gvnt, go_on);
    };
  return next;
}

NewRewardSequence::Action NewRewardSequence::AvatarReward(GvntBase& gvnt, const Items& reward, Action next) {
  const Items avatars = Sort(gvnt, reward).avatars;
  for (std::size_t i = avatars.size(); i-- > 0;)
    next = [avatar = avatars[i], go_on = std::move(next)] { UIGvntAvatarReward::Open(avatar, go_on); };
  return next;
}

// The index counts from zero and is read now: with three rewards claimed it is 2, even if another
// is claimed before this window opens.
NewRewardSequence::Action NewRewardSequence::MilestoneReward(GvntBase& gvnt, const Items& reward, Action next) {
  const Items other = Sort(gvnt, reward).other;
  if (other.empty()) return next;
  return [gvnt = &gvnt, other, index = gvnt.progress().rewards_claimed - 1, next = std::move(next)] {
    gvnt->ui_actions.MilestoneReward({.reward_index = index, .other = other, .on_close = next});
  };
}

// The next step runs only once no milestone window exists any more, even if that window calls its
// `on_close` earlier. If none was opened, the condition holds from the start, but the step still
// goes through the script tasks.
NewRewardSequence::Action NewRewardSequence::AwaitMilestoneReward(Action next) {
  return [next = std::move(next)] {
    const auto has_gone = [] { return !UI::Exists<UIFestiveMilestoneRewardBase>(); };
    G::self->script_tasks->Add(
        Script::Seq(MakeNode<SysScript::DelegateWaitUntil>(has_gone), MakeNode<SysScript::DelegateExecOnce>(next)));
  };
}

NewRewardSequence::Action NewRewardSequence::Checkpoints(GvntBase& gvnt, Action next) {
  if (!GvntExtensions::HasNewCheckpoints(gvnt)) return next;
  return [gvnt = &gvnt, next = std::move(next)] { gvnt->ui_actions.Checkpoints(next); };
}

// The extra reward is taken from the queue only when this step's turn comes. If the sequence is
// cut off before, it stays queued. One sequence takes at most one.
NewRewardSequence::Action NewRewardSequence::ConditionalReward(GvntBase& gvnt, Action next) {
  return [gvnt = &gvnt, next = std::move(next)] {
    const auto extra =
        gvnt->hub.conditional_rewards->TryDequeueActivityAppliedReward(EnumActivityType::Gvnt, gvnt->info.id);
    extra ? UIConditionalReward::Open(*extra, next) : next();
  };
}

// What the special shop gives comes after the final reward, and leads back to that shop. Gifts before the last one may
// be the same as that, and lead back to it.
NewRewardSequence::Action NewRewardSequence::DoneWithReward(GvntBase& gvnt, const Items& reward, Busy busy,
                                                            Action on_close) {
  const GvntProgress& progress = gvnt.progress();
  // With main progress complete and no `on_close`, the reward counts as final. With an `on_close`
  // it must also equal the last reward, with no further one in reach; otherwise it is an interim
  // one and can lead back through `on_close`. The final branch never calls `on_close`.
  const std::int32_t index = progress.rewards_claimed - 1;
  const bool is_last = !progress.ReachesNextReward() && reward == *progress.GetLastReward();
  const bool is_final = progress.IsProgressCompleted() && (!on_close || is_last);
  return [gvnt = &gvnt, reward, index, is_final, busy = std::move(busy), on_close = std::move(on_close)] {
    // The marker is released before the follow-up, which may bring back the HUD or call
    // `on_close`.
    busy->reset();
    is_final ? OnDoneWithFinalReward(reward, index, *gvnt) : OnDoneWithInterimReward(index, *gvnt, on_close);
  };
}

// The index counts from zero but the log from one, so index 0 is logged as 1. `on_close` runs only
// if CheckDuring answers false.
void NewRewardSequence::OnDoneWithInterimReward(std::int32_t reward_index, GvntBase& gvnt, const Action& on_close) {
  gvnt.progress().SetRewardShown(reward_index);
  LogRewardProgress(gvnt, reward_index + 1);
  if (!UIGvntHelper::CheckDuring(gvnt) && on_close) on_close();
}

// Unlike an interim reward, this logs the maximum progress and not the index plus one. The HUD
// returns here only if CheckComplete answers false.
void NewRewardSequence::OnDoneWithFinalReward(const Items& reward, std::int32_t reward_index, GvntBase& gvnt) {
  gvnt.progress().SetRewardShown(reward_index);
  AutoApplyRewards(gvnt, reward);
  LogRewardProgress(gvnt, gvnt.progress().GetMaxProgress());
  if (!UIGvntHelper::CheckComplete(gvnt, false)) UIIdleHudBase::Show();
}

// Find gives null for whatever is not a festive dress, so other items are passed over.
void NewRewardSequence::AutoApplyRewards(GvntBase& gvnt, const Items& reward) {
  for (const ItemAmount& item : reward)
    if (const auto* const dress = gvnt.hub.configs->Find<ProtoDressFestive>(item.proto_id)) EquipDress(*dress);
}

}  // namespace game
