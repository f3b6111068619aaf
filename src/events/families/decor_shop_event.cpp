/*
 * Walks the items of an event's decor shop to answer whether something new can be shown, which
 * booster box is still unopened, and what the statistics should say about a reward. Most of it
 * rests on ForeachItem, which passes an item's index and id to a visitor; the index is the key for
 * the seen marks in the progress, the id the key for the inventory. The two classes at the end
 * answer from an event's configuration: one picks cutscenes by progress, the other filters the
 * list of dummies once, when it is built.
 */
#include "events/families/decor_shop_event.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "core/collections.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/random_reward_generator.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/dress_dummies.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {
namespace {

// The walk goes on while its callback returns true, so go_on returns true after every visit and
// lets visitors return nothing. The shop is fetched with Get, without a null check, so the event's
// shop id must be a valid one.
template <class Visit>  // void(std::int32_t index, std::uint32_t id)
void ForeachItem(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, const ItemTypes& types, Visit visit) {
  Configs& configs = *gvnt.hub.configs;
  const auto go_on = [&](std::int32_t index, std::uint32_t id, std::uint32_t, std::int64_t) {
    visit(index, id);
    return true;
  };
  GvntExtensions::ForeachAllItems(configs.Get<ConfGvntDecorShop>(mansion.GetShopId()), configs, go_on, 0, types);
}

// The amount starts at 1 and grows by one for each item that counts accepts, so three accepted
// items give 4. The order is the index plus one: a reward at index 4 is sent as 5. A reward that
// the walk doesn't meet leaves reward_order at its default.
template <class EventOfReward, class Counts>  // bool(std::int32_t index, std::uint32_t id)
void Track(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, std::uint32_t reward_id, Counts counts) {
  auto event = GameAnalytics::MakeEventGvnt<EventOfReward>(gvnt);
  event.reward_id = reward_id;
  event.current_rewards_amount = 1;
  ForeachItem(gvnt, mansion, mansion.GetShopItemTypes(), [&](std::int32_t index, std::uint32_t id) {
    if (id == reward_id) event.reward_order = std::uint32_t(index) + 1;
    if (counts(index, id)) ++event.current_rewards_amount;
  });
  GameAnalytics::Event(event);
}

// 0 and -1 when none is due.
std::uint32_t FindCutscene(const std::vector<ConfGvntCutsceneByProgressSpec>& cutscenes, std::int32_t progress,
                           std::int32_t& order) {
  // The first match in the configured order wins, both bounds are inclusive, and a negative
  // max_progress means no upper bound. With the ranges 0 to 3 and 3 to -1, progress 3 picks the
  // first with order 0, and progress 10 the second with order 1.
  const auto found = std::ranges::find_if(cutscenes, [progress](const ConfGvntCutsceneByProgressSpec& cutscene) {
    return cutscene.min_progress <= progress && (cutscene.max_progress < 0 || cutscene.max_progress >= progress);
  });
  order = found == cutscenes.end() ? -1 : std::int32_t(found - cutscenes.begin());
  return found == cutscenes.end() ? 0 : found->id;
}

}  // namespace

const ItemTypes GvntDecorShop::HOUSE_ITEM_TYPES{&ProtoFestiveDecor::TABLE, &ProtoGvntPlayerAvatar::TABLE,
                                                &ProtoDressFestive::TABLE};

// The walk covers all the item types of the shop, and the narrower list in types is applied inside
// it, to each id.
bool GvntDecorShop::HasNewDecor(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, const ItemTypes& types) {
  const GvntProgress& progress = gvnt.progress();
  bool found = false;
  ForeachItem(gvnt, mansion, mansion.GetShopItemTypes(), [&](std::int32_t index, std::uint32_t id) {
    const bool is_decor = GvntExtensions::IsOneOf(*gvnt.hub.configs, id, types);
    found |= is_decor && !progress.IsItemSeen(index) && gvnt.hub.inventory->Has(id, 1) && progress.HasGiven(id);
  });
  return found;
}

// One filled list, milestones or exchange_sequence, is enough for the shop to count. Callers treat
// 0 as having no special shop.
std::uint32_t GvntDecorShop::SpecialShopId(const GvntBase& gvnt, std::uint32_t configured) {
  const auto* const shop = gvnt.hub.configs->Find<ConfGvntDecorShop>(configured);
  return shop && !(shop->milestones.empty() && shop->exchange_sequence.empty()) ? configured : 0;
}

