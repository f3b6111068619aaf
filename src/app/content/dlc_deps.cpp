#include "app/content/dlc_deps.h"

#include <algorithm>

#include "account/profile/player_profile.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/shared/reminder_gate.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "events/gvnt_hub.h"
#include "minievents/mesa_manager.h"
#include "progression/collections/collections_manager.h"
#include "progression/inventory/inventory.h"
#include "records/battlepass/battle_pass.h"
#include "records/competitions/river_rumble.h"
#include "records/events/base.h"
#include "records/events/rewards.h"
#include "records/offers/base.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/progression/stories.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "world/festival/festival_zone_registry.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

// What those of a competition's kinds need that are open to the player and pass the test.
template <class Competitions, class Test>
void AppendFixedLists(const Competitions& available, BundleNames& out_list, Test counts) {
  for (const auto* each : available)
    if (const auto* dependent = dynamic_cast<const IDLCDependent*>(each);
        dependent && each->IsAllowed() && counts(*each))
      AppendNames(out_list, dependent->GetDLCDeps());
}
constexpr auto kAll = [](const auto&) { return true; };

}  // namespace

StoryDLCDeps::StoryDLCDeps(const GlobalDLCDeps& deps, const Story& story) : story(story) {
  for (const ProtoStorySection& section : story.story_proto->sections) {
    for (const std::uint32_t chapter : section.chapters) {
      const auto index = std::int32_t(deps_by_chapter_seq_index.size());
      BundleNames& first_needed = deps_by_chapter_seq_index.emplace_back();
      seq_index_by_chapter.emplace(chapter, index);
      BundleNames needed;
      deps.Resolve(chapter, needed);
      for (const std::string& name : needed)
        if (chapter_seq_index_by_deps.emplace(name, index).second) first_needed.push_back(name);
    }
  }
}

std::int32_t StoryDLCDeps::GetEarliestChapterIndex(std::string_view bundle_name) const {
  const auto found = chapter_seq_index_by_deps.find(bundle_name);
  return found == chapter_seq_index_by_deps.end() ? -1 : found->second;
}

void StoryDLCDeps::ResolveChapterDependencies(std::uint32_t chapter_id, BundleNames& out_list) const {
  const auto chapter = seq_index_by_chapter.find(chapter_id);
  if (chapter == seq_index_by_chapter.end()) return;
  for (std::int32_t i = 0; i <= chapter->second; ++i) AppendNames(out_list, deps_by_chapter_seq_index[std::size_t(i)]);
}

void StoryDLCDeps::GetAllChaptersDependencies(BundleNames& out_list) const {
  for (const BundleNames& names : deps_by_chapter_seq_index) AppendNames(out_list, names);
}

void StoryDLCDeps::ResolveEssentials(bool at_game_start, BundleNames& out_list) const {
  const bool may_wait = at_game_start && story.IsAtChapterBeginning() && story.previous_chapter();
  if (const ProtoStoryChapter* chapter = may_wait ? story.previous_chapter() : story.current_chapter())
    ResolveChapterDependencies(chapter->id, out_list);
}

GvntDLCDeps::GvntDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const GvntHub& hub, Configs& configs,
                         const EquipmentManager& equipment, const IInventory& inventory)
    : deps(std::move(deps)), hub(hub), configs(configs), equipment(equipment), inventory(inventory) {
  configs.Foreach<ConfGvntBase>([this](const ConfGvntBase& gvnt) {
    const auto* const shop = this->configs.Find<ConfGvntDecorShop>(gvnt.rewards);
    if (!shop) return;
    all_shops.emplace_back(gvnt.id, shop);
    gvnt_type2proto_id[shop->gvnt_type] = gvnt.id;
  });
}

void GvntDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const auto& [gvnt, shop] : all_shops)
    if (OwnsItemFromShop(*shop)) deps->Resolve(gvnt, out_list);
  for (const IGvnt* gvnt : hub.available)
    if (const auto conf = gvnt_type2proto_id.find(gvnt->Info().type);
        gvnt->IsAllowed() && conf != gvnt_type2proto_id.end())
      deps->Resolve(conf->second, out_list);
}

bool GvntDLCDeps::OwnsItemFromShop(const ConfGvntDecorShop& shop) const {
  const auto gives_owned = [this](const auto& step) {
    return std::ranges::any_of(step.reward, [this](const ItemAmount& item) { return HasItemWithAsset(item.proto_id); });
  };
  return std::ranges::any_of(shop.shop_cards, [this](const auto& card) { return HasItemWithAsset(card.decor_id); }) ||
         std::ranges::any_of(shop.milestones, gives_owned) || std::ranges::any_of(shop.exchange_sequence, gives_owned);
}

// Nobody has an item of a kind that came after this version.
bool GvntDLCDeps::HasItemWithAsset(std::uint32_t proto_id) const {
  const auto* const item = configs.Find<ConfBase>(proto_id);
  if (!item) return false;
  const RecordTable& kind = item->getTable();
  if (kind.derivesFrom(ProtoDressFestive::TABLE)) return HasDressWithAsset(configs.Get<ProtoDressFestive>(proto_id));
  const bool has_asset = kind.derivesFrom(ProtoFestiveDecor::TABLE) || kind.derivesFrom(ProtoGeoSocietyDecor::TABLE) ||
                         kind.derivesFrom(ProtoGvntPlayerAvatar::TABLE);
  return has_asset && inventory.GetTotalAmount(proto_id) > 0;
}

