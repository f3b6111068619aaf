// Sprite is a picture to be drawn at any size: an SVG or PNG file below content/art/, or pixels made by the
// program.
//
// Art is drawn afresh for the size at which it is shown, so that it stays smooth. An SVG file may say more
// about itself on its root element: data-border="left bottom right top" keeps its corners when it is
// stretched (nine slices), data-pivot="x y" in 0..1 is the point that lies on the object's position.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/drawing/picture.h"
#include "engine/scene/fields.h"
#include "engine/scene/object.h"

namespace engine {

class Texture;

class Sprite final : public Object {
 public:
  // `Find` takes a path below content/art/ without extension, "ui/panel". An absent picture is none.
  static Sprite* Find(std::string_view path);
  // Load reports an absent or broken picture once and gives a stand-in, which turns into the picture when a package
  // brings it.
  static Sprite& Load(std::string_view path);
  // `Make` takes a picture that came from elsewhere. Components only borrow the sprite.
  static std::unique_ptr<Sprite> Make(std::string name, Picture picture);
  // SetFolder says where the art lies; empty: in the folder "art" of the game's content.
  static void SetFolder(std::string folder);
  // ForgetAbsent is called as packages of content come and go.
  static void ForgetAbsent();
  static void ForgetFrom(const std::string& package, bool destroys);

  const std::string& Name() const { return name_; }  // the last part of its path
  const std::string& Path() const { return path_; }
  Vec2 Size() const { return size_; }  // in pixels of the reference screen
  Rect PixelRect() const { return {0, 0, size_.x, size_.y}; }
  Vec2 Pivot() const { return pivot_; }
  const Insets& Border() const { return border_; }
  bool HasBorder() const { return !(border_ == Insets{}); }
  bool HasTexture() const { return !broken_; }
  bool IsPacked() const { return false; }

  // `Cut` gives the part of the sprite within a rectangle of 0..1 from the bottom left, as a sprite of its own.
  std::unique_ptr<Sprite> Cut(std::string name, Rect part) const;

  // Drawn gives the picture for a size in screen pixels, with a clear edge of one pixel around it. A size that does not
  // last gets a drawing made for another one.
  const Texture& Drawn(Vec2 pixels) const;
  // BeginFrame runs once a frame, before anything is drawn: it forgets drawings that nobody has used for long.
  static void BeginFrame(float screen_pixels_per_pixel);

  ~Sprite() override;

 private:
  friend class SpriteStore;
  struct Drawing;

  Sprite();
  const Texture& Draw(float scale) const;
  bool IsAtRest(int width) const;

  std::string name_, path_;
  std::string file_;
  Vec2 size_, pivot_{0.5f, 0.5f};
  Insets border_;
  std::shared_ptr<const std::string> svg_;  // or else the picture
  std::shared_ptr<const Picture> picture_;
  Rect part_{0, 0, 1, 1};  // of either
  bool broken_ = false;
  mutable std::vector<std::unique_ptr<Drawing>> drawings_;
  struct Wish {
    int width = 0, frame = 0;
  };
  mutable std::array<Wish, 4> wishes_;  // widths that were asked for and not drawn yet
};

// A world unit is this many pixels of the reference screen.
constexpr float PIXELS_PER_UNIT = 76;

}  // namespace engine
