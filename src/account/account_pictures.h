// AccountPictures shows the windows of all features who is who: the player's own picture and those of others, from a
// social network or from the game.
#pragma once

#include "ui/players/player_pictures.h"

namespace game {

class AccountPictures final : public PlayerPictures {
 public:
  void RequestOfPlayer(std::uint32_t player_id, EnumPlayerAvatar avatar, Use use) override;
  void Request(const std::string& socnet_id, EnumPlayerAvatar avatar, Use use) override;
  bool GoldFramesAreShown() const override;
};

}  // namespace game
