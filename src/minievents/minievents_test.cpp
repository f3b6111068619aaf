// Mini-events as players meet them: on the real game, from their beginning to the next one.
#include "minievents/minievents_test.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "account/profile/ui_edit_player_profile.h"
#include "common/object_tree.h"
#include "engine/device/preferences.h"
#include "engine/motion/animator.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "minievents/advent/ui_mesa_advent_rewards.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"
#include "minievents/mesa_idle_ui_helper.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_scheduler.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/place.h"
#include "ui/windows/ui_attention.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/tasks/feature_reminders.h"
#include "world/quests/windows/ui_quest_marker.h"

namespace game {
namespace {

using enum EnumMesaType;

// One row of the table below: which mini-event to play, how to get into its levels, and what the
// player must own more of once it is won.
struct Run {
  EnumMesaType type;
  const char* play;  // the button of its window that leads to a level of its own; none: it follows the story's
  // How many M3_BOOSTER_RAINBOW the whole run adds to the stock, over all its gifts.
  std::int64_t rainbows;
  // An item of which the player must own exactly one at the end, or null to skip that check. The
  // wreath's row uses it for a thing that is no avatar.
  const char* avatar;
};

// GoogleTest finds this by argument-dependent lookup and names the failing row with it; otherwise
// it would print the bytes of the struct.
void PrintTo(const Run& run, std::ostream* out) {
  *out << std::uint32_t(run.type);
}

// The tests below share this start: a game in which it is the parameter's turn, brought home
// before the test's own steps begin. The mini-event is looked up anew on each call of mesa(), so
// no test holds on to one across a kill or restart.
struct EachMiniEvent : testing::TestWithParam<Run> {
  EachMiniEvent() {
    game.SkipBonusLevels();
    game.ComeHome();
  }

  const MesaManager& manager() const { return *game.root().mesa_manager; }
  MesaBase& mesa() const { return *manager().FindById(std::uint32_t(GetParam().type)); }
  // Moves the clock an hour on and expects the neighbour in the manager's order to have started.
  // The last mini-event in that order has no neighbour, so the loop ends before it and nothing is
  // checked.
  void ExpectTheNextRuns() {
    game.MoveCalendar(game.HOUR);
    game.Step(1);
    game.ComeHome();
    for (int i = 0; i + 1 < manager().Count(); ++i)
      if (manager().GetAt(i) == &mesa()) {
        EXPECT_TRUE(manager().GetAt(i + 1)->IsActive()) << "the next one";
      }
  }
  // True while a gift or an ending is queued for this mini-event, that is, won but not yet
  // replayed to the player. It has to be asked before coming home, where the queue is worked off.
  bool HasWon() const {
    static const MesaUIEventQueue::Types GIFTS{EnumMesaUIEvent::MilestoneReached, EnumMesaUIEvent::Finished,
                                               EnumMesaUIEvent::ApplyCumulativeRewards};
    return mesa().hub.ui_events.Count(&mesa(), &GIFTS) > 0;
  }
  void OpenStep() {
    // Without a button of its own the mini-event advances with the story's levels, so the next of
    // those is opened.
    if (!GetParam().play) return game.OpenLevel();
    ShowAll(game, mesa());
    const auto leads_on = [] { return UI::Find<UIM3LevelDescription>() != nullptr; };
    // Waits before it presses, so there is no further press once the level's description is open.
    // A press may merely close a tooltip, hence up to three tries.
    for (int i = 0; i < 3 && !game.StepUntil(leads_on, 2); ++i) game.Press(GetParam().play, 20);  // past a tooltip
    game.EnterLevel();
  }
  void WinStep() {
    OpenStep();
    game.WinOpenLevel();
  }

