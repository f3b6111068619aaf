/*
 * Plays cutscenes inside a whole PlayedGame and checks the clock, the windows, the bubbles, the
 * videos and the world that is left. The first tests build a small record with SceneOfLength and
 * AddNode or open a single window, then step the game and compare frames or texts. The clock runs
 * at 30 frames a second, which turns the seconds given to Step into the frames expected. The
 * sample tests at the end work on the configured scenes instead, and compare worlds through the
 * texts that LookOf makes.
 */
#include <gmock/gmock.h>

#include <set>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/content/layout.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "save/configs.h"
#include "testing/game/cutscene_stage.h"
#include "testing/game/story_player.h"
#include "world/characters/character.h"
#include "world/characters/character_facts.h"
#include "world/characters/character_hands.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/player/video_player.h"
#include "world/cutscenes/windows/story_windows.h"
#include "world/cutscenes/windows/ui_cutscene_letter.h"
#include "world/cutscenes/windows/ui_cutscene_text_card.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

using enum CutsceneDialogType;

// The reference leads into the vector, so another AddNode on the same vector may invalidate it.
// Fill in one node before adding the next.
template <class Node>
Node& AddNode(std::vector<Node>& nodes, float start, float finish) {
  Node& node = nodes.emplace_back();
  node.start = start;
  node.finish = finish;
  return node;
}

// A single sound node, with nothing but its times set, stretches the scene: 70 gives a node that
// finishes at frame 71.
CutsceneProtoScene SceneOfLength(float frames) {
  CutsceneProtoScene scene;
  AddNode(scene.sfx, 0, frames + 1);
  return scene;
}

// The stage is built from the game, so it has to be declared after it; it is then also destroyed
// first.
class Cutscenes : public testing::Test {
 protected:
  PlayedGame game{{.knows_everything = true}};
  CutsceneStage stage{game};
};

// The loops cover frames 10 to 20, 25 to 35 and 40 to 50. Three seconds are 90 frames, more than
// the whole scene has, so a clock still inside its loop must have gone round.
TEST_F(Cutscenes, TheClockLoopsInEachLineUntilItIsTapped) {
  CutsceneProtoScene scene = SceneOfLength(70);
  CutsceneProtoDialog& dialog = AddNode(scene.dialogs, 10, 60);
  for (const float start : {10, 25, 40}) {
    CutsceneProtoDialogCue& cue = dialog.cues.emplace_back();
    cue.left.character_id = std::uint32_t(EnumCharacter::Rire);
    cue.left.emotion = "people/idle";
    cue.left.active = true;
    cue._text = "Раз, два, три";
    cue.repeat_start = start;
    cue.repeat_finish = start + 10;
  }
  CutscenePlayer& player = stage.Play(scene);
  for (const float start : {10, 25, 40}) {
    game.Step(3);
    EXPECT_GE(player.current_frame(), start);
    EXPECT_LT(player.current_frame(), start + 10);
    game.Tap(Vec2{600, 400});
  }
  // 0.8 seconds are 24 frames. That is enough for the 21 from the last loop's end at 50 to 71, but
  // not for the 31 from its start at 40.
  EXPECT_TRUE(game.StepUntil([&] { return stage.HasEnded(); }, 0.8f));
}

// The newspaper holds the clock at 100, though five seconds would be 150 frames. By then the zoom,
// which ends at 60, has reached its final size.
TEST_F(Cutscenes, ARewindOutOfADialogArrivesWhereItWasSent) {
  CutsceneProtoScene scene = SceneOfLength(300);
  AddNode(scene.dialogs, 100, 160).type = NEWSPAPER;
  CutsceneProtoCamera& zoom = AddNode(scene.camera, 0, 60);
  zoom.start_size = 5;
  zoom.finish_size = 3;
  CutscenePlayer& player = stage.Play(scene);
  game.Step(5);
  EXPECT_NEAR(player.current_frame(), 100, 1);
  EXPECT_EQ(player.scene.camera->Size(), 3);

  // Rewind takes a time from the start of the scene, not a distance: one second is frame 30. That
  // is halfway through the zoom from 5 to 3, hence a size of 4. The window must be gone as well,
  // or the clock would not run on to 60.
  player.Rewind(1);
  EXPECT_NEAR(player.current_frame(), 30, 0.01f);
  EXPECT_NEAR(player.scene.camera->Size(), 4, 0.01f);
  game.Step(1);
  EXPECT_NEAR(player.current_frame(), 60, 1);
  EXPECT_EQ(game.OpenWindows(), "");
}

