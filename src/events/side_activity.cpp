/*
 * Describes live events to the game as one side activity: what is saved, how it is synced and
 * checked, and what a level does for them. MakeSideActivity binds these hooks to the event hub,
 * and the helpers above it do the work when the hooks are called. Around a level, one hook picks
 * the events that follow it, one counts what was won, and one queues the rewards after victory. A
 * separate resolver names the content bundles needed by available events and by event items that
 * the player owns.
 */
#include "common/g.h"
#include "common/partnership_features.h"
#include "common/side_activities.h"
#include "events/families/gvnt_with_level_rewards.h"
#include "events/gvnt_hub.h"
#include "events/mahjong/gvnt_mahjong.h"
#include "events/ui/gvnt_helper.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "net/content/dlc_resolvers.h"
#include "progression/inventory/inventory.h"
#include "records/events/base.h"
#include "records/events/rewards.h"
#include "records/progression/conditional_rewards_enums.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "save/saved_rows.h"
#include "ui/rewards/item_pictures.h"
#include "world/idle/game_mode_idle.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

// GvntDLCDeps also keeps the content of past live events, while the player owns something of theirs.
class GvntDLCDeps final : public ISideActivityDLCResolver {
 public:
  // The references are kept for the resolver's whole life, so the hub, configs, equipment and
  // inventory must outlive it. Only deps is shared.
  GvntDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const GvntHub& hub, Configs& configs,
              const EquipmentManager& equipment, const IInventory& inventory);

  void ResolveDependencies(BundleNames& out_list) const override;
  bool OwnsItemFromShop(const ConfGvntDecorShop& shop) const;
  bool HasItemWithAsset(std::uint32_t proto_id) const;
  bool HasDressWithAsset(const ProtoDress& dress) const;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const GvntHub& hub;
  Configs& configs;
  const EquipmentManager& equipment;
  const IInventory& inventory;
  // Filled once by the constructor. Ownership and the list of available events are looked up anew
  // at each resolve.
  std::vector<std::pair<std::uint32_t, const ConfGvntDecorShop*>> all_shops;  // by the events' ids
  std::map<EnumGvntType, std::uint32_t> gvnt_type2proto_id;
};

GvntDLCDeps::GvntDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const GvntHub& hub, Configs& configs,
                         const EquipmentManager& equipment, const IInventory& inventory)
    : deps(std::move(deps)), hub(hub), configs(configs), equipment(equipment), inventory(inventory) {
  configs.Foreach<ConfGvntBase>([this](const ConfGvntBase& gvnt) {
    // Inside the lambda a plain configs would name the constructor's parameter, which isn't
    // captured; this-> reaches the member. Events whose rewards are no decor shop are left out of
    // both tables.
    const auto* const shop = this->configs.Find<ConfGvntDecorShop>(gvnt.rewards);
    if (!shop) return;
    all_shops.emplace_back(gvnt.id, shop);
    // The key is the type that the shop names. If several events share a type, the last one
    // visited stays here, while all_shops keeps each of them.
    gvnt_type2proto_id[shop->gvnt_type] = gvnt.id;
  });
}

// The first pass keeps content for what the player owns, whether or not the event is running. The
// second adds the events available now, if they are allowed and their type has a shop.
void GvntDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const auto& [gvnt, shop] : all_shops)
    if (OwnsItemFromShop(*shop)) deps->Resolve(gvnt, out_list);
  for (const IGvnt* gvnt : hub.available)
    if (const auto conf = gvnt_type2proto_id.find(gvnt->Info().type);
        gvnt->IsAllowed() && conf != gvnt_type2proto_id.end())
      deps->Resolve(conf->second, out_list);
}

// One owned item is enough, be it a card for sale, a part of a milestone's reward or of an
// exchange's. The search stops at the first one found.
bool GvntDLCDeps::OwnsItemFromShop(const ConfGvntDecorShop& shop) const {
  const auto gives_owned = [this](const auto& step) {
    return std::ranges::any_of(step.reward, [this](const ItemAmount& item) { return HasItemWithAsset(item.proto_id); });
  };
  return std::ranges::any_of(shop.shop_cards, [this](const auto& card) { return HasItemWithAsset(card.decor_id); }) ||
         std::ranges::any_of(shop.milestones, gives_owned) || std::ranges::any_of(shop.exchange_sequence, gives_owned);
}

// An item whose record is unknown came after this version, so nobody has it.
bool GvntDLCDeps::HasItemWithAsset(std::uint32_t proto_id) const {
  const auto* const item = configs.Find<ConfBase>(proto_id);
  if (!item) return false;
  const RecordTable& kind = item->getTable();
  // Dresses are handled first, because one may be worn rather than counted in the inventory. Of
  // the rest only the kinds below matter: owning boosters that a milestone also gives doesn't keep
  // an old event's content.
  if (kind.DerivesFrom(ProtoDressFestive::TABLE)) return HasDressWithAsset(configs.Get<ProtoDressFestive>(proto_id));
  const bool has_asset = kind.DerivesFrom(ProtoFestiveDecor::TABLE) || kind.DerivesFrom(ProtoGeoSocietyDecor::TABLE) ||
                         kind.DerivesFrom(ProtoGvntPlayerAvatar::TABLE);
  return has_asset && inventory.GetTotalAmount(proto_id) > 0;
}

