/*
 * Plays jigsaw events in a whole game and checks what the player sees and keeps: windows, the
 * progress bar, decorations in the house, and progress after a loss. A typical test starts a
 * PlayedGame from a prepared state, comes home, then wins, loses or presses buttons and looks at
 * the result. Several tests change the milestones in the event's settings first, so that a chosen
 * number of wins leads exactly to the case they need.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/motion/animator.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/minievents_test.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/visits/visits.h"
#include "ui/place.h"
#include "world/festival/festive_decor_state.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

using enum EnumMesaType;

// A HUD that came back before would lie over it.
TEST(Jigsaw, ShowsItsEndingBeforeTheHouseGoesOn) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  bool goes_on = false;
  // The callback marks the moment when the house may go on. It must still be unset while the
  // picture's window is open, and set once ComeHome has brought the game back.
  game.root().mesa_manager->FindById(std::uint32_t(EnumMesaType::Jigsaw))->ui->ShowFinishConfirmation(true, [&] {
    goes_on = true;
  });
  ASSERT_TRUE(game.WaitFor("UIMesaJigsawLocationPillow"));
  EXPECT_FALSE(goes_on);
  game.ComeHome();
  EXPECT_TRUE(goes_on);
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
  // Level 31 is a bonus level, as the window awaited below shows. The event is asserted to be
  // active first, or the card could be absent merely because no jigsaw is running.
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
  // Looks the lion up afresh at each call, so no pointer has to survive Restart. A lion that is
  // absent, hidden or in a state other than 1 counts as not standing.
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
  // The sculpture is finished while the game is at the theatre, and the lion is looked for only
  // after a second move, so the finished state has to reach a location that is set up later.
  go_to("@cutscenes/theatre/rehearsal");
  FinishJigsaw(game, EnumMesaType::Sculpture);
  go_to("@cutscenes/sorting_room/map");
  const SceneObject* const lion =
      game.root().location_context->current_location()->FindObject("visual(Clone)/backyard/lion");
  ASSERT_TRUE(lion);
  EXPECT_TRUE(lion->IsActive());
  EXPECT_EQ(lion->Get<LocationObject>()->state, 1);
}

TEST(MiniEvents, AJigsawLosesWhatWasWonSinceTheLastGift) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  // The first gift comes at 3 wins, so only the fourth win lies beyond it, and the loss takes the
  // progress from 4 back to 3.
  for (int i = 0; i < 4; ++i) game.WinLevel();
  game.LoseLevel();
  EXPECT_EQ(game.root().mesa_manager->Get<MesaJigsaw>()->gameplay->GetProgressCurrent(), 3);
}

TEST(MiniEvents, AJigsawPassesOverNoBonusLevel) {
  PlayedGame game({.level = 31, .knows_everything = true});
  FindVisit("jigsaw_half").lead(game);
  game.Press("btn_container/green_btn");
  game.EnterLevel();
  // The level entered must be the bonus level 31 itself; had the jigsaw passed over it, this would
  // be false.
  EXPECT_TRUE(game.mode().current_game->IsBonusLevel());
}

TEST(MiniEvents, AJigsawIsFinishedWithItsLastGift) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  MesaBase& jigsaw = MesaOf(game, Jigsaw);
  // Cutting the settings to two milestones makes the second one the last. Three wins reach the
  // first and bring the congrats of the pillow theme; three more reach the second and bring its
  // final_congrats.
  const_cast<ConfMesa&>(jigsaw.conf).milestones.resize(2);
  for (const char* says : {"Часть вышивки готова!", "Вы закончили вышивку!"}) {
    Win(jigsaw, 3);
    jigsaw.ui->ShowMainUI();
    EXPECT_EQ(game.Await<UIMesaJigsawMilestone>().Part("message_text")->Get<Label>()->text, says);
    game.ComeHome();
  }
}

// Who has the avatar would get coins in its place.
TEST(MiniEvents, AJigsawGivesAnAvatarOnceThoughItsWindowIsCutOff) {
  GameState state = TurnOf(Jigsaw);
  state.before_start = [](PlayedGame& game) {
    // Makes the first gift the reward of the last item in the advent's shop, which is the avatar
    // counted at the end.
    game.update = [](Configs& configs) {
      configs.Get<ConfMesa>(std::uint32_t(Jigsaw)).milestones[0].reward =
          GameplayOf<ConfMesaGameplayAdvent>(configs, Advent01Christmas23).shop_items.back().reward;
    };
  };
  PlayedGame game(state);
  game.ComeHome();
  // Coins are counted before the wins. A second grant would raise them and not the number of
  // avatars, so the test needs both checks at its end.
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  Win(MesaOf(game, Jigsaw), 3);
  MesaOf(game, Jigsaw).ui->ShowMainUI();
  game.Await<UIMesaJigsawMilestone>();
  game.Kill();
  game.ComeHome();
  ShowAll(game, MesaOf(game, Jigsaw));
  EXPECT_EQ(game.inventory().GetTotalAmount(Configs::ID("@item/avatar/advent")), 1);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

TEST(MiniEvents, AJigsawWarnsAlsoFarFromItsNextGift) {
  PlayedGame game(TurnOf(PersianRug22));
  game.ComeHome();
  MesaBase& rug = MesaOf(game, PersianRug22);
  auto& gifts = const_cast<ConfMesa&>(rug.conf).milestones;
  gifts.resize(2);
  // With one gift at 3 and the next at 16, the way has 16 - 3 + 1 = 14 steps, more than the ten
  // places of FailedBubbleProgress. At 12 wins its mark comes to (12 - 3 + 2) * 10 / 14 = 7.
  gifts[1].progress = 16;
  Win(rug, 12);
  rug.hub.ui_events.RemoveAllRelated(rug);
  game.LoseLevel();
  EXPECT_EQ(rug.gameplay->GetProgressCurrent(), 3);
}

// Who has finished the story goes on with the champions' levels. They count only for a jigsaw that lists them.
TEST(MiniEvents, AJigsawComesToWhoHasLevelsForIt) {
  for (const bool counts_champions : {false, true}) {
    GameState state = TurnOf(Jigsaw);
    state.level = 201;
    state.with_server = true;
    state.before_start = [=](PlayedGame& game) {
      PlayedTmnt::Announce(game, EnumTmntType::Champs);
      // The early return leaves the settings as they are. The other run keeps just the first level
      // sequence, and the jigsaw must then stay inactive.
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
    // The second gift is moved before the window opens. Its box must then stand at the circle of
    // the new step, within 0.01, and the circle after it must be hidden.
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
  // The fifth gift moves to 16, so 17 wins are past it and on the way to the sixth. The copy
  // pushed above makes sure that there is one.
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
    // Both runs must end in the same picture. In one the win still waits to be shown, in the other
    // its event is dropped as if the player had seen it.
    if (has_seen_the_win) rug.hub.ui_events.RemoveAllRelated(rug, EnumMesaUIEvent::ProgressChanged);
    ShowAll(game, rug);
    game.Step(2);
    const Place bar = UI::Find(*rug.ui->GetMainUIType())->Part("ui_safe_area/progressbar_anim");
    EXPECT_TRUE(bar["lockboxes/lockbox_03"].As<Animator>().IsIn("opened"));
    EXPECT_FALSE(bar["earned_tags/progress_earned_tag_03"]->IsActive());
  }
}

}  // namespace
}  // namespace game
