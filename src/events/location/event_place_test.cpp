#include <gtest/gtest.h>

#include "common/object_tree.h"
#include "engine/canvas/label.h"
#include "engine/device/screen.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/location/gvnt_location_windows.h"
#include "events/location/ui_gvnt_location.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/location/ui_gvnt_locations.h"
#include "events/location/ui_transition_mansion_theater.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "progression/lives/ui_add_lives.h"
#include "records/events/merge_field.h"
#include "records/events/rewards.h"
#include "records/world/presentation.h"
#include "save/configs.h"
#include "testing/game/event_at_home.h"
#include "testing/game/live_script.h"
#include "testing/gateway/live_events_service.h"
#include "testing/visits/visits.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/scene/world_scene.h"

namespace game {
namespace {

TEST(EventPlace, LeadsHomeWhenItIsCompleteAndCanBeVisitedAgain) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  GvntBase& event = MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  G::self->conf->Foreach<ProtoGvntLocationDecor>(
      [&](const ProtoGvntLocationDecor& piece) { game.inventory().Add(piece.id, 1); });
  while (!event.progress().IsProgressCompleted() && event.progress().ClaimNextReward()) {
  }
  dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  event.ui_actions.Location(GvntLocationMode::Idle);
  game.Await<UIGvntLocationCongratulations>();
  game.Tap(engine::Screen::Get().Size() * 0.5f);
  game.ComeHome();
  EXPECT_FALSE(UI::Exists<UIGvntLocation>());

  event.progress().ClaimNextReward();  // a box from the field that goes on
  UIGvntLocations::Open();
  game.Await<UIGvntLocations>();
  game.Press("plate_01_anchor(Clone)/plate_01_anim");
  game.Await<UIGvntLocation>();
  game.Step(3);
  EXPECT_EQ(game.Text("progressbar_anim/text_progress"), "6/6");
  game.ComeHome();
  EXPECT_FALSE(UI::Exists<UIGvntLocation>());
}

TEST(EventPlace, OpensFromTheMarkInTheHouse) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  const auto& conf = G::self->conf->Get<ConfGvntWithLocation>("@gvnt/hills_greenhouse22");
  const_cast<std::string&>(conf.location_marker_path) = "visual/fairground/fair_theme";
  MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  const auto& mark = game.Await<UIGvntAreaMarker>();
  G::self->idle_mode->camera_control->FocusCameraOn(*mark.target);
  game.Step(2);
  game.Tap(game.ScreenPoint(mark.Part("quest_mark_anim/quest_mark_btn")));
  game.Await<UIGvntLocation>();
}

TEST(EventPlace, LeadsHomeWhenTheEventGoesWhileThePlayerGetsLives) {
  constexpr EnumGvntType TYPE = EnumGvntType::HillsGreenhouse22;
  PlayedGame game({.level = 50, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(TYPE, 3 * game.DAY);
                   }});
  GvntBase& event = MeetEvent(game, TYPE);
  dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  event.ui_actions.Location(GvntLocationMode::Idle);
  event.ui_actions.LocationHud(false);
  game.Await<UIGvntLocationHud>();
  G::self->idle_mode->ShowMoreLives();
  auto& lives = game.Await<UIAddLives>();
  ++game.gateway.Get<LiveEventsService>().events[0].id;  // the next one takes its place
  ASSERT_TRUE(game.StepUntil([&event] { return GvntExtensions::IsFinished(event); }, 70));
  lives.CloseSelf();
  game.Await<UIGvntLocationHud>();
  game.ComeHome();
}

TEST(EventPlace, CanBeVisitedUntilTheEventComesAgain) {
  constexpr EnumGvntType TYPE = EnumGvntType::HillsGreenhouse22;
  PlayedGame game({.level = 50, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(TYPE);
                   }});
  const GvntBase& event = MeetEvent(game, TYPE);
  while (!event.progress().IsProgressCompleted()) event.progress().ClaimNextReward();
  game.MoveCalendar(3 * game.DAY);
  game.ComeHome();
  const GvntHub& hub = event.hub;
  EXPECT_EQ(UIGvntLocations::GetList(hub).size(), 1u);
  game.gateway.Get<LiveEventsService>().Announce(TYPE);
  ASSERT_TRUE(game.StepUntil([&] { return hub.FindAvailable(TYPE)->SecondsLeft() > 0; }, 70));
  EXPECT_TRUE(UIGvntLocations::GetList(hub).empty()) << "the place is empty again";
}

