// CollectionsManager's exchanges between unopened cards, cards, tokens and jokers.
#include <algorithm>
#include <cmath>
#include <optional>

#include "analytics/game_analytics.h"
#include "core/collections.h"
#include "engine/base/numbers.h"
#include "progression/collections/collections_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/random_reward_generator.h"
#include "records/analytics/progress_events.h"
#include "records/shared/rewards.h"
#include "save/configs.h"

namespace game {
namespace {

float ValueOfRarity(const std::vector<ConfCollectionPoints>& values, CollectionItemType rarity) {
  const auto found = std::ranges::find(values, rarity, &ConfCollectionPoints::rarity);
  return found == values.end() ? 0 : found->p;
}

}  // namespace

float CollectionsManager::GetCardCost(CollectionItemType rarity) const {
  return ValueOfRarity(conf.points, rarity);
}

float CollectionsManager::GetDropProbability(CollectionItemType rarity) const {
  return ValueOfRarity(conf.drop_probability, rarity);
}

float CollectionsManager::GetCollectionProbability(std::uint32_t index) const {
  for (const ConfCollectionProbModifiers& range : conf.probability_modifiers)
    if (range.from <= index && index <= range.to) return range.modifier;
  return conf.probability_modifiers.empty() ? 0 : conf.probability_modifiers.back().modifier;
}

// A card weighs by its rarity and by how far its collection lies behind the first open one, and less once it is held.
// Nothing is drawn when no card has any weight.
SettledItems CollectionsManager::Generate(std::int32_t amount) const {
  ConfReward spec;
  std::optional<std::uint32_t> distance;
  for (const CollectionGroup& group : groups) {
    // An update may have given a finished group another page.
    const bool is_open = std::ranges::any_of(group.collections, &Collection::IsOpened);
    if (is_open ? CheckLockedByDLC(group.id) : group.IsCollectedOrReceived()) continue;
    for (const Collection& collection : group.collections) {
      if (distance) ++*distance;
      if (!collection.IsOpened()) continue;
      distance = distance.value_or(0);
      for (const ConfCollectionItem* card : collection.cards) {
        const float factor = inventory.Has(card->id, 1) ? conf.probability_reduction_factor : 1;
        const float weight = (GetCollectionProbability(*distance) + GetDropProbability(card->type)) * factor * 100;
        if (weight < 1) continue;
        ConfReward& alternative = spec.one_of.emplace_back();
        alternative.proto_id = card->id;
        alternative.p = ToUint(weight);
      }
    }
  }
  SettledItems cards;
  while (std::ssize(cards) < amount) {
    const SettledItems drawn = RandomRewardGenerator::Generate(spec);
    if (drawn.empty()) break;
    AddRange(cards, drawn);
  }
  return cards;
}

// GetRandomCard prefers a card that the player has, for it is shown as a duplicate.
const ConfCollectionItem& CollectionsManager::GetRandomCard(CollectionItemType rarity) const {
  std::vector<const ConfCollectionItem*> held, not_held;
  for (const CollectionGroup& group : groups) {
    if (group.IsLocked() || CheckLockedByDLC(group.id)) continue;
    for (const Collection& collection : group.collections) {
      if (collection.IsLocked()) continue;
      for (const ConfCollectionItem* card : collection.cards)
        if (card->type == rarity) (inventory.Has(card->id, 1) ? held : not_held).push_back(card);
    }
  }
  const ConfCollectionItem* const card = RandomValue(held.empty() ? not_held : held);
  return card ? *card : configs.Get<ConfCollectionItem>(std::uint32_t(EnumStock::COLLECTION_CARD));
}

std::vector<const ConfCollectionItem*> CollectionsManager::GetDuplicates() const {
  std::vector<const ConfCollectionItem*> duplicates;
  configs.Foreach<ConfCollectionItem>([&](const ConfCollectionItem& card) {
    const bool is_real = EnumStock(card.id) != EnumStock::COLLECTION_CARD && EnumStock(card.id) != EnumStock::JOKER;
    if (is_real && inventory.Has(card.id, 2)) duplicates.push_back(&card);
  });
  return duplicates;
}

CollectionsManager::GeneratedCards CollectionsManager::ReplaceFakeCardsToRealCards(const ItemAmount& reward) {
  if (EnumStock(reward.proto_id) != EnumStock::COLLECTION_CARD) return {};
  const auto amount = std::int32_t(std::min(reward.amount, inventory.GetTotalAmount(EnumStock::COLLECTION_CARD)));
  if (amount <= 0) return {};

  const SettledItems cards = Generate(amount);
  GeneratedCards shown;
  for (const ItemAmount& drawn : cards) {
    const auto& card = configs.Get<ConfCollectionItem>(drawn.proto_id);
    const bool came_before = std::ranges::count(shown, &card, &GeneratedCollectionCard::card) > 0;
    shown.push_back({&card, came_before || inventory.Has(card.id, 1), GetCardCost(card.type)});
  }

  // Cards that can't be drawn are paid for as spare silver cards.
  const std::int64_t missing = amount - std::ssize(cards);
  const std::uint32_t silver = ToUint(GetCardCost(CollectionItemType::silver));
  for (std::int64_t i = 0; i < missing; ++i)
    shown.push_back({&GetRandomCard(CollectionItemType::silver), true, float(silver)});

  std::vector<const ConfCollectionItem*> spare = GetDuplicates();
  for (const GeneratedCollectionCard& one : std::span(shown).first(cards.size()))
    if (one.is_duplicate) AddUnique(spare, one.card);
  auto event = GameAnalytics::MakeCollectionEvent<EventCollectionReplaceCards>();
  event.fake_cards = amount;
  event.tokens = silver * missing;
  event.duplicates = std::ssize(spare);
  event.new_cards = std::max<std::int64_t>(0, amount - missing - event.duplicates);
  GameAnalytics::EventBegin(event);
  inventory.Spend(EnumStock::COLLECTION_CARD, amount);
  inventory.Add(cards);
  if (event.tokens > 0) inventory.Add(EnumStock::JOKER_TOKENS, event.tokens);
  GameAnalytics::EventCommit();

  ReplaceDuplicates();
  return shown;
}

void CollectionsManager::ReplaceDuplicates() {
  const std::vector<const ConfCollectionItem*> duplicates = GetDuplicates();
  if (duplicates.empty()) return;
  auto event = GameAnalytics::MakeCollectionEvent<EventCollectionReplaceDuplicates>();
  for (const ConfCollectionItem* card : duplicates)
    event.tokens += ToInt64(GetCardCost(card->type)) * (inventory.GetTotalAmount(card->id) - 1);
  GameAnalytics::EventBegin(event);
  inventory.Add(EnumStock::JOKER_TOKENS, event.tokens);
  for (const ConfCollectionItem* card : duplicates) inventory.SetTotalAmount(card->id, 1);
  GameAnalytics::EventCommit();
}

std::int32_t CollectionsManager::ReplaceJokerTokensToJokers() {
  const float cost = GetCardCost(CollectionItemType::joker);
  const std::int32_t jokers = cost >= 1 ? ToInt(std::floor(float(GetJokerTokensCount()) / cost)) : 0;
  if (jokers <= 0) return 0;
  auto event = GameAnalytics::MakeCollectionEvent<EventCollectionJokerTokensToJokers>();
  event.parcels = jokers;
  GameAnalytics::EventBegin(event);
  inventory.Spend(EnumStock::JOKER_TOKENS, jokers * ToInt64(cost));
  inventory.Add(EnumStock::JOKER, jokers);
  GameAnalytics::EventCommit();
  return jokers;
}

CollectionsManager::GeneratedCards CollectionsManager::ReplaceJokerToCards(const std::vector<std::uint32_t>& card_ids) {
  const std::int64_t amount = std::min<std::int64_t>(std::ssize(card_ids), GetJokerCount());
  if (amount <= 0) return {};
  auto event = GameAnalytics::MakeCollectionEvent<EventCollectionsJokerExchange>();
  event.parcels = amount;
  GameAnalytics::EventBegin(event);
  inventory.Spend(EnumStock::JOKER, amount);
  GeneratedCards shown;
  for (const std::uint32_t id : std::span(card_ids).first(std::size_t(amount))) {
    const auto& card = configs.Get<ConfCollectionItem>(id);
    cards_from_jokers.push_back(id);  // before the update that the card causes
    inventory.Add(id, 1);
    shown.push_back({&card, inventory.Has(id, 2), GetCardCost(card.type)});
  }
  GameAnalytics::EventCommit();
  ReplaceDuplicates();
  return shown;
}

}  // namespace game
