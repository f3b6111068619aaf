/*
 * Feeds won boxes into a queue for a merge field and decides when the event's window, shop and
 * rewards want attention. The constructor picks the queue by the config's tag and gives it a
 * filter; from then on ClaimReward and the intro tutorial push boxes, NeedShowUI counts them, and
 * CanExchangeCurrentReward asks the field whether the next reward can be paid. The shop methods
 * hand over to GvntDecorShop, and the classes at the end add the texts and the place of particular
 * events.
 */
#include "events/merge/gvnt_merge.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/collections.h"
#include "core/text/format.h"
#include "events/families/decor_shop_event.h"
#include "events/fields/prolong_offer.h"
#include "events/gvnt_hub.h"
#include "events/merge/items_addition_stack.h"
#include "events/merge/merge_field.h"
#include "events/merge/merge_fields_manager.h"
#include "events/progress/gvnt_special_progress.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "progression/record_names.h"
#include "records/analytics/live_event_events.h"
#include "records/offers/base.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {
namespace {

const ItemTypes SHOP_ITEM_TYPES{&ProtoFestiveDecor::TABLE, &ProtoGeoSocietyDecor::TABLE, &ProtoClothesItem::TABLE,
                                &ProtoDressFestive::TABLE, &ProtoBoosterBox::TABLE};
const ItemTypes LOCATION_SHOP_ITEM_TYPES{&ProtoFestiveDecor::TABLE, &ProtoGvntPlayerAvatar::TABLE,
                                         &ProtoDressFestive::TABLE, &ProtoBoosterBox::TABLE,
                                         &ProtoGvntLocationDecor::TABLE};

}  // namespace

// The queue outlives the event, so it is told which boxes belong to it. An update may have taken boxes off the field's
// list that the player had won before.
template <class Family>
GvntWithMergeField<Family>::GvntWithMergeField(GvntHub& hub, const GvntInfo& info, const ConfGvntMergeField& config)
    : Family(hub, info, config, config.m3_rewards),
      GvntListedCutscenes(config.cutscenes),
      GvntListedDummies(*hub.configs, config.dummies, config.dummmy_demonstration),
      config(config),
      reward_queue(hub.items_addition_stack->GetStack(config.item_addition_stack_tag)) {
  // The list is made once, here. Boxes that are in the queue at this moment pass for that reason
  // alone, so a change of the field's config does not hide them.
  std::vector<std::uint32_t> boxes;
  hub.configs->template Foreach<ProtoMysteryBox>([&](const ProtoMysteryBox& box) {
    if (IsRelevantMysteryBox(box.id)) boxes.push_back(box.id);
  });
  // The filter keeps a copy of the ids and no pointer to the event, so it can still be called when
  // the event is gone.
  reward_queue.SetFilter([boxes](std::uint32_t item) { return Contains(boxes, item); });
}

// Any one of four signs is enough: the field allows the box, its tutorial gives it, it is a
// tutorial box of the event, or the queue already has an entry for it.
template <class Family>
bool GvntWithMergeField<Family>::IsRelevantMysteryBox(std::uint32_t item) const {
  const auto& field = this->hub.configs->template Get<ConfMergeField>(config.merge_field);
  return Contains(field.allowed_mystery_boxes, item) || Contains(field.tutorial_mystery_boxes, item) ||
         this->IsTutorialBox(item) || std::ranges::count(reward_queue.Save(), item, &DataItemAddition::proto_id) > 0;
}

// With "02" the result is "@gvnt/", the config's short alias and "/merge_items/mystery_box_02".
template <class Family>
std::string GvntWithMergeField<Family>::BoxStrid(const char* number) const {
  return "@gvnt/" + ShortAlias(&config) + "/merge_items/mystery_box_" + number;
}

// Many boxes at once come in batches, and each batch is one entry in the queue of waiting boxes.
template <class Family>
void GvntWithMergeField<Family>::ClaimReward(const Items& reward, Items& applied, Items& applied_bonus) {
  Configs& configs = *this->hub.configs;
  for (const ItemAmount& item : reward)
    UIGvntHelper::AnalyticsLogAction(*this, Format("earn_reward_box_by_mult/{0}/{1}",
                                                   {item.amount, ShortAlias(configs.Find<ConfBase>(item.proto_id))}));
  // The caller sees the batches in `applied`, the same ones that enter the queue. No bonus comes
  // from here, so an old one is cleared.
  applied = LevelRewards::SplitReward(reward, this->rewards.conf.max_amount_per_batch);
  applied_bonus.clear();
  for (const SettledItem& item : applied) {
    auto event = GameAnalytics::MakeEventGvnt<EventGvntInitialCurrencyClaimed>(*this);
    event.currency_name = ShortAlias(configs.Find<ConfBase>(item.proto_id));
    GameAnalytics::EventBegin(event);
    // Push also adds the boxes to the inventory, so that gain falls between the begin and the
    // commit of this batch's event.
    reward_queue.Push(item);
    GameAnalytics::EventCommit();
  }
}

