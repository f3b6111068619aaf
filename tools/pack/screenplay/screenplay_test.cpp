/*
 * Packs a tiny content folder, written afresh for each test, and checks either the cutscene that
 * comes out or the mistakes that are reported. The fixture's constructor lays down records,
 * layouts and clips; a test then hands a screenplay to Of, which packs the folder, or to SceneOf,
 * which also loads the packed records into configs. The tests lean on the names and numbers in
 * those small files, so a change there shifts what they expect.
 */
#include <gmock/gmock.h>

#include "../pack.h"
#include "engine/device/files.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

using testing::ElementsAre;

class Screenplays : public testing::Test {
 protected:
  Screenplays() {
    Put("texts/names.json", R"({"Ида": {"en": "Ida"}})");
    // The hall has no instance_name, so it goes by the last name of its prefab and hangs under
    // part 1, as locations_inn/visual(Clone)/hall. bo takes ida's clips through like.
    Put("configs/world.json", R"json({
      "@locations/inn": {"class": "ProtoLocation", "prefabs": [{"id": 1, "prefab": "inn/visual", "instance_name": "visual(Clone)"},
                                                               {"prefab": "inn/hall", "parent_id": 1}]},
      "@characters/ida": {"class": "ProtoCharacter", "_name": "Ида", "animation_folder": "ida", "idle_animation": "ida/idle",
                          "walk_animation": "ida/walk", "idle_walk_speed": 2, "emotions": [{"pose": "ida/idle"}, {"pose": "ida/joy"}]},
      "@characters/bo": {"like": "@characters/ida"}})json");
    Put("layouts/inn/visual.json", "{}");
    Put("layouts/inn/lamp.json", R"({"location_object": {}})");
    // The lamp ends up at x = 1 + 3 = 4. The two knobs are equally deep, which makes the bare name
    // knob ambiguous, and the door lacks the location_object that hide asks for.
    Put("layouts/inn/hall.json", R"({"position": [1, 0, 0], "children": {
      "lamp": {"layout": "inn/lamp", "position": [3, 2, 0]}, "door/knob": {}, "chest/knob": {}}})");
    for (const char* clip : {"idle", "walk", "joy"})
      Put(std::string("animations/ida/") + clip + ".json", R"({"length": 1})");
  }

  // A void function of its own, as ASSERT_FALSE can't stand straight in a constructor. A false
  // result from WriteFile means success.
  void Put(const std::string& file, std::string_view text) {
    ASSERT_FALSE(engine::WriteFile(scratch.path / file, text));
  }

  PackedContent Of(std::string_view screenplay) {
    Put("cutscenes/inn.scene", screenplay);
    return PackContent(scratch.path);
  }

  // The scene belongs to configs, so the reference outlives packed. The screenplay has to hold a
  // scene named @scene.
  const CutsceneProtoScene& SceneOf(std::string_view screenplay) {
    const PackedContent packed = Of(screenplay);
    EXPECT_THAT(packed.mistakes, ElementsAre());
    configs.Load(std::make_unique<MemoryStream>(packed.files.at(ConfigsExtensions::BUNDLE_FILE)));
    return configs.Get<CutsceneProtoScene>("@scene");
  }

  const engine::ScratchFolder scratch;
  Configs configs;
};

