// An event that comes again takes back what an earlier one of its kind has given, so that it can be won again. When it
// is over, the player has everything again. Until then the inventory lists such a piece with none left.
#include <algorithm>
#include <vector>

#include "common/g.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "records/events/rewards.h"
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

// The place still knows the piece, and shows it when the player has it again.
void ResetDecor(const ProtoFestiveDecor& decor) {
  if (!IsOwned(decor)) return;
  TakeAll(decor);
  FestiveDecorState::OnSelectionChanged(decor.slot, false);
}

// The avatar by which others know the player stays the chosen one.
void ResetAvatar(const ProtoGvntPlayerAvatar& avatar) {
  if (!IsOwned(avatar)) return;
  TakeAll(avatar);
  UI::Close(WindowClass::Named("UIEditPlayerProfile"), {.state_mask = UI::Open});
}

// PutOn leaves the clothing shop's memory of what the player chose there as it is.
void PutOn(const ProtoDress& dress, std::uint32_t wearer) {
  if (Character* const character = FindCharacter(wearer))
    character->DressEquip(dress, false);
  else
    G::self->equipment_manager->StoreDress(wearer, dress, nullptr);
}

// ResetDress gives the first dress of the present shop to a character who wears this one.
void ResetDress(const ProtoDressFestive& dress) {
  if (!IsOwned(dress)) return;
  const EquipmentManager& equipment = *G::self->equipment_manager;
  const auto wearer = std::uint32_t(dress.character);
  if (equipment.GetStoredDress(wearer) == &dress) {
    const WardrobeStory wardrobe(equipment, wearer);
    const auto* const offered =
        wardrobe.GetItemsCount() > 0 ? G::self->conf->Find<ProtoDress>(wardrobe.GetItemAt(0).item.proto_id) : nullptr;
    PutOn(offered ? *offered : equipment.GetDefaultDress(wearer), wearer);
  }
  TakeAll(dress);
  UI::Close(WindowClass::Named("UIShop"), {.state_mask = UI::Open});
}

// A character wears her dress again if it is still the player's last choice for her.
void WearAgain(const ProtoDressFestive& dress) {
  const EquipmentManager& equipment = *G::self->equipment_manager;
  const auto wearer = std::uint32_t(dress.character);
  if (equipment.HasWardrobe(wearer) && equipment.GetStoredDressFromShop(equipment.GetCurrentShop(wearer).id) == &dress)
    PutOn(dress, wearer);
}

template <class Item>
void ForeachItem(const ConfGvntDecorShop& shop, void (*reset)(const Item&)) {
  GvntExtensions::ForeachByNodes(shop, [reset](const std::vector<ItemAmount>& reward) {
    for (const ItemAmount& item : reward)
      if (const auto* const conf = G::self->conf->Find<Item>(item.proto_id)) reset(*conf);
    return true;
  });
}

// ListPlayed has the events that the player has met and isn't through yet, on whichever device.
std::vector<const GvntProgress*> ListPlayed(const GvntHub& hub) {
  std::vector<const GvntProgress*> played = hub.progress->GetUnended();
  for (const GvntBase* const gvnt : hub.available)
    if (gvnt->progress().HasSeenIntro() && !gvnt->progress().HasBeenFinished()) played.push_back(&gvnt->progress());
  return played;
}

bool Gives(const GvntProgress& event, std::uint32_t item, Configs& configs) {
  const ConfGvntBase* const conf = UIGvntHelper::GetGvntConfByType(event.type, configs);
  const auto* const shop = conf ? configs.Find<ConfGvntDecorShop>(conf->rewards) : nullptr;
  return shop && !GvntExtensions::GetNodeRewardWith(*shop, item).empty();
}

std::vector<std::uint32_t> ListTakenBack(const GvntHub& hub) {
  std::vector<std::uint32_t> pieces;
  hub.inventory->ForeachItem([&](std::uint32_t id, std::int64_t amount) {
    if (amount == 0 && GvntExtensions::IsOneOf(*hub.configs, id,
                                               {&ProtoFestiveDecor::TABLE, &ProtoGvntPlayerAvatar::TABLE,
                                                &ProtoDressFestive::TABLE, &ProtoGvntLocationDecor::TABLE}))
      pieces.push_back(id);
    return false;
  });
  return pieces;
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

bool UIGvntHelper::HasTakenBack(const GvntBase& gvnt) {
  return std::ranges::any_of(ListTakenBack(gvnt.hub),
                             [&](std::uint32_t piece) { return Gives(gvnt.progress(), piece, *gvnt.hub.configs); });
}

void UIGvntHelper::ReturnPieces(const GvntHub& hub) {
  Configs& configs = *hub.configs;
  const auto played = ListPlayed(hub);
  for (const std::uint32_t piece : ListTakenBack(hub)) {
    if (std::ranges::any_of(played, [&](const GvntProgress* event) { return Gives(*event, piece, configs); })) continue;
    hub.inventory->Add(piece, 1);
    if (const auto* const decor = configs.Find<ProtoFestiveDecor>(piece))
      FestiveDecorState::OnSelectionChanged(decor->slot, false);
    if (const auto* const dress = configs.Find<ProtoDressFestive>(piece)) WearAgain(*dress);
  }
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