TEST_F(Cutscenes, EveryKindOfWindowOpensAndGivesTheClockBack) {
  for (const EnumItem& kind : tableOf(DIALOG)) {
    SCOPED_TRACE(kind.name);
    const StoryWindow* window = StoryWindow::Of(CutsceneDialogType(kind.value));
    ASSERT_NE(window, nullptr);
    // Some kinds have an entry but no window class, so there is nothing to open.
    if (!window->window) continue;
    stage.ShowWindow(CutsceneDialogType(kind.value), "Да", "Нет", "Я");
    game.Step(0.1f);
    ASSERT_NE(UI::Find(*window->window), nullptr);
    EXPECT_TRUE(HasLayout(UI::GetClassMeta(*window->window).prefab));
    stage.TapToTheEnd();
    // The next kind is opened in the same game, so the closing animation has to be over and input
    // enabled again before the loop goes on.
    ASSERT_TRUE(
        game.StepUntil([&] { return game.OpenWindows().empty() && UI::input_enabled() && !UI::in_animation(); }));
  }
}

// One dialog of each listed type starts at frames 10, 20 and so on up to 70. Without them the 201
// frames would take 6.7 seconds.
TEST_F(Cutscenes, InAutomaticModeEveryFamilyGoesOnByItself) {
  CutsceneProtoScene scene = SceneOfLength(200);
  float start = 0;
  for (const auto type :
       {LETTER_RIRE, NEWSPAPER, ACCOUNT_BOOK, CASKET_BROKEN, PREVIEW, TEXT_GVNT_INTRO, WEDDING_ANIMATION}) {
    start += 10;
    AddNode(scene.dialogs, start, start + 5).type = type;
  }
  stage.Play(scene).auto_skip = true;
  // StepUntil gives false when the time runs out. The scene must still be going after 25 seconds,
  // since the windows stay open for a while, and be over within 20 more without a tap.
  EXPECT_FALSE(game.StepUntil([&] { return stage.HasEnded(); }, 25));
  EXPECT_TRUE(game.StepUntil([&] { return stage.HasEnded(); }, 20));
}

// The newspaper at frame 6 is the witness: after two clicks on the letter's background it must be
// open and still hold the clock.
TEST_F(Cutscenes, ALetterClosedByATapBesideItResumesItsCutsceneOnce) {
  CutsceneProtoScene scene = SceneOfLength(40);
  AddNode(scene.dialogs, 1, 5).type = LETTER_WITH_PRESENT;
  AddNode(scene.dialogs, 6, 30).type = NEWSPAPER;
  CutscenePlayer& player = stage.Play(scene);
  game.Await<UICutsceneLetter>();
  game.Tap(Vec2{20, 20});
  UI::OnBackgroundClicked();  // a second one, while it closes
  game.Step(2);
  EXPECT_EQ(game.OpenWindows(), "UINewspaperSimple");
  EXPECT_NEAR(player.current_frame(), 6, 1.5f);
}

TEST_F(Cutscenes, ATapCompletesOnePartOfALetter) {
  stage.ShowWindow(LETTER, "Да", std::string(400, 'a'), "Подпись");
  auto& letter = game.Await<UICutsceneLetter>();
  const Label& body = *letter.Owner().FindDeep("letter_txt")->Get<Label>();
  // The tap has to come while the text is being written, so the test waits for the first visible
  // character.
  ASSERT_TRUE(game.StepUntil([&] { return body.visible_characters > 0; }));
  game.Tap(Vec2{600, 400});
  game.Step(0.1f);
  // With 400 characters in the body, all of them appearing within 0.1 seconds shows the effect of
  // the tap. The signature must not have begun, and the button must still be hidden.
  EXPECT_EQ(body.visible_characters, 400);
  EXPECT_EQ(letter.Owner().FindDeep("signature_txt")->Get<Label>()->visible_characters, 0);
  EXPECT_FALSE(letter.Owner().FindDeep("continue_btn")->IsActive());
  game.Press("continue_btn");
  EXPECT_TRUE(game.StepUntil([&] { return stage.HasEnded(); }, 1));
}

