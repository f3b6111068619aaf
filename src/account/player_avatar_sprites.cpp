/*
 * Finds or makes the sprite of an avatar and hands it to a callback. RetrieveSprite looks into the
 * cache first, then sends a Facebook picture to the image cache of the social networks and any
 * other to a coroutine that looks it up in the configuration and loads it if need be. Social
 * sprites are owned by social_sprites, while the cache holds mere Refs, which turn empty when a
 * sprite is destroyed. TrimMemory relies on that split: it forgets the whole cache, but destroys
 * only social sprites that no Image in a scene uses.
 */
#include "account/player_avatar_sprites.h"

#include <algorithm>

#include "account/social/facebook_network.h"
#include "account/social/socnet_images_cache.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "assets/resource_sprites.h"
#include "common/g.h"
#include "engine/canvas/image.h"
#include "engine/drawing/sprite.h"
#include "engine/scene/scene.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {

// The social id is dropped for other kinds, so all players with the same predefined avatar share
// one cache entry.
PlayerAvatarSprites::SpriteID::SpriteID(EnumPlayerAvatar kind, const std::string& social_id)
    : kind(kind), fb_id(kind == EnumPlayerAvatar::SocialFacebook ? social_id : "") {}

PlayerAvatarSprites::PlayerAvatarSprites()
    : conf(SettingsOf<ConfPlayerAvatarImages>(*G::self->conf, "@dev/player_avatars")) {}

void PlayerAvatarSprites::RetrieveSprite(EnumPlayerAvatar kind, const std::string& social_id,
                                         const OnSpriteRetrieved& callback) {
  const SpriteID key(kind, social_id);
  // An entry whose sprite is null or has been destroyed counts as missing, and the picture is
  // retrieved anew.
  if (const auto known = cache.find(key); known != cache.end() && known->second) return callback(known->second.Get());
  if (kind == EnumPlayerAvatar::SocialFacebook) return RetrieveSocialSprite(key, callback);
  G::self->StartRoutine(RetrievePredefinedSprite(Ref(this), key, callback));
}

void PlayerAvatarSprites::RetrieveMySprite(EnumPlayerAvatar kind, const OnSpriteRetrieved& callback) {
  // Without a network the id is empty, which matters to the social kind alone.
  const FacebookNetwork* network = G::self->facebook();
  RetrieveSprite(kind, network ? network->GetId() : "", callback);
}

void PlayerAvatarSprites::RetrieveSocialSprite(const SpriteID& key, const OnSpriteRetrieved& callback) {
  FacebookNetwork* network = G::self->facebook();
  if (!network) return callback(nullptr);
  G::self->socnet_images->RetrieveAvatarTexture(*network, key.fb_id,
                                                [self = Ref(this), key, callback](WebTexture texture) {
                                                  if (self) self->OnSocnetTextureReady(key, texture, callback);
                                                });
}

void PlayerAvatarSprites::OnSocnetTextureReady(const SpriteID& key, const WebTexture& texture,
                                               const OnSpriteRetrieved& callback) {
  // Nothing is cached on failure, so the next request tries again.
  if (!texture) return callback(nullptr);
  const Rect square = texture->width > texture->height ? CropExtraWidth(*texture) : CropExtraHeight(*texture);
  const auto whole = Sprite::Make(key.fb_id, *texture);
  const Vec2 size = whole->Size();
  // Cut takes fractions of the whole. A picture of 32 by 16 has the square {8, 0, 16, 16}, which
  // gives the part {0.25, 0, 0.5, 1}.
  const Rect part{square.x / size.x, square.y / size.y, square.width / size.x, square.height / size.y};
  // The raw pointer stays valid when the vector grows, as only the shared_ptr moves and not the
  // sprite.
  Sprite* sprite = social_sprites.emplace_back(whole->Cut(key.fb_id, part)).get();
  cache[key] = sprite;
  callback(sprite);
}

// Keeps the middle: 32 by 16 gives the side 16 and x = (32 - 16) * 0.5 = 8. The width must not be
// less than the height, or x would be negative.
Rect PlayerAvatarSprites::CropExtraWidth(const Picture& texture) {
  const auto side = float(texture.height);
  return {(float(texture.width) - side) * 0.5f, 0, side, side};
}

Rect PlayerAvatarSprites::CropExtraHeight(const Picture& texture) {
  const auto side = float(texture.width);
  return {0, (float(texture.height) - side) * 0.5f, side, side};
}

Task<void> PlayerAvatarSprites::RetrievePredefinedSprite(Ref<PlayerAvatarSprites> self, SpriteID key,
                                                         OnSpriteRetrieved callback) {
  const ConfPlayerAvatarImage* picture = self->FindImage(key.kind);
  // An update may have removed the avatar, or another player's game is newer and has more of them.
  if (!picture) picture = self->FindImage(EnumPlayerAvatar::GenericFemale);
  if (!picture) co_return callback(nullptr);
  // A sprite that is already at hand is answered without a wait and without a cache entry.
  if (Sprite* const plain = Sprite::Find(picture->image)) co_return callback(plain);

  // The picture is a layout, or lies in a bundle that may not be here: others show what they have won in their events.
  ++self->preloading_in_progress;
  // Copied, because `picture` points into the configuration and the waits below may take long.
  const std::string image = picture->image;
  const AssetType kind =
      Assets::loader().IsFromResources(image, AssetType::SpriteAtlas) ? AssetType::Layout : AssetType::SpriteAtlas;
  co_await Assets::PreloadAsync(image, kind, 1);
  co_await Assets::loader().AtlasPreloadCacheRetrieve(image);  // it may be on its way for another player
  Sprite* sprite = Sprite::Find(image);
  if (!sprite) sprite = GetSpriteFromPrefab(image);
  // If this object is gone, so is its counter, and the callback is not called.
  if (!self) co_return;
  --self->preloading_in_progress;
  // Stored under the kind that was asked for, even if the picture is the GenericFemale one that
  // stands in for it.
  self->cache[key] = sprite;
  callback(sprite);
}

// Looks through the listed avatars first, then through those that are won, and gives null if
// neither has the kind. The result points into the configuration, so it is borrowed.
const ConfPlayerAvatarImage* PlayerAvatarSprites::FindImage(EnumPlayerAvatar kind) const {
  const auto listed = std::ranges::find(conf.avatars, kind, &ConfPlayerAvatarImage::id);
  if (listed != conf.avatars.end()) return &*listed;
  const ConfPlayerAvatarImage* won = nullptr;
  G::self->conf->Foreach<ProtoGvntPlayerAvatar>([&](const ProtoGvntPlayerAvatar& item) {
    if (item.avatar.id == kind) won = &item.avatar;
    return !won;
  });
  return won;
}

void PlayerAvatarSprites::TrimMemory() {
  G::self->socnet_images->TrimMemory();
  // Pictures in use are forgotten too; they stay alive through their owners, but the next request
  // for one retrieves it again.
  cache.clear();
  std::vector<Image*> images;
  for (const auto& scene : Scenes::Get().All())
    for (const auto& root : scene->Roots()) root->CollectInChildren(images);
  // Only use by an Image counts. A sprite that is held merely by a Ref is destroyed, and the Ref
  // turns empty.
  std::erase_if(social_sprites, [&](const std::shared_ptr<Sprite>& sprite) {
    return std::ranges::none_of(images, [&](const Image* image) { return image->sprite.Get() == sprite.get(); });
  });
}

}  // namespace game
