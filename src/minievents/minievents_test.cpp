// Mini-events as players meet them: on the real game, from their beginning to the next one.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "account/profile/ui_edit_player_profile.h"
#include "assets/asset_loading.h"
#include "assets/files/ext_files.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/device/preferences.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "match3/view/ui_m3.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/advent/ui_mesa_advent_rewards.h"
#include "minievents/advent/ui_mesa_advent_side_windows.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/horoscope/ui_mesa_horoscope.h"
#include "minievents/horoscope/ui_mesa_horoscope_side_windows.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"
#include "minievents/mesa_idle_ui_helper.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "net/server_api.h"
#include "progression/inventory/limits.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"
#include "records/events/kinds_enums.h"
#include "records/match3/failed_bubble.h"
#include "records/match3/sequences.h"
#include "records/minievents/mini_events.h"
#include "records/progression/dress_dummies.h"
#include "records/progression/items.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/gateway/mini_events_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/widgets/ui_tooltip.h"
#include "ui/windows/ui_attention.h"
#include "ui/windows/ui_meta.h"
#include "world/festival/festive_decor_state.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/tasks/feature_reminders.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/scene/world_scene_context.h"
#include "world/wardrobe/equipment_manager.h"
#include "world/wardrobe/wardrobe.h"

namespace game {
namespace {

struct Run {
  EnumMesaType type;
  const char* play;  // the button of its window that leads to a level of its own; none: it follows the story's
  std::int64_t rainbows;
  const char* avatar;
};

void PrintTo(const Run& run, std::ostream* out) {
  *out << std::uint32_t(run.type);
}

// TurnOf prepares a game in which all mini-events that come before this one in the list are over.
GameState TurnOf(EnumMesaType type) {
  const auto prepare = [type](PlayedGame& game) {
    const MesaManager& manager = *game.root().mesa_manager;
    for (int i = 0; manager.GetAt(i)->id != std::uint32_t(type); ++i) {
      manager.GetAt(i)->state = EnumMesaState::FinishedComplete;
      manager.GetAt(i)->finish_stamp = std::uint32_t(G::GetTimeStamp() - PlayedGame::HOUR);
    }
  };
  // The calendar, which follows the nestling, waits for the seasons.
  const int level = type == EnumMesaType::Nestling21 || type == EnumMesaType::Advent01Christmas23 ? 24 : 15;
  return {.level = level, .knows_everything = true, .has_mini_events = true, .prepare = prepare};
}

void WatchAll(PlayedGame& game, MesaBase& mesa) {
  static const MesaUIEventQueue::Types SHOWN_THERE{
      EnumMesaUIEvent::M3RewardsIntroMain, EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::M3LivesChanged,
      EnumMesaUIEvent::MilestoneReached,   EnumMesaUIEvent::RewardUnlocked,  EnumMesaUIEvent::DummyReward};
  const auto is_seen = [&] { return mesa.hub.ui_events.Count(&mesa, &SHOWN_THERE) == 0; };
  for (int i = 0; !game.StepUntil(is_seen, 3); ++i) {
    game.Require(i < 40, "There is no end to it");
    if (UI::input_enabled()) game.TapAnything();
  }
  game.Step(1);
}

void ShowAll(PlayedGame& game, MesaBase& mesa) {
  mesa.ui->ShowMainUI();
  WatchAll(game, mesa);
}

struct EachMiniEvent : testing::TestWithParam<Run> {
  EachMiniEvent() {
    game.SkipBonusLevels();
    game.ComeHome();
  }

  const MesaManager& manager() const { return *game.root().mesa_manager; }
  MesaBase& mesa() const { return *manager().FindById(std::uint32_t(GetParam().type)); }
  void ExpectTheNextRuns() {
    game.MoveCalendar(game.HOUR);
    game.Step(1);
    game.ComeHome();
    for (int i = 0; i + 1 < manager().Count(); ++i)
      if (manager().GetAt(i) == &mesa()) {
        EXPECT_TRUE(manager().GetAt(i + 1)->IsActive()) << "the next one";
      }
  }
  bool HasWon() const {
    static const MesaUIEventQueue::Types GIFTS{EnumMesaUIEvent::MilestoneReached, EnumMesaUIEvent::Finished,
                                               EnumMesaUIEvent::ApplyCumulativeRewards};
    return mesa().hub.ui_events.Count(&mesa(), &GIFTS) > 0;
  }
  void OpenStep() {
    if (!GetParam().play) return game.OpenLevel();
    ShowAll(game, mesa());
    const auto leads_on = [] { return UI::Find<UIM3LevelDescription>() != nullptr; };
    for (int i = 0; i < 3 && !game.StepUntil(leads_on, 2); ++i) game.Press(GetParam().play, 20);  // past a tooltip
    game.EnterLevel();
  }
  void WinStep() {
    OpenStep();
    game.WinOpenLevel();
  }

  PlayedGame game{TurnOf(GetParam().type)};
};

// The game is killed whenever something was won and not shown yet.
TEST_P(EachMiniEvent, GivesEverythingOnceAndMakesWayForTheNext) {
  ASSERT_TRUE(mesa().IsActive());
  const std::int64_t rainbows = game.Has(EnumStock::M3_BOOSTER_RAINBOW);
  for (int step = 0; mesa().IsActive() && step < 25; ++step) {
    WinStep();
    if (HasWon()) game.Kill();
    game.SkipBonusLevels();
    game.ComeHome();
  }
  EXPECT_EQ(mesa().state, EnumMesaState::FinishedComplete);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), rainbows + GetParam().rainbows);
  if (GetParam().avatar) {
    EXPECT_EQ(game.inventory().GetTotalAmount(game.root().conf->ValidID(GetParam().avatar)), 1);
  }
  ExpectTheNextRuns();
}

TEST_P(EachMiniEvent, EndsWithItsTimeAndMakesWayForTheNext) {
  WinStep();
  game.Restart(mesa().GetTimeLeft() + 60);
  game.ComeHome();
  EXPECT_EQ(mesa().state, EnumMesaState::FinishedIgnored);
  ExpectTheNextRuns();
}

TEST_P(EachMiniEvent, MayEndDuringALevel) {
  OpenStep();
  game.MoveCalendar(mesa().GetTimeLeft() + 60);
  game.Step(5);
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_EQ(mesa().state, EnumMesaState::FinishedIgnored);
  ExpectTheNextRuns();
}

INSTANTIATE_TEST_SUITE_P(All, EachMiniEvent,
                         testing::Values(Run{EnumMesaType::Jigsaw, nullptr, 2, nullptr},
                                         Run{EnumMesaType::Horoscope01Aries22, "green_btn", 2, "@item/avatar/aries"},
                                         Run{EnumMesaType::Serial01TrainTravel23_A, nullptr, 1, "@item/avatar/train"},
                                         Run{EnumMesaType::FosterKid, "play_btn", 2, nullptr},
                                         Run{EnumMesaType::Nestling21, "play_btn", 2, nullptr},
                                         Run{EnumMesaType::PersianRug22, nullptr, 3, "@item/avatar/rug"},
                                         Run{EnumMesaType::Sculpture, nullptr, 2, nullptr},
                                         Run{EnumMesaType::Fireworks22, nullptr, 2, nullptr},
                                         Run{EnumMesaType::ChristmasWreath22, nullptr, 3,
                                             "@item/festive/wreath_winter"}));

// A HUD that came back before would lie over it.
TEST(Jigsaw, ShowsItsEndingBeforeTheHouseGoesOn) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  bool goes_on = false;
  game.root().mesa_manager->FindById(std::uint32_t(EnumMesaType::Jigsaw))->ui->ShowFinishConfirmation(true, [&] {
    goes_on = true;
  });
  ASSERT_TRUE(game.WaitFor("UIMesaJigsawLocationPillow"));
  EXPECT_FALSE(goes_on);
  game.ComeHome();
  EXPECT_TRUE(goes_on);
}

// Lesson is for players who don't follow the lesson, but go away.
struct Lesson : testing::TestWithParam<EnumMesaType> {};
TEST_P(Lesson, EndsAndLeavesThePlayerInTheHouse) {
  GameState state = TurnOf(GetParam());
  state.knows_everything = false;
  PlayedGame game(state);
  game.ComeHome();
  EXPECT_TRUE(game.root().mesa_manager->FindById(std::uint32_t(GetParam()))->IsTutored());
}
INSTANTIATE_TEST_SUITE_P(All, Lesson,
                         testing::Values(EnumMesaType::Jigsaw, EnumMesaType::Horoscope01Aries22,
                                         EnumMesaType::Serial01TrainTravel23_A, EnumMesaType::FosterKid,
                                         EnumMesaType::Nestling21, EnumMesaType::Advent01Christmas23,
                                         EnumMesaType::PersianRug22, EnumMesaType::Cake21,
                                         EnumMesaType::CuisineItalia23));

TEST(TrainLesson, ShowsTheTrain) {
  GameState state = TurnOf(EnumMesaType::Serial01TrainTravel23_A);
  state.knows_everything = false;
  PlayedGame game(state);
  ASSERT_TRUE(game.WaitFor("UIMesaSerialWelcome"));
  game.Press("green_btn");
  EXPECT_TRUE(game.WaitFor("UIMesaSerial", 10)) << game.OpenWindows();
}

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

