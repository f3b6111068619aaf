#include "records/world/idle_cutscenes.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/game/story_player.h"
#include "testing/game/test_features.h"
#include "world/characters/character.h"
#include "world/characters/character_hands.h"
#include "world/cutscenes/player/bubble.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/cutscenes/idle_cutscene_manager.h"
#include "world/idle/cutscenes/side_activity_cutscene_manager.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story_manager.h"

namespace game {
namespace {

GameModeIdle& IdleMode() {
  return *G::self->idle_mode;
}

const SceneObject& Somebody(const std::string& name) {
  for (const Ref<Character>& character : G::self->location_context->world->characters)
    if (character && character->proto->strid == "@characters/" + name) return character->Owner();
  throw std::runtime_error(name + " is not in the house");
}

float DistanceOf(const std::string& name, Vec3 place) {
  return (Somebody(name).transform.Position() - place).Length();
}

bool MartaHolds() {
  return Somebody("rire").GetInChildren<HandItem>() != nullptr;
}

std::vector<std::string> WhatIsSaid() {
  std::vector<Label*> labels;
  Place(*WorldScene::GetCutsceneRootUI())["cutscene_bubble_canvas"]->CollectInChildren(labels, Search::ActiveOnly);
  std::vector<std::string> texts;
  for (const Label* label : labels) texts.push_back(label->text);
  return texts;
}

TEST(IdleCutscenes, LoopWhereTheStoryHasLeftEverybodyAndLeaveNothingInTheirHands) {
  PlayedGame game({.level = 5, .stock = {{EnumStock::M3_STAR, 5}}, .tasks_done = 0, .knows_everything = true});
  game.ComeHome();
  for (int round = 0; round < 2; ++round) {
    ASSERT_TRUE(game.StepUntil([] { return !MartaHolds(); }, 60));
    ASSERT_TRUE(game.StepUntil(MartaHolds, 60));
    EXPECT_LT(DistanceOf("rire", {2.2f, 0, 3.4f}), 0.01f);
  }
  IdleMode().idle_cutscenes->SetPause(true);
  game.Step(10);
  EXPECT_FALSE(MartaHolds());
  IdleMode().idle_cutscenes->SetPause(false);
  ASSERT_TRUE(game.StepUntil(MartaHolds, 10));

  StoryPlayer story(game);
  story.StartInBook();
  story.FinishTask();
  story.WatchUntil(
      [] { return G::self->story_manager()->PointIsInProgress() && !G::self->location_context->IsLoading(); });
  game.Step();
  EXPECT_FALSE(MartaHolds());
  story.WatchToTheEnd();
  ASSERT_TRUE(game.StepUntil(MartaHolds, 60));
  EXPECT_LT(DistanceOf("rire", {1.9f, 0, 3.6f}), 0.01f) << "by the crates";
}

// A player is in the house for half a minute between two levels.
TEST(IdleCutscenes, GoOnWhereTheLastVisitHasLeftThem) {
  PlayedGame game({.level = 5, .tasks_done = 1, .knows_everything = true});
  game.ComeHome();
  std::set<std::string> said;
  for (int visit = 0; visit < 6; ++visit) {
    for (int second = 0; second < 15 || WhatIsSaid().empty(); ++second, game.Step(1)) {
      ASSERT_LT(second, 60);
      const std::vector<std::string> texts = WhatIsSaid();
      said.insert(texts.begin(), texts.end());
      EXPECT_LE(texts.size(), 1u) << "they stand side by side, and speak one at a time";
    }
    game.Step(0.5f);
    IdleMode().idle_cutscenes->SetPause(true);
    game.Step(1);
    IdleMode().idle_cutscenes->SetPause(false);
    game.Step();
    EXPECT_TRUE(WhatIsSaid().empty()) << "the rest of a line is gone before it can be read";
  }
  EXPECT_GT(said.size(), 4u);
}

// The kitchen's first mark is right where they stand.
TEST(IdleCutscenes, RemarksLeaveTheTasksMarkFree) {
  PlayedGame game({.level = 16, .tasks_done = 14, .knows_everything = true});
  game.ComeHome();
  std::set<std::string> said;
  for (int second = 0; second < 60; ++second, game.Step(1)) {
    std::vector<Bubble*> bubbles;
    std::vector<UIQuestMarker*> marks;
    Scenes::Get().Collect(bubbles);
    Scenes::Get().Collect(marks);
    ASSERT_EQ(marks.size(), 1u);
    const Vec3 mark = marks[0]->ButtonAnimator().Owner().transform.Position();
    for (const Bubble* bubble : bubbles) EXPECT_FALSE(bubble->Owner().Get<RectTransform>()->Contains(mark)) << second;
    const std::vector<std::string> texts = WhatIsSaid();
    said.insert(texts.begin(), texts.end());
  }
  EXPECT_GT(said.size(), 3u);
}

// The player has dragged the house until its people stand below the mailbox.
TEST(IdleCutscenes, RemarksLeaveTheIconsFree) {
  PlayedGame game({.level = 16, .tasks_done = 14, .knows_everything = true});
  TestLetters& letters = ReplaceAtHome<TestLetters>(game.root().letters_manager);
  game.ComeHome();
  letters.Post("");
  game.Drag(Vec2{400, 300}, Vec2{1000, 430});
  ASSERT_TRUE(game.StepUntil([] { return !WhatIsSaid().empty(); }, 30));
  const Vec3 icon = game.Get("post_icon").transform.Position();
  std::vector<Bubble*> bubbles;
  Scenes::Get().Collect(bubbles);
  for (const Bubble* bubble : bubbles) EXPECT_FALSE(bubble->Owner().Get<RectTransform>()->Contains(icon));
}

TEST(IdleCutscenes, NobodyBeginsToSpeakBehindAWindow) {
  PlayedGame game({.level = 5, .tasks_done = 4, .knows_everything = true});
  StoryPlayer(game).OpenBook();
  game.Step(5);  // who was speaking goes on
  for (const bool is_with_hud : {true, false}) {
    if (!is_with_hud) UI::Close<UIIdleHud>({.immediately = true});
    for (int second = 0; second < 30; ++second, game.Step(1)) ASSERT_TRUE(WhatIsSaid().empty()) << second;
    EXPECT_EQ(UI::Exists<UIIdleHud>(), is_with_hud);
  }
}

TEST(IdleCutscenes, TheLastTaskUnlocksOneInWhichEachPlaysItsOwnPart) {
  PlayedGame game({.level = 45, .tasks_done = GameState::WHOLE_STORY, .knows_everything = true});
  game.ComeHome();
  EXPECT_EQ(IdleMode().idle_cutscenes->GetCutsceneOf(G::self->conf->ValidID("@characters/cat")),
            Configs::ID("@cutscenes/idle/office_hours"));
  IdleMode().idle_cutscenes->ForceStop(G::self->conf->ValidID("@characters/veraz"));
  const Vec3 barnaby = Somebody("veraz").transform.Position();
  EXPECT_TRUE(game.StepUntil([] { return DistanceOf("cat", {1.2f, 0, -4.1f}) < 0.1f; }, 60));
  EXPECT_LT(DistanceOf("veraz", barnaby), 0.01f);

  game.update = [](Configs& configs) {
    for (auto& set : configs.Get<ConfIdleCutscenesDataList>("@idle_mode/cutscenes").list)
      for (ConfCharacter2Cutscene& idle : set.idle_cutscenes) idle.character_id = 0;
  };
  game.Restart();
}

struct SideCutscenes : testing::Test {
  SideCutscenes() { game.ComeHome(); }
  SideActivityCutsceneManager& side() const { return *IdleMode().side_cutscenes; }

