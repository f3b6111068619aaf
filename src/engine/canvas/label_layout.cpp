/*
 * Turns a label's text into lines of placed letters. Take copies all that the layout depends on
 * and reads the markup; Place must follow, as it settles the size, breaks the lines and aligns
 * them. Widths, heights and pens are in units of the font size, and the size is multiplied in
 * afterwards, so that Fits can try one size after another on the same letters. FindGlyphs comes
 * last, since the pixels of a glyph depend on the size that Place chose.
 */
#include "engine/canvas/label_layout.h"

#include <algorithm>

#include "engine/drawing/fonts.h"

namespace engine {
namespace {

bool IsIdeographic(char32_t c) {
  return (c >= 0x3000 && c <= 0x30ff) || (c >= 0x3400 && c <= 0x9fff) || (c >= 0xff00 && c <= 0xffef);
}

bool Contains(std::u32string_view set, char32_t c) {
  return set.find(c) != set.npos;
}

// Words stay whole; Japanese breaks anywhere but before closing and after opening signs.
bool MayBreakBetween(char32_t a, char32_t b) {
  // A break waits for the last of several blanks, so these stay at the end of the line and the
  // next one starts with a word.
  if (a == ' ' || a == '-' || a == 0x2013 || a == 0x2014) return b != ' ';
  if (!IsIdeographic(a) && !IsIdeographic(b)) return false;
  return !Contains(U"、。，．！？：；」』）】〉》〕ー…々・ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)% ", b) &&
         !Contains(U"「『（【〈《〔(", a);
}

// Japanese has no blanks, yet a line reads best when it ends with a phrase: at a sign, or where the small letters end
// that follow a word. お and ご belong to the word after them.
bool BeginsPhrase(char32_t a, char32_t b) {
  const auto is_hiragana = [](char32_t c) { return c >= 0x3041 && c <= 0x309f; };
  const auto is_katakana = [](char32_t c) { return c >= 0x30a0 && c <= 0x30ff; };
  if (a == ' ' && Contains(U"-–—", b)) return false;
  if (Contains(U" –—、。・！？：…」』）を", a) || Contains(U"「『（", b)) return true;
  // は before 私 begins a phrase at 私, while お before 茶 doesn't.
  if (is_hiragana(a)) return !is_hiragana(b) && !Contains(U"おご", a);
  return IsIdeographic(a) && !is_katakana(a) && is_katakana(b);
}

bool IsLetterOrDigit(char32_t c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= 0xc0 && c < 0x2000);
}

}  // namespace

// Colours, outline, shadow and visible_characters are missing on purpose: Draw reads them from the
// label each time. A new setting that moves letters belongs both here and in Take.
bool Label::Layout::IsOf(const Label& label, Rect now) const {
  return font_size == label.font_size && rect == now && min_size == label.min_size &&
         line_spacing == label.line_spacing && align_x == label.align_x && align_y == label.align_y &&
         wraps == label.wraps && rich == label.rich && bold == label.bold && text == label.text &&
         sprites == label.sprites;
}

void Label::Layout::Take(const Label& label, Rect now) {
  text = label.text;
  font_size = label.font_size;
  min_size = label.min_size;
  line_spacing = label.line_spacing;
  align_x = label.align_x;
  align_y = label.align_y;
  wraps = label.wraps;
  rich = label.rich;
  bold = label.bold;
  rect = now;
  sprites = label.sprites;
  letters.clear();
  links.clear();
  ReadMarkup(label, letters, links);
  // The new letters have no glyphs yet. Draw never asks for scale 0, so this makes FindGlyphs look
  // them up, as -1 makes PreferredSize measure again.
  glyph_scale = 0;
  measured_width = -1;
}

void Label::Layout::BreakLines(float width, bool balanced) {
  lines.clear();
  std::size_t first = 0;
  // Runs one step past the last letter to close the last paragraph. A line break belongs to the
  // line that it ends, so "a\n" gives two lines, the second one empty.
  for (std::size_t i = 0; i <= letters.size(); ++i) {
    if (i < letters.size() && letters[i].character != '\n') continue;
    const std::size_t end = std::min(i + 1, letters.size());
    balanced ? BalanceParagraph(first, end, width) : BreakParagraph(first, end, width);
    first = end;
  }
}

