// ReadMarkup turns a label's text into letters that know how they look. label.h lists the markup.
#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class Label;
struct Glyph;

struct Letter {
  char32_t character = 0;
  float size = 1;     // of the label's font size
  float advance = 0;  // all lengths at font size 1
  Vec2 pen;           // on the base line, from the top left of the text
  Color color;
  bool has_color = false, bold = false, italic = false;
  int link = -1, sprite = -1;
  const Glyph* fill = nullptr;
  const Glyph* edge = nullptr;
};

// A no-break space never begins a line: French has it before its signs, and within its numbers.
constexpr char32_t NO_BREAK_SPACE = 0xa0;

constexpr bool IsBlank(char32_t character) {
  return character <= ' ' || character == NO_BREAK_SPACE;
}

// The links are the values of <link=...>, which letters name by their place in the list.
void ReadMarkup(const Label& label, std::vector<Letter>& letters, std::vector<std::string>& links);

}  // namespace engine
