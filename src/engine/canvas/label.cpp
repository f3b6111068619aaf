#include "engine/canvas/label.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "engine/base/utf8.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/fonts.h"
#include "engine/drawing/painter.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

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

struct Line {
  std::size_t first, end;  // letters
  float width, height, size;
};

bool IsIdeographic(char32_t c) {
  return (c >= 0x3000 && c <= 0x30ff) || (c >= 0x3400 && c <= 0x9fff) || (c >= 0xff00 && c <= 0xffef);
}

bool Contains(std::u32string_view set, char32_t c) {
  return set.find(c) != set.npos;
}

// French has a blank that never begins a line before its signs, and within its numbers.
constexpr char32_t kNoBreakSpace = 0xa0;

bool IsBlank(char32_t character) {
  return character <= ' ' || character == kNoBreakSpace;
}

// Words stay whole; Japanese breaks anywhere but before closing and after opening signs.
bool MayBreakBetween(char32_t a, char32_t b) {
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
  if (Contains(U" -–—、。！？：…」』）を", a) || Contains(U"「『（", b)) return true;
  if (is_hiragana(a)) return !is_hiragana(b) && !Contains(U"おご", a);
  return IsIdeographic(a) && !is_katakana(a) && is_katakana(b);
}

// Turns a text with markup into letters that know how they look.
class MarkupReader {
 public:
  MarkupReader(const Label& label, std::vector<Letter>& letters, std::vector<std::string>& links)
      : label_(label), letters_(letters), links_(links) {}

  void Read() {
    const std::string_view text = label_.text;
    for (std::size_t at = 0; at < text.size();) {
      if (text[at] == '<' && label_.rich && ReadTag(text, at)) continue;
      Add(NextCharacter(text, at), -1);
    }
  }

 private:
  bool ReadTag(std::string_view text, std::size_t& at) {
    constexpr std::size_t kLongestTag = 256;
    const std::size_t end = text.substr(0, at + kLongestTag).find('>', at);
    if (end == text.npos) return false;
    const std::string_view tag = text.substr(at + 1, end - at - 1);
    const std::size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    std::string_view value = equals == tag.npos ? std::string_view() : tag.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    if (!Apply(name, value)) return false;
    at = end + 1;
    return true;
  }

  bool Apply(std::string_view name, std::string_view value) {
    if (name == "br") return Add('\n', -1), true;
    if (name == "lt") return Add('<', -1), true;
    if (name == "b") return ++bold_, true;
    if (name == "/b") return bold_ = std::max(0, bold_ - 1), true;
    if (name == "i") return ++italic_, true;
    if (name == "/i") return italic_ = std::max(0, italic_ - 1), true;
    if (name == "color") return PushColor(value);
    if (name == "/color") return Pop(colors_);
    if (name == "size") return PushSize(value);
    if (name == "/size") return Pop(sizes_);
    if (name == "link") return links_.emplace_back(value), link_ = int(links_.size()) - 1, true;
    if (name == "/link") return link_ = -1, true;
    if (name == "sprite") return AddSprite(value);
    return false;
  }

  template <class T>
  static bool Pop(std::vector<T>& stack) {
    if (!stack.empty()) stack.pop_back();
    return true;
  }

  bool PushColor(std::string_view value) {
    std::uint32_t bits = 0;
    if ((value.size() != 7 && value.size() != 9) || value[0] != '#') return false;
    const auto [rest, error] = std::from_chars(value.data() + 1, value.data() + value.size(), bits, 16);
    if (error != std::errc() || rest != value.data() + value.size()) return false;
    if (value.size() == 7) bits = bits << 8 | 255;
    const auto part = [bits](int shift) { return float(bits >> shift & 255) / 255; };
    colors_.push_back({part(24), part(16), part(8), part(0)});
    return true;
  }

  bool PushSize(std::string_view value) {
    float size = 0;
    const auto [rest, error] = std::from_chars(value.data(), value.data() + value.size(), size);
    if (error != std::errc() || !(size > 0) || size > 1000) return false;
    const bool is_part = rest != value.data() + value.size() && *rest == '%';
    sizes_.push_back(is_part ? size / 100 : size / std::max(label_.font_size, 1.f));
    return true;
  }

  bool AddSprite(std::string_view value) {
    int index = 0;
    std::from_chars(value.data(), value.data() + value.size(), index);
    Add(0xfffc, index);
    return true;
  }

