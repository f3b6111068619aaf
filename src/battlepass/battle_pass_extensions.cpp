/*
 * Answers questions about seasons from the hub, the configs, the inventory and the offers, and
 * does the clearing up around a season's start and end. The questions about selling and explaining
 * the ticket go through FindTicketOffer, and those about public seasons through AnyPublicSeason.
 * ClaimTask pays for a task and marks it as seen, and that mark keeps ClaimCompleteTasks from
 * paying twice. At the end of a season ClaimCompleteTasks has to come before FinishQuests, which
 * resets the quests that it reads.
 */
#include "battlepass/battle_pass_extensions.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/decor/cutscene_item.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "common/g.h"
#include "core/text/format.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/analytics/progress_events.h"
#include "records/enum_names.h"
#include "records/match3/boosters.h"
#include "records/world/cutscenes.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers.h"
#include "world/next_level.h"

namespace game::BattlePassExtensions {
namespace {

// Null both before the game exists and while it has no hub, so callers need one test for the two.
BattlePassHub* Hub() {
  return G::self ? G::self->battle_pass_hub.Get() : nullptr;
}

// Null when the season has no such offer, and also when the offer with that id is of another kind.
SpecialOfferGoldenTicket* FindTicketOffer(const BattlePass& pass) {
  SpecialOffer* const offer = G::self->special_offers->OfferByProtoId(pass.GetProto()->offer_golden_ticket);
  return dynamic_cast<SpecialOfferGoldenTicket*>(offer);
}

// The test sees only seasons that are active and not individual, and is not called at all without
// a hub.
template <class Test>
bool AnyPublicSeason(const Test& test) {
  return Hub() && std::ranges::any_of(Hub()->GetAllAvailable(), [&](const auto& pass) {
           return pass->IsActive() && !pass->IsIndividual() && test(*pass);
         });
}

}  // namespace

const ProtoBattlePassPartTexts* GetTexts(const ProtoBattlePass& season) {
  return GetPart<ProtoBattlePassPartTexts>(season, *G::self->conf);
}

// A season that is available but not active is passed over. The pointer does not own the season.
BattlePass* FindActiveByProtoId(std::uint32_t season_id) {
  if (!Hub()) return nullptr;
  for (const auto& pass : Hub()->GetAllAvailable())
    if (pass->Info.proto_id == season_id && pass->IsActive()) return pass.get();
  return nullptr;
}

// The progress belongs to the season found, so the pointer must not outlive it.
BattlePassProgress* FindProgressByBattlePassProtoId(std::uint32_t season_id) {
  const BattlePass* pass = FindActiveByProtoId(season_id);
  return pass ? &pass->GetProgress() : nullptr;
}

bool HasActivePublicSeason() {
  return AnyPublicSeason([](const BattlePass&) { return true; });
}

bool CanBeStartedPublicSeason() {
  return AnyPublicSeason([](const BattlePass& pass) { return pass.CanBeStarted(); });
}

std::uint32_t GetAmountUsedSeason() {
  return Hub() ? Hub()->progress->AmountStartedProgresses() : 0;
}

// Works from the info alone, so no BattlePass need exist yet. A season that the configs do not
// know counts as public.
bool IsIndividual(const BattlePassInfo& info, Configs& configs) {
  const auto* season = configs.Find<ProtoBattlePass>(info.proto_id);
  return season && season->is_individual;
}

std::uint32_t GetVipProtoId(const BattlePass& pass) {
  return pass.GetProgress().rewards.GetVipProtoId();
}

// Null when the season has no track of rewards, or when the track's vip_proto_id leads to no
// ticket.
const ProtoTicket* FindTicket(const ProtoBattlePass& season) {
  Configs& configs = *G::self->conf;
  const auto* const track = GetPart<ProtoBattlePassPartRewards>(season, configs);
  return track ? configs.Find<ProtoTicket>(track->vip_proto_id) : nullptr;
}

// The offer may sell a pack that the store's table for the player's country lacks. And it runs on until the player has
// seen the season's ending, when the ticket brings next to nothing. So it does where no more medals can be won.
bool SellsTicket(const BattlePass& pass) {
  const SpecialOfferGoldenTicket* const offer = FindTicketOffer(pass);
  return offer && offer->pack_offer() && !pass.IsFinishedOrTimedOut() &&
         (UIM3Helper::HasNextLevel() || pass.GetProgress().rewards.HasRewardsForTicket());
}

// Those who hold the ticket need only the offer's existence, even when its pack is no longer on
// sale. For all others the rules of SellsTicket apply.
bool ExplainsTicket(const BattlePass& pass) {
  return pass.GetProgress().IsVip() ? FindTicketOffer(pass) != nullptr : SellsTicket(pass);
}

bool HasBoughtTicket(const BattlePass& pass, const PurchaseRequest& request) {
  // Kept in a local, because find and end must refer to the same list. The ticket may be one of
  // several goods in a pack.
  const SettledItems goods = request.GetRewards();
  return request.IsSuccess() && std::ranges::find(goods, GetVipProtoId(pass), &ItemAmount::proto_id) != goods.end();
}

// Past the end of the track its last reward is earned again and again.
std::int64_t GetPriceToNextReward(const ProtoBattlePassPartRewards& rewards, std::size_t unlocked) {
  const auto &regular = rewards.regular, &vip = rewards.vip;
  // The count of unlocked rewards is also the index of the next one. With 10 regular rows, 3
  // unlocked gives the price of row 3, the fourth; 10 unlocked falls through to the last VIP row
  // if that reopens, else to the last regular row.
  if (unlocked < regular.size()) return regular[unlocked].price.amount;
  if (!vip.empty() && vip.back().reopen) return vip.back().price.amount;
  return regular.empty() ? 0 : regular.back().price.amount;
}

// Only the first entry for the item counts; the amounts of further ones are not added.
std::int64_t GetAmountRewards(const ProtoTicket& ticket, std::uint32_t item_id) {
  const auto found = std::ranges::find(ticket.rewards, item_id, &ItemAmount::proto_id);
  return found == ticket.rewards.end() ? 0 : found->amount;
}

// A quest of its own takes precedence over a sequence. Both lookups return references, so null
// means that the slot names neither.
GlobalQuest* GetQuest(const ConfBattlePassQuestSlot& slot, GlobalQuestSystem& quests, bool force_start) {
  if (slot.quest_id != 0) return &quests.GetQuestById(slot.quest_id, force_start);
  if (slot.quest_sequence != 0) return &quests.GetQuestFromSequenceBySequenceId(slot.quest_sequence, force_start);
  return nullptr;
}

// The result points into the list, and is good only until the list is changed or destroyed.
const BattlePassInfo* FindById(const std::vector<BattlePassInfo>& list, std::uint32_t id) {
  const auto found = std::ranges::find(list, id, &BattlePassInfo::id);
  return found == list.end() ? nullptr : &*found;
}

BattlePassInfo* FindById(std::vector<BattlePassInfo>& list, std::uint32_t id) {
  // as_const picks the overload above; without it this function would call itself without end.
  // Casting const away is allowed, as the list came in as non-const.
  return const_cast<BattlePassInfo*>(FindById(std::as_const(list), id));
}

std::string ToStr(const BattlePassInfo& info, const std::string& prefix) {
  return Format("{0}{1}({2}-{3}); ", {prefix, info.id, ToEnumName<EnumBattlePassType>(std::int32_t(info.proto_id)),
                                      ToEnumName<EnumBattlePassStatus>(std::int32_t(info.status))});
}

std::string ToStr(const std::vector<BattlePassInfo>& list, std::string prefix) {
  // Each entry takes the text so far as its prefix, so ids 7 and 9 give "7(...); 9(...); " in the
  // order of the list. An empty list gives back the prefix alone.
  for (const BattlePassInfo& info : list) prefix = ToStr(info, prefix);
  return prefix;
}

void CompleteSpecialOfferGoldenTicket(const BattlePass& pass) {
  if (SpecialOfferGoldenTicket* const offer = FindTicketOffer(pass)) offer->OnFinishSeason(pass);
}

void LowerLives() {
  PeriodicRegenerator& lives = *G::self->player_lives;
  // The amount added is never positive. With a maximum of 5, 8 lives get -3 and 3 lives get 0, so
  // players below the maximum gain nothing.
  lives.Add(std::min<std::int64_t>(lives.max_value() - lives.GetCurrentValue(), 0));
}

void ResetTempRewards(const BattlePass& pass) {
  Configs& configs = pass.GetHub().configs;
  const auto* booster = configs.Find<M3ConfAccumulativeBooster>(pass.GetProto()->podium.main_reward);
  // A podium whose main reward is no such booster leaves nothing to remove, and no event is begun.
  if (!booster) return;
  Inventory& inventory = *G::self->player_inventory;
  GameAnalytics::EventBegin(MakeEventBattlePass<EventBattlePassForceRemoved>(pass));
  // The booster's upgrades are separate items in the inventory and have to go with it. The list is
  // copied, because the booster's other ids are added to it. An id of 0 stands for none and is
  // skipped below.
  std::vector<std::uint32_t> items = booster->upgrades;
  items.insert(items.end(), {booster->id, booster->use_id, booster->sampler});
  for (const std::uint32_t item : items)
    if (item != 0) inventory.SetTotalAmount(item, 0);
  GameAnalytics::EventCommit();
  G::self->booster_lives->Update();
}

// Together with the mark that the player has seen it complete, at which its quest may forget it.
void ClaimTask(const BattlePass& pass, const GlobalQuest& quest, GlobalQuestTask& task) {
  auto event = GameAnalytics::MakeEvent<EventGlobalQuestTaskComplete>();
  event.quest_id = quest.conf.id;
  event.quest_task_id = task.conf.id;
  event.quest_task_generated_id = task.GetGeneratedId();
  GameAnalytics::EventBegin(event);
  G::self->player_inventory->Add(pass.GetQuestCurrency(), task.conf.reward);
  GameAnalytics::EventCommit();
  // From here on ClaimCompleteTasks takes the task for seen and does not pay for it again.
  task.SetLastSeenProgress(task.GetCumulativeProgress());
}

void ClaimCompleteTasks(const BattlePass& pass) {
  const ProtoBattlePassPartQuests* part = pass.GetQuests();
  if (!part) return;
  for (const ConfBattlePassQuestSlot* slot : {&part->quest_daily, &part->quest_permanent}) {
    // Asked for without a forced start, since claiming should only collect from quests as they
    // stand.
    const GlobalQuest* quest = GetQuest(*slot, *G::self->global_quests, false);
    if (!quest) continue;
    // Goes over a copy of the list, because ClaimTask marks tasks as seen, and the quest may then
    // drop them from its own list during the loop.
    for (const auto& task : std::vector(quest->tasks))
      if (task->IsComplete() && !task->IsSeenComplete()) ClaimTask(pass, *quest, *task);
  }
}

// The next season may have the same tasks, and come before the game is started anew.
void FinishQuests(const BattlePass& pass) {
  const ProtoBattlePassPartQuests* part = pass.GetQuests();
  if (!part) return;
  GlobalQuestSystem& quests = *G::self->global_quests;
  // Unlike GetQuest, this does not stop at the first id: a slot that names both a quest and a
  // sequence has both reset.
  for (const ConfBattlePassQuestSlot* slot : {&part->quest_daily, &part->quest_permanent}) {
    if (slot->quest_id != 0) quests.ResetQuest(slot->quest_id);
    if (slot->quest_sequence != 0) quests.ResetQuestSequence(slot->quest_sequence);
  }
}

// The newest season keeps its decor, and so do those whose last decor the player has won.
void HideOutdatedInitialDecor() {
  // Needs a game with a hub, which is not tested here.
  const BattlePassHub& hub = *Hub();
  Configs& configs = hub.configs;
  const std::uint32_t latest_start = hub.GetLatestStart();
  std::vector<std::uint32_t> vips;
  // A pass of its own, since the item that carries a season's decor_reward may come after the
  // intro item that it protects.
  configs.Foreach<ProtoBattlePassCutsceneItem>([&](const ProtoBattlePassCutsceneItem& item) {
    if (item.decor_reward != 0 && G::self->player_inventory->Has(item.decor_reward, 1))
      vips.push_back(item.battle_pass_proto_id);
  });
  configs.Foreach<ProtoBattlePassCutsceneItem>([&](const ProtoBattlePassCutsceneItem& item) {
    if (item.strid.find(INTRO_DECOR_NAME) == std::string::npos) return;
    const BattlePass* pass = hub.FindAvailableByProtoId(item.battle_pass_proto_id);
    // Seasons that the hub does not know, or that still run, are left alone. With starts at 100
    // and 200 the latest is 200, so only the finished season from 100 can lose its decor.
    if (!pass || !pass->IsFinishedOrTimedOut() || pass->GetProgress().GetStartTime() >= latest_start) return;
    if (std::ranges::count(vips, pass->Info.proto_id) != 0) return;
    if (const auto* scene = configs.Find<CutsceneProtoScene>(item.cutscene_id)) CutsceneItem::Remove(*scene);
  });
}

}  // namespace game::BattlePassExtensions
