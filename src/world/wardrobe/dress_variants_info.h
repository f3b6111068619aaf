// DressVariantsInfo knows which dresses are versions of another one: for outdoors, or without the walking stick.
#pragma once

#include <cstdint>
#include <vector>

#include "records/world/characters_enums.h"

namespace game {

class Configs;

class DressVariantsInfo {
 public:
  struct DressVariant {
    EnumDressVariant variant;
    std::uint32_t variant_dress_id;
    std::uint32_t original_dress_id;
  };

  explicit DressVariantsInfo(Configs& configs);

  EnumDressVariant GetVariant(std::uint32_t dress_id) const;     // Default for an original
  std::uint32_t GetOriginalDress(std::uint32_t dress_id) const;  // an original's is itself
  // 0 when there is no such variant; a dress without any has no Default either.
  std::uint32_t LookupVariantDress(std::uint32_t dress_id, EnumDressVariant variant) const;

 private:
  const DressVariant* Find(std::uint32_t dress_id) const;

  std::vector<DressVariant> dress_variants;  // in the configuration's order
};

}  // namespace game