TEST_F(Screenplays, StepsFollowEachOtherFromWhereTheSceneBeforeEnded) {
  // The door has no position of its own and stands where the hall does, at 1,0, so door-1,0 is
  // 0,0, and there the second scene finds ida.
  const CutsceneProtoScene& scene = SceneOf(R"(
    scene @before
      location @locations/inn
      ida at 9,9
      ida walks to door-1,0
    scene @scene
      after @before
      ida walks to hall/lamp   # four units at two a second
      & bo at ida+0,1
      show lamp state 1)");
  ASSERT_EQ(scene.timelines.size(), 3u);
  const CutsceneProtoTimelineTransform& walk = scene.timelines[0].transform.back();
  EXPECT_EQ(walk.path.at(0).p0.x, 0);
  EXPECT_EQ(walk.path.at(0).p3.x, 4);
  // Four units at a speed of 2 take two seconds, which makes thirty of these marks to a second.
  EXPECT_EQ(walk.finish - walk.start, 60);
  EXPECT_EQ(scene.timelines[0].animation.back().clip, "ida/idle");  // which a loaded world goes on playing
  EXPECT_EQ(scene.timelines[2].target, "locations_inn/visual(Clone)/hall/lamp");
  EXPECT_EQ(scene.timelines[2].activate.at(0).start, walk.finish);
  EXPECT_THAT(scene.locations, ElementsAre(Configs::ID("@locations/inn")));
}

TEST_F(Screenplays, ALineWaitsForThePlayerOnlyAfterWhatGoesWithIt) {
  const CutsceneProtoScene& scene = SceneOf(R"(
    scene @scene
      ida at 0,0
      ida: "Иду!" "Coming!"
      & ida walks to 6,0
      bo joy: "Ура!"
        "Hooray!")");
  ASSERT_EQ(scene.dialogs.size(), 1u);
  const auto& cues = scene.dialogs[0].cues;
  ASSERT_EQ(cues.size(), 2u);
  // The & step belongs to ida's line, so the cue may begin to repeat only when her walk is over.
  EXPECT_GE(cues[0].repeat_start, scene.timelines[0].transform.back().finish);
  EXPECT_EQ(cues[0].right.emotion, "ida/idle");
  EXPECT_EQ(cues[1].right.emotion, "ida/joy");
  EXPECT_TRUE(cues[0].left.active && !cues[0].right.active && !cues[1].left.active && cues[1].right.active);
}

TEST_F(Screenplays, EveryMistakeIsNamedWithItsLine) {
  const std::pair<const char*, const char*> cases[] = {
      {"show hall/sofa", "no character, prop or object hall/sofa"},
      {"ida at knob",
       "knob may be locations_inn/visual(Clone)/hall/door/knob or locations_inn/visual(Clone)/hall/chest/knob"},
      {"hide door", "door has no location_object: the save would forget it"},
      {"ada: \"Да\" \"Yes\"", "no character ada"},
      {"ida grim: \"Да\" \"Yes\"", "ida has no emotion grim"},
      {"ida plays dance", "ida has no clip dance"},
      {"ida: \"Да\"", "no translation of \"Да\""},
      {"bo walks to lamp", "bo is nowhere yet: say \"bo at ...\" first"},
      {"sound sound/bell", "no layout sound/bell"},
      {"window POSTCARD", "no CutsceneDialogType POSTCARD"},
      {"wait 1 second", "expected the end of the line, not \"second\""},
      {"ida thinks \"Да", "a text lacks its closing quote"},
  };
  for (const auto& [step, mistake] : cases)
    EXPECT_THAT(Of(std::string("scene @scene\nlocation @locations/inn\nida at 0,0\n") + step).mistakes,
                ElementsAre(std::string("cutscenes/inn.scene:4: ") + mistake));
}

TEST_F(Screenplays, StandBesideTasksThatFindTheirObjectsAndPictures) {
  Put("configs/quests.json", R"({
    "@well": {"class": "ProtoQuest", "_name": "Ида", "tasks": [{"marker_path": "locations_inn/visual/hall/lamp"}]},
    "@ill": {"like": "@well", "preview_image": "inn/sofa", "tasks": [{"marker_path": "locations_inn/visual/hall/sofa"}]}
  })");
  // An empty screenplay leaves only the records to complain of. @well passes although its path
  // says visual without (Clone).
  EXPECT_THAT(
      Of("").mistakes,
      ElementsAre(
          "configs/quests.json:3: @ill: preview_image: no layout or picture inn/sofa",
          "configs/quests.json:3: @ill: marker_path: no character, prop or object locations_inn/visual/hall/sofa"));
}

}  // namespace
}  // namespace game
