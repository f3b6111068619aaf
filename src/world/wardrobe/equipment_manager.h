// EquipmentManager remembers what each character wears, and which dress the player chose last in each clothing shop.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "save/persistent.h"
#include "world/wardrobe/dress_variants_info.h"
#include "world/wardrobe/wardrobe_characters.h"

namespace game {

class IEquipment {
 public:
  virtual const ProtoDress* GetStoredDress(std::uint32_t character_id) const = 0;
  virtual const ConfShopClothing& GetCurrentShop(std::uint32_t character_id) const = 0;
  virtual const DressVariantsInfo& GetDressVariants() const = 0;

 protected:
  ~IEquipment() = default;
};

class EquipmentManager final : public IPersistent, public IEquipment {
 public:
  struct Customs {
    const ProtoDress* dress_proto = nullptr;
    const ProtoCharacterSkin* skin_proto = nullptr;
    std::vector<const ProtoCharacterSkin*> skin_overrides;  // for the current scene; the last one shows
  };

  // ShopMapping remembers which dress was chosen in which shop. A dress is the choice of one shop at most.
  class ShopMapping {
   public:
    ShopMapping(Configs& configs, WardrobeCharacters& characters);

    void Update(const ConfShopClothing& shop, std::uint32_t dress_id);
    void RemoveShopsWithDress(std::uint32_t dress_id);
    const ProtoDress* GetDress(const ConfShopClothing& shop) const;  // its first, if any, until the player has chosen
    const ConfShopClothing* GetShop(std::uint32_t dress_id) const;

    void Load(const DataGame& state);
    void Save(DataGame& state) const;

   private:
    struct Choice {
      std::uint32_t shop_id, dress_id;
    };
    void Map(std::uint32_t shop_id, std::uint32_t dress_id);

    std::vector<Choice> shop2dress;
    std::vector<Choice> unknown;  // of dresses and shops that the content lacks; they may come back
    std::vector<const ConfShopClothing*> shops;
    Configs& configs;
  };

  explicit EquipmentManager(Configs& configs);
  std::unique_ptr<EquipmentManager> Clone();  // without the skins of the current scene
  void Reset() { storage.clear(); }           // the choices in the shops stay

  // StoreDress with a shop also makes the dress the choice made there.
  void StoreDress(std::uint32_t character_id, const ProtoDress& dress, const ConfShopClothing* update_story_context);
  void StoreDress(std::uint32_t character_id, std::uint32_t dress_id, const ConfShopClothing* update_story_context);
  void StoreDressInCurrentShop(std::uint32_t character_id, const ProtoDress& dress);  // in none without a wardrobe
  const ProtoDress* GetStoredDress(std::uint32_t character_id) const override;
  void ApplyDressFromShop(std::uint32_t character_id, std::uint32_t shop_id);
  const ProtoDress* GetStoredDressFromShop(std::uint32_t shop_id) const;
  // GetVariantDressId returns the variant of what the character wears; 0 when that has no such variant.
  std::uint32_t GetVariantDressId(std::uint32_t character_id, EnumDressVariant variant) const;

  void StoreSkin(std::uint32_t character_id, const ProtoCharacterSkin* skin);
  void StoreSkin(std::uint32_t character_id, std::uint32_t skin_id);
  const ProtoCharacterSkin* GetStoredSkin(std::uint32_t character_id) const;
  void OverrideSkinTemp(std::uint32_t character_id, const ProtoCharacterSkin* skin);
  void OverrideSkinCommit(std::uint32_t character_id);

  bool HasWardrobe(std::uint32_t character_id) const { return characters.HasWardrobe(character_id); }
  const ConfShopClothing& GetCurrentShop(std::uint32_t character_id) const override;
  const ProtoDress& GetDefaultDress(std::uint32_t character_id) const;
  EnumTutorialTag GetRequiredTutorial(std::uint32_t character_id) const;
  const WardrobeCharacters::Animations& GetWardrobeAnimations(std::uint32_t character_id) const;
  const DressVariantsInfo& GetDressVariants() const override { return dress_variants; }

  void Load(DataGame& state) override;  // what the content lacks waits in the save until the player chooses anew
  void Save(DataGame& state) override;

 private:
  Customs& GetCustoms(std::uint32_t character_id) { return storage[character_id]; }

  Configs& configs;
  std::map<std::uint32_t, Customs> storage;                // by character
  std::multimap<std::uint32_t, std::uint32_t> worn_later;  // items that the content lacks, by character
  WardrobeCharacters characters;
  ShopMapping shop_mapping;
  DressVariantsInfo dress_variants;
};

}  // namespace game
