/*
 * Plays a cutscene with a single dialog and checks what the panel shows. Say appends a cue to that
 * dialog, Play starts the scene and steps past its opening moment, and from there taps or the mere
 * passing of time drive the cues. The tests add their cues before Play, then read labels and
 * portraits by their paths.
 */
#include "world/characters/dialogs/dialog_animations.h"

#include <gtest/gtest.h>

#include "engine/canvas/label.h"
#include "engine/canvas/raw_image.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "testing/game/cutscene_stage.h"

namespace game {
namespace {

class DialogPanel : public testing::Test {
 protected:
  DialogPanel() { talk.finish = 60; }

  // Say lets the character on the left speak, to nobody.
  void Say(const char* who, const char* emotion, const char* text) {
    CutsceneProtoDialogCue& cue = talk.cues.emplace_back();
    cue.left.character_id = G::self->conf->Get<ConfBase>(who).id;
    cue.left.emotion = emotion;
    cue.left.active = true;
    cue.right.active = false;
    cue._title = who;
    cue._text = text;
    cue.repeat_finish = 30;
  }
  CutscenePlayer& Play() {
    CutscenePlayer& player = stage.Play(scene);
    game.Step(0.4f);
    return player;
  }
  Label& speech() { return *game.Get("avatar_l/dialog/text").Get<Label>(); }
  auto Portrait() { return game.Get("avatar_l/char/image01").Get<RawImage>()->texture->Read().pixels; }
  void Tap() { game.Tap(Vec2{600, 500}); }

  // The order of these fields matters: stage is built from game, and talk refers into scene.
  PlayedGame game{{.knows_everything = true}};
  CutsceneStage stage{game};
  CutsceneProtoScene scene;
  CutsceneProtoDialog& talk = scene.dialogs.emplace_back();
};

TEST_F(DialogPanel, ATapCompletesTheTextAndTheNextBringsAnotherFace) {
  Say("@characters/rire", "people/idle", "Длинная, очень длинная фраза");
  Say("@characters/rire", "people/sad", "Увы");
  Say("@characters/cat", "cat/joy", "Мяу");
  Play();
  const auto calm = Portrait();
  EXPECT_EQ(speech().visible_characters, 0);
  EXPECT_FALSE(game.IsShown("avatar_r/char/image01") || game.IsShown("avatar_r/dialog"));
  Tap();
  // At -1 no letter is held back; the 0 before the tap was the text with none of its letters out
  // yet.
  EXPECT_EQ(speech().visible_characters, -1);

  Tap();
  EXPECT_EQ(speech().text, "Увы");
  // The character stays and only the emotion differs, so the new words are there at once while the
  // portrait waits for the animation to swap it.
  EXPECT_TRUE(Portrait() == calm);
  game.Step(1);
  const auto sad = Portrait();
  EXPECT_FALSE(sad == calm);

  Tap();
  // Another character takes the place, so the text stays empty until the change. A tap during that
  // wait brings text, title and portrait at once.
  EXPECT_EQ(speech().text, "");
  Tap();  // before the portraits have changed places
  EXPECT_EQ(speech().text, "Мяу");
  EXPECT_EQ(speech().visible_characters, -1);
  EXPECT_EQ(game.Text("avatar_l/dialog/3hs_title"), "@characters/cat");
  EXPECT_FALSE(Portrait() == sad);
}

TEST_F(DialogPanel, WhoHasNoEmotionsSpeaksAllTheSame) {
  // Now the first cue names an emotion that the character lacks, and the second names none at all.
  G::self->conf->Get<ProtoCharacter>("@characters/cat").emotions.clear();
  Say("@characters/cat", "cat/joy", "Мяу");
  Say("@characters/cat", "", "Мур");
  Play();
  EXPECT_TRUE(game.IsShown("avatar_l/char/image01"));
  for (const char* text : {"Мяу", "Мур"}) {
    EXPECT_EQ(speech().text, text);
    // The first tap completes the text, the second goes on to the next cue.
    Tap();
    Tap();
  }
}

TEST_F(DialogPanel, SkippingAllLeavesNothingInTheWayOfTaps) {
  for (const char* text : {"Раз", "Два", "Три"}) Say("@characters/veraz", "people/talk", text);
  Play();
  game.Tap("cutscene_dialog/ui_safe_area/skip_btn");
  EXPECT_TRUE(game.StepUntil([&] { return stage.HasEnded(); }, 3));
  game.Step(0.3f);
  EXPECT_FALSE(game.IsShown("avatar_l/tap_area") || game.IsShown("avatar_r/tap_area"));
}

TEST_F(DialogPanel, GoesOnByItselfAlsoPastALineWithoutWords) {
  for (const char* text : {"Раз", "", "Три"}) Say("@characters/veraz", "people/talk", text);
  scene.dialogs.front().start = 15;
  Play().auto_skip = true;
  // The two waits together let the cues last more than 3 seconds but no more than 6, so the empty
  // one must not hold up the rest.
  EXPECT_FALSE(game.StepUntil([&] { return stage.HasEnded(); }, 3));
  EXPECT_TRUE(game.StepUntil([&] { return stage.HasEnded(); }, 3));
}

}  // namespace
}  // namespace game