  // Members are built before the constructor's body runs, so the game is there when the
  // constructor uses it. GoogleTest has set the parameter by then.
  PlayedGame game{TurnOf(GetParam().type)};
};

// The game is killed whenever something was won and not shown yet.
TEST_P(EachMiniEvent, GivesEverythingOnceAndMakesWayForTheNext) {
  ASSERT_TRUE(mesa().IsActive());
  // Noted beforehand because the gifts are checked as a difference. A gift lost in a kill makes
  // the sum too small, and one given again after it makes the sum too large.
  const std::int64_t rainbows = game.Has(EnumStock::M3_BOOSTER_RAINBOW);
  // The limit of 25 steps ends the loop for a mini-event that never finishes; the check of its
  // state then fails instead of the test hanging.
  for (int step = 0; mesa().IsActive() && step < 25; ++step) {
    WinStep();
    // The kill comes before the way home, so the gift has been won but not shown. What the game
    // saved by then has to be enough to give it.
    if (HasWon()) game.Kill();
    game.SkipBonusLevels();
    game.ComeHome();
    EXPECT_TRUE(UI::Exists<UIQuestMarker>()) << "the house's tasks are marked, from wherever the level was played";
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
  // The end passes while the game is closed, with 60 to spare. One level has been won by then,
  // which is too little to finish, so the state must be FinishedIgnored.
  game.Restart(mesa().GetTimeLeft() + 60);
  game.ComeHome();
  EXPECT_EQ(mesa().state, EnumMesaState::FinishedIgnored);
  ExpectTheNextRuns();
}

// Unlike the test above, the clock passes the end while the game runs and a level is open. The win
// that follows comes too late to count, and the player must still get home from it.
TEST_P(EachMiniEvent, MayEndDuringALevel) {
  OpenStep();
  game.MoveCalendar(mesa().GetTimeLeft() + 60);
  game.Step(5);
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_EQ(mesa().state, EnumMesaState::FinishedIgnored);
  ExpectTheNextRuns();
}

// Nine rows for three tests make 27 runs. A new row needs the totals of all its gifts, since the
// first test compares them exactly.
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

// Lesson is for players who don't follow the lesson, but go away.
struct Lesson : testing::TestWithParam<EnumMesaType> {};
// The player does nothing but come home. A lesson that needed a certain press to end would leave
// IsTutored false here.
TEST_P(Lesson, EndsAndLeavesThePlayerInTheHouse) {
  GameState state = TurnOf(GetParam());
  // Has to be set before the game is built from the state.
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

// GuidedLesson is for players who follow the lesson: they read the rules, and are then shown the gifts.
struct GuidedLesson : testing::TestWithParam<std::pair<EnumMesaType, const char*>> {};
// Goes through the lesson in its order: bubble, button, rules, gifts, and at last the button that
// leads into a level. The final press shows that the lesson has let go of the window.
TEST_P(GuidedLesson, OpensTheRulesAndThenShowsTheGifts) {
  GameState state = TurnOf(GetParam().first);
  state.knows_everything = false;
  PlayedGame game(state);
  // ComeHomeUnless answers false when its condition stopped it on the way, so false is the good
  // outcome here: the bubble is up.
  ASSERT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITutorialBubble>(); })) << game.OpenWindows();
  game.Press(GetParam().second);
  MesaBase& mesa = *game.root().mesa_manager->FindById(std::uint32_t(GetParam().first));
  // The name of the rules window depends on the type, with just two known here. A third row in the
  // table below needs its own name in this choice.
  ASSERT_TRUE(
      game.WaitFor(GetParam().first == EnumMesaType::FosterKid ? "UIMesaFosterKidGuide" : "UIMesaNestlingGuide"))
      << game.OpenWindows();
  game.Press("continue_btn");
  static const MesaUIEventQueue::Types GIFTS{EnumMesaUIEvent::M3RewardsIntroMain};
  // The introduction of the gifts is a queued event, so it is over when none of that kind is left
  // for this mini-event.
  EXPECT_TRUE(game.StepUntil([&] { return mesa.hub.ui_events.Count(&mesa, &GIFTS) == 0; }, 20));
  EXPECT_TRUE(mesa.IsTutored());
  game.Press("play_btn");
  EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIM3LevelDescription>() != nullptr; }, 5)) << game.OpenWindows();
}
// The second value is the button that has to be pressed while the lesson's bubble is open.
INSTANTIATE_TEST_SUITE_P(All, GuidedLesson,
                         testing::Values(std::pair{EnumMesaType::FosterKid, "event_baby_btn"},
                                         std::pair{EnumMesaType::Nestling21, "event_btn"}));

// Both things are for players who lack the first one.
TEST(MiniEvents, AGiftIsGivenAsItWasShown) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  MesaJigsaw& jigsaw = *game.root().mesa_manager->Get<MesaJigsaw>();
  // The configuration is const for the game. The test changes it in place, after the game has been
  // built and before the milestone is reached.
  std::vector<ItemAmount>& gift = const_cast<ConfMesa&>(jigsaw.conf).milestones[0].reward;
  const std::uint32_t uniform = Configs::ID("@item/dress/rire/postmistress");
  gift = {IInventory::MakeItem(uniform, 1), IInventory::MakeItem(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), 1)};
  // Both items have the same condition, that the uniform is missing. Giving the uniform makes it
  // false, so a game that checked again for the hammer would hold it back. The conditions must
  // therefore be settled once for the whole gift.
  for (ItemAmount& item : gift) item.condition = vexa::Reference("battle_pass", "lacks_uniform");
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  // Three victories are what this test needs to reach the first milestone.
  for (int i = 0; i < 3; ++i) jigsaw.m3_gameplay->TrackVictory();
  ShowAll(game, jigsaw);
  EXPECT_EQ(game.inventory().GetTotalAmount(uniform), 1);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
}

