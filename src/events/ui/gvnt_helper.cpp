#include "events/ui/gvnt_helper.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/dress_dummies.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/place.h"

namespace game {

void UIGvntHelper::AnalyticsLogAction(const IGvnt& gvnt, const std::string& action) {
  auto event = GameAnalytics::MakeEventGvnt<EventGvntAction>(gvnt);
  event.action_name = action;
  GameAnalytics::Event(event);
}

void UIGvntHelper::AnalyticsLogActionCurGvnt(const std::string& action) {
  const auto* const gvnt = G::self->gvnt_hub->FindAvailable<GvntWithQuestRewards>();
  if (gvnt && GvntExtensions::IsActive(*gvnt)) AnalyticsLogAction(*gvnt, action);
}

const ConfGvntBase* UIGvntHelper::GetGvntConfByType(EnumGvntType type, Configs& configs) {
  const ConfGvntBase* found = nullptr;
  configs.Foreach<ConfGvntBase>([&](const ConfGvntBase& conf) {
    if (conf.gvnt_type == type) found = &conf;
    return found == nullptr;
  });
  return found;
}

std::int32_t UIGvntHelper::GetRewardIndex(const Items& reward, const ConfGvntDecorShop& shop, Configs& configs,
                                          const ItemTypes& types) {
  const SeparatedGvntItems items = GvntExtensions::SeparateAllGvntItems(reward, configs);
  const SeparatedCollectionCards cards = GvntExtensions::SeparateCollectionCards(items.other);
  for (const Items* kind : {&items.geo_society_decor, &items.festive_decor, &items.dresses, &items.avatars,
                            &items.boxes, &cards.fake_cards, &cards.jokers, &cards.joker_tokens})
    if (!kind->empty()) return GvntExtensions::IndexOfItem(shop, configs, kind->front().proto_id, types);
  return -1;
}

const ConfClothesDummy* UIGvntHelper::FindDummyCurrent(Configs& configs, const std::vector<std::uint32_t>& dummy_ids,
                                                       const GvntProgress& progress, std::int32_t& index) {
  index = -1;
  const ProtoClothesItem* const item = GetCurrentClothesItem(configs, progress);
  return item ? FindDummyConfByClothesItem(configs, dummy_ids, item->id, index) : nullptr;
}

const ConfClothesDummy* UIGvntHelper::FindDummyConfByClothesItem(Configs& configs,
                                                                 const std::vector<std::uint32_t>& dummy_ids,
                                                                 std::uint32_t item_id, std::int32_t& index) {
  for (std::size_t i = 0; i < dummy_ids.size(); ++i) {
    const auto& dummy = configs.Get<ConfClothesDummy>(dummy_ids[i]);
    index = std::int32_t(i);
    if (std::ranges::count(dummy.items, item_id) > 0) return &dummy;
  }
  index = -1;
  return nullptr;
}

// GetCurrentClothesItem returns the last piece when all are won. Between two pieces there may be other gifts.
const ProtoClothesItem* UIGvntHelper::GetCurrentClothesItem(Configs& configs, const GvntProgress& progress) {
  const ProtoClothesItem* last = nullptr;
  for (std::int32_t i = 0; i < progress.GetRewardsCount(); ++i)
    for (const ItemAmount& item : *progress.GetRewardAt(i))
      if (const auto* const clothes = configs.Find<ProtoClothesItem>(item.proto_id)) {
        if (i >= progress.rewards_claimed) return clothes;
        last = clothes;
      }
  return last;
}

const ProtoDress& UIGvntHelper::GetPreviewVariant(const ProtoDress& dress_proto, Configs& configs) {
  const EnumDressVariant variant = DefinePreviewDressVariant(dress_proto.character);
  const auto found = std::ranges::find(dress_proto.variants, variant, &ConfDressVariant::variant);
  const ProtoDress* const own = found == dress_proto.variants.end() ? nullptr : configs.Find<ProtoDress>(found->dress);
  return own ? *own : dress_proto;
}

EnumDressVariant UIGvntHelper::DefinePreviewDressVariant(EnumCharacter character) {
  using enum EnumCharacter;
  if (character == Slagger) return EnumDressVariant::WithoutStick;
  const bool goes_out = character == Papaman || character == Joe || character == mr_allen || character == James;
  return goes_out ? EnumDressVariant::Outdoor : EnumDressVariant::Default;
}

bool UIGvntHelper::IsMale(EnumCharacter character) {
  using enum EnumCharacter;
  return character == Joe || character == Slagger || character == James || character == mr_allen ||
         character == Papaman;
}

bool UIGvntHelper::IsAnimal(EnumCharacter character) {
  return character == EnumCharacter::Ferret;
}

bool UIGvntHelper::SetupConditionalReward(const ConditionalRewards& conditional_rewards, EnumGvntType gvnt_type,
                                          Place card, std::uint32_t reward_id) {
  return ConditionalRewardsUtils::TrySetupRewardToSlot(
      [&] { return card.Find("plate/advent_icon"); },
      [&] { return conditional_rewards.TryGetGvntReward(gvnt_type, reward_id); }, EnumIconDisplayMode::TakeSprite,
      nullptr, false);
}

}  // namespace game
