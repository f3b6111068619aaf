// Live events that are played on a field of their own: merge fields and mahjong.
#include <cstdlib>
#include <map>
#include <set>

#include "core/text/format.h"
#include "records/events/base.h"
#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"
#include "records/events/rewards.h"
#include "records/progression/items.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

using Ids = std::set<std::uint32_t>;

void ListItems(const ConfReward& node, Ids& items) {
  items.insert(node.proto_id);
  for (const auto* children : {&node.one_of, &node.all})
    for (const ConfReward& child : *children) ListItems(child, items);
}

// TagRules sees that each event has a save of its own: it clears that when it begins and when it ends.
class TagRules {
 public:
  TagRules(Configs& content, const Refuse& refuse) : content(content), refuse(refuse) {}

  void Check(const ConfGvntMergeField& event) {
    Take(queues, event.item_addition_stack_tag, event);
    if (const auto* const field = content.Find<ConfMergeField>(event.merge_field)) Take(fields, field->tag, event);
  }

  void Check(const ConfGvntMahjongGame& event) {
    for (const std::uint32_t id : {event.main_levels, event.bonus_levels})
      if (const auto* const levels = content.Find<ConfMahjongFieldSequence>(id)) Take(levels_, levels->tag, event);
  }

 private:
  template <class Tag>
  void Take(std::map<Tag, const ConfBase*>& owners, Tag tag, const ConfBase& event) const {
    if (tag == Tag()) return;
    const ConfBase* const owner = owners.try_emplace(tag, &event).first->second;
    if (owner != &event) refuse(event, "has the tag " + ToKeyName(tag) + " of " + owner->strid);
  }

  Configs& content;
  const Refuse& refuse;
  std::map<EnumItemAdditionStackTag, const ConfBase*> queues;
  std::map<EnumMergeFieldTag, const ConfBase*> fields;
  std::map<EnumMahjongFieldTag, const ConfBase*> levels_;
};

class MergeFieldRules {
 public:
  MergeFieldRules(Configs& content, const Refuse& refuse) : content(content), refuse(refuse) {}

  void Check(const ConfMergeField& field) const {
    for (const ConfMergeItemSpec& item : field.default_items)
      if (item.cell_index < 0 || std::uint32_t(item.cell_index) >= field.cells_amount)
        refuse(field, Format("has a default item on cell {0} of {1}", {item.cell_index, field.cells_amount}));
    if (field.use_bin && field.bin_spec.limit == 0) refuse(field, "needs bin_spec for its bin");
    Ids of_bin;
    ListItems(field.bin_spec.reward, of_bin);
    for (const std::uint32_t item : of_bin) CheckOpens(field, item, field);
    for (const ConfMergeFieldMergeRule& rule : field.merge_rules)
      if (GroupOf(rule.item1) != GroupOf(rule.item2))
        refuse(field, "merges " + Name(rule.item1) + " with " + Name(rule.item2) + ", which is of another group");
    for (const std::uint32_t item : ItemsOn(field))
      if (content.Find<ProtoMergeItem>(item) && std::ranges::count(field.allowed_items, item) == 0)
        refuse(field, "gives " + Name(item) + ", which isn't among its allowed_items");
  }

  void Check(const ConfGvntMergeField& event) const {
    const auto* const field = content.Find<ConfMergeField>(event.merge_field);
    const auto* const shop = content.Find<ConfGvntDecorShop>(event.rewards);
    if (!field || !shop) return;
    const Ids items = ItemsOn(*field);
    for (const auto* const steps : {&shop->exchange_sequence, &shop->periodic_exchange_sequence})
      for (const ConfGvntExchangeSpec& step : *steps) {
        if (step.price.empty()) refuse(*shop, "has an exchange without a price");
        Ids wanted;
        for (const ItemAmount& item : step.price) {
          // The window fills the first goal for an item, and never a second one.
          if (!wanted.insert(item.proto_id).second)
            refuse(*shop, "wants " + Name(item.proto_id) + " twice in one price");
          if (!items.contains(item.proto_id))
            refuse(*shop, "wants " + Name(item.proto_id) + ", which never comes onto " + field->strid);
        }
      }
    const auto* const of_levels = content.Find<ConfGvntM3ExtraReward>(event.m3_rewards);
    if (!of_levels) return;
    for (const ConfGvntM3ExtraRewardEntry& entry : of_levels->rewards)
      for (const ItemAmount& item : entry.reward) CheckOpens(*field, item.proto_id, *of_levels);
  }

 private:
  std::string Name(std::uint32_t id) const { return NameIn(content)(id); }

  void CheckOpens(const ConfMergeField& field, std::uint32_t item, const ConfBase& giver) const {
    if (content.Find<ProtoMysteryBox>(item) && std::ranges::count(field.allowed_mystery_boxes, item) == 0)
      refuse(giver, "gives " + Name(item) + ", which " + field.strid + " never opens");
  }

  std::uint32_t GroupOf(std::uint32_t id) const {
    const auto* const item = content.Find<ProtoMergeItem>(id);
    return item ? item->group : 0;
  }

  // ItemsOn lists what lies on a new field, what its boxes hold, and what becomes of it.
  Ids ItemsOn(const ConfMergeField& field) const {
    Ids items;
    for (const ConfMergeItemSpec& item : field.default_items) items.insert(item.item_proto_id);
    for (const auto* const boxes : {&field.allowed_mystery_boxes, &field.tutorial_mystery_boxes})
      for (const std::uint32_t id : *boxes)
        if (const auto* const box = content.Find<ProtoMysteryBox>(id)) ListItems(box->reward, items);
    for (std::size_t before = 0; before != items.size();) {
      before = items.size();
      for (const ConfMergeFieldMergeRule& rule : field.merge_rules)
        if (items.contains(rule.item1) && items.contains(rule.item2)) items.insert(rule.result_item);
    }
    return items;
  }

