// MemberPictures draws other players into a window.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/net/clubs.h"
#include "records/net/social_calls.h"
#include "records/shared/player_avatars_enums.h"
#include "ui/place.h"

namespace game {

class MemberPictures final : public Component {
 public:
  static MemberPictures& Of(Component& window) { return window.Owner().GetOrAdd<MemberPictures>(); }

  // DrawMember draws into an element such as clubs/avatar, on the plate that the player deserves.
  void DrawMember(const ClubMember& member, SceneObject& element, bool is_leader);
  void DrawMember(const SocialPlayer& player, SceneObject& element, bool is_leader);
  // DrawStranger is for a player whom the servers don't know, and draws the social network's picture if there is one.
  void DrawStranger(std::uint32_t player_id, Place element);

 private:
  SceneObject& ChoosePlate(Place element, EnumPlayerAvatarFrame frame, bool is_leader) const;
};

}  // namespace game
