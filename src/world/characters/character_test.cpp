/*
 * Runs characters inside a played game and checks what can be seen of them: pictures and materials
 * on the bones, items in the hands, the angle of the head, saved rows, and the avatar in a preview
 * window. The fixture loads one character for its tests, while the test of the group builds its
 * own game. Timed behaviour is driven by stepping the game, so the lengths of the steps are part
 * of what is checked.
 */
#include "world/characters/character.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "common/object_tree.h"
#include "engine/content/layout.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/motion/clip_player.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "world/characters/avatars/animated_dressed_character.h"
#include "world/characters/avatars/texture_render.h"
#include "world/characters/character_facts.h"
#include "world/characters/character_focus.h"
#include "world/characters/character_state_manager.h"
#include "world/characters/puppet.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

// The members are built in the order in which they are declared, and that order matters: the game
// must exist before configs is read from G::self, and the character needs both configs and its
// prototype.
class Mapmaker : public testing::Test {
 protected:
  SpriteRenderer& Bone(const std::string& name) { return *her.Owner().FindDeep(name)->Get<SpriteRenderer>(); }
  // An empty string stands for a bone that shows no picture.
  std::string PictureOf(const std::string& bone) { return Bone(bone).sprite ? Bone(bone).sprite->Path() : ""; }
  CutsceneCustomizationHand Held(const char* hand, const std::string& item, std::uint32_t frame = 0) {
    CutsceneCustomizationHand entry;
    entry.hand = hand;
    entry.item = configs.ValidID("@item/hand/" + item);
    entry.frame = frame;
    return entry;
  }
  // Items that were put away stay in the tree, so it is not enough to find the object; it must be
  // active as well.
  bool Holds(const std::string& item) {
    const SceneObject* object = her.Owner().FindDeep(item + "(Clone)");
    return object && object->IsActive();
  }

  PlayedGame game{{.knows_everything = true}};
  Configs& configs = *G::self->conf;
  const ProtoCharacter& proto = configs.Get<ProtoCharacter>("@characters/rire");
  Character& her = Character::Load(proto, configs, proto.prefab, "_double", nullptr, true);  // with no pastime
};

TEST_F(Mapmaker, WearsOneDressAtATimeAndKeepsHerSkinUnderIt) {
  EXPECT_TRUE(her.DressIsEquipped(proto.default_dress));
  // The skin goes on before the dresses change, so the check of the torso's material below shows
  // that it outlasts both changes.
  her.SkinEquip(configs.ValidID("@item/skin/sooty"));
  her.DressEquip(configs.ValidID("@item/dress/rire/postmistress"));
  EXPECT_EQ(PictureOf("hat"), "characters/dresses/postmistress/hat");
  her.DressEquipDefault();
  EXPECT_EQ(PictureOf("torso"), "characters/dresses/travel/torso");
  // The default dress has no hat, so the picture of the previous dress must be gone from that
  // bone.
  EXPECT_EQ(PictureOf("hat"), "");
  EXPECT_EQ(Bone("torso").MaterialPath(), "sooty");
  her.SkinEquip(nullptr);
  EXPECT_EQ(Bone("face").MaterialPath(), "");
}

TEST_F(Mapmaker, HoldsOneThingInEachHandBeforeHerBody) {
  game.Step();
  // The left hand is named twice and the later item wins. She has no hand called Tail, so the
  // broom is ignored.
  her.EquipToHands({Held("Left", "map"), Held("Left", "honey"), Held("Tail", "broom")});
  EXPECT_TRUE(Holds("honey") && !Holds("map") && !Holds("broom"));
  // The item must be sorted at the same order as the torso.
  EXPECT_EQ(GetFirstComponent<Renderer>(*her.Owner().FindDeep("honey(Clone)"))->order, Bone("torso").order);

  her.FreeHands();
  // The steps below bracket the offsets: frame 3 has passed after 0.15 seconds, while frame 6
  // comes between 0.15 and 0.25 seconds.
  const Routine handing =
      her.StartRoutine(her.EquipToHandsWithFrameOffset({Held("Left", "map", 3), Held("Right", "letter", 6)}));
  game.Step(0.15f);
  EXPECT_TRUE(Holds("map") && !Holds("letter") && !Holds("honey"));
  game.Step(0.1f);
  EXPECT_TRUE(Holds("letter") && handing.IsRunning());
}

TEST_F(Mapmaker, TurnsHerHeadAsFarAsANeckGoesAndHerFigureFollows) {
  // Puts the point of interest one unit from the head in the given direction, sets the weight
  // straight to 1 and returns the head's yaw relative to the body. The remainder makes the angle
  // signed: 350 degrees comes out as -10.
  const auto look_at = [&](float degrees) {
    const Vec3 direction = Quat::AngleAxis(degrees, {0, 1, 0}) * her.Placement().Forward();
    her.next_focus->poi->transform.SetPosition(her.head->transform.Position() + direction);
    her.next_focus->target = her.next_focus->poi;
    her.UpdateFocusWeight(1);
    game.Step(0.1f);
    return std::remainder(her.head->transform.Euler().y - her.Placement().Euler().y, 360.0f);
  };
  const auto& puppet = *her.Owner().Get<Puppet>();
  her.Placement().SetEuler({0, 90, 0});
  EXPECT_NEAR(look_at(40), 40, 0.1);
  // 70 degrees is within reach, 10 from the body and 60 from the head; -120 is not, and stops at
  // -75, the sum of both limits.
  EXPECT_NEAR(look_at(70), 70, 0.1);
  EXPECT_GT(puppet.neck->transform.LocalScale().x, 0);
  EXPECT_NEAR(look_at(-120), -75, 0.1);
  // The neck is mirrored to look back while the figure itself keeps its side.
  EXPECT_LT(puppet.neck->transform.LocalScale().x, 0);
  EXPECT_FALSE(puppet.FacesLeft());

  her.ResetFocus();
  her.Placement().SetEuler({0, 0, 0});
  game.Step();
  EXPECT_TRUE(puppet.FacesLeft());
  EXPECT_NEAR(std::remainder(her.head->transform.Euler().y, 360.0f), 0, 0.1);
}

