// PlayerPictures finds the picture that a player is shown with. Whoever knows the players gives it to UIHelper.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {
class Sprite;
}

namespace game {

enum class EnumPlayerAvatar : std::int32_t;

class PlayerPictures {
 public:
  // Use gets none where there is no picture. It is called at once or later, and not at all if the game restarts
  // meanwhile.
  using Use = std::function<void(engine::Sprite*)>;

  virtual ~PlayerPictures() = default;
  virtual void RequestOfPlayer(std::uint32_t player_id, EnumPlayerAvatar avatar, Use use) = 0;
  virtual void Request(const std::string& socnet_id, EnumPlayerAvatar avatar, Use use) = 0;
  virtual bool GoldFramesAreShown() const = 0;  // while players can have them
};

}  // namespace game