const ProtoBoosterBox* GvntDecorShop::FindUnopenedBox(const GvntBase& gvnt) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  if (!mansion) return nullptr;
  Configs& configs = *gvnt.hub.configs;
  const ProtoBoosterBox* found = nullptr;
  // Returning false ends the walk at the first box the player owns, so a later one can't replace
  // it.
  const auto look = [&](std::int32_t, std::uint32_t id, std::uint32_t, std::int64_t) {
    if (gvnt.hub.inventory->Has(id, 1)) found = &configs.Get<ProtoBoosterBox>(id);
    return !found;
  };
  // The ordinary shop comes before the special one. Once a box is found, the remaining shop is
  // skipped, and so is an id that has no configuration, such as the 0 of an absent special shop.
  for (const std::uint32_t shop_id : {mansion->GetShopId(), mansion->GetSpecialShopId()})
    if (const auto* const shop = found ? nullptr : configs.Find<ConfGvntDecorShop>(shop_id))
      GvntExtensions::ForeachAllItems(*shop, configs, look, 0, {&ProtoBoosterBox::TABLE});
  return found;
}

// OpenBox returns nothing when the player no longer has the box: it may have been opened meanwhile.
SettledItems GvntDecorShop::OpenBox(const GvntBase& gvnt, const ProtoBoosterBox& box) {
  IInventory& inventory = *gvnt.hub.inventory;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntMysteryBoxOpen>(gvnt);
  event.proto_id = box.id;
  // The spending and the adding both lie between EventBegin and EventCommit. The content is
  // generated only if Spend succeeds, so one box can't pay twice; otherwise an empty list is added
  // and returned.
  GameAnalytics::EventBegin(event);
  SettledItems content;
  if (inventory.Spend(box.id, 1)) content = RandomRewardGenerator::Generate(box.reward);
  inventory.Add(content);
  GameAnalytics::EventCommit();
  return content;
}

SettledItems GvntDecorShop::WithBoxesOpened(Configs& configs, const SettledItems& reward) {
  SettledItems items;
  for (const SettledItem& item : reward) {
    const auto* const box = configs.Find<ProtoBoosterBox>(item.proto_id);
    if (!box) items.push_back(item);
    // Every box is rolled separately, so an item of 3 boxes appends three generated rewards. The
    // inventory isn't touched here.
    for (std::int64_t i = 0; box && i < item.amount; ++i) AddRange(items, RandomRewardGenerator::Generate(box->reward));
  }
  return items;
}

// Counts the shop's items that the player owns, whereas TrackAppliedReward counts those marked as
// seen in the progress.
void GvntDecorShop::TrackNewReward(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, std::uint32_t reward_id) {
  Track<EventGvntNewRewardClaimed>(gvnt, mansion, reward_id,
                                   [&](std::int32_t, std::uint32_t id) { return gvnt.hub.inventory->Has(id, 1); });
}

void GvntDecorShop::TrackAppliedReward(const GvntBase& gvnt, const IGvntDecorateMansion& mansion,
                                       std::uint32_t reward_id) {
  Track<EventGvntNewRewardUsed>(gvnt, mansion, reward_id,
                                [&](std::int32_t index, std::uint32_t) { return gvnt.progress().IsItemSeen(index); });
}

std::uint32_t GvntListedCutscenes::GetCutsceneOutro(std::int32_t progress) const {
  // FindCutscene writes order on every path; the value isn't needed here.
  std::int32_t order;
  return FindCutscene(cutscenes.outro_by_progress, progress, order);
}

std::uint32_t GvntListedCutscenes::GetCutsceneDuring(std::int32_t progress, std::int32_t& order) const {
  return FindCutscene(cutscenes.during_by_progress, progress, order);
}

GvntListedDummies::GvntListedDummies(Configs& configs, std::vector<std::uint32_t> listed,
                                     std::uint32_t for_demonstration)
    : dummies(std::move(listed)), for_demonstration(for_demonstration) {
  // Both lookups use Find, so an id whose dummy or dress is gone drops out of the list instead of
  // reaching code that expects them to exist.
  std::erase_if(dummies, [&configs](std::uint32_t id) {
    const auto* const dummy = configs.Find<ConfClothesDummy>(id);
    return !dummy || !configs.Find<ProtoDressFestive>(dummy->dress);
  });
  // This must follow the filtering, so that a demonstration dummy that was just removed becomes 0
  // too. The parameter hides the member of the same name, hence this->.
  if (std::ranges::count(dummies, for_demonstration) == 0) this->for_demonstration = 0;
}

}  // namespace game
