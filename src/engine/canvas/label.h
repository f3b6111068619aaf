// Label writes text into its rectangle on a canvas; in the world, below a canvas of mode world.
//
// Rich text: <color=#rrggbb>, <color=#rrggbbaa>, <size=40>, <size=120%>, <b>, <i> and <link=id>, each closed by </...>,
// and <sprite=0>, <br> and <lt>, which is a "<". Anything else in angle brackets is text.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/drawing/sprite.h"

namespace engine {

enum class AlignX { Left, Center, Right };
constexpr auto NamesOf(AlignX) {
  return Names("left", "center", "right");
}
enum class AlignY { Top, Middle, Bottom };
constexpr auto NamesOf(AlignY) {
  return Names("top", "middle", "bottom");
}

class Label : public Graphic {
 public:
  static constexpr const char* NAME = "text";

  // Literal turns text from outside, a player's name for one, into rich text that shows just as it was written.
  static std::string Literal(std::string_view text);

  void Draw(Painter& painter) override;

  // These functions lay the text out first, if it or anything else has changed.
  int CharacterCount() const;  // laid out, without markup
  int LineCount() const;
  Vec2 PreferredSize() const;             // wrapped at the rectangle's width
  Vec2 PreferredSize(float width) const;  // 0: never wrapped
  float FontSize() const;                 // after auto-sizing
  // LinkAt gives the id of the link at a point of the label's own space; it is empty if there is none.
  std::string_view LinkAt(Vec2 local) const;
  // This LinkAt takes a point on the screen, seen through a camera.
  std::string_view LinkAt(Vec2 screen, const class Camera& camera) const;
  Rect CharacterRect(int index) const;  // in its own space; behind the last one: where the next would stand

  static void Fields(auto& field) {
    Graphic::Fields(field);
    field("text", &Label::text);
    field("size", &Label::font_size);
    field("min_size", &Label::min_size);
    field("align", &Label::align_x);
    field("valign", &Label::align_y);
    field("wraps", &Label::wraps);
    field("rich", &Label::rich);
    field("bold", &Label::bold);
    field("outline", &Label::outline);
    field("outline_color", &Label::outline_color);
    field("shadow", &Label::shadow);
    field("shadow_color", &Label::shadow_color);
    field("line_spacing", &Label::line_spacing);
    field("visible_characters", &Label::visible_characters);
    field("sprites", &Label::sprites);
  }

  std::string text;
  float font_size = 32;
  float min_size = 0;  // above 0: shrinks down to this until it fits its rectangle
  AlignX align_x = AlignX::Center;
  AlignY align_y = AlignY::Middle;
  bool wraps = true;
  bool rich = true;
  bool bold = false;
  float outline = 0;  // in the canvas's units, around the letters
  Color outline_color{0.30f, 0.16f, 0.07f, 1};
  Vec2 shadow;  // offset; 0: none
  Color shadow_color{0, 0, 0, 0.35f};
  float line_spacing = 1;
  int visible_characters = -1;       // -1: all
  std::vector<Ref<Sprite>> sprites;  // for <sprite=...>

  Label();
  Label(const Label& other);
  ~Label() override;

 private:
  struct Layout;
  Layout& LaidOut() const;
  void DrawInlineSprite(Painter& painter, std::size_t index) const;

  mutable std::unique_ptr<Layout> layout_;
};

}  // namespace engine
