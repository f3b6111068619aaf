#include "world/scene/world_scene_context.h"

#include <gmock/gmock.h>

#include "common/object_tree.h"
#include "engine/drawing/camera.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "ui/loading/loading_tasks.h"
#include "ui/loading/ui_loading_blackout.h"
#include "ui/loading/ui_loading_fan.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/locations/room_lazy_loader.h"
#include "world/scene/world_scene.h"
#include "world/story/story.h"

namespace game {
namespace {

using Transition = EnumSceneTransitionMode;
using testing::HasSubstr;

const std::string kRooms = "locations_mansion/visual(Clone)/";

// The real root at its title screen, where no story moves the world. One scene serves for all, emptied of its steps.
class SceneSwitch : public testing::Test {
 protected:
  SceneSwitch() { EXPECT_TRUE(game.ReachTitleScreen()); }
  ~SceneSwitch() override { EXPECT_TRUE(game.log.empty()) << game.log.front().text; }

  static WorldSceneContext& context() { return *G::self->location_context; }
  static ProtoLocation& mansion() { return G::self->conf->Get<ProtoLocation>("@locations/mansion"); }
  static CutsceneProtoScene& scene() { return G::self->conf->Get<CutsceneProtoScene>("@cutscenes/opening"); }

  WorldSceneContext::SwitchRequest To(EnumLocation location, Transition transition = Transition::Seamless) {
    context().cutscene_player = nullptr;  // it reads the record
    scene().timelines.clear();
    scene().dialogs.clear();
    scene().camera.clear();
    scene().characters.clear();
    scene().locations = {std::uint32_t(location)};
    return {.cutscene_id = scene().id,
            .do_in_background_before_loading = [this] { calls += "before "; },
            .do_in_background_after_loading = [this] { calls += "after "; },
            .on_ui_dismiss = [this] { calls += "dismiss "; },
            .on_loading_complete = [this] { calls += "complete "; },
            .transition = transition,
            .force = true};
  }
  void Switch(const WorldSceneContext::SwitchRequest& request) {
    calls.clear();
    context().SwitchToScene(request);
    ASSERT_TRUE(game.StepUntil([] { return !G::self->loader->IsBusy(); }));
  }
  // In a house that is built anew, with the camera far away from it.
  void EnterMansionFromAfar() {
    Switch(To(EnumLocation::theatre));
    LookAt({100, 0, 100});
    Switch(To(EnumLocation::mansion));
  }
  void LookAt(Vec3 point) {
    context().world->focus->transform.SetPosition(point);
    game.Step(1);
  }
  bool HasRoom(const char* name) const { return game.Find(kRooms + name) != nullptr; }

