// An offer to update the game, with its pictures.
#pragma once

#include <cstdint>

#include "engine/drawing/sprite.h"
#include "records/net/offer_calls.h"

namespace game {

struct UpdateOfferData {
  bool IsActive(std::uint32_t stamp) const { return info.stime < stamp && stamp < info.ftime; }
  std::uint32_t SecondsLeft(std::uint32_t stamp) const { return stamp > info.ftime ? 0 : info.ftime - stamp; }

  UpdateOfferInfo info;
  Ref<Sprite> icon_sprite, image_sprite;
};

}  // namespace game
