/*
 * Plays a game far enough to retrieve avatars, and checks three things: that equal requests give
 * one sprite, that social pictures are cut to squares, and that trimming spares what is shown.
 */
#include "account/player_avatar_sprites.h"

#include <gtest/gtest.h>

#include "engine/canvas/image.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "testing/game/played_game.h"

namespace game {
namespace {

TEST(PlayerAvatars, AreMadeOnceAndStayWhereTheyAreShown) {
  PlayedGame game;
  PlayerAvatarSprites& avatars = *G::self->player_avatars;
  // Refs and not plain pointers, so that a destroyed sprite can be told by its Ref turning false.
  std::vector<Ref<Sprite>> got;
  const auto keep = [&](Sprite* sprite) { got.emplace_back(sprite); };

  auto& listed = G::self->conf->Get<ConfPlayerAvatarImages>("@dev/player_avatars").avatars.emplace_back();
  listed.id = EnumPlayerAvatar::Bp00Test;
  listed.image = "widgets/close_button";
  avatars.RetrieveSprite(listed.id, "one", keep);
  ASSERT_TRUE(game.StepUntil([&] { return !got.empty(); }));
  // The other social id changes nothing, since SpriteID drops it for this kind.
  avatars.RetrieveSprite(listed.id, "another", keep);
  // No avatar has the kind -1, so the GenericFemale picture is the answer.
  avatars.RetrieveSprite(EnumPlayerAvatar(-1), "", keep);
  ASSERT_EQ(got.size(), 3u) << "both are answered at once";
  EXPECT_TRUE(got[0] && got[0] == got[1]);
  EXPECT_TRUE(got[2]) << "a newer version may have more avatars, and others show them";

  got.clear();
  avatars.OnSocnetTextureReady({EnumPlayerAvatar::SocialFacebook, "wide"}, std::make_shared<Picture>(32, 16), keep);
  avatars.OnSocnetTextureReady({EnumPlayerAvatar::SocialFacebook, "tall"}, std::make_shared<Picture>(16, 32), keep);
  for (const Ref<Sprite>& sprite : got) EXPECT_EQ(sprite->Size(), Vec2(16, 16));
  // Only the first sprite gets an Image, so the trimming must destroy the second alone.
  SceneObject::Create("portrait").Add<Image>().sprite = got[0];
  avatars.TrimMemory();
  EXPECT_TRUE(got[0]);
  EXPECT_FALSE(got[1]);
}

}  // namespace
}  // namespace game