bool GvntDLCDeps::HasDressWithAsset(const ProtoDress& dress) const {
  return inventory.GetTotalAmount(dress.id) > 0 || equipment.GetStoredDress(std::uint32_t(dress.character)) == &dress;
}

void TmntDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  AppendFixedLists(hub.available, out_list, kAll);
}

void TmntDLCDeps::ResolveDependenciesForIncoming(BundleNames& out_list) const {
  if (hub.IsRemindOnPause()) return;
  AppendFixedLists(hub.available, out_list, [this](const ITmnt& tmnt) {
    return !TmntExtensions::HasWelcomed(tmnt, hub) && !TmntExtensions::HasWelcomedForNewbie(tmnt, hub) &&
           !TmntExtensions::IsFinished(tmnt);
  });
}

void RainbowRushDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  AppendFixedLists(hub.available, out_list, kAll);
}

void RainbowRushDLCDeps::ResolveDependenciesForIncoming(BundleNames& out_list) const {
  if (ReminderGate::IsRemindOnPause()) return;
  const Limits& limits = *G::self->limits;
  if (limits.IsMax(EnumLimit::rush_welcom_only_for_newbie)) return;
  AppendFixedLists(hub.available, out_list,
                   [&limits](const RainbowRush& rush) { return !limits.IsMax(rush.Welcomed()) && !rush.IsFinished(); });
}

void RegattaDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  AppendFixedLists(hub.available, out_list, kAll);
}

void RegattaDLCDeps::ResolveDependenciesForIncoming(BundleNames& out_list) const {
  if (hub.IsRemindOnPause()) return;
  AppendFixedLists(hub.available, out_list, [](const Regatta& regatta) { return !regatta.IsFinishedOrTimeout(); });
}

void RiverRumbleDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const RiverRumbleTimetableItem& item : hub.timetable) {
    if (std::uint64_t{item.start_stamp} + item.duration < G::GetTimeStamp()) continue;
    const auto* const proto = G::self->conf->Find<ProtoRiverRumble>(item.proto_id);
    if (proto && hub.IsAvailableStartAB(*proto)) AppendNames(out_list, proto->dlc_deps);
  }
}

void MesaDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (int i = 0; i < mgr.Count(); ++i)
    if (const MesaBase& mesa = *mgr.GetAt(i); mesa.state != EnumMesaState::Inactive) deps->Resolve(mesa.id, out_list);
}

void MesaDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  for (int i = 0; i < mgr.Count(); ++i) deps->Resolve(mgr.GetAt(i)->id, out_list);
}

void BattlePassDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  std::vector<std::uint32_t> battle_pass_ids;
  for (const auto& pass : hub.GetAllAvailable())
    if (pass->IsAllowed() && !BpIsTooOld(*pass)) battle_pass_ids.push_back(pass->GetProto()->id);
  configs.Foreach<ProtoBattlePassCutsceneItem>([&](const ProtoBattlePassCutsceneItem& item) {
    if (inventory.GetTotalAmount(item.id) > 0 || inventory.GetTotalAmount(item.decor_reward) > 0)
      battle_pass_ids.push_back(item.battle_pass_proto_id);
  });
  for (const std::uint32_t id : battle_pass_ids) deps->Resolve(id, out_list);
}

bool BattlePassDLCDeps::BpIsTooOld(const BattlePass& pass) const {
  return pass.Info.frtime != 0 && pass.Info.frtime < player.reg_stamp;
}

void WinStreakDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const auto& streak : hub.all)
    if (streak->IsActive()) deps->Resolve(streak->data().win_streak_id, out_list);
}

void WinStreakDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  for (const std::uint32_t id : hub.all_proto_ids) deps->Resolve(id, out_list);
}

void FestivalSquareDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  square.ForeachZone([&](const GeoSocietyLocationManager& zone) {
    for (const auto* theme : zone.GetAvailableThemes()) deps->Resolve(theme->id, out_list);
  });
}

void DerbyDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  if (hub.HasActive()) AppendNames(out_list, fixed_deps);
}

void DerbyDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  AppendNames(out_list, fixed_deps);
}

void SpecialOfferDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const SpecialOffer* offer : mgr.GetActiveOffers()) global_registry->Resolve(offer->conf->id, out_list);
}

void CollectionDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  if (!hub.CanStart()) return;
  AppendNames(out_list, collection_dlc_deps);
  if (!hub.groups.empty()) deps->Resolve(hub.groups.front().id, out_list);
}

// Of the groups that are still locked only the next few.
void CollectionDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  AppendNames(out_list, collection_dlc_deps);
  int locked = 0;
  for (const CollectionGroup& group : hub.groups)
    if (!group.IsLocked() || ++locked <= 3) deps->Resolve(group.id, out_list);
}

}  // namespace game