// One box is pushed for each entry in the config's order, and the queue opens from its end: with
// A, then B in the list, B comes out first.
template <class Family>
void GvntWithMergeField<Family>::OnIntroTutorialStarted() {
  for (const std::uint32_t box :
       this->hub.configs->template Get<ConfMergeField>(config.merge_field).tutorial_mystery_boxes)
    reward_queue.Push(IInventory::MakeItem(box, 1));
}

// A test of the audience may ask for more boxes before the window comes by itself.
template <class Family>
bool GvntWithMergeField<Family>::NeedShowUI() const {
  if (!this->new_resources_was_earned) return false;
  // The first entry for the player's test group decides; with none the window comes at once. Count
  // adds up boxes, not queue entries, so two batches of 2 meet a count of 4.
  for (const ConfGvntMinResourceForOpenUI& entry : config.min_item_stock_count_for_open_ui)
    if (entry.group_index == this->hub.ab_testing->GetGroupFromConf(entry.ab_test))
      return reward_queue.Count() >= entry.count;
  return true;
}

template <class Family>
bool GvntWithMergeField<Family>::HasUseForRewards() const {
  return GvntExtensions::HasMoreToWin(*this);
}

template <class Family>
bool GvntWithMergeField<Family>::CanExchangeCurrentReward() const {
  const GvntProgress& progress = this->progress();
  // The test for completion comes first, so that the next price is neither asked for nor
  // dereferenced once the progress is complete. HasItems leaves out items that still lie on cells.
  return !progress.IsProgressCompleted() &&
         this->hub.merge_fields->GetField(config.merge_field).HasItems(*progress.GetNextRewardPrice());
}

// Decor shop

template <class Family>
bool GvntWithMergeField<Family>::HasNewDecor() const {
  return GvntDecorShop::HasNewDecor(*this, *this, {&ProtoGeoSocietyDecor::TABLE, &ProtoFestiveDecor::TABLE});
}

template <class Family>
bool GvntWithMergeField<Family>::HasPendingReward() const {
  return this->progress().ReachesNextReward();
}

template <class Family>
bool GvntWithMergeField<Family>::HasPendingSpecialReward() const {
  return this->hub.special_progress->GetProgress(*this).ReachesNextReward();
}

template <class Family>
const ItemTypes& GvntWithMergeField<Family>::GetShopItemTypes() const {
  return SHOP_ITEM_TYPES;
}

template <class Family>
void GvntWithMergeField<Family>::TrackNewReward(std::uint32_t reward_id) {
  GvntDecorShop::TrackNewReward(*this, *this, reward_id);
}

template <class Family>
void GvntWithMergeField<Family>::TrackAppliedReward(std::uint32_t reward_id) {
  GvntDecorShop::TrackAppliedReward(*this, *this, reward_id);
}

// Cutscenes and tutorials

template <class Family>
std::uint32_t GvntWithMergeField<Family>::GetAdditionalTutorialId() const {
  // The bin's tutorial goes before the one for removing; 0 comes back when neither is set.
  return config.merge_field_bin_tutorial != 0 ? config.merge_field_bin_tutorial : config.merge_field_remove_tutorial;
}

template <class Family>
SpecialOffer* GvntWithMergeField<Family>::GetProlongSpecialOffer() const {
  return FindProlongOffer(*this);
}

template <class Family>
const std::vector<std::uint32_t>& GvntWithMergeField<Family>::GetThemesList() {
  // The result is a reference, so the empty list must outlive the call.
  static const std::vector<std::uint32_t> none;
  const auto* const preview = this->hub.configs->template Find<ProtoFestivalSquarePreview>(config.square_themes_list);
  return preview ? preview->themes : none;
}

// The method bodies stand in this file, so each family in use must be instantiated here and
// declared extern in the header.
template class GvntWithMergeField<GvntWinStreaksRewards>;
template class GvntWithMergeField<GvntAttemptsRewards>;

std::string GvntMerge::GetLossWinStreaksReward(std::int64_t amount) const {
  return L::T(
      "Ой, если сдашься сейчас, то упустишь шанс получить сразу {0} {1}! "
      "/note {0} - amount of boxes, {1} - event's mystery box name",
      {amount, texts.resource_in_nominative_case()});
}

// The event's own place

// The house keeps its buttons when an update has left the place none of its own.
void GvntMergeWithLocation::SetUIGvntMode() {
  if (!ui_actions.Has(ui_actions.conf.location) || !ui_actions.Has(ui_actions.conf.location_hud)) return;
  GameModeIdle& idle = *G::self->idle_mode;
  idle.CloseHud();
  idle.SetUIModeGvnt(*this);
  UIMarkersUtil::Hide();
}

void GvntMergeWithLocation::ReturnToIdle() {
  GameModeIdle& idle = *G::self->idle_mode;
  // SetUIGvntMode may have left the default mode in place, and then there is nothing to return
  // from.
  if (!idle.IsUIModeDefault()) idle.ReturnToHouse();
}

std::vector<std::string> GvntMergeWithLocation::GetGiftPaths() const {
  if (info.type == EnumGvntType::HillsGreenhouse22) return {"gift_btn"};
  return {"gift_01_anim", "gift_02_anim", "gift_03_anim", "gift_04_anim"};
}

const ItemTypes& GvntMergeWithLocation::GetShopItemTypes() const {
  return LOCATION_SHOP_ITEM_TYPES;
}

}  // namespace game