// The calendar's lesson still waits for its window then.
TEST(CalendarLesson, IsOverForWhoGoesToALevelInstead) {
  GameState state = TurnOf(EnumMesaType::Advent01Christmas23);
  state.knows_everything = false;
  PlayedGame game(state);
  ASSERT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITutorialBubble>(); })) << game.OpenWindows();
  MesaUIEventQueue& events = game.root().mesa_manager->ui_events;
  const MesaBase& calendar = *game.root().mesa_manager->FindById(std::uint32_t(EnumMesaType::Advent01Christmas23));
  events.Insert(0, std::make_shared<MesaUIEventM3LivesChanged>(calendar));  // waits for a window
  game.Press("continue_btn");
  game.Press("play_btn");
  game.EnterLevel();
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_TRUE(calendar.IsTutored());
  EXPECT_TRUE(events.Has<MesaUIEventM3LivesChanged>(calendar)) << "the lesson is over, nothing else";
  EXPECT_FALSE(game.root().idle_mode->mesa_ui_helper->busy) << "it would keep all else from the player";
}

// GuidedLesson is for players who follow the lesson: they read the rules, and are then shown the gifts.
struct GuidedLesson : testing::TestWithParam<std::pair<EnumMesaType, const char*>> {};
TEST_P(GuidedLesson, OpensTheRulesAndThenShowsTheGifts) {
  GameState state = TurnOf(GetParam().first);
  state.knows_everything = false;
  PlayedGame game(state);
  ASSERT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITutorialBubble>(); })) << game.OpenWindows();
  game.Press(GetParam().second);
  MesaBase& mesa = *game.root().mesa_manager->FindById(std::uint32_t(GetParam().first));
  ASSERT_TRUE(
      game.WaitFor(GetParam().first == EnumMesaType::FosterKid ? "UIMesaFosterKidGuide" : "UIMesaNestlingGuide"))
      << game.OpenWindows();
  game.Press("continue_btn");
  static const MesaUIEventQueue::Types GIFTS{EnumMesaUIEvent::M3RewardsIntroMain};
  EXPECT_TRUE(game.StepUntil([&] { return mesa.hub.ui_events.Count(&mesa, &GIFTS) == 0; }, 20));
  EXPECT_TRUE(mesa.IsTutored());
  game.Press("play_btn");
  EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIM3LevelDescription>() != nullptr; }, 5)) << game.OpenWindows();
}
INSTANTIATE_TEST_SUITE_P(All, GuidedLesson,
                         testing::Values(std::pair{EnumMesaType::FosterKid, "event_baby_btn"},
                                         std::pair{EnumMesaType::Nestling21, "event_btn"}));

// Plays a jigsaw's last step, and comes home past all there is to see.
void FinishJigsaw(PlayedGame& game, EnumMesaType type) {
  game.ComeHome();
  auto& jigsaw = dynamic_cast<MesaJigsaw&>(*game.root().mesa_manager->FindById(std::uint32_t(type)));
  while (jigsaw.gameplay->GetProgressCurrent() < jigsaw.gameplay->GetProgressMax()) jigsaw.m3_gameplay->TrackVictory();
  EXPECT_TRUE(game.StepUntil([&] { return !jigsaw.IsActive(); }, 10));
  game.ComeHome();
  game.Step(2);
}

// The window before a level gives way to the picture, and comes back.
TEST(MiniEvents, ACardBeforeALevelLeadsToTheJigsaw) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  game.root().idle_mode->PlayM3MainSequence();
  auto& start = game.Await<UIM3LevelDescription>();
  EXPECT_TRUE(start.Part("cards_right_layout/card_event_anchor").As<Animator>().IsIn("opened"));
  game.Press("card_event_anchor/card_anim/card02");
  ASSERT_TRUE(game.WaitFor("UIMesaJigsawPillow")) << game.OpenWindows();
  game.Press("continue_btn");
  game.Await<UIM3LevelDescription>();
}

// A win there doesn't count for it.
TEST(MiniEvents, ABonusLevelHasNoCardOfTheJigsaw) {
  GameState state = TurnOf(EnumMesaType::Jigsaw);
  state.level = 31;
  PlayedGame game(state);
  game.ComeHome();
  ASSERT_TRUE(game.root().mesa_manager->Get<MesaJigsaw>()->IsActive());
  game.Press("play_btn");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescriptionBonus")) << game.OpenWindows();
  EXPECT_FALSE(UI::Find<UIM3LevelDescription>()->Part("cards_right_layout/card_event_anchor")->IsActive());
}

TEST(MiniEvents, AFinishedWreathHangsOnItsWall) {
  PlayedGame game(TurnOf(EnumMesaType::ChristmasWreath22));
  FinishJigsaw(game, EnumMesaType::ChristmasWreath22);
  const ProtoFestiveDecor* const decor = FestiveDecorState::GetSelectedDecor(EnumFestiveDecorSlot::BallroomWall01);
  ASSERT_NE(decor, nullptr);
  EXPECT_EQ(decor->id, game.root().conf->ValidID("@item/festive/wreath_winter"));
}

TEST(MiniEvents, AFinishedSculptureStaysInTheYard) {
  PlayedGame game(TurnOf(EnumMesaType::Sculpture));
  const auto stands = [&game] {
    const SceneObject* const lion =
        game.root().location_context->current_location()->Owner().Find("visual(Clone)/backyard/lion");
    return lion && lion->IsActive() && lion->Get<LocationObject>()->state == 1;
  };
  game.ComeHome();
  EXPECT_FALSE(stands());
  FinishJigsaw(game, EnumMesaType::Sculpture);
  EXPECT_TRUE(stands());
  game.Restart();
  game.ComeHome();
  EXPECT_TRUE(stands());
}

TEST(MiniEvents, ASculptureThatWasFinishedFromTheTheatreStandsInTheYard) {
  PlayedGame game(TurnOf(EnumMesaType::Sculpture));
  game.ComeHome();
  const auto go_to = [&game](const char* scene) {
    game.root().idle_mode->SetupForCutscene(Configs::ID(scene));
    game.root().idle_mode->LocationGoBackToTheatre();
    game.ComeHome();
  };
  go_to("@cutscenes/theatre/rehearsal");
  FinishJigsaw(game, EnumMesaType::Sculpture);
  go_to("@cutscenes/sorting_room/map");
  const SceneObject* const lion =
      game.root().location_context->current_location()->FindObject("visual(Clone)/backyard/lion");
  ASSERT_TRUE(lion);
  EXPECT_TRUE(lion->IsActive());
  EXPECT_EQ(lion->Get<LocationObject>()->state, 1);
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

// Both things are for players who lack the first one.
TEST(MiniEvents, AGiftIsGivenAsItWasShown) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  MesaJigsaw& jigsaw = *game.root().mesa_manager->Get<MesaJigsaw>();
  std::vector<ItemAmount>& gift = const_cast<ConfMesa&>(jigsaw.conf).milestones[0].reward;
  const std::uint32_t uniform = Configs::ID("@item/dress/rire/postmistress");
  gift = {IInventory::MakeItem(uniform, 1), IInventory::MakeItem(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), 1)};
  for (ItemAmount& item : gift) item.condition = vexa::Reference("battle_pass", "lacks_uniform");
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  for (int i = 0; i < 3; ++i) jigsaw.m3_gameplay->TrackVictory();
  ShowAll(game, jigsaw);
  EXPECT_EQ(game.inventory().GetTotalAmount(uniform), 1);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
}

// The first dress that a station hands out changes for whom the others are.
TEST(MiniEvents, AStationHandsOutWhatItHasShown) {
  PlayedGame game(TurnOf(EnumMesaType::Serial01TrainTravel23_A));
  game.ComeHome();
  MesaSerial& train = *game.root().mesa_manager->Get<MesaSerial>();
  ItemAmount uniform = IInventory::MakeItem(Configs::ID("@item/dress/rire/postmistress"), 1);
  uniform.condition = vexa::Reference("battle_pass", "lacks_uniform");
  for (const ConfMesaM3CheckpointsReward& step : train.m3_gameplay->GetRewards())
    const_cast<ConfMesaM3CheckpointsReward&>(step).reward = {uniform};
  const auto waiting = [&] { return train.hub.ui_events.SelectAll<MesaUIEventApplyCumulativeRewards>(train); };
  for (int i = 0; i < 10 && waiting().empty(); ++i) train.m3_gameplay->TrackVictory();
  ASSERT_FALSE(waiting().empty());
  const auto station = waiting().front();
  const SettledItems shown = train.m3_gameplay->PickHandOut(*station);
  train.m3_gameplay->HandOut(*station);
  EXPECT_GT(shown.size(), 1u);
  EXPECT_EQ(game.inventory().GetTotalAmount(uniform.proto_id), std::ssize(shown));
}

// The schedule is unknown, as on a new device that is offline.
TEST(MiniEvents, GoesOnWhileTheScheduleThatEndsItIsUnknown) {
  for (const EnumMesaType type : {EnumMesaType::Jigsaw, EnumMesaType::Serial01TrainTravel23_A}) {
    PlayedGame game(TurnOf(type));
    game.ComeHome();
    MesaBase& mesa = *game.root().mesa_manager->FindById(std::uint32_t(type));
    const_cast<ConfMesa&>(mesa.conf).duration_by_scheduler = true;
    const_cast<ConfMesa&>(mesa.conf).duration = 0;
    mesa.info.stime = std::uint32_t(G::GetTimeStamp());
    mesa.info.ftime = mesa.info.stime + PlayedGame::DAY;
    mesa.Start(0);
    mesa.funnel.Track(EnumMesaFunnelEvent::Tutored);
    mesa.info = {};
    game.Step(1);
    EXPECT_TRUE(mesa.IsActive());
    game.MoveCalendar(mesa.GetTimeLeft() + 60);
    game.Step(1);
    EXPECT_FALSE(mesa.IsActive());
  }
}

TEST(MiniEvents, AJigsawLosesWhatWasWonSinceTheLastGift) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  for (int i = 0; i < 4; ++i) game.WinLevel();
  game.LoseLevel();
  EXPECT_EQ(game.root().mesa_manager->Get<MesaJigsaw>()->gameplay->GetProgressCurrent(), 3);
}

