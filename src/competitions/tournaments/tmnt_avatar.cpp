/*
 * Tries the cache at once in Show, again when Update finds the row at rest in sight, and a last
 * time after the shared request. Pictures are drawn through DrawAvatarFromCache, so a reply goes
 * into the cache first and is drawn from there. The cache and the waiting batch are static, so
 * rows of different windows share them.
 */
#include "competitions/tournaments/tmnt_avatar.h"

#include <utility>

#include "account/profile/player_profile.h"
#include "account/social/facebook_network.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "net/server_api.h"
#include "records/net/social_calls.h"
#include "save/game_data.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"

namespace game {

// The layouts must be set before the cache is tried, since drawing needs them. A hit sets
// is_visible, and Update has nothing more to do. A miss starts the delay anew, also for a row that
// is reused.
UITmntAvatar& UITmntAvatar::Show(Place container, std::uint32_t player_id, Component& window) {
  UITmntAvatar& avatar = AddComponentOnce<UITmntAvatar>(container);
  avatar.layouts = &AvatarLayouts::Of(window);
  avatar.player_id = player_id;
  avatar.create_time = Scenes::Get().clock.real_time;
  avatar.is_visible = avatar.DrawAvatarFromCache();
  return avatar;
}

void UITmntAvatar::Update() {
  if (is_visible) return;
  const Vec3 position = Placement().Position();
  if (std::exchange(last_position, position) != position) return;  // it is scrolled
  if (Scenes::Get().clock.real_time - create_time <= INITIAL_DELAY) return;
  // One corner in view is enough.
  if (CountCornersVisibleFrom(AsComponent<RectTransform>(Owner()), *UI::camera) == 0) return;
  // Set before the request and not taken back if it fails, so a row asks once for each Show.
  is_visible = true;
  // Another row may have loaded the same player during the delay, so the cache is tried again
  // first.
  if (!DrawAvatarFromCache()) RequestAvatar();
}

int UITmntAvatar::CountCornersVisibleFrom(const RectTransform& tfm, const Camera& camera) {
  int count = 0;
  for (const Vec3& corner : tfm.WorldCorners()) {
    const Vec3 seen = camera.WorldToViewport(corner);
    count += seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1;
  }
  return count;
}

bool UITmntAvatar::DrawAvatarFromCache() {
  const auto known = GetAvatarFromCache(player_id);
  if (!known || !layouts) return false;
  UIHelper::DrawAvatar(known->avatar, known->avatar_frame, Owner(), layouts->GetAvatarProto(known->avatar),
                       layouts->OnPooledInstanceUsed(), known->soc_id);
  return true;
}

// The player's own is always known.
std::optional<UITmntAvatar::SocAvatarCacheEntry> UITmntAvatar::GetAvatarFromCache(std::uint32_t player_id) {
  const double now = Scenes::Get().clock.real_time;
  if (player_id == G::self->game_data->PLAYER_ID()) {
    const PlayerProfile& me = *G::self->player_profile;
    const FacebookNetwork* const network = G::self->facebook();
    return SocAvatarCacheEntry{network ? network->GetId() : "", me.avatar, me.avatar_frame, now};
  }
  const auto known = avatar_cache.find(player_id);
  if (known == avatar_cache.end()) return std::nullopt;
  // An entry dated later than now is dropped like an old one, as its age would come out negative
  // and pass the first test.
  if (now - known->second.ctime <= CACHE_LIFE_TIME && now >= known->second.ctime) return known->second;
  avatar_cache.erase(known);
  return std::nullopt;
}

void UITmntAvatar::RequestAvatar() {
  // Dead entries would keep the size above 1, and then no new call would start.
  std::erase_if(avatars_batch, [](const Ref<UITmntAvatar>& avatar) { return !avatar; });  // a restart leaves them
  avatars_batch.emplace_back(this);
  // The first row of a batch starts the call, and rows that come during BATCH_DELAY just join the
  // list.
  if (avatars_batch.size() == 1) RequestAvatars().Forget();
}

Task<void> UITmntAvatar::RequestAvatars() {
  co_await Seconds{BATCH_DELAY};
  // The list is emptied before the call, so a row that comes while the servers answer begins a new
  // batch.
  const std::vector<Ref<UITmntAvatar>> batch = std::exchange(avatars_batch, {});
  RPC_GET_SOCIAL_PLAYERS call;
  for (const Ref<UITmntAvatar>& avatar : batch)
    if (avatar) call.req.ids.push_back(avatar->player_id);
  if (call.req.ids.empty() || !G::self || !G::self->server_api) co_return;
  if (!co_await G::self->server_api->Call(call, REQUEST_TIMEOUT_SEC)) co_return;
  for (const SocialPlayer& player : call.rsp.players)
    avatar_cache[player.id] = {player.soc_id, player.avatar, player.avatar_frame, Scenes::Get().clock.real_time};
  // Each row draws by its present player_id, so one that was given another player during the call
  // does not get the old picture.
  for (const Ref<UITmntAvatar>& avatar : batch)
    if (avatar) avatar->DrawAvatarFromCache();
}

}  // namespace game