TEST_F(Cutscenes, ACardFadesWithTheClock) {
  CutscenePlayer& player = stage.ShowWindow(TEXT, "", "Утро", "");
  // The seconds are steps, not times: the card is looked at after 0.2, 1.0 and 1.8 seconds. It is
  // half faded in, then full, then half faded out. The player is updated by hand, so the fade has
  // to follow its clock and not the game's frames.
  for (const auto& [seconds, alpha] : {std::pair{0.2, 0.5f}, {0.8, 1.0f}, {0.8, 0.5f}}) {
    player.Update(seconds, false, true);
    EXPECT_NEAR(UI::Find<UICutsceneTextCard>()->Owner().Get<CanvasGroup>()->alpha, alpha, 0.01f);
  }
}

TEST_F(Cutscenes, AFactIsLearnedAndListedAboveTheEmptyLines) {
  // Facts are numbered from 1 but listed from 0. Number 2, known beforehand, is facts[1]; the one
  // learned here is number 1, facts[0].
  const auto beekeeper = std::uint32_t(EnumCharacter::Veraz);
  G::self->character_facts->AddFact(beekeeper, 2);
  stage.ShowWindow(FACT, "", "", "");
  game.Step(1);
  const auto& facts = G::self->conf->Get<ProtoCharacter>(beekeeper).facts;
  EXPECT_EQ(game.Text("new_fact_text_container"), facts[0].text());
  // The new fact has a container of its own, so the list holds the fact known before, followed by
  // a question mark for each unknown one. Hidden labels are left out.
  std::vector<std::string> lines;
  for (const SceneObject& list = game.Get("facts"); const Label* label : GetComponentsRecursive<Label>(list))
    if (label->Owner().IsActive()) lines.push_back(label->text);
  EXPECT_THAT(lines, testing::ElementsAre(facts[1].text(), "?", "?", "?"));
  EXPECT_TRUE(G::self->character_facts->IsKnowed(beekeeper, 1));
}

// The first bubble lasts from frame 0 to 30, the second from 15 to 45. Each pass adds 0.3 seconds,
// or 9 frames: at 9 one bubble is shown, at 18 both are.
TEST_F(Cutscenes, ThoseThatPlayAtOnceHaveBubblesOfTheirOwn) {
  const auto thought = [](const char* thinker, float start) {
    CutsceneProtoScene scene;
    CutsceneProtoObjectTimeline& timeline = scene.timelines.emplace_back();
    timeline.target = thinker;
    AddNode(timeline.bubble, start, start + 30)._text = thinker;
    return scene;
  };
  const auto shown = [] {
    std::vector<Label*> labels;
    GetChild(*WorldScene::GetCutsceneRootUI(), "cutscene_bubble_canvas").CollectInChildren(labels, Search::ActiveOnly);
    return labels.size();
  };
  WorldScene& world = *G::self->location_context->world;
  // The records are kept in variables because they must outlive the players made of them.
  const CutsceneProtoScene hers = thought("characters_rire", 0), the_cats = thought("characters_cat", 15);
  const auto first = CutsceneLoader::CreatePlayer(world, hers, {}, false, true);
  const auto second = CutsceneLoader::CreatePlayer(world, the_cats, {}, false, true);
  for (const std::size_t expected : {1, 2}) {
    for (const auto& player : {first, second}) player->Update(0.3, false, true);
    EXPECT_EQ(shown(), expected);
  }
  // Closing one player must take away its own bubble and leave the other's.
  second->Close(false);
  EXPECT_EQ(shown(), 1u);
}

// Three kinds of track share the missing target, so each of them has to cope without an object.
// The scene still ends in time: 21 frames are 0.7 seconds.
TEST_F(Cutscenes, AMissingObjectIsNamedAndTheRestIsPlayed) {
  CutsceneProtoScene scene = SceneOfLength(20);
  CutsceneProtoObjectTimeline& timeline = scene.timelines.emplace_back();
  timeline.target = "locations_mansion/attic/ghost";
  AddNode(timeline.activate, 0, 10);
  AddNode(timeline.bubble, 0, 10);
  AddNode(timeline.animation, 0, 10).clip = "people/idle";
  // The expectation has to be set before Play, which may already report the error.
  game.ExpectError("finds no object at 'locations_mansion/attic/ghost'");
  stage.Play(scene);
  EXPECT_TRUE(game.StepUntil([&] { return stage.HasEnded(); }, 1));
  stage.HandOver();
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_THAT(Log::History(), testing::HasSubstr("attic/ghost"));
}

CutsceneProtoScene TwoVideos() {
  CutsceneProtoScene scene = SceneOfLength(400);
  AddNode(scene.video, 10, 200).video_clip = "first";
  AddNode(scene.video, 210, 390).video_clip = "second";
  return scene;
}

