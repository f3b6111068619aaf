/*
 * Draws an avatar into a prepared element that can hold several plates. The DrawMember overloads
 * let ChoosePlate pick the plate to show and then draw into its mask; DrawStranger skips that
 * choice and uses the ordinary plate.
 */
#include "clubs/windows/member_pictures.h"

#include "common/object_tree.h"
#include "common/side_activities.h"
#include "ui/place.h"
#include "ui/players/avatar_layouts.h"
#include "ui/players/ui_helper.h"

namespace game {

void MemberPictures::DrawMember(const ClubMember& member, SceneObject& element, bool is_leader) {
  AvatarLayouts& layouts = AvatarLayouts::Of(*this);
  const Place plate = ChoosePlate(element, member.avatar_frame, is_leader);
  UIHelper::DrawAvatar(member.avatar, member.player_id, plate["mask/avatar"], layouts.GetAvatarProto(member.avatar),
                       layouts.OnPooledInstanceUsed());
}

void MemberPictures::DrawMember(const SocialPlayer& player, SceneObject& element, bool is_leader) {
  AvatarLayouts& layouts = AvatarLayouts::Of(*this);
  const Place plate = ChoosePlate(element, player.avatar_frame, is_leader);
  UIHelper::DrawAvatar(player.avatar, plate["mask/avatar"], layouts.GetAvatarProto(player.avatar),
                       layouts.OnPooledInstanceUsed(), player.soc_id);
}

void MemberPictures::DrawStranger(std::uint32_t player_id, Place element) {
  UIHelper::DrawAvatar(EnumPlayerAvatar::SocialFacebook, player_id, element["plate/mask/avatar"], nullptr,
                       AvatarLayouts::Of(*this).OnPooledInstanceUsed());
}

SceneObject& MemberPictures::ChoosePlate(Place element, EnumPlayerAvatarFrame frame, bool is_leader) const {
  const bool is_golden = frame == EnumPlayerAvatarFrame::Gold && SideActivities::GoldFrame();
  // Gold wins over the leader's plate, so a leader with a gold frame gets plate_gold while
  // GoldFrame() holds. Otherwise is_leader decides.
  const Place chosen = element.Find(is_golden ? "plate_gold" : is_leader ? "plate_leader" : "plate");
  // An element needn't have the special plates, but it must have the ordinary one, which is the
  // fallback.
  const Place plate = chosen ? chosen : element["plate"];
  // Hides the plate that an earlier drawing may have shown.
  SetActiveAllChildren(element, false);
  plate.Show();
  return plate;
}

}  // namespace game
