/*
 * Keeps the dress and skin of each character in storage and the dress chosen in each clothing shop
 * in ShopMapping. StoreDress writes the first and, when given a shop, the second too;
 * GetCurrentShop goes the other way, from the dress worn to the shop it belongs to. Load and Save
 * carry both through DataGame, and rows whose records cannot be found are kept aside and written
 * back. Records are held as plain pointers into the configuration, which must therefore outlive
 * the manager.
 */
#include "world/wardrobe/equipment_manager.h"

#include <algorithm>
#include <set>
#include <typeinfo>

#include "common/g.h"
#include "engine/base/error.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {
namespace {

// A plain dress belongs to no event and is not lent for a while.
bool IsPlainDress(const ConfBase* record) {
  // The exact type is compared because a dynamic_cast would also accept records derived from
  // ProtoDress, such as festive dresses.
  return record && typeid(*record) == typeid(ProtoDress);
}

bool OffersDress(const ConfShopClothing& shop, std::uint32_t dress_id) {
  return std::ranges::any_of(shop.items, [=](const auto& offer) { return offer.item.proto_id == dress_id; });
}

}  // namespace

EquipmentManager& G::GetEquipment(Configs& configs) {
  if (InGame()) return *self->equipment_manager;
  // Built on the first call outside the game; later calls return the same object, whatever configs
  // they pass.
  static EquipmentManager editor_only_equipment(configs);
  return editor_only_equipment;
}

EquipmentManager::ShopMapping::ShopMapping(Configs& configs, WardrobeCharacters& characters) : configs(configs) {
  std::set<std::uint32_t> offered;
  configs.Foreach<ConfShopClothing>([&](ConfShopClothing& shop) {
    // This edits the shop records themselves. GetDress relies on it, as it fetches the record of a
    // shop's first offer without a check.
    std::erase_if(shop.items, [&](const auto& offer) { return !configs.Find<ProtoDress>(offer.item.proto_id); });
    shops.push_back(&shop);
    for (const ConfShopItemClothing& offer : shop.items) offered.insert(offer.item.proto_id);
  });
  configs.Foreach<ProtoDress>([&](const ProtoDress& dress) {
    // A plain dress that no shop offers may get a shop of its own, so that wearing it can still
    // lead GetShop somewhere.
    if (!IsPlainDress(&dress) || offered.contains(dress.id)) return;
    if (const ConfShopClothing* shop = characters.TryMakeShopForSingleDress(dress.id)) shops.push_back(shop);
  });
}

void EquipmentManager::ShopMapping::Update(const ConfShopClothing& shop, std::uint32_t dress_id) {
  // The dress leaves its former shop first, which keeps it the choice of one shop. If dress 3
  // moves from shop 11 to shop 12, shop 11 has no choice left and GetDress falls back to its first
  // offer.
  RemoveShopsWithDress(dress_id);
  // A waiting row for this shop is outdated by the new choice and would otherwise be saved beside
  // it.
  std::erase_if(unknown, [&shop](const Choice& choice) { return choice.shop_id == shop.id; });
  Map(shop.id, dress_id);
}

void EquipmentManager::ShopMapping::Map(std::uint32_t shop_id, std::uint32_t dress_id) {
  if (const auto known = std::ranges::find(shop2dress, shop_id, &Choice::shop_id); known != shop2dress.end())
    known->dress_id = dress_id;
  else
    shop2dress.push_back({shop_id, dress_id});
}

void EquipmentManager::ShopMapping::RemoveShopsWithDress(std::uint32_t dress_id) {
  std::erase_if(shop2dress, [=](const Choice& choice) { return choice.dress_id == dress_id; });
}

const ProtoDress* EquipmentManager::ShopMapping::GetDress(const ConfShopClothing& shop) const {
  const auto choice = std::ranges::find(shop2dress, shop.id, &Choice::shop_id);
  if (choice != shop2dress.end()) return &configs.Get<ProtoDress>(choice->dress_id);
  return shop.items.empty() ? nullptr : &configs.Get<ProtoDress>(shop.items.front().item.proto_id);
}