  void Add(char32_t character, int sprite) {
    if (character == '\r' || character == 0x200b || character == 0x2060) return;  // marks without a picture
    if (character == '\t') character = ' ';
    if (character == 0x202f) character = kNoBreakSpace;  // the narrow one
    Letter letter;
    letter.character = character;
    letter.size = sizes_.empty() ? 1 : sizes_.back();
    letter.has_color = !colors_.empty();
    if (letter.has_color) letter.color = colors_.back();
    letter.bold = label_.bold || bold_ > 0;
    letter.italic = italic_ > 0;
    letter.link = link_;
    letter.sprite = sprite;
    letter.advance = AdvanceOf(letter);
    if (!letters_.empty() && !IsBlank(letters_.back().character) && !IsBlank(character) && sprite < 0)
      letters_.back().advance += letter.size * Fonts::Get().Kerning(letters_.back().character, character, letter.bold);
    letters_.push_back(letter);
  }

  float AdvanceOf(const Letter& letter) const {
    if (letter.character == '\n') return 0;
    if (letter.sprite < 0)
      return letter.size * Fonts::Get().Advance(IsBlank(letter.character) ? ' ' : letter.character, letter.bold);
    const Sprite* sprite =
        std::size_t(letter.sprite) < label_.sprites.size() ? label_.sprites[std::size_t(letter.sprite)].Get() : nullptr;
    return letter.size * 1.1f * (sprite ? sprite->Size().x / sprite->Size().y : 1);
  }

  const Label& label_;
  std::vector<Letter>& letters_;
  std::vector<std::string>& links_;
  std::vector<Color> colors_;
  std::vector<float> sizes_;
  int bold_ = 0, italic_ = 0, link_ = -1;
};

}  // namespace

struct Label::Layout {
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
  float last_scale = 0;
  float measured_width = -1;
  Vec2 measured;

  bool IsOf(const Label& label, Rect now) const {
    return font_size == label.font_size && rect == now && min_size == label.min_size &&
           line_spacing == label.line_spacing && align_x == label.align_x && align_y == label.align_y &&
           wraps == label.wraps && rich == label.rich && bold == label.bold && text == label.text &&
           sprites == label.sprites;
  }

  void Take(const Label& label, Rect now) {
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
    MarkupReader(label, letters, links).Read();
    glyph_scale = 0;
    measured_width = -1;
  }

  // Breaks the letters into lines that are at most so wide, in font sizes.
  void BreakLines(float width) {
    lines.clear();
    constexpr float kShortestLine = 0.25f;  // of the width, to end with a phrase
    std::size_t first = 0, may_break = 0, phrase = 0;
    float x = 0;
    for (std::size_t i = 0; i < letters.size(); ++i) {
      const Letter& letter = letters[i];
      if (letter.character == '\n') {
        AddLine(first, i + 1);
        first = may_break = phrase = i + 1;
        x = 0;
        continue;
      }
      if (i > first && MayBreakBetween(letters[i - 1].character, letter.character)) {
        may_break = i;
        if (x > kShortestLine * width && BeginsPhrase(letters[i - 1].character, letter.character)) phrase = i;
      }
      x += letter.advance;
      if (x <= width + 0.001f || letter.character == ' ' || i == first) continue;
      const std::size_t next = phrase > first ? phrase : may_break > first ? may_break : i;
      AddLine(first, next);
      first = may_break = phrase = next;
      x = 0;
      for (std::size_t k = first; k <= i; ++k) x += letters[k].advance;
    }
    AddLine(first, letters.size());
  }

  void AddLine(std::size_t first, std::size_t end) {
    Line line{first, end, 0, 0, 0};
    float x = 0;
    for (std::size_t i = first; i < end; ++i) {
      letters[i].pen.x = x;
      x += letters[i].advance;
      if (!IsBlank(letters[i].character)) line.width = x;
      line.size = std::max(line.size, letters[i].size);
    }
    if (line.size == 0) line.size = first > 0 ? letters[first - 1].size : 1;
    line.height = line.size * (Fonts::kAscent + Fonts::kDescent);
    lines.push_back(line);
  }

  // TextSize is in font sizes.
  Vec2 TextSize() const {
    Vec2 all;
    for (const Line& line : lines) {
      all.x = std::max(all.x, line.width);
      all.y += &line == &lines.back() ? line.height : line.height * line_spacing;
    }
    return all;
  }

