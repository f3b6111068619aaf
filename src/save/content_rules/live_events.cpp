#include <map>
#include <set>
#include <tuple>

#include "core/text/format.h"
#include "records/events/base.h"
#include "records/events/currency_events.h"
#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"
#include "records/events/presentation.h"
#include "records/events/rewards.h"
#include "records/progression/global_quests.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

class LiveEventRules {
 public:
  LiveEventRules(Configs& content, const Refuse& refuse) : content(content), refuse(refuse) {}

  void Check(const ConfGvnt& settings) const {
    for (const ConfGvntDemo& demo : settings.demo_gvnts)
      if (demo.duration == 0 && demo.qa_remote_switch_key.empty())
        refuse(settings, Format("has no duration for demo event {0}", {demo.gvnt_id}));
    for (const std::uint32_t id : settings.individual)
      if (const auto* event = content.Find<ConfGvntBase>(id); event && !event->is_individual)
        refuse(*event, "needs is_individual, since " + settings.strid + " lists it");
  }

  void Check(const ConfGvntM3ExtraReward& of_levels) const {
    const std::vector<ConfGvntM3ExtraRewardEntry>& entries = of_levels.rewards;
    for (auto entry = entries.begin(); entry != entries.end(); ++entry)
      if (std::any_of(entries.begin(), entry, [&](const auto& before) { return TakesAllOf(before, *entry); }))
        refuse(of_levels, Format("never gives rewards[{0}]", {std::int64_t(entry - entries.begin())}));
  }

  void Check(const ConfGvntBase& event) {
    if (const ConfGvntBase* const first = by_type.try_emplace(event.gvnt_type, &event).first->second; first != &event)
      refuse(event, "has the gvnt_type of " + first->strid + ", and would never come");
    if (event.is_individual && event.duration == 0) refuse(event, "needs duration");
    CheckTrack(event, event.rewards, "GvntProgress");
    if (const auto* garden = dynamic_cast<const ConfGvntGrowingPlants*>(&event)) {
      CheckCurrency(event, event.rewards, garden->plant_resource);
      CheckIsOwn(event, garden->collection_currency);
      CheckPots(*garden);
    } else if (const auto* markers = dynamic_cast<const ConfGvntCollectingCurrency*>(&event)) {
      CheckCurrency(event, event.rewards, markers->collection_currency);
    } else if (const auto* victories = dynamic_cast<const ConfGvntClaimingCurrency*>(&event)) {
      CheckCurrency(event, event.rewards, victories->collection_currency);
      CheckCurrency(event, victories->special_rewards, victories->special_collection_currency);
      // What the special shop takes at the end of a day would be missing on the track.
      if (victories->special_rewards != 0 && victories->special_collection_currency == victories->collection_currency)
        refuse(event, "needs a special_collection_currency of its own");
      CheckSpecialTrack(event, victories->special_rewards);
    } else if (const auto* quests = dynamic_cast<const ConfGvntGeoSociety*>(&event)) {
      CheckSpecialTrack(event, quests->special_rewards);
      CheckBoard(*quests);
    } else if (dynamic_cast<const ConfGvntMahjongGame*>(&event)) {
      if (const ConfGvntDecorShop* const shop = Shop(event.rewards)) CheckIsOwn(event, shop->currency);
    } else if (const auto* merge = dynamic_cast<const ConfGvntMergeField*>(&event)) {
      CheckSpecialTrack(event, merge->special_rewards);
      const auto* const paths = content.Find<ConfGvntUIPaths>(event.ui_paths);
      if (dynamic_cast<const ConfGvntWithLocation*>(merge) && !(paths && !paths->location_root.empty()))
        refuse(event, "needs a location_root among its ui_paths");
    }
  }

 private:
  // The first entry that fits is given. A negative bound is none.
  static bool TakesAllOf(const ConfGvntM3ExtraRewardEntry& before, const ConfGvntM3ExtraRewardEntry& entry) {
    const auto reaches = [](std::int32_t bound, std::int32_t other) {
      return bound < 0 || (other >= 0 && other <= bound);
    };
    return before.difficulty == entry.difficulty && reaches(before.max_attempt, entry.max_attempt) &&
           reaches(before.max_win_streaks, entry.max_win_streaks) &&
           std::max(before.min_win_streaks, 0) <= std::max(entry.min_win_streaks, 0);
  }

