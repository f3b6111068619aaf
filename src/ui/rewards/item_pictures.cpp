/*
 * Chooses names and icons for items, and pictures for player avatars. The choices by amount go
 * through one exact search in a list of entries, and fall back to the item's own value when no
 * entry matches. Avatar pictures are chosen by variant first and then shown as a sprite or a
 * prefab, as the avatar's record says. The functions keep no state; what they need comes from the
 * records passed in or from the configuration.
 */
#include "ui/rewards/item_pictures.h"

#include <algorithm>

#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// Matches the exact amount, not the nearest: a list with an entry for 3 gives null for 2 and for
// 4. Of several entries with one amount the first wins. The result points into the list and must
// not outlive it.
template <class Entry>
const Entry* WithAmount(const std::vector<Entry>& list, std::int64_t amount) {
  const auto found = std::ranges::find(list, amount, &Entry::amount);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

std::string GetClothesItemName(const ProtoClothesItem& item, std::int64_t inventory_amount) {
  const ConfNameByAmount* by_amount = WithAmount(item.names, inventory_amount);
  return by_amount ? by_amount->name() : item.name();
}

std::string GetClothesItemIcon(const ProtoClothesItem& item, std::int64_t inventory_amount) {
  std::string icon;
  return TryFindIconByAmount(item.icons, inventory_amount, icon) ? icon : UIRewardUtils::GetIcon(item, true);
}

// Overwrites icon in both cases, with an empty string on a miss. A matching entry counts as found
// even if its icon is empty, and the callers here then return that empty icon instead of falling
// back.
bool TryFindIconByAmount(const std::vector<ConfIconAmount>& icons, std::int64_t amount, std::string& icon) {
  const ConfIconAmount* by_amount = WithAmount(icons, amount);
  icon = by_amount ? by_amount->icon : "";
  return by_amount != nullptr;
}

// Both sizes share one fallback, box.icon.
std::string GetIconByAmount(const ProtoMysteryBox& box, std::int64_t amount, bool small) {
  std::string icon;
  return TryFindIconByAmount(small ? box.small_icons : box.icons, amount, icon) ? icon : box.icon;
}

std::string GetRewardIcon(Configs& configs, const ItemAmount& reward) {
  const auto* const box = configs.Find<ProtoMysteryBox>(reward.proto_id);
  return box ? GetIconByAmount(*box, reward.amount, false) : UIRewardUtils::GetIcon(reward, true);
}

// A profile picture without an image goes straight to main_ui_icon, not through the big icons. A
// big icon tries new_icon, then icon, then main_ui_icon, which may itself be empty.
std::string ChoosePlayerAvatarIcon(const ProtoGvntPlayerAvatar& avatar, PlayerAvatarVariant variant) {
  if (variant == PlayerAvatarVariant::ProfileIcon && !avatar.avatar.image.empty()) return avatar.avatar.image;
  if (variant == PlayerAvatarVariant::BigIcon) {
    if (!avatar.new_icon.empty()) return avatar.new_icon;
    if (!avatar.icon.empty()) return avatar.icon;
  }
  return avatar.main_ui_icon;
}

// The avatar's display mode decides how the path is read. The callback goes to the prefab branch
// alone, and a mode other than these two leaves the image as it was.
void SetPlayerAvatarImage(Image& image, const ProtoGvntPlayerAvatar& avatar, PlayerAvatarVariant variant, SpriteFit fit,
                          const std::function<void(SceneObject&)>& pullable_prefab_used_cb) {
  const std::string path = ChoosePlayerAvatarIcon(avatar, variant);
  if (avatar.icon_display_mode == EnumIconDisplayMode::TakeSprite) UIExtensions::SetImage(image, path, fit);
  if (avatar.icon_display_mode == EnumIconDisplayMode::InstantiatePrefab)
    UIExtensions::SetPrefab(image, path, fit, pullable_prefab_used_cb);
}

void SetPlayerAvatarImage(SceneObject& object, const ProtoGvntPlayerAvatar& avatar, PlayerAvatarVariant variant,
                          SpriteFit fit, const std::function<void(SceneObject&)>& pullable_prefab_used_cb) {
  SetPlayerAvatarImage(AsComponent<Image>(object), avatar, variant, fit, pullable_prefab_used_cb);
}

// The pointers lead to the configuration's own records, so the list must not be used after those
// are gone.
std::vector<const ProtoGvntPlayerAvatar*> GetAdditionalAvatars(Configs& configs) {
  std::vector<const ProtoGvntPlayerAvatar*> avatars;
  configs.Foreach<ProtoGvntPlayerAvatar>([&](const ProtoGvntPlayerAvatar& avatar) { avatars.push_back(&avatar); });
  return avatars;
}

// Returns null when no record has this id. The entries are dereferenced unchecked, so the list
// must not hold nulls.
const ProtoGvntPlayerAvatar* FindAvatarProto(const std::vector<const ProtoGvntPlayerAvatar*>& avatars,
                                             EnumPlayerAvatar avatar) {
  const auto found = std::ranges::find_if(avatars, [avatar](const auto* proto) { return proto->avatar.id == avatar; });
  return found == avatars.end() ? nullptr : *found;
}

}  // namespace game
