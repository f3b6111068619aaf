#include "battlepass/battle_pass_schedule.h"

#include <gtest/gtest.h>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_test.h"
#include "battlepass/season_rows.h"
#include "battlepass/windows/ui_battle_pass_notices.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/limits.h"
#include "records/net/battle_pass_calls.h"
#include "records/progression/story_extras.h"
#include "records/settings/attention.h"
#include "save/settings_of.h"
#include "services/announcements/announcement_subjects.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/gateway/battle_pass_service.h"
#include "tutorials/tutorial.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// A player who is interrupted by the end of the program must not earn further steps for the same medals.
TEST(SeasonEnding, CountsMedalsOnce) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetMedalProtoId(), 11);  // two steps
  season.game.Restart(season.pass().GetProto()->duration);
  season.game.Await<UIBattlePassEndingWithRewards>(60);
  season.game.Kill();
  season.End();
  EXPECT_EQ(season.track().GetUnlockProgress(0, true), 3u);
}

TEST(SeasonEnding, LetsNobodyWaitForWhatTheLastMedalsHaveReached) {
  for (const bool has_seen_it : {false, true}) {
    SeasonGame season({"@season/post_roads", Ticket::None, 0});
    season.game.MoveCalendar(season.pass().SecondsLeft() - PlayedGame::HOUR);
    season.EarnAll();
    if (has_seen_it) season.OpenTrack();
    season.game.Restart(2 * PlayedGame::HOUR);
    season.SeeTheEnd();
    EXPECT_TRUE(std::ranges::all_of(season.track().regular_rewards, &BattlePassReward::IsClaimed)) << has_seen_it;
  }
}

TEST(SeasonEnding, OpensTheLastChestForAllMedalsThatAreLeft) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.EarnAll();
  season.game.inventory().Add(season.track().GetMedalProtoId(), 65);
  const std::uint32_t rainbow = Configs::ID("@m3/boosters/rainbow");
  const std::int64_t before = season.game.inventory().GetTotalAmount(rainbow);
  season.End();
  EXPECT_EQ(season.game.inventory().GetTotalAmount(rainbow) - before, 6) << "three are on the track";
}

TEST(SeasonEnding, ComesAfterTheLevelThatIsBeingPlayed) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.OpenLevel();
  season.game.MoveCalendar(season.pass().GetProto()->duration);
  season.game.Step(5);
  season.game.WinOpenLevel();
  season.SeeTheEnd();
}

// Nobody comes home from a level when there is none.
TEST(SeasonEnding, WaitsForALevelOnlyWhereOneIsLeft) {
  for (const bool is_one_left : {true, false}) {
    SeasonGame season({"@season/post_roads", Ticket::None, 0});
    season.game.SkipBonusLevels();
    LevelSequence& levels = *G::self->m3_levels->GetMainSequence();
    if (!is_one_left) levels.SetLevel(levels.GetLevelsCount());
    G::self->ui_attention->Init(
        SettingsOf<ConfGameActivitiesSettings>(*G::self->conf, "@global/game_activities_settings"),
        [] { return G::self->idle_mode->cycle; });
    season.game.MoveCalendar(season.pass().SecondsLeft() + 60);
    season.game.Step(5);
    season.game.ComeHome();
    season.game.Step(5);
    EXPECT_NE(season.pass().GetProgress().HasSeenOutro(), is_one_left);
  }
}

TEST(SeasonEnding, DoesNotComeWithAClockThatIsSetBack) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  BattlePassHub& hub = *G::self->battle_pass_hub;
  hub.Sync(true).Forget();
  game.Step(3);
  const BattlePass* const season = hub.FindActive();
  ASSERT_TRUE(season);
  game.MoveCalendar(-PlayedGame::HOUR);
  hub.Sync(true).Forget();
  game.Step(3);
  EXPECT_EQ(hub.FindActive(), season);
}

TEST(SeasonEnding, ComesWhenItsTimerSaysSoWhateverThePlayersClockShows) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  game.gateway.now = [] { return PlayedGame::now() - 5 * PlayedGame::HOUR; };
  G::self->battle_pass_hub->Sync(true).Forget();
  game.Step(3);
  const BattlePass& season = RunSeason("@season/honey_fair");
  EXPECT_EQ(season.SecondsLeft(), season.GetProto()->duration);
  game.MoveCalendar(season.SecondsLeft() - 60);
  game.Step(1);
  EXPECT_TRUE(season.IsActive());
  game.MoveCalendar(120);
  game.Step(1);
  EXPECT_FALSE(season.IsActive());
}

