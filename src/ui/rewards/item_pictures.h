// Names and pictures of items that depend on how many the player has, and pictures of player avatars.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "ui/place.h"

namespace game {

class Configs;
enum class EnumPlayerAvatar : std::int32_t;
struct ConfIconAmount;
struct ItemAmount;
struct ProtoClothesItem;
struct ProtoGvntPlayerAvatar;
struct ProtoMysteryBox;

// These functions return the name or the icon for exactly this amount, or else the item's own.
std::string GetClothesItemName(const ProtoClothesItem& item, std::int64_t inventory_amount);
std::string GetClothesItemIcon(const ProtoClothesItem& item, std::int64_t inventory_amount);
bool TryFindIconByAmount(const std::vector<ConfIconAmount>& icons, std::int64_t amount, std::string& icon);
std::string GetIconByAmount(const ProtoMysteryBox& box, std::int64_t amount, bool small);
std::string GetRewardIcon(Configs& configs, const ItemAmount& reward);  // a mystery box has one for its amount

enum class PlayerAvatarVariant { SmallIcon, BigIcon, ProfileIcon };
std::string ChoosePlayerAvatarIcon(const ProtoGvntPlayerAvatar& avatar, PlayerAvatarVariant variant);
// SetPlayerAvatarImage shows a picture or a small layout, whichever the avatar is made for.
void SetPlayerAvatarImage(Image& image, const ProtoGvntPlayerAvatar& avatar, PlayerAvatarVariant variant, SpriteFit fit,
                          const std::function<void(SceneObject&)>& pullable_prefab_used_cb = {});
void SetPlayerAvatarImage(SceneObject& object, const ProtoGvntPlayerAvatar& avatar, PlayerAvatarVariant variant,
                          SpriteFit fit, const std::function<void(SceneObject&)>& pullable_prefab_used_cb = {});

// GetAdditionalAvatars returns all that the configuration has, in its order.
std::vector<const ProtoGvntPlayerAvatar*> GetAdditionalAvatars(Configs& configs);
const ProtoGvntPlayerAvatar* FindAvatarProto(const std::vector<const ProtoGvntPlayerAvatar*>& avatars,
                                             EnumPlayerAvatar avatar);  // none for those that everybody has

}  // namespace game
