// PlayerAvatarSprites hands out the pictures that players are shown with: those that come with the game, and their own
// from the social network, cut to a square. Each is made once until memory is trimmed.
#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "assets/web/image_download.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"

namespace game {

enum class EnumPlayerAvatar : std::int32_t;
struct ConfPlayerAvatarImage;
struct ConfPlayerAvatarImages;

class PlayerAvatarSprites final : public Object {
 public:
  using OnSpriteRetrieved = std::function<void(Sprite*)>;  // none where there is no picture

  struct SpriteID {
    SpriteID(EnumPlayerAvatar kind, const std::string& social_id);
    auto operator<=>(const SpriteID&) const = default;

    EnumPlayerAvatar kind;
    std::string fb_id;  // of a social picture alone
  };

  PlayerAvatarSprites();

  // RetrieveSprite calls back at once or later; not at all if the game restarts meanwhile.
  void RetrieveSprite(EnumPlayerAvatar kind, const std::string& social_id, const OnSpriteRetrieved& callback);
  void RetrieveMySprite(EnumPlayerAvatar kind, const OnSpriteRetrieved& callback);
  void OnSocnetTextureReady(const SpriteID& key, const WebTexture& texture, const OnSpriteRetrieved& callback);
  bool PreloadingIsInProgress() const { return preloading_in_progress > 0; }
  void TrimMemory();  // a picture that is being shown stays there

  static Rect CropExtraWidth(const Picture& texture);
  static Rect CropExtraHeight(const Picture& texture);

  const ConfPlayerAvatarImages& conf;

 private:
  void RetrieveSocialSprite(const SpriteID& key, const OnSpriteRetrieved& callback);
  static Task<void> RetrievePredefinedSprite(Ref<PlayerAvatarSprites> self, SpriteID key, OnSpriteRetrieved callback);
  const ConfPlayerAvatarImage* FindImage(EnumPlayerAvatar kind) const;

  std::map<SpriteID, Ref<Sprite>> cache;
  std::vector<std::shared_ptr<Sprite>> social_sprites;  // windows only borrow them
  int preloading_in_progress = 0;                       // how many
};

}  // namespace game