TEST(SeasonEnding, NeedsNoServers) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  const BattlePass& season = RunSeason("@season/honey_fair");
  game.gateway.is_away = true;
  game.MoveCalendar(season.SecondsLeft() + 5);
  game.Step(1);
  EXPECT_FALSE(G::self->battle_pass_hub->FindActive());
}

TEST(OwnSeasons, ComeOneAfterTheOtherWhateverTheServersHold) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  game.Step(70);
  const auto& seasons = G::self->battle_pass_hub->GetAllAvailable();
  EXPECT_EQ(std::ranges::count_if(seasons, [](const auto& season) { return season->IsActive(); }), 1);
}

TEST(OwnSeasons, LastNoLongerWhenTheClockWasAheadAsTheyBegan) {
  PlayedGame game({.level = 26, .knows_everything = true, .has_battle_pass = true});
  game.ComeHome();
  game.MoveCalendar(30 * game.DAY);
  const BattlePass& season = RunSeason("@season/honey_fair");
  game.MoveCalendar(-30 * game.DAY);
  game.Step(40);
  EXPECT_LE(season.SecondsLeft(), season.GetProto()->duration);
  EXPECT_TRUE(season.IsActive());
}

TEST(OwnSeasons, GoOnWhenTheClockWasAheadForAMoment) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  const std::uint32_t ahead = season.pass().SecondsLeft() + PlayedGame::HOUR;
  season.game.MoveCalendar(ahead);
  season.game.Step(1);
  EXPECT_FALSE(season.pass().IsActive());
  season.game.MoveCalendar(-std::int64_t{ahead});
  season.game.Step(1);
  EXPECT_TRUE(season.pass().IsActive());
  season.game.Restart();
  EXPECT_TRUE(season.pass().IsActive());
}

TEST(OwnSeasons, WelcomeThePlayerOnceHoweverLongTheyLast) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetMedalProtoId(), 1);
  G::self->limits->Remove({EnumLimit::battle_pass_welcomed, season.pass().Info.id});  // it lives for two months
  season.game.Restart();
  season.game.ComeHome();
  EXPECT_EQ(season.track().GetMedalAmount(), 1);
}

// The ticket is sold with bonuses until the season ends. Who has one as a present goes on to the next season early.
TEST(OwnSeasons, EndOnceAllHasBeenClaimedUnlessTheirTicketWasBought) {
  for (const bool is_bought : {false, true}) {
    SeasonGame season({"@season/lantern_night", Ticket::None, 0});
    if (is_bought)
      season.BuyTicket();
    else
      season.game.inventory().Add(season.track().GetVipProtoId(), 1);
    season.EarnAll();
    season.track().UpdateRewardsStates(season.track().GetMedalAmount(), G::GetTimeStamp());
    season.pass().ApplyRewards();
    ASSERT_TRUE(season.pass().IsClaimedAllRewards());
    G::self->battle_pass_hub->Sync(true).Forget();
    season.game.Step(1);
    EXPECT_EQ(season.pass().IsActive(), is_bought);
  }
}

// The servers' seasons come to players who are through with the seasons of everybody.
BattlePassInfo& BeginRemoteSeason(PlayedGame& game, std::uint32_t seconds = 3 * 86'400) {
  FinishOwnSeasons();
  game.ComeHome();
  game.root().conf->Get<ProtoBattlePass>("@season/lantern_night").is_individual = false;
  BattlePassInfo& info = game.gateway.Get<BattlePassService>().seasons.emplace_back();
  info.id = 7;
  info.proto_id = Configs::ID("@season/lantern_night");
  info.status = EnumBattlePassStatus::Active;
  info.ctime = info.stime = info.srtime = std::uint32_t(game.now());
  info.ftime = info.stime + seconds;
  G::self->battle_pass_hub->Sync(true).Forget();
  game.Await<UIBattlePassIntro>(120);
  game.Press("green_btn");
  game.ComeHome();
  return info;
}

