/*
 * Carries out the orders among the pendings, which need no letter and no press of a button.
 * ReceiveAutomatic tries the purposes in a fixed order, and ReceiveFirst takes the first waiting
 * group of one purpose and gets a Verdict from the handler for it. A handler checks the payload
 * and describes the effect, which ReceiveFirst carries out after the rows are settled and before
 * it saves. A restart is queued for later, as it destroys the objects in use here. Rejected orders
 * are logged and settled too, so they aren't tried again.
 */
#include "progression/mail/pendings_handling.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/events_system.h"
#include "common/g.h"
#include "common/side_activities.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/mail/pendings.h"
#include "records/offers/base.h"
#include "records/progression/stories.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers.h"
#include "shop/offers/core/offer_scheduler.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"
#include "world/story/story_migration.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

// 0 for a member that is missing, and for a number that no field of 32 bits holds.
std::int64_t PayloadNumber(const Data& payload, std::string_view name) {
  // The range is checked while the value is still a double, since casting one that doesn't fit is
  // undefined. So 1e30 gives 0, and so does NaN, which fails both comparisons.
  const double number = payload[name].Number();
  return number >= INT32_MIN && number <= UINT32_MAX ? std::int64_t(number) : 0;
}

// The last chapter that has it. The letter that follows the last one is a quest as well, but of no story.
std::optional<StoryNodeFragment> FindPlaceInStory(const ProtoQuest& quest) {
  std::optional<StoryNodeFragment> place;
  // Goes through the chapters to the end, and a later match replaces an earlier one.
  G::self->conf->Foreach<ProtoStoryChapter>([&](const ProtoStoryChapter& chapter) {
    const auto node = std::ranges::find(chapter.nodes, quest.id, &ConfQuestStoryNode::quest_id);
    if (node != chapter.nodes.end() && StoryRewindUtil::GuessStoryID(chapter.id) != 0)
      place = StoryNodeFragment{chapter.id, *node};
  });
  return place;
}

}  // namespace

bool PendingsHandling::ReceiveAutomatic() {
  using enum EnumPendingPurpose;
  const auto in_order = {ForceApplyMigration, RewindM3MainSequence, RestorePaymentBySKU, ForceSpecialOffer,
                         RewindStoryToQuest};
  // Stops at the first purpose that completes an order, so a call completes at most one group. A
  // rejected or postponed one gives false, and the next purpose gets its turn in the same call.
  return std::ranges::any_of(in_order, ReceiveFirst);
}

bool PendingsHandling::ReceiveFirst(EnumPendingPurpose purpose) {
  G& g = *G::self;
  std::vector<DataPending> group;
  // An outcome is kept nowhere but in the save. While saving is impossible the order has to wait,
  // or it would be carried out again after the next start.
  if (!g.game_data->CanSave() || !g.pendings->TryFindFirstPendings(purpose, group)) return false;
  // A rejection is final, and until the store has answered every product is unknown, and no offer begins.
  const bool needs_store =
      purpose == EnumPendingPurpose::RestorePaymentBySKU || purpose == EnumPendingPurpose::ForceSpecialOffer;
  if (needs_store && !g.billing->IsReady()) return false;
  // The others of its group may be payments for other goods. They come next.
  if (purpose == EnumPendingPurpose::RestorePaymentBySKU) group.resize(1);
  // The front row decides for the whole group. Apart from payments, up to three rows with the same
  // tag are settled by this one verdict.
  const Verdict verdict = HandlePending(group.front());
  // First the status, then the effect, then the save, so that the save below holds both together.
  // If it came before the effect, a kill in between would leave an order marked as done whose
  // goods are missing.
  g.pendings->ReceivePendings(group, verdict.status);
  if (verdict.act) verdict.act();
  g.SaveStateLocal();
  if (verdict.restart)
    g.main_thread_dispatcher->Enqueue(verdict.restart);  // not from inside of what a restart destroys
  // The caller learns about completed orders only. A rejection has changed the list as well but
  // gives false.
  return verdict.status == EnumPendingStatus::Complete;
}

// Boxes among the rewards are opened before they are added, so the inventory receives their
// contents. The analytics event stays open around the addition and is committed after it.
void PendingsHandling::GrantPendingReward(const std::vector<ItemAmount>& rewards) {
  GameAnalytics::EventBegin<EventPendingsReward>();
  G::self->player_inventory->Add(Inventory::OpenBoosterBoxIfExists(rewards, *G::self->conf));
  GameAnalytics::EventCommit();
}