TEST(EventPlace, LeadsHomeWhereverAScriptLeads) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  RunLiveScript({vexa::Call("UIShowCurrentGvntLocation")});
  game.Await<UIGvntLocationHud>();
  game.ComeHome();
  RunLiveScript({vexa::Call("UIShowCurrentGvnt")});
  game.Await<UIGvntMergeField>();
  game.PressBack();
  game.Await<UIGvntLocationHud>();
  game.ComeHome();
}

TEST(EventPlace, TheBackKeyLeavesWhatLiesOverIt) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  game.Press("hills_greenhouse22/icon_btn");
  game.Await<UIGvntMergeField>();
  game.Await<UIGvntLocationHud>();
  game.PressBack();
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UIGvntMergeField>());
  EXPECT_TRUE(UI::Exists<UIGvntLocationHud>());
  game.ComeHome();
}

TEST(EventPlace, HasItsButtonsAgainAfterThePreview) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  game.Press("hills_greenhouse22/icon_btn");
  game.Await<UIGvntMergeField>();
  game.Press("plate_with_text_btn");
  game.Await<UIGvntLocationPreview>();
  game.Press("back_btn_img");
  game.Await<UIGvntMergeField>();
  game.Press("top_panel_anchor/close_btn");
  game.Step(3);
  auto& buttons = game.Await<UIGvntLocationHud>();
  EXPECT_TRUE(buttons.EnsureComponent<Animator>().IsIn(UIAppearAnimations::StateOpened));
}

TEST(EventPlace, HidesWhatIsSaidInTheHouse) {
  GameState state = WithEvent(EnumGvntType::HillsGreenhouse22);
  state.level = 56;  // the next task is where the people are
  PlayedGame game(std::move(state));
  MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  RunLiveScript({vexa::Call("UIShowCurrentGvntLocation")});
  game.Await<UIGvntLocationHud>();
  const auto says_something = [] {
    std::vector<engine::Label*> lines;
    Place(*WorldScene::GetCutsceneRootUI())["cutscene_bubble_canvas"]->CollectInChildren(lines,
                                                                                         engine::Search::ActiveOnly);
    return !lines.empty();
  };
  EXPECT_FALSE(game.StepUntil(says_something, 30));
  game.ComeHome();
  EXPECT_TRUE(game.StepUntil(says_something, 60));
}

// The cutscene on the way home is one that the event's configuration may add.
TEST(EventPlace, TellsItsStoryOnceAndLeadsHome) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  GvntBase& event = MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  auto& conf = G::self->conf->Get<ConfGvntWithLocation>(event.base_config.id);
  conf.cutscenes.returned = Configs::ID("@cutscenes/idle/cat");
  auto& place = dynamic_cast<IGvntWithLocation&>(event);
  for (const float patience : {300.0f, 0.0f}) {
    place.SetUIGvntMode();
    conf.cutscenes.during_by_progress.resize(1);
    conf.cutscenes.during_by_progress[0].id = conf.cutscenes.returned;
    event.ui_actions.Location(GvntLocationMode::Idle);
    event.ui_actions.LocationHud(false);
    EXPECT_TRUE(game.StepUntil([&] { return event.progress().HasSeenDuring(0); }, patience));
    game.Step(3);
    game.Await<UIGvntLocationHud>();
    game.ComeHome();
  }
  place.SetUIGvntMode();
  event.ui_actions.Location(GvntLocationMode::Completed);
  game.Await<UIGvntLocation>();
  EXPECT_TRUE(game.StepUntil([&] { return game.IsAtHome(); }, 300));
}

// The buttons come back while they are going, as after a scene that is over at once.
TEST(EventPlace, GetsItsButtonsBackWhileTheyAreGoing) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  GvntBase& event = MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  event.ui_actions.Location(GvntLocationMode::Idle);
  event.ui_actions.LocationHud(false);
  game.Await<UIGvntLocationHud>();
  UI::Close<UIGvntLocationHud>();
  UIGvntLocationHud::Show(event, false);
  game.Await<UIGvntLocationHud>();
  game.ComeHome();
}

// The place has a single box, and gifts on three steps of its way.
TEST(EventPlace, ShowsTheNextGiftWhenTheFirstIsWon) {
  PlayedGame game("event_place");
  FindVisit("event_place").lead(game);
  game.Press("progressbar_anim/gift_btn");
  game.Step(1);
  EXPECT_TRUE(UI::Find<UIGvntLocationHud>()->Part("toolltip_gift")->IsActive());
}

