// Where the avatars of live events come from.
#pragma once

#include <cstdint>

namespace game {

struct ConfGvntDecorShop;
struct ProtoGvntPlayerAvatar;

namespace GvntExtensions {
// The first shop that lists it, and its place there; none and -1 if no shop does.
inline const ConfGvntDecorShop* FindShop(const ProtoGvntPlayerAvatar&, std::int32_t& index) {
  index = -1;
  return nullptr;  // stub: the events' shops
}
}  // namespace GvntExtensions

}  // namespace game
