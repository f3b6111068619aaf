/*
 * Draws text from glyph textures and answers questions about its layout. Draw and the measuring
 * methods get the layout from LaidOut, which builds it again only when the text, the rectangle or
 * a setting that it depends on has changed. Draw then has glyphs found for the painter's scale and
 * paints the letters, as far as visible_characters allows. The layout is a mutable cache, so const
 * methods may rebuild it too.
 */
#include "engine/canvas/label.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/label_layout.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/fonts.h"
#include "engine/drawing/painter.h"
#include "engine/scene/scene_object.h"

namespace engine {

Label::Label() = default;
// Defined here, where Layout is complete, since the unique_ptr needs that to delete it.
Label::~Label() = default;
// layout_ is left out: a copy builds its own when it is first asked. A new field must be added to
// this list by hand.
Label::Label(const Label& other)
    : Graphic(other),
      text(other.text),
      font_size(other.font_size),
      min_size(other.min_size),
      align_x(other.align_x),
      align_y(other.align_y),
      wraps(other.wraps),
      rich(other.rich),
      bold(other.bold),
      outline(other.outline),
      outline_color(other.outline_color),
      shadow(other.shadow),
      shadow_color(other.shadow_color),
      line_spacing(other.line_spacing),
      visible_characters(other.visible_characters),
      sprites(other.sprites) {}

std::string Label::Literal(std::string_view text) {
  std::string rich;
  for (const char c : text) c == '<' ? rich += "<lt>" : rich += c;
  return rich;
}

Label::Layout& Label::LaidOut() const {
  if (!layout_) layout_ = std::make_unique<Layout>();
  const Rect rect = Rectangle().LocalRect();
  if (!layout_->IsOf(*this, rect)) {
    layout_->Take(*this, rect);
    layout_->Place();
  }
  return *layout_;
}

void Label::Draw(Painter& painter) {
  if (text.empty()) return;
  Layout& layout = LaidOut();
  // A label whose size changes makes do with the next larger letters of a few sizes.
  const float scale = painter.PixelsPerUnit().y;
  if (scale <= 0) return;
  // The first draw, or a scale within 0.1% of the last one, gets letters of just that scale.
  // Otherwise it goes up to a power of 1.3, 2 to 1.3^3 = 2.197 for one, so that a zoom shares
  // glyphs over many frames.
  const bool is_steady = layout.last_scale == 0 || std::abs(layout.last_scale - scale) < 0.001f * scale;
  layout.last_scale = scale;
  const float glyph_scale = is_steady ? scale : std::pow(1.3f, std::ceil(std::log(scale) / std::log(1.3f)));
  // An outline above 0 gets at least one pixel, even where rounding would give none.
  layout.FindGlyphs(glyph_scale, outline > 0 ? std::max(1, int(std::lround(outline * glyph_scale))) : 0);

  const std::size_t count =
      visible_characters < 0 ? layout.letters.size() : std::min(layout.letters.size(), std::size_t(visible_characters));
  const bool has_shadow = (shadow.x != 0 || shadow.y != 0) && shadow_color.a > 0;
  const auto draw = [&](const Letter& letter, const Glyph* glyph, Vec2 shift, Color shade) {
    if (!glyph || !glyph->page) return;
    // Canvas units for each texel: a letter 32 units high with a glyph made at 64 pixels gives
    // 0.5.
    const float unit = letter.size * layout.size / float(layout.PixelsOf(letter));
    const Vec2 pen = layout.PenOf(letter) + shift;
    const Rect& texels = glyph->texels;
    Rect where{pen.x + glyph->offset.x * unit, pen.y - (glyph->offset.y + texels.height) * unit, texels.width * unit,
               texels.height * unit};
    where = painter.OnPixels(where, {texels.width, texels.height});
    // Half a texel as drawn. Source and target both grow by it on every side, so the letter keeps
    // its scale.
    const Vec2 edge{where.width / texels.width / 2, where.height / texels.height / 2};
    painter.DrawTexture(*glyph->page, {texels.x - 0.5f, texels.y - 0.5f, texels.width + 1, texels.height + 1},
                        {where.x - edge.x, where.y - edge.y, where.width + 2 * edge.x, where.height + 2 * edge.y},
                        shade);
  };
  // Shadows, outlines and fills each take a loop of their own, so that no letter's shadow or
  // outline covers its neighbour's fill. With an outline, the shadow takes the wider edge glyph.
  for (std::size_t i = 0; has_shadow && i < count; ++i) {
    const Letter& letter = layout.letters[i];
    draw(letter, letter.edge ? letter.edge : letter.fill, shadow, shadow_color.WithAlpha(shadow_color.a * color.a));
  }
  for (std::size_t i = 0; outline > 0 && i < count; ++i)
    draw(layout.letters[i], layout.letters[i].edge, {}, outline_color.WithAlpha(outline_color.a * color.a));
  for (std::size_t i = 0; i < count; ++i) {
    const Letter& letter = layout.letters[i];
    if (letter.sprite >= 0)
      DrawInlineSprite(painter, i);
    else
      draw(letter, letter.fill, {}, letter.has_color ? letter.color.WithAlpha(letter.color.a * color.a) : color);
  }
}

void Label::DrawInlineSprite(Painter& painter, std::size_t index) const {
  const Letter& letter = layout_->letters[index];
  // An index beyond the list, or an empty entry, draws nothing; the letter keeps its room in the
  // line.
  if (std::size_t(letter.sprite) >= sprites.size() || !sprites[std::size_t(letter.sprite)]) return;
  const float height = letter.size * layout_->size * 1.1f, width = letter.advance * layout_->size;
  const Vec2 pen = layout_->PenOf(letter);
  painter.DrawSprite(*sprites[std::size_t(letter.sprite)], {pen.x, pen.y - 0.2f * height, width, height},
                     Color{}.WithAlpha(color.a));
}

int Label::CharacterCount() const {
  return int(LaidOut().letters.size());
}
int Label::LineCount() const {
  return text.empty() ? 0 : int(LaidOut().lines.size());
}
float Label::FontSize() const {
  return LaidOut().size;
}
Vec2 Label::PreferredSize() const {
  return PreferredSize(wraps ? Rectangle().Size().x : 0);
}

Vec2 Label::PreferredSize(float width) const {
  Layout& layout = LaidOut();
  // Measures at font_size, not at the shrunken size. BreakLines overwrites the lines and pens that
  // drawing uses, so Place has to restore them. The last width asked for is remembered, as asking
  // for two in turn lays out each time.
  if (layout.measured_width != width) {
    layout.measured_width = width;
    layout.BreakLines(width > 0 ? width / font_size : 1e9f);
    layout.measured = layout.TextSize() * font_size;
    layout.Place();
  }
  return layout.measured;
}

Rect Label::CharacterRect(int index) const {
  const Layout& layout = LaidOut();
  const float high = Fonts::ASCENT + Fonts::DESCENT;
  // Without letters there is still a place for a caret: no width, one line high, at the side that
  // align_x names.
  if (layout.letters.empty()) {
    const Rect rect = Rectangle().LocalRect();
    const float x = align_x == AlignX::Left ? rect.x : align_x == AlignX::Center ? rect.Center().x : rect.Right();
    return {x, rect.Center().y - font_size * high / 2, 0, font_size * high};
  }
  // An index past the end gives the right edge of the last letter, with width 0; a negative one
  // gives the first letter.
  const bool is_behind = index >= int(layout.letters.size());
  const Letter& letter = layout.letters[is_behind ? layout.letters.size() - 1 : std::size_t(std::max(index, 0))];
  const Vec2 pen = layout.PenOf(letter);
  const float size = letter.size * layout.size, width = letter.advance * layout.size;
  return {pen.x + (is_behind ? width : 0), pen.y - size * Fonts::DESCENT, is_behind ? 0 : width, size * high};
}

std::string_view Label::LinkAt(Vec2 local) const {
  const Layout& layout = LaidOut();
  // The first link hit wins. Don't keep the result beyond the next layout, which clears the links.
  for (std::size_t i = 0; i < layout.letters.size(); ++i)
    if (layout.letters[i].link >= 0 && CharacterRect(int(i)).Contains(local))
      return layout.links[std::size_t(layout.letters[i].link)];
  return {};
}

std::string_view Label::LinkAt(Vec2 screen, const Camera& camera) const {
  return LinkAt(Placement().PointToLocal(camera.ScreenToWorld({screen.x, screen.y, 0})).XY());
}

}  // namespace engine