TEST(MiniEvents, AJigsawPassesOverNoBonusLevel) {
  PlayedGame game({.level = 31, .knows_everything = true});
  FindVisit("jigsaw_half").lead(game);
  game.Press("btn_container/green_btn");
  game.EnterLevel();
  EXPECT_TRUE(game.mode().current_game->IsBonusLevel());
}

TEST(MiniEvents, WhoLacksBallsIsSentToPlay) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  game.inventory().SetTotalAmount(advent.m3_gameplay->GetShopCurrency(), 0);
  ShowAll(game, advent);
  game.Press("items_group_01/01/buy_btn");
  ASSERT_TRUE(game.WaitFor("UIMesaAdventNotEnoughCurrency")) << game.OpenWindows();
  game.Press("green_btn");
  EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIM3LevelDescription>() != nullptr; }, 5)) << game.OpenWindows();
}

TEST(MiniEvents, ATrainArrivesAlsoWhenAnUpdateHasShortenedItsWay) {
  for (const int steps_beyond : {0, 2}) {
    PlayedGame game(TurnOf(EnumMesaType::Serial01TrainTravel23_A));
    game.WinLevel();
    game.ComeHome();
    MesaBase& train = *game.root().mesa_manager->FindById(std::uint32_t(EnumMesaType::Serial01TrainTravel23_A));
    DataMesaState saved = train.Save();
    ASSERT_NE(saved.milestones_mask, 0);
    saved.current_progress = train.gameplay->GetProgressMax() + steps_beyond;
    train.Load(saved);
    game.WinLevel();
    game.ComeHome();
    EXPECT_EQ(game.inventory().GetTotalAmount(Configs::ID("@item/avatar/train")), 1) << steps_beyond;
  }
}

TEST(MiniEvents, AnAdventWithoutPlaceForItsButtonHasNone) {
  const ConfMesaPaths none;
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.root().mesa_manager->Get<MesaAdvent>()->paths = &none;
  game.WinLevel();
  game.ComeHome();
  EXPECT_EQ(game.OpenWindows().find("UIMesa"), std::string::npos);
}

TEST(MiniEvents, ADressThatIsPaidForIsSewnAtTheLatestAtTheEnd) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  for (const std::int32_t part : {0, 2, 4}) advent.m3_gameplay->Purchase(part);
  advent.ui->ShowMainUI();  // it begins to show them
  game.MoveCalendar(advent.GetTimeLeft() + 60);
  game.Step(5);
  game.ComeHome();
  EXPECT_EQ(advent.state, EnumMesaState::FinishedIgnored);
  EXPECT_EQ(game.inventory().GetTotalAmount(game.root().conf->ValidID("@item/dress/rire/winter")), 1);
}

// The skirt is sewn from two pieces, and the dummy shows three parts.
TEST(MiniEvents, ADressMayHaveMorePartsThanItsDummyShows) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  auto& dummy = const_cast<ConfCraftClothesDummy&>(advent.m3_gameplay->GetDummyConf());
  dummy.craft_recipe[2].amount = 2;
  dummy.craft_elements.push_back(dummy.craft_elements[2]);
  dummy.craft_elements[3].id = 4;
  dummy.craft_elements[3].recipe.amount = 2;
  const_cast<ConfMesaGameplayAdventShopItem&>(advent.m3_gameplay->GetShopItems()[1]) =
      advent.m3_gameplay->GetShopItems()[4];
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  ShowAll(game, advent);
  for (const std::int32_t part : {0, 1, 2, 4}) {
    advent.m3_gameplay->Purchase(part);
    WatchAll(game, advent);
  }
  EXPECT_EQ(game.inventory().GetTotalAmount(game.root().conf->ValidID("@item/dress/rire/winter")), 1);
}

// The horoscope's series may have come to an end for the player.
TEST(MiniEvents, AHoroscopeWithoutLevelsForThePlayerGivesWay) {
  PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
  auto& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
  dynamic_cast<ConfMesaGameplayM3Accumulation&>(*game.root().conf->Get<ConfMesa>(horoscope.id).gameplay)
      .level_sequences.pop_back();
  game.inventory().Add(G::self->conf->ValidID("@item/mesa/horoscopes"), 1);
  const auto& manager = *game.root().mesa_manager;
  EXPECT_TRUE(game.StepUntil([&] { return manager.CountActive() > 0; }, 60));
  EXPECT_FALSE(horoscope.IsActive());
}

TEST(MiniEvents, ALevelWithOneTryPromisesAnAvatarIfThereIsOne) {
  for (const bool has_avatar : {true, false}) {
    PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
    game.ComeHome();
    auto& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
    auto& conf = dynamic_cast<ConfMesaGameplayM3Accumulation&>(*horoscope.conf.gameplay);
    if (!has_avatar) conf.final_rewards.clear();
    horoscope.m3_gameplay->level_sequence().SetLevel(conf.disposable_levels.front() - 1);
    horoscope.hub.ui_events.RemoveAllRelated(horoscope);
    G::self->idle_mode->PlayM3(horoscope.m3_gameplay->level_sequence());
    game.EnterLevel();
    const Place hint = game.Await<UIM3>().Part(
        "ui_safe_area/goals_panel_anchor/goals_panel_anim/goals_panel/extra_reward_plate/tooltip_text_pink");
    const std::string& text = hint->Get<UITooltip>()->text->text;
    EXPECT_EQ(text.find("аватар") != std::string::npos, has_avatar) << text;
  }
}

TEST(MiniEvents, TheHoroscopeShowsAllThatItGives) {
  for (const bool has_more_than_places : {false, true}) {
    PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
    game.ComeHome();
    MesaHoroscope& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
    auto& levels = dynamic_cast<ConfMesaGameplayM3Accumulation&>(*horoscope.conf.gameplay).level_rewards;
    if (has_more_than_places) levels[1].reward[0].proto_id = std::uint32_t(EnumStock::M3_BOOSTER_SLEDGEHAMMER);
    levels[0].reward.insert(levels[0].reward.begin(), IInventory::MakeItem(0, 1));  // an update has removed it
    EXPECT_EQ(horoscope.m3_gameplay->GetFirstLevelReward(levels[0].id).size(), 1u);
    DataMesaState row = horoscope.Save();
    row.levels_mask = 0b111;  // those with one try are won
    horoscope.gameplay->Load(row);
    horoscope.m3_gameplay->level_sequence().SetLevel(horoscope.gameplay->GetProgressMax());
    const Place box = game.Await<UIMesaHoroscopeFinish>().Owner(), layouts = box["content/reward_layouts"];
    EXPECT_EQ(box["content/avatar_container"]->ChildCount(), 1) << "the avatar, which the player has by now";
    std::size_t shown = 0;
    for (int i = 0; i < layouts->ChildCount(); ++i)
      for (int slot = 0; slot < layouts->Child(i).ChildCount(); ++slot)
        shown += Place(layouts->Child(i).Child(slot))["reward_01"]->IsActive();
    EXPECT_EQ(shown, horoscope.m3_gameplay->GetSummaryCollectedRewards().size());
  }
}

TEST(MiniEvents, TheCalendarOpensDayByDayAndSewsItsDress) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  const auto advent = [&game]() -> MesaAdvent& { return *game.root().mesa_manager->Get<MesaAdvent>(); };
  ASSERT_TRUE(advent().IsActive());
  game.inventory().Add(advent().m3_gameplay->GetShopCurrency(), 30);
  for (int day = 0; day < 7 && advent().IsActive(); ++day) {
    ShowAll(game, advent());
    for (std::int32_t i = 0; i < std::ssize(advent().m3_gameplay->GetShopItems()); ++i) {
      if (!advent().m3_gameplay->IsRewardUnlocked(i) || advent().m3_gameplay->IsRewardPurchased(i)) continue;
      game.Press(Format("items_group_{0:00}/{1:00}/buy_btn", {i / 4 + 1, i % 4 + 1}));
      EXPECT_TRUE(advent().m3_gameplay->IsRewardPurchased(i)) << "day " << i + 1;
      WatchAll(game, advent());
    }
    game.Restart(PlayedGame::DAY);
    game.ComeHome();
  }
  EXPECT_EQ(advent().state, EnumMesaState::FinishedComplete);
  for (const char* item : {"@item/dress/rire/winter", "@item/avatar/advent"})
    EXPECT_EQ(game.inventory().GetTotalAmount(game.root().conf->ValidID(item)), 1) << item;
  G& g = game.root();
  const WardrobeCollection dresses(*g.conf, *g.items_history, *g.equipment_manager, std::uint32_t(EnumCharacter::Rire));
  EXPECT_EQ(dresses.GetItemAt(0).item.proto_id, g.conf->ValidID("@item/dress/rire/winter")) << "she can wear it";
}

// The dress comes last, and is not to be missed by who leaves before it.
TEST(MiniEvents, AnImpatientPlayerSeesTheDressOfTheCalendar) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  MesaAdvent& advent = *game.root().mesa_manager->Get<MesaAdvent>();
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  for (const int day : {0, 1, 2, 3, 5, 6}) advent.m3_gameplay->Purchase(day);
  advent.m3_gameplay->SewPaidDress();
  advent.hub.ui_events.RemoveAllRelated(advent);
  advent.m3_gameplay->Purchase(4);
  advent.ui->ShowMainUI();
  game.Await<UIMesaAdventReward>();
  game.Press("continue_btn");
  game.StepUntil([] { return !UI::Exists<UIMesaAdventReward>(); });
  game.StepUntil([] { return UI::input_enabled(); });
  UI::HandleAndroidBackButton();
  EXPECT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UIMesaAdventClothesReward>(); }));
  game.ComeHome();
  EXPECT_FALSE(advent.IsActive());
}

