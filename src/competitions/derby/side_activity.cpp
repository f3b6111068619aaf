#include "common/g.h"
#include "common/side_activities.h"
#include "competitions/derby/derby_helper.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/derby/race_cards.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "net/content/dlc_resolvers.h"
#include "net/server_api.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

class DerbyDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit DerbyDLCDeps(const DerbyHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  inline static const BundleNames fixed_deps{"ui_event_race", "ui_event_race_prefabs"};
  const DerbyHub& hub;
};

void DerbyDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  if (hub.HasActive()) AppendNames(out_list, fixed_deps);
}

void DerbyDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  AppendNames(out_list, fixed_deps);
}

void CheckDerby(const SideActivityFrame& frame) {
  if (frame.is_online && G::self->server_api->use_server) frame.SyncEvery(10);
}

WinCounter::Item WonInRace(const M3GameSession& session) {
  const Race* const race = G::self->derby_hub->FindActiveRace();
  const bool counts = session.GetLevelSequence()->CanBeUsedInDerby() && race && race->HasCountedLastLevel();
  return {"icons/you_won_screen_icons/race_yws", counts};
}

bool CheckShowDerbyFullscreenDialog(ICompetitiveActivity& activity) {
  return GameModeIdle::IdleHUDExists() && UIDerbyHelper::CheckShowFullscreenDialog(dynamic_cast<Derby&>(activity));
}

}  // namespace

SideActivity MakeSideActivity(DerbyHub& hub) {
  return {.name = "derbies",
          .saved = {{&hub, {Rows<&DataGame::race_score>(), Rows<&DataGame::race_ui_score>()}}},
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(); },
          .check = CheckDerby,
          .followers = [&hub](const M3GameSession& session) -> LevelFollowers {
            const LevelSequence* const levels = session.GetLevelSequence();
            if (!levels || !levels->CanBeUsedInDerby()) return {};
            return {&hub};
          },
          .show_cards = RaceCards::Setup,
          .win_counters = {{WinCounter::Kind::Race, WonInRace}},
          .bundles_of = DLCActivity::Derby,
          .bundles = [&hub](const auto&) { return std::make_shared<DerbyDLCDeps>(hub); },
          .type = EnumActivityType::Derby,
          .check_competitive_dialog = CheckShowDerbyFullscreenDialog};
}

}  // namespace game