  bool Fits(float at_size) {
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

  void Place() {
    size = std::max(font_size, 1.f);
    if (min_size > 0 && min_size < size && !Fits(size)) {
      float low = min_size, high = size;
      for (int i = 0; i < 7; ++i) {
        const float middle = (low + high) / 2;
        (Fits(middle) ? low : high) = middle;
      }
      size = low;
    }
    BreakLines(wraps ? std::max(rect.width, 1.f) / size : 1e9f);
    const Vec2 all = TextSize() * size;
    const float free_y = rect.height - all.y;
    origin = {rect.x, rect.Top() - (align_y == AlignY::Top ? 0 : align_y == AlignY::Middle ? free_y / 2 : free_y)};
    float top = 0;
    for (const Line& line : lines) {
      const float free_x = rect.width / size - line.width;
      const float left = align_x == AlignX::Left ? 0 : align_x == AlignX::Center ? free_x / 2 : free_x;
      for (std::size_t i = line.first; i < line.end; ++i) {
        letters[i].pen.x += left;
        letters[i].pen.y = -top - line.size * Fonts::kAscent;
      }
      top += line.height * line_spacing;
    }
  }

  void FindGlyphs(float scale, int outline) {
    if (glyph_scale == scale && glyph_outline == outline) return;
    glyph_scale = scale;
    glyph_outline = outline;
    for (Letter& letter : letters) {
      letter.fill = letter.edge = nullptr;
      if (IsBlank(letter.character) || letter.sprite >= 0) continue;
      GlyphKey key{letter.character, PixelsOf(letter), 0, letter.bold, letter.italic};
      letter.fill = &Fonts::Get().Find(key);
      key.outline = std::uint8_t(std::min(outline, 40));
      if (outline > 0) letter.edge = &Fonts::Get().Find(key);
    }
  }
  std::uint16_t PixelsOf(const Letter& letter) const {
    return std::uint16_t(std::clamp(letter.size * size * glyph_scale + 0.5f, 1.f, 400.f));
  }

  Vec2 PenOf(const Letter& letter) const { return origin + letter.pen * size; }
};

Label::Label() = default;
Label::~Label() = default;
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
  // While its size changes it makes do with the next larger letters of a few sizes.
  const float scale = painter.PixelsPerUnit().y;
  if (scale <= 0) return;
  const bool is_steady = layout.last_scale == 0 || std::abs(layout.last_scale - scale) < 0.001f * scale;
  layout.last_scale = scale;
  const float glyph_scale = is_steady ? scale : std::pow(1.3f, std::ceil(std::log(scale) / std::log(1.3f)));
  layout.FindGlyphs(glyph_scale, outline > 0 ? std::max(1, int(std::lround(outline * glyph_scale))) : 0);

  const std::size_t count =
      visible_characters < 0 ? layout.letters.size() : std::min(layout.letters.size(), std::size_t(visible_characters));
  const bool has_shadow = (shadow.x != 0 || shadow.y != 0) && shadow_color.a > 0;
  const auto draw = [&](const Letter& letter, const Glyph* glyph, Vec2 shift, Color shade) {
    if (!glyph || !glyph->page) return;
    const float unit = letter.size * layout.size / float(layout.PixelsOf(letter));
    const Vec2 pen = layout.PenOf(letter) + shift;
    const Rect& texels = glyph->texels;
    Rect where{pen.x + glyph->offset.x * unit, pen.y - (glyph->offset.y + texels.height) * unit, texels.width * unit,
               texels.height * unit};
    where = painter.OnPixels(where, {texels.width, texels.height});
    const Vec2 edge{where.width / texels.width / 2, where.height / texels.height / 2};
    painter.DrawTexture(*glyph->page, {texels.x - 0.5f, texels.y - 0.5f, texels.width + 1, texels.height + 1},
                        {where.x - edge.x, where.y - edge.y, where.width + 2 * edge.x, where.height + 2 * edge.y},
                        shade);
  };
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
  const float high = Fonts::kAscent + Fonts::kDescent;
  if (layout.letters.empty()) {
    const Rect rect = Rectangle().LocalRect();
    const float x = align_x == AlignX::Left ? rect.x : align_x == AlignX::Center ? rect.Center().x : rect.Right();
    return {x, rect.Center().y - font_size * high / 2, 0, font_size * high};
  }
  const bool is_behind = index >= int(layout.letters.size());
  const Letter& letter = layout.letters[is_behind ? layout.letters.size() - 1 : std::size_t(std::max(index, 0))];
  const Vec2 pen = layout.PenOf(letter);
  const float size = letter.size * layout.size, width = letter.advance * layout.size;
  return {pen.x + (is_behind ? width : 0), pen.y - size * Fonts::kDescent, is_behind ? 0 : width, size * high};
}

std::string_view Label::LinkAt(Vec2 local) const {
  const Layout& layout = LaidOut();
  for (std::size_t i = 0; i < layout.letters.size(); ++i)
    if (layout.letters[i].link >= 0 && CharacterRect(int(i)).Contains(local))
      return layout.links[std::size_t(layout.letters[i].link)];
  return {};
}

std::string_view Label::LinkAt(Vec2 screen, const Camera& camera) const {
  return LinkAt(Placement().PointToLocal(camera.ScreenToWorld({screen.x, screen.y, 0})).XY());
}

}  // namespace engine
