/*
 * Checks the equipment manager, the variant table and the order of the collection against a small
 * configuration built in memory. The fixture writes records into a bundle, loads them and hands
 * the result to the manager, so each test starts with nothing worn and no choices made.
 */
#include "world/wardrobe/equipment_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "progression/inventory/inventory_hooks.h"
#include "records/save/state.h"
#include "save/config_bundle.h"
#include "world/wardrobe/wardrobe.h"

namespace game {
namespace {

// Records are called by their ids.
class Wardrobes : public testing::Test {
 protected:
  static constexpr auto HER = std::uint32_t(EnumCharacter::Rire);
  enum : std::uint32_t {
    PLAIN = 1,
    RED,
    GREEN,
    BLUE,
    RED_OUTDOOR,
    PARTY_A,
    PARTY_B,
    PARTY_C,
    HIS_PARTY,
    SKIN,
    SHOP,
    OTHER_SHOP
  };

  template <class Record>
  void Add(std::uint32_t id, Record record = {}) {
    record.id = id;
    bundle.Add("@" + std::to_string(id), record);
  }
  void AddShop(std::uint32_t id, std::initializer_list<std::uint32_t> dresses) {
    ConfShopClothing shop;
    for (const std::uint32_t dress : dresses) shop.items.push_back(MakeDressOffer(HER, dress));
    Add(id, shop);
  }
  // PLAIN and RED_OUTDOOR are left out of both shops on purpose: the tests need dresses that no
  // shop offers.
  Configs& Load() {
    ProtoCharacter her;
    her.default_dress = PLAIN;
    her.wardrobe.emplace_back().default_wardrobe_options = SHOP;
    Add(HER, her);
    ProtoDress red;
    red.variants.emplace_back().variant = EnumDressVariant::Outdoor;
    red.variants.back().dress = RED_OUTDOOR;
    Add(RED, red);
    for (const std::uint32_t id : {PLAIN, GREEN, BLUE, RED_OUTDOOR}) Add<ProtoDress>(id);
    for (const std::uint32_t id : {PARTY_A, PARTY_B, PARTY_C}) Add<ProtoDressFestive>(id);
    ProtoDressFestive his;
    his.character = EnumCharacter::Veraz;
    Add(HIS_PARTY, his);
    Add<ProtoCharacterSkin>(SKIN);
    AddShop(SHOP, {RED, GREEN, BLUE});
    AddShop(OTHER_SHOP, {BLUE, GREEN});
    configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
    return configs;
  }
  const ConfShopClothing* Shop(std::uint32_t id) { return &configs.Get<ConfShopClothing>(id); }