PendingsHandling::Verdict PendingsHandling::HandlePending(const DataPending& pending) {
  // Wraps the handlers so that they get a payload that is known to be a record. Anything else is
  // rejected here, before a handler runs.
  const auto with_payload = [&](Verdict (*handler)(const DataPending&, const Data&)) {
    const std::optional<Data> payload = ExtractPayload(pending);
    return payload ? handler(pending, *payload) : Reject(pending, "Invalid JSON payload");
  };
  switch (pending.purpose) {
    case EnumPendingPurpose::RestorePaymentBySKU: return with_payload(RestorePaymentBySKU);
    case EnumPendingPurpose::RewindStoryToQuest: return with_payload(RewindStoryToQuest);
    case EnumPendingPurpose::RewindM3MainSequence: return with_payload(RewindM3MainSequence);
    case EnumPendingPurpose::ForceSpecialOffer: return with_payload(ForceSpecialOffer);
    case EnumPendingPurpose::ForceApplyMigration: return with_payload(ForceApplyMigration);
    default:
      // Reached when a purpose is handed in that has no handler. It gets a status of its own,
      // which tells it apart from a bad payload.
      LogError(pending, "Unrecognized automatic pending purpose");
      return {.status = EnumPendingStatus::RejectedPurpose};
  }
}

PendingsHandling::Verdict PendingsHandling::RestorePaymentBySKU(const DataPending& pending, const Data& payload) {
  PurchaseRequest request;
  request.sku = payload["sku"].Text();
  if (request.sku.empty()) return Reject(pending, "payload contains no SKU");
  request.offer = G::self->billing->offers->FindBySKU(request.sku);
  if (!request.offer) return Reject(pending, "failed to find an offer for SKU " + request.sku);
  // The offer that is sold under this SKU at present takes precedence over the plain one from the
  // store, because the goods may belong to it.
  if (const OfferPtr sold = G::self->special_offers->GetSoldOffer(request.offer))
    request.offer = sold;
  else if (request.offer->GetGoods().empty())  // its special offer is over, and all goods were that one's
    return Reject(pending, "nothing is sold any more for SKU " + request.sku);
  request.result = EnumBillingPaymentResult::OK;
  // The pending id and the time make up for the store's own number, which a restored payment
  // doesn't have. With player 42 and pending 7 it reads INSIDER_RESTORED_000000042_000007 followed
  // by the time.
  request.transaction_id = Format("{0}_{1:000000000}_{2:000000}_{3}",
                                  {"INSIDER_RESTORED", StatsUtil::GetInGamePlayerId(), pending.id, G::GetTimeStamp()});
  // The action owns a copy of the request, as the local is gone when ReceiveFirst calls it.
  return {.status = EnumPendingStatus::Complete,
          .act = [request]() mutable { BillingGameCallbacks::OnPaymentRestored(request); }};
}

PendingsHandling::Verdict PendingsHandling::RewindStoryToQuest(const DataPending& pending, const Data& payload) {
  const ProtoQuest* const quest = FindQuest(pending, payload);
  // FindQuest has logged the reason already, so the plain verdict goes back without a second
  // message.
  if (!quest) return {};
  const std::optional<StoryNodeFragment> place = FindPlaceInStory(*quest);
  if (!place) return Reject(pending, "Quest " + quest->strid + " doesn't seem to belong to the story");
  // The choice of the place is made before the save, and the restart that puts it into effect
  // follows later from the dispatcher.
  return {.status = EnumPendingStatus::Complete,
          .act = [place] { StoryRewindUtil::selected_rewind_option(place); },
          .restart = [] { G::self->RestartGame(); }};
}

const ProtoQuest* PendingsHandling::FindQuest(const DataPending& pending, const Data& payload) {
  // A missing or unusable number becomes 0, which here means that the text id decides. If both are
  // given, the number wins.
  const auto id = std::uint32_t(PayloadNumber(payload, "quest_id"));
  const std::string& strid = payload["quest_strid"].Text();
  if (id == 0 && strid.empty()) {
    LogError(pending, "payload contains neither quest id nor quest strid");
    return nullptr;
  }
  Configs& configs = *G::self->conf;
  const ProtoQuest* const quest = id != 0 ? configs.FindByID<ProtoQuest>(id) : configs.FindByStrID<ProtoQuest>(strid);
  if (!quest)
    LogError(pending, id != 0 ? Format("Failed to retrieve quest by id {0}", {id})
                              : "Failed to retrieve quest by strid " + strid);
  return quest;
}