// SecondTurnOf prepares a game in which all mini-events have been there once, and this is the only one whose rest is
// over.
GameState SecondTurnOf(EnumMesaType type) {
  GameState state = TurnOf(type);
  state.prepare = [type](PlayedGame& game) {
    for (MesaBase* mesa : game.root().mesa_manager->GetAll<MesaBase>()) {
      mesa->state = EnumMesaState::FinishedComplete;
      const std::int64_t rest = mesa->id == std::uint32_t(type) ? 4 * PlayedGame::DAY : PlayedGame::HOUR;
      mesa->finish_stamp = std::uint32_t(G::GetTimeStamp() - rest);
    }
  };
  return state;
}

struct SecondRound : testing::TestWithParam<EnumMesaType> {};
TEST_P(SecondRound, BeginsAnew) {
  PlayedGame game(SecondTurnOf(GetParam()));
  MesaBase& mesa = *game.root().mesa_manager->FindById(std::uint32_t(GetParam()));
  for (int day = 0; day < 70 && !mesa.IsActive(); ++day) {
    game.MoveCalendar(game.DAY);
    for (MesaBase* other : game.root().mesa_manager->GetAll<MesaBase>())
      if (other != &mesa) other->finish_stamp += std::uint32_t(game.DAY);  // they rest on
    game.Step(0.5f);
  }
  game.ComeHome();
  EXPECT_TRUE(mesa.IsActive());
  EXPECT_TRUE(mesa.IsTutored());
  EXPECT_EQ(mesa.gameplay->GetProgressCurrent(), 0);
  mesa.ui->ShowMainUI();
  game.Step(3);
  game.ComeHome();
  game.Restart(mesa.GetTimeLeft() + 60);
  game.ComeHome();
  EXPECT_FALSE(game.root().mesa_manager->FindById(std::uint32_t(GetParam()))->IsActive());
}
INSTANTIATE_TEST_SUITE_P(All, SecondRound,
                         testing::Values(EnumMesaType::Jigsaw, EnumMesaType::Horoscope01Aries22,
                                         EnumMesaType::Serial01TrainTravel23_A, EnumMesaType::FosterKid,
                                         EnumMesaType::Nestling21, EnumMesaType::Advent01Christmas23,
                                         EnumMesaType::PersianRug22));

MesaBase& MesaOf(PlayedGame& game, EnumMesaType type) {
  return *game.root().mesa_manager->FindById(std::uint32_t(type));
}

// WithoutContent acts as if its content were missing: whoever asks for its window is offered the download instead.
struct WithoutContent final : MesaUIBase {
  using MesaUIBase::MesaUIBase;
  bool ShowMainUI() override {
    ++asked;
    return false;
  }
  void ShowMilestoneUI(std::int32_t, std::optional<Vec3>, Action) override {}
  void ShowFinishConfirmation(bool, Action done) override { done(); }
  const WindowClass* GetMainUIType() const override { return &WindowClass::Named("UIMesaJigsawPillow"); }

  int asked = 0;
};

TEST(MissingContent, LeavesThePlayerInTheHouse) {
  PlayedGame game(TurnOf(EnumMesaType::FosterKid));
  game.ComeHome();
  MesaBase& kid = MesaOf(game, EnumMesaType::FosterKid);
  kid.ui->ShowMainUI();
  WatchAll(game, kid);
  game.Press("play_btn", 20);
  game.EnterLevel();
  kid.ui = std::make_unique<WithoutContent>(kid);
  game.WinOpenLevel();
  EXPECT_TRUE(game.StepUntil([&] { return game.IsAtHome(); }, 20)) << game.OpenWindows();
}

TEST(MissingContent, IsAskedForOnce) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  auto& jigsaw = dynamic_cast<MesaJigsaw&>(MesaOf(game, EnumMesaType::Jigsaw));
  auto ui = std::make_unique<WithoutContent>(jigsaw);
  const WithoutContent& asks = *ui;
  jigsaw.ui = std::move(ui);
  for (int i = 0; i < 3; ++i) jigsaw.m3_gameplay->TrackVictory();
  game.MoveCalendar(jigsaw.GetTimeLeft() + 60);
  game.Step(5);
  EXPECT_EQ(asks.asked, 1);
}

TEST(MiniEventReminder, IsGivenUpWithoutAHud) {
  PlayedGame game(TurnOf(EnumMesaType::FosterKid));
  game.ComeHome();
  auto& ui = dynamic_cast<MesaUIBase&>(*MesaOf(game, EnumMesaType::FosterKid).ui);
  ui.has_shown_reminder_this_session = false;
  game.root().limits->Remove(ui.play_reminder_limit);
  UI::Close<UIIdleHud>({.immediately = true});
  RemindMesaPlay reminder(MesaUIPlayReminderType::DuringIdleHUD);
  game.root().ui_attention->Regen();
  EXPECT_TRUE(ui.ShouldShowPlayReminder());
  reminder.init();
  EXPECT_EQ(reminder.execute(), BHS::SUCCESS);
}

TEST(TrainLesson, LeavesAWayBackFromTheLives) {
  GameState state = TurnOf(EnumMesaType::Serial01TrainTravel23_A);
  state.knows_everything = false;
  PlayedGame game(state);
  ASSERT_TRUE(game.WaitFor("UIMesaSerialWelcome"));
  game.Press("green_btn");
  ASSERT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITutorialBubble>(); })) << game.OpenWindows();
  game.Press("tutorial_anim/plate_02");
  game.Step(3);
  game.Press("time_counter/plus");
  ASSERT_TRUE(game.WaitFor("UIAddLives")) << game.OpenWindows();
  game.Press("close_btn");
  game.Step(5);
  UIWindowBase* const map = UI::Find(WindowClass::Named("UIMesaSerial"));
  ASSERT_TRUE(map) << game.OpenWindows();
  EXPECT_TRUE(map->anims->helper->animator->IsIn("opened")) << "nothing can be pressed";
  game.Press("backwards_btn");
  game.Step(1.5f);
  EXPECT_TRUE(GameModeIdle::IdleHUDExists()) << "the house has no buttons";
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

TEST(MiniEvents, TheCalendarSellsNothingWhenTheTimeIsOver) {
  PlayedGame game(TurnOf(EnumMesaType::Advent01Christmas23));
  game.ComeHome();
  auto& advent = dynamic_cast<MesaAdvent&>(MesaOf(game, EnumMesaType::Advent01Christmas23));
  const std::uint32_t balls = advent.m3_gameplay->GetShopCurrency();
  game.inventory().SetTotalAmount(balls, 0);
  ShowAll(game, advent);
  game.Press("items_group_01/02/buy_btn");
  ASSERT_TRUE(game.WaitFor("UIMesaAdventNotEnoughCurrency")) << game.OpenWindows();
  game.MoveCalendar(advent.GetTimeLeft() + 60);
  game.Step(2);
  ASSERT_FALSE(advent.IsActive());
  EXPECT_FALSE(UI::Exists<UIMesaAdventNotEnoughCurrency>()) << "it promises more of them";
  game.inventory().SetTotalAmount(balls, 30);
  game.Press("items_group_01/02/buy_btn");
  game.Step(1);
  EXPECT_EQ(game.inventory().GetTotalAmount(balls), 30);
  game.ComeHome();
}

TEST(MiniEvents, TheHoroscopeKeepsItsGiftsForWhoStaysAway) {
  PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
  game.ComeHome();
  auto& horoscope = dynamic_cast<MesaHoroscope&>(MesaOf(game, EnumMesaType::Horoscope01Aries22));
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  horoscope.m3_gameplay->level_sequence().SetLevel(2);
  horoscope.Finish();
  game.Restart(3 * PlayedGame::DAY);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
}

// A cutscene may tell the beginning and the end of a mini-event.
TEST(MiniEvents, CutscenesLeadOn) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  const std::uint32_t scene = game.root().conf->ValidID("@cutscenes/seasons/post_roads/signpost");
  auto& jigsaw = dynamic_cast<MesaJigsaw&>(MesaOf(game, EnumMesaType::Jigsaw));
  MesaBase& next = MesaOf(game, EnumMesaType::Horoscope01Aries22);
  const_cast<ConfMesa&>(jigsaw.conf).cutscene_outro_success = scene;
  const_cast<ConfMesa&>(next.conf).cutscene_intro = scene;
  FinishJigsaw(game, EnumMesaType::Jigsaw);
  EXPECT_TRUE(game.windows_seen.contains("UIMesaJigsawLocationPillow"));
  game.MoveCalendar(game.HOUR);
  game.Step(1);
  game.ComeHome();
  EXPECT_TRUE(next.IsActive());
  EXPECT_TRUE(next.IsTutored());
  EXPECT_TRUE(game.IsAtHome());
}

// The game may begin anew, or the player leave, in the middle of a scene.
TEST(MiniEvents, ACutsceneThatWasCutOffComesAgain) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  MesaBase& jigsaw = MesaOf(game, EnumMesaType::Jigsaw);
  const_cast<ConfMesa&>(jigsaw.conf).cutscene_intro =
      game.root().conf->ValidID("@cutscenes/seasons/post_roads/signpost");
  const auto in_scene = [] { return G::self->idle_mode->IsInEventCutscene(); };
  for (int i = 0; i < 2; ++i) {
    ASSERT_FALSE(game.ComeHomeUnless(in_scene)) << i;
    G::self->idle_mode->ForceStopEventCutscene();
    EXPECT_FALSE(game.root().idle_mode->mesa_ui_helper->busy) << "it would keep all else from the player";
  }
  game.ComeHome();
  EXPECT_TRUE(jigsaw.IsTutored());
}