TEST_F(Mapmaker, IsRememberedWithHerFactsAndThePlaceThatACutsceneGaveHer) {
  CharacterFacts facts(configs);
  CharacterStateManager states;
  // The second 3 is dropped, so three rows are saved.
  for (const std::uint32_t number : {3, 9, 1, 3}) facts.AddFact(proto.id, number);
  states.SaveCharacterState(proto.id, 5, false);
  // The second call overwrites the row of the first, and the row with cutscene 0 below is not
  // written, which leaves a single saved state.
  states.SaveCharacterState(proto.id, 7, true);
  states.SaveCharacterState(1234, 0, true);
  DataGame save;
  facts.Save(save);
  states.Save(save);
  EXPECT_EQ(save.character_states.size(), 1u);

  CharacterFacts loaded_facts(configs);
  CharacterStateManager loaded_states;
  loaded_facts.Load(save);
  loaded_states.Load(save);
  loaded_facts.AddFact(proto.id, 2);
  loaded_facts.Save(save);
  // The fact added after loading is sorted in with the loaded ones, and 9 stays behind them. Its
  // row gets id 4, which shows that numbering goes on after the three loaded ids.
  EXPECT_THAT(loaded_facts.GetFacts(proto.id), testing::ElementsAre(1, 2, 3, 9));
  EXPECT_EQ(save.character_facts.back().id, 4u);
  EXPECT_TRUE(loaded_states.IsActive(her));
  loaded_states.ClearCharacterStates(configs);
  EXPECT_FALSE(loaded_states.IsActive(her));
  // Clearing takes away the active mark but not the cutscene.
  EXPECT_EQ(loaded_states.GetCutsceneId(her), 7u);
}

TEST_F(Mapmaker, ShowsOffADressInAWindowWithoutPuttingItOn) {
  SceneObject& frame = MakeLayout("widgets/avatar");
  const auto& dress = configs.Get<ProtoDress>("@item/dress/rire/festive");
  const std::int32_t layers_in_use = TextureRender::GetUsedCount();
  AnimatedDressedCharacter preview(*frame.Find("pivot"), her, dress, configs, *G::self->equipment_manager);
  preview.SetupCharacterAvatar();
  // The repeated call is deliberate: it must neither add a second avatar under the pivot nor take
  // up another layer.
  preview.SetupCharacterAvatar();
  EXPECT_EQ(frame.Find("pivot")->ChildCount(), 1);
  EXPECT_EQ(TextureRender::GetUsedCount(), layers_in_use + 1);

  const SceneObject& avatar = preview.avatar_character->Owner();
  EXPECT_EQ(avatar.FindDeep("hat")->Get<SpriteRenderer>()->sprite->Path(), "characters/dresses/festive/hat");
  EXPECT_TRUE(her.DressIsEquipped(proto.default_dress));
  // A weight of 1 means that the clip has fully taken over. The list ends with the clip it began
  // with, so the preview is followed through a whole round.
  for (const char* clip : {"people/pose", "people/wave", "people/joy", "people/idle", "people/pose"})
    EXPECT_TRUE(game.StepUntil([&] { return avatar.Get<ClipPlayer>()->Find(clip)->weight == 1; }, 5)) << clip;
  // Destroying the frame must give the layer back although the preview object itself is still
  // alive.
  frame.Destroy();
  game.Step(5);
  EXPECT_EQ(TextureRender::GetUsedCount(), layers_in_use);
}

TEST(CharacterGroup, EntersAndLeavesTheWorldWithItsMembers) {
  // Declared before the game, the prototype is destroyed after it, so nothing in the game outlives
  // it.
  ProtoCharacterGroup kittens;
  kittens.id = 1;
  kittens.strid = "@characters/kittens";
  kittens.idle_animation = "cat/idle";
  PlayedGame game({.knows_everything = true});
  SceneObject& litter = SceneObject::Create("litter");
  for (int i = 0; i < 3; ++i) MakeLayout("characters/cat", &litter);
  Character::Setup(litter, kittens, *G::self->conf, {}, nullptr, false, true, false);

  WorldScene& world = *G::self->location_context->world;
  const std::size_t others = world.characters.size();
  // The world must take the litter that is already set up instead of making another.
  EXPECT_EQ(&world.LoadIdleCharacter(kittens).Owner(), &litter);
  // Three kittens and the group itself make four.
  EXPECT_EQ(world.characters.size(), others + 4);
  game.Step();
  world.SetupCharacterFromStates(*G::self->character_states, false);
  // When the group leaves, its members must go with it.
  EXPECT_EQ(world.characters.size(), others);
}

}  // namespace
}  // namespace game