  Configs& content;
  const Refuse& refuse;
};

class MahjongRules {
 public:
  MahjongRules(Configs& content, const Refuse& refuse) : content(content), refuse(refuse) {}

  void Check(const ConfMahjong& pool) const {
    const auto is_ordinary = [](const ConfMahjongSuit& suit) { return !suit.is_bonus && !suit.is_box; };
    if (std::ranges::none_of(pool.common_suits, is_ordinary)) refuse(pool, "needs an ordinary suit");
    for (const ConfMahjongSuit& suit : pool.common_suits)
      if (is_ordinary(suit) && suit.prefab.empty()) refuse(pool, Format("needs a prefab for suit {0}", {suit.id}));
  }

  void Check(const ConfMahjongField& level) const {
    const auto bonuses = std::ranges::count(level.slots, true, &ConfMahjongSlot::bonus);
    const auto boxes = std::ranges::count(level.slots, true, &ConfMahjongSlot::box);
    if (std::ssize(level.slots) - bonuses - boxes < 2) refuse(level, "needs two ordinary tiles in slots");
    if (bonuses % 2 != 0) refuse(level, "has a bonus tile without a partner");
    if (std::ssize(level.tile_bonuses) < bonuses / 2) refuse(level, "has a pair of bonus tiles without tile_bonuses");
    if (std::ssize(level.tile_boxes) < boxes) refuse(level, "has a box without tile_boxes");
    if (level.suits_rate.size() == 1 && level.suits_rate[0] < 1) refuse(level, "needs suits_rate above 0");
    if (std::ranges::any_of(level.suits_rate, [](std::int32_t rate) { return rate < 0; }))
      refuse(level, "has a number below 0 in suits_rate");
    for (auto slot = level.slots.begin(); slot != level.slots.end(); ++slot)
      for (auto other = slot + 1; other != level.slots.end(); ++other)
        if (Overlap(*slot, *other))
          refuse(level, Format("has two tiles at {0}, {1} of layer {2}", {other->x, other->y, other->layer}));
  }

  void Check(const ConfMahjongFieldSequence& sequence) const {
    for (const ConfMahjongFieldSequenceLevelSpec& spec : sequence.levels)
      if (const auto* const level = content.Find<ConfMahjongField>(spec.id))
        for (const auto* const positions : {&level->tile_bonuses, &level->tile_boxes})
          for (const std::int32_t position : *positions)
            if (position < 0 || std::size_t(position) >= sequence.tile_rewards.size())
              refuse(sequence, Format("has no tile_rewards[{0}] for {1}", {position, level->strid}));
  }

  void Check(const ConfGvntMahjongGame& event) const {
    const auto* const main = content.Find<ConfMahjongFieldSequence>(event.main_levels);
    const auto* const bonus = content.Find<ConfMahjongFieldSequence>(event.bonus_levels);
    const auto* const shop = content.Find<ConfGvntDecorShop>(event.rewards);
    if (main && bonus && main->tag == bonus->tag) refuse(*bonus, "has the tag of " + main->strid);
    if (shop && shop->currency == EnumStock(0)) refuse(*shop, "needs currency");
    if (main && shop && CountRewards(main) + CountRewards(bonus) < shop->exchange_sequence.size())
      refuse(event, "has fewer levels with a reward than " + shop->strid + " has rewards");
  }

 private:
  // A tile in the way of another one in its own layer could never be taken, nor could the other.
  static bool Overlap(const ConfMahjongSlot& slot, const ConfMahjongSlot& other) {
    const auto meet = [&](std::int32_t start, std::int32_t other_start) {
      return start < other_start + Size(other) && other_start < start + Size(slot);
    };
    return slot.layer == other.layer && meet(slot.x, other.x) && meet(slot.y, other.y);
  }
  static std::int32_t Size(const ConfMahjongSlot& slot) { return slot.box ? 4 : 2; }

  static std::size_t CountRewards(const ConfMahjongFieldSequence* sequence) {
    if (!sequence) return 0;
    const auto count =
        std::size_t(std::ranges::count(sequence->levels, true, &ConfMahjongFieldSequenceLevelSpec::reward));
    return sequence->periodic && count > 0 ? SIZE_MAX / 2 : count;
  }

  Configs& content;
  const Refuse& refuse;
};

}  // namespace

void CheckEventFields(Configs& content, const Refuse& refuse) {
  const MergeFieldRules merge(content, refuse);
  const MahjongRules mahjong(content, refuse);
  TagRules tags(content, refuse);
  content.Foreach<ConfMergeField>([&](const ConfMergeField& field) { merge.Check(field); });
  content.Foreach<ConfGvntMergeField>([&](const ConfGvntMergeField& event) {
    merge.Check(event);
    tags.Check(event);
  });
  content.Foreach<ConfMahjong>([&](const ConfMahjong& pool) { mahjong.Check(pool); });
  content.Foreach<ConfMahjongField>([&](const ConfMahjongField& level) { mahjong.Check(level); });
  content.Foreach<ConfMahjongFieldSequence>([&](const ConfMahjongFieldSequence& levels) { mahjong.Check(levels); });
  content.Foreach<ConfGvntMahjongGame>([&](const ConfGvntMahjongGame& event) {
    mahjong.Check(event);
    tags.Check(event);
  });
}

}  // namespace game
