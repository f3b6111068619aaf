#include <gtest/gtest.h>

#include <algorithm>

#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "minievents/horoscope/ui_mesa_horoscope_side_windows.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_scheduler.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/minievents_test.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events.h"
#include "records/net/mesa_calls.h"
#include "records/net/mesa_info.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "testing/game/with_everything.h"
#include "testing/gateway/mini_events_service.h"
#include "ui/place.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumMesaType;

TEST(MesaUIEventQueue, KeepsItsOrderWhenTheServersHaveSortedIt) {
  using enum EnumMesaUIEvent;
  MesaUIEventQueue queue, restored;
  queue.Add(MesaUIEvent::CreateEvent(Started));
  queue.Add(MesaUIEvent::CreateEvent(DummyReward));
  queue.Insert(1, MesaUIEvent::CreateEvent(MilestoneReached));
  DataGame state;
  queue.Save(state);
  std::ranges::sort(state.mesa_ui_events, {}, &DataMesaUIEvent::id);
  restored.Load(state);
  MesaUIEventQueue::Types order;
  for (const auto& uie : restored.SelectAll(nullptr)) order.push_back(uie->type);
  EXPECT_EQ(order, (MesaUIEventQueue::Types{Started, MilestoneReached, DummyReward}));
}

// A gift that was won before the time was over is still given, once.
TEST(MiniEvents, AGiftThatWaitsOutlivesTheTime) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  const auto jigsaw = [&game]() -> MesaJigsaw& { return *game.root().mesa_manager->Get<MesaJigsaw>(); };
  for (int i = 0; i < 3; ++i) jigsaw().m3_gameplay->TrackVictory();
  game.Restart(jigsaw().GetTimeLeft() + 60);
  game.ComeHome();
  EXPECT_EQ(jigsaw().state, EnumMesaState::FinishedIgnored);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
  game.Restart(60);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
}

// The schedule is unknown, as on a new device that is offline.
TEST(MiniEvents, GoesOnWhileTheScheduleThatEndsItIsUnknown) {
  for (const EnumMesaType type : {EnumMesaType::Jigsaw, EnumMesaType::Serial01TrainTravel23_A}) {
    PlayedGame game(TurnOf(type));
    game.ComeHome();
    MesaBase& mesa = *game.root().mesa_manager->FindById(std::uint32_t(type));
    const_cast<ConfMesa&>(mesa.conf).duration_by_scheduler = true;
    const_cast<ConfMesa&>(mesa.conf).duration = 0;
    MesaInfo entry;
    entry.stime = std::uint32_t(G::GetTimeStamp());
    entry.ftime = entry.stime + PlayedGame::DAY;
    mesa.SyncWithRemote(entry);
    mesa.Start(0);
    mesa.funnel.Track(EnumMesaFunnelEvent::Tutored);
    mesa.SyncWithRemote({});
    game.Step(1);
    EXPECT_TRUE(mesa.IsActive());
    game.MoveCalendar(mesa.GetTimeLeft() + 60);
    game.Step(1);
    EXPECT_FALSE(mesa.IsActive());
  }
}

TEST(MiniEvents, TakeNoMoneyForLivesWhenTheTimeIsOver) {
  PlayedGame game(TurnOf(EnumMesaType::FosterKid));
  game.ComeHome();
  MesaBase& kid = MesaOf(game, EnumMesaType::FosterKid);
  game.inventory().SetTotalAmount(EnumStock::MESA_FK_LIFE, 0);
  kid.ui->ShowMainUI();
  WatchAll(game, kid);
  game.root().idle_mode->ShowMoreLives();
  game.Await<UIMesaAddLives>();
  game.MoveCalendar(kid.GetTimeLeft() + 60);
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIMesaAddLives>()) << game.OpenWindows();
  game.ComeHome();
}

