// Painter turns what renderers and graphics ask for into the triangles of a draw list, as one camera sees
// them.
//
// Callers speak in the space of their object, set by SetSpace. Texts and pictures that stand straight at
// their own size are moved to whole pixels, so that they stay sharp.
#pragma once

#include <array>
#include <span>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/drawing/draw_list.h"
#include "engine/drawing/material.h"
#include "engine/scene/fields.h"

namespace engine {

class Sprite;
class Texture;

// Quad has four corners in pixels from the top left, all turning the same way.
using Quad = std::array<Vec2, 4>;

class Painter {
 public:
  // The view maps world points to pixels from the top left.
  void Begin(const Affine& view, Rect pixels);
  void Recover();  // after a caller failed half-way: its clips, masks and zoom are dropped
  // HandOver gives what has been painted since Begin. The list's memory is used for the next.
  void HandOver(DrawList& to) { std::swap(list_, to); }

  void SetSpace(const Affine& to_world);
  // Zoom shows all that follows larger or smaller around a pixel. It gives the view to go back to.
  Affine Zoom(Vec2 middle, float scale);
  void SetView(const Affine& view) { view_ = view; }
  Vec2 ToPixels(Vec2 local) const { return origin_ + axis_x_ * local.x + axis_y_ * local.y; }
  Vec2 SolidToPixels(Vec3 local) const { return ToPixels(local.XY()) + axis_z_ * local.z; }
  // PixelsPerUnit counts screen pixels for one unit of the space, along its axes.
  Vec2 PixelsPerUnit() const { return {axis_x_.Length(), axis_y_.Length()}; }
  bool IsStraight() const { return axis_x_.y == 0 && axis_y_.x == 0 && axis_x_.x > 0 && axis_y_.y < 0; }
  bool IsVisible(Rect local) const;
  // OnPixels moves a rectangle to whole pixels if it is straight and about as large as what is to fill it, in pixels.
  Rect OnPixels(Rect where, Vec2 size) const;

  // The tint is multiplied with every colour; an alpha of 0 or less draws nothing.
  void SetTint(Color tint, Blend blend = Blend::Normal);

  void Fill(Rect where, Color color);
  void DrawSprite(const Sprite& sprite, Rect where, Color color, bool flip_x = false, bool flip_y = false);
  // DrawSliced keeps the size of the sprite's borders, scaled by `border_scale`; `unit` is the size of one sprite
  // pixel.
  void DrawSliced(const Sprite& sprite, Rect where, Color color, float unit, float border_scale = 1);
  void DrawTiled(const Sprite& sprite, Rect where, Color color, float unit);
  // DrawRadial draws the part of the sprite within an angle from the top, 0..1 of a full turn.
  void DrawRadial(const Sprite& sprite, Rect where, Color color, float amount, bool clockwise);
  // DrawPart draws a part of a sprite, 0..1 from its bottom left.
  void DrawPart(const Sprite& sprite, Rect part, Rect where, Color color);
  // DrawPiece does the same for pieces that lie side by side: they meet on whole pixels without a seam. What does not
  // fit by a pixel is lost on the side that is not the outer one.
  void DrawPiece(const Sprite& sprite, Rect part, Rect where, Color color, bool outer_right, bool outer_bottom);
  // DrawTexture draws a part of a texture, in texels from its top left.
  void DrawTexture(const Texture& texture, Rect texels, Rect where, Color color);
  // DrawPolygon draws a ready polygon of 3 to 8 corners, in pixels.
  void DrawPolygon(const Texture& texture, std::span<const DrawVertex> corners);
  // DrawInPlace draws what another camera has painted on a clear ground, if its picture fills this one point for point.
  // Otherwise it answers false.
  bool DrawInPlace(const DrawPass& painted, Rect where, Color color);

  DrawColor Shade(Color color) const;

  // Only what lies within all clips is drawn; of masks, what lies within any of them or what lies within
  // none.
  void PushClip(const Quad& pixels) { inside_.push_back(Ordered(pixels)); }
  void PopClip() { inside_.pop_back(); }
  void SetMasks(std::span<const Quad> pixels, bool shows_inside);
  Quad PixelQuad(Rect local) const;
  Quad PixelQuad(const std::array<Vec2, 4>& world) const;

 private:
  struct Polygon {
    std::array<DrawVertex, 16> corners;
    int count = 0;

    void Add(const DrawVertex& corner);
    std::span<const DrawVertex> All() const { return {corners.data(), std::size_t(count)}; }
  };
  struct Pieces {
    Polygon inside;
    std::array<Polygon, 4> outside;
  };
  static Pieces Cut(const Polygon& polygon, const Quad& clip);
  static Quad Ordered(Quad quad);
  Rect Snapped(Rect where) const;
  void EmitMasked(const Texture& texture, const Polygon& polygon, std::size_t mask);
  void Emit(const Texture& texture, std::span<const DrawVertex> corners);

  DrawList list_;
  Affine whole_view_, view_;
  Rect pixels_;
  Vec2 axis_x_, axis_y_, axis_z_, origin_;
  Color tint_;
  Blend blend_ = Blend::Normal;
  std::vector<Quad> inside_;
  std::vector<Quad> masks_;
  bool shows_inside_masks_ = false;
};

}  // namespace engine