// SecondTurnOf prepares a game in which all mini-events have been there once, and this is the only one whose rest is
// over.
GameState SecondTurnOf(EnumMesaType type) {
  GameState state = TurnOf(type);
  // The type is captured by value, since the state with this function in it outlives the call that
  // made it.
  state.prepare = [type](PlayedGame& game) {
    for (MesaBase* mesa : game.root().mesa_manager->GetAll<MesaBase>()) {
      mesa->state = EnumMesaState::FinishedComplete;
      // The chosen one finished four days ago, all others an hour ago. The stamps are counted back
      // from the game's current time.
      const std::int64_t rest = mesa->id == std::uint32_t(type) ? 4 * PlayedGame::DAY : PlayedGame::HOUR;
      mesa->finish_stamp = std::uint32_t(G::GetTimeStamp() - rest);
    }
  };
  return state;
}

struct SecondRound : testing::TestWithParam<EnumMesaType> {};
// A mini-event that was finished once has to start again by itself, with its progress back at zero
// but without owing the lesson, and then end with its time like the first run.
TEST_P(SecondRound, BeginsAnew) {
  PlayedGame game(SecondTurnOf(GetParam()));
  MesaBase& mesa = *game.root().mesa_manager->FindById(std::uint32_t(GetParam()));
  // Goes on day by day until the start, for at most 70 days. If it hasn't come by then, the check
  // of IsActive below fails.
  for (int day = 0; day < 70 && !mesa.IsActive(); ++day) {
    game.MoveCalendar(game.DAY);
    // Moving the other finishes along with the clock keeps their rest at one hour: after three
    // days they still seem to have finished an hour ago. Otherwise one of them could start first
    // and take the turn.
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
  // Looked up again instead of using the reference from before the restart.
  EXPECT_FALSE(game.root().mesa_manager->FindById(std::uint32_t(GetParam()))->IsActive());
}
INSTANTIATE_TEST_SUITE_P(All, SecondRound,
                         testing::Values(EnumMesaType::Jigsaw, EnumMesaType::Horoscope01Aries22,
                                         EnumMesaType::Serial01TrainTravel23_A, EnumMesaType::FosterKid,
                                         EnumMesaType::Nestling21, EnumMesaType::Advent01Christmas23,
                                         EnumMesaType::PersianRug22));

TEST(MiniEventReminder, IsGivenUpWithoutAHud) {
  PlayedGame game(TurnOf(EnumMesaType::FosterKid));
  game.ComeHome();
  auto& ui = dynamic_cast<MesaUIBase&>(*MesaOf(game, EnumMesaType::FosterKid).ui);
  // Coming home may have used up the reminder. Clearing both the mark for this run and the counted
  // limit makes it due again, which the check further down confirms.
  ui.has_shown_reminder_this_session = false;
  game.root().limits->Remove(ui.play_reminder_limit);
  UI::Close<UIIdleHud>({.immediately = true});
  RemindMesaPlay reminder(MesaUIPlayReminderType::DuringIdleHUD);
  game.root().ui_attention->Regen();
  EXPECT_TRUE(ui.ShouldShowPlayReminder());
  reminder.init();
  // The reminder is due but has no HUD to point at. It must report success in its first execution,
  // or whatever waits for it would be stuck.
  EXPECT_EQ(reminder.execute(), BHS::SUCCESS);
}

// A cutscene may tell the beginning and the end of a mini-event.
TEST(MiniEvents, CutscenesLeadOn) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  const std::uint32_t scene = game.root().conf->ValidID("@cutscenes/seasons/post_roads/signpost");
  auto& jigsaw = dynamic_cast<MesaJigsaw&>(MesaOf(game, EnumMesaType::Jigsaw));
  MesaBase& next = MesaOf(game, EnumMesaType::Horoscope01Aries22);
  // The same short scene serves as the outro of one mini-event and the intro of the next, so both
  // ways into a cutscene are taken in one game.
  const_cast<ConfMesa&>(jigsaw.conf).cutscene_outro_success = scene;
  const_cast<ConfMesa&>(next.conf).cutscene_intro = scene;
  FinishJigsaw(game, EnumMesaType::Jigsaw);
  // Shows that the outro led on to the window that follows it, instead of ending the sequence.
  EXPECT_TRUE(game.windows_seen.contains("UIMesaJigsawLocationPillow"));
  game.MoveCalendar(game.HOUR);
  game.Step(1);
  game.ComeHome();
  EXPECT_TRUE(next.IsActive());
  // The intro scene must not swallow the start: after it the next mini-event is running, its
  // lesson is done, and the player stands in the house.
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
  // The second round proves the point: the scene cut off in the first has to come up again. The
  // busy mark must be gone after each cut, since the next way home depends on it.
  for (int i = 0; i < 2; ++i) {
    ASSERT_FALSE(game.ComeHomeUnless(in_scene)) << i;
    G::self->idle_mode->ForceStopEventCutscene();
    EXPECT_FALSE(game.root().idle_mode->mesa_ui_helper->busy) << "it would keep all else from the player";
  }
  // This time nothing stops the scene, so it plays to its end and the lesson counts as done.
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
  // Asked directly after the profile closes, without a step in between, so even a brief return of
  // the window would be caught.
  EXPECT_FALSE(UI::Exists<UIMesaAvatarReward>());
}

