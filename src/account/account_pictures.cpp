#include "account/account_pictures.h"

#include <utility>

#include "account/player_avatar_sprites.h"
#include "account/social/facebook_network.h"
#include "account/social/socnet_ids_mapping.h"
#include "common/g.h"
#include "common/side_activities.h"
#include "records/shared/player_avatars_enums.h"
#include "save/game_data.h"

namespace game {

// The player's own social id is there at once, that of others when the servers have told it. It is empty for players
// who have none.
void AccountPictures::RequestOfPlayer(std::uint32_t player_id, EnumPlayerAvatar avatar, Use use) {
  if (!G::self) return;
  if (player_id == G::self->game_data->PLAYER_ID()) {
    const FacebookNetwork* network = G::self->facebook();
    return Request(network ? network->GetId() : "", avatar, std::move(use));
  }
  const auto request = [this, avatar, use = std::move(use)](std::uint32_t, const std::string& id) {
    Request(id, avatar, use);
  };
  G::self->facebook_ids->Request(player_id, request).Forget();
}

void AccountPictures::Request(const std::string& socnet_id, EnumPlayerAvatar avatar, Use use) {
  if (!G::self || !G::self->player_avatars) return;
  if (avatar == EnumPlayerAvatar::SocialFacebook && socnet_id.empty()) avatar = EnumPlayerAvatar::GenericFemale;
  G::self->player_avatars->RetrieveSprite(avatar, socnet_id, use);
}

bool AccountPictures::GoldFramesAreShown() const {
  return SideActivities::GoldFrame().has_value();
}

}  // namespace game