TEST(AvatarReward, DoesNotFlashUpWhenThePlayerComesBackFromTheProfile) {
  PlayedGame game({.level = 15, .knows_everything = true});
  game.ComeHome();
  UIMesaAvatarReward::Open({IInventory::MakeItem(G::self->conf->ValidID("@item/avatar/train"), 1)});
  game.Await<UIMesaAvatarReward>();
  game.Press("btn_container/green_btn");
  game.Await<UIEditPlayerProfile>().CloseSelf();
  EXPECT_FALSE(UI::Exists<UIMesaAvatarReward>());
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
  EXPECT_TRUE(game.StepUntil([&] { return !planned.IsActive() && game.IsAtHome(); }, 30)) << game.OpenWindows();
}

// AnUpdate comes while the player has won and not looked yet.
struct AnUpdate {
  const char* name;
  EnumMesaType type;
  int wins;
  void (*change)(Configs& configs);
  EnumStock gift;  // what the player gets in the end, and how much
  std::int64_t amount;

  friend void PrintTo(const AnUpdate& update, std::ostream* out) { *out << update.name; }
};

std::vector<ConfMesaMilestoneReward>& GiftsOf(Configs& configs, EnumMesaType type) {
  return configs.Get<ConfMesa>(std::uint32_t(type)).milestones;
}

template <class Gameplay>
Gameplay& GameplayOf(Configs& configs, EnumMesaType type) {
  return dynamic_cast<Gameplay&>(*configs.Get<ConfMesa>(std::uint32_t(type)).gameplay);
}

void Shorten(Configs& configs, const char* sequence, std::size_t levels) {
  configs.Get<ProtoLevelSequence>(sequence).levels.resize(levels);
}

void Win(MesaBase& mesa, int steps) {
  for (int i = 0; i < steps; ++i)
    if (auto* jigsaw = dynamic_cast<MesaJigsaw*>(&mesa))
      jigsaw->m3_gameplay->TrackVictory();
    else if (auto* train = dynamic_cast<MesaSerial*>(&mesa))
      train->m3_gameplay->TrackVictory();
    else if (auto* horoscope = dynamic_cast<MesaHoroscope*>(&mesa))
      horoscope->m3_gameplay->level_sequence().NextLevel();
    else
      dynamic_cast<MesaBaseM3Sequence&>(mesa).m3_gameplay->level_sequence().NextLevel();
}

struct UnderAnUpdate : testing::TestWithParam<AnUpdate> {};
TEST_P(UnderAnUpdate, TheWayGoesOnAndGivesWhatWasWon) {
  const AnUpdate& update = GetParam();
  PlayedGame game(TurnOf(update.type));
  game.ComeHome();
  game.ExpectError("another record names it");
  const std::int64_t had = game.Has(update.gift);
  Win(MesaOf(game, update.type), update.wins);
  game.update = update.change;
  game.Restart();
  game.ComeHome();
  MesaBase& mesa = MesaOf(game, update.type);
  mesa.ui->ShowMainUI();
  game.Step(3);
  EXPECT_TRUE(UI::FindActiveWindow(*mesa.ui->GetMainUIType(), UI::Open)) << game.OpenWindows();
  if (mesa.IsActive()) WatchAll(game, mesa);
  game.ComeHome();
  EXPECT_EQ(game.Has(update.gift), had + update.amount);
}

using enum EnumMesaType;
INSTANTIATE_TEST_SUITE_P(
    All, UnderAnUpdate,
    testing::Values(
        AnUpdate{"AGiftIsGone", Jigsaw, 10, [](Configs& configs) { GiftsOf(configs, Jigsaw).resize(2); },
                 EnumStock::M3_BOOSTER_DOUBLE_ROCKET, 2},
        AnUpdate{"TheLastGiftIsNearer", Jigsaw, 9,
                 [](Configs& configs) { GiftsOf(configs, Jigsaw).back().progress = 8; }, EnumStock::M3_BOOSTER_RAINBOW,
                 2},
        AnUpdate{"ThereIsOneGiftMore", Jigsaw, 10,
                 [](Configs& configs) {
                   GiftsOf(configs, Jigsaw).push_back(GiftsOf(configs, Jigsaw).back());
                   GiftsOf(configs, Jigsaw).back().progress = 12;
                 },
                 EnumStock::M3_BOOSTER_RAINBOW, 2},
        AnUpdate{"TheThemeIsUnknown", PersianRug22, 12,
                 [](Configs& configs) { configs.Get<ConfMesaJigsaw>(std::uint32_t(PersianRug22)).theme = {}; },
                 EnumStock::M3_BOOSTER_HBBOMB, 2},
        AnUpdate{"TheRugHasMorePartsAndGiftsThanPlaces", PersianRug22, 12,
                 [](Configs& configs) {
                   std::vector<ConfMesaMilestoneReward>& gifts = GiftsOf(configs, PersianRug22);
                   gifts.insert(gifts.end(), 2, gifts.back());
                   gifts.back().progress = 24;
                 },
                 EnumStock::M3_BOOSTER_HBBOMB, 2},
        AnUpdate{"TheKidHasFewerLevelsThanGifts", FosterKid, 5,
                 [](Configs& configs) { Shorten(configs, "@m3/sequences/foster_kid", 4); },
                 EnumStock::M3_BOOSTER_RAINBOW, 2},
        AnUpdate{"TheKidHasFewerGifts", FosterKid, 4, [](Configs& configs) { GiftsOf(configs, FosterKid).resize(1); },
                 EnumStock::M3_BOOSTER_HAMMER, 1},
        AnUpdate{"TheKidsGiftIsABox", FosterKid, 3,
                 [](Configs& configs) {
                   GiftsOf(configs, FosterKid)[0].reward = {
                       IInventory::MakeItem(configs.ValidID("@season/box/small"), 1)};
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 1},
        AnUpdate{"TheKidsGiftsAreBeyondBothEnds", FosterKid, 2,
                 [](Configs& configs) {
                   GiftsOf(configs, FosterKid).front().progress = 0;
                   GiftsOf(configs, FosterKid).back().progress = 30;
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 1},
        AnUpdate{"TheBirdHasAGiftMore", Nestling21, 6,
                 [](Configs& configs) { GiftsOf(configs, Nestling21).push_back(GiftsOf(configs, Nestling21).back()); },
                 EnumStock::M3_BOOSTER_HBBOMB, 2},
        AnUpdate{"TheHoroscopeHasFewerStars", Horoscope01Aries22, 6,
                 [](Configs& configs) { Shorten(configs, "@m3/sequences/horoscope", 5); }, EnumStock::M3_BOOSTER_HAMMER,
                 1},
        AnUpdate{
            "MoreStarsCanBeTriedOnce", Horoscope01Aries22, 2,
            [](Configs& configs) {
              GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).disposable_levels = {3, 6, 9, 12};
            },
            EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{"AStarGivesNothing", Horoscope01Aries22, 2,
                 [](Configs& configs) {
                   GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).level_rewards.resize(2);
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{
            "TheStarsDependOnOtherMiniEvents", Horoscope01Aries22, 2,
            [](Configs& configs) {
              GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).level_sequences[0].condition =
                  vexa::Reference("minievents", "no_calendar_hangs");
            },
            EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{"TheCalendarsTextsAreGone", Advent01Christmas23, 0,
                 [](Configs& configs) { configs.Get<ConfMesa>(std::uint32_t(Advent01Christmas23)).texts = 1; },
                 EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{"TheTrainEndsWhereItsFirstStationWas", Serial01TrainTravel23_A, 7,
                 [](Configs& configs) {
                   configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards.resize(4);
                 },
                 EnumStock::MONEY, 80},
        AnUpdate{"TheTrainsSouvenirIsABox", Serial01TrainTravel23_A, 12,
                 [](Configs& configs) {
                   configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards[0].reward = {
                       IInventory::MakeItem(configs.ValidID("@season/box/small"), 1)};
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 2},
        AnUpdate{"TheTrainHasMoreStepsThanPlaces", Serial01TrainTravel23_A, 12,
                 [](Configs& configs) {
                   auto& steps = configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards;
                   for (std::int32_t id = 13; id < 19; ++id) steps.emplace_back().id = id;
                 },
                 EnumStock::M3_BOOSTER_RAINBOW, 1}),
    [](const auto& info) { return std::string(info.param.name); });

TEST(MiniEvents, OneThatIsTakenOffTheListIsPlayedToItsEnd) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  const std::int64_t rainbows = game.Has(EnumStock::M3_BOOSTER_RAINBOW);
  Win(MesaOf(game, Jigsaw), 4);
  game.update = [](Configs& configs) {
    std::erase(configs.Get<ConfMesaList>("@mesa/all").list, std::uint32_t(Jigsaw));
  };
  game.Restart();
  game.ComeHome();
  ASSERT_TRUE(MesaOf(game, Jigsaw).IsActive());
  Win(MesaOf(game, Jigsaw), 6);
  game.Restart();
  for (int i = 0; i < 2; ++i) {
    game.ComeHome();
    game.Restart(game.DAY);
  }
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), rainbows + 2);
  EXPECT_FALSE(game.root().mesa_manager->FindById(std::uint32_t(Jigsaw)));
}

TEST(MiniEvents, ATrainHandsOutWhatIsOwedWhenItsStationsHaveMoved) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  const std::int64_t gloves = game.Has(EnumStock::M3_BOOSTER_GLOVE);
  Win(MesaOf(game, Serial01TrainTravel23_A), 6);  // the glove is the last gain
  game.update = [](Configs& configs) {
    GameplayOf<ConfMesaGameplayM3Checkpoints>(configs, Serial01TrainTravel23_A).checkpoints = {6};
  };
  game.Restart();
  game.ComeHome();
  Win(MesaOf(game, Serial01TrainTravel23_A), 6);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_GLOVE), gloves + 1);
}