  const ConfGvntDecorShop* Shop(std::uint32_t id) const { return content.Find<ConfGvntDecorShop>(id); }

  // A shop says by its progress class which of its lists the event follows.
  void CheckTrack(const ConfGvntBase& event, std::uint32_t shop_id, const std::string& family) const {
    const ConfGvntDecorShop* const shop = Shop(shop_id);
    if (!shop) return;
    const std::string& progress = shop->gvnt_progress_class_name;
    const bool counts_cards = progress == "GvntProgressDecorShop", counts_currency = progress == family + "Currency";
    if (counts_cards && shop->shop_cards.empty()) refuse(*shop, "needs shop_cards");
    if ((counts_cards || counts_currency) && shop->milestones.empty()) refuse(*shop, "needs milestones");
    if (progress == family + "Exchange") {
      if (shop->exchange_sequence.empty()) refuse(*shop, "needs exchange_sequence");
    } else if (!counts_cards && !counts_currency && progress != family + "ConfDebug") {
      refuse(*shop, "has no progress for " + event.strid + " in gvnt_progress_class_name");
    }
  }

  // The special shops open boxes as their currency comes in. The boards sell them.
  void CheckSpecialTrack(const ConfGvntBase& event, std::uint32_t shop_id) const {
    CheckTrack(event, shop_id, "GvntSpecialProgress");
    const ConfGvntDecorShop* const shop = Shop(shop_id);
    const auto* const windows = content.Find<ConfGvntUIActions>(event.ui_actions);
    if (!shop || !windows) return;
    const std::string& window = windows->special_shop.ui_class;
    const std::string wanted = window.starts_with("UIGvntSpecialShop") ? "GvntSpecialProgressCurrency"
                               : window.starts_with("UIGvntQuestTask") ? "GvntSpecialProgressExchange"
                                                                       : shop->gvnt_progress_class_name;
    if (shop->gvnt_progress_class_name != wanted)
      refuse(*shop, "needs " + wanted + " as gvnt_progress_class_name for " + window);
  }

  void CheckCurrency(const ConfGvntBase& event, std::uint32_t shop_id, EnumStock earned) {
    if (const ConfGvntDecorShop* const shop = Shop(shop_id); shop && shop->currency != earned)
      refuse(*shop, "has another currency than " + event.strid + " gives");
    CheckIsOwn(event, earned);
  }

  // An event takes all that the player has of its currency, when it begins and when it ends.
  void CheckIsOwn(const ConfGvntBase& event, EnumStock currency) {
    if (currency == EnumStock(0)) return;
    const auto* const item = content.Find<ConfBase>(std::uint32_t(currency));
    if (item && !dynamic_cast<const ProtoGvntCurrency*>(item))
      refuse(event, "needs a ProtoGvntCurrency as its currency, in place of " + item->strid);
    const ConfGvntBase* const first = by_currency.try_emplace(currency, &event).first->second;
    if (first != &event) refuse(event, "has the currency of " + first->strid);
  }

  // Pots

  void CheckPots(const ConfGvntGrowingPlants& garden) const {
    if (garden.start_planted_pots > garden.max_pots)
      refuse(garden,
             Format("has {0} start_planted_pots, and max_pots is {1}", {garden.start_planted_pots, garden.max_pots}));
    std::uint32_t n = garden.start_planted_pots + 1;
    while (n <= garden.max_pots && HasPrice(garden, std::int32_t(n))) ++n;
    if (n <= garden.max_pots) refuse(garden, Format("has no price for pot {0}", {n}));
    RequireAll(garden, garden.pot_stages, &ConfGvntGrowingPlantsPotStage::status, refuse);
    if (!Blooms(garden)) refuse(garden, "has pot_stages that don't lead from Empty to Flower and on");
  }

  static bool HasPrice(const ConfGvntGrowingPlants& garden, std::int32_t n) {
    return std::ranges::any_of(garden.pot_money_costs, [n](const ConfGvntGrowingPlantsPotCost& cost) {
      return cost.n == n || cost.n == 0 || cost.n == -1;
    });
  }