const ConfShopClothing* EquipmentManager::ShopMapping::GetShop(std::uint32_t dress_id) const {
  const auto choice = std::ranges::find(shop2dress, dress_id, &Choice::dress_id);
  const auto shop = std::ranges::find_if(shops, [&](const ConfShopClothing* shop) {
    // A recorded choice settles the shop by id. Without one, the first shop in the list that
    // offers the dress is taken.
    return choice != shop2dress.end() ? shop->id == choice->shop_id : OffersDress(*shop, dress_id);
  });
  return shop == shops.end() ? nullptr : *shop;
}

void EquipmentManager::ShopMapping::Load(const DataGame& state) {
  shop2dress.clear();
  unknown.clear();
  for (const DataDress& row : state.dress) {
    const auto* shop = configs.Find<ConfBase>(row.shop_id);
    const auto* dress = configs.Find<ProtoDress>(row.dress_id);
    if (!shop || !dress)
      unknown.push_back({row.shop_id, row.dress_id});
    else if (dynamic_cast<const ConfShopClothing*>(shop) || IsPlainDress(shop))
      Map(row.shop_id, row.dress_id);
    else if (IsPlainDress(dress))
      Map(row.dress_id, row.dress_id);
  }
}

void EquipmentManager::ShopMapping::Save(DataGame& state) const {
  state.dress.clear();
  for (const auto* choices : {&shop2dress, &unknown})
    for (const Choice& choice : *choices) {
      DataDress& row = state.dress.emplace_back();
      row.shop_id = choice.shop_id;
      row.dress_id = choice.dress_id;
    }
}

// The members are built in the order of their declaration, and shop_mapping needs characters to be
// ready.
EquipmentManager::EquipmentManager(Configs& configs)
    : configs(configs), characters(configs), shop_mapping(configs, characters), dress_variants(configs) {}

// The copy is made by a round trip through the save data, so whatever Save leaves out is missing
// from it.
std::unique_ptr<EquipmentManager> EquipmentManager::Clone() {
  DataGame state;
  Save(state);
  auto copy = std::make_unique<EquipmentManager>(configs);
  copy->Load(state);
  return copy;
}

void EquipmentManager::StoreDress(std::uint32_t character_id, const ProtoDress& dress,
                                  const ConfShopClothing* update_story_context) {
  // Id 0 dresses nobody, yet the choice in the shop is still recorded below.
  if (character_id != 0) GetCustoms(character_id).dress_proto = &dress;
  if (!update_story_context) return;
  shop_mapping.Update(*update_story_context, dress.id);
  // Erasing by key drops all items waiting for this character. Without a shop they stay, and so
  // return with the next save.
  worn_later.erase(character_id);
}

void EquipmentManager::StoreDress(std::uint32_t character_id, std::uint32_t dress_id,
                                  const ConfShopClothing* update_story_context) {
  if (const auto* dress = configs.Find<ProtoDress>(dress_id)) StoreDress(character_id, *dress, update_story_context);
}

void EquipmentManager::StoreDressInCurrentShop(std::uint32_t character_id, const ProtoDress& dress) {
  // The shop is looked up before the new dress is stored, so it is the shop of what was worn until
  // now.
  StoreDress(character_id, dress, HasWardrobe(character_id) ? &GetCurrentShop(character_id) : nullptr);
}

const ProtoDress* EquipmentManager::GetStoredDress(std::uint32_t character_id) const {
  const auto found = storage.find(character_id);
  return found == storage.end() ? nullptr : found->second.dress_proto;
}

void EquipmentManager::ApplyDressFromShop(std::uint32_t character_id, std::uint32_t shop_id) {
  // An unknown or empty shop yields no dress and changes nothing. Otherwise the fallback to the
  // first offer becomes a recorded choice here.
  if (const ProtoDress* chosen = GetStoredDressFromShop(shop_id))
    StoreDress(character_id, *chosen, configs.Find<ConfShopClothing>(shop_id));
}

const ProtoDress* EquipmentManager::GetStoredDressFromShop(std::uint32_t shop_id) const {
  const auto* shop = configs.Find<ConfShopClothing>(shop_id);
  return shop ? shop_mapping.GetDress(*shop) : nullptr;
}