  RunningGame game;
  std::string calls;
};

TEST_F(SceneSwitch, EachTransitionCallsBackInItsOrderAndGivesInputBack) {
  const std::pair<Transition, const char*> cases[] = {{Transition::Fan, "before after dismiss complete "},
                                                      {Transition::Blackout, "before after dismiss complete "},
                                                      {Transition::Seamless, "after dismiss complete "}};
  for (const auto& [transition, order] : cases) {
    Switch(To(EnumLocation::mansion, transition));
    game.Step(1);
    EXPECT_EQ(calls, order);
    EXPECT_TRUE(context().cutscene_player);
    EXPECT_TRUE(UI::input_enabled());
    EXPECT_FALSE(UI::Exists<UILoadingHud>());
  }

  auto unchanged = To(EnumLocation::mansion, Transition::Fan);
  unchanged.force = false;
  calls.clear();
  context().SwitchToScene(unchanged);
  EXPECT_EQ(calls, "after dismiss complete ");
  EXPECT_FALSE(G::self->loader->IsBusy());
}

TEST_F(SceneSwitch, TheSamePlaceIsTakenOverAndAnotherReplacesIt) {
  Switch(To(EnumLocation::mansion));
  const Ref<Location> house = context().current_location();
  Switch(To(EnumLocation::mansion));
  EXPECT_EQ(house, context().current_location());
  EXPECT_TRUE(house->IsMain());

  auto travel = To(EnumLocation::theatre, Transition::Fan);
  travel.preserve_camera_size = 3.25f;
  travel.do_in_background_before_loading = [] { EXPECT_TRUE(UI::Find<UILoadingFan>()->show_progress_bar); };
  Switch(travel);
  EXPECT_FALSE(house);
  EXPECT_FALSE(game.Find("kitchen_lazy_loader"));
  EXPECT_TRUE(G::self->IsInTheatre());
  EXPECT_FALSE(context().current_location()->IsMain());
  EXPECT_TRUE(context().loading_location_ids.empty());
  EXPECT_EQ(WorldScene::REFERENCE_CAM_ORTH_SIZE, 2.5f);

  To(EnumLocation::mansion);
  const auto load = context().LoadWorld(false);
  ASSERT_TRUE(game.StepUntil([&] { return load.IsDone(); }));
  EXPECT_TRUE(G::self->IsInTheatre());
}

TEST_F(SceneSwitch, AnIdleCharacterThatIsThereAlreadyIsListedOnce) {
  Switch(To(EnumLocation::mansion));
  for (int i = 0; i < 2; ++i) context().world->LoadIdleCharacter(G::self->conf->Get<ProtoCharacter>("@characters/cat"));
  EXPECT_EQ(context().world->characters.size(), 1u);
}

TEST_F(SceneSwitch, ASeamlessChangeGlidesToTheNewZoom) {
  Switch(To(EnumLocation::mansion));
  Camera& camera = *context().world->camera_component;
  camera.SetSize(4);
  const auto request = To(EnumLocation::mansion);
  scene().characters = {Configs::ID("@characters/cat")};  // which takes some frames to load
  context().SwitchToScene(request);
  ASSERT_TRUE(game.StepUntil([&] {
    EXPECT_GT(camera.Size(), 3.5f);
    return !G::self->loader->IsBusy();
  }));
  context().cutscene_player->camera_size->SetTarget(2);
  game.Step(0.15f);
  context().cutscene_player->Tick(true);
  EXPECT_GT(camera.Size(), 2.3f);
  EXPECT_LT(camera.Size(), 3.7f);
  game.Step(0.6f);
  context().cutscene_player->Tick(true);
  EXPECT_EQ(camera.Size(), 2);
}

TEST_F(SceneSwitch, RoomsComeWhenTheCameraIsNearOrAPathLeadsInto) {
  EnterMansionFromAfar();
  EXPECT_TRUE(HasRoom("hall"));
  EXPECT_FALSE(HasRoom("kitchen"));
  context().current_location()->EnsureRequiredRooms("locations_mansion/visual/kitchen");
  EXPECT_FALSE(HasRoom("kitchen"));
  context().current_location()->EnsureRequiredRooms("locations_mansion/visual/kitchen/sink");
  EXPECT_TRUE(HasRoom("kitchen"));
  EXPECT_FALSE(HasRoom("backyard"));
  LookAt({});
  EXPECT_TRUE(HasRoom("backyard"));
  EXPECT_FALSE(HasRoom("sorting_room"));
  EXPECT_TRUE(game.IsShown("locations_mansion/sorting_room_closed(Clone)"));
}

TEST_F(SceneSwitch, AHiddenRoomTakesItsPlaceholdersPlaceWhenItsChapterComes) {
  EnterMansionFromAfar();
  LookAt({});
  G::self->main_story->current_chapter_id = mansion().prefabs[3].hidden_until_chapter;
  game.Step(0.2f);
  EXPECT_TRUE(HasRoom("sorting_room"));
  EXPECT_FALSE(game.Find("locations_mansion/sorting_room_closed(Clone)"));
}

TEST_F(SceneSwitch, ARoomThatIsNeededWhileItLoadsComesOnce) {
  EnterMansionFromAfar();
  game.Get("kitchen_lazy_loader").Get<Location::RoomLazyLoader>()->OnActiveAreaEnter();
  game.Get("backyard_lazy_loader").Get<Location::RoomLazyLoader>()->OnActiveAreaEnter();
  EXPECT_LE(Location::RoomLazyLoader::loads_currently, 1);
  Location& house = *context().current_location();
  house.EnsureRoom("kitchen");
  house.EnsureRoom("backyard");
  game.Step(0.5f);
  EXPECT_EQ(house.parts.size(), 4u);
  EXPECT_FALSE(game.Find("kitchen(Clone)"));
  EXPECT_EQ(Location::RoomLazyLoader::loads_currently, 0);
}

TEST_F(SceneSwitch, FurnitureThatTheCameraReachedWhileTheHouseWasHiddenComesWithIt) {
  G::self->location_objects->SaveLocationObjectState(LocationObject::GetUUID(kRooms + "sorting_room/desk"), true, 0);
  EnterMansionFromAfar();
  context().current_location()->EnsureRoom("sorting_room");
  context().SetActive(false);
  LookAt({3, 0, -3});
  context().SetActive(true);
  game.Step(1);
  EXPECT_TRUE(game.IsShown(kRooms + "sorting_room/desk/desk/pic"));
}

TEST_F(SceneSwitch, ARoomWithoutItsBoxOrItsParentIsShownAllTheSame) {
  ProtoLocationPart& kitchen = mansion().prefabs[2];
  kitchen.instance_name = "pantry";
  kitchen.parent_id = 9;
  EnterMansionFromAfar();
  EXPECT_TRUE(game.IsShown("locations_mansion/pantry/sink"));
  const auto errors = std::exchange(game.log, {});
  ASSERT_EQ(errors.size(), 2u);
  EXPECT_THAT(errors[0].text, HasSubstr("No runtime info for room 'pantry'"));
  EXPECT_THAT(errors[1].text, HasSubstr("[FindParentById] 9 not found!"));
}

TEST_F(SceneSwitch, APooledRoomShowsTheSaveAndNothingElse) {
  Switch(To(EnumLocation::mansion));
  SwitchAnimatedState(*game.Get(kRooms + "hall/door").Get<LocationObject>(), 1);
  game.Get(kRooms + "hall/clock").Get<LocationObject>()->SetState(1, false);
  EnterMansionFromAfar();
  EXPECT_TRUE(game.IsShown(kRooms + "hall/door/new"));
  EXPECT_TRUE(game.IsShown(kRooms + "hall/clock/old"));
}

TEST_F(SceneSwitch, AWorldThatIsDisposedOfWhileItLoadsLeavesNothingBehind) {
  To(EnumLocation::theatre);
  context().Dispose();
  game.Step();
  context().SetCutsceneId(scene().id);
  const auto load = context().LoadWorld();
  context().Dispose();
  ASSERT_TRUE(game.StepUntil([&] { return load.IsDone(); }));
  EXPECT_FALSE(game.Find("locations_theatre"));
  EXPECT_FALSE(context().IsLoading());
}

TEST(House, KeepsWhatWasRestoredOverAKillBesideRowsThatNameNothing) {
  PlayedGame game({.tasks_done = 0, .knows_everything = true});
  game.ComeHome();
  LocationObjectManager& table = *G::self->location_objects;
  table.SaveLocationObjectState(LocationObject::GetUUID(kRooms + "attic/trunk"), true, 1);
  table.SaveLocationObjectState(LocationObject::GetUUID(kRooms + "hall/clock"), true, 77);
  table.SaveLocationObjectState(LocationObject::GetUUID(kRooms + "kitchen/sink"), true, 1);
  G::self->SaveStateLocal();
  game.Kill();
  G::self->location_context->current_location()->EnsureRoom("kitchen");
  EXPECT_TRUE(game.IsShown(kRooms + "kitchen/sink/new"));
  EXPECT_TRUE(game.IsShown(kRooms + "hall/clock"));
}

TEST(House, IsHiddenInALevelAndGrowsByNoWayThereAndBack) {
  PlayedGame game({.level = 2, .knows_everything = true});
  game.WinLevel();  // the first level gives each sprite a shelf, on which its picture waits meanwhile
  game.ComeHome();
  const auto count_in_house = [&] { return GetComponentsRecursive<Component>(game.Get("locations_mansion")).size(); };
  const std::size_t before = count_in_house();
  game.OpenLevel();
  EXPECT_FALSE(game.IsShown("locations_mansion"));
  game.WinOnBoard();
  game.ComeHome();
  EXPECT_TRUE(game.IsShown(kRooms + "hall"));
  EXPECT_EQ(count_in_house(), before);
}

}  // namespace
}  // namespace game