// A balanced paragraph is as narrow as its number of lines and its phrases allow, so that no word is left alone in the
// last line. Text that isn't centred needs this only where there is such a word.
void Label::Layout::BalanceParagraph(std::size_t first, std::size_t end, float width) {
  const std::size_t before = lines.size();
  BreakParagraph(first, end, width);
  const std::size_t count = lines.size() - before;
  if (count == 1 || (align_x != AlignX::Center && !IsOneWord(lines.back()))) return;
  const auto begins_phrase = [&](const Line& line) {
    return BeginsPhrase(letters[line.first - 1].character, letters[line.first].character);
  };
  // Replaces the paragraph's lines by a trial. It passes if the number of lines is the same and
  // every line but the first begins a phrase.
  const auto fits = [&](float narrower) {
    lines.resize(before);
    BreakParagraph(first, end, narrower);
    return lines.size() - before == count && std::all_of(lines.begin() + before + 1, lines.end(), begins_phrase);
  };
  // No width below an equal share is tried. For two lines of width 20 the search runs from 10 to
  // 20, tries 15 first and ends within 10 / 32 of its goal.
  float low = width / float(count), high = width;
  for (int i = 0; i < 5; ++i) {
    const float middle = (low + high) / 2;
    (fits(middle) ? high : low) = middle;
  }
  // The last trial may have failed and left its lines behind, so the best width is laid out once
  // more; if none passed, that is the full width.
  fits(high);
}

bool Label::Layout::IsOneWord(const Line& line) const {
  for (std::size_t i = line.first + 1; i < line.end; ++i)
    if (letters[i].character > ' ' && MayBreakBetween(letters[i - 1].character, letters[i].character)) return false;
  return true;
}

// A word of one letter belongs to the next one: "с котом", "à toi".
bool Label::Layout::FollowsShortWord(std::size_t first, std::size_t i) const {
  return i >= first + 2 && letters[i - 1].character == ' ' && IsLetterOrDigit(letters[i - 2].character) &&
         (i == first + 2 || letters[i - 3].character == ' ');
}

// Within a phrase, Japanese breaks best before what a verb ends with and between a loanword and its Chinese
// characters.
bool Label::Layout::BeginsPartOfPhrase(std::size_t i) const {
  constexpr std::u32string_view ENDINGS[] = {U"ください", U"ましょう", U"ました",   U"ません",    U"ます",
                                             U"でした",   U"です",     U"なかった", U"なさい",    U"たまえ",
                                             U"である",   U"ようだ",   U"ようこそ", U"ありがとう"};
  const char32_t before = letters[i - 1].character, after = letters[i].character;
  if (before >= 0x30a0 && before <= 0x30ff && after >= 0x3400 && after <= 0x9fff) return true;
  return std::ranges::any_of(ENDINGS, [&](std::u32string_view ending) {
    const auto is_same = [](char32_t c, const Letter& letter) { return c == letter.character; };
    return letters.size() - i >= ending.size() &&
           std::equal(ending.begin(), ending.end(), letters.begin() + i, is_same);
  });
}

void Label::Layout::BreakParagraph(std::size_t first, std::size_t end, float width) {
  constexpr float SHORTEST_LINE = 0.25f;    // of the width, to end with a phrase
  constexpr std::size_t SHORTEST_REST = 3;  // letters
  // The latest place to break of each sort, where a value equal to first means none. When a letter
  // overflows, the end of a phrase is preferred, then a part of one, then any allowed place;
  // failing all, the word is cut at that letter.
  std::size_t may_break = first, part = first, phrase = first;
  float x = 0;
  for (std::size_t i = first; i < end; ++i) {
    const Letter& letter = letters[i];
    if (i > first && MayBreakBetween(letters[i - 1].character, letter.character)) {
      // The first place is taken in any case, a later one only if 3 letters or more remain, lest
      // one or two end up alone.
      if (may_break == first || end - i >= SHORTEST_REST) may_break = i;
      if (x > width / 2 && BeginsPartOfPhrase(i)) part = i;
      if (x > SHORTEST_LINE * width && BeginsPhrase(letters[i - 1].character, letter.character) &&
          !FollowsShortWord(first, i))
        phrase = i;
    }
    x += letter.advance;
    // Blanks may hang over the edge. The first letter of a line stays however wide it is, or the
    // loop would never get past it.
    if (x <= width + 0.001f || letter.character <= ' ' || i == first) continue;
    const std::size_t next = phrase > first ? phrase : part > first ? part : may_break > first ? may_break : i;
    AddLine(first, next);
    first = may_break = part = phrase = next;
    // Goes back to the break, so that the letters after it are measured again for the new line.
    i = next - 1;
    x = 0;
  }
  AddLine(first, end);
}