TEST(MiniEvents, LivesComeBackOnlyWhileThereIsTimeToPlay) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  MesaBase& kid = MesaOf(game, FosterKid);
  // Queued by hand as a change from 0 to 3 lives. The queue is saved, so the event outlives the
  // restart, which takes place after the mini-event's end. Its window must then stay away.
  kid.hub.ui_events.Add<MesaUIEventM3LivesChanged>(kid, 0, 3);
  game.Restart(kid.GetTimeLeft() + 60);
  game.ComeHome();
  EXPECT_FALSE(game.windows_seen.contains("UIMesaFosterKidLivesRestored"));
}

TEST(MiniEvents, TheWaitForLivesBeginsWithTheLoss) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  game.inventory().SetTotalAmount(EnumStock::MESA_FK_LIFE, 1);
  PressPlay(game, MesaOf(game, FosterKid));
  game.EnterLevel();
  // A move is made before giving up, so that the level counts as played and lost.
  game.MakeMove();
  UIM3::active->EndGame({.is_win = false});
  ASSERT_TRUE(game.StepUntil([&] { return game.Has(EnumStock::MESA_FK_LIFE) == 0; }, 5));
  // The lives must come back for time spent outside the game, counted from the loss. Three hours
  // away are enough to go from none to 3.
  game.Restart(3 * PlayedGame::HOUR);
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::MESA_FK_LIFE), 3);
}

TEST(MiniEvents, APresentationShowsTheOneItIsFor) {
  // The doubled braces are escapes and come out as single ones around the JSON object; the
  // numbered ones take the type and the time, a day after the game's first day.
  const std::string schedule = Format("{{\"mesa_type\": {0}, \"ftime\": {1}}}",
                                      {std::uint32_t(Nestling21), PlayedGame::FIRST_DAY + PlayedGame::DAY});
  // The entry must be in the preferences before the game starts. The lambda refers to the local
  // string, which was declared earlier and so outlives the game.
  PlayedGame game({.level = 15, .knows_everything = true, .has_mini_events = true, .before_start = [&](PlayedGame&) {
                     engine::Preferences::Get().SetString(MesaSchedulerDemo::PREF_KEY, schedule);
                   }});
  game.ComeHome();
  EXPECT_TRUE(MesaOf(game, Nestling21).IsActive());
}

TEST(MiniEvents, AnEndingLeavesTheOfferToPlayAgain) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  MesaOf(game, Jigsaw).Finish();
  // The offer is made after the ending. Load drops other events that follow an ending of the same
  // mini-event, so this relies on its exception for the offer.
  MesaOf(game, Jigsaw).RemindRestart(0);
  game.Restart();
  game.ComeHome();
  EXPECT_TRUE(MesaOf(game, Jigsaw).IsActive());
}

TEST(MiniEvents, AWindowThatFailsGivesTheHouseBack) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  // Sets the mode alone; the test opens no window for it. The house has to notice and bring its
  // HUD back.
  UIMesaFullscreenBase::SetUIMesaMode(MesaOf(game, FosterKid));
  game.Step(5);
  EXPECT_TRUE(GameModeIdle::IdleHUDExists()) << game.OpenWindows();
}