TEST(MiniEvents, OneThatTheServersPlanRunsForAsLongAsTheySay) {
  GameState state = TurnOf(EnumMesaType::Jigsaw);
  state.with_server = true;
  PlayedGame game(state);
  game.ComeHome();
  MesaBase& planned = MesaOf(game, EnumMesaType::Horoscope01Aries22);
  const_cast<ConfMesa&>(planned.conf).duration_by_scheduler = true;
  MesaInfo entry;
  entry.id = 7;
  entry.type = EnumMesaType::Horoscope01Aries22;
  entry.status = EnumMesaStatus::Active;
  entry.stime = std::uint32_t(G::GetTimeStamp());
  entry.ftime = std::uint32_t(G::GetTimeStamp() + PlayedGame::DAY);
  std::vector<MesaInfo>& plan = game.gateway.Get<MiniEventsService>().planned;
  plan = {entry};
  game.Step(25);  // until they are asked
  FinishJigsaw(game, EnumMesaType::Jigsaw);
  game.MoveCalendar(game.HOUR);
  game.Step(1);
  game.ComeHome();
  ASSERT_TRUE(planned.IsActive());
  EXPECT_EQ(planned.schedule_entry_id, entry.id);
  EXPECT_LT(planned.GetTimeLeft(), PlayedGame::DAY - PlayedGame::HOUR);
  planned.ui->ShowMainUI();
  ASSERT_TRUE(game.WaitFor("UIMesaHoroscope"));
  plan.clear();
  game.Step(25);
  EXPECT_TRUE(planned.IsActive()) << "one answer may leave it out";
  entry.status = EnumMesaStatus::Closed;
  plan = {entry};
  EXPECT_TRUE(game.StepUntil([&] { return !planned.IsActive() && game.IsAtHome(); }, 30)) << game.OpenWindows();
}

// Horoscopes share their levels, and the last one's gifts are counted when its ending is shown.
TEST(MiniEvents, TheNextOneWaitsUntilTheEndingWasSeen) {
  PlayedGame game(TurnOf(Horoscope01Aries22));
  game.ComeHome();
  MesaBase& next = MesaOf(game, FosterKid);
  const_cast<ConfMesa&>(next.conf).start_condition = vexa::Reference("minievents", "no_calendar_hangs");
  Win(MesaOf(game, Horoscope01Aries22), 2);
  game.ComeHome();
  game.root().ui_attention->Regen();
  game.MoveCalendar(MesaOf(game, Horoscope01Aries22).GetTimeLeft() + 60);
  game.Await<UIMesaHoroscopeFinish>();
  EXPECT_FALSE(next.IsActive());
  game.ComeHome();
  EXPECT_TRUE(next.IsActive());
}

// Whoever has won the last level comes home from none, and some mini-events have levels of their own.
TEST(MiniEvents, ComeWhenNoLevelIsLeft) {
  GameState state = WithEverything(201);
  state.has_offers = true;
  PlayedGame game(state);
  game.SkipBonusLevels();
  game.ComeHome();
  EXPECT_TRUE(game.StepUntil([&] { return game.root().mesa_manager->CountActive() > 0; }, 10));
}

TEST(MiniEvents, AClockThatWasAYearAheadHoldsNothingUp) {
  for (const bool only_in_the_lesson : {false, true}) {
    PlayedGame game(TurnOf(FosterKid));
    if (only_in_the_lesson) MesaOf(game, FosterKid).Start(0);
    game.MoveCalendar(365 * PlayedGame::DAY);
    game.ComeHome();
    game.inventory().SetTotalAmount(EnumStock::MESA_FK_LIFE, 0);
    game.Step(3);
    game.MoveCalendar(-365 * PlayedGame::DAY);
    game.Restart();
    game.ComeHome();
    const auto& kid = dynamic_cast<MesaBaseM3Sequence&>(MesaOf(game, FosterKid));
    EXPECT_LE(kid.GetTimeLeft(), kid.GetDuration()) << only_in_the_lesson;
    EXPECT_LE(kid.m3_gameplay->GetCooldownLeft(), kid.conf_gameplay.retry_cooldown);
  }
}

// It would bring nothing any more.
TEST(MiniEvents, NoLevelBeginsWhenTheTimeIsOver) {
  for (const EnumMesaType type : {FosterKid, Horoscope01Aries22}) {
    PlayedGame game(TurnOf(type));
    game.ComeHome();
    MesaBase& mesa = MesaOf(game, type);
    PressPlay(game, mesa);
    game.MoveCalendar(mesa.GetTimeLeft() + 60);
    game.Step(3);
    EXPECT_EQ(UI::Find<UIM3LevelDescription>(), nullptr);
    game.ComeHome();
  }
}