  ConfigBundle bundle;
  Configs configs;
  // Load uses bundle and configs, which must stay declared above this member.
  EquipmentManager equipment{Load()};
};

TEST_F(Wardrobes, RememberEachChoiceInTheShopWhereItWasMadeLast) {
  equipment.StoreDress(HER, PLAIN, nullptr);
  // PLAIN is her default dress, so its own shop is passed over in favour of SHOP.
  EXPECT_EQ(equipment.GetCurrentShop(HER).id, SHOP);
  equipment.StoreDress(HER, RED_OUTDOOR, nullptr);
  // No shop offers RED_OUTDOOR, so it has a shop of its own, which shares its id.
  EXPECT_EQ(equipment.GetCurrentShop(HER).id, RED_OUTDOOR);

  equipment.StoreDress(HER, GREEN, Shop(SHOP));
  EXPECT_EQ(equipment.GetStoredDressFromShop(SHOP)->id, GREEN);
  equipment.StoreDress(HER, GREEN, Shop(OTHER_SHOP));
  EXPECT_EQ(equipment.GetCurrentShop(HER).id, OTHER_SHOP);
  // GREEN moved to OTHER_SHOP, which left SHOP without a choice; its first offer, RED, is put on.
  equipment.ApplyDressFromShop(HER, SHOP);
  EXPECT_EQ(equipment.GetStoredDress(HER)->id, RED);

  const auto him = std::uint32_t(EnumCharacter::Veraz);  // who has no wardrobe, and so no choice in hers
  equipment.StoreDressInCurrentShop(him, configs.Get<ProtoDress>(HIS_PARTY));
  EXPECT_EQ(equipment.GetStoredDress(him)->id, HIS_PARTY);
  EXPECT_EQ(equipment.GetStoredDressFromShop(SHOP)->id, RED);
}

TEST_F(Wardrobes, KnowTheVariantsOfADress) {
  using enum EnumDressVariant;
  // The only entry is RED_OUTDOOR under RED. GREEN appears in none, and so gets 0 even for
  // Default.
  const std::tuple<std::uint32_t, EnumDressVariant, std::uint32_t> cases[] = {
      {RED, Outdoor, RED_OUTDOOR}, {RED_OUTDOOR, Outdoor, RED_OUTDOOR},
      {RED_OUTDOOR, Default, RED}, {RED, Default, RED},
      {RED, WithoutStick, 0},      {GREEN, Default, 0}};
  for (const auto& [dress, variant, expected] : cases)
    EXPECT_EQ(equipment.GetDressVariants().LookupVariantDress(dress, variant), expected) << dress << int(variant);
}

TEST_F(Wardrobes, SaveWhatIsWornForGoodAndForgetWhatTheGameNoLongerHas) {
  equipment.StoreDress(HER, GREEN, Shop(OTHER_SHOP));
  equipment.OverrideSkinTemp(HER, &configs.Get<ProtoCharacterSkin>(std::uint32_t(SKIN)));
  // The override has not been committed yet, so the copy does not have it.
  EXPECT_EQ(equipment.Clone()->GetStoredSkin(HER), nullptr);
  equipment.OverrideSkinCommit(HER);

  constexpr std::uint32_t GONE = 999;
  DataGame save;
  equipment.Save(save);
  // The copied row names an item without a record and comes last; it must not displace GREEN.
  save.equipment.push_back(save.equipment.front());
  save.equipment.back().proto_id = GONE;
  // Row 0 stays intact, row 1 loses its shop and row 2 its dress. Both damaged rows must be set
  // aside without disturbing the choice of GREEN.
  save.dress.resize(3, save.dress.front());
  save.dress[1].shop_id = GONE;
  save.dress[2].dress_id = GONE;
  EquipmentManager loaded(configs);
  loaded.Load(save);
  EXPECT_EQ(loaded.GetStoredDress(HER)->id, GREEN);
  EXPECT_EQ(loaded.GetStoredSkin(HER)->id, SKIN);
  EXPECT_EQ(loaded.GetCurrentShop(HER).id, OTHER_SHOP);
  EXPECT_EQ(loaded.GetStoredDressFromShop(OTHER_SHOP)->id, GREEN);
}

TEST_F(Wardrobes, PutWhatIsWornAndWhatIsNewFirst) {
  Inventory inventory;
  ItemsAcquisitionHistory history(
      inventory, [] { return 1u; }, configs);
  const auto offered = [&](std::uint32_t worn) {
    equipment.StoreDress(HER, worn, nullptr);
    const WardrobeCollection list(configs, history, equipment, HER);
    std::vector<std::uint32_t> dresses;
    for (std::int32_t i = 0; i < list.GetItemsCount(); ++i) {
      dresses.push_back(list.GetItemAt(i).item.proto_id);
      EXPECT_EQ(list.GetItemAt(i).character_id, HER);
    }
    return dresses;
  };
  using testing::ElementsAre;
  // Nothing has been won yet, so the order of the shop stands and BLUE stays third although it is
  // worn.
  EXPECT_THAT(offered(BLUE), ElementsAre(RED, GREEN, BLUE));
  // PARTY_B and PARTY_C tie on purpose, and HIS_PARTY has the highest stamp but belongs to another
  // character, so it must not appear.
  for (const auto& [dress, stamp] : {std::pair{PARTY_A, 10u}, {PARTY_B, 30u}, {PARTY_C, 30u}, {HIS_PARTY, 40u}}) {
    inventory.Add(std::uint32_t(dress), 1);
    history.SetAcquisitionStamp(dress, stamp);
  }
  // PARTY_B wins the tie by coming first. The list is then B, RED, GREEN, BLUE, A, C, and swapping
  // places 1 and 3 brings BLUE forward.
  EXPECT_THAT(offered(BLUE), ElementsAre(PARTY_B, BLUE, GREEN, RED, PARTY_A, PARTY_C));
  // A festive dress that is worn leads whatever its stamp, and the story's dresses keep their
  // order.
  EXPECT_THAT(offered(PARTY_C), ElementsAre(PARTY_C, RED, GREEN, BLUE, PARTY_A, PARTY_B));
}

}  // namespace
}  // namespace game