TEST(MiniEvents, AnAvatarLiesInItsBoxAndIsNewOnce) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  MesaBase& jigsaw = MesaOf(game, Jigsaw);
  auto& gifts = const_cast<ConfMesa&>(jigsaw.conf).milestones;
  // Two milestones give the same avatar, so the second time the player owns it already.
  gifts[0].reward = gifts[1].reward = {IInventory::MakeItem(Configs::ID("@item/avatar/rug"), 1)};
  for (const bool is_new : {true, false}) {
    Win(jigsaw, 3);
    jigsaw.ui->ShowMainUI();
    EXPECT_EQ(game.Await<UIMesaJigsawMilestone>().rewards.size(), 1u);
    // ComeHomeUnless is false when the avatar's window stopped it, so asks is true in the first
    // round and must be false in the second. The box shows one reward both times.
    const bool asks = !game.ComeHomeUnless([] { return UI::Exists<UIMesaAvatarReward>(); });
    EXPECT_EQ(asks, is_new);
    EXPECT_TRUE(game.inventory().Has(gifts[0].reward)) << "the profile has to list it";
    game.ComeHome();
  }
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
  // The nestling must be above the middle between the ninth leaf and the mother: with the leaf at
  // 2 and the mother at 6, higher than 4. This leaves room for its exact place beside her.
  EXPECT_GT(height_of("nestling"), (leaf + height_of("mother")) / 2);
}

// Else it would wait behind the mini-event's icon after the next start.
TEST(MiniEvents, AGiftIsThePlayersThoughItsWindowIsCutOff) {
  struct Gift {
    EnumMesaType type;
    int wins;
    const char* window;
  };
  for (const Gift& gift :
       {Gift{FosterKid, 2, "UIMesaFosterKidMilestone"}, Gift{Nestling21, 3, "UIMesaNestlingMilestone"}}) {
    PlayedGame game(TurnOf(gift.type));
    game.ComeHome();
    WinUnseen(MesaOf(game, gift.type), gift.wins);
    // Copied before the kill, like the amount below, so both can be compared with the game that
    // comes after. The amount is read before the window opens, since the gift may be given as soon
    // as it does.
    const SettledItem won = MesaOf(game, gift.type).RewardOfMilestone(0).front();
    const std::int64_t before = game.inventory().GetTotalAmount(won.proto_id);
    MesaOf(game, gift.type).ui->ShowMainUI();
    ASSERT_TRUE(game.WaitFor(gift.window)) << game.OpenWindows();
    game.Kill();
    // The exact sum rules out both a lost gift and one given twice.
    EXPECT_EQ(game.inventory().GetTotalAmount(won.proto_id), before + won.amount);
  }
}

TEST(MiniEvents, NobodyLeavesBeforeTheGiftWasSeen) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  MesaBase& kid = MesaOf(game, FosterKid);
  // One unseen win and the one played below make two, as many as reach this mini-event's first
  // milestone in the test above.
  WinUnseen(kid, 1);
  PressPlay(game, kid);
  game.EnterLevel();
  game.WinOpenLevel();
  // The player tries to leave as soon as the level is won. The gift's window must come up all the
  // same.
  game.Press("backwards_btn");
  EXPECT_TRUE(game.WaitFor("UIMesaFosterKidMilestone")) << game.OpenWindows();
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
    // The path leads to the first plate inside the bubble, so the check fails for a bubble that
    // opens empty.
    const std::string slot = of.bubble + std::string("/gifts_message_anim/plate_01");
    // The second round finds a bubble that closes but can't be opened again. The tap near the
    // corner is what dismisses it.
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

TEST(MiniEvents, NobodyWaitsForLivesThatComeTooLate) {
  PlayedGame game(TurnOf(FosterKid));
  game.ComeHome();
  // Leaves exactly one hour of the mini-event, and the next line takes all lives away.
  game.MoveCalendar(MesaOf(game, FosterKid).GetTimeLeft() - game.HOUR);
  game.inventory().SetTotalAmount(EnumStock::MESA_FK_LIFE, 0);
  ShowAll(game, MesaOf(game, FosterKid));
  game.root().idle_mode->ShowMoreLives();
  // The text at the top has to be hidden, as no life would come back in the hour that is left.
  EXPECT_FALSE(game.Await<UIMesaAddLives>().Part("pivot_anchor/pivot_anim/top_text")->IsActiveSelf());
}

// The lesson may be over before its window opens.
TEST(MiniEvents, TheNestlingStaysBelowTheFirstLevelUntilThatIsWon) {
  PlayedGame game(TurnOf(Nestling21));
  game.ComeHome();
  ShowAll(game, MesaOf(game, Nestling21));
  UIWindowBase& tree = *UI::Find(WindowClass::Named("UIMesaNestling"));
  const Place leaf = tree.Part("scroll_anchor/scroll_view/viewport/content/background_part01/level_01");
  // No level has been won yet, so the nestling must be lower than the first leaf, even when the
  // lesson was over before the tree opened.
  EXPECT_LT(tree.Part("nestling")->transform.Position().y, leaf->transform.Position().y);
}

}  // namespace
}  // namespace game