  PlayedGame game{{.level = 5, .tasks_done = 6, .knows_everything = true}};
  const std::uint32_t scene = Configs::ID("@cutscenes/idle/office_hours");
};

TEST_F(SideCutscenes, OnePlaysAtATimeAndThenTheHouseIsAsItWas) {
  const Vec3 marta = Somebody("rire").transform.Position();
  const std::uint32_t scene_of_house = G::self->location_context->cutscene_id;
  bool may_begin = false;
  side().WaitAndPlay([&] { return may_begin; }, scene, SideActivityCutsceneManager::Mode::Event, nullptr);
  game.ExpectError("ignored because another cutscene");
  IdleMode().LoadEventCutscene(scene, [] { ADD_FAILURE() << "it was refused"; });
  game.Step(2);
  EXPECT_TRUE(game.IsAtHome() || side().is_waiting);

  may_begin = true;
  ASSERT_TRUE(game.StepUntil([&] { return side().is_playing; }));
  game.Step(2);
  EXPECT_FALSE(GameModeIdle::IdleHUDExists());
  EXPECT_GT(DistanceOf("rire", marta), 3);

  game.Await<UIIdleHud>(120);
  EXPECT_LT(DistanceOf("rire", marta), 0.01f);
  EXPECT_EQ(G::self->location_context->cutscene_id, scene_of_house);
  EXPECT_TRUE(game.StepUntil(MartaHolds, 60)) << "she has something to do again";
}

TEST_F(SideCutscenes, ACompoundPlaysItsScenesInTurnAndAnEmptyOneEndsAtOnce) {
  int ends = 0;
  game.ExpectError("has no scenes to play");
  IdleMode().LoadEventCutscene(12345, [&] { ++ends; });
  EXPECT_EQ(ends, 1);

  auto& pastimes = G::self->conf->Get<ConfCompoundCutscene>("@cutscenes/idle/pastimes");
  pastimes.sequence.insert(pastimes.sequence.begin(), 0);  // the maker has taken a scene away
  IdleMode().LoadPreviewCutscene(pastimes.id, [&] { ++ends; });
  for (const char* name : {"@cutscenes/idle/cat", "@cutscenes/idle/marta"})
    ASSERT_TRUE(game.StepUntil(
        [&] { return side().is_playing && G::self->location_context->cutscene_id == Configs::ID(name); }, 300));
  ASSERT_TRUE(game.StepUntil([&] { return ends == 2; }, 300));
  EXPECT_FALSE(side().IsAlreadyInAnotherCutscene() || side().is_busy);
}

TEST_F(SideCutscenes, SeveralInARowBringEverybodyBack) {
  const Vec3 barnaby = Somebody("veraz").transform.Position();
  auto& both = G::self->conf->Get<ConfCompoundCutscene>("@cutscenes/idle/pastimes");
  both.sequence = {Configs::ID("@cutscenes/events/pirates"), Configs::ID("@cutscenes/events/mail")};
  bool has_ended = false;
  IdleMode().LoadEventCutscene(both.id, [&] { has_ended = true; });
  for (int taps = 0; taps < 60 && !has_ended; ++taps) {
    game.Step(4);
    game.Tap(Vec2{600, 400});
  }
  EXPECT_TRUE(has_ended);
  EXPECT_LT(DistanceOf("veraz", barnaby), 0.01f);
}

TEST_F(SideCutscenes, ThatOfAWindowEndsOnceOrGoesWithItsWindow) {
  CutsceneProtoScene a_second;
  a_second.sfx.emplace_back().finish = 30;
  int ends = 0;
  SceneObject& window = SceneObject::Create("window");
  IdleMode().PlayWindowCutscene(window, a_second, [&] { ++ends; });
  game.Step(4);
  EXPECT_EQ(ends, 1);
  IdleMode().PlayWindowCutscene(window, a_second, [&] { ++ends; });
  window.Destroy();
  game.Step(4);
  EXPECT_EQ(ends, 1);
}

}  // namespace

}  // namespace game
