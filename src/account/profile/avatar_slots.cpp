/*
 * Collects the avatars a player can pick, orders them and draws them into slots. A tap passes the
 * id to the player's profile, whose current avatar decides which slot is marked. Pictures may
 * arrive after Draw has returned, so its callbacks check that the slot and this component still
 * exist. Layouts lent for won avatars gather in lent_layouts until Release gives them back.
 */
#include "account/profile/avatar_slots.h"

#include <algorithm>
#include <tuple>

#include "account/player_avatar_sprites.h"
#include "account/profile/player_profile.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "records/events/rewards.h"
#include "ui/rewards/item_pictures.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// Avatars with a greater novelty are newer: won ones, of those the later event's, and of one event the later in its
// shop.
std::tuple<bool, std::int32_t, std::int32_t> Novelty(const AvatarChoice& avatar) {
  // Avatars that weren't won all compare equal, so only the stable sort keeps them in their listed
  // order.
  if (!avatar.proto) return {false, 0, 0};
  std::int32_t index = 0;
  const ConfGvntDecorShop* const shop = GvntExtensions::FindShop(*avatar.proto, *G::self->conf, index);
  const std::int32_t event = shop ? std::int32_t(shop->gvnt_type) : 0;
  // Compared from left to right: {true, 7, 2} is newer than {true, 7, 1}, and both are newer than
  // {true, 3, 9}. Without an event the index has no meaning and is set to 0.
  return {true, event, event == 0 ? 0 : index};
}

std::vector<const ProtoGvntPlayerAvatar*> GetOwnedPlayerAvatars() {
  auto avatars = GetAdditionalAvatars(*G::self->conf);
  std::erase_if(avatars,
                [](const ProtoGvntPlayerAvatar* avatar) { return !G::self->player_inventory->Has(avatar->id, 1); });
  return avatars;
}

}  // namespace

std::vector<AvatarChoice> AvatarSlots::FindAvatars() {
  std::vector<AvatarChoice> avatars;
  for (const ProtoGvntPlayerAvatar* won : GetOwnedPlayerAvatars()) avatars.push_back({won->avatar.id, won});
  for (const ConfPlayerAvatarImage& listed : G::self->player_avatars->conf.avatars) avatars.push_back({listed.id});
  return avatars;
}

void AvatarSlots::SortByNovelty(std::vector<AvatarChoice>& avatars) {
  // With greater, the newest come first.
  std::ranges::stable_sort(avatars, std::greater{}, Novelty);
}

// A game that comes from another device may show a picture from a network that this one is not connected to.
void AvatarSlots::Draw(SceneObject& picture, AvatarChoice avatar) {
  if (avatar.id == EnumPlayerAvatar::SocialFacebook && !G::self->FacebookIsConnected())
    avatar.id = EnumPlayerAvatar::GenericFemale;
  const Ref image(&AsComponent<Image>(picture));
  // Hides what the slot showed before. If no sprite comes, the image stays hidden.
  image->SetEnabled(false);
  G::self->player_avatars->RetrieveMySprite(avatar.id, [self = Ref(this), image, avatar](Sprite* sprite) {
    if (!self || !image || !sprite) return;
    image->SetEnabled(true);
    if (!avatar.proto) return UIExtensions::SetImage(*image, *sprite);
    // A won avatar may be drawn as a layout instead of a sprite; it is noted down so that Release
    // can return it.
    SetPlayerAvatarImage(*image, *avatar.proto, PlayerAvatarVariant::ProfileIcon, SpriteFit::FitInto,
                         [self](SceneObject& layout) {
                           if (self) self->lent_layouts.Add(layout);
                         });
  });
}

void AvatarSlots::FillAvatar(Place slot, AvatarChoice avatar) {
  Draw(slot["image/mask/image"], avatar);
  slot.OnPress([id = avatar.id] { G::self->player_profile->SelectAvatar(id); });
  RefreshSelection(slot, avatar.id);
}

// The marks are set only while a slot is being filled, so after another choice the slots have to
// be filled again to show it.
void AvatarSlots::RefreshSelection(Place slot, EnumPlayerAvatar id) {
  const bool is_selected = id == G::self->player_profile->avatar;
  slot["image/image_01"].Show(!is_selected);
  slot["image/image_02"].Show(is_selected);
  slot["image/mark"].Show(is_selected);
}

}  // namespace game