// A player who has begun a season may finish it.
TEST(RemoteSeason, StaysWhenTheServersEndItEarly) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  constexpr std::uint32_t FIVE_DAYS = 5 * 86'400;  // none of the sample's seasons has to last longer
  BattlePassInfo& info = BeginRemoteSeason(game, FIVE_DAYS);
  BattlePassHub& hub = *G::self->battle_pass_hub;
  ASSERT_TRUE(hub.FindActive());
  EXPECT_EQ(hub.FindActive()->Info.id, 7u);
  EXPECT_TRUE(hub.FindActive()->GetProgress().HasSeenIntro());
  EXPECT_NEAR(hub.FindActive()->SecondsLeft(), FIVE_DAYS, 600);

  info.status = EnumBattlePassStatus::Finished;
  info.frtime = std::uint32_t(game.now());
  hub.Sync(true).Forget();
  game.Step(3);
  ASSERT_TRUE(hub.FindActive());
  EXPECT_NEAR(hub.FindActive()->SecondsLeft(), FIVE_DAYS, 600);
}

// What is unclaimed comes with the end.
TEST(RemoteSeason, EndsAlsoWhenTheServersHaveForgottenIt) {
  for (const bool is_on_another_device : {false, true}) {
    SCOPED_TRACE(is_on_another_device);
    PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
    game.update = [=](Configs& configs) {
      configs.Get<ProtoBattlePass>("@season/lantern_night").is_individual = false;
      if (is_on_another_device) Preferences::Get().Delete(BattlePassHub::LOCAL_STORAGE_KEY);
    };
    BeginRemoteSeason(game);
    game.gateway.Get<BattlePassService>().seasons.clear();
    game.ExpectError("[BATTLE_PASS] don't find");  // afterwards
    game.Restart(4 * game.DAY);
    game.Step(3);
    const BattlePass* const season = G::self->battle_pass_hub->FindAvailable(7);
    ASSERT_TRUE(season);
    const BattlePassProgress& progress = season->GetProgress();
    for (int i = 0; i < 5 && !progress.HasSeenOutro(); ++i) {
      game.Step(2);
      game.ComeHome();
    }
    EXPECT_TRUE(progress.HasSeenOutro());
  }
}

// A player who is welcomed an hour before the end has more time than the servers say.
TEST(RemoteSeason, StaysWhileThePlayerHasTimeLeft) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.update = [](Configs& configs) { configs.Get<ProtoBattlePass>("@season/lantern_night").is_individual = false; };
  BeginRemoteSeason(game, 3600);
  game.gateway.Get<BattlePassService>().seasons.clear();
  game.Restart(7200);
  game.Step(3);
  ASSERT_TRUE(G::self->battle_pass_hub->FindActive());
  EXPECT_EQ(G::self->battle_pass_hub->FindActive()->Info.id, 7u);
}

// The servers leave the season out of one answer. An own one that waits must not come in between: its welcome would
// take the ticket away.
TEST(RemoteSeason, StaysThoughTheServersForgetItForAMoment) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  std::vector<std::uint32_t>& own_seasons = game.root().conf->Get<ConfSeasons>("@seasons").individual;
  own_seasons = {Configs::ID("@season/post_roads")};
  const BattlePassInfo info = BeginRemoteSeason(game);
  own_seasons.push_back(Configs::ID("@season/honey_fair"));
  BattlePassHub& hub = *G::self->battle_pass_hub;
  for (const bool is_listed : {false, false, true}) {
    game.gateway.Get<BattlePassService>().seasons.assign(is_listed, info);
    hub.Sync(true).Forget();
    game.Step(3);
    ASSERT_TRUE(hub.FindActive());
    EXPECT_EQ(hub.FindActive()->Info.id, info.id);
  }
}

TEST(OwnSeason, GoesOnThoughOneServerHasAWrongClock) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  game.ComeHome();
  const std::uint32_t id = RunSeason().Info.id;
  BattlePassHub& hub = *G::self->battle_pass_hub;
  for (const std::int64_t days_behind : {0, 3, 0}) {
    game.gateway.On<RPC_BATTLE_PASS_SYNC>(
        [&, days_behind](auto& call) { call.rsp.stamp = std::uint32_t(game.gateway.now() - days_behind * game.DAY); });
    hub.Sync(true).Forget();
    game.Step(2);
    ASSERT_TRUE(hub.FindActive());
    EXPECT_EQ(hub.FindActive()->Info.id, id);
  }
}