// A mini-event that lacks something it can't do without is missing until the next update.
TEST(MiniEvents, OneThatLacksSomethingWaitsForIt) {
  const auto loses = [](const char* record) {
    return [record](Configs& configs) {
      static std::vector<Poly<ConfBase>> borrowed;  // the root has read some already
      for (std::int32_t i = 0; i < configs.Count(); ++i)
        if (auto& entry = const_cast<ConfEntry&>(configs.Item(i)); entry.id == configs.ValidID(record)) {
          entry.class_id = 0;
          if (entry.conf) borrowed.push_back(std::move(entry.conf));
          return;
        }
    };
  };
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  Win(MesaOf(game, Serial01TrainTravel23_A), 2);
  game.ExpectError("Left out: mini-event");
  game.ExpectError("another record names it");
  game.ExpectError("MESA with type");  // who asks for its kind is told
  for (const char* record :
       {"@mesa/serial/train_rewards", "@mesa/advent/ui", "@mesa/advent/dummy", "@item/dress/rire/winter"}) {
    game.update = loses(record);
    game.Restart();
    game.ComeHome();
    EXPECT_EQ(game.root().mesa_manager->Count(), 15) << record;
  }
  game.update = nullptr;
  game.Restart();
  EXPECT_EQ(MesaOf(game, Serial01TrainTravel23_A).gameplay->GetProgressCurrent(), 2);
}

TEST(MiniEvents, ACalendarThatChangesItsLengthKeepsWhatWasBought) {
  for (const std::size_t days : {5, 9}) {
    PlayedGame game(TurnOf(Advent01Christmas23));
    game.ComeHome();
    const auto calendar = [&game]() -> MesaGameplayAdvent& {
      return *game.root().mesa_manager->Get<MesaAdvent>()->m3_gameplay;
    };
    game.inventory().Add(calendar().GetShopCurrency(), 30);
    for (const std::int32_t day : {0, 2, 4, 6}) calendar().Purchase(day);
    calendar().SewPaidDress();
    game.update = [days](Configs& configs) {
      auto& items = GameplayOf<ConfMesaGameplayAdvent>(configs, Advent01Christmas23).shop_items;
      items.resize(days, items[1]);
    };
    for (int start = 0; start < 2; ++start) {
      game.Restart();
      game.ComeHome();
      EXPECT_TRUE(calendar().IsRewardPurchased(4));
      EXPECT_FALSE(calendar().IsRewardPurchased(7)) << "the dress is no gift";
      EXPECT_EQ(game.inventory().GetTotalAmount(Configs::ID("@item/dress/rire/winter")), 1);
    }
  }
}

// A mini-event's windows may fail, and it must not cost more than the sight of them.
struct AWindow {
  const char* name;
  EnumMesaType type;
  int wins;
  EnumStock gift;
  std::int64_t amount;

  friend void PrintTo(const AWindow& window, std::ostream* out) { *out << window.name; }
};

struct WithoutItsWindow : testing::TestWithParam<AWindow> {};

TEST_P(WithoutItsWindow, GiftsAreGivenAndTheHouseGoesOn) {
  const AWindow& window = GetParam();
  PlayedGame game(TurnOf(window.type));
  game.ComeHome();
  game.Set(UI::GetClassMeta(WindowClass::Named(window.name)).prefab, "ui/club_invitation");
  game.ExpectError("Left out: ");
  const std::int64_t had = game.Has(window.gift);
  Win(MesaOf(game, window.type), window.wins);
  game.Restart();
  game.ComeHome();
  EXPECT_EQ(game.Has(window.gift), had + window.amount);
}

INSTANTIATE_TEST_SUITE_P(All, WithoutItsWindow,
                         testing::Values(AWindow{"UIMesaJigsawPillow", Jigsaw, 10, EnumStock::M3_BOOSTER_RAINBOW, 2},
                                         AWindow{"UIMesaFosterKid", FosterKid, 7, EnumStock::M3_BOOSTER_RAINBOW, 2},
                                         AWindow{"UIMesaNestlingMilestone", Nestling21, 9,
                                                 EnumStock::M3_BOOSTER_RAINBOW, 2},
                                         AWindow{"UIMesaSerialApplyCumulativeRewards", Serial01TrainTravel23_A, 12,
                                                 EnumStock::M3_BOOSTER_RAINBOW, 1}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST(MiniEvents, OneWithoutLevelsGivesWay) {
  GameState state = TurnOf(FosterKid);
  state.before_start = [](PlayedGame& game) {
    game.update = [](Configs& configs) { Shorten(configs, "@m3/sequences/foster_kid", 0); };
  };
  PlayedGame game(state);
  game.ComeHome();
  EXPECT_EQ(MesaOf(game, FosterKid).state, EnumMesaState::Inactive);
}

// Who has nothing to do hasn't won yet.
TEST(MiniEvents, AWayWithoutStepsIsNeverWon) {
  const std::pair<EnumMesaType, void (*)(Configs&)> changes[] = {
      {Jigsaw,
       [](Configs& configs) {
         for (ConfMesaMilestoneReward& gift : GiftsOf(configs, Jigsaw)) gift.progress = 0;
       }},
      {FosterKid,
       [](Configs& configs) {  // for players who are further
         Shorten(configs, "@m3/sequences/nestling", 0);
         ConfMesaLevelSequence& further =
             GameplayOf<ConfMesaGameplayM3Sequence>(configs, FosterKid).level_sequence_by_min_level.emplace_back();
         further.min_level = 5;
         further.level_sequence = configs.ValidID("@m3/sequences/nestling");
       }},
      {Advent01Christmas23,
       [](Configs& configs) { GameplayOf<ConfMesaGameplayAdvent>(configs, Advent01Christmas23).shop_items.clear(); }}};
  for (const auto& [type, change] : changes) {
    GameState state = TurnOf(type);
    state.before_start = [change = change](PlayedGame& game) { game.update = change; };
    PlayedGame game(state);
    game.ComeHome();
    EXPECT_NE(MesaOf(game, type).state, EnumMesaState::FinishedComplete) << std::uint32_t(type);
  }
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

TEST(TrainLesson, WaitsForTheFirstJourneyThatIsSeen) {
  PlayedGame game({.level = 15, .knows_everything = true});
  auto& train = dynamic_cast<MesaSerial&>(MesaOf(game, Serial01TrainTravel23_A));
  train.Start(0);
  train.Finish();
  EXPECT_TRUE(train.IsFirstStart());
}

TEST(MiniEvents, ATrainGivesItsLastSouvenirThoughAnEarlierOneWasRemoved) {
  GameState state = TurnOf(Serial01TrainTravel23_A);
  state.before_start = [](PlayedGame& game) {
    game.update = [](Configs& configs) {
      auto& steps = configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards;
      steps.erase(steps.begin() + 2);
    };
  };
  PlayedGame game(state);
  game.ComeHome();
  const std::int64_t rainbows = game.Has(EnumStock::M3_BOOSTER_RAINBOW);
  Win(MesaOf(game, Serial01TrainTravel23_A), 11);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), rainbows + 1);
}

TEST(MiniEvents, AJigsawIsFinishedWithItsLastGift) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  MesaBase& jigsaw = MesaOf(game, Jigsaw);
  const_cast<ConfMesa&>(jigsaw.conf).milestones.resize(2);
  for (const char* says : {"Часть вышивки готова!", "Вы закончили вышивку!"}) {
    Win(jigsaw, 3);
    jigsaw.ui->ShowMainUI();
    EXPECT_EQ(game.Await<UIMesaJigsawMilestone>().Part("message_text")->Get<Label>()->text, says);
    game.ComeHome();
  }
}

TEST(MiniEvents, ACalendarShowsWhatThisPlayerGets) {
  PlayedGame game(TurnOf(Advent01Christmas23));
  game.ComeHome();
  auto& advent = dynamic_cast<MesaAdvent&>(MesaOf(game, Advent01Christmas23));
  auto& day = dynamic_cast<ConfMesaGameplayAdvent&>(*advent.conf.gameplay).shop_items[1].reward;
  day.insert(day.begin(), IInventory::MakeItem(std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW), 5));
  day[0].condition = vexa::Reference("minievents", "no_calendar_hangs");
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  ShowAll(game, advent);
  game.Press("items_group_01/02/buy_btn");
  EXPECT_EQ(game.Await<UIMesaAdventReward>().item_amount.proto_id, std::uint32_t(EnumStock::MONEY));
  game.ComeHome();
  advent.m3_gameplay->Purchase(6);  // the avatar, and the player leaves before it is shown
  advent.ui->ShowMainUI();
  game.Step(5);
  EXPECT_FALSE(UI::Exists<UIMesaAdventReward>()) << "coins for who has the avatar";
  EXPECT_FALSE(advent.m3_gameplay->HaveRewardPurchaseEvent(6));
}

TEST(MissingContent, HoldsUpOnlyItsOwnMiniEvent) {
  ConfAssetBundles bundles;
  ConfAssetBundleRule& rule = bundles.bundle_rules.emplace_back();
  rule.asset_bundle = "stars";
  rule.on_demand = true;
  PlayedGame game(TurnOf(Horoscope01Aries22));
  DLCDependencies& content = *game.root().dlc_dependencies;
  content.Configure(bundles, game.root().server_api->client(), true);
  DLCDependencies::Context context;
  context.global_registry = std::make_shared<GlobalDLCDeps>(ConfGlobalDLCDeps());
  context.global_registry->emplace(std::uint32_t(Horoscope01Aries22), BundleNames{"stars"});
  content.ProvideContext(std::move(context));
  ConfExtFilesManifestItem file;
  file.path = AssetLoading::BundleFullName("stars", "");
  file.size = 1;
  const_cast<ConfExtFilesManifest&>(*ExtFiles::OnDemand().GetFreshestManifest()).items.push_back(file);
  game.Step(3);
  EXPECT_EQ(game.root().mesa_manager->CountActive(), 0) << "it is on its way";
  content.OnSyncEvent(DLCDependencies::SyncEvent::Error, 0, "");
  EXPECT_TRUE(game.StepUntil([&] { return game.root().mesa_manager->CountActive() == 1; }, 20));
  content.Reset();
}

