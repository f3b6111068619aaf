// Some stores know the game's products by other names.
#pragma once

#include <string>

#include "core/text/text.h"
#include "shop/billing/stores/payment_api.h"

namespace game {

// The store's prefix begins with the game's own, which is why the two directions are not
// symmetrical.
class SKUTransformForAmazonVer2 final : public ISKUTransformer {
 public:
  std::string ToAPISpecificSKU(const std::string& sku) const override {
    // A name that is already converted must pass unchanged, or "ver2." would be inserted a second
    // time. "pack" behind the game's prefix becomes "ver2.pack" and stays so when converted again.
    return sku.starts_with(STORE_PREFIX) ? sku : ReplaceAll(sku, GAME_PREFIX, STORE_PREFIX);
  }
  std::string ToInGameSKU(const std::string& store_sku) const override {
    return ReplaceAll(store_sku, STORE_PREFIX, GAME_PREFIX);
  }

 private:
  static constexpr const char* GAME_PREFIX = "games.oakhollow.brellwick.";
  static constexpr const char* STORE_PREFIX = "games.oakhollow.brellwick.ver2.";
};

class FixCoins2OnGooglePlay final : public ISKUTransformer {
 public:
  // The whole name has to match, so a product ending in "coins_20" is left alone.
  std::string ToAPISpecificSKU(const std::string& sku) const override { return sku == GAME_SKU ? STORE_SKU : sku; }
  std::string ToInGameSKU(const std::string& store_sku) const override {
    return store_sku == STORE_SKU ? GAME_SKU : store_sku;
  }

 private:
  static constexpr const char* GAME_SKU = "games.oakhollow.brellwick.coins_2";
  static constexpr const char* STORE_SKU = "games.oakhollow.brellwick.coins_new_2";
};

}  // namespace game