TEST(EventPlace, HasNoButtonsAtHome) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  GvntBase& event = MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  game.ComeHome();
  event.ui_actions.LocationHud(false);
  game.Step(1);
  EXPECT_FALSE(UI::RequiresUserInteraction()) << "something waits, and keeps the house's buttons hidden";
}

TEST(EventPlace, LeadsHomeWithoutCongratulations) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  GvntBase& event = MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  G::self->conf->Get<ConfGvntUIActions>(event.base_config.ui_actions).location_congratulations = {};
  while (!event.progress().IsProgressCompleted() && event.progress().ClaimNextReward()) {
  }
  G::self->conf->Foreach<ProtoGvntLocationDecor>(
      [&](const ProtoGvntLocationDecor& piece) { game.inventory().Add(piece.id, 1); });
  dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  event.ui_actions.Location(GvntLocationMode::Idle);
  EXPECT_TRUE(game.StepUntil([&] { return game.IsAtHome(); }, 20));
}

TEST(EventPlace, GivesTheTasksTheirMarksBackAfterALevel) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  RunLiveScript({vexa::Call("UIShowCurrentGvntLocation")});
  game.Await<UIGvntLocationHud>();
  game.SkipBonusLevels();
  game.Press("play_btn_anchor/play_btn_anim");
  game.EnterLevel();
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_TRUE(UI::Exists<UIQuestMarker>());
}

TEST(EventPlace, StaysAwayOnceAllIsWonAndNothingFollows) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  GvntBase& event = MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  G::self->conf->Get<ConfGvntUIActions>(event.base_config.ui_actions).special_shop = {};
  while (!event.progress().IsProgressCompleted()) game.inventory().Add(*event.progress().ClaimNextReward());
  game.WinLevel();
  game.ComeHome();
  EXPECT_FALSE(game.windows_seen.contains("UIGvntLocation")) << "what levels bring is of no use any more";
}

TEST(EventPlace, LeadsHomeWithoutItsStoryOrItsButtons) {
  PlayedGame game{WithEvent(EnumGvntType::HillsGreenhouse22)};
  GvntBase& event = MeetEvent(game, EnumGvntType::HillsGreenhouse22);
  auto& story = G::self->conf->Get<ConfGvntWithLocation>(event.base_config.id).cutscenes.during_by_progress;
  story.resize(1);
  story[0].id = 12345;
  dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  event.ui_actions.Location(GvntLocationMode::Idle);
  event.ui_actions.LocationHud(false);
  game.Await<UIGvntLocationHud>();
  game.Step(3);
  EXPECT_TRUE(UI::Exists<UIGvntLocationHud>());

  G::self->conf->Get<ConfGvntUIActions>(event.base_config.ui_actions).location_hud = {};
  UI::Close<UIGvntLocationHud>();
  game.Step(2);
  UIGvntLocation::TryShowNewDecor(*event.progress().ClaimNextReward());
  game.Step(10);
  EXPECT_TRUE(UI::input_enabled());
}

TEST(EventPlace, TheHouseCanBeVisitedFromTheTheatre) {
  PlayedGame game({.level = 20, .knows_everything = true});
  game.ComeHome();
  GameModeIdle& idle = *G::self->idle_mode;
  auto& talks = const_cast<ConfVisitMansion&>(G::self->conf->Get<ConfVisitMansion>("@visit_mansion"));
  talks.cutscene_dialogues.insert(talks.cutscene_dialogues.begin(), 0);  // a release has removed the first
  idle.SetupForCutscene(Configs::ID("@cutscenes/theatre/rehearsal"));
  idle.LocationGoBackToTheatre();
  for (int visit = 0; visit < 2; ++visit) {
    SCOPED_TRACE(visit);
    game.ComeHome();
    ASSERT_TRUE(G::self->IsInTheatre());
    UIGvntLocations::Open();
    game.Await<UIGvntLocations>();
    game.Press("plate_00_anchor/plate_00_anim");
    game.ComeHomeUnless([] { return UI::Find<UITransitionMansionTheater>() != nullptr; });  // there may be a talk
    game.Step(5);
    EXPECT_FALSE(G::self->IsInTheatre());
    EXPECT_FALSE(UI::RequiresUserInteraction()) << "the theatre's buttons want to come";
    EXPECT_EQ(Preferences::Get().GetInt("pref__key_go_to_mansion_dialog_idx"), 1);
    game.Press("btn_anim/backwards_btn");
    game.Step(2);
  }
}

}  // namespace
}  // namespace game