TEST(MiniEvents, LivesComeBackOnlyWhileThereIsTimeToPlay) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  MesaBase& kid = MesaOf(game, FosterKid);
  kid.hub.ui_events.Add<MesaUIEventM3LivesChanged>(kid, 0, 3);
  game.Restart(kid.GetTimeLeft() + 60);
  game.ComeHome();
  EXPECT_FALSE(game.windows_seen.contains("UIMesaFosterKidLivesRestored"));
}

// PressPlay leads from the mini-event's own window to the one before its next level.
void PressPlay(PlayedGame& game, MesaBase& mesa) {
  ShowAll(game, mesa);
  game.Press(mesa.id == std::uint32_t(Horoscope01Aries22) ? "green_btn" : "play_btn");
  game.Await<UIM3LevelDescription>();
}

TEST(MiniEvents, TheWaitForLivesBeginsWithTheLoss) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  game.inventory().SetTotalAmount(EnumStock::MESA_FK_LIFE, 1);
  PressPlay(game, MesaOf(game, FosterKid));
  game.EnterLevel();
  game.MakeMove();
  UIM3::active->EndGame({.is_win = false});
  ASSERT_TRUE(game.StepUntil([&] { return game.Has(EnumStock::MESA_FK_LIFE) == 0; }, 5));
  game.Restart(3 * PlayedGame::HOUR);
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::MESA_FK_LIFE), 3);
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

TEST(MiniEvents, APresentationShowsTheOneItIsFor) {
  const std::string schedule = Format("{{\"mesa_type\": {0}, \"ftime\": {1}}}",
                                      {std::uint32_t(Nestling21), PlayedGame::FIRST_DAY + PlayedGame::DAY});
  PlayedGame game({.level = 15, .knows_everything = true, .has_mini_events = true, .before_start = [&](PlayedGame&) {
                     engine::Preferences::Get().SetString(MesaSchedulerDemo::PREF_KEY, schedule);
                   }});
  game.ComeHome();
  EXPECT_TRUE(MesaOf(game, Nestling21).IsActive());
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

TEST(MiniEvents, AnEndingLeavesTheOfferToPlayAgain) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  MesaOf(game, Jigsaw).Finish();
  MesaOf(game, Jigsaw).RemindRestart(0);
  game.Restart();
  game.ComeHome();
  EXPECT_TRUE(MesaOf(game, Jigsaw).IsActive());
}

TEST(MiniEvents, AWindowThatFailsGivesTheHouseBack) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  UIMesaFullscreenBase::SetUIMesaMode(MesaOf(game, FosterKid));
  game.Step(5);
  EXPECT_TRUE(GameModeIdle::IdleHUDExists()) << game.OpenWindows();
}

TEST(MiniEvents, AJigsawWarnsAlsoFarFromItsNextGift) {
  PlayedGame game(TurnOf(PersianRug22));
  game.ComeHome();
  MesaBase& rug = MesaOf(game, PersianRug22);
  auto& gifts = const_cast<ConfMesa&>(rug.conf).milestones;
  gifts.resize(2);
  gifts[1].progress = 16;
  Win(rug, 12);
  rug.hub.ui_events.RemoveAllRelated(rug);
  game.LoseLevel();
  EXPECT_EQ(rug.gameplay->GetProgressCurrent(), 3);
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

// Who has finished the story goes on with the champions' levels. They count only for a jigsaw that lists them.
TEST(MiniEvents, AJigsawComesToWhoHasLevelsForIt) {
  for (const bool counts_champions : {false, true}) {
    GameState state = TurnOf(Jigsaw);
    state.level = 201;
    state.with_server = true;
    state.before_start = [=](PlayedGame& game) {
      PlayedTmnt::Announce(game, EnumTmntType::Champs);
      if (counts_champions) return;
      game.update = [](Configs& configs) {
        GameplayOf<ConfMesaGameplayM3WinStreak>(configs, Jigsaw).level_sequences.resize(1);
      };
    };
    PlayedGame game(state);
    game.ComeHome();
    ASSERT_EQ(MesaOf(game, Jigsaw).IsActive(), counts_champions);
    if (!counts_champions) continue;
    MesaOf(game, Jigsaw).ui->ShowMainUI();
    game.Press("btn_container/green_btn", 20);
    game.EnterLevel();
    game.WinOpenLevel();
    EXPECT_EQ(MesaOf(game, Jigsaw).gameplay->GetProgressCurrent(), 1);
  }
}

TEST(MiniEvents, AnAvatarLiesInItsBoxAndIsNewOnce) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  MesaBase& jigsaw = MesaOf(game, Jigsaw);
  auto& gifts = const_cast<ConfMesa&>(jigsaw.conf).milestones;
  gifts[0].reward = gifts[1].reward = {IInventory::MakeItem(Configs::ID("@item/avatar/rug"), 1)};
  for (const bool is_new : {true, false}) {
    Win(jigsaw, 3);
    jigsaw.ui->ShowMainUI();
    EXPECT_EQ(game.Await<UIMesaJigsawMilestone>().rewards.size(), 1u);
    const bool asks = !game.ComeHomeUnless([] { return UI::Exists<UIMesaAvatarReward>(); });
    EXPECT_EQ(asks, is_new);
    EXPECT_TRUE(game.inventory().Has(gifts[0].reward)) << "the profile has to list it";
    game.ComeHome();
  }
}

// WinUnseen lets the player have seen all but the last win.
void WinUnseen(MesaBase& mesa, int steps) {
  Win(mesa, steps - 1);
  mesa.hub.ui_events.RemoveAllRelated(mesa);
  Win(mesa, 1);
}

TEST(MiniEvents, AJigsawsGiftsStandAtTheirSteps) {
  struct Way {
    EnumMesaType type;
    std::int32_t end;
    const char *gift, *step, *beyond;
  };
  for (const Way& way : {Way{Jigsaw, 7, "lockboxes/lockbox_02", "progress_circle_07", "progress_circle_08"},
                         Way{PersianRug22, 6, "lockboxes/lockbox_03", "progress_circle_06", "progress_circle_07"}}) {
    PlayedGame game(TurnOf(way.type));
    game.ComeHome();
    MesaBase& jigsaw = MesaOf(game, way.type);
    auto& gifts = const_cast<ConfMesa&>(jigsaw.conf).milestones;
    gifts.resize(2);
    gifts[1].progress = way.end;
    jigsaw.ui->ShowMainUI();
    ASSERT_TRUE(game.WaitFor(std::string(jigsaw.ui->GetMainUIType()->Name())));
    const Place bar = UI::Find(*jigsaw.ui->GetMainUIType())->Part("ui_safe_area/progressbar_anim");
    const Place steps = bar["plate_circles"];
    EXPECT_NEAR(bar[way.gift]->transform.Position().x, steps[way.step]->transform.Position().x, 0.01f);
    EXPECT_FALSE(steps[way.beyond]->IsActive());
  }
}

TEST(MiniEvents, AJigsawsSixthGiftIsSeenAroundLevels) {
  PlayedGame game(TurnOf(PersianRug22));
  game.ComeHome();
  MesaBase& rug = MesaOf(game, PersianRug22);
  auto& gifts = const_cast<ConfMesa&>(rug.conf).milestones;
  gifts.push_back(gifts.back());
  gifts[4].progress = 16;
  Win(rug, 17);
  rug.hub.ui_events.RemoveAllRelated(rug);
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  EXPECT_TRUE(game.IsShown("lockbox_reward/lockbox03"));
  game.EnterLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->UserGiveUp();
  game.Await<UIM3Quit>();
  game.Press("btn2");
  game.Step(2);
  EXPECT_TRUE(game.IsShown("lockboxes/lockbox_03")) << game.OpenWindows();
}

// The second picture uses the places of the first again.
TEST(MiniEvents, ARugGoesOnWithItsNextGifts) {
  for (const bool has_seen_the_win : {false, true}) {
    PlayedGame game(TurnOf(PersianRug22));
    game.ComeHome();
    MesaBase& rug = MesaOf(game, PersianRug22);
    WinUnseen(rug, 9);
    if (has_seen_the_win) rug.hub.ui_events.RemoveAllRelated(rug, EnumMesaUIEvent::ProgressChanged);
    ShowAll(game, rug);
    game.Step(2);
    const Place bar = UI::Find(*rug.ui->GetMainUIType())->Part("ui_safe_area/progressbar_anim");
    EXPECT_TRUE(bar["lockboxes/lockbox_03"].As<Animator>().IsIn("opened"));
    EXPECT_FALSE(bar["earned_tags/progress_earned_tag_03"]->IsActive());
  }
}

TEST(MiniEvents, ADayOfTheCalendarOpensAgainWhenTheClockIsRight) {
  PlayedGame game(TurnOf(Advent01Christmas23));
  game.ComeHome();
  auto& advent = dynamic_cast<MesaAdvent&>(MesaOf(game, Advent01Christmas23));
  ShowAll(game, advent);
  game.ComeHome();
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 30);
  for (const std::int64_t move : {game.DAY, -game.DAY, game.DAY}) {
    game.MoveCalendar(move);
    game.Step(1);
  }
  ShowAll(game, advent);
  game.Press("items_group_01/04/buy_btn");
  EXPECT_TRUE(advent.m3_gameplay->IsRewardPurchased(3));
}

