// Taking back what an event has given, when it begins anew.
#include "account/profile/player_profile.h"
#include "common/g.h"
#include "events/gvnt_shop_walks.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/ui.h"
#include "world/characters/character.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"
#include "world/wardrobe/equipment_manager.h"
#include "world/wardrobe/wardrobe.h"

namespace game {
namespace {

bool IsOwned(const ConfBase& item) {
  return G::self->player_inventory->Has(item.id, 1);
}

void TakeAll(const ConfBase& item) {
  UIGvntHelper::RemoveCurrency(*G::self->player_inventory, item.id);
}

// ResetDecor brings back another piece that the player has for the slot.
void ResetDecor(const ProtoFestiveDecor& decor) {
  if (!IsOwned(decor)) return;
  TakeAll(decor);
  if (FestiveDecorState::GetSelectedDecor(decor.slot) != &decor) return;
  FestiveDecorState::SetSelectedDecor(decor.slot, 0, false);
  G::self->conf->Foreach<ProtoFestiveDecor>([&](const ProtoFestiveDecor& other) {
    if (other.slot == decor.slot && IsOwned(other)) FestiveDecorState::FillEmptySlot(other);
  });
}

void ResetAvatar(const ProtoGvntPlayerAvatar& avatar) {
  if (!IsOwned(avatar)) return;
  if (G::self->player_profile->avatar == avatar.avatar.id)
    G::self->player_profile->SelectAvatar(EnumPlayerAvatar::GenericMale);
  TakeAll(avatar);
  UI::Close(WindowClass::Named("UIEditPlayerProfile"), {.state_mask = UI::Open});
}

// ResetDress gives the first dress of the present shop to a character who wears this one.
void ResetDress(const ProtoDressFestive& dress) {
  if (!IsOwned(dress)) return;
  EquipmentManager& equipment = *G::self->equipment_manager;
  const auto wearer = std::uint32_t(dress.character);
  if (equipment.GetStoredDress(wearer) == &dress) {
    const WardrobeStory wardrobe(equipment, wearer);
    const auto* const offered =
        wardrobe.GetItemsCount() > 0 ? G::self->conf->Find<ProtoDress>(wardrobe.GetItemAt(0).item.proto_id) : nullptr;
    const ProtoDress& other = offered ? *offered : equipment.GetDefaultDress(wearer);
    if (Character* const character = FindCharacter(wearer))
      character->DressEquip(other, false);
    else
      equipment.StoreDress(wearer, other, &wardrobe.GetStoryContext());
  }
  TakeAll(dress);
  UI::Close(WindowClass::Named("UIShop"), {.state_mask = UI::Open});
}

template <class Item>
void ForeachItem(const ConfGvntDecorShop& shop, void (*reset)(const Item&)) {
  GvntExtensions::ForeachByNodes(shop, [reset](const std::vector<ItemAmount>& reward) {
    for (const ItemAmount& item : reward)
      if (const auto* const conf = G::self->conf->Find<Item>(item.proto_id)) reset(*conf);
    return true;
  });
}

}  // namespace

void UIGvntHelper::RemoveCurrency(IInventory& inventory, std::uint32_t proto_id) {
  inventory.Spend(proto_id, inventory.GetTotalAmount(proto_id));
}

void UIGvntHelper::ResetShop(std::uint32_t shop_id) {
  const auto& shop = G::self->conf->Get<ConfGvntDecorShop>(shop_id);
  ForeachItem<ProtoFestiveDecor>(shop, ResetDecor);
  ForeachItem<ProtoGvntPlayerAvatar>(shop, ResetAvatar);
  ForeachItem<ProtoDressFestive>(shop, ResetDress);
  ForeachItem<ProtoClothesItem>(shop, [](const ProtoClothesItem& item) { TakeAll(item); });
  ForeachItem<ProtoGvntLocationDecor>(
      shop, [](const ProtoGvntLocationDecor& decor) { G::self->player_inventory->Spend(decor.id, 1); });
}

void UIGvntHelper::FestivalSquareThemesEnsure(IGvntDecorateFestivalSquare* square) {
  if (square) G::self->festival_zones->GrantThemes(square->GetThemesList());
}

void UIGvntHelper::FestivalSquareThemesCleanup(IGvntDecorateFestivalSquare* square) {
  if (square) G::self->festival_zones->CleanupThemes(square->GetThemesList());
}

void UIGvntHelper::FestivalSquareThemesResetToDefault() {
  G::self->festival_zones->FestivalSquareSetToDefault();
}

}  // namespace game