// Skipping both videos leaves frames 0 to 10, 200 to 210 and 390 to 401. These 31 frames take
// about a second, whereas the full length would take more than 13.
TEST_F(Cutscenes, VideosThatCannotBePlayedAreSkipped) {
  stage.Play(TwoVideos());
  EXPECT_TRUE(game.StepUntil([&] { return stage.HasEnded(); }, 1.5f));
}

TEST_F(Cutscenes, TheClockWaitsForAVideoAndThenRunsWithIt) {
  // A device whose readiness the test sets by hand, and which remembers the clip it was given.
  struct Device final : VideoPlayer {
    void Load(const std::string& path, Camera&) override { clip = path; }
    void Prepare() override {}
    bool IsPrepared() const override { return is_ready; }
    void Seek(double) override {}
    std::string clip;
    bool is_ready = false;
  };
  // It is added before Play, so that it is in place when the player looks for a device.
  auto& device = WorldScene::GetCutsceneRootUI()->Add<Device>();
  CutscenePlayer& player = stage.Play(TwoVideos());
  game.Step(2);
  // Two seconds pass, but the clock stays at the video's first frame. Once the device is ready,
  // two more seconds bring it 60 frames further, to 70.
  EXPECT_NEAR(player.current_frame(), 10, 0.1f);
  device.is_ready = true;
  game.Step(2);
  EXPECT_NEAR(player.current_frame(), 70, 1);
  EXPECT_TRUE(device.IsEnabled());
  EXPECT_EQ(device.clip, "first");
}

// The sample

std::vector<const CutsceneProtoScene*> ScenesWithLocations() {
  // The pointers lead into the configuration of the current game, so collect them anew for each
  // PlayedGame.
  std::vector<const CutsceneProtoScene*> scenes;
  G::self->conf->Foreach<CutsceneProtoScene>([&](const CutsceneProtoScene& scene) {
    if (!scene.locations.empty()) scenes.push_back(&scene);
  });
  return scenes;
}

// Positions count to a hundredth and directions to a tenth, so tiny differences do not matter: an
// x of 1.234 becomes 123. Height is left out.
std::string StanceOf(const SceneObject& object) {
  const Vec3 at = object.transform.Position() * 100, ahead = object.transform.Forward() * 10;
  return Format("at {0},{1} facing {2},{3}", {Round(at.x), Round(at.z), Round(ahead.x), Round(ahead.z)});
}

// All that a player could tell apart, of what the scene acts on.
std::map<std::string, std::string> LookOf(const CutsceneProtoScene& scene) {
  std::map<std::string, std::string> look;
  for (const CutsceneProtoObjectTimeline& timeline : scene.timelines) {
    const SceneObject* target = Scenes::Get().Find(timeline.target);
    if (timeline.target == "camera_focus") continue;
    // The entry is made before the target is checked. A missing or hidden object thus has an empty
    // text, which differs from that of a visible one.
    std::string& text = look[timeline.target];
    if (!target || !target->IsActive()) continue;
    text = StanceOf(*target);
    if (const auto* object = target->Get<LocationObject>()) text += " state " + std::to_string(object->state);
    // Objects are told apart by the names of their running sprites, characters by their dress and
    // what they hold.
    for (const SpriteRenderer* part : GetComponentsRecursive<SpriteRenderer>(*target))
      if (part->IsRunning() && !target->Get<Character>()) text += " " + part->Owner().Name();
    if (const auto* character = target->Get<Character>()) {
      if (const ProtoDress* dress = character->DressGetStored()) text += " in " + dress->strid;
      if (const auto* item = target->GetInChildren<HandItem>()) text += " holds " + item->proto->strid;
    }
  }
  return look;
}

// A new world that knows only the scene's place; all else comes from the save.
void LoadFromSavedTables(PlayedGame& game, const CutsceneProtoScene& scene) {
  // Static, so that the record still exists when this function has returned and the world made
  // from it lives on.
  static CutsceneProtoScene bare;
  bare.locations = scene.locations;
  WorldSceneContext& context = *G::self->location_context;
  context.Reset();
  game.Step();
  context.CreateWorld(bare);
  Task<void> load = context.world->LoadWorldAsync(bare);
  // A failed ASSERT leaves this function but not the test that called it, which then goes on to
  // its comparison.
  ASSERT_TRUE(game.StepUntil([&] { return load.IsDone(); }));
  load.Take();
  // This takes the full record, since the bare one has nothing but the locations.
  context.current_location()->EnsureRequiredRooms(scene);
}

