// Label::Layout is a label's text as it was laid out last: its letters, broken into lines and put in their places.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/canvas/label.h"
#include "engine/canvas/text_markup.h"

namespace engine {

struct Label::Layout {
  struct Line {
    std::size_t first, end;  // letters
    float width, height, size;
  };

  bool IsOf(const Label& label, Rect now) const;  // whether nothing has changed since
  void Take(const Label& label, Rect now);        // reads the text anew
  void Place();                                   // finds the size, the lines and where each letter stands
  bool Fits(float at_size);
  void BreakLines(float width, bool balanced = false);  // in font sizes, as all that follows from it
  void BalanceParagraph(std::size_t first, std::size_t end, float width);
  bool IsOneWord(const Line& line) const;
  bool BeginsPartOfPhrase(std::size_t i) const;
  bool FollowsShortWord(std::size_t first, std::size_t i) const;
  void BreakParagraph(std::size_t first, std::size_t end, float width);
  void AddLine(std::size_t first, std::size_t end);
  Vec2 TextSize() const;
  void FindGlyphs(float scale, int outline);  // the pictures of its letters
  std::uint16_t PixelsOf(const Letter& letter) const;
  Vec2 PenOf(const Letter& letter) const { return origin + letter.pen * size; }

  // Values that the layout was made from
  std::string text;
  float font_size = -1, min_size = 0, line_spacing = 0;
  AlignX align_x = AlignX::Center;
  AlignY align_y = AlignY::Middle;
  bool wraps = false, rich = false, bold = false;
  Rect rect;
  std::vector<Ref<Sprite>> sprites;

  std::vector<Letter> letters;
  std::vector<Line> lines;
  std::vector<std::string> links;
  float size = 0;         // after auto-sizing
  Vec2 origin;            // of the text's top left, in the label's space
  float glyph_scale = 0;  // pixels per unit that the glyphs were looked up for
  int glyph_outline = 0;
  int glyph_generation = 0;
  float last_scale = 0;
  float measured_width = -1;
  Vec2 measured;
};

}  // namespace engine
