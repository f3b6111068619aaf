#include "clubs/windows/member_pictures.h"

#include <algorithm>
#include <utility>

#include "account/ui_helper.h"
#include "assets/assets.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/object_tree.h"

namespace game {

void MemberPictures::DrawMember(const ClubMember& member, SceneObject& element, bool is_leader) {
  SceneObject& plate = ChoosePlate(element, member.avatar_frame, is_leader);
  UIHelper::DrawAvatar(member.avatar, member.player_id, GetChild(plate, "mask/avatar"), GetAvatarProto(member.avatar),
                       OnPooledInstanceUsed());
}

void MemberPictures::DrawMember(const SocialPlayer& player, SceneObject& element, bool is_leader) {
  SceneObject& plate = ChoosePlate(element, player.avatar_frame, is_leader);
  UIHelper::DrawAvatar(player.avatar, GetChild(plate, "mask/avatar"), GetAvatarProto(player.avatar),
                       OnPooledInstanceUsed(), player.soc_id);
}

void MemberPictures::DrawStranger(std::uint32_t player_id, SceneObject& element) {
  UIHelper::DrawAvatar(EnumPlayerAvatar::SocialFacebook, player_id, GetChild(element, "plate/mask/avatar"), nullptr,
                       OnPooledInstanceUsed());
}

SceneObject& MemberPictures::ChoosePlate(SceneObject& element, EnumPlayerAvatarFrame frame, bool is_leader) const {
  const bool is_golden = frame == EnumPlayerAvatarFrame::Gold && G::self->battle_pass_hub->FindActive();
  SceneObject* const chosen = FindChild(element, is_golden ? "plate_gold" : is_leader ? "plate_leader" : "plate");
  SceneObject& plate = chosen ? *chosen : GetChild(element, "plate");
  SetActiveAllChildren(element, false);
  plate.SetActive(true);
  return plate;
}

const ProtoGvntPlayerAvatar* MemberPictures::GetAvatarProto(EnumPlayerAvatar avatar) {
  if (!std::exchange(knows_avatars, true)) additional_avatars = UIHelper::GetAdditionalAvatars();
  const auto is_it = [avatar](const ProtoGvntPlayerAvatar* proto) { return proto->avatar.id == avatar; };
  const auto found = std::ranges::find_if(additional_avatars, is_it);
  return found == additional_avatars.end() ? nullptr : *found;
}

std::function<void(SceneObject&)> MemberPictures::OnPooledInstanceUsed() {
  return [self = Ref(this)](SceneObject& instance) {
    if (self) self->pooled_instances_to_release.emplace_back(&instance);
  };
}

void MemberPictures::OnDestroyed() {
  for (const Ref<SceneObject>& instance : std::exchange(pooled_instances_to_release, {}))
    if (instance) Assets::Release(instance.Get());
}

}  // namespace game