bool GvntDLCDeps::HasDressWithAsset(const ProtoDress& dress) const {
  // The stored dress is compared by address, so the argument must be the record held by the
  // configs; an equal copy would not match.
  return inventory.GetTotalAmount(dress.id) > 0 || equipment.GetStoredDress(std::uint32_t(dress.character)) == &dress;
}

// Holds for a saved row only if its event type has a config and that config leads to a decor shop.
constexpr auto HasItsEvent = [](const auto& row) {
  const auto* const event = UIGvntHelper::GetGvntConfByType(row.gvnt_type, *G::self->conf);
  return event && G::self->conf->Find<ConfGvntDecorShop>(event->rewards);
};

void CheckGvnts(GvntHub& hub, const SideActivityFrame& frame) {
  // The hub ticks whether or not there is a connection; only the sync depends on being online or
  // in demo mode.
  hub.Tick();
  if (frame.is_online || PartnershipFeatures::IsGvntDemoMode()) frame.SyncEvery(30);
}

// Nothing is promised or at stake in a level that doesn't count for events.
LevelFollowers FollowersOf(const M3GameSession& session, const GvntHub& hub) {
  LevelFollowers followers;
  if (!GvntBase::IsApplicableLevelSequence(session.GetLevelSequence())) return followers;
  for (GvntBase* gvnt : hub.available)
    if (GvntExtensions::IsActive(*gvnt) && gvnt->IsAllowed()) followers.push_back(gvnt);
  return followers;
}

// A live event's boxes are shown by the picture of one, and counted. Mahjong counts the turns in its boxes instead.
WinCounter::Item WonInLiveEvent(const M3GameSession& session) {
  const auto* const event = session.FindLastAttachedGvnt<GvntWinStreaksRewards>();
  if (!event || !GvntExtensions::IsActive(*event) || !event->IsReadyToReward()) return {};
  // The streak is capped before the reward is looked up: a progress of 7 with a maximum of 5 picks
  // the reward for 5.
  const std::uint32_t streak = std::min(event->GetLastProgress(), event->GetMaxProgress());
  const ItemAmount won = event->PickMainReward(session.GetDifficulty(), streak);
  if (won.amount == 0) return {};
  Configs& configs = *G::self->conf;
  const auto* const box = configs.Find<ProtoMysteryBox>(won.proto_id);
  // A box without an icon of its own, or a prize that is no box, falls back to the usual reward
  // icon, asked for a single item because the amount is returned beside it.
  return {box && !box->yws_icon.empty() ? box->yws_icon : GetRewardIcon(configs, IInventory::MakeItem(won.proto_id, 1)),
          dynamic_cast<const GvntMahjong*>(event) ? event->GetAmountRewardPopup() : std::uint32_t(won.amount)};
}

void QueueGvntRewards(UIQueue& queue, M3GameSession& session) {
  for (auto* const event : session.AllLastAttached<GvntWithLevelRewards>()) event->EnqueueUIM3Victory(queue, session);
}

bool CheckShowGvntFullscreenDialog(ICompetitiveActivity& activity) {
  // The HUD is tested first, so without it the dialog check isn't run. The activity must be a
  // GvntBase, or the reference cast throws; MakeSideActivity registers this check for live events.
  return GameModeIdle::IdleHUDExists() && UIGvntHelper::CheckShowFullscreenDialog(dynamic_cast<GvntBase&>(activity));
}

}  // namespace

// The hooks capture the hub by reference and the saved entries point into it, so the hub must
// outlive the returned activity.
SideActivity MakeSideActivity(GvntHub& hub) {
  return {.name = "live events",
          .saved = {{hub.progress, {Rows<&DataGame::gvnt_progress, HasItsEvent>()}},
                    {hub.special_progress, {Rows<&DataGame::gvnt_special_progress, HasItsEvent>()}},
                    {hub.merge_fields, {Rows<&DataGame::merge_field_cells>()}},
                    {hub.mahjong_level_sequences,
                     {Rows<&DataGame::mahjong_level_sequences>(), Rows<&DataGame::mahjong_field_tile>()}},
                    {hub.items_addition_stack.get(), {Rows<&DataGame::items_addition_stack>()}}},
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(false); },
          .check = [&hub](const SideActivityFrame& frame) { CheckGvnts(hub, frame); },
          .followers = [&hub](const M3GameSession& session) { return FollowersOf(session, hub); },
          .win_counters = {{WinCounter::Kind::LiveEvent, WonInLiveEvent}},
          .on_victory = QueueGvntRewards,
          .turn_after_level = 2,
          .is_in_rich_summary = true,
          .bundles_of = DLCActivity::Gvnt,
          .bundles =
              [&hub](const auto& deps) {
                // G::self is read when the bundles are asked for, not when the activity is made,
                // so the activity can be set up before these parts exist.
                return std::make_shared<GvntDLCDeps>(deps, hub, *G::self->conf, *G::self->equipment_manager,
                                                     *G::self->player_inventory);
              },
          .type = EnumActivityType::Gvnt,
          .check_competitive_dialog = CheckShowGvntFullscreenDialog,
          .update_offer_type = 1,
          .waits_for_update = [&hub] { return hub.HasFinishIndividual() && !hub.HasActiveIndividual(); }};
}

}  // namespace game