void Label::Layout::AddLine(std::size_t first, std::size_t end) {
  Line line{first, end, 0, 0, 0};
  float x = 0;
  for (std::size_t i = first; i < end; ++i) {
    letters[i].pen.x = x;
    x += letters[i].advance;
    // Blanks at the end don't count, or they would push centred and right-aligned text to the
    // left.
    if (!IsBlank(letters[i].character)) line.width = x;
    line.size = std::max(line.size, letters[i].size);
  }
  // An empty line is as high as the letter before it would make it.
  if (line.size == 0) line.size = first > 0 ? letters[first - 1].size : 1;
  line.height = line.size * (Fonts::ASCENT + Fonts::DESCENT);
  lines.push_back(line);
}

Vec2 Label::Layout::TextSize() const {
  Vec2 all;
  for (const Line& line : lines) {
    all.x = std::max(all.x, line.width);
    // Spacing stretches every line but the last: three lines of height 1.2 with spacing 1.5 make
    // 1.8 + 1.8 + 1.2 = 4.8.
    all.y += &line == &lines.back() ? line.height : line.height * line_spacing;
  }
  return all;
}

bool Label::Layout::Fits(float at_size) {
  BreakLines(wraps ? rect.width / at_size : 1e9f);
  const Vec2 all = TextSize() * at_size;
  // A broken word is no fit.
  for (std::size_t i = 1; i < lines.size(); ++i) {
    const std::size_t at = lines[i].first;
    const char32_t before = letters[at - 1].character;
    if (at < letters.size() && before != '\n' && !MayBreakBetween(before, letters[at].character)) return false;
  }
  return all.x <= rect.width + 0.5f && all.y <= rect.height + 0.5f;
}

void Label::Layout::Place() {
  size = std::max(font_size, 1.f);
  // Halves the range seven times: from 10 to 32 it tries 21 first and ends within 22 / 128 of the
  // limit. low is min_size or a size that did fit, so text too long even for min_size keeps that
  // and overflows.
  if (min_size > 0 && min_size < size && !Fits(size)) {
    float low = min_size, high = size;
    for (int i = 0; i < 7; ++i) {
      const float middle = (low + high) / 2;
      (Fits(middle) ? low : high) = middle;
    }
    size = low;
  }
  const bool is_typed = !rich;  // its words stay where they were while the next one is written
  // Needed even after Fits, whose lines are those of its last trial and not balanced. It also
  // resets pen.x, to which the loop below adds.
  BreakLines(wraps ? std::max(rect.width, 1.f) / size : 1e9f, align_x == AlignX::Center || !is_typed);
  const Vec2 all = TextSize() * size;
  const float free_y = rect.height - all.y;
  // The top edge of the text; y grows upwards. With 100 units of height and 40 of text, Middle
  // starts 30 below the top. Text that is too high sticks out equally on both sides.
  origin = {rect.x, rect.Top() - (align_y == AlignY::Top ? 0 : align_y == AlignY::Middle ? free_y / 2 : free_y)};
  float top = 0;
  for (const Line& line : lines) {
    const float free_x = rect.width / size - line.width;
    const float left = align_x == AlignX::Left ? 0 : align_x == AlignX::Center ? free_x / 2 : free_x;
    for (std::size_t i = line.first; i < line.end; ++i) {
      letters[i].pen.x += left;
      // Letters of all sizes in a line share this baseline, which the largest one sets.
      letters[i].pen.y = -top - line.size * Fonts::ASCENT;
    }
    top += line.height * line_spacing;
  }
}

void Label::Layout::FindGlyphs(float scale, int outline) {
  // Read before the lookups, so that a change during them makes the next call search again.
  const int generation = Fonts::Get().Generation();
  if (glyph_scale == scale && glyph_outline == outline && glyph_generation == generation) return;
  glyph_scale = scale;
  glyph_outline = outline;
  glyph_generation = generation;
  for (Letter& letter : letters) {
    letter.fill = letter.edge = nullptr;
    if (IsBlank(letter.character) || letter.sprite >= 0) continue;
    GlyphKey key{letter.character, PixelsOf(letter), 0, letter.bold, letter.italic};
    letter.fill = &Fonts::Get().Find(key);
    key.outline = std::uint8_t(std::min(outline, 40));
    if (outline > 0) letter.edge = &Fonts::Get().Find(key);
  }
}

std::uint16_t Label::Layout::PixelsOf(const Letter& letter) const {
  // Rounds to whole pixels: 1.2 * 32 * 2 = 76.8 gives 77. Beyond 400 the glyph stays at 400 and
  // Draw stretches it.
  return std::uint16_t(std::clamp(letter.size * size * glyph_scale + 0.5f, 1.f, 400.f));
}

}  // namespace engine