// The servers may still list the entry of the last run, before the one of the next.
TEST(MiniEvents, ARunLastsAsLongAsItsOwnEntry) {
  GameState state = TurnOf(Horoscope01Aries22);
  state.with_server = true;
  state.before_start = [](PlayedGame& game) {
    const std::uint32_t now = game.gateway.now(), day = PlayedGame::DAY;
    MesaInfo last, next;
    last.type = next.type = Horoscope01Aries22;
    last.id = 7;
    last.status = EnumMesaStatus::Closed;
    last.stime = now - 5 * day;
    last.ftime = now - 4 * day;
    next.id = 8;
    next.status = EnumMesaStatus::Active;
    next.stime = now;
    next.ftime = now + 9 * day;
    game.gateway.Get<MiniEventsService>().planned = {last, next};
    game.update = [](Configs& configs) {
      configs.Get<ConfMesa>(std::uint32_t(Horoscope01Aries22)).duration_by_scheduler = true;
    };
  };
  PlayedGame game(state);
  game.ComeHome();
  game.Step(60);  // the servers are asked again
  game.ComeHome();
  const MesaBase& horoscope = MesaOf(game, Horoscope01Aries22);
  EXPECT_TRUE(horoscope.IsActive());
  EXPECT_EQ(horoscope.schedule_entry_id, 8u);
  EXPECT_GT(horoscope.GetTimeLeft(), 8 * PlayedGame::DAY);
}

TEST(MiniEvents, OneThatTheServersReplaceMakesWayWithinTheHour) {
  GameState state = TurnOf(Horoscope01Aries22);
  state.with_server = true;
  MesaInfo entry;
  state.before_start = [&entry](PlayedGame& game) {
    entry.id = 7;
    entry.type = Horoscope01Aries22;
    entry.status = EnumMesaStatus::Active;
    entry.stime = std::uint32_t(game.gateway.now());
    entry.ftime = entry.stime + 9 * PlayedGame::DAY;
    game.gateway.Get<MiniEventsService>().planned = {entry};
    game.update = [](Configs& configs) {
      configs.Get<ConfMesa>(std::uint32_t(Horoscope01Aries22)).duration_by_scheduler = true;
    };
  };
  PlayedGame game(state);
  game.ComeHome();
  const MesaBase& horoscope = MesaOf(game, Horoscope01Aries22);
  ASSERT_TRUE(horoscope.IsActive());
  entry.id = 8;
  entry.type = Jigsaw;
  entry.stime += 60;
  game.gateway.Get<MiniEventsService>().planned = {entry};
  game.Step(60);
  EXPECT_TRUE(horoscope.IsActive()) << "one answer may be wrong";
  game.MoveCalendar(game.HOUR);
  game.Step(60);
  EXPECT_FALSE(horoscope.IsActive());
}

// The device's clock is two days ahead of the servers'.
TEST(MiniEvents, APlannedOneBeginsWhenTheServersListIt) {
  GameState state = TurnOf(Horoscope01Aries22);
  state.with_server = true;
  state.prepare = [](PlayedGame& game) {
    const MesaManager& manager = *game.root().mesa_manager;
    for (int i = 0; i < manager.Count(); ++i)
      if (MesaBase& other = *manager.GetAt(i); other.id != std::uint32_t(Horoscope01Aries22)) {
        other.state = EnumMesaState::FinishedComplete;
        other.finish_stamp = std::uint32_t(G::GetTimeStamp() - PlayedGame::HOUR);
      }
  };
  std::vector<MesaInfo> planned;
  state.before_start = [&planned](PlayedGame& game) {
    game.update = [](Configs& configs) {
      configs.Get<ConfMesa>(std::uint32_t(Horoscope01Aries22)).duration_by_scheduler = true;
    };
    game.gateway.On<RPC_MESA_SYNC>([&](RPC_MESA_SYNC& call) {
      call.rsp.stamp = std::uint32_t(game.gateway.now() - 2 * PlayedGame::DAY);
      call.rsp.available = planned;
    });
  };
  PlayedGame game(state);
  const MesaBase& horoscope = MesaOf(game, Horoscope01Aries22);
  EXPECT_EQ(horoscope.state, EnumMesaState::Inactive);
  MesaInfo& entry = planned.emplace_back();
  entry.id = 8;
  entry.type = Horoscope01Aries22;
  entry.status = EnumMesaStatus::Active;
  entry.stime = std::uint32_t(game.gateway.now() - 2 * PlayedGame::DAY);
  entry.ftime = entry.stime + PlayedGame::DAY;
  game.Step(60);
  game.ComeHome();
  EXPECT_TRUE(horoscope.IsActive());
  EXPECT_EQ(horoscope.schedule_entry_id, 8u);
}

