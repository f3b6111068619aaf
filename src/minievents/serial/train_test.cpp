/*
 * Plays the train event in a whole simulated game: its first lesson, its map after wins and
 * losses, and what its stations hand out. Most tests begin with a game in which the event has its
 * turn, bring the player home, win or lose levels, and then look at windows or the inventory.
 * Several change configs or saved progress in between, to show that a journey under way survives
 * it. Hooks that change configs are set before the start or restart that is to use them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "match3/view/ui_m3.h"
#include "minievents/advent/ui_mesa_advent_rewards.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/minievents_test.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "records/events/kinds_enums.h"
#include "records/match3/failed_bubble.h"
#include "records/match3/sequences.h"
#include "records/minievents/mini_events.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumMesaType;

TEST(TrainLesson, ShowsTheTrain) {
  GameState state = TurnOf(EnumMesaType::Serial01TrainTravel23_A);
  // The lesson is for players who don't know everything yet, so this is set before the game is
  // made from the state.
  state.knows_everything = false;
  PlayedGame game(state);
  ASSERT_TRUE(game.WaitFor("UIMesaSerialWelcome"));
  game.Press("green_btn");
  EXPECT_TRUE(game.WaitFor("UIMesaSerial", 10)) << game.OpenWindows();
}

// The first dress that a station hands out changes for whom the others are.
TEST(MiniEvents, AStationHandsOutWhatItHasShown) {
  PlayedGame game(TurnOf(EnumMesaType::Serial01TrainTravel23_A));
  game.ComeHome();
  MesaSerial& train = *game.root().mesa_manager->Get<MesaSerial>();
  ItemAmount uniform = IInventory::MakeItem(Configs::ID("@item/dress/rire/postmistress"), 1);
  // The condition holds only while the player lacks the uniform, so the first dress handed out
  // could rule out the others.
  uniform.condition = vexa::Reference("battle_pass", "lacks_uniform");
  // Every step gets the same dress, so that whichever station comes first has several of them to
  // give.
  for (const ConfMesaM3CheckpointsReward& step : train.m3_gameplay->GetRewards())
    const_cast<ConfMesaM3CheckpointsReward&>(step).reward = {uniform};
  const auto waiting = [&] { return train.hub.ui_events.SelectAll<MesaUIEventApplyCumulativeRewards>(train); };
  // The bound of ten wins lets the test fail at the check below instead of running forever if no
  // station is reached.
  for (int i = 0; i < 10 && waiting().empty(); ++i) train.m3_gameplay->TrackVictory();
  ASSERT_FALSE(waiting().empty());
  const auto station = waiting().front();
  // The pick has to be taken before the hand-out, which changes the inventory that the condition
  // looks at.
  const SettledItems shown = train.m3_gameplay->PickHandOut(*station);
  train.m3_gameplay->HandOut(*station);
  // With a single dress the condition could not change between two of them, and the test would
  // show nothing.
  EXPECT_GT(shown.size(), 1u);
  EXPECT_EQ(game.inventory().GetTotalAmount(uniform.proto_id), std::ssize(shown));
}

TEST(MiniEvents, ATrainArrivesAlsoWhenAnUpdateHasShortenedItsWay) {
  // The saved progress lies once exactly at the end of the way and once two steps beyond it. Each
  // round has a game of its own, so an avatar from the first can't count in the second.
  for (const int steps_beyond : {0, 2}) {
    PlayedGame game(TurnOf(EnumMesaType::Serial01TrainTravel23_A));
    game.WinLevel();
    game.ComeHome();
    MesaBase& train = *game.root().mesa_manager->FindById(std::uint32_t(EnumMesaType::Serial01TrainTravel23_A));
    DataMesaState saved = train.Save();
    ASSERT_NE(saved.milestones_mask, 0);
    saved.current_progress = train.gameplay->GetProgressMax() + steps_beyond;
    train.Load(saved);
    // One more win has to bring the avatar, although the progress is already at its maximum or
    // above.
    game.WinLevel();
    game.ComeHome();
    EXPECT_EQ(game.inventory().GetTotalAmount(Configs::ID("@item/avatar/train")), 1) << steps_beyond;
  }
}

TEST(TrainLesson, LeavesAWayBackFromTheLives) {
  GameState state = TurnOf(EnumMesaType::Serial01TrainTravel23_A);
  state.knows_everything = false;
  PlayedGame game(state);
  ASSERT_TRUE(game.WaitFor("UIMesaSerialWelcome"));
  game.Press("green_btn");
  // The way home must be interrupted by the tutorial's bubble; getting there without it would mean
  // that the lesson was skipped.
  ASSERT_FALSE(game.ComeHomeUnless([] { return UI::Exists<UITutorialBubble>(); })) << game.OpenWindows();
  game.Press("tutorial_anim/plate_02");
  game.Step(3);
  game.Press("time_counter/plus");
  // The plus opens the offer of lives over the map, and closing it has to bring the map back into
  // a state that takes presses.
  ASSERT_TRUE(game.WaitFor("UIAddLives")) << game.OpenWindows();
  game.Press("close_btn");
  game.Step(5);
  UIWindowBase* const map = UI::Find(WindowClass::Named("UIMesaSerial"));
  ASSERT_TRUE(map) << game.OpenWindows();
  // It isn't enough that the window exists: its animator must have come to rest in the opened
  // state.
  EXPECT_TRUE(map->anims->helper->animator->IsIn("opened")) << "nothing can be pressed";
  game.Press("backwards_btn");
  // After leaving the map, the house must have its buttons back as well.
  game.Step(1.5f);
  EXPECT_TRUE(GameModeIdle::IdleHUDExists()) << "the house has no buttons";
}

TEST(MiniEvents, ATrainHandsOutWhatIsOwedWhenItsStationsHaveMoved) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  // Gloves are counted beforehand, since the player may already own some; the test is about the
  // difference.
  const std::int64_t gloves = game.Has(EnumStock::M3_BOOSTER_GLOVE);
  Win(MesaOf(game, Serial01TrainTravel23_A), 6);  // the glove is the last gain
  // Now the only station is at 6, so the stations that were passed before the restart no longer
  // exist.
  game.update = [](Configs& configs) {
    GameplayOf<ConfMesaGameplayM3Checkpoints>(configs, Serial01TrainTravel23_A).checkpoints = {6};
  };
  game.Restart();
  game.ComeHome();
  Win(MesaOf(game, Serial01TrainTravel23_A), 6);
  game.ComeHome();
  // Exactly one more: the glove is neither lost with the old stations nor given twice.
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_GLOVE), gloves + 1);
}

TEST(TrainLesson, WaitsForTheFirstJourneyThatIsSeen) {
  PlayedGame game({.level = 15, .knows_everything = true});
  auto& train = dynamic_cast<MesaSerial&>(MesaOf(game, Serial01TrainTravel23_A));
  // The journey starts and finishes without its map ever being opened, so the next one must still
  // count as the first and bring the intro and the tutorial.
  train.Start(0);
  train.Finish();
  EXPECT_TRUE(train.IsFirstStart());
}

TEST(MiniEvents, ATrainGivesItsLastSouvenirThoughAnEarlierOneWasRemoved) {
  GameState state = TurnOf(Serial01TrainTravel23_A);
  state.before_start = [](PlayedGame& game) {
    game.update = [](Configs& configs) {
      auto& steps = configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards;
      // Erasing the third entry moves all later ones up by one place, so a souvenir found by its
      // old place would be the wrong one or none.
      steps.erase(steps.begin() + 2);
    };
  };
  PlayedGame game(state);
  game.ComeHome();
  const std::int64_t rainbows = game.Has(EnumStock::M3_BOOSTER_RAINBOW);
  Win(MesaOf(game, Serial01TrainTravel23_A), 11);
  game.ComeHome();
  // The last souvenir must arrive once in spite of the shorter list.
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), rainbows + 1);
}

// The offer of more lives comes first, and the house's buttons with its end.
TEST(MiniEvents, ATrainShowsALossAlsoAfterTheLastHeart) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  // With one life left, this loss takes the last one and brings up the offer of more.
  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 1);
  game.OpenLevel();
  game.MakeMove();
  game.Step(1);
  UIM3::active->EndGame({.is_win = false});
  ASSERT_TRUE(game.WaitFor("UIAddLives")) << game.OpenWindows();
  game.Press("close_btn");
  // The map with the loss has to wait for the offer to be closed and must not be dropped because
  // of it.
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
  // One life is missing now, which the hour below gives time to restore.
  ASSERT_EQ(game.Has(EnumStock::M3_LIFE), 4);
  game.MoveCalendar(game.HOUR);
  game.Step(1);
  // The counter is read while the map is still open above the level, so it must have followed the
  // new life without being opened again.
  EXPECT_EQ(game.Text("time_counter/text_counter"), "Макс.");
}

TEST(MiniEvents, ATrainWarnsOfWhatWouldBeLost) {
  // Each row gives the wins, the tickets left, whether a level was lost after the wins, and a part
  // of the text expected in the bubble. What is at stake depends on all three: with tickets to
  // spare only one of them, with the last one also the way back to a station or to the start.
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
  // At progress 1 the step ahead has index 1, so that row must speak of the ticket without a
  // souvenir.
  const_cast<ConfMesaM3CheckpointsReward&>(train.m3_gameplay->GetRewards()[1]).reward.clear();  // no souvenir there
  const auto& conf = game.root().conf->Get<ConfUIM3FailedBubble>("@ui_m3_failed_bubble");
  SceneObject& root = *UI::Find<UIIdleHud>()->Part("ui_safe_area");
  for (const auto& of : cases) {
    // Without the reset, wins and losses would carry over from one row to the next.
    train.gameplay->Reset();
    Win(train, of.progress);
    if (of.has_failed) train.m3_gameplay->TrackLoss();
    // Tickets are set last, so that neither the wins nor the loss can change the number that the
    // bubble sees.
    game.inventory().SetTotalAmount(train.m3_gameplay->gameplay_props.conf.lives_currency, of.tickets);
    SceneObject* const bubble = train.ui->TryShowFailedBubble(conf, root, {});
    ASSERT_EQ(bubble == nullptr, of.loss.empty()) << of.progress;
    if (!bubble) continue;
    EXPECT_THAT(Place(*bubble)["bubble/text"].As<Label>().text, testing::HasSubstr(of.loss));
    // The bubble is removed and the game gets a moment, so that the next row starts without it.
    bubble->Destroy();
    game.Step(0.1f);
  }
}

TEST(MiniEvents, ATrainHasItsTicketsAlsoAfterAnUpdateHasReplacedThem) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  Win(MesaOf(game, Serial01TrainTravel23_A), 6);
  game.update = [](Configs& configs) {
    // Another item takes the place of the tickets while the journey stands at 6.
    GameplayOf<ConfMesaGameplayM3Checkpoints>(configs, Serial01TrainTravel23_A).lives_currency =
        configs.ValidID("@item/mesa/smile");
  };
  game.Restart();
  game.ComeHome();
  game.LoseLevel();
  // If the player had none of the new tickets, this loss could throw the train back; progress
  // still at 6 shows that one was there to be spent.
  EXPECT_EQ(MesaOf(game, Serial01TrainTravel23_A).gameplay->GetProgressCurrent(), 6);
}

TEST(MiniEvents, TheJourneyMayEndUnderThePreviewOfItsAvatar) {
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  ShowAll(game, MesaOf(game, Serial01TrainTravel23_A));
  // The preview lies over the map when the time runs out, so the end has to get past two open
  // windows.
  game.Await<UIMesaSerial>().ShowFinalRewardPreview();
  game.Await<UIMesaAvatarPreview>();
  // Thirty days are meant to outlast the event, and the steps after it let the game notice.
  game.MoveCalendar(30 * game.DAY);
  game.Step(5);
  game.Press("continue_btn");
  game.Step(3);
  // Going on must close the preview as well, or it would stay behind for a journey that is over.
  EXPECT_FALSE(UI::Exists<UIMesaAvatarPreview>());
}

}  // namespace
}  // namespace game