TEST(SampleCutscenes, PlayingSkippingAndLoadingLeaveTheSameWorld) {
  enum Way { Played, Skipped, Ended, Loaded };
  std::map<std::string, std::map<std::string, std::string>> played;
  // Played must come first, as its looks are what the other ways are measured against. Each way
  // has a new game, in which the scenes follow one another, so a difference left by one scene can
  // also show up in a later one.
  for (const Way way : {Played, Skipped, Ended, Loaded}) {
    PlayedGame game({.tasks_done = 0, .knows_everything = true});
    CutsceneStage stage(game);
    for (const CutsceneProtoScene* scene : ScenesWithLocations()) {
      SCOPED_TRACE(scene->strid + " in way " + std::to_string(way));
      CutscenePlayer& player = stage.Load(scene->id);
      player.speed = 8;
      if (way == Played) stage.TapToTheEnd();
      // Skipped plays a moment before it jumps, while Ended and Loaded finish at once. Loaded then
      // also builds the world again from what was saved.
      if (way == Skipped) game.Step(0.1f), player.RewindToEnd();
      if (way == Ended || way == Loaded) player.End();
      stage.HandOver();
      if (way == Loaded) LoadFromSavedTables(game, *scene);
      game.Step(1.5f);
      if (way == Played) played[scene->strid] = LookOf(*scene);
      EXPECT_EQ(LookOf(*scene), played[scene->strid]);
    }
  }
}

TEST(SampleCutscenes, UseEveryKindOfTrackAndOfWindow) {
  PlayedGame game;
  std::set<StoryWindow::Family> families;
  // Adding a size of zero still creates the key. If no timeline had a vfx, "vfx" would be there
  // with 0 and fail the check below.
  std::map<std::string, std::size_t> nodes;
  G::self->conf->Foreach<CutsceneProtoScene>([&](const CutsceneProtoScene& scene) {
    // The entry is used without a null check, so each dialog type in the configuration needs one.
    for (const CutsceneProtoDialog& dialog : scene.dialogs) families.insert(StoryWindow::Of(dialog.type)->family);
    for (const CutsceneProtoObjectTimeline& timeline : scene.timelines) {
      nodes["bubble"] += timeline.bubble.size();
      nodes["customization"] += timeline.customization.size();
      nodes["focus"] += timeline.focus.size();
      nodes["vfx"] += timeline.vfx.size();
    }
    for (const CutsceneProtoCamera& camera : scene.camera) {
      nodes["camera effect"] += camera.camera_effects.size();
      nodes["backdrop"] += !camera.background_image.empty();
    }
    for (const CutsceneProtoSFX& sound : scene.sfx) nodes["ambient"] += !sound.ambient.empty();
    nodes["video"] += scene.video.size();
    nodes["prop"] += scene.decor.size();
  });
  for (const auto& [kind, count] : nodes) EXPECT_GT(count, 0u) << kind;
  using enum StoryWindow::Family;
  EXPECT_THAT(families, testing::IsSupersetOf({Cues, Fact, Card, SmartCard, Page, PagedNote, Casket, Letter, GvntIntro,
                                               Skip, LocationPan}));
}

TEST(SampleCutscenes, OneThatIsKilledInTheMiddleIsPlayedAnewAndPaidOnce) {
  PlayedGame game({.stock = {{EnumStock::M3_STAR, 3}}, .tasks_done = 0, .knows_everything = true});
  const auto has_crates = [&] { return game.IsShown("locations_mansion/visual(Clone)/hall/crates"); };
  StoryPlayer story(game);
  game.ComeHome();
  story.StartInBook();
  story.FinishTask();
  // The crates vanish during the scene, so this stops after it has changed the world but before
  // its end.
  story.WatchUntil([&] { return !has_crates(); });
  // Counted after the task was paid for. The same number at the end shows that playing the scene
  // again costs nothing.
  const std::int64_t stars = game.Has(EnumStock::M3_STAR);
  G::self->SaveStateLocal();

  game.Kill();
  EXPECT_EQ(G::self->location_context->cutscene_id, Configs::ID("@cutscenes/hall/crates"));
  // The crates are back although they were gone when the game was saved: an unfinished scene
  // starts from the world before it.
  EXPECT_TRUE(has_crates());
  story.WatchToTheEnd();
  EXPECT_FALSE(has_crates());
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), stars);
  EXPECT_TRUE(UI::input_enabled());
}

}  // namespace
}  // namespace game
