/*
 * Flattens the variant lists of the dress records into one table and answers every question by
 * scanning it. The table is filled once, in the constructor, and leaves out variants whose dress
 * has no record. A dress without an entry counts as an original.
 */
#include "world/wardrobe/dress_variants_info.h"

#include <algorithm>

#include "records/world/characters.h"
#include "save/configs.h"

namespace game {

DressVariantsInfo::DressVariantsInfo(Configs& configs) {
  configs.Foreach<ProtoDress>([&](const ProtoDress& original) {
    for (const ConfDressVariant& variant : original.variants)
      if (configs.Find<ProtoDress>(variant.dress))
        dress_variants.push_back({variant.variant, variant.dress, original.id});
  });
}

// If two originals list the same dress, the first entry decides.
const DressVariantsInfo::DressVariant* DressVariantsInfo::Find(std::uint32_t dress_id) const {
  const auto found = std::ranges::find(dress_variants, dress_id, &DressVariant::variant_dress_id);
  return found == dress_variants.end() ? nullptr : &*found;
}

EnumDressVariant DressVariantsInfo::GetVariant(std::uint32_t dress_id) const {
  const DressVariant* entry = Find(dress_id);
  return entry ? entry->variant : EnumDressVariant::Default;
}

std::uint32_t DressVariantsInfo::GetOriginalDress(std::uint32_t dress_id) const {
  const DressVariant* entry = Find(dress_id);
  return entry ? entry->original_dress_id : dress_id;
}

std::uint32_t DressVariantsInfo::LookupVariantDress(std::uint32_t dress_id, EnumDressVariant variant) const {
  if (const DressVariant* own = Find(dress_id); own && own->variant == variant) return dress_id;
  const std::uint32_t original = GetOriginalDress(dress_id);
  for (const DressVariant& entry : dress_variants) {
    const bool is_of_original = entry.original_dress_id == original;
    if (is_of_original && entry.variant == variant) return entry.variant_dress_id;
    // Default asks for the original, so any entry naming it will do: with {Outdoor, 5, 2}, both 5
    // and 2 give 2. The second test goes one step up when that original is itself listed as a
    // variant.
    if (variant == EnumDressVariant::Default && (is_of_original || entry.variant_dress_id == original))
      return entry.original_dress_id;
  }
  return 0;
}

}  // namespace game