PendingsHandling::Verdict PendingsHandling::RewindM3MainSequence(const DataPending& pending, const Data& payload) {
  // Levels are numbered from 1 in the payload and from 0 in the sequence: level 3 is index 2, and
  // a missing number gives -1, which is rejected below.
  const std::int64_t index = PayloadNumber(payload, "level_number") - 1;
  const std::int32_t count = G::self->m3_levels->GetMainSequence()->GetLevelsCount();
  if (index < 0 || index >= count)
    return Reject(pending, Format("invalid level index {0} (range: [1, {1}])", {index, count}));
  const auto rewind = [index] {
    G::self->m3_levels->GetMainSequence()->SetCurrentLevelIndex(std::int32_t(index));
    // The HUD isn't there on every screen. Without it there are no buttons to refresh, and the new
    // index is set all the same.
    if (auto* const hud = UI::Find<UIHudElements>()) hud->RefreshPlayButtons();
  };
  return {.status = EnumPendingStatus::Complete, .act = rewind};
}

PendingsHandling::Verdict PendingsHandling::ForceSpecialOffer(const DataPending& pending, const Data& payload) {
  const std::string& action = payload["action"].Text();
  const std::string& strid = payload["strid"].Text();
  // The action is checked before the offer is looked up, so an unsupported one is reported as such
  // even if the offer is missing too.
  if (action != "start" && action != "finish")
    return Reject(pending, "unsupported action " + action + " (only supported are: start, finish");
  const auto* const offer = G::self->conf->FindByStrID<ConfSpecialOffer>(strid);
  if (!offer) return Reject(pending, "proto strid " + strid + " doesn't resolve to a valid special offer proto");
  SpecialOffersManager& offers = *G::self->special_offers;
  SpecialOffer* const known = offers.OfferByProtoId(offer->id);
  if (!known) return Reject(pending, "proto strid " + strid + " not registered in SpecialOffer managers");
  // A finish that has to wait would end the offer as soon as it begins the next time.
  if (action == "finish" && known->state != EnumSpecialOfferState::Running)
    return {.status = EnumPendingStatus::Complete};
  // The id goes into the scheduler's list at once, while the check that acts on it waits until the
  // row has been settled.
  OfferSchedulerDebug& scheduler = offers.SubManagerOf(*known)->GetDebugScheduler(*known);
  (action == "start" ? scheduler.ids_to_force_start : scheduler.ids_to_force_finish).push_back(offer->id);
  return {.status = EnumPendingStatus::Complete, .act = [&offers] { offers.Check(true); }};
}

// The payload isn't read, but it has to be a record nevertheless: {} is enough, and a lone [ is
// rejected before this point.
PendingsHandling::Verdict PendingsHandling::ForceApplyMigration(const DataPending&, const Data&) {
  const auto ask_for_migrations = [] {
    Preferences::Get().SetInt(StoryMigration::PREF_KEY_FORCE, 1);
    SideActivities::Restore(RestoreWorld::AtNextStart);
  };
  // Runs after ReceiveFirst has saved the completed order. From here on the running game may not
  // write its state again, so that nothing replaces that save before the next start.
  const auto restart = [] {
    G::self->game_data->ForbidSaves();
    G::self->RestartGame();
  };
  return {.status = EnumPendingStatus::Complete, .act = ask_for_migrations, .restart = restart};
}

std::optional<Data> PendingsHandling::ExtractPayload(const DataPending& pending) {
  try {
    // Valid JSON isn't enough. A list or a bare number parses without an error and is still
    // refused, because the handlers look members up by name.
    Data payload = Data::Parse(pending.payload_json);
    if (payload.IsRecord()) return payload;
  } catch (const Error&) {  // no JSON at all is one more way to be no payload
  }
  return std::nullopt;
}

// The status is final: Update keeps it even if the server goes on sending the row as pending.
PendingsHandling::Verdict PendingsHandling::Reject(const DataPending& pending, const std::string& message) {
  LogError(pending, message);
  return {.status = EnumPendingStatus::RejectedPayload};
}

void PendingsHandling::LogError(const DataPending& pending, const std::string& message) {
  // The payload is logged as it came, so an order that couldn't be parsed can still be recognised.
  if (logger)
    logger(Format("[PENDINGS] {0}: {1} (payload: {2})", {EventText(pending.purpose), message, pending.payload_json}));
}

}  // namespace game