TEST(MiniEvents, APlannedOneDoesNotBeginAfterItsEnd) {
  PlayedGame game(TurnOf(Horoscope01Aries22));
  game.update = [](Configs& configs) {
    configs.Get<ConfMesa>(std::uint32_t(Horoscope01Aries22)).duration_by_scheduler = true;
  };
  ASSERT_TRUE(game.WaitFor("UIMesaHoroscopeStart"));
  MesaInfo entry;
  entry.id = 8;
  entry.type = Horoscope01Aries22;
  entry.status = EnumMesaStatus::Active;
  entry.stime = std::uint32_t(G::GetTimeStamp());
  entry.ftime = std::uint32_t(G::GetTimeStamp() + PlayedGame::DAY);
  game.root().mesa_manager->scheduler->available = {entry};
  game.windows_seen.clear();
  game.Restart(2 * PlayedGame::DAY);
  game.ComeHome();
  EXPECT_EQ(MesaOf(game, Horoscope01Aries22).state, EnumMesaState::FinishedIgnored);
  EXPECT_FALSE(game.windows_seen.contains("UIMesaHoroscopeStart"));
}

// The first gift takes three wins.
TEST(MiniEvents, AfterTheEndALossOnlyCostsTheGiftThatWasNext) {
  struct Way {
    EnumMesaType type;
    int wins;
    const char* warning;
    bool is_shown;
  };
  for (const Way& way :
       {Way{Jigsaw, 1, "failed_bubble_puzzle_pillow", false}, Way{Jigsaw, 2, "failed_bubble_puzzle_pillow", true},
        Way{Serial01TrainTravel23_A, 2, "failed_bubble_train", false},
        Way{Serial01TrainTravel23_A, 3, "failed_bubble_train", true}}) {
    PlayedGame game(TurnOf(way.type));
    game.ComeHome();
    MesaBase& mesa = MesaOf(game, way.type);
    Win(mesa, way.wins);
    mesa.hub.ui_events.RemoveAllRelated(mesa);
    game.OpenLevel();
    game.MoveCalendar(mesa.GetTimeLeft() + 60);
    game.MakeMove();
    game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
    UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
    game.Await<UIM3LossBuyMoves>();
    game.Press("close_btn");
    game.Step(2);
    EXPECT_EQ(game.IsShown(way.warning), way.is_shown) << way.warning << " after " << way.wins << game.OpenWindows();
  }
}

// What was open before the end would go on to promise more.
TEST(MiniEvents, NothingIsPromisedAfterTheEnd) {
  struct Promise {
    EnumMesaType type;
    const char* window;
    void (*open)(PlayedGame& game, MesaBase& mesa);
  };
  const auto look_into_the_case = [](PlayedGame& game, MesaBase& mesa) {
    ShowAll(game, mesa);
    game.Press("case_btn");
  };
  const auto get_lives = [](PlayedGame&, MesaBase& mesa) { dynamic_cast<IMesaUIM3&>(*mesa.ui).ShowLivesRestored(); };
  for (const Promise& of : {Promise{Serial01TrainTravel23_A, "UIMesaSerialCumulativeRewards", look_into_the_case},
                            Promise{FosterKid, "UIMesaFosterKidLivesRestored", get_lives}}) {
    PlayedGame game(TurnOf(of.type));
    game.ComeHome();
    of.open(game, MesaOf(game, of.type));
    ASSERT_TRUE(game.WaitFor(of.window)) << game.OpenWindows();
    game.MoveCalendar(MesaOf(game, of.type).GetTimeLeft() + 60);
    game.Step(3);
    EXPECT_EQ(UI::Find(WindowClass::Named(of.window)), nullptr) << of.window;
    game.ComeHome();
  }
}

}  // namespace
}  // namespace game