  // A flower that stays one would pay without end.
  static bool Blooms(const ConfGvntGrowingPlants& garden) {
    using enum EnumGvntPotStatus;
    const auto after = [&garden](EnumGvntPotStatus status) {
      const auto stage = std::ranges::find(garden.pot_stages, status, &ConfGvntGrowingPlantsPotStage::status);
      return stage == garden.pot_stages.end() ? status : stage->next;
    };
    const EnumGvntPotStatus planted = after(Empty);
    return (planted == Flower || after(planted) == Flower || after(after(planted)) == Flower) &&
           after(Flower) != Flower;
  }

  // Boards of tasks

  void CheckBoard(const ConfGvntGeoSociety& event) {
    std::set<std::tuple<std::uint32_t, std::uint32_t, std::uint32_t>> shown;
    for (const ConfGvntQuestTaskSlot& slot : event.quest_task_slots) {
      if (!HasTask(slot)) refuse(event, Format("has no task {0} for slot {1}", {slot.task_id, slot.index}));
      // Each card pays for its task.
      if (!shown.emplace(slot.quest_sequence, slot.quest_sequence ? 0 : slot.quest_id, slot.task_id).second)
        refuse(event, Format("shows the task of slot {0} twice", {slot.index}));
    }
    CheckTasksAreShown(event);
    const ConfGvntDecorShop* const shop = Shop(event.rewards);
    if (!shop) return;
    if (shop->currency == EnumStock(0)) refuse(*shop, "needs currency");
    CheckIsOwn(event, shop->currency);
    for (const ConfGvntDecorShop* const paid : {shop, Shop(event.special_rewards)})
      for (std::size_t i = 0; paid && i < paid->exchange_sequence.size(); ++i)
        if (!IsPrice(paid->exchange_sequence[i].price, shop->currency))
          refuse(*paid, Format("needs a price in the currency of {0} for exchange_sequence[{1}]", {event.strid, i}));
  }

  std::vector<std::uint32_t> QuestsOf(const ConfGvntQuestTaskSlot& slot) const {
    const auto* const chain = content.Find<ConfGlobalQuestSequence>(slot.quest_sequence);
    return chain ? chain->quests : std::vector{slot.quest_id};
  }

  // A quest is over when the player has seen all of its tasks done.
  void CheckTasksAreShown(const ConfGvntGeoSociety& event) const {
    std::map<std::uint32_t, std::set<std::uint32_t>> shown_tasks;
    for (const ConfGvntQuestTaskSlot& slot : event.quest_task_slots)
      for (const std::uint32_t id : QuestsOf(slot)) shown_tasks[id].insert(slot.task_id);
    for (const auto& [id, shown] : shown_tasks)
      if (const auto* const quest = content.Find<ConfGlobalQuest>(id))
        for (const ConfGlobalQuestTask& task : quest->tasks)
          if (!shown.contains(task.id))
            refuse(event, Format("has no slot for task {0} of {1}", {task.id, quest->strid}));
  }

  bool HasTask(const ConfGvntQuestTaskSlot& slot) const {
    return std::ranges::any_of(QuestsOf(slot), [&](std::uint32_t id) {
      const auto* const quest = content.Find<ConfGlobalQuest>(id);
      return quest && std::ranges::count(quest->tasks, slot.task_id, &ConfGlobalQuestTask::id) > 0;
    });
  }

  // The board shows one price, beside what the player has of the currency.
  static bool IsPrice(const std::vector<ItemAmount>& price, EnumStock currency) {
    return price.size() == 1 && price[0].proto_id == std::uint32_t(currency) && price[0].amount > 0;
  }

  Configs& content;
  const Refuse& refuse;
  std::map<EnumGvntType, const ConfGvntBase*> by_type;
  std::map<EnumStock, const ConfGvntBase*> by_currency;
};

}  // namespace

void CheckLiveEvents(Configs& content, const Refuse& refuse) {
  LiveEventRules rules(content, refuse);
  content.Foreach<ConfGvnt>([&](const ConfGvnt& settings) { rules.Check(settings); });
  content.Foreach<ConfGvntBase>([&](const ConfGvntBase& event) { rules.Check(event); });
  content.Foreach<ConfGvntM3ExtraReward>([&](const ConfGvntM3ExtraReward& of_levels) { rules.Check(of_levels); });
}

}  // namespace game
