#include <algorithm>
#include <iterator>

#include "account/profile/player_profile.h"
#include "battlepass/battle_pass_activity.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_migration.h"
#include "battlepass/decor/battle_pass_replacement_monitor.h"
#include "battlepass/season_rows.h"
#include "battlepass/tickets/club_present.h"
#include "battlepass/tickets/remind_vip_ad.h"
#include "battlepass/tickets/ticket_offers.h"
#include "common/g.h"
#include "common/settings.h"
#include "common/side_activities.h"
#include "engine/device/preferences.h"
#include "net/content/dlc_resolvers.h"
#include "progression/global_quests/task_generator.h"
#include "progression/inventory/inventory.h"
#include "records/battlepass/battle_pass.h"
#include "save/configs.h"
#include "save/saved_rows.h"
#include "save/version_upgrades.h"
#include "services/announcements/announcement_subjects.h"
#include "services/notifications/notification_scheduler.h"
#include "services/surveys/survey.h"

namespace game {
namespace {

// BattlePassDLCDeps also keeps the content of past seasons, while the player owns what they ended with.
class BattlePassDLCDeps final : public ISideActivityDLCResolver {
 public:
  BattlePassDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const BattlePassHub& hub, const PlayerProfile& player,
                    Configs& configs, const IInventory& inventory)
      : deps(std::move(deps)), hub(hub), player(player), configs(configs), inventory(inventory) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  bool BpIsTooOld(const BattlePass& pass) const;  // it ended before the player came

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const BattlePassHub& hub;
  const PlayerProfile& player;
  Configs& configs;
  const IInventory& inventory;
};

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

// Rewards go with their season. They are numbered anew by every save.
void PartRewards(DataGame& state, DataGame& waiting) {
  const auto waits = [&](const DataBattlePassReward& reward) {
    return std::ranges::count(waiting.battle_pass_progress, reward.battle_pass_id,
                              &DataBattlePassProgression::battle_pass_id) != 0;
  };
  std::ranges::copy_if(state.battle_pass_rewards, std::back_inserter(waiting.battle_pass_rewards), waits);
  std::erase_if(state.battle_pass_rewards, waits);
}

// A start can ask for the player's picture before it is known which season runs, and whether they have its ticket.
Task<bool> SyncSeasons(BattlePassHub& hub) {
  const bool is_synced = co_await hub.Sync(false);
  if (is_synced) G::self->player_profile->UpdateAvatarFrame();
  co_return is_synced;
}

// The player's own passes come without servers.
void CheckBattlePasses(BattlePassHub& hub, const SideActivityFrame& frame) {
  hub.Tick();
  if (frame.is_online || !Settings::USE_SERVER) frame.SyncEvery(30);
}

LevelFollowers FollowersOf(const BattlePassHub& hub) {
  BattlePass* const pass = hub.FindActive();
  if (!pass || !pass->IsActive() || !pass->IsAllowed() || !pass->GetProgress().HasSeenIntro()) return {};
  return {pass};
}

bool Restore(BattlePassHub& hub, RestoreWorld when) {
  switch (when) {
    case RestoreWorld::AfterUpdate: return hub.progress->EnsureMigration();
    case RestoreWorld::Now:
      BattlePassMigration(std::make_unique<RunUpgrade>(), *G::self->player_inventory, hub.configs).Apply();
      return true;
    case RestoreWorld::AtNextStart: Preferences::Get().SetInt(BattlePassMigration::PREF_KEY_FORCE, 1); return false;
  }
  return false;
}

// The pictures of players with the ticket have a golden frame while its season runs.
std::optional<bool> GoldFrame(const BattlePassHub& hub) {
  const BattlePass* const pass = hub.FindActive();
  return pass ? std::optional(UIBattlePassHelper::HasVip(*pass)) : std::nullopt;
}

LentBooster MainReward(const BattlePassHub& hub) {
  LentBooster booster{hub.FindMainReward()};
  const BattlePass* const season = booster ? hub.FindActive() : nullptr;
  if (season && BattlePassExtensions::SellsTicket(*season))
    booster.offer = [&hub] {
      if (BattlePass* const pass = hub.FindActive()) pass->OpenGoldenTicketInfoUI({.wait_other_ui = false});
    };
  return booster;
}

bool WaitsForUpdate(const BattlePassHub& hub) {
  return hub.HasIndividual(EnumBattlePassStatus::Finished) && !hub.HasIndividual(EnumBattlePassStatus::Active);
}

WinCounter::Item WonInBattlePass(const M3GameSession& session) {
  const BattlePass* const pass = FindLastAttachedBattlePass(session);
  if (!pass) return {};
  const ProtoBattlePass& proto = *pass->GetProto();
  return {proto.medal_yws.empty() ? proto.medal_path : proto.medal_yws, pass->pending_displayed_score};
}

}  // namespace

SideActivity MakeSideActivity(BattlePassHub& hub) {
  return {.name = "seasons",
          .saved = {{hub.progress,
                     {Rows<&DataGame::battle_pass_progress,
                           NAMES<ProtoBattlePass, &DataBattlePassProgression::battle_pass_proto_id>>(),
                      {CopyTable<&DataGame::battle_pass_rewards>, PartRewards,
                       JoinNumbered<&DataGame::battle_pass_rewards>}}},
                    {&hub, {Rows<&DataGame::battle_pass, NAMES<ProtoBattlePass, &DataBattlePass::proto_id>>()}}},
          .on_device = &hub,
          .needs_story = true,
          .sync = [&hub] { return SyncSeasons(hub); },
          .check = [&hub](const SideActivityFrame& frame) { CheckBattlePasses(hub, frame); },
          .followers = [&hub](const M3GameSession&) { return FollowersOf(hub); },
          .win_counters = {{WinCounter::Kind::Season, WonInBattlePass}},
          .bundles_of = DLCActivity::BattlePass,
          .bundles =
              [&hub](const auto& deps) {
                return std::make_shared<BattlePassDLCDeps>(deps, hub, *G::self->player_profile, *G::self->conf,
                                                           *G::self->player_inventory);
              },
          .activity_at_home = [] { return std::make_unique<BattlePassActivity>(); },
          .hud_reminder = [] { return MakeNode<RemindBattlePassVipAd>(); },
          .decor_monitor =
              [](auto on_done) {
                return std::make_unique<BattlePassReplacementMonitor>(*G::self->conf, *G::self->player_inventory,
                                                                      std::move(on_done));
              },
          .restore_world = [&hub](RestoreWorld when) { return Restore(hub, when); },
          .announcement = SeasonRows::Announcement,
          .notification = [&hub](auto reason, auto) { return SeasonRows::Notification(reason, hub); },
          .survey = [&hub](auto& conf, auto& context) { return SeasonRows::SurveyOf(conf, context, hub); },
          .quest_tasks = [&hub](auto& pool, auto& quests,
                                auto& rules) { return SeasonRows::QuestTasks(pool, quests, rules, hub); },
          .club_presents = hub.club_presents.get(),
          .show_offer = [&hub](const OfferSpot& spot) { return OfferTicketIn(spot, hub); },
          .lent_booster = [&hub] { return MainReward(hub); },
          .gold_frame = [&hub] { return GoldFrame(hub); },
          .update_offer_type = 0,
          .waits_for_update = [&hub] { return WaitsForUpdate(hub); }};
}

}  // namespace game