std::uint32_t EquipmentManager::GetVariantDressId(std::uint32_t character_id, EnumDressVariant variant) const {
  const ProtoDress* dress = GetStoredDress(character_id);
  if (!dress && HasWardrobe(character_id)) dress = &GetDefaultDress(character_id);
  return dress ? dress_variants.LookupVariantDress(dress->id, variant) : 0;
}

void EquipmentManager::StoreSkin(std::uint32_t character_id, const ProtoCharacterSkin* skin) {
  Customs& customs = GetCustoms(character_id);
  customs.skin_proto = skin;
  customs.skin_overrides.clear();
}

void EquipmentManager::StoreSkin(std::uint32_t character_id, std::uint32_t skin_id) {
  // An id without a record clears the skin, whereas StoreDress ignores such an id and keeps the
  // old dress.
  StoreSkin(character_id, configs.Find<ProtoCharacterSkin>(skin_id));
}

const ProtoCharacterSkin* EquipmentManager::GetStoredSkin(std::uint32_t character_id) const {
  const auto found = storage.find(character_id);
  if (found == storage.end()) return nullptr;
  const Customs& customs = found->second;
  return customs.skin_overrides.empty() ? customs.skin_proto : customs.skin_overrides.back();
}

void EquipmentManager::OverrideSkinTemp(std::uint32_t character_id, const ProtoCharacterSkin* skin) {
  GetCustoms(character_id).skin_overrides.push_back(skin);
}

void EquipmentManager::OverrideSkinCommit(std::uint32_t character_id) {
  // The skin on show is read before StoreSkin empties the overrides. Without overrides the stored
  // skin is simply stored again.
  StoreSkin(character_id, GetStoredSkin(character_id));
}

const ConfShopClothing& EquipmentManager::GetCurrentShop(std::uint32_t character_id) const {
  const WardrobeCharacters::Info& info = characters.GetInfo(character_id);
  const ProtoDress* dress = GetStoredDress(character_id);
  const ConfShopClothing* shop = dress ? shop_mapping.GetShop(dress->id) : nullptr;
  // The default dress may have a shop of its own, with the same id as the dress; that one gives
  // way to the default story wardrobe, as does a dress that belongs to no shop.
  return shop && shop->id != info.default_dress->id ? *shop : *info.default_story_wardrobe;
}

const ProtoDress& EquipmentManager::GetDefaultDress(std::uint32_t character_id) const {
  return *characters.GetInfo(character_id).default_dress;
}

EnumTutorialTag EquipmentManager::GetRequiredTutorial(std::uint32_t character_id) const {
  return characters.GetInfo(character_id).conf->required_tutorial;
}

const WardrobeCharacters::Animations& EquipmentManager::GetWardrobeAnimations(std::uint32_t character_id) const {
  return characters.GetInfo(character_id).animations;
}

void EquipmentManager::Load(DataGame& state) {
  worn_later.clear();
  // Rows are laid over what storage already holds, and for the same character and kind of item the
  // last row wins.
  for (const DataEquipment& row : state.equipment) {
    Customs& customs = GetCustoms(row.character_id);
    const auto* const item = configs.Find<ConfBase>(row.proto_id);
    if (const auto* dress = dynamic_cast<const ProtoDress*>(item)) customs.dress_proto = dress;
    if (const auto* skin = dynamic_cast<const ProtoCharacterSkin*>(item)) customs.skin_proto = skin;
    if (!item) worn_later.emplace(row.character_id, row.proto_id);
  }
  shop_mapping.Load(state);
}

void EquipmentManager::Save(DataGame& state) {
  state.equipment.clear();
  const auto save = [&state](std::uint32_t character_id, std::uint32_t item) {
    DataEquipment& row = state.equipment.emplace_back();
    row.proto_id = item;
    row.character_id = character_id;
  };
  // Overrides are not written, so a temporary skin is lost unless it was committed.
  for (const auto& [character_id, customs] : storage) {
    if (customs.dress_proto) save(character_id, customs.dress_proto->id);
    if (customs.skin_proto) save(character_id, customs.skin_proto->id);
  }
  for (const auto& [character_id, item] : worn_later) save(character_id, item);  // last: it counts once it is known
  shop_mapping.Save(state);
}

}  // namespace game
