// Image draws a sprite into its rectangle: whole, as nine slices, tiled, or filled in part.
#pragma once

#include "engine/canvas/graphic.h"
#include "engine/drawing/sprite.h"

namespace engine {

enum class ImageKind { Auto, Simple, Sliced, Tiled, Filled };  // Auto: sliced if the sprite has a border
constexpr auto NamesOf(ImageKind) {
  return Names("auto", "simple", "sliced", "tiled", "filled");
}

enum class FillFrom { Left, Right, Bottom, Top, Clockwise, Counterclockwise };  // the last two start at the top
constexpr auto NamesOf(FillFrom) {
  return Names("left", "right", "bottom", "top", "clockwise", "counterclockwise");
}

class Image : public Graphic {
 public:
  static constexpr const char* NAME = "image";
  static constexpr const char* SHORT_FIELD = "sprite";

  void Draw(Painter& painter) override;

  void SetNativeSize();

  static void Fields(auto& field) {
    Graphic::Fields(field);
    field("sprite", &Image::sprite);
    field("kind", &Image::kind);
    field("fill", &Image::fill_amount);
    field("fill_from", &Image::fill_from);
    field("keep_shape", &Image::keep_shape);
    field("border_scale", &Image::border_scale);
  }

  Ref<Sprite> sprite;  // none: a plain rectangle
  ImageKind kind = ImageKind::Auto;
  float fill_amount = 1;
  FillFrom fill_from = FillFrom::Left;
  bool keep_shape = false;  // within the rectangle
  float border_scale = 1;

 private:
  void DrawFilled(Painter& painter, const Sprite& picture, Rect where) const;
  void Shorten(Rect& where) const;
};

}  // namespace engine