// The player knows its lesson already, but is to be welcomed once more.
TEST(RemoteSeason, MayComeAgainWhileItsFirstTimeIsStillListed) {
  PlayedGame game({.level = 26, .knows_everything = true});
  FinishOwnSeasons();
  game.ComeHome();
  const std::uint32_t id = Configs::ID("@season/lantern_night");
  G::self->conf->Get<ProtoBattlePass>(id).is_individual = false;
  std::vector<BattlePassInfo> list(2);
  list[0].id = 7;
  list[0].status = EnumBattlePassStatus::Finished;
  list[1].id = 8;
  list[1].status = EnumBattlePassStatus::Active;
  list[0].proto_id = list[1].proto_id = id;
  BattlePassHub& hub = *G::self->battle_pass_hub;
  hub.Update(list);
  ASSERT_TRUE(hub.FindAvailableByProtoId(id));
  EXPECT_TRUE(hub.FindAvailableByProtoId(id)->IsActive());

  ConfAnnouncementSubject subject;
  subject.type = EnumAnnouncementSubjectType::BattlePass;
  subject.proto = id;
  G::self->tutorial->SetTutorialState(hub.FindActive()->GetProto()->tutorial_id, EnumTutorialState::Complete);
  const auto announcement = SeasonRows::Announcement(subject);
  EXPECT_FALSE(announcement->IsAllowed());
  hub.FindActive()->GetProgress().SetSeenIntro(true);
  EXPECT_TRUE(announcement->IsAllowed());
}

TEST(DemoSeason, NeedsNoServers) {
  PlayedGame game({.level = 26, .knows_everything = true, .has_battle_pass = true});
  FinishOwnSeasons();
  game.ComeHome();
  game.root().conf->Get<ProtoBattlePass>("@season/lantern_night").is_individual = false;
  BattlePassSchedule::battle_pass_force_demo = true;
  G::self->battle_pass_hub->Sync(true).Forget();
  const bool comes = game.WaitFor("UIBattlePassIntro", 120);
  BattlePassSchedule::battle_pass_force_demo = false;
  EXPECT_TRUE(comes) << game.OpenWindows();
}

// A season of the servers is over for a player who has begun it only when its time is up, also when they take it away.
TEST(RemoteSeason, HoldsBackNewOwnSeasonsAsLongAsItIsThere) {
  PlayedGame game({.level = 26, .knows_everything = true, .with_server = true, .has_battle_pass = true});
  bool has_new = false;
  game.update = [&](Configs& configs) {
    configs.Get<ProtoBattlePass>("@season/lantern_night").is_individual = false;
    std::vector<std::uint32_t>& own_seasons = configs.Get<ConfSeasons>("@seasons").individual;
    own_seasons = {Configs::ID("@season/post_roads")};
    if (has_new) own_seasons.push_back(Configs::ID("@season/honey_fair"));
  };
  game.update(*game.root().conf);
  BeginRemoteSeason(game);
  has_new = true;
  game.Restart();
  BattlePassHub& hub = *G::self->battle_pass_hub;
  hub.Sync(true).Forget();
  game.Step(3);
  ASSERT_TRUE(hub.FindActive());
  EXPECT_EQ(hub.FindActive()->Info.id, 7u);

  game.inventory().Add(std::uint32_t(EnumStock::M3_LIFE_MAX), 3);  // lent with the ticket
  game.gateway.Get<BattlePassService>().seasons.clear();
  game.ExpectError("[BATTLE_PASS] don't find");  // after its ending
  game.Restart(4 * game.DAY);
  game.Step(5);
  game.ComeHome();  // past the ending
  game.Restart();   // two in a row would be too much
  game.Await<UIBattlePassIntro>(120);
  EXPECT_EQ(G::self->battle_pass_hub->FindActive()->Info.proto_id, Configs::ID("@season/honey_fair"));
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE_MAX), 0);
}

}  // namespace
}  // namespace game
