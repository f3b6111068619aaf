/*
 * Tells the statistics how to turn records about seasons into paths, service calls and resource
 * actions. RegisterSeasonEvents ties each record type to a function or an action, and the path
 * functions all build on PathOf. BattlePassOnboarding stands apart: it sends a tutorial step
 * itself and uses a limit to remember that it did.
 */
#include "battlepass/season_events.h"

#include <string>
#include <vector>

#include "analytics/channels/devtodev_analytics.h"
#include "analytics/event_paths.h"
#include "analytics/lines/line_paths.h"
#include "analytics/resource_log/resource_actions.h"
#include "battlepass/battle_pass_analytics.h"
#include "common/g.h"
#include "progression/inventory/limits.h"
#include "progression/record_names.h"
#include "records/analytics/progress_events.h"
#include "records/analytics/shop_events.h"

namespace game {
namespace {

using EventPaths::Path;

// The season part comes from the proto id, not from battle_pass_id.
std::string PathOf(const EventBattlePass& event, const std::string& what) {
  return "/battle_pass/" + ShortAlias(event.battle_pass_proto_id) + "/" + what;
}

std::string StepRewardPath(const EventBattlePassReward& event) {
  // A reward_id of -1 means no single reward, and the path ends with the action; 7 adds /7 after
  // it.
  const std::string reward = event.reward_id == -1 ? "" : Path("/{0}", event.reward_id);
  return PathOf(event, "step_reward/" + event.action + reward);
}

std::string RewardEventPath(const EventBattlePassRewardEvent& event) {
  // A negative claim_reward marks an opening, so open_reward 3 gives open3. Zero already counts as
  // a claim: claim_reward 0 with is_vip 1 gives claim_vip/0.
  if (event.claim_reward < 0) return PathOf(event, Path("reward_event/open{0}", event.open_reward));
  const char* const track = event.is_vip > 0 ? "vip" : "regular";
  return PathOf(event, Path("reward_event/claim_{0}/{1}", track, event.claim_reward));
}

std::vector<ServiceCall> RewardEventCall(const EventBattlePassRewardEvent& event) {
  const ServiceParameters parameters{{"battle_pass_id", event.battle_pass_id},
                                     {"battle_pass_proto_id", event.battle_pass_proto_id},
                                     {"claim_reward", event.claim_reward},
                                     {"is_vip", event.is_vip},
                                     {"open_reward", event.open_reward}};
  return {{"event", "BattlePassRewardEvent", parameters}};
}

}  // namespace

void BattlePassOnboarding(const BattlePass& pass, EnumSideActivityOnboardingStep step) {
  // Packs season and step into one key, the step in the top four bits: id 5 at step 2 gives
  // 0x20000005. Ids must stay below 2^28 and steps below 16, or keys would collide.
  const LimitId reported{EnumLimit::battle_pass_onboarding_reported, pass.Info.id | std::uint32_t(step) << 28};
  if (G::self->limits->IsMax(reported)) return;
  auto event = MakeEventBattlePass<EventBattlePassOnboarding>(pass);
  event.step = std::int32_t(step);
  GameAnalytics::Event(event);
  // Counted after sending, so that the check above stops later calls for the same season and step.
  G::self->limits->Inc(reported, G::GetTimeStamp());
}

void RegisterSeasonEvents() {
  EventPaths::Add({
      On<EventBattlePassCustom>([](auto& e) { return PathOf(e, e.action_name); }),
      On<EventBattlePassCurrencyClaimed>([](auto& e) { return PathOf(e, "earn_battle_pass_medal"); }),
      On<EventBattlePassClubGift>([](auto& e) { return PathOf(e, "send_gift_to_club"); }),
      On<EventApplyGoldenTicket>([](auto& e) { return PathOf(e, "apply_golden_ticket"); }),
      On<EventSpendGoldenTicket>([](auto& e) { return PathOf(e, "spend_golden_ticket"); }),
      On<EventBattlePassForceRemoved>([](auto& e) { return PathOf(e, "remove_at_start"); }),
      On<EventBattlePassReward>(StepRewardPath),
      On<EventBattlePassRewardEvent>(RewardEventPath),
  });
  LinePath::Add({On<EventBattlePassRewardForTutorial>([](auto& e) { return PathOf(e, "reward_tutorial"); })});
  // This record is sent in two forms: as a path above and here as a named event with parameters.
  DevToDevAnalytics::Add({On<EventBattlePassRewardEvent>(RewardEventCall)});

  using enum EnumResourceGameAction;
  // The tutorial's reward shares its action with the ordinary one.
  AddResourceActions({
      On<EventBattlePassForceRemoved>(BattlePassForceRemoved),
      On<EventBattlePassCurrencyClaimed>(BattlePassClaimCurrency),
      On<EventBattlePassCustom>(BattlePassCustom),
      On<EventBattlePassReward>(BattlePassReward),
      On<EventBattlePassRewardForTutorial>(BattlePassReward),
      On<EventBattlePassClubGift>(BattlePassClubGift),
      On<EventApplyGoldenTicket>(GoldenTicketApply),
      On<EventSpendGoldenTicket>(GoldenTicketSpend),
  });
}

}  // namespace game
