// UITmntAvatar draws a player's picture into a row of a table. The servers are asked for unknown players once their
// rows have stood in sight for a second: together for all rows, and not for those that are scrolled past.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/task.h"
#include "engine/canvas/rect_transform.h"
#include "ui/place.h"
#include "ui/players/avatar_layouts.h"

namespace game {

struct SocialPlayer;

class UITmntAvatar final : public Component {
 public:
  static constexpr float INITIAL_DELAY = 1;         // seconds of real time
  static constexpr double CACHE_LIFE_TIME = 600;    // the same
  static constexpr float BATCH_DELAY = 0.5f;        // for others to join the call
  static constexpr double REQUEST_TIMEOUT_SEC = 3;  // the default picture stays then

  // Show puts the avatar into a container such as kit/avatar. An avatar that is there already changes to this player.
  static UITmntAvatar& Show(Place container, std::uint32_t player_id, Component& window);
  static int CountCornersVisibleFrom(const RectTransform& tfm, const Camera& camera);

  void Update() override;

  std::uint32_t player_id = 0;

 private:
  struct SocAvatarCacheEntry {
    std::string soc_id;
    EnumPlayerAvatar avatar;
    EnumPlayerAvatarFrame avatar_frame;
    double ctime;
  };
  static std::optional<SocAvatarCacheEntry> GetAvatarFromCache(std::uint32_t player_id);
  static Task<void> RequestAvatars();
  bool DrawAvatarFromCache();
  void RequestAvatar();

  inline static std::unordered_map<std::uint32_t, SocAvatarCacheEntry> avatar_cache;
  inline static std::vector<Ref<UITmntAvatar>> avatars_batch;  // that wait for the next call

  Ref<AvatarLayouts> layouts;
  Vec3 last_position;
  bool is_visible = false;  // it was drawn or asked for
  double create_time = 0;
};

}  // namespace game
