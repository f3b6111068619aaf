// Components that switch groups of images between their alternative pictures by one index:
//
//   "sprite_variants": [{"images": ["box/lid", "flying_box/lid"], "options": ["kit/lid_red", "kit/lid_blue"]}]
//
// Images are named from the object that has the component. A group with too few options stays as it is.
#pragma once

#include <cstddef>

#include "common/object_tree.h"
#include "engine/base/data.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/image.h"
#include "engine/canvas/raw_image.h"
#include "ui/place.h"

namespace game {

template <class Picture>
class PictureVariants : public Component {
 public:
  static constexpr const char* WHOLE_FIELD = "variants";
  static void Fields(auto& field) { field("variants", &PictureVariants::variants); }

  void SetVariant(int index) {
    const auto option = static_cast<std::size_t>(index);
    for (const Data& group : variants.Items()) {
      const auto& options = group["options"].Items();
      if (option >= options.size()) continue;
      for (const Data& path : group["images"].Items())
        Place(Owner())[path.Text()].As<Picture>().sprite = &Sprite::Load(options[option].Text());
    }
  }

  Data variants;
};

class SpriteVariants final : public PictureVariants<Image> {
 public:
  static constexpr const char* NAME = "sprite_variants";
};

class RawImageVariants final : public PictureVariants<RawImage> {
 public:
  static constexpr const char* NAME = "raw_image_variants";
};

}  // namespace game