TEST(MiniEvents, TheNestlingComesHome) {
  PlayedGame game(TurnOf(Nestling21));
  game.ComeHome();
  WinUnseen(MesaOf(game, Nestling21), 9);
  MesaOf(game, Nestling21).ui->ShowMainUI();
  ASSERT_TRUE(game.WaitFor("UIMesaNestlingMilestone"));
  const auto height_of = [](const char* part) {
    return UI::Find(WindowClass::Named("UIMesaNestling"))->Part(part)->transform.Position().y;
  };
  const float leaf = height_of("scroll_anchor/scroll_view/viewport/content/background_part02/level_09");
  EXPECT_GT(height_of("nestling"), (leaf + height_of("mother")) / 2);
}

TEST(MiniEvents, NobodyLeavesBeforeTheGiftWasSeen) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  MesaBase& kid = MesaOf(game, FosterKid);
  WinUnseen(kid, 1);
  PressPlay(game, kid);
  game.EnterLevel();
  game.WinOpenLevel();
  game.Press("backwards_btn");
  EXPECT_TRUE(game.WaitFor("UIMesaFosterKidMilestone")) << game.OpenWindows();
}

// The offer of more lives comes first, and the house's buttons with its end.
TEST(MiniEvents, ATrainShowsALossAlsoAfterTheLastHeart) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 1);
  game.OpenLevel();
  game.MakeMove();
  game.Step(1);
  UIM3::active->EndGame({.is_win = false});
  ASSERT_TRUE(game.WaitFor("UIAddLives")) << game.OpenWindows();
  game.Press("close_btn");
  EXPECT_TRUE(game.WaitFor("UIMesaSerial")) << game.OpenWindows();
}

TEST(MiniEvents, ATrainAboveALevelCountsTheLivesThatCome) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  game.OpenLevel();
  game.MakeMove();
  game.Step(1);
  UIM3::active->EndGame({.is_win = false});
  ASSERT_TRUE(game.WaitFor("UIMesaSerial")) << game.OpenWindows();
  ASSERT_EQ(game.Has(EnumStock::M3_LIFE), 4);
  game.MoveCalendar(game.HOUR);
  game.Step(1);
  EXPECT_EQ(game.Text("time_counter/text_counter"), "Макс.");
}

TEST(MiniEvents, AHoroscopesRulesPromiseNoAvatarThatWasMissed) {
  for (const char* visit : {"horoscope_hint", "horoscope_missed"}) {
    PlayedGame game(visit);
    FindVisit(visit).lead(game);
    game.root().mesa_manager->Get<MesaHoroscope>()->ui->ShowIntroUI();
    const Place avatar = game.Await<UIMesaHoroscopeIntro>().Part("plate_03_anchor");
    EXPECT_EQ(avatar->IsActiveSelf(), visit == std::string("horoscope_hint"));
  }
}

TEST(MiniEvents, AStarsGiftStaysInItsBox) {
  PlayedGame game("horoscope");
  FindVisit("horoscope").lead(game);
  auto& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
  horoscope.m3_gameplay->level_sequence().SetLevel(4);
  horoscope.m3_gameplay->TrackVictory();
  const Place gift =
      UI::Find<UIMesaHoroscope>()->Part("panel_anchor/panel_anim/content/cards/card_04/plate_anim/image/icon");
  ASSERT_TRUE(game.StepUntil([&] { return !gift->IsActiveSelf(); }, 10));
  EXPECT_FALSE(game.StepUntil([&] { return gift->IsActiveSelf(); }, 3)) << "it would be back on its card";
}

TEST(MiniEvents, AStarStaysWonWhenMoreCanBeTriedOnce) {
  PlayedGame game(TurnOf(Horoscope01Aries22));
  game.ComeHome();
  for (int i = 0; i < 4; ++i) {
    Win(MesaOf(game, Horoscope01Aries22), 1);
    game.root().mesa_manager->Get<MesaHoroscope>()->m3_gameplay->TrackVictory();
  }
  game.update = [](Configs& configs) {
    GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).disposable_levels = {2, 4, 8, 12};
  };
  game.Restart();
  EXPECT_TRUE(game.root().mesa_manager->Get<MesaHoroscope>()->m3_gameplay->IsFinalRewardAvailable());
}

TEST(MiniEvents, ATrainWarnsOfWhatWouldBeLost) {
  const struct {
    std::int32_t progress, tickets;
    bool has_failed;
    std::string loss;  // none: there is nothing to lose
  } cases[] = {{0, 1, false, "билет и сувенир"},
               {1, 2, false, "один билет"},
               {3, 1, false, "в самое начало"},
               {4, 2, true, "один билет"},
               {4, 1, true, ""},
               {6, 1, true, "к предыдущей станции"}};
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  auto& train = dynamic_cast<MesaSerial&>(MesaOf(game, Serial01TrainTravel23_A));
  const_cast<ConfMesaM3CheckpointsReward&>(train.m3_gameplay->GetRewards()[1]).reward.clear();  // no souvenir there
  const auto& conf = game.root().conf->Get<ConfUIM3FailedBubble>("@ui_m3_failed_bubble");
  SceneObject& root = *UI::Find<UIIdleHud>()->Part("ui_safe_area");
  for (const auto& of : cases) {
    train.gameplay->Reset();
    Win(train, of.progress);
    if (of.has_failed) train.m3_gameplay->TrackLoss();
    game.inventory().SetTotalAmount(train.m3_gameplay->gameplay_props.conf.lives_currency, of.tickets);
    SceneObject* const bubble = train.ui->TryShowFailedBubble(conf, root, {});
    ASSERT_EQ(bubble == nullptr, of.loss.empty()) << of.progress;
    if (!bubble) continue;
    EXPECT_THAT(Place(*bubble)["bubble/text"].As<Label>().text, testing::HasSubstr(of.loss));
    bubble->Destroy();
    game.Step(0.1f);
  }
}

TEST(MiniEvents, TheCalendarWaitsForTheSeasonsThatGiveItsBalls) {
  GameState state = TurnOf(Advent01Christmas23);
  state.level = 23;
  PlayedGame game(state);
  game.ComeHome();
  EXPECT_FALSE(MesaOf(game, Advent01Christmas23).IsActive());
  EXPECT_TRUE(MesaOf(game, PersianRug22).IsActive());
}

TEST(MiniEvents, ATrainHasItsTicketsAlsoAfterAnUpdateHasReplacedThem) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  Win(MesaOf(game, Serial01TrainTravel23_A), 6);
  game.update = [](Configs& configs) {
    GameplayOf<ConfMesaGameplayM3Checkpoints>(configs, Serial01TrainTravel23_A).lives_currency =
        configs.ValidID("@item/mesa/smile");
  };
  game.Restart();
  game.ComeHome();
  game.LoseLevel();
  EXPECT_EQ(MesaOf(game, Serial01TrainTravel23_A).gameplay->GetProgressCurrent(), 6);
}

TEST(MiniEvents, BoxesSayWhatTheyHoldAsOftenAsThePlayerAsks) {
  struct Box {
    EnumMesaType type;
    const char *box, *bubble;
  };
  for (const Box& of :
       {Box{Jigsaw, "lockboxes/lockbox_01", "toolltip_lockbox_reward"},
        Box{Nestling21, "background_part01/gift_01", "tooltip"},
        Box{FosterKid, "card_02/lockbox_container/tag_rope_anim/lockbox_tag", "gift_message_bonus_bank"}}) {
    PlayedGame game(TurnOf(of.type));
    game.ComeHome();
    MesaOf(game, of.type).ui->ShowMainUI();
    ASSERT_TRUE(game.WaitFor(std::string(MesaOf(game, of.type).ui->GetMainUIType()->Name())));
    game.Step(10);  // at first the way to the gifts is shown
    const std::string slot = of.bubble + std::string("/gifts_message_anim/plate_01");
    for (int times = 0; times < 2; ++times) {
      game.Press(of.box);
      game.Step(0.7f);
      EXPECT_TRUE(game.IsShown(slot)) << of.box;
      game.Tap(Vec2{5, 5});
    }
    game.Step(1);
    EXPECT_FALSE(game.IsShown(slot)) << of.box;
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

TEST(MiniEvents, NobodyWaitsForLivesThatComeTooLate) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  game.MoveCalendar(MesaOf(game, FosterKid).GetTimeLeft() - game.HOUR);
  game.inventory().SetTotalAmount(EnumStock::MESA_FK_LIFE, 0);
  ShowAll(game, MesaOf(game, FosterKid));
  game.root().idle_mode->ShowMoreLives();
  EXPECT_FALSE(game.Await<UIMesaAddLives>().Part("pivot_anchor/pivot_anim/top_text")->IsActiveSelf());
}

// The lesson may be over before its window opens.
TEST(MiniEvents, TheNestlingStaysBelowTheFirstLevelUntilThatIsWon) {
  PlayedGame game(TurnOf(Nestling21));
  game.ComeHome();
  ShowAll(game, MesaOf(game, Nestling21));
  UIWindowBase& tree = *UI::Find(WindowClass::Named("UIMesaNestling"));
  const Place leaf = tree.Part("scroll_anchor/scroll_view/viewport/content/background_part01/level_01");
  EXPECT_LT(tree.Part("nestling")->transform.Position().y, leaf->transform.Position().y);
}

TEST(MiniEvents, TheJourneyMayEndUnderThePreviewOfItsAvatar) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  ShowAll(game, MesaOf(game, Serial01TrainTravel23_A));
  game.Await<UIMesaSerial>().ShowFinalRewardPreview();
  game.Await<UIMesaAvatarPreview>();
  game.MoveCalendar(30 * game.DAY);
  game.Step(5);
  game.Press("continue_btn");
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIMesaAvatarPreview>());
}

}  // namespace
}  // namespace game
